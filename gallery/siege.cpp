// The last fights of the siege, each at the moment that one remembers.

#include "engine/base/text.h"
#include "gallery/in_raid.h"
#include "game/raids/leviathan.h"
#include "game/raids/sun.h"
#include "game/raids/twins.h"

namespace kt {

namespace {

// A pilot whose ship follows the calls of the siege; the fights before that one are left out.
struct InSiege : InRaid {
    // Wins fight after fight until fight_i reaches the wanted index, and begins that one too. The
    // loop ends only when fight_i gets there, so the index must be one that the raid has.
    InSiege(Gallery& gallery, int width, int height, int fight) : InRaid(gallery, width, height, "hollow_sun") {
        raids().follow_calls(true);
        ship().invulnerable = true; // nobody sees to its defences
        begin_fight();
        while (raids().fight_i < fight) {
            raids().fight->dev_win();
            pass(0.1);
            begin_fight();
        }
    }

    // The camera stands there and looks at that point.
    void watch(const Vec3& from, const Vec3& at) const {
        CameraRig& rig = *game().camera_rig;
        const Vec3 back = from - at;
        // Without a target the rig has no ship to follow and is placed by hand.
        rig.target = nullptr;
        rig.set_position(at);
        // The rig is told its place as angles and a distance around the point. An offset of (0,
        // 250, 1400) gives yaw 0, a length of about 1422 and a pitch of asin(250 / 1422), about
        // 0.18 radians. The two points must differ, or the division by the length fails.
        rig.yaw = std::atan2(back.x, back.z);
        rig.pitch = std::asin(back.y / length(back));
        rig.set_distance(length(back));
    }
    // From behind the ship, with that point beyond it.
    void watch_past_ship(const Vec3& point, double distance, double height = 0.25, double aside = 0.3) const {
        // This runs from the point through the ship, so a camera on that line has the ship in
        // front of the point. Height and aside bend the direction only: the sum is normalized
        // again, and the camera stays exactly the given distance from the ship. A negative aside
        // takes the other side. The point must not be straight above or below the ship, where the
        // cross product is zero.
        const Vec3 back = normalized(ship().position() - point);
        const Vec3 side = normalized(glm::cross(back, UP));
        watch(ship().position() + normalized(back + side * aside + UP * height) * distance, ship().position());
    }
    // Nobody flies the ship any more.
    void put(const Vec3& at) const {
        // The calls go first, or they could steer the ship away again. They stay off for the rest
        // of this InSiege.
        raids().follow_calls(false);
        ship().stop();
        ship().velocity = Vec3(0);
        ship().set_position(at);
    }
};

void draw_twins(Gallery& gallery, int width, int height, std::string_view size) {
    const InSiege in(gallery, width, height, 1);
    auto& twins = in.fight<Twins>();
    // Worked out anew at each call, because the twins move while time passes.
    const auto between = [&] { return lerp(twins.morrow->position(), twins.vesper->position(), 0.5); };
    in.pass(6);
    in.watch_past_ship(between(), 160);
    in.save(strf("twins_linked_%s", size), 0.3);
    in.pass(42);
    in.watch(between() + Vec3(0, 250, 1400), between());
    in.save(strf("twins_apart_%s", size), 0.3);
    for (const RaidBoss* galleon : {twins.morrow.get(), twins.vesper.get()}) {
        in.watch(galleon->position() + Vec3(100, 300, 1400), galleon->position());
        in.save(strf("%s_%s", galleon->tag, size), 0.1);
    }
}

void draw_sweep(Gallery& gallery, int width, int height, std::string_view size) {
    const InSiege in(gallery, width, height, 2);
    const Ship& carrier = *in.raids().fight->main;
    in.pass(15);
    in.watch_past_ship(carrier.position(), 200);
    in.save(strf("sweep_announced_%s", size), 0.3);
    // Waits for the phase by its shown text, so this must match what the fight writes, letter for
    // letter.
    in.pass_until([&] { return in.raids().fight->phase_text() == "Broadside Sweep!"; });
    in.pass(3);
    in.watch_past_ship(carrier.position(), 250);
    in.save(strf("sweep_%s", size), 0.2);
    in.watch(carrier.position() + Vec3(900, 700, 1400), carrier.position());
    in.save(strf("sweep_above_%s", size), 0.2);
}

void draw_siege(Gallery& gallery, int width, int height, std::string_view size) {
    const InSiege in(gallery, width, height, 3);
    auto& sun = in.fight<Sun>();
    in.pass(1);
    in.watch_past_ship(sun.spot, 150);
    in.save(strf("citadel_%s", size), 0.3);
    in.pass(8);
    sun.dev_skip(), in.pass(0.5), sun.dev_skip();
    in.pass(22);
    // The same view is used again for the coming discharge, so that the two pictures can be
    // compared.
    in.watch(sun.spot + Vec3(500, 1500, 4200), sun.spot);
    in.save(strf("moons_%s", size), 0.3);
    in.pass_until([&] { return sun.discharging(); });
    const SpaceObject& wreck = *sun.wrecks().front();
    // Two directions at right angles, outward from the citadel and across. The views of the wreck
    // and the exposed place of the ship are both measured along them.
    const Vec3 away = normalized(wreck.position() - sun.spot), side = normalized(glm::cross(away, UP));
    in.watch(wreck.position() + away * 700.0 + side * 700.0 + UP * 200.0, wreck.position());
    in.save(strf("wreck_%s", size), 0.3);
    in.pass(22);
    in.put(sun.shelter(sun.spot, wreck, 0));
    in.watch_past_ship(sun.spot, 160, 0.2, -0.5);
    in.save(strf("discharge_sheltered_%s", size), 0.3);
    // 150 farther out than the wreck but 420 to the side of the line from the citadel through it,
    // so the wreck's centre is well off the ship's line to the citadel.
    in.put(wreck.position() + away * 150.0 + side * 420.0);
    in.watch_past_ship(sun.spot, 160, 0.2, 0.3);
    in.save(strf("discharge_exposed_%s", size), 0.3);
    in.watch(sun.spot + Vec3(500, 1500, 4200), sun.spot);
    in.save(strf("discharge_coming_%s", size), 0.1);
    in.put(sun.shelter(sun.spot, wreck, 2));
    in.watch_past_ship(sun.spot, 220, 0.3);
    // The camera is set before the wait, so it already stands right when the discharge ends and
    // the picture follows at once.
    in.pass_until([&] { return !sun.discharging(); });
    in.save(strf("discharge_%s", size), 0.25);
    in.watch(wreck.position() + away * 700.0 + side * 700.0 + UP * 200.0, wreck.position());
    in.save(strf("wreck_at_rest_%s", size), 6);
    while (in.raids().arena_data.planets[1].state == BastionEntry::State::DORMANT) sun.dev_skip(), in.pass(0.1);
    // The boss is dereferenced here, so this has to come after the loop that brings its entry out
    // of DORMANT.
    Ship& moon = *in.raids().arena_data.planets[1].boss;
    moon.invulnerable = true; // or the group is done with it before the picture
    in.pass(40);
    moon.set_position(sun.spot + Vec3(9000, 0, 0));
    in.pass(10.5);
    moon.set_position(sun.spot + Vec3(2000, 100, 800));
    // Looks at a point 0.4 of the way from the moon to the citadel, so that the view leans towards
    // the citadel.
    in.watch(moon.position() + Vec3(500, 500, 1800), lerp(moon.position(), sun.spot, 0.4));
    in.save(strf("reeled_in_%s", size), 1);
}

void draw_fights(Gallery& gallery) {
    for (const auto& [width, height, size] : WINDOW_SIZES) {
        // Each of the three builds its own InSiege and wins its own way to its fight, so none
        // relies on what another left behind.
        draw_twins(gallery, width, height, size);
        draw_sweep(gallery, width, height, size);
        draw_siege(gallery, width, height, size);
    }
}

const GalleryTopic TOPIC("siege", "the last fights of the siege: the twins, the carrier and the citadel", draw_fights);

} // namespace

} // namespace kt
