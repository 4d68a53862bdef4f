#pragma once

#include "engine/ui/popup_menu.h"
#include "engine/ui/view.h"
#include "screen/core/window_bar.h"
#include "screen/pad/pad_cursor.h"
#include "screen/pad/pad_focus.h"
#include "screen/pad/pad_stops.h"
#include "tests/screen/screen_test.h"

namespace kt {

// A player who holds a pad and nothing else, and goes by what the screen shows.
class PadTest : public ScreenTest {
protected:
    Gamepad& layer() { return *Gamepad::instance; }
    View& view() { return app().view(); }
    // Until shown windows have their places and the focus.
    void settle() { run_for(0.4); }
    void take_pad() {
        push(PadAxis::RIGHT_X, 0.5);
        push(PadAxis::RIGHT_X, 0);
    }

    void choose(std::string_view entry) { // in the open menu
        auto* menu = view().top_popup()->as<PopupMenu>();
        for (int i = 0; i < menu->item_count(); ++i) {
            if (!menu->item_text(i).starts_with(entry)) continue;
            while (menu->focused_item() != i) pad(PadButton::DOWN);
            return pad(PadButton::A);
        }
        ADD_FAILURE() << "no entry " << entry;
    }
    void choose_from_start(std::string_view entry) {
        pad(PadButton::START);
        choose(entry);
        settle();
    }

    // Moves the focus to what shows a text in the window that has it, or to what stands behind that text. Looks for it
    // further down.
    bool go_to(std::string_view text) {
        for (int tries = 0; tries < 80; ++tries) {
            const Control *focus = view().focused(), *goal = stop_of(text);
            if (!focus) break;
            if (focus == goal) return true;
            if (!goal) {
                pad(PadButton::DOWN);
                continue;
            }
            const Rect from = focus->canvas_rect(), to = goal->canvas_rect();
            const Vec2 way = to.center() - from.center();
            const bool beside = to.y < from.bottom() && from.y < to.bottom();
            push_towards(way, beside);
            if (view().focused() == focus) push_towards(way, !beside);
        }
        ADD_FAILURE() << "never got to " << text;
        return false;
    }
    void press_on(std::string_view text) {
        if (go_to(text)) pad(PadButton::A);
        settle();
    }
    void close_windows() {
        for (int i = 0; i < 8 && view().focused(); ++i) pad(PadButton::B), settle();
    }
    // With the cursor.
    void point_at(const Vec2& goal) {
        for (int i = 0; i < 400 && length(layer().cursor->at() - goal) > 6; ++i) {
            const Vec2 way = goal - layer().cursor->at(), stick = normalized(way) * (length(way) > 90 ? 0.8 : 0.4);
            push(PadAxis::RIGHT_X, stick.x);
            push(PadAxis::RIGHT_Y, stick.y);
        }
        push(PadAxis::RIGHT_X, 0), push(PadAxis::RIGHT_Y, 0);
    }

private:
    // The innermost one around the text, or the nearest to its right.
    const Control* stop_of(std::string_view text) {
        Control* window = view().focused();
        while (window && window->above() && window->above() != &hud()) window = window->above();
        if (!window) return nullptr;
        for (const Canvas::Text& shown : view().texts()) {
            const Vec2 at = shown.at + Vec2(2, -3);
            if (!window->canvas_rect().contains(at) || !trimmed(shown.text).starts_with(text)) continue;
            const Control* found = nullptr;
            double best = 1e9;
            for (const Control* stop : pad_stops(*window)) { // those in a card follow it
                const Rect area = stop->canvas_rect();
                const double away = std::max(0.0, area.x - at.x);
                if (at.y < area.y || at.y > area.bottom() || at.x > area.right() || away > best) continue;
                best = away;
                found = stop;
            }
            if (found) return found;
        }
        return nullptr;
    }
    void push_towards(const Vec2& way, bool across) {
        if (across) return pad(way.x > 0 ? PadButton::RIGHT : PadButton::LEFT);
        pad(way.y > 0 ? PadButton::DOWN : PadButton::UP);
    }
};

} // namespace kt
