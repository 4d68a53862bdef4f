/*
 * Shows a fight as floating numbers, arcs towards attackers and a red glow along the screen's
 * edges. Ships reach it through `Ship::combat_fx`, and `number`, `miss` and `incoming` merely
 * record what happened. `update` ages these records and drops what has expired; `draw` works out
 * motion and fading from the ages, and places from where ship and camera are now.
 */
#include "screen/hud/combat_fx.h"

#include "engine/base/random.h"
#include "engine/base/text.h"
#include "game/core/camera_rig.h"
#include "game/game.h"
#include "screen/hud.h"
#include "sim/ship.h"

namespace kt {

// The most numbers kept at once; one more pushes out the oldest.
static constexpr size_t MOST = 48;
static constexpr double LIFE = 1, DOT_LIFE = 1.5, MERGE = 0.25, ARC_LIFE = 1.1, GLOW_FADE = 2.2; // seconds
static constexpr double GLOW_DEPTH = 60;
static constexpr Color C_INCOMING{1.0, 0.3, 0.25}, C_DOT{0.62, 1.0, 0.38}, C_MISS{0.68, 0.72, 0.76};

static Color layer_color(Layer layer) {
    if (layer == Layer::HULL) return {1.0, 0.42, 0.35};
    return layer == Layer::ARMOR ? Color(1.0, 0.72, 0.38) : Color(0.5, 0.8, 1.0);
}

CombatFX::CombatFX(Hud& hud) : _hud(hud) {
    mouse = MouseFilter::IGNORE;
    fill_parent();
    set_updating();
    // Registers itself as the receiver of what ships report.
    Ship::combat_fx = this;
}

CombatFX::~CombatFX() {
    // Another instance may have registered itself since; its pointer must survive the end of this
    // one.
    if (Ship::combat_fx == this) Ship::combat_fx = nullptr;
}

// ---- what happens

void CombatFX::number(Ship& ship, const Number& number) {
    // Would be shown as 0.
    if (number.amount < 0.5) return;
    // Hits of one kind on one ship in quick succession add up: 30 and then 12 within a quarter of
    // a second show as 42. The age isn't reset, so under steady fire a new number begins after
    // each MERGE instead of one growing forever.
    for (Floating& known : _numbers) {
        Number& told = known.told;
        if (known.ship != &ship || known.miss || known.age >= MERGE || told.incoming != number.incoming ||
            told.dot != number.dot)
            continue;
        told.amount += number.amount;
        told.crit |= number.crit;
        told.layer = std::max(told.layer, number.layer);
        return;
    }
    _add(ship, number, false);
}

void CombatFX::miss(Ship& ship) { _add(ship, {}, true); }

// The random offset keeps numbers of the same ship from lying exactly on one another. New ones go
// to the end, which keeps the list sorted by age and its first entry the oldest.
void CombatFX::_add(Ship& ship, const Number& number, bool miss) {
    Floating made{.ship = &ship, .told = number, .miss = miss, .life = number.dot ? DOT_LIFE : LIFE};
    made.jitter.x = visual_dice().range(-18.0, 18.0);
    made.jitter.y = visual_dice().range(-6.0, 6.0);
    made.height = 0.6 * ship.radius;
    _numbers.push_back(made);
    if (_numbers.size() > MOST) _numbers.erase(_numbers.begin());
}

void CombatFX::incoming(Ship* source, Layer layer) {
    // Set before the source is checked: a hull hit glows even when nobody is known to have caused
    // it.
    if (layer == Layer::HULL) _glow = 1;
    if (!source) return;
    // One arc for each attacker: a new hit replaces the old entry, and its arc starts again at
    // full strength.
    std::erase_if(_attackers, [&](const Attacker& known) { return known.ship == source; });
    _attackers.push_back({source});
}

void CombatFX::update(double delta) {
    if (_numbers.empty() && _attackers.empty() && _glow <= 0) return;
    for (Floating& number : _numbers) number.age += delta;
    for (Attacker& attacker : _attackers) attacker.age += delta;
    std::erase_if(_numbers, [](const Floating& number) { return number.age >= number.life; });
    std::erase_if(_attackers, [](const Attacker& known) { return !known.ship || known.age > ARC_LIFE; });
    // GLOW_FADE is a rate here: at 2.2 per second, a full glow is gone after about 0.45 seconds.
    _glow = std::max(_glow - GLOW_FADE * delta, 0.0);
    // Also reached in the update that drops the last entry, so that the final picture is wiped
    // before the early return above takes over.
    redraw();
}

// ---- how it looks

void CombatFX::draw(Canvas& canvas) {
    if (_numbers.empty() && _attackers.empty() && _glow <= 0) return;
    const Camera& camera = _hud.game->camera_rig->camera;
    for (const Floating& number : _numbers) _draw_number(canvas, camera, number);
    for (const Attacker& attacker : _attackers) _draw_arc(canvas, camera, attacker);
    _draw_glow(canvas);
}

void CombatFX::_draw_number(Canvas& canvas, const Camera& camera, const Floating& number) const {
    if (!number.ship || !number.ship->in_tree()) return;
    const Vec3 anchor = number.ship->global_position() + UP * number.height;
    if (camera.is_behind(anchor)) return;
    const auto& [amount, layer, incoming, dot, crit] = number.told;
    const double progress = number.age / number.life;
    // Fully opaque for the first 60% of its life, then fading evenly: at 80% the opacity is 0.5.
    const double opacity = 1 - clamp01((progress - 0.6) / 0.4);

    std::string text = strf("%d", std::round(amount));
    Color color = layer_color(layer);
    double size = 15;
    // The order of the cases matters: damage over time looks the same whether it is incoming or
    // not, and a crit is added on top of whichever case was taken.
    if (number.miss) {
        text = "miss";
        color = C_MISS;
        size = 13;
    } else if (dot) {
        text = "~" + text;
        color = C_DOT;
        size = 13;
    } else if (incoming) {
        text = "-" + text;
        color = C_INCOMING.lerp(color, 0.25);
        size = 18;
    }
    if (crit) {
        text += "!";
        size += 5;
        color = color.lerp({1, 1, 0.8}, 0.4);
    }
    // Starts at 1.35 times its size and settles within an eighth of a second: 15 begins as 20.
    size = std::round(size * (1 + 0.35 * std::max(0.0, 1 - number.age * 8))); // born larger
    static constexpr double ROOM = 200; // across which it is centred
    const Vec2 rise(-ROOM / 2, (dot ? -16 : -28) * progress);
    const Vec2 at = camera.to_canvas(anchor) + number.jitter + rise;
    canvas.text_outline(at, text, size, {0, 0, 0, 0.85 * opacity}, 4, Align::CENTER, ROOM);
    canvas.text(at, text, size, color.with_alpha(opacity), Align::CENTER, ROOM);
}

void CombatFX::_draw_arc(Canvas& canvas, const Camera& camera, const Attacker& attacker) const {
    if (!attacker.ship) return;
    const Vec3 from = attacker.ship->global_position();
    const Vec2 middle = camera.to_canvas(_hud.game->camera_rig->position()); // of what the player sees
    // A point behind the camera is projected to the opposite side, so its direction is turned
    // round to make the arc point the right way.
    const Vec2 way = (camera.to_canvas(from) - middle) * (camera.is_behind(from) ? -1.0 : 1.0);
    // Too close to the middle to give a direction.
    if (length(way) < 1) return;
    const double angle = std::atan2(way.y, way.x), radius = 0.3 * std::min(this->size().x, this->size().y);
    const double fade = 1 - attacker.age / ARC_LIFE;
    canvas.arc(middle, radius, angle - 0.28, angle + 0.28, 16, {1.0, 0.25, 0.2, 0.75 * fade}, 7);
    canvas.arc(middle, radius + 7, angle - 0.16, angle + 0.16, 12, {1.0, 0.55, 0.45, 0.6 * fade}, 3);
}

void CombatFX::_draw_glow(Canvas& canvas) const {
    if (_glow <= 0) return;
    const Color edge(0.9, 0.1, 0.05, 0.28 * _glow), inner = edge.with_alpha(0);
    const Vec2 size = this->size();
    // They must go clockwise on the screen: turning the way from one corner to the next by a
    // quarter then points inwards. Along the top edge, (1, 0) becomes (0, 1), which is down.
    const Vec2 corners[] = {{0, 0}, {size.x, 0}, size, {0, size.y}};
    for (int i = 0; i < 4; ++i) {
        const Vec2 a = corners[i], b = corners[(i + 1) % 4];
        const Vec2 along = normalized(b - a), inwards = Vec2(-along.y, along.x) * GLOW_DEPTH;
        const Vec2 band[] = {a, b, b + inwards, a + inwards};
        // The colour runs from the edge to nothing at GLOW_DEPTH. Neighbouring bands overlap in
        // the corners, where the red is therefore stronger.
        const Color colors[] = {edge, edge, inner, inner};
        canvas.polygon(band, colors);
    }
}

} // namespace kt
