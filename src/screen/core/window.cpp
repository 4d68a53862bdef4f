#include "screen/core/window.h"

#include <algorithm>

#include "engine/scene/task.h"
#include "engine/ui/box.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "engine/ui/view.h"
#include "game/game.h"
#include "screen/core/widgets.h"
#include "screen/core/window_bar.h"
#include "screen/hud.h"
#include "screen/pad/gamepad.h"
#include "screen/pad/pad_focus.h"
#include "screen/window_list.h"
#include "sim/ship.h"

namespace kt {

Window::Window(Hud& hud)
    : Panel(window_style()), hud(hud), game(*hud.game), on_phone(hud.on_phone), body(add<Column>()),
      head(body.add<Row>()), title(add_label(head, "", 16, C_ACCENT)) {
    hide();
    title.expand = true;
    title.set_overflow(Overflow::ELLIPSIS);
    // Before anybody else hears of it: whoever gives it a place has to know its size.
    shown_changed.connect(this, [this](bool on) {
        this->hud.window_bar->refresh_soon();
        set_updating(on);
        if (!on) return;
        _seen.reset();
        refresh();
    });
}

void Window::_suit(const WindowRow& its) {
    row = &its;
    const Vec2 half = its.size / 2.0;
    set_anchors(0.5, 0.5, 0.5, 0.5);
    set_offsets(-half.x, -half.y, half.x, half.y);
    title.set_text(std::string(its.title));
    if (!head.visible()) return; // the window has its own
    if (on_phone) { // one window fills the screen there, and its title stands above it with a larger button
        title.hide();
        head.set_visible(std::ranges::any_of(head.controls(), &Control::visible));
        return;
    }
    add_button(head, " _ ", [this] { minimize(); }).set_tooltip("Minimize to the window bar");
    add_button(head, " X ", [this] { close(); });
}

const std::string& Window::heading() const { return title.text(); }

// ---- opening and closing

void Window::open() {
    _minimized = false;
    visible() ? refresh() : show();
    raise();
    if (Gamepad::active) Gamepad::instance->focus->enter_soon(*this); // it may have been open, behind others
}

void Window::close() {
    _minimized = false;
    hide();
}

void Window::minimize() {
    _minimized = true; // before it hides, so that its place is kept
    hide();
    hud.window_bar->point_at(*this);
}

void Window::make_way_for_warp() {
    if (on_phone && ok(game.player) && game.player->nav == Nav::WARP_ALIGN) close();
}

void Window::toggle() { visible() ? close() : open(); }

// ---- what it shows

void Window::renew() {
    _seen.reset();
    refresh_soon();
}

void Window::refresh_soon() {
    if (!visible() || std::exchange(_due, true)) return;
    call_later([this] { _refresh_unpressed(); });
}

Task Window::_refresh_unpressed() {
    while (visible() && view()->is_pressed(*this)) co_await frames(1);
    _due = false;
    if (visible()) refresh();
}

} // namespace kt
