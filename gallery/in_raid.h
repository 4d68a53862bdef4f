#pragma once

#include <stdexcept>

#include "gallery/in_game.h"
#include "game/core/camera_rig.h"
#include "game/raids/raids.h"
#include "tests/game/raids/begin_raids.h"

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
    // Until what the picture shall show is there.
    template <class Done> void pass_until(Done done) const {
        for (double passed = 0; !done(); passed += 0.1) {
            if (passed > 600) throw std::runtime_error("What a picture shall show didn't come within ten minutes.");
            pass(0.1);
        }
    }
    void begin_fight() const {
        raids().skip_countdown();
        pass(0.1);
    }
};

} // namespace kt
