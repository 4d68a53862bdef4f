/*
 * Puts the player's ship beside pirates made to order, deals damage directly or through a
 * structure, and compares what the combat log, the DPS meter and the tactical overlay make of it.
 * The log and the meter hear of damage through static pointers in Ship, so take_damage alone feeds
 * both. The later tests read the texts drawn in the last frame and check that range labels, ship
 * names and compass letters stay clear of each other. Time has to run between a change and a look
 * at the screen, since the view shows what the last frame drew.
 */
#include "engine/ui/view.h"
#include "game/core/camera_rig.h"
#include "game/pirates.h"
#include "game/ship_orders.h"
#include "game/travel.h"
#include "screen/core/label_places.h"
#include "screen/hud/brackets.h"
#include "screen/hud/combat_fx.h"
#include "screen/hud/dps_meter.h"
#include "screen/hud/tactical_overlay.h"
#include "screen/windows/combat_log.h"
#include "screen/windows/combat_log_window.h"
#include "tests/game/own_structure.h"
#include "tests/screen/screen_test.h"

namespace kt {

// Begins each test in space after a second of flight, with the player's ship open to damage. The
// pirates it makes stand at a chosen distance along the x axis, so a test can set up ranges
// exactly.
class FightTest : public ScreenTest {
protected:
    FightTest() {
        undock();
        run_for(1);
        ship().invulnerable = false;
    }
    CombatLog& log() { return *hud().combat_log; }
    DPSMeter& meter() { return *hud().dps_meter; }
    Ship& pirate(double away = 60) {
        Ship& made = game().pirates.add(game().pirates.pick_hull());
        made.set_position(ship().position() + Vec3(away, 0, 0));
        // Far longer than any test runs, so the timer doesn't come due while numbers are being
        // compared.
        made.ai_timer = 1e9;
        return made;
    }
    std::string newest() {
        // Damage entries are stored without text, which is written when somebody reads them. This
        // does the same for the last entry, so the log must not be empty.
        CombatLogEntry& entry = log().entries.back();
        if (entry.text.empty()) CombatLog::write_damage(entry);
        return entry.text;
    }
};

TEST_F(FightTest, TheLogSaysWhatHitAndWhyAShotMissed) {
    Ship& enemy = pirate();
    const std::string name = enemy.display_name;
    const size_t before = log().entries.size();

    // The shot is announced before its damage is dealt: hit() supplies the weapon, the roll and
    // the chance, and take_damage the amount. The one line that results joins both, with 0.93
    // shown as 93%.
    log().hit(&ship(), enemy, "Pulse Laser I", {.roll = 1.2, .chance = 0.93});
    enemy.take_damage({40, &ship(), {1, 0, 0, 0}});
    EXPECT_THAT(newest(), StartsWith("HIT  You > " + name + " · Pulse Laser I · "));
    EXPECT_THAT(newest(), EndsWith(" dmg (strong)"));
    EXPECT_THAT(log().entries.back().detail, HasSubstr("hit chance 93%"));

    ship().take_damage({10, &enemy});
    EXPECT_THAT(newest(), StartsWith("HIT TAKEN  " + name + " > You · "));
    // Without a source the attacker becomes Unknown and the weapon Environment.
    ship().take_damage({10});
    EXPECT_THAT(newest(), StartsWith("HIT TAKEN  Unknown > You · Environment · "));

    const MissInfo info{.distance = 100, .optimal = 80, .falloff = 40, .angular = 0.2, .tracking = 0.1};
    const struct {
        double range, tracking;
        const char* reason;
    } misses[] = {{0.5, 0.9, "out of range and tracking"},
                  {0.9, 0.5, "tracking and out of range"},
                  {0.5, 1, "beyond optimal range"},
                  {1, 0.5, "tracking too low"},
                  {0.96, 0.99, "unlucky roll"}};
    // The chance is the product of both factors, and the smaller factor is named first: 0.5 and
    // 0.9 give 45% with range leading. At 0.96 and 0.99 neither is to blame for a chance of 95%,
    // so it was bad luck.
    for (const auto& [range, tracking, reason] : misses) {
        log().miss(ship(), enemy, "Pulse Laser I", range, tracking, info);
        EXPECT_THAT(newest(), HasSubstr(strf("%s (hit chance %d%%)", reason, std::round(range * tracking * 100))));
    }
    const size_t lines = log().entries.size();
    for (int i = 0; i < 3; ++i) log().no_fire(ship(), enemy, "Pulse Laser I", 200, 80, 40);
    EXPECT_EQ(log().entries.size(), lines + 1) << "the same refusal is one line";

    Ship& other = pirate(80);
    enemy.take_damage({5, &other});
    EXPECT_EQ(log().entries.size(), lines + 1) << "what others do to each other is their business";
    // The damage is far more than the ship has left, and the kill is logged after the hit that
    // caused it, so it is the newest line.
    enemy.take_damage({1e6, &ship()});
    EXPECT_EQ(newest(), strf("KILL  You destroyed %s", name));
    EXPECT_GT(log().entries.size(), before);
}

TEST_F(FightTest, WhatAHitSetsOffIsAHitOfItsOwn) {
    meter().set_enabled(true);
    own_structure(game(), "citadel").set_position(ship().position() + Vec3(0, 2000, 0));
    Ship& enemy = pirate();
    const std::string name = enemy.display_name;
    // One point of hull is all that is left, so the first shot of point defense kills and its line
    // reads 1.0 dmg.
    enemy.shield = enemy.armor = 0;
    enemy.hull = 1;
    // Hurts the player's ship from within the pirate's death, while the structure's shot is still
    // being dealt with. The inner hit must not inherit the name or weapon of the outer one.
    enemy.died.connect(&ship(), [&](Ship&, Ship*) { ship().take_damage({10}); });
    // Drops whatever was logged during the setup, because the list below is compared as a whole.
    log().clear();
    run_for(0.3);
    std::vector<std::string> told;
    for (CombatLogEntry& entry : log().entries) {
        if (entry.text.empty()) CombatLog::write_damage(entry);
        told.push_back(entry.text);
    }
    EXPECT_THAT(told, testing::ElementsAre(StartsWith("HIT  Your structure > " + name + " · Point defense · 1.0 dmg"),
                                           "KILL  unknown causes destroyed " + name,
                                           StartsWith("HIT TAKEN  Unknown > You · Environment · ")));
    EXPECT_GT(meter().rates().out.sum(), 0) << "it is the player's";
}

TEST_F(FightTest, CorrosionIsOneLineThatCounts) {
    Ship& enemy = pirate();
    auto& window = hud().window<CombatLogWindow>();
    window.open();
    // Each tick of the corrosion goes into one entry, which rewrites its count instead of adding
    // lines. A plain hit from the same ship must open an entry of its own and leave that one as it
    // is.
    enemy.apply_corrosion({ship().id(), 0}, 20, 5, 10, {}, &ship());
    run_for(3);
    EXPECT_THAT(newest(), HasSubstr("Corrosion"));
    EXPECT_THAT(newest(), HasSubstr(" ticks, 1 stack)"));
    enemy.take_damage({1, &ship()});
    EXPECT_THAT(newest(), testing::Not(HasSubstr("Corrosion"))) << "another harm from the same ship";
    EXPECT_EQ(std::ranges::count_if(log().entries, &CombatLogEntry::over_time), 1);
    run_for(0.3);
    EXPECT_TRUE(app().view().shows_text("Corrosion"));

    window.close();
    // The note arrives while the window is closed, so the window has to catch up with the log when
    // it opens again.
    log().note("LAUNCH  while nobody reads");
    window.open();
    run_for(0.1);
    EXPECT_TRUE(app().view().shows_text("while nobody reads"));
    // No shot missed in this test, so the filter leaves an empty list and its placeholder.
    click(place_of("Misses"));
    EXPECT_TRUE(shows("No such events yet."));
}

TEST_F(FightTest, LogAndMeterAgreeWithWhatTheShipsLost) {
    meter().set_enabled(true);
    Ship& enemy = pirate();
    const double before = enemy.shield + enemy.armor + enemy.hull;
    for (int i = 0; i < 10; ++i) {
        enemy.take_damage({9, &ship(), {0.5, 0.5, 0, 0}});
        run_for(0.1);
    }
    double logged = 0;
    // The log also holds entries about other ships, so the sum takes those that name this pirate
    // as the target.
    for (const CombatLogEntry& entry : log().entries)
        if (entry.target == enemy.id()) logged += entry.lost.total();
    const double lost = before - (enemy.shield + enemy.armor + enemy.hull);
    EXPECT_NEAR(logged, lost, lost * 0.1) << "but for the shield that grew back";
    run_for(0.3);
    // Turns the rate per second back into an amount. Ten steps of 0.1 s and another 0.3 s have
    // passed since the first hit, and the 15% takes up the difference.
    EXPECT_NEAR(meter().rates().out.sum() * 1.4, logged, logged * 0.15);
    EXPECT_EQ(meter().rates().in.sum(), 0);
    // Six seconds without a hit are enough for the meter to forget the fight.
    run_for(6);
    EXPECT_EQ(meter().rates().out.sum(), 0);
    game().travel.dock(nearest("station"));
    run_for(0.1);
    EXPECT_FALSE(meter().panel->visible());
}

TEST_F(FightTest, AFightThatEndedInTheDockIsGoneFromTheMeter) {
    meter().set_enabled(true);
    ship().take_damage({30, &pirate(), {1, 0, 0, 0}});
    run_for(0.5);
    EXPECT_TRUE(app().view().shows_text("raw -"));
    dock();
    // The time in the dock has to age the hits too. Otherwise the old damage would show up again
    // after undocking.
    run_for(6);
    undock();
    run_for(0.5);
    EXPECT_FALSE(app().view().shows_text("raw -"));
}

TEST_F(FightTest, ASwitchOfCharacterHurtsNobody) {
    meter().set_enabled(true);
    restart();
    // These pointers are static and outlive a hud. After a restart they must lead to the new hud's
    // objects, and after closing to nothing, or the next hit would reach an object that is gone.
    EXPECT_EQ(Ship::combat_log, hud().combat_log);
    EXPECT_EQ(Ship::combat_fx, hud().combat_fx);
    EXPECT_EQ(Ship::dps_meter, &meter()) << "the meter stays on";
    close();
    EXPECT_EQ(Ship::combat_log, nullptr);
    EXPECT_EQ(Ship::combat_fx, nullptr);
    EXPECT_EQ(Ship::dps_meter, nullptr);
    start();
}

TEST_F(FightTest, RingsShowWhatTheShipReaches) {
    fly("wren", {"pulse_laser_1", "pulse_laser_1", "shield_booster_1", "", "", ""});
    const auto rings = TacticalOverlay::rings_for(ship());
    ASSERT_GE(rings.size(), 3u);
    // Sorted by radius, so front() is the shortest range. Here it is the optimal range of the two
    // lasers, which share one ring marked x2.
    EXPECT_TRUE(std::ranges::is_sorted(rings, {}, &TacticalOverlay::Ring::radius));
    EXPECT_THAT(rings.front().label, HasSubstr(" x2  Optimal "));
    EXPECT_FALSE(rings.front().dashed);
    EXPECT_TRUE(
        std::ranges::any_of(rings, [](const auto& ring) { return ring.label.find("Lock range ") != ring.label.npos; }));

    hud().tactical->toggle();
    EXPECT_EQ(last_message(), "Tactical overlay on");
    run_for(0.2);
    EXPECT_TRUE(app().view().shows_text("Lock range"));
    hud().tactical->toggle();
    run_for(0.1);
    EXPECT_FALSE(app().view().shows_text("Lock range"));
}

TEST_F(FightTest, EveryRangeHasItsLabelOnTheFirstFlight) {
    hud().tactical->set_enabled(true);
    run_for(0.5);
    for (const TacticalOverlay::Ring& ring : TacticalOverlay::rings_for(ship()))
        EXPECT_TRUE(app().view().shows_text(ring.label)) << ring.label;
}

TEST_F(FightTest, NamesInSpaceStayReadableBesideRanges) {
    const TacticalOverlay::Ring ring = TacticalOverlay::rings_for(ship()).front();
    game().camera_rig->set_distance(800); // the ring lies between the panels
    run_for(1);
    Ship& enemy = pirate();
    // Sets the pirate exactly on the ring at the side of the screen, where its name and the label
    // of the range want the same place.
    enemy.set_position(ship().position() + game().camera_rig->camera.right_axis() * ring.radius);
    game().ship_orders.select(&enemy);
    hud().tactical->set_enabled(true);
    run_for(0.2);
    // Finds a drawn text by its beginning and returns its area. Texts are placed by their
    // baseline, so the top lies one font size above it.
    const auto area_of = [&](std::string_view begin) {
        for (const auto& [text, at, size, color] : app().view().texts())
            if (text.starts_with(begin)) return Rect{at.x, at.y - size, Font::regular().width(text, size), size};
        return Rect{};
    };
    const Rect name = area_of(enemy.display_name + "  "), label = area_of(ring.label);
    // A text that wasn't found gives an empty area, which would pass the overlap check for
    // nothing.
    EXPECT_TRUE(name.w > 0 && label.w > 0);
    EXPECT_FALSE(name.overlaps(label));
}

TEST_F(FightTest, RangesLeaveTheNamesOfAWholeFlightReadable) {
    hud().tactical->set_enabled(true);
    CameraRig& rig = *game().camera_rig;
    rig.pitch = 0.1; // all ranges lie on one line, and so do the pirates
    run_for(1);
    const Vec3 ahead = rig.camera.ray_direction(hud().size() / 2.0), aside = rig.camera.right_axis();
    for (int i = -2; i <= 2; ++i) {
        Ship& enemy = pirate();
        // Leaving out the height of the view direction keeps the five pirates level with the ship.
        // They stand 300 ahead in a row from -150 to 150, 75 apart.
        enemy.set_position(ship().position() + Vec3(ahead.x, 0, ahead.z) * 300.0 + aside * (75.0 * i));
        ship().locked.emplace_back(enemy);
    }
    run_for(0.3);
    const std::vector<Rect> names = hud().brackets->names();
    // With hardly any names on the screen the loop below would prove little.
    EXPECT_GT(names.size(), 2u);
    const auto rings = TacticalOverlay::rings_for(ship());
    for (const auto& [text, at, size, color] : app().view().texts()) {
        // The view holds every text of the frame, so those that aren't the label of a ring are
        // passed over.
        if (std::ranges::find(rings, text, &TacticalOverlay::Ring::label) == rings.end()) continue;
        EXPECT_FALSE(is_covered({at.x, at.y - size, Font::regular().width(text, size), size}, names)) << text;
    }
}

TEST_F(FightTest, TheCompassLeavesRangesReadable) {
    hud().tactical->set_enabled(true);
    int letters = 0;
    for (int turn = 0; turn < 60; ++turn) { // down to where the rings lie on each other
        game().camera_rig->rotate_by({60, -4});
        run_for(0.1);
        std::vector<Rect> compass, labels;
        for (const auto& [text, at, size, color] : app().view().texts()) {
            const Rect area{at.x, at.y - size, Font::regular().width(text, size), size};
            if (text == "N" || text == "E" || text == "S" || text == "W") compass.push_back(area);
            // The rings are asked for anew each turn, and their labels are matched by their whole
            // text against what was drawn.
            for (const TacticalOverlay::Ring& ring : TacticalOverlay::rings_for(ship()))
                if (text == ring.label) labels.push_back(area);
        }
        letters += static_cast<int>(compass.size());
        for (const Rect& letter : compass) EXPECT_FALSE(is_covered(letter, labels)) << turn;
    }
    // Makes sure that the letters were really on the screen during the sixty turns, as an absent
    // letter can't be covered.
    EXPECT_GT(letters, 16);
}

TEST(DPSMeter, WritesLargeRatesShort) {
    const struct {
        double rate;
        const char* text;
    } cases[] = {{0, "0"}, {9994, "9994"}, {9995, "10.0k"}, {99949, "99.9k"}, {99950, "100k"}};
    for (const auto& [rate, text] : cases) EXPECT_EQ(DPSMeter::fmt(rate), text);
}

} // namespace kt
