#include "screen/hud/feed.h"

#include <cstdlib>

#include "engine/base/text.h"
#include "engine/ui/label.h"
#include "engine/ui/panel.h"
#include "engine/ui/rich_text.h"
#include "game/core/message_colors.h"
#include "screen/core/window.h"
#include "screen/hud.h"
#include "screen/hud/local_list.h"
#include "screen/hud/raid_banner.h"
#include "screen/hud/raid_frame.h"
#include "screen/keys/controls.h"

namespace kt {

static constexpr int FEED_LINES = 8, FEWEST_LINES = 3;
static constexpr double LINE_STAYS = 7, LINE_FADES = 1.5; // seconds
static constexpr double LINE_FONT = 13, LINE_KEYS = 18; // height of texts and of keys in them
static constexpr std::string_view TIMES = "  x"; // before the count of a message that came again

// As wide as its text, which stays legible on whatever lies behind it.
static Panel& add_plate(Column& feed) {
    FlatStyle style{.background = {0.02, 0.04, 0.06, 0.94}};
    style.margin = {4, 0, 4, 0};
    auto& plate = feed.add<Panel>(style);
    plate.mouse = MouseFilter::IGNORE;
    plate.align = Align::BEGIN;
    return plate;
}

// How often the newest line says this already.
static int times_said(const Column& feed, std::string_view text) {
    const Label* newest = feed.child_count() ? feed.children().back()->children().front()->as<Label>() : nullptr;
    if (!newest || !newest->text().starts_with(text)) return 0;
    const std::string count = newest->text().substr(text.size());
    return count.empty() ? 1 : count.starts_with(TIMES) ? std::atoi(count.c_str() + TIMES.size()) : 0;
}

Feed::Feed(Hud& hud) : Column(2), _hud(hud) {
    set_layer(HudLayer::MESSAGES);
    mouse = MouseFilter::IGNORE;
    pack = Align::END;
    set_grow(Grow::END, Grow::BEGIN);
    set_anchors(0, 1, 0, 1);
    set_offsets(128, -460, 598, -200);
    resized.connect(this, [this] { _wrap_long_lines(); });
    set_updating();
}

void Feed::say(std::string_view said, const Color& color) {
    const std::string text = Controls::instance->shown(said);
    // Eight guns that fall silent together take one line, or nothing else could be read.
    const int times = times_said(*this, text);
    if (times > 0) children().back()->remove();
    const std::string shown = times > 0 ? strf("%s%s%d", text, TIMES, times + 1) : text;
    Control& line = Controls::has_tokens(text) ? _add_rich(text) : add_plate(*this).add<Label>(shown);
    Control& plate = *line.above();
    line.mouse = MouseFilter::IGNORE;
    line.set_look(SizeItem::FONT, LINE_FONT);
    line.set_look(SizeItem::NORMAL_FONT, LINE_FONT);
    line.set_look(ColorItem::TEXT, color);
    line.set_look(ColorItem::SHADOW, Color(0, 0, 0, 0.9));
    line.set_look(SizeItem::SHADOW_X, 1);
    line.set_look(SizeItem::SHADOW_Y, 1);
    call_later([this] { _wrap_long_lines(); }); // a phone enlarges it first
    plate.tween()
        .wait(LINE_STAYS)
        .value(1, 0, LINE_FADES, [&plate](double alpha) { plate.set_opacity(alpha); })
        .then([&plate] { plate.remove(); });
    while (child_count() > FEED_LINES) children().front()->remove();
    if (times == 0 || color == MsgColor::WARNING || color == MsgColor::ERROR) _news_age = 0;
}

// A line breaks where it would be wider than the place of the feed, which would grow with it.
void Feed::_wrap_long_lines() {
    const Sides place = anchor_spec().offsets;
    const auto set_wrap = [](Control& line, bool wraps) {
        if (auto* plain = line.as<Label>()) plain->set_wrap(wraps ? Wrap::WORDS : Wrap::OFF);
        if (auto* rich = line.as<RichText>()) rich->wraps = wraps;
    };
    for (Control* plate : controls()) {
        Control& line = *plate->controls().front();
        set_wrap(line, false);
        const bool is_long = plate->minimum_size().x > place.right - place.left;
        set_wrap(line, is_long);
        plate->align = is_long ? Align::FILL : Align::BEGIN;
    }
}

Control& Feed::_add_rich(std::string_view text) {
    auto& line = add_plate(*this).add<RichText>();
    line.set_fits_content(true);
    line.wraps = false;
    Controls::instance->rich(line, text, LINE_KEYS);
    return line;
}

void Feed::trim() {
    if (!_hud.local->shown() || child_count() <= FEWEST_LINES) return;
    const Rect list = _hud.local->rect();
    const double top = position().y + controls().front()->position().y;
    if (top < list.bottom() && top > list.y && position().x < list.right()) children().front()->remove();
}

// Only the newest line covers windows and what a raid says, and only while it is news. One that merely counts on has
// been read. On a phone the same holds above the feed's place, where the list and the player's ship are. A raid's line
// about danger is never covered.
void Feed::update(double delta) {
    static constexpr Color SHOWN{1, 1, 1}, GONE{1, 1, 1, 0}; // it keeps its place
    _news_age += delta;
    if (controls().empty()) return;
    const std::vector<Window*> windows = _hud.open_windows();
    for (Control* line : controls()) {
        const Rect area = line->canvas_rect();
        const auto covers_it = [&](const Control* other) { return other->canvas_rect().overlaps(area); };
        const auto covers_shown = [&](const Control* panel) { return panel->shown() && covers_it(panel); };
        const bool covers = (_hud.on_phone && area.y < anchor_spec().offsets.top) ||
                            std::ranges::any_of(windows, covers_it) || covers_shown(_hud.raid_banner) ||
                            covers_shown(_hud.raid_frame);
        const bool is_news = line == controls().back() && _news_age < LINE_STAYS + LINE_FADES;
        line->set_tint((covers && !is_news) || _hud.raid_frame->warns_at(area) ? GONE : SHOWN);
    }
}

} // namespace kt
