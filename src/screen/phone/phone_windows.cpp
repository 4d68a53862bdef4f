#include "screen/phone/phone_windows.h"

#include <algorithm>

#include "engine/base/text.h"
#include "engine/ui/box.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "engine/ui/view.h"
#include "engine/ui/view_box.h"
#include "game/game.h"
#include "screen/core/window.h"
#include "screen/core/window_bar.h"
#include "screen/dev/console_window.h"
#include "screen/dev/dev_console.h"
#include "screen/hud.h"
#include "screen/hud/feed.h"
#include "screen/hud/target_strip.h"
#include "screen/phone/phone_layout.h"
#include "screen/phone/phone_look.h"
#include "screen/phone/phone_news.h"
#include "screen/phone/phone_sheets.h"
#include "screen/phone/phone_shell.h"
#include "screen/station/station_interior.h"
#include "screen/window_list.h"

namespace kt {

static constexpr double MARGIN = 3; // around a window, in the game's units

std::string window_title(std::string_view key) {
    if (key.starts_with("win_")) key.remove_prefix(4);
    return capitalized(key);
}

PhoneWindows::PhoneWindows(PhoneShell& shell) : Panel(phone_panel(PHONE_BAR, 4)), _shell(shell) { hide(); }

void PhoneWindows::ready() {
    auto& row = add<Row>(8);
    const auto button = [&](std::string_view text, double width, auto press) {
        phone_button(row, text, press, {width, 42}).expand = false;
    };
    button("Close", 96, [this] {
        if (_shell.box->inner().is_popup_open()) return _shell.go_back(); // what the window asks lies above it
        close_top();
    });
    _title = &row.add<Label>("", 17, PHONE_ACTIVE);
    _title->expand = true;
    _title->set_overflow(Overflow::ELLIPSIS);
    news = &row.add<PhoneNews>(*_title);
    button("Windows", 110, [this] {
        _shell.sheets->close();
        _shell.sheets->toggle("windows");
    });
}

std::vector<Window*> PhoneWindows::_open() const {
    std::vector<Window*> open;
    for (Window* window : _shell.hud()->windows())
        if (window->visible() && !window->row->stays) open.push_back(window);
    std::ranges::sort(open, {}, &Window::index);
    return open;
}

// What needs more room than there is stands there whole, but smaller.
void PhoneWindows::_fit(Window& window) {
    const Vec2 screen = _shell.hud()->size();
    const double head = PhoneLayout::HEADER * _shell.layout().pixels / _shell.settings.scale;
    const Vec2 room = glm::max(screen - Vec2(2 * MARGIN, head + 2 * MARGIN), Vec2(1));
    const Vec2 least = window.minimum_size();
    const double scale = std::min({1.0, room.x / std::max(least.x, 1.0), room.y / std::max(least.y, 1.0)});
    const Rect area{MARGIN, head + MARGIN, room.x / scale, room.y / scale};
    if (window.scale() != scale) window.set_scale(scale);
    if (window.rect() != area)
        window.set_anchor_spec({.anchors = 0, .offsets = {area.x, area.y, area.right(), area.bottom()}});
}

void PhoneWindows::refresh() {
    const std::vector<Window*> open = _open();
    for (Window* window : open) _fit(*window);
    // Folded, the list of all windows no longer lies on those that it was unfolded over.
    const WindowBar& list = *_shell.hud()->window_bar;
    if (list.collapsed && !open.empty() && list.panel->index() > open.front()->index())
        list.panel->move_to(open.front()->index());
    set_visible(!open.empty() && !_shell.is_covered());
    // Space is drawn only where it is seen.
    _shell.box->inner().shows_world = open.empty() && !_shell.hud()->interior->active;
    // All of these would lie on the window. What the messages say stands in the header meanwhile.
    const Control& targets = *_shell.hud()->target_strip;
    Button& opener = *_shell.hud()->console->window->opener;
    opener.set_visible(open.empty() && !(targets.shown() && targets.rect().overlaps(opener.rect())));
    _shell.hud()->feed->set_visible(open.empty());
    _shell.hud()->status_label->set_visible(open.empty());
    const uint64_t top = open.empty() ? 0 : open.back()->id();
    if (std::exchange(_top, top) == top || !top) return;
    _title->set_text(window_title(open.back()->key));
    // The sheet or the list that opened it has done its work.
    _shell.sheets->close();
    fold_list();
}

bool PhoneWindows::fold_list() {
    WindowBar& bar = *_shell.hud()->window_bar;
    if (bar.collapsed || _open().empty()) return false;
    bar.toggle_collapsed();
    return true;
}

bool PhoneWindows::close_top() {
    const std::vector<Window*> open = _open();
    if (open.empty()) return false;
    if (!fold_list()) open.back()->close();
    return true;
}

void PhoneWindows::close_all() {
    for (Window* window : _open()) window->close();
}

} // namespace kt
