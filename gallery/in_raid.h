#pragma once

#include "core/camera_rig.h"
#include "gallery/in_game.h"
#include "raids/raids.h"
#include "tests/game/begin_raids.h"

namespace kt {

// In a raid's arena with a hired group, while the countdown to the first fight runs.
struct InRaid : InGame {
    InRaid(Gallery& gallery, int width, int height, std::string_view raid) : InGame(gallery, width, height) {
        begin_raids(game());
        raids().enter(std::string(raid));
        pass(2.5);
    }
    Raids& raids() const { return *game().raids; }
    Ship& ship() const { return *game().player; }
    template <class T> T& fight() const { return dynamic_cast<T&>(*raids().fight); }

    // Time without pictures.
    void pass(double seconds) const {
        static constexpr double FRAME = 1.0 / 30;
        for (double rest = seconds; rest > 0; rest -= FRAME) {
            Clock::advance(FRAME);
            gallery.app.tree().update(FRAME);
            gallery.app.tree().finish_frame();
        }
    }
    template <class Done> void pass_until(Done done, double most = 200) const {
        for (double rest = most; rest > 0 && !done(); rest -= 0.1) pass(0.1);
    }
    void begin_fight() const {
        raids().skip_countdown();
        pass(0.1);
    }
};

} // namespace kt
