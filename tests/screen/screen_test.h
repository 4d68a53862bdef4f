#pragma once

#include "engine/ui/popup_menu.h"
#include "engine/ui/view.h"
#include "screen/context_menu.h"
#include "screen/hud.h"
#include "screen/keys/controls.h"
#include "screen/pad/gamepad.h"
#include "screen/whole_game.h"
#include "tests/engine/ui/hands.h"
#include "tests/game/game_test.h"
#include "tests/screen/begin.h"

namespace kt {

// Lets somebody play who sees the screen and has a mouse, keys and a pad. The program has no window all the same.
template <class Base> class OnScreen : public Base, protected Hands {
protected:
    OnScreen() : Base({.start = [](App& app) { start_whole_game(app); }, .begin = begin}) {}

    using Base::app, Base::run_for, Base::step;
    Hud& hud() { return *Hud::instance; }

    // ---- the screen, once it has followed what happened
    bool shows(std::string_view text) {
        run_for(0.5);
        return app().view().shows_text(text);
    }
    // Where the first text reads like that, or else begins like that; `within` a control only what can be clicked there.
    Vec2 place_of(std::string_view text, const Control* within = nullptr) {
        run_for(0.5);
        Vec2 place{};
        int best = 0;
        for (const auto& shown : app().view().texts()) {
            const std::string read = trimmed(shown.text);
            const int fits = shown.text == text ? 3 : read == text ? 2 : read.starts_with(text) ? 1 : 0;
            const Vec2 at = shown.at + Vec2(3, -3);
            const Control* there = fits > best && within ? app().view().control_at(at) : nullptr;
            if (fits <= best || (within && !(there && there->is_inside(*within)))) continue;
            best = fits;
            place = at;
        }
        if (!best) throw std::runtime_error(strf("%s isn't to be seen", text));
        return place;
    }
    // Whether the open menu has an entry that begins like that.
    bool offers(std::string_view entry) { return _find_entry(entry) >= 0; }
    void choose(std::string_view entry) {
        const int item = _find_entry(entry);
        if (item < 0) throw std::runtime_error(strf("the menu doesn't offer %s", entry));
        click(hud().menu->position() + hud().menu->item_rect(item).center());
    }

private:
    int _find_entry(std::string_view beginning) {
        const PopupMenu& menu = *hud().menu;
        for (int i = 0; menu.visible() && i < menu.item_count(); ++i)
            if (!menu.is_separator(i) && menu.item_text(i).starts_with(beginning)) return i;
        return -1;
    }
    void send(const InputEvent& event) override {
        app().send(event);
        step();
    }
    void pause(double seconds) override { run_for(std::max(seconds, 1.0 / 30)); }
};
using ScreenTest = OnScreen<GameTest>;

} // namespace kt
