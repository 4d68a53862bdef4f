#include "screen/hud/raid_banner.h"

#include "engine/base/clock.h"
#include "engine/ui/label.h"
#include "game/core/camera_rig.h"
#include "game/game.h"
#include "game/raids/raids.h"
#include "screen/hud.h"
#include "screen/hud/overview.h"
#include "screen/hud/raid_frame.h"
#include "screen/hud/self_effects.h"
#include "screen/hud/target_strip.h"
#include "screen/window_layout.h"

namespace kt {

// Shares of the height: it ends above the player's ship, or begins so far below it where the frame leaves no room.
static constexpr double FOOT = 0.42, BELOW_SHIP = 0.07;
static constexpr double GAP = 12, PADDING = 4, LEAST_WIDTH = 440;

static Label& add_line(Node& parent, double size) {
    auto& line = parent.add<Label>("", size);
    line.set_text_align(Align::CENTER);
    line.set_wrap(Wrap::WORDS);
    line.set_look(ColorItem::OUTLINE, {0, 0, 0, 0.85});
    line.set_look(SizeItem::OUTLINE, size / 6);
    return line;
}

// A shade behind the text that fades towards its ends, so that it reads before a burning star.
static void draw_shade(Canvas& canvas, const Rect& area, double opacity) {
    const double fade = area.w / 5;
    const Color none{0, 0, 0, 0}, shade{0, 0, 0, opacity};
    const double x[] = {area.x, area.x + fade, area.right() - fade, area.right()};
    const Color colors[] = {none, shade, shade, none};
    for (int i = 0; i < 3; ++i) {
        const Vec2 corners[] = {{x[i], area.y}, {x[i + 1], area.y}, {x[i + 1], area.bottom()}, {x[i], area.bottom()}};
        const Color shades[] = {colors[i], colors[i + 1], colors[i + 1], colors[i]};
        canvas.polygon(corners, shades);
    }
}

static double now() { return Clock::ticks_msec() / 1000.0; }

RaidBanner::RaidBanner(const Hud& hud)
    : Column(0), line(add_line(*this, 26)), sub_line(add_line(*this, 15)), _hud(hud) {
    mouse = MouseFilter::IGNORE;
    on_draw([this](Canvas& canvas) { draw_shade(canvas, own_rect().grown(PADDING), 0.5); });
    Control::hide();
    Raids& raids = *hud.game->raids;
    raids.banner_shown.connect(
        this, [this](const Raids::Banner& banner) { show(banner.text, banner.sub, banner.color, banner.seconds); });
    raids.banner_hidden.connect(this, [this] { hide(); });
    hud.raid_frame->resized.connect(this, [this] {
        if (visible()) _find_place(); // at once, or the frame would lie on it for one picture
    });
}

void RaidBanner::show(std::string_view text, std::string_view sub, const Color& color, double seconds) {
    line.set_text(text);
    line.set_color(color);
    sub_line.set_text(sub);
    sub_line.set_color(color.lerp({1, 1, 1}, 0.5));
    sub_line.set_visible(!sub.empty());
    _until = seconds > 0 ? now() + seconds : 0;
    if (!visible()) {
        Control::show();
        settle(); // its place follows from its height
        _find_place();
        _hud.window_layout->fit_hud(); // the feed makes room
    }
    set_updating();
}

void RaidBanner::hide() {
    Control::hide();
    if (_hud.game->raids->active.empty()) _below = false;
    _hud.window_layout->fit_hud();
    set_updating(false);
}

void RaidBanner::update(double) {
    if (_until > 0 && now() >= _until) return hide();
    _find_place();
}

void RaidBanner::_find_place() {
    const double width =
        std::min(_hud.size().x, std::max(LEAST_WIDTH, _hud.window_layout->free_width(_hud.size().y / 2)));
    double left = (_hud.size().x - width) / 2;
    if (const Rect list = _hud.overview->rect(); _hud.overview->shown() && list.x > _hud.size().x / 2)
        left = std::min(left, std::max(0.0, list.x - GAP - width)); // large texts are wider than the middle is free
    double top = FOOT * _hud.size().y - size().y;
    _below |= _hud.raid_frame->visible() && top < _hud.raid_frame->rect().bottom() + GAP;
    if (_below) {
        top = (_hud.game->camera_rig->middle + BELOW_SHIP) * _hud.size().y;
        // Effects on the ship have their place above the ship panel, or above a phone's sheet, also while there are none.
        for (const Control* panel : std::initializer_list<Control*>{_hud.self_effects, _hud.target_strip}) {
            const double end = panel->rect().y - GAP;
            if (panel->shown() && end > FOOT * _hud.size().y) top = std::min(top, end - size().y);
        }
    }
    const Rect before = rect();
    set_anchor_spec({.anchors = 0, .offsets = {left, top, left + width, top}});
    if (rect() != before) _hud.window_layout->fit_hud();
}

} // namespace kt
