/*
 * Sums damage by type in a ring of twenty quarter-second buckets and shows it as rates a second.
 * Ship::dps_meter points here only while the meter is on, and record() adds each hit that concerns
 * the player to the current bucket. update() moves the ring on with time, and about four times a
 * second _count() turns the sums into _rates, which _draw() paints. Switching the meter on or off
 * goes through _apply(), which starts from empty buckets.
 */
#include "screen/hud/dps_meter.h"

#include <nlohmann/json.hpp>

#include "engine/base/settings.h"
#include "engine/base/text.h"
#include "engine/ui/panel.h"
#include "game/game.h"
#include "screen/core/damage_split.h"
#include "screen/core/placement.h"
#include "screen/core/places.h"
#include "screen/core/widgets.h"
#include "screen/hud.h"
#include "screen/window_layout.h"
#include "sim/ship.h"

namespace kt {

static constexpr std::string_view SETTINGS_FILE = "dps_meter.cfg";
// Placement reckons with PLACED_SIZE, 16 more each way than the face it holds.
static constexpr Vec2 FACE_SIZE{212, 96}, PLACED_SIZE{228, 112};
static constexpr double FONT = 13, SMALL = 12, LINE = 17, BAR = 5, LABELS = 74;
static constexpr Color C_OUT{1.0, 0.72, 0.4}, C_IN{1.0, 0.45, 0.4}, C_ZERO{0.45, 0.5, 0.55};

DPSMeter::DPSMeter(Hud& hud) : ScreenPart(hud) {
    panel = &hud.add<Panel>();
    panel->hide();
    _face = &panel->add<Control>();
    _face->mouse = MouseFilter::IGNORE;
    _face->set_custom_minimum(FACE_SIZE);
    _face->on_draw([this](Canvas& canvas) { _draw(canvas); });
    hud.places->make_draggable(*panel, "dps_meter");
    hud.resized.connect(this, [this] { place_default(); });
    enabled = Settings(SETTINGS_FILE).flag("meter", "enabled", false);
    // Comes last, since it reads `enabled` and uses both the panel and the face.
    _apply();
}

DPSMeter::~DPSMeter() {
    // Another meter may have registered since, and its pointer has to stay.
    if (Ship::dps_meter == this) Ship::dps_meter = nullptr;
}

void DPSMeter::toggle() {
    set_enabled(!enabled);
    game.msg(strf("DPS meter %s", enabled ? "on" : "off"), {0.6, 0.85, 1.0});
}

void DPSMeter::set_enabled(bool on) {
    enabled = on;
    Settings settings(SETTINGS_FILE);
    settings.set("meter", "enabled", on);
    settings.save();
    _apply();
}

void DPSMeter::_apply() {
    reset();
    if (enabled)
        Ship::dps_meter = this;
    else if (Ship::dps_meter == this)
        Ship::dps_meter = nullptr;
    // While the meter is off update() does not run, so update() can set the panel's visibility
    // without asking `enabled`.
    set_updating(enabled);
    panel->set_visible(enabled && !game.is_docked());
    if (panel->visible()) place_default();
}

void DPSMeter::reset() {
    _buckets = {};
    _rates = {};
    _now = 0;
    // With _refresh_in at zero the next update() counts at once.
    _in_bucket = _filled = _refresh_in = 0;
    _face->redraw();
}

// ---- counting

void DPSMeter::record(Ship& target, const Hit& hit, const LayerDamage& lost) {
    const Ship* player = game.player;
    const bool incoming = &target == player;
    // A hit without a source is the player's only if a structure dealt it.
    const bool ours = hit.source ? hit.source->controller() == player : hit.by_structure;
    // Whatever strikes the player's ship counts, whoever fired. A hit on another ship counts only
    // if it is ours and the target is not under the player's control too.
    if (!incoming && (!ours || target.controller() == player)) return;

    Rates& sums = _buckets[static_cast<size_t>(_now)];
    const DamageSplit split = damage_split(target, lost, hit.profile);
    for (const DamageType type : GameData::DMG_TYPES) {
        (incoming ? sums.in : sums.out)[type] += split.taken[type];
        // Only incoming damage needs its raw value, for the row that compares it with IN.
        if (incoming) sums.raw[type] += split.raw[type];
    }
}

void DPSMeter::update(double delta) {
    _filled = std::min(_filled + delta, WINDOW);
    _in_bucket += delta;
    // A slow frame may pass several buckets: 0.1 s in the bucket and a delta of 0.6 make two steps
    // and leave 0.2. Twenty steps clear the whole ring, so more would change nothing.
    for (int steps = 0; _in_bucket >= BUCKET && steps < BUCKETS; ++steps) {
        _in_bucket -= BUCKET;
        _now = (_now + 1) % BUCKETS;
        // This bucket still holds sums from one round ago, which must go before record() adds to
        // it.
        _buckets[static_cast<size_t>(_now)] = {};
    }
    if (_in_bucket >= BUCKET) _in_bucket = 0; // after a frame longer than the window
    panel->set_visible(!game.is_docked());
    _refresh_in -= delta;
    if (_refresh_in > 0) return;
    _refresh_in = BUCKET;
    _count();
}

void DPSMeter::_count() {
    // The ring covers 19 full buckets and the started one, so 4.75 s plus _in_bucket, or less soon
    // after a reset. The lower bound of one second keeps the first hits from reading too high: 300
    // damage after 0.25 s shows as 300, not 1200.
    const double span = std::clamp(std::min(_filled, BUCKET * (BUCKETS - 1) + _in_bucket), 1.0, WINDOW);
    Rates rates;
    for (const Rates& bucket : _buckets)
        for (const DamageType type : GameData::DMG_TYPES) {
            rates.out[type] += bucket.out[type] / span;
            rates.in[type] += bucket.in[type] / span;
            rates.raw[type] += bucket.raw[type] / span;
        }
    // Has to compare before _rates is overwritten. Equal rates need no new drawing.
    if (rates.out != _rates.out || rates.in != _rates.in || rates.raw != _rates.raw) _face->redraw();
    _rates = rates;
    // The windows around it may have moved since the last count.
    if (panel->shown()) place_default();
}

// ---- the panel

std::string DPSMeter::fmt(double rate) {
    // The limits lie where rounding would add a digit: 9994 stays "9994", 9995 becomes "10.0k",
    // and 99950 becomes "100k" instead of "100.0k".
    if (rate >= 99950) return strf("%dk", std::round(rate / 1000));
    if (rate >= 9995) return strf("%.1fk", rate / 1000);
    return strf("%d", std::round(rate));
}

void DPSMeter::_draw(Canvas& canvas) const {
    const double width = _face->size().x, column = (width - LABELS) / 4;
    double y = 0;
    // Text with room ends at the right edge of that room; with 0 it begins at x and has no limit.
    // y is taken by reference, so moving it on moves all that is written next.
    const auto write = [&](double x, double room, std::string_view text, double size, const Color& color) {
        const Vec2 at(x, y + 13);
        const Align align = room > 0 ? Align::END : Align::BEGIN;
        canvas.text_outline(at, text, size, {0, 0, 0, 0.7}, 3, align, room > 0 ? room : -1);
        canvas.text(at, text, size, color, align, room > 0 ? room : -1);
    };
    const auto cells = [&](const DamageProfile& rates, double size, auto color_of) {
        double x = LABELS;
        for (const DamageType type : GameData::DMG_TYPES) {
            write(x, column, fmt(rates[type]), size, rates[type] > 0 ? color_of(type) : C_ZERO);
            x += column;
        }
    };
    const auto type_color = [](DamageType type) { return GameData::DMG_COLORS[type]; };

    write(0, 0, "DPS 5s", SMALL, C_ACCENT);
    double x = LABELS;
    for (const DamageType type : GameData::DMG_TYPES) {
        write(x, column, GameData::DMG_SHORT[type], SMALL, type_color(type));
        x += column;
    }
    y += LINE + 1;
    const auto section = [&](std::string_view title, const DamageProfile& rates, const Color& color) {
        const double total = rates.sum();
        write(0, 0, title, SMALL, color);
        write(0, LABELS - 6, fmt(total), FONT, total > 0 ? Color(1, 1, 1) : C_ZERO);
        cells(rates, FONT, type_color);
        y += LINE;
        canvas.rect({0, y, width, BAR}, {0.1, 0.12, 0.15, 0.9});
        double from = 0;
        for (const DamageType type : GameData::DMG_TYPES) {
            if (rates[type] <= 0) continue;
            // Only positive rates get here, so an empty section does not divide by zero. Rates of
            // 30 and 10 on a width of 212 give parts of 159 and 53.
            const double part = width * rates[type] / total;
            canvas.rect({from, y, part, BAR}, type_color(type));
            from += part;
        }
        y += BAR + 4;
    };
    section("OUT", _rates.out, C_OUT);
    section("IN", _rates.in, C_IN);
    const double raw = _rates.raw.sum();
    // The share that resists took away: 200 raw and 50 taken give "raw -75%". Without raw damage
    // there is nothing to divide by, and the title stands alone.
    write(0, 0, raw > 0 ? strf("raw -%d%%", std::round((1 - _rates.in.sum() / raw) * 100)) : "raw", SMALL, C_DIM);
    cells(_rates.raw, SMALL, [](DamageType) { return C_DIM; });
}

void DPSMeter::place_default() {
    if (hud.places->placed("dps_meter") || hud.places->is_dragged(*panel)) return;
    const Vec2 screen = hud.size();
    Rect ship = hud.window_layout->area_of("ship");
    // Without an area for the ship, a strip at the bottom centre takes its place in the reckoning.
    if (ship.w <= 0) ship = {screen.x / 2 - 400, screen.y - 150, 800, 140};
    const Rect local = hud.window_layout->area_of("local");
    const Rect targets = hud.window_layout->area_of("targets"); // on a phone they stand all along the bottom
    // On a phone the panel ends 6 above the targets: on a screen 720 high with targets from 600,
    // below is 126 and the panel's lower edge is at 594.
    const double below = !hud.on_phone ? 10 : std::max(110.0, targets.w > 0 ? screen.y - targets.y + 6 : 0);
    // In order of preference: the lower right corner, under LOCAL, then above the ship's right and
    // left ends. The first free one wins.
    std::vector<Vec2> places{{screen.x - PLACED_SIZE.x - 8, screen.y - PLACED_SIZE.y - below}};
    if (local.w > 0) places.emplace_back(local.x, local.bottom() + 6);
    places.emplace_back(ship.right() - PLACED_SIZE.x, ship.y - PLACED_SIZE.y - 4);
    places.emplace_back(ship.x, ship.y - PLACED_SIZE.y - 4);

    std::vector<Rect> taken;
    for (const char* key : {"ship", "overview", "selected", "info", "local", "targets", "zoom"})
        taken.push_back(hud.window_layout->area_of(key));
    const auto is_free = [&](const Vec2& at) {
        const Rect wanted{at.x, at.y, PLACED_SIZE.x, PLACED_SIZE.y};
        // The intersection equals the wanted place only if all of it lies on the HUD.
        return hud.own_rect().intersection(wanted) == wanted &&
               std::ranges::none_of(taken, [&](const Rect& area) { return area.overlaps(wanted); });
    };
    const auto found = std::ranges::find_if(places, is_free);
    // With no free place the first one serves, covered or not, unless LOCAL has an area.
    Vec2 at = found == places.end() ? places.front() : *found;
    if (found == places.end() && local.w > 0) // large texts leave less room, and LOCAL makes some
        at = free_corner(PLACED_SIZE, screen, taken).value_or(Vec2(local.right(), local.bottom()) - PLACED_SIZE);
    if (panel->position() != at) panel->set_position(at);
}

} // namespace kt
