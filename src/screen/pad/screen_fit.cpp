/*
 * Keeps texts legible and windows inside the screen. The text scale comes from the settings and
 * applies to the whole view; a handheld also gets a fixed base canvas and a least font size.
 * follow_windows compares the visible windows with those of its previous call and puts new ones
 * into _due, where a change of view or text size puts the open ones too. Each waits there until
 * its layout has settled, and _fit then moves, resizes or shrinks it if it sticks out.
 */
#include "screen/pad/screen_fit.h"

#include <algorithm>
#include <cmath>
#include <nlohmann/json.hpp>

#include "engine/app.h"
#include "engine/base/settings.h"
#include "engine/base/text.h"
#include "engine/scene/tree.h"
#include "engine/ui/view.h"
#include "game/game.h"
#include "screen/core/places.h"
#include "screen/core/window.h"
#include "screen/hud.h"
#include "screen/pad/gamepad.h"
#include "screen/pad/pad_cursor.h"
#include "screen/pad/pad_focus.h"
#include "screen/phone/phone_shell.h"
#include "screen/window_list.h"

namespace kt {

static constexpr std::string_view FILE_NAME = "gamepad.cfg", SECTION = "ui", TEXT_SCALE = "text_scale";
static constexpr Vec2 HANDHELD{1280, 800};
static constexpr double LEAST_FONT = 12;
static constexpr double TEXT_SCALES[] = {1.0, 1.15, 1.3};
static constexpr double LEAST_SCALE = 0.8, MOST_SCALE = 1.6;
static constexpr int LAID_OUT = 2; // frames until a shown window has its place and its sizes
static constexpr double MARGIN = 8; // of both edges together

bool ScreenFit::is_handheld(std::span<const std::string> arguments, bool steam_deck, const Vec2& screen, bool phone) {
    const auto given = [&](const char* argument) { return std::ranges::find(arguments, argument) != arguments.end(); };
    // These two win over everything, even over --deck.
    if (phone || given("--no-deck")) return false;
    // A width of 0 would otherwise pass for a small screen. 1280 by 800 still counts as handheld;
    // 800 by 1280 does not, being too high.
    return given("--deck") || steam_deck || (screen.x > 0 && screen.x <= HANDHELD.x && screen.y <= HANDHELD.y);
}

ScreenFit::ScreenFit(Gamepad& pad, bool handheld) : _pad(pad) {
    _text_scale = std::clamp(Settings(FILE_NAME).real(SECTION, TEXT_SCALE, 1), LEAST_SCALE, MOST_SCALE);
    _apply_text_scale();
    App& app = *App::instance();
    app.view().size_changed.connect(this, [this] { _fit_open_windows(); });
    if (!handheld) return;
    app.view().set_base_canvas(HANDHELD);
    app.tree().node_entered.connect(this, [this](Node& node) { _raise_fonts_of(node); });
}

// ---- texts

// At the end of the frame, when it has the sizes that its maker gives it.
void ScreenFit::_raise_fonts_of(Node& node) {
    auto* control = node.as<Control>();
    if (!control) return;
    // The first control of a batch schedules the call, and those that follow just join the list.
    if (_entered.empty())
        call_later([this] {
            // The exchange empties the list before the loop, so controls that enter meanwhile
            // start a new batch instead of disturbing this one. Some may be gone by now, hence the
            // test.
            for (const Ref<Control>& control : std::exchange(_entered, {}))
                if (control) control->raise_font_sizes(LEAST_FONT);
        });
    _entered.emplace_back(control);
}

// A phone has text sizes of its own.
void ScreenFit::_apply_text_scale() {
    if (!PhoneShell::wanted()) App::instance()->view().set_scale(_text_scale);
}

void ScreenFit::set_text_scale(double scale) {
    _text_scale = scale;
    _apply_text_scale();
    Settings settings(FILE_NAME);
    settings.set(SECTION, TEXT_SCALE, scale);
    settings.save();
    // The scale is applied and saved even without a game; the message and the windows need one.
    if (!Gamepad::game()) return;
    Gamepad::game()->msg(strf("Text size %d%%", std::round(scale * 100)));
    _fit_open_windows();
}

void ScreenFit::next_text_scale() {
    const auto now = std::ranges::find(TEXT_SCALES, _text_scale);
    // After the largest step it starts over, and a scale that is none of the steps, such as 1.2
    // from the settings, goes to 1.0 as well.
    set_text_scale(now == std::end(TEXT_SCALES) || now + 1 == std::end(TEXT_SCALES) ? TEXT_SCALES[0] : *(now + 1));
}

// ---- windows

void ScreenFit::_fit_open_windows() {
    if (!Gamepad::game()) return;
    for (Window* window : Gamepad::hud().open_windows()) _due.push_back({window, LAID_OUT});
}

// Every call counts as one frame for the windows that wait in _due, so it belongs in the frame
// loop, once per frame.
void ScreenFit::follow_windows() {
    _open.clear();
    bool any_to_close = false; // the station's own stays
    for (Window* window : Gamepad::hud().windows()) {
        if (!window->visible()) continue;
        _open.push_back(window->id());
        any_to_close |= !window->row->stays;
        if (std::ranges::find(_open_before, window->id()) != _open_before.end()) continue;
        _due.push_back({window, LAID_OUT + 1}); // this frame counts already
        if (Gamepad::active) _pad.focus->enter_soon(*window);
    }
    // Compares numbers, so a window that closes in the same frame as another opens doesn't count
    // as closed.
    const bool one_closed = _open.size() < _open_before.size();
    if (one_closed && !any_to_close) _pad.cursor->set_on(false); // the sticks fly or walk again
    // The list just built becomes the one to compare with next time.
    std::swap(_open, _open_before);
    for (Due& due : _due)
        if (--due.frames == 0 && due.window && due.window->shown()) _fit(*due.window);
    std::erase_if(_due, [](const Due& due) { return due.frames <= 0; });
}

ScreenFit::Place ScreenFit::fitted(const Rect& window, const Vec2& least, const Vec2& screen) {
    if (window.x >= 0 && window.y >= 0 && window.right() <= screen.x + 1 && window.bottom() <= screen.y + 1)
        return {window, 1};
    const Vec2 room = screen - MARGIN;
    // Shrinking is left for windows whose least size has no room. On 1280 by 800 the room is 1272
    // by 792, so a least size of 600 by 990 gives 0.8. A window of 700 by 1100 then becomes 700 by
    // 990 and is seen as 560 by 792.
    const double scale = std::min({1.0, room.x / least.x, room.y / least.y});
    const Vec2 size = glm::max(glm::min(window.size(), room / scale), least), seen = size * scale;
    const auto held = [](double at, double length, double most) {
        // Each axis moves just if it sticks out, and is then centred: with 792 seen of 800 it
        // starts at 4.
        return at < 0 || at + length > most + 1 ? std::max(0.0, (most - length) / 2) : at;
    };
    return {{held(window.x, seen.x, screen.x), held(window.y, seen.y, screen.y), size.x, size.y}, scale};
}

void ScreenFit::_fit(Control& window) {
    const Control* screen = window.above();
    if (!screen || PhoneShell::wanted()) return; // a phone's windows have their places
    const auto [rect, scale] = fitted(window.rect(), window.minimum_size(), screen->size());
    if (scale != window.scale()) window.set_scale(scale);
    if (rect == window.rect()) return;
    // The anchors go first, so that they don't work against the size and position set next.
    Places::detach_anchors(window);
    window.set_size(rect.size());
    window.set_position(rect.position());
}

} // namespace kt
