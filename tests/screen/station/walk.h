/*
 * Moves a docked pilot by sending key events and letting time pass, until they stand where a test
 * wants them. Places are points on the floor, whose second number is the room's z.
 */
#pragma once

#include "screen/station/station_interior.h"
#include "tests/screen/screen_test.h"

namespace kt {

// A docked pilot on foot, moved by keys alone.
struct WalkTest : ScreenTest {
    using ScreenTest::key, ScreenTest::press;

    StationInterior& walk() { return *hud().interior; }
    void key(Key which, bool down) {
        InputEvent event{.kind = InputKind::KEY, .pressed = down};
        event.physical = event.key = which;
        app().send(event);
        step();
    }
    void press(Key which) { key(which, true), key(which, false); }
    void hold(Key which, double seconds) {
        key(which, true);
        run_for(seconds);
        key(which, false);
    }
    // First across the station, then along it; from the spawn point on the pilot looks towards the hangar.
    void walk_to(const Vec2& to) {
        const auto go = [&](Key less, Key more, int axis) {
            const double way = to[axis] - walk().place()[axis];
            const Key which = way < 0 ? less : more;
            key(which, true);
            // The sign makes overshooting count as arrival. From 0 to -20.5 it is A that is held,
            // until x is below -20.2. It gives up after 30 seconds.
            run_until([&] { return (to[axis] - walk().place()[axis]) * (way < 0 ? -1 : 1) < 0.3; }, 30);
            key(which, false);
            // Lets the pilot come to rest before the other direction begins.
            run_for(0.5);
        };
        go(Key::A, Key::D, 0);
        go(Key::W, Key::S, 1);
    }
    void walk_to_kiosk(std::string_view vendor) {
        // Goes through the doorway first; from there the kiosks can be reached in straight lines.
        if (!walk().active) press(Key::B), walk_to({0, -5});
        for (const InteriorTerminal& terminal : walk().terminals())
            if (terminal.vendor == vendor) return walk_to({terminal.pos.x, terminal.pos.z});
    }
    std::string near() { return walk().near_terminal() ? walk().near_terminal()->name : ""; }
};

} // namespace kt
