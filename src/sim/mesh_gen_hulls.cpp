/*
 * Puts ships together from plates, boxes and round parts where no model file exists for them.
 * ship_model asks for the file first; otherwise shape_of runs a HullBuilder once for each hull id
 * and keeps the result, from which HullShape::make produces any number of models. The builder
 * turns shares of the hull into units, adds every part to one kit and ends with finish. Body and
 * extras come before turrets and engines, which read the top and eng_w that a body may have
 * changed.
 */
#include "sim/mesh_gen_hulls.h"

#include <unordered_map>

#include "engine/base/text.h"

namespace kt {

namespace {

// The style decides: a hull that names one must bring its own sizes, and they must not be 0, since
// much here divides by them. Without one, a radius of 10 gives 16 by 11 by 3.5 units.
HullModelSpec spec_of(const HullDef& hull) {
    if (!hull.model.style.empty()) return hull.model;
    return {.style = "wedge", .len = hull.radius * 1.6, .w = hull.radius * 1.1, .h = hull.radius * 0.35, .engines = 2};
}

// On a frigate plates are as large as on a capital ship, or nearly so, and that is what makes a capital ship look large.
double plate_size(double length) { return length < 12 ? 5 : length < 26 ? 7 : length < 55 ? 9 : 12; }

// How the plates of a family are bent: widths of deck and keel, the upright part of the flank and how far the ends are
// drawn in.
struct Edges {
    std::string_view family;
    double top, bottom, side, ends;
};
// The first entry also serves every family that is not listed, so its place matters.
constexpr Edges EDGES[] = {
    {"frontier", 0.74, 0.62, 0.4, 0.84},     {"solar", 0.6, 0.78, 0.15, 0.8},      {"longshot", 0.62, 0.6, 0.5, 0.8},
    {"ironclad", 0.82, 0.88, 0.62, 0.86},    {"prospector", 0.88, 0.8, 0.7, 0.92}, {"ferry", 0.84, 0.8, 0.6, 0.9},
    {"freight", 0.92, 0.9, 0.84, 0.96},      {"swarm", 0.66, 0.5, 0.25, 0.8},      {"nova", 0.7, 0.7, 0.42, 0.84},
    {"furnace", 0.86, 0.72, 0.6, 0.9},       {"blight", 0.6, 0.6, 0.3, 0.72},      {"mender", 0.6, 0.6, 0.36, 0.76},
    {"grove", 0.5, 0.6, 0.2, 0.7},           {"kindle", 0.66, 0.66, 0.42, 0.8},    {"syndicate", 0.5, 0.7, 0.1, 0.74},
    {"freebooters", 0.92, 0.84, 0.76, 0.93}, {"hive", 0.6, 0.5, 0.3, 0.55},        {"covenant", 0.4, 0.5, 0.3, 0.7}};

const Edges& edges_of(std::string_view family) {
    for (const Edges& edges : EDGES)
        if (edges.family == family) return edges;
    return EDGES[0];
}

// A radius right on a limit belongs to the larger rank: 12 gives 3, not 2.
int rank_of(const HullDef& hull) {
    return hull.radius < 5     ? 0
           : hull.radius < 7.5 ? 1
           : hull.radius < 12  ? 2
           : hull.radius < 17  ? 3
           : hull.radius < 26  ? 4
                               : 5;
}

} // namespace

// Members are set in the order in which the class declares them, so spec must stay before W, H and
// L, and these before top and eng_w. The hull is kept by reference and must outlive the builder.
// The seed comes from the id, which gives a hull the same clutter every time.
HullBuilder::HullBuilder(const HullDef& hull)
    : hull(hull), spec(spec_of(hull)), W(spec.w), H(spec.h), L(spec.len),
      family(hull.npc ? hull.faction : GameData::ship_line(hull.id)), rank(rank_of(hull)), top(0.5 * H),
      eng_w(0.55 * W), _random(text_hash(hull.id)) {
    // Every Paint needs its line here and room in _paints, which holds 11.
    _paint(Paint::HULL) = MeshGen::mat(hull.color.lightened(0.1), 0.35, 0.45);
    _paint(Paint::LIGHT) = MeshGen::mat(hull.color.lightened(0.34), 0.35, 0.45);
    _paint(Paint::DARK) = MeshGen::mat(hull.color.darkened(0.45), 0.3, 0.6);
    _paint(Paint::TRIM) = MeshGen::mat(hull.color.lerp(hull.accent, 0.6).darkened(0.15), 0.3, 0.5);
    _paint(Paint::ORE) = MeshGen::mat(hull.accent.lerp({0.35, 0.27, 0.2}, 0.7), 0.1, 0.95);
    _paint(Paint::GLASS) = MeshGen::mat(hull.accent.lerp({0.05, 0.08, 0.12}, 0.82), 0.5, 0.12);
    _paint(Paint::ACCENT) = MeshGen::glow(hull.accent, hull.model.style.empty() ? 2.5 : 1.3);
    _paint(Paint::HOT) = MeshGen::glow(hull.accent, 3);
    _paint(Paint::LAMP) = MeshGen::glow({1, 0.86, 0.62}, 1.5);
    _paint(Paint::DRILL) = MeshGen::glow({0.5, 1.0, 0.6}, 4);
    _paint(Paint::ENGINE) = MeshGen::glow(hull.engine, 2);
}

// The size is applied before the turn, along the shape's own axes. A turned part therefore keeps
// its form, but its sizes no longer match the hull's axes, which rod and hoop have to make up for.
void HullBuilder::put(const MeshRef& shape, const Vec3& size, const Vec3& at, Paint paint, const Vec3& turn) {
    const Vec3 unit(W, H, L);
    _kit.add(shape, at * unit, _paint(paint), turn, size * unit);
}

void HullBuilder::box(const Vec3& size, const Vec3& at, Paint paint, const Vec3& turn) {
    put(Mesh::box(1, 1, 1), size, at, paint, turn);
}

void HullBuilder::ball(const Vec3& size, const Vec3& at, Paint paint) {
    put(Mesh::sphere(0.5, 14, 8), size, at, paint);
}

// The divisions undo what put multiplies by. With W 10, H 4 and L 20, a rod of thickness 0.1 and
// length 0.5 gets the size {0.1, 2.5, 0.05}, which is 1 by 10 by 1 units before it is turned.
void HullBuilder::rod(double thickness, double length, const Vec3& at, Paint paint, double front) {
    // It is made upright: its height becomes its length.
    put(Mesh::cylinder(0.5, 0.5 * front, 1, 12), {thickness, length * L / H, thickness * W / L}, at, paint, {90, 0, 0});
}

void HullBuilder::hoop(double width, double height, const Vec3& at, Paint paint, double thickness) {
    // The mean of width and height in units. It sets how deep the ring is along the hull, so that
    // the ring is neither flat nor a tube when the two differ.
    const double depth = (width * W + height * H) / 2;
    put(Mesh::torus(0.5 - thickness, 0.5, 32, 6), {width, depth / H, height * H / L}, at, paint, {90, 0, 0});
}

void HullBuilder::flat_hoop(double width, double length, const Vec3& at, Paint paint, double thickness) {
    const double depth = (width * W + length * L) / 2;
    put(Mesh::torus(0.5 - thickness, 0.5, 32, 6), {width, depth / H, length}, at, paint);
}

void HullBuilder::limb(const Vec3& from, const Vec3& to, double thickness, Paint paint, double tip) {
    // Worked out in units, since angles between shares would be wrong wherever W, H and L differ.
    // The two places must not be the same, or reach is 0 and the division below fails.
    const Vec3 unit(W, H, L), way = (to - from) * unit;
    const double reach = length(way), thick = thickness * W;
    const MeshRef shape = plated({{.z = -reach / 2, .width = thick, .height = thick},
                                  {.z = reach / 2, .width = thick * tip, .height = thick * tip}});
    // The shape lies along z, so it is pitched up first and then swung to the side. A way of (0,
    // 3, 4) has a reach of 5 and gives a pitch of about -37 degrees and no swing.
    put_round(shape, (from + to) / 2.0, paint,
              {-degrees(std::asin(way.y / reach)), degrees(std::atan2(way.x, way.z)), 0});
}

void HullBuilder::block(const Vec3& size, const Vec3& at, Paint paint) {
    if (family == "hive") return ball(size * 1.08, at, paint);
    const Edges& e = edges_of(family);
    // Makes the slope at the ends as long as the sides are drawn in, about 45 degrees seen from
    // above. With ends of 0.84, a block 10 wide and 8 long gets 0.1. The upper limit keeps the two
    // slopes from meeting.
    const double bevel = std::clamp(0.5 * (1 - e.ends) * size.x * W / (size.z * L), 0.02, 0.3);
    const auto rib = [&](double z, double share) {
        return Rib{.z = z, .width = share, .height = share, .top = e.top, .bottom = e.bottom, .side = e.side};
    };
    put(plated({rib(-0.5, e.ends), rib(bevel - 0.5, 1), rib(0.5 - bevel, 1), rib(0.5, e.ends)}), size, at, paint);
}

// Reaches its full size only at the rear, where a block of the same width and height can follow.
// Lower ribs also sit lower: the tip, 0.22 high, is about 0.09 below the middle.
void HullBuilder::bow(const Vec3& size, const Vec3& at, Paint paint) {
    if (family == "hive") return ball(size * 1.08, at, paint);
    const Edges& e = edges_of(family);
    const auto rib = [&](double z, double width, double height) {
        return Rib{.z = z,
                   .width = width,
                   .height = height,
                   .y = (height - 1) * 0.12,
                   .top = e.top,
                   .bottom = e.bottom,
                   .side = e.side};
    };
    put(plated({rib(-0.5, 0.06, 0.22), rib(-0.1, 0.52, 0.72), rib(0.5, 1, 1)}), size, at, paint);
}

void HullBuilder::lights(double x, double y, double z, double length) {
    // One row up to rank 3, two at rank 4 and three at rank 5.
    const int rows = std::max(1, rank - 2);
    const double height = std::clamp(0.3 / H, 0.02, 0.035);
    // The spacing grows more slowly than the hull. For 0.6 of a hull 50 long this is 30 / 1.3, so
    // 23 windows.
    const int count = std::max(3, static_cast<int>(length * L / (0.3 + 0.02 * L)));
    both([&] {
        for (int row = 0; row < rows; ++row)
            put(windows(count), {1, height, length * (1 - 0.15 * row)}, {x, y - 2.2 * height * row, z}, Paint::LAMP);
    });
}

void HullBuilder::clutter(const Vec3& at, double width, double length) {
    const double grain = std::clamp(0.024 * L, 0.22, 1.1), room = width * W * length * L / (grain * grain);
    // The smaller of what the rank allows and what the roof has room for, one piece for every 5
    // squares of grain. A roof with less room than that gets none, and the loop never divides by
    // 0.
    const int count = std::min(4 + 3 * rank, static_cast<int>(room / 5));
    both([&] {
        for (int i = 0; i < count; ++i) {
            // All five random numbers are drawn before the kind is looked at, so each piece uses
            // up the same amount. One more draw would change every later piece on the hull.
            const double kind = _random.real(), x = at.x + _random.range(-0.5, 0.5) * width;
            const double z = at.z + ((i + 0.5) / count - 0.5) * length;
            const double wide = _random.range(0.6, 1.7) * grain / W, high = _random.range(0.3, 0.9) * grain / H;
            const double deep = _random.range(0.6, 1.8) * grain / L;
            const Vec3 foot(x, at.y, z);
            if (kind < 0.07) { // a mast
                // Raised by half its height, so that it stands on the roof with its lamp at the
                // tip. The other kinds are centred on the roof and half sunk in it.
                box({0.12 * grain / W, 3 * high, 0.12 * grain / L}, foot + Vec3(0, 1.5 * high, 0), Paint::LIGHT);
                box({0.22 * grain / W, 0.22 * grain / H, 0.22 * grain / L}, foot + Vec3(0, 3 * high, 0), Paint::HOT);
            } else if (kind < 0.34) { // a pipe
                box({0.3 * grain / W, 0.3 * grain / H, 4 * deep}, foot, Paint::DARK);
            } else if (kind < 0.44) { // a vent that glows
                box({wide, 0.12 * grain / H, deep}, foot, Paint::ACCENT);
            } else {
                box({wide, 2 * high, deep}, foot, kind < 0.7 ? Paint::DARK : kind < 0.9 ? Paint::LIGHT : Paint::TRIM);
            }
        }
    });
}

void HullBuilder::add_wings() {
    if (!spec.wings) return;
    const double sweep = spec.style == "dart" ? 24 : 8;
    const MeshRef fin = plated({{.z = -0.5, .width = 0.3, .height = 0.3, .y = -0.3},
                                {.z = 0, .width = 1, .height = 0.8, .y = -0.1},
                                {.z = 0.5, .width = 0.5, .height = 1}});
    both([&] {
        put(wing_shape(), {0.42, 0.1, 0.28}, {0.32, -0.1, 0.2}, Paint::DARK, {0, -sweep, 0});
        put(fin, {0.04, 0.5, 0.18}, {0.52, 0.1, 0.26}, Paint::HULL);
        box({0.06, 0.11, 0.2}, {0.46, -0.1, 0.24}, Paint::TRIM);
        box({0.02, 0.06, 0.2}, {0.54, -0.05, 0.2}, Paint::ACCENT);
    });
}

void HullBuilder::add_turrets() {
    const double r = std::clamp(0.05 * std::min(W, L), 0.25, 2.5);
    const MeshRef base = tower(r, 1.15 * r, 0.8 * r, 8), foot = tower(0.9 * r, 1.3 * r, top, 8);
    for (int i = 0; i < spec.turrets; ++i) {
        // More than four stand in turn to the left and right of the middle, fewer in one line.
        const double x = spec.turrets > 4 ? (i % 2 ? 0.13 : -0.13) * W : 0;
        const double z = lerp(-0.28, 0.2, (i + 0.5) / spec.turrets) * L;
        _kit.add(base, {x, top + 0.4 * r, z}, _paint(Paint::DARK));
        // As high as top and centred at half of it, the foot reaches from the hull's middle up to
        // the turret.
        _kit.add(foot, {x, top / 2, z}, _paint(Paint::HULL)); // down to the hull, which is lower towards the bow
        _kit.add(Mesh::box(0.35 * r, 0.35 * r, 3 * r), {x, top + 0.6 * r, z - 1.5 * r}, _paint(Paint::HULL));
    }
}

void HullBuilder::add_engines() {
    const int count = spec.engines;
    // At most 0.4 of an engine's share of eng_w, and 0.3 of H. Three engines over 6 units on a
    // hull 4 high get 0.8. It is set even without engines, as the stern below needs it.
    const double r = _engine_radius = std::clamp(std::min(eng_w / std::max(count, 1) * 0.4, 0.3 * H), 0.2, 4.0);
    const MeshRef nozzle = Mesh::cylinder(r, 1.2 * r, 2 * r), throat = Mesh::cylinder(0.78 * r, 0.78 * r, 0.1 * r);
    for (int i = 0; i < count; ++i) {
        const double x = count == 1 ? 0 : lerp(-0.5, 0.5, static_cast<double>(i) / (count - 1)) * eng_w;
        _kit.add(nozzle, {x, 0, 0.5 * L}, _paint(Paint::DARK), {90, 0, 0});
        _kit.add(throat, {x, 0, 0.5 * L + r}, _paint(Paint::ENGINE), {90, 0, 0});
        // Just behind the throat; make puts the fire here. Each call adds to the list, so the
        // engines may be added only once.
        _engines.emplace_back(x, 0, 0.5 * L + 1.2 * r);
    }
    // One stern for all, or a pod for each where they stand far apart.
    const MeshRef stern = plated({{.z = -0.5, .width = 0.7, .height = 0.5},
                                  {.z = 0.1, .top = 0.86, .bottom = 0.86},
                                  {.z = 0.5, .width = 0.96, .height = 0.9, .top = 0.86, .bottom = 0.86}});
    // Three engines over 6 units with a radius of 0.8 are 3 apart, less than 3.2, and share a
    // stern 8.56 wide. Further apart, each gets its own pod, and a beam joins them.
    const bool apart = count > 1 && eng_w / (count - 1) > 4 * r;
    const double width = (apart || count == 1 ? 0 : eng_w) + 3.2 * r, length = std::max(0.1 * L, (apart ? 5 : 3) * r);
    const Vec3 size(width, 3.3 * r, length), at(0, 0, 0.5 * L - length / 2 - 0.1 * r);
    if (!apart) return _kit.add(stern, at, _paint(Paint::DARK), {}, size);
    for (const Vec3& engine : _engines) _kit.add(stern, at + Vec3(engine.x, 0, 0), _paint(Paint::LIGHT), {}, size);
    _kit.add(Mesh::box(eng_w, 1.2 * r, length * 0.6), at, _paint(Paint::DARK));
}

HullShape HullBuilder::finish() {
    // Radius and places come from add_engines; without it there would be no fire.
    return {_kit.finish(plate_size(L)), MeshGen::sphere(0.9 * _engine_radius), MeshGen::glow(hull.engine, 6), _engines};
}

static const HullShape& shape_of(const HullDef& hull) {
    static std::unordered_map<std::string, HullShape> built;
    HullShape& shape = built[std::string(hull.id)];
    // A body that is not null marks a hull as built. The map never moves its entries, so the
    // reference returned stays good when others are added.
    if (shape.body) return shape;
    HullBuilder builder(hull);
    build_body(builder);
    build_extras(builder);
    builder.add_wings();
    builder.add_turrets();
    builder.add_engines();
    return shape = builder.finish();
}

MeshGen::Model HullShape::make() const {
    // Each model gets its own nodes, while body, fire and paint are those of the kept shape.
    auto root = std::make_unique<ModelNode>(body);
    for (const Vec3& at : engines)
        root->mark(ModelMeta::ENGINES, MeshGen::part(*root, glow, at, {}, glow_paint, {1, 1, 2}));
    return root;
}

MeshGen::Model MeshGen::ship_model(HullRef hull) {
    // A file named after the hull's id takes the place of the built shape.
    if (Model file = load_glb(strf("ship_%s", hull->id))) return file;
    return shape_of(*hull).make();
}

} // namespace kt
