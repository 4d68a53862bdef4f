/*
 * Makes windows when they are first asked for and finds them again in _windows. A window is known
 * by the make function of its row, so a second request for the same row returns the first window,
 * visible or not.
 */
#include "screen/core/places.h"
#include "screen/core/window.h"
#include "screen/hud.h"
#include "screen/window_list.h"

namespace kt {

// Info pages share one row, so for them this finds the one that was added first.
Window* Hud::_made(MakeWindow make) const {
    const auto known = std::ranges::find(_windows, make, [](const Window* window) { return window->row->make; });
    return known == _windows.end() ? nullptr : *known;
}

Window& Hud::_window_made_by(MakeWindow make) {
    if (Window* known = _made(make)) return *known;
    const auto row = std::ranges::find(window_list(), make, &WindowRow::make);
    if (row == window_list().end()) throw std::logic_error("a window without a row in window_list.cpp");
    return window(*row);
}

Window& Hud::window(const WindowRow& row) {
    if (Window* known = _made(row.make)) return *known;
    return _add_window(row.make(*this), row, row.place_key());
}

Window& Hud::_add_window(std::unique_ptr<Window> made, const WindowRow& row, const std::string& key) {
    // The pointer is noted before add_node() takes ownership. The row is set right after, because
    // _made() reads it from each window in the list.
    Window& window = *_windows.emplace_back(made.get());
    window._suit(row);
    window.key = key;
    window.set_layer(HudLayer::WINDOWS);
    add_node(std::move(made));
    places->make_draggable(window, key);
    return window;
}

Window* Hud::_opened(MakeWindow make) const {
    Window* window = _made(make);
    return window && window->visible() ? window : nullptr;
}

Window* Hud::made(const WindowRow& row) const { return _made(row.make); }

// A row with a flip function of its own goes by that alone.
void Hud::toggle_window(const WindowRow& row) { row.flip ? row.flip(*this) : window(row).toggle(); }

std::vector<Window*> Hud::open_windows() const {
    std::vector<Window*> open;
    std::ranges::copy_if(_windows, std::back_inserter(open), &Window::shown);
    // Highest index first. The list is a copy, so callers may close windows while they go through
    // it.
    std::ranges::sort(open, std::greater{}, &Window::index);
    return open;
}

void Hud::refresh_windows() {
    for (Window* window : _windows) window->refresh_soon();
}

} // namespace kt
