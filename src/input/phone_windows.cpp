/*
 * Makes windows fill the phone's screen below a header with a title and a close button. refresh()
 * does the regular work: it collects the open windows, fits each, hides what would lie over them,
 * and updates the header when another window is on top. No list of windows is kept between calls;
 * _open() asks the HUD each time, and closing goes through the window bar.
 */
#include "input/phone_windows.h"

#include <algorithm>

#include "core/game.h"
#include "devtools/console_window.h"
#include "devtools/dev_console.h"
#include "economy/station_interior.h"
#include "engine/base/text.h"
#include "engine/ui/box.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "engine/ui/view.h"
#include "engine/ui/view_box.h"
#include "hud/hud.h"
#include "hud/target_strip.h"
#include "hud/window_bar.h"
#include "input/phone_layout.h"
#include "input/phone_look.h"
#include "input/phone_news.h"
#include "input/phone_sheets.h"
#include "input/phone_shell.h"

namespace kt {

static constexpr double MARGIN = 3; // around a window, in the game's units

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

bool PhoneWindows::fills_screen(std::string_view key) {
    // Everything not named here fills the screen, so a new draggable that should keep its size has
    // to be added.
    constexpr std::string_view KEEP_SIZE[] = {"info",  "selected", "overview",  "ship",    "targets", "zoom",
                                              "local", "winbar",   "dps_meter", "station", "cargo"};
    return std::ranges::find(KEEP_SIZE, key) == std::end(KEEP_SIZE);
}

std::vector<PhoneWindows::Window> PhoneWindows::_open() const {
    std::vector<Window> open;
    for (const auto& [key, panel] : _shell.hud()->draggables)
        if (panel && panel->visible() && panel->parent() == _shell.hud() && fills_screen(key))
            open.push_back({key, panel});
    // Order among siblings decides what lies in front, so the last entry is the top window;
    // refresh() and close_top() rely on that. Indexes compare only under one parent, which the
    // test above ensures.
    std::ranges::sort(open, {}, [](const Window& window) { return window.panel->index(); });
    return open;
}

// The header says the title, and has a larger button to close the window.
static void strip_head(const Control& panel, const std::string& title) {
    Button* close = WindowBar::close_button(panel);
    if (!close) return;
    close->hide();
    Control& head = *close->above();
    // Only the end of the text is compared, so a label with something in front of the title is
    // hidden too.
    for (Control* part : head.controls())
        if (const auto* label = part->as<Label>(); label && capitalized(label->text()).ends_with(title)) part->hide();
    // A head that still holds something visible stays.
    if (std::ranges::none_of(head.controls(), &Control::visible)) head.hide();
}

// What needs more room than there is stands there whole, but smaller.
void PhoneWindows::_fit(std::string_view key, Control& panel) {
    // insert() reports true only for an id it hasn't seen, so each panel is styled once, and one
    // that is made anew gets its turn again.
    if (_styled.insert(panel.id()).second) {
        if (auto* face = panel.as<Panel>()) make_dense(*face);
        strip_head(panel, window_title(key));
    }
    const Vec2 screen = _shell.hud()->size();
    const double head = PhoneLayout::HEADER * _shell.place().pixels / _shell.settings.scale;
    // The lower limit of 1 keeps the scale above zero, as the area below is divided by it.
    const Vec2 room = glm::max(screen - Vec2(2 * MARGIN, head + 2 * MARGIN), Vec2(1));
    const Vec2 least = panel.minimum_size();
    // With room for 400 x 600 and a window that needs 500 x 600, the scale is 0.8. The area is
    // then 500 x 750, which covers 400 x 600 once scaled. The limit of 1 means that a small window
    // gets more area, not larger contents.
    const double scale = std::min({1.0, room.x / std::max(least.x, 1.0), room.y / std::max(least.y, 1.0)});
    const Rect area{MARGIN, head + MARGIN, room.x / scale, room.y / scale};
    if (panel.scale() != scale) panel.set_scale(scale);
    if (panel.rect() != area)
        panel.set_anchor_spec({.anchors = 0, .offsets = {area.x, area.y, area.right(), area.bottom()}});
}

void PhoneWindows::refresh() {
    const std::vector<Window> open = _open();
    for (const Window& window : open) _fit(window.key, *window.panel);
    set_visible(!open.empty());
    // Space is drawn only where it is seen.
    _shell.box->inner().shows_world = open.empty() && !_shell.inner_game->interior->active;
    // All of these would lie on the window. What the messages say stands in the header meanwhile.
    const Control& targets = *_shell.hud()->target_wrap;
    Button& opener = *_shell.inner_game->dev_console->window->opener;
    // The button also gives way to the target strip, but only while that is shown and overlaps it.
    opener.set_visible(open.empty() && !(targets.shown() && targets.rect().overlaps(opener.rect())));
    _shell.hud()->msg_box->set_visible(open.empty());
    _shell.hud()->status_label->set_visible(open.empty());
    const std::string_view top = open.empty() ? "" : open.back().key;
    // What follows runs only when another window comes to the top. Otherwise each refresh would
    // close a sheet that the player has opened over the same window.
    if (top == _key) return;
    _key = top;
    _title->set_text(window_title(top));
    if (open.empty()) return;
    // The sheet or the list that opened it has done its work.
    _shell.sheets->close();
    if (WindowBar& bar = *_shell.hud()->winbar; !bar.collapsed) bar.toggle_collapsed();
}

bool PhoneWindows::close_top() {
    const std::vector<Window> open = _open();
    // False tells the caller that there was nothing to close.
    if (open.empty()) return false;
    _shell.hud()->winbar->close(open.back().panel);
    return true;
}

void PhoneWindows::close_all() {
    // The loop walks a list of its own, so closing a window doesn't disturb it.
    for (const Window& window : _open()) _shell.hud()->winbar->close(window.panel);
}

} // namespace kt
