/*
 * Shows info pages in windows of their own. A finished page arrives at show_page(), which hands it
 * to a waiting read_page() or puts it in a window, the open one if that shows the same page
 * already. _info_wins keeps the windows in order of use, the latest at the back; closing the
 * oldest and cascading from the latest both rely on this.
 */
#include <algorithm>
#include <tuple>

#include "engine/base/text.h"
#include "engine/scene/task.h"
#include "screen/core/places.h"
#include "screen/hud.h"
#include "screen/window_list.h"
#include "screen/windows/info_window.h"

namespace kt {

static constexpr int MOST_PAGES = 8; // open at once, minimized ones too
static constexpr double CASCADE = 24; // a further page lies that much right of and below the last one
static constexpr std::string_view FIRST_KEY = "win_SHOW INFO";

InfoPage Hud::info_page() { return InfoPage(*this); }

// While write() runs, show_page() fills the local page instead of opening a window. _page_read
// must be null again before the local goes.
WrittenPage Hud::read_page(const std::function<void()>& write) {
    WrittenPage read;
    _page_read = &read;
    write();
    _page_read = nullptr;
    return read;
}

static std::string key_of_page(int slot) {
    return slot == 0 ? std::string(FIRST_KEY) : strf("%s %d", FIRST_KEY, slot + 1);
}

void Hud::show_page(WrittenPage page) {
    if (_page_read) {
        *_page_read = std::move(page);
        return;
    }
    const auto same = std::ranges::find_if(_info_wins, [&](const auto& open) {
        const WrittenPage& shown = open->page();
        return std::tie(shown.title, shown.subtitle, shown.icon) == std::tie(page.title, page.subtitle, page.icon);
    });
    // Make the window before it joins the list: its cascade starts from the window that is at the
    // back until then.
    InfoWindow& window = same == _info_wins.end() ? _add_info_window() : **same;
    std::erase(_info_wins, &window);
    _info_wins.push_back(&window);
    window.open();
    window.show_page(std::move(page));
    window.call_later([&window] { Places::clamp_on_screen(window); });
}

InfoWindow& Hud::_add_info_window() {
    while (_info_wins.size() >= MOST_PAGES) info_close(*_info_wins.front());
    // Takes the lowest free slot: with slots 0 and 2 open it is 1, whose key ends in " 2".
    int slot = 0;
    while (std::ranges::any_of(_info_wins, [&](const auto& open) { return open->key == key_of_page(slot); })) ++slot;
    const std::string key = key_of_page(slot);
    if (slot > 0) places->forget_place(key);
    auto made = std::make_unique<InfoWindow>(*this);
    InfoWindow& window = *made;
    _add_window(std::move(made), *window_row(FIRST_KEY), key);
    if (!_info_wins.empty()) _info_cascade(&window, _info_wins.back());
    return window;
}

void Hud::info_close(InfoWindow& page) {
    std::erase(_info_wins, &page);
    // Loops over _windows would otherwise still reach the window after it is freed.
    std::erase(_windows, &page);
    places->forget_draggable(page.key, page);
    page.hide();
    page.free_later();
}

Task Hud::_info_cascade(Ref<InfoWindow> window, Ref<InfoWindow> previous) {
    co_await frames(1);
    if (!window || !previous) co_return;
    Places::detach_anchors(*window);
    window->set_size(glm::max(previous->size(), window->minimum_size()));
    Vec2 at = previous->position() + Vec2(CASCADE);
    // Each axis starts again on its own: on a screen 1280 wide, a window of 360 after one at 900
    // would end at 1284, so its x becomes 24.
    if (at.x + window->size().x > size().x) at.x = CASCADE;
    if (at.y + window->size().y > size().y) at.y = CASCADE;
    window->set_position(at);
    Places::clamp_on_screen(*window);
}

} // namespace kt
