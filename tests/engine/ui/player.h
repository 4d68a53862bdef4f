/*
 * Runs a headless app on a clock that only moves when a test waits. Input from Hands arrives
 * through the private overrides, and each event sent there is followed by a frame, so its effects
 * can be checked at once.
 */
#pragma once

#include <gmock/gmock.h>

#include "engine/app.h"
#include "engine/base/clock.h"
#include "engine/ui/view.h"
#include "tests/engine/ui/hands.h"

namespace kt {

// A running program without a window, and somebody who plays with it.
class Player : public testing::Test, protected Hands {
protected:
    Player() { Clock::take_over(1.8e9); }
    ~Player() override { Clock::release(); }

    App app{{.mode = App::Mode::HEADLESS}};
    Tree& tree = app.tree();
    View& view = app.view();
    Control& root = view.root();

    void wait(double seconds = 0) {
        // Zero passes the <= too, so a plain wait() still runs one frame.
        for (double passed = 0; passed <= seconds; passed += 1.0 / 60) {
            Clock::advance(1.0 / 60);
            app.step();
        }
    }

private:
    void send(const InputEvent& event) override {
        app.send(event);
        wait();
    }
    void pause(double seconds) override { wait(seconds); }
};

} // namespace kt
