#include "engine/base/random.h"
#include "tests/game/raids/raid_test.h"

namespace kt {
namespace {

constexpr ZoneArea BALL{.r = 100}, SHELL{.shape = ZoneShape::BAND, .r = 300, .r2 = 500},
    TIGHT_SHELL{.shape = ZoneShape::BAND, .r = 150, .r2 = 500}, LINE{.shape = ZoneShape::LINE, .r = 50, .r2 = 1000},
    UPRIGHT_LINE{.shape = ZoneShape::LINE, .dir = UP, .r = 50, .r2 = 1000},
    CONE{.shape = ZoneShape::CONE, .r2 = 1000, .half = 0.5};

TEST(ZoneArea, EndsWhereItsEdgeIs) {
    const struct {
        const char* what;
        const ZoneArea& area;
        Vec3 point;
        double pad;
        bool inside;
    } cases[] = {
        {"in a ball", BALL, {0, 99, 0}, 0, true},
        {"beside a ball", BALL, {0, 101, 0}, 0, false},
        {"a hull that reaches into a ball", BALL, {0, 109, 0}, 10, true},
        {"within a shell's opening", SHELL, {250, 0, 0}, 0, false},
        {"in a shell", SHELL, {400, 0, 0}, 0, true},
        {"above a shell's plane", SHELL, {0, 400, 0}, 0, true},
        {"beyond a shell", SHELL, {501, 0, 0}, 0, false},
        {"on a line", LINE, {49, 0, -900}, 0, true},
        {"beside a line", LINE, {51, 0, -900}, 0, false},
        {"behind a line", LINE, {0, 0, 1}, 0, false},
        {"a hull's tip behind a line", LINE, {0, 0, 9}, 10, true},
        {"past a line's end", LINE, {0, 0, -1001}, 0, false},
        {"in a cone", CONE, {500, 0, -950}, 0, true},
        {"beside a cone, near its tip", CONE, {100, 0, -100}, 0, false},
        {"behind a cone, whatever the hull", CONE, {0, 0, 1}, 50, false},
    };
    for (const auto& c : cases) EXPECT_EQ(c.area.contains(c.point, c.pad), c.inside) << c.what;
}

// The way out leads out, also from the very middle and off a vertical axis.
TEST(ZoneArea, AlwaysHasAWayOut) {
    static constexpr double PAD = 60;
    Random random(7);
    for (const ZoneArea& area : {BALL, SHELL, TIGHT_SHELL, LINE, UPRIGHT_LINE, CONE}) {
        std::vector<Vec3> points{area.center, area.center + area.dir * 500.0, area.center + area.dir * 0.5};
        for (int i = 0; i < 200; ++i) points.push_back(random.direction() * random.range(0, 1100));
        for (const Vec3& point : points) {
            const Vec3 way_out = area.exit_point(point, PAD);
            EXPECT_TRUE(std::isfinite(length(way_out)));
            EXPECT_FALSE(area.contains(way_out, PAD)) << "shape " << static_cast<int>(area.shape);
        }
    }
}

TEST(ZoneArea, AShellIsLeftOnItsNearerSide) {
    EXPECT_LT(length(SHELL.exit_point({390, 0, 0}, 40)), 300);
    EXPECT_GT(length(SHELL.exit_point({410, 0, 0}, 40)), 500);
    EXPECT_GT(length(TIGHT_SHELL.exit_point({160, 0, 0}, 40)), 500) << "there is no room within";
}

// A lone pilot in an arena, and a fight in which nothing happens by itself.
class ZoneTest : public RaidTest {
protected:
    ZoneTest() {
        raids().set_hire("brood", 0);
        enter("brood");
        begin<Fight>();
    }
    Fight& fight() { return *raids().fight; }
    double lost() { // since the last look
        const double now = points(ship());
        return std::exchange(_before, now) - now;
    }

private:
    double _before = ship().max_shield + ship().max_armor + ship().max_hull;
};

TEST_F(ZoneTest, AMarkBurstsOnWhoeverIsStillInside) {
    fight().zone(ZoneShape::SPHERE, {.at = ship().position(), .t = 2, .push = 300});
    run_for(1.9);
    EXPECT_LE(lost(), 0);
    const Vec3 before = ship().position();
    run_for(0.3);
    EXPECT_GT(lost(), 0);
    EXPECT_TRUE(fight().zones.empty());
    run_for(2);
    EXPECT_NEAR(distance(ship().position(), before), 300, 30);
}

TEST_F(ZoneTest, AMarkSparesThoseForWhomItIsntMeant) {
    int bursts = 0;
    const auto count = [&bursts] { ++bursts; };
    fight().zone(ZoneShape::SPHERE, {.at = ship().position(), .t = 1, .exclude = &ship(), .on_burst = count});
    fight().zone(ZoneShape::SPHERE, {.at = ship().position(), .t = 1, .pct = 0, .push = 300, .on_burst = count});
    fight().zone(ZoneShape::SPHERE, {.at = ship().position() + Vec3(500, 0, 0), .t = 1, .on_burst = count});
    EXPECT_FALSE(fight().post_for(ship(), 0).pos) << "there is nothing to dodge";
    run_for(1.5);
    EXPECT_EQ(bursts, 3);
    EXPECT_LE(lost(), 0);
}

TEST_F(ZoneTest, AHazardHurtsAtOnceAndAsLongAsOneStays) {
    fight().zone(ZoneShape::SPHERE, {.at = ship().position(), .t = 5, .dps = 0.1, .hazard = true});
    step();
    EXPECT_GT(lost(), 0);
    run_for(0.4);
    EXPECT_LE(lost(), 0);
    run_for(0.2);
    EXPECT_GT(lost(), 0);
    ship().set_position(*fight().post_for(ship(), 0).pos);
    run_for(5);
    EXPECT_LE(lost(), 0);
    EXPECT_TRUE(fight().zones.empty());
}

TEST_F(ZoneTest, AMarkFollowsItsShipAndBurstsWhereThatDied) {
    Ship& pirate = fight().spawn_pirate(GameData::SHIPS.find("hive_mother"), ship().position() + Vec3(2000, 0, 0));
    Zone& zone = fight().zone(ZoneShape::SPHERE, {.follow = &pirate, .t = 1});
    pirate.set_position(ship().position() + Vec3(50, 0, 0));
    step();
    fight().vanish(pirate);
    step();
    EXPECT_LT(distance(zone.area().center, ship().position()), 100);
    run_for(1);
    EXPECT_GT(lost(), 0);
}

} // namespace
} // namespace kt
