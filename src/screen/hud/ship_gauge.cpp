/*
 * Draws the ship's gauge: speed dial, three layers of hit points, cargo, hull alarm and capacitor.
 * `refresh` reads the ship into a `GaugeReading` and asks for a redraw only if that differs from
 * the last one; `draw` paints the stored reading and doesn't touch the game. A `DamageGhost` for
 * each layer remembers recent losses between readings, so that they stay visible for a while. The
 * drawing functions are given all they show, the time for blinking included, in the reading.
 */
#include "screen/hud/ship_gauge.h"

#include <cmath>

#include "engine/base/clock.h"
#include "engine/base/text.h"
#include "game/core/figures.h"
#include "game/game.h"
#include "game/stores.h"
#include "screen/core/widgets.h"
#include "screen/hud.h"
#include "screen/ship_menus.h"
#include "sim/ship.h"

namespace kt {

static constexpr Color C_SHIELD{0.35, 0.65, 1.0}, C_ARMOR{0.9, 0.6, 0.3}, C_HULL{0.85, 0.85, 0.85},
    C_CAP{1.0, 0.85, 0.35}, C_FRAME{0.4, 0.7, 0.8, 0.35}, C_FRAME_HI{0.55, 0.85, 0.95, 0.75},
    C_EMPTY{0.11, 0.13, 0.16, 0.95}, C_GHOST{1.0, 0.97, 0.9, 0.9}, C_SPEED{0.45, 0.9, 1.0}, C_WARP{0.75, 0.6, 1.0},
    C_WARN_A{1.0, 0.68, 0.18}, C_WARN_R{1.0, 0.25, 0.2}, WHITE{1, 1, 1};
// `draw_dial` uses the value of `Nav` as the index without a check, so a new value needs its name
// at the same place here.
static constexpr std::string_view NAV_NAMES[] = {"STOPPED",    "MANUAL",   "APPROACH", "ORBIT",
                                                 "KEEP RANGE", "ALIGNING", "WARPING"}; // by `Nav`

// ---- what the gauge reads

void DamageGhost::update(double share, int64_t now) {
    // Drops of up to 0.05% of the layer don't count as a hit and don't restart the hold.
    static constexpr double LEAST_LOSS = 0.0005;
    // Real shares are from 0 to 1, so a negative one means that nothing has been read yet. The
    // first reading sets all three values, so that no loss shows.
    if (_share < 0) {
        _share = _ghost = _peak = share;
        return;
    }
    if (share < _share - LEAST_LOSS) {
        // A hit during the drain starts from where the ghost stands, so it doesn't jump: with the
        // ghost at 0.8 and the share falling from 0.6 to 0.5, the new peak is 0.8. `_share` still
        // has to hold the previous value here.
        _peak = std::max(_ghost, _share);
        _hit = now;
    }
    _share = share;
    // Negative during HOLD, which the clamp turns into 0. With a peak of 0.9 and a share of 0.5
    // the ghost waits at 0.9 for HOLD, then sinks to 0.5 within DRAIN.
    const double drained = static_cast<double>(now - _hit - HOLD) / DRAIN;
    // Repairs can lift the share past the sinking ghost; the maximum keeps the ghost from falling
    // below it.
    _ghost = std::max(share, lerp(_peak, share, ease(Ease::SMOOTH, clamp01(drained))));
}

ShipGauge::ShipGauge(Hud& hud) : _hud(hud) {
    mouse = MouseFilter::PASS;
    // Apart from the frame, the parts are drawn at fixed coordinates meant for this size, so a
    // change here needs one there too.
    set_custom_minimum({340, 128});
    on_card_click(*this, [this] { open_ship_menu(_hud); });
}

// Needs a player's ship, which `refresh` checks. It also moves the ghosts on, so it isn't a mere
// read.
GaugeReading ShipGauge::_read() {
    const SpaceGame& game = *_hud.game;
    const Ship& ship = *game.player;
    const int64_t now = Clock::ticks_msec();
    GaugeReading reading{.nav = ship.nav,
                         .speed = length(ship.velocity),
                         .top_speed = ship.max_speed(),
                         .throttle = clamp01(ship.speed_fraction),
                         .cap = ship.cap,
                         .max_cap = ship.max_cap,
                         .cargo = game.stores.hold_used(),
                         .hold = game.stores.hold_size()};
    const double points[] = {ship.shield, ship.armor, ship.hull};
    const double most[] = {ship.max_shield, ship.max_armor, ship.max_hull};
    for (size_t i = 0; i < reading.layers.size(); ++i) {
        // The ghost has to be updated before the next line asks it for its values. The lower bound
        // avoids a division by zero for a layer with no maximum.
        _ghosts[i].update(clamp01(points[i] / std::max(most[i], 0.001)), now);
        reading.layers[i] = {_ghosts[i].share(), _ghosts[i].reaches(), _ghosts[i].since_hit(now)};
    }
    // At a dock only alarms blink.
    if (!game.is_docked() || reading.critical() || reading.cap_share() < GaugeReading::CAP_LOW) reading.now = now;
    return reading;
}

void ShipGauge::refresh() {
    const bool on = ok(_hud.game->player);
    const GaugeReading reading = on ? _read() : GaugeReading();
    // At a dock without an alarm `now` keeps its default, so the clock in the reading doesn't
    // cause redraws there.
    if (on == _on && reading == _shown) return;
    _on = on;
    _shown = reading;
    redraw();
}

void ShipGauge::draw(Canvas& canvas) {
    if (_on) draw_gauge(canvas, size(), _shown);
}

// ---- drawing: `y` of a text is its baseline

static void centered(Canvas& canvas, double x, double width, double y, std::string_view text, double size,
                     const Color& color) {
    canvas.text({x, y}, text, size, color, Align::CENTER, width);
}

// Ends at `right`. Each character stands in a cell of its own, so that changing digits don't make the others jump.
static void figures(Canvas& canvas, double right, double y, std::string_view text, double size, const Color& color) {
    // Widths relative to a digit's cell, which is 0.62 of the text size. At size 12 a digit takes
    // 7.44 and a per cent sign 10.04, so "75%" is 24.92 wide.
    const auto cell_of = [](char c) {
        if (c == '/' || c == ',' || c == '.') return 0.6;
        if (c == '%' || c == 'm') return 1.35;
        return c == ' ' ? 0.5 : 1.0;
    };
    // Goes from the last character to the first, as the right end is the fixed one. Testing before
    // decrementing lets the unsigned index stop at 0, also for an empty text. Each byte is taken
    // as a character, so the text has to be ASCII.
    for (size_t i = text.size(); i-- > 0;) {
        const double cell = 0.62 * size * cell_of(text[i]);
        right -= cell;
        if (text[i] != ' ') centered(canvas, right, cell, y, text.substr(i, 1), size, color);
    }
}

// From `a` to `b`, its top shifted to the right by `slant`.
static std::array<Vec2, 4> slanted(double a, double b, double y, double height, double slant) {
    // Clockwise from the top left corner; `draw_cells` relies on this order for its outline.
    return {{{a + slant, y}, {b + slant, y}, {b, y + height}, {a, y + height}}};
}

static void slanted_cell(Canvas& canvas, double a, double b, double y, double height, double slant,
                         const Color& color) {
    // Skips slivers, and also the empty spans that callers pass for cells with nothing lit or
    // lost.
    if (b - a >= 0.25) canvas.polygon(slanted(a, b, y, height, slant), color);
}

// Swings between 0 and 1. The rate is in radians per millisecond: 0.012 repeats after about 524
// ms, 0.006 after about 1047 ms.
static double wave(double rate, int64_t now) { return 0.5 + 0.5 * std::sin(rate * static_cast<double>(now)); }

static void draw_frame(Canvas& canvas, const Vec2& size) {
    canvas.rect({1, 1, size.x - 2, size.y - 2}, {0.03, 0.05, 0.08, 0.35});
    for (const double y : {1.5, size.y - 1.5}) canvas.line({14, y}, {size.x - 14, y}, C_FRAME.with_alpha(0.18));
    for (const double x : {1.5, size.x - 1.5})
        for (const double y : {1.5, size.y - 1.5}) {
            // The arms of a corner point inwards: right or down from a near edge, left or up from
            // a far one.
            const double in_x = x < 9 ? 9 : -9, in_y = y < 9 ? 9 : -9;
            const Vec2 corner[] = {{x + in_x, y}, {x, y}, {x, y + in_y}};
            canvas.polyline(corner, C_FRAME_HI, 1.5);
        }
    // These two lines part the dial, the layers and the capacitor.
    for (const double x : {104, 292}) canvas.line({x, 10}, {x, size.y - 10}, C_FRAME);
}

static void draw_dial(Canvas& canvas, const GaugeReading& now) {
    constexpr Vec2 CENTER{53, 66};
    // With `y` pointing down, the angles run clockwise from the lower left over the top to the
    // lower right and leave a gap below. Half of the sweep is 135 + 135 = 270 degrees, straight
    // up.
    constexpr double RADIUS = 36, FROM = radians(135), SWEEP = radians(270);
    const bool warps = now.nav == Nav::WARPING;
    const Color& color = warps ? C_WARP : C_SPEED;
    // In warp the dial is full whatever the speed.
    const double share = warps ? 1 : clamp01(now.speed / std::max(now.top_speed, 0.001));
    const auto at = [&](double part, double radius) {
        const double angle = FROM + SWEEP * part;
        return CENTER + radius * Vec2(std::cos(angle), std::sin(angle));
    };
    centered(canvas, 6, 94, 15, NAV_NAMES[static_cast<size_t>(now.nav)], 11, color);

    canvas.arc(CENTER, RADIUS, FROM, FROM + SWEEP, 40, C_EMPTY, 5);
    for (int i = 0; i <= 10; ++i) {
        const bool major = i % 5 == 0;
        canvas.line(at(i / 10.0, 40), at(i / 10.0, major ? 45 : 42.5), C_DIM.with_alpha(major ? 0.8 : 0.45),
                    major ? 1.5 : 1);
    }
    // The wide faint arc goes first, as a glow under the narrow bright one.
    if (share > 0.002) {
        canvas.arc(CENTER, RADIUS, FROM, FROM + SWEEP * share, 40, color.with_alpha(0.18), 10);
        canvas.arc(CENTER, RADIUS, FROM, FROM + SWEEP * share, 40, color, 4);
    }
    const Vec2 tip = at(now.throttle, 33), base = at(now.throttle, 26);
    // At a right angle to the line from base to tip and half as long. The marker is 7 long, so its
    // base reaches 3.5 to each side, and its tip points at the ring.
    const Vec2 side = Vec2(base.y - tip.y, tip.x - base.x) / 2.0;
    const Vec2 marker[] = {tip, base + side, base - side};
    canvas.polygon(marker, WHITE.with_alpha(0.9));

    const std::string speed = warps ? "WARP" : whole(now.speed * GameData::UNIT_M);
    // More than five characters get a smaller size to fit inside the ring.
    centered(canvas, 8, 90, 73, speed, speed.size() <= 5 ? 20 : 16, WHITE);
    centered(canvas, 8, 90, 88, warps ? "AU/s" : "m/s", 11, C_DIM);
    centered(canvas, 6, 94, 121, strf("THR %d%%", std::round(now.throttle * 100)), 11, C_DIM.with_alpha(0.9));
}

static constexpr double HEIGHT = 13, SLANT = 3.5, STEP = 11.2, GAP = 2.2; // of the ten cells of a layer

static void draw_cells(Canvas& canvas, double first, double y, const GaugeReading::Layer& layer, const Color& color) {
    const Color lit = color == C_HULL ? color : color * Color(1.1, 1.1, 1.1);
    for (int cell = 0; cell < 10; ++cell) {
        const double left = first + cell * STEP, width = STEP - GAP;
        // Each cell shows its own tenth. With a share of 0.47 and a ghost of 0.62, cells 0 to 3
        // are lit and cell 4 is lit for 0.7 of its 9 units; the loss covers the rest of cell 4,
        // all of cell 5 and 0.2 of cell 6.
        const double full = left + width * clamp01(layer.share * 10 - cell);
        const double lost = left + width * clamp01(layer.ghost * 10 - cell);
        slanted_cell(canvas, left, left + width, y, HEIGHT, SLANT, C_EMPTY);
        slanted_cell(canvas, left, full, y, HEIGHT, SLANT, lit);
        slanted_cell(canvas, left + 0.45 * SLANT, full + 0.45 * SLANT, y, 0.35 * HEIGHT, 0.35 * SLANT,
                     WHITE.with_alpha(0.16));
        slanted_cell(canvas, full, lost, y, HEIGHT, SLANT, color.lerp(C_GHOST, 0.7).with_alpha(0.42));
        // A loss this narrow gets no outline, which would cover its fill.
        if (lost - full <= 1) continue;
        const auto corners = slanted(full, lost, y, HEIGHT, SLANT);
        const Vec2 edge[] = {corners[0], corners[1], corners[2], corners[3], corners[0]};
        canvas.polyline(edge, C_GHOST);
    }
}

static void draw_layer(Canvas& canvas, const GaugeReading& now, size_t index) {
    // In the order in which `_read` fills the layers; index 2 has to stay the hull, which alone
    // can be critical.
    static constexpr struct {
        std::string_view tag;
        Color color;
    } LOOKS[] = {{"SHD", C_SHIELD}, {"ARM", C_ARMOR}, {"HUL", C_HULL}};
    const auto& [tag, color] = LOOKS[index];
    const GaugeReading::Layer& layer = now.layers[index];
    const bool critical = index == 2 && now.critical();
    double x = 110, y = 9 + 20.0 * static_cast<double>(index), flash = 0;
    // For SHAKE milliseconds after a hit the row trembles, by up to 2 sideways and 1 up or down,
    // fading evenly to rest. Tag, cells, outline and number all start from `x` and `y`, so they
    // move as one. `flash` also whitens and thickens the outline.
    if (layer.since_hit < DamageGhost::SHAKE) {
        const auto t = static_cast<double>(layer.since_hit);
        flash = 1 - t / DamageGhost::SHAKE;
        x += std::sin(0.11 * t) * 2 * flash;
        y += std::cos(0.07 * t) * flash;
    }
    canvas.text({x, y + 11}, tag, 11, color);
    const double first = x + 28; // the left end of the cells
    draw_cells(canvas, first, y, layer, color);

    // An outline with cut corners.
    const double left = first - 2, right = first + 10 * STEP + 2 - GAP, top = y - 2, bottom = y + 15;
    // The outline is 17 high and a cell 13, so the slant grows in proportion, to about 4.6, which
    // keeps their sides parallel.
    const double slant = SLANT * 17 / 13;
    const Vec2 outline[] = {
        {left + slant + 3, top}, {right + slant - 0.9, top}, {right + slant, top + 3},         {right, bottom},
        {left + 3, bottom},      {left, bottom - 1.2},       {left + 0.55 * slant, top + 1.2}, {left + slant + 3, top}};
    const Color edge = critical ? C_WARN_R.with_alpha(0.45 + 0.45 * wave(0.012, now.now)) : color.with_alpha(0.35);
    canvas.polyline(outline, edge.lerp(WHITE, flash), 1 + 1.2 * flash);
    figures(canvas, x + 178, y + 11, strf("%d%%", std::round(layer.share * 100)), 12,
            critical ? C_WARN_R.lerp(WHITE, 0.25) : color);
}

static void draw_cargo(Canvas& canvas, const GaugeReading& now) {
    // The lower bound on the hold avoids a division by zero. 60 of 80 gives 0.75, which is still
    // green, and a bar of 81 out of 108.
    const double share = clamp01(now.cargo / std::max(now.hold, 1.0));
    const Color color = share >= 0.98 ? Color(1, 0.35, 0.3) : share >= 0.8 ? Color(1, 0.7, 0.3) : Color(0.45, 0.9, 0.6);
    canvas.text({110, 78}, "CRG", 11, color.lerp(C_DIM, 0.3));
    slanted_cell(canvas, 138, 246, 70, 6, 3, C_EMPTY);
    if (share > 0.001) slanted_cell(canvas, 138, 138 + 108 * share, 70, 6, 3, color);
    figures(canvas, 288, 78, strf("%d%%", share * 100), 11, color);
    figures(canvas, 288, 92, strf("%s/%s m3", whole(now.cargo), whole(now.hold)), 11, C_DIM);
}

static void draw_status(Canvas& canvas, const GaugeReading& now) {
    // Without an alarm there is just a faint line and text, and nothing here depends on the time.
    if (!now.critical()) {
        canvas.line({110, 108}, {286, 108}, C_FRAME.with_alpha(0.25));
        return centered(canvas, 110, 178, 121, "SYSTEMS NOMINAL", 11, C_DIM.with_alpha(0.55));
    }
    // Changes between red and amber every 260 ms. `_read` passes the time on for a critical hull
    // even at a dock, so the alarm blinks there too.
    const bool on = now.now / 260 % 2 == 0;
    const Color& color = on ? C_WARN_R : C_WARN_A;
    const Rect box{108, 106, 182, 20};
    canvas.rect(box, color.with_alpha(on ? 0.14 : 0.08));
    canvas.frame(box, color.with_alpha(0.7));
    for (int i = 0; i < 3; ++i) {
        // One chevron of three is bright for 120 ms in the order 0, 2, 1, so the light runs from
        // the inner one to the outer. `way` mirrors the left side onto the right.
        const Color lit = color.with_alpha((now.now / 120 + i) % 3 == 0 ? 1 : 0.45);
        for (const int way : {1, -1}) {
            const double x = way > 0 ? 114 + 7 * i : 284 - 7 * i;
            const Vec2 chevron[] = {{x, 110}, {x + 4 * way, 116}, {x, 122}};
            canvas.polyline(chevron, lit, 2);
        }
    }
    centered(canvas, 108, 182, 121, "HULL CRITICAL", 12, on ? WHITE : C_WARN_A);
}

static void draw_capacitor(Canvas& canvas, const GaugeReading& now) {
    const double share = now.cap_share(), pulse = wave(0.006, now.now);
    centered(canvas, 294, 44, 15, "CAP", 11, C_CAP);
    canvas.rect({311, 20, 10, 3}, C_CAP.with_alpha(0.55));
    canvas.rect({303, 23, 26, 70}, {0.02, 0.03, 0.05, 0.8});
    canvas.frame({303, 23, 26, 70}, C_CAP.with_alpha(0.45));
    // Below CAP_LOW the colour pulses between 50% and 80% of the way to red.
    const Color lit = share < GaugeReading::CAP_LOW ? C_CAP.lerp(C_WARN_R, 0.5 + 0.3 * pulse) : C_CAP;
    for (int i = 0; i < 10; ++i) {
        // Cells are stacked from the bottom up, 6.8 apart, and each fills from its own bottom. A
        // share of 0.35 lights three cells and the lower 2.5 units of the fourth.
        const double top = 92 - 6.8 * (i + 1) + 1.2, height = 5;
        canvas.rect({306, top, 20, height}, C_EMPTY);
        const double filled = height * clamp01(share * 10 - i);
        if (filled <= 0) continue;
        canvas.rect({306, top + height - filled, 20, filled}, lit);
        canvas.rect({306, top + height - filled, 7, filled}, WHITE.with_alpha(0.18));
    }
    if (share > 0.01)
        for (int i = 0; i < 3; ++i) {
            // A glow at the height of the charge: ten cells make 68, so a half charge lies at 92 -
            // 34 = 58. Each further band is wider and fainter, and all of them breathe with
            // `pulse`.
            const double wider = 2 + 2.5 * i, level = 92 - 68 * share;
            canvas.rect({305 - wider, level - 0.6 * wider, 22 + 2 * wider, 1.2 * wider},
                        C_CAP.with_alpha((0.16 - 0.05 * i) * (0.7 + 0.3 * pulse)));
        }
    figures(canvas, 334, 108, strf("%d", now.cap), 12, C_CAP);
    figures(canvas, 334, 122, strf("/%d", now.max_cap), 11, C_CAP.with_alpha(0.6));
}

void draw_gauge(Canvas& canvas, const Vec2& size, const GaugeReading& now) {
    // The frame comes first because it fills the background that the other parts lie on.
    draw_frame(canvas, size);
    draw_dial(canvas, now);
    for (size_t layer = 0; layer < now.layers.size(); ++layer) draw_layer(canvas, now, layer);
    draw_cargo(canvas, now);
    draw_status(canvas, now);
    draw_capacitor(canvas, now);
}

} // namespace kt
