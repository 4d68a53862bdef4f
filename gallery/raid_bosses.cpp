// The first four bosses of the raids, each at its best moment.

#include "engine/base/text.h"
#include "gallery/in_raid.h"
#include "game/raids/cantor.h"
#include "game/raids/ignis.h"
#include "game/raids/sovereign.h"
#include "game/raids/warden.h"

namespace kt {

namespace {

// In the middle of a fight that nobody can lose.
template <class Boss> struct InFight : InRaid {
    InFight(Gallery& gallery, int width, int height, std::string_view raid) : InRaid(gallery, width, height, raid) {
        begin_fight();
        // Covers the ships that are members at this moment. It comes right after the start of the
        // fight, before any of the long waits.
        for (Ship* ship : raids().members()) ship->invulnerable = true;
    }
    // Hides the template of the base, so that the drawings can write fight() without naming the
    // boss. The raid given to the constructor has to be the one whose fight is a Boss.
    Boss& fight() const { return InRaid::fight<Boss>(); }
    RaidBoss& boss() const { return *fight().main; }

    // Until something is about to happen; the group doesn't shoot meanwhile.
    template <class Done> void wait_until(Done done) const {
        // The targets are dropped again at each check, since one unlocking at the start wouldn't
        // keep members from locking anew.
        pass_until([&] {
            for (Ship* ship : raids().members()) ship->unlock_all();
            return done();
        });
    }
    // Closes the gap to the wanted share with a single hit. From full health to 0.5 the hit is 0.5
    // / 0.6, or about 0.83 of the total, which ends at 0.5 when 60% of it gets through. The share
    // has to be below the present one, or the damage would be negative.
    void hurt_to(double share) const {
        boss().take_damage({(boss().hp_frac() - share) * boss().hp_total() / 0.6});
        gallery.run(0.1);
    }
    // The player this far from a place, and the others around; the camera looks past the ship at that place.
    void gather(const Vec3& place, double away, double turn, double zoom = 130, double pitch = 0.1) const {
        const Vec3 side = Fight::on_circle(turn, 1);
        int i = 0;
        for (Ship* ship : raids().members()) {
            // Members fan out to both sides by turns: for i = 0, 1, 2, 3, 4 the angles are 0, 0.4,
            // -0.4, 0.8 and -0.8 radians from the given turn.
            const double spread = 0.4 * (i % 2 ? (i + 1) / 2 : -i / 2);
            // The first member stands at the asked distance and each next one 40 farther out,
            // while the heights repeat -12, 0 and 12, so the ships don't cover each other.
            const Vec3 at = place + Fight::on_circle(turn + spread, away + 40 * i) + Vec3(0, 12 * (i % 3) - 12, 0);
            ship->stop();
            // A speed left over from before would carry the ship away from its new place.
            ship->velocity = Vec3(0);
            ship->set_position(at);
            ship->look_at(place);
            ++i;
        }
        CameraRig& camera = *game().camera_rig;
        // The yaw comes from the direction in which the first ship stands. The extra 0.22 radians
        // turn the view aside, so that this ship and the place don't lie in one line.
        camera.yaw = std::atan2(side.x, side.z) + 0.22;
        camera.pitch = pitch;
        camera.set_distance(zoom);
    }
};

void draw_sovereign(Gallery& gallery, int width, int height, std::string_view name) {
    const InFight<Sovereign> in(gallery, width, height, "brood");
    in.hurt_to(0.5);
    for (const auto& pod : in.fight().eggs) pod->invulnerable = true;
    // The timer counts down. Stopping below 8 leaves room for the 2.5 of the first picture before
    // the pods hatch at zero.
    in.wait_until([&] { return in.fight().hatch_t < 8; });
    in.gather(in.boss().position(), 800, 0.9);
    in.save(strf("sovereign_pods_%s", name), 2.5);
    in.wait_until([&] { return in.fight().hatch_t < 0; });
    in.save(strf("sovereign_hatch_%s", name), 0.25);
}

void draw_warden(Gallery& gallery, int width, int height, std::string_view name) {
    const InFight<Warden> in(gallery, width, height, "vault");
    for (const auto& pylon : in.fight().pylons) pylon->invulnerable = true;
    // This clock counts up, unlike the timers that the other bosses are watched by.
    in.wait_until([&] { return in.fight().t > 17; });
    in.gather(in.boss().position(), 900, 0.5);
    in.save(strf("warden_shield_%s", name), 1);
    in.save(strf("warden_lockdown_%s", name), 3);
    // The loop runs over a copy, which stays valid even if the fight takes dead pylons off its own
    // list.
    for (const auto& pylon : std::vector(in.fight().pylons)) {
        // The protection given at the start has to go first, or the huge hit would do nothing.
        pylon->invulnerable = false;
        pylon->take_damage({1e12});
    }
    in.save(strf("warden_open_%s", name), 0.35);
}

void draw_cantor(Gallery& gallery, int width, int height, std::string_view name) {
    const InFight<Cantor> in(gallery, width, height, "choir");
    for (const auto& singer : in.fight().choir) singer->invulnerable = true;
    const struct {
        const char* name;
        double ahead; // of the player is the marked ship
    } views[] = {{"outside", 450}, {"inside", 90}};
    for (const auto& view : views) {
        // A reference, so that the condition below sees whom the fight marks while time passes.
        const auto& marked = in.fight().marked;
        // The marked ship is moved in front of the player afterwards, so it must be somebody else.
        // The test for null comes first.
        in.wait_until([&] { return marked && marked != in.game().player && in.fight().hymn_t < 5.5; });
        in.gather(in.boss().position(), 800, 1.2);
        // Has to follow gather(), which places all members and would undo this move.
        marked->set_position(in.game().player->position() + in.game().player->forward() * view.ahead);
        in.save(strf("cantor_hymn_%s_%s", view.name, name), 2);
        // Lets this hymn run out, so that the next round waits for a new one. After the last round
        // it leads straight to the picture of the landing.
        in.wait_until([&] { return in.fight().hymn_t < 0; });
    }
    in.save(strf("cantor_hymn_lands_%s", name), 0.2);
}

void draw_ignis(Gallery& gallery, int width, int height, std::string_view name) {
    const InFight<Ignis> in(gallery, width, height, "hollow_sun");
    in.hurt_to(0.6);
    for (const auto& barge : in.fight().pylons) barge->invulnerable = true;
    in.gather(in.boss().position(), 1500, 4); // the napalm of that time burns there
    in.wait_until([&] { return in.fight().heat_t < 10; });
    // The angles 4 and 1.3 are 2.7 radians apart, about 155 degrees, so the group is now almost on
    // the other side of the boss.
    in.gather(in.boss().position(), 850, 1.3);
    in.save(strf("ignis_overheat_%s", name), 4);
    in.wait_until([&] { return in.fight().heat_t < 0; });
    in.save(strf("ignis_vent_%s", name), 0.5);
}

void draw_fights(Gallery& gallery) {
    for (const auto& [width, height, name] : WINDOW_SIZES) {
        draw_sovereign(gallery, width, height, name);
        draw_warden(gallery, width, height, name);
        draw_cantor(gallery, width, height, name);
        draw_ignis(gallery, width, height, name);
    }
}

const GalleryTopic TOPIC{"raid_bosses", "the mothership, the vault, the cathedral and the burning dreadnought",
                         draw_fights};

} // namespace

} // namespace kt
