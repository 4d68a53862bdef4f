/*
 * Checks that a window left open keeps up with the game. For each kind of window, expect_news
 * reads all texts and tooltips of an open one, makes a change, reads it again and compares that
 * with a second window made after the change. The kinds share one game, docked at first and in
 * space after undock, so each change builds on those before it and their order matters.
 */
#include "game/fitting/workbench.h"
#include "game/licenses.h"
#include "game/pilot.h"
#include "game/ships.h"
#include "game/sites/site_manager.h"
#include "game/stores.h"
#include "screen/window_list.h"
#include "screen/windows/add_pilot_window.h"
#include "screen/windows/controls_window.h"
#include "screen/windows/drones_window.h"
#include "screen/windows/fitting_window.h"
#include "screen/windows/market_window.h"
#include "screen/windows/orders_window.h"
#include "screen/windows/probe_scanner.h"
#include "tests/screen/screen_test.h"

namespace kt {

class OpenWindowsTest : public ScreenTest {
protected:
    // While something changes, an open window comes to say what one would that is made only then.
    template <class Kind> void expect_news(
        const std::function<void()>& change, const std::function<void(Kind&)>& prepare = [](Kind&) {}) {
        Window& old = hud().window<Kind>();
        SCOPED_TRACE(old.heading());
        prepare(static_cast<Kind&>(old));
        const auto before = _said(old);
        change();
        const auto now = _said(old);
        // Without this, a window that shows nothing of the change would pass the comparison below
        // just as well.
        EXPECT_NE(now, before);
        old.close();
        // The template gives each Kind its own static row, which outlives the call in which the
        // HUD gets a reference to it.
        static WindowRow row;
        row = *old.row;
        row.make = [](Hud& hud) { return make_window<Kind>(hud); }; // the HUD takes it for another kind
        Window& made = hud().window(row);
        // The new window starts without the search text or tab of the old one, so it needs the
        // same preparation before the two can be compared.
        prepare(static_cast<Kind&>(made));
        EXPECT_EQ(now, _said(made));
        made.close();
    }

private:
    // All of it, also what a window says to whoever points at something there.
    std::vector<std::string> _said(Window& window) {
        window.open();
        // The texts are read from the whole view, so whatever else the HUD shows has to be out of
        // the way.
        for (Control* other : hud().controls())
            if (other != &window) other->hide();
        run_for(0.5);
        std::vector<std::string> all;
        for (const auto& text : app().view().texts()) all.push_back(text.text);
        // Goes through hidden children and empty tooltips too, so a different number of controls
        // also counts as a difference.
        const std::function<void(const Control&)> add_tooltips = [&](const Control& from) {
            all.push_back(from.tooltip());
            for (const Control* child : from.controls()) add_tooltips(*child);
        };
        add_tooltips(window);
        return all;
    }
};

TEST_F(OpenWindowsTest, AnOpenWindowSaysWhatANewOneWould) {
    SpaceGame& g = game();
    fly("gnat", {"", "", "", "", "", ""});
    g.flown().drones = {{"drone_light_1", 1}};
    const int without_bay = g.ships.add("pony").uid;
    g.stores.hangar() = {{"drone_damage_amp_1", 1}, {"afterburner_2", 1}};
    expect_news<DronesWindow>([&] { Workbench(g).put_in(Store::HANGAR, "drone_damage_amp_1", -1); });
    expect_news<OrdersWindow>([&] { g.stores.hangar() = {{"miner_1", 1}}; });
    expect_news<AddPilotWindow>([&] { g.edit_pilot("Ilse Quill", {}); });
    expect_news<FittingWindow>([&] { g.ships.board(without_bay); });
    undock();
    expect_news<RegionalMarket>([&] { g.licenses.grant_all(); },
                                [](RegionalMarket& market) { market.search->set_text("destroyer"); });
    expect_news<ProbeScanner>([&] {
        g.sites->site_list(g.pilot.system).clear();
        run_for(121, 0.5);
    });
    expect_news<ControlsWindow>([&] { push(PadAxis::RIGHT_X, 0.5), push(PadAxis::RIGHT_X, 0); },
                                [](ControlsWindow& window) { window.set_tab(true); });
}

} // namespace kt
