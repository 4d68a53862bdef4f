/*
 * Shows the handbook, both tabs of the controls window and the HUD with the gamepad active, taking
 * a shot of each. The steps run one after another once leave_station(3) is done, and each closes
 * or releases what it used, so that it does not show in the next. The waits let a change reach the
 * screen before its shot.
 */
#include "engine/scene/actions.h"
#include "game/game.h"
#include "screen/dev/tour.h"
#include "screen/hud.h"
#include "screen/pad/gamepad.h"
#include "screen/windows/controls_window.h"
#include "screen/windows/handbook.h"
#include "sim/ship.h"

namespace kt {

class ControlsTour : public Tour {
public:
    using Tour::Tour;

protected:
    Task play() override {
        co_await leave_station(3);
        co_await _handbook();
        co_await _bindings();
        co_await _pad();
    }

private:
    Task _handbook() {
        g.msg("Welcome back. Press {@help} for the handbook, {@controls} to rebind.");
        hud.window<Handbook>().toggle();
        co_await seconds(0.6);
        shot("c1_keys_help");
        hud.window<Handbook>().toggle();
    }

    Task _bindings() {
        auto& window = hud.window<ControlsWindow>();
        window.open();
        co_await seconds(0.6);
        shot("c2_controls_keys");
        window.set_tab(true);
        co_await seconds(0.4);
        shot("c3_controls_pad");
        window.close();
    }

    Task _pad() {
        look_at(g.player, 60);
        // The action is pressed and released while the pad is active, so it is not left held
        // afterwards.
        Gamepad::instance->set_active(true);
        Actions::press("gp_mod_high");
        co_await seconds(0.6);
        shot("c4_pad_hud");
        Actions::release("gp_mod_high");
        Gamepad::instance->set_active(false);
    }
};

std::unique_ptr<Tour> controls_tour(Hud& hud) { return std::make_unique<ControlsTour>(hud); }

} // namespace kt
