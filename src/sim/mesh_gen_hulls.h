#pragma once

#include <vector>

#include "data/data.h"
#include "engine/base/random.h"
#include "sim/mesh_gen.h"
#include "sim/mesh_gen_shapes.h"

namespace kt {

// What a part of a hull is painted with.
enum class Paint { HULL, LIGHT, DARK, TRIM, ORE, GLASS, ACCENT, HOT, LAMP, DRILL, ENGINE };

// All ships of a hull share this.
struct HullShape {
    MeshRef body;
    MeshRef glow; // the fire behind each engine
    MaterialRef glow_paint;
    std::vector<Vec3> engines;

    MeshGen::Model make() const;
};

// Puts a hull together. Unless said otherwise, sizes and places are shares of the hull's width, height and length, seen
// from its middle: x to the right, y up, z to the rear.
class HullBuilder {
public:
    explicit HullBuilder(const HullDef& hull);

    const HullDef& hull;
    const HullModelSpec spec; // a hull without sizes gets some from its radius
    const double W, H, L;
    const std::string_view family; // the hull's line, or a pirate's faction
    const int rank; // the hull's size, from 0 (frigate) to 5 (capital)

    double top; // height of the deck on which turrets stand, in units
    double eng_w; // width over which the engines spread, in units

    // Where a body offers room for what its trade needs.
    Vec3 deck{0, 0.5, 0.25}; // masts and dishes
    Vec3 chin{0.12, -0.25, -0.3}; // barrels and lenses, on the right and on the left
    bool is(std::string_view word) const { return hull.cls.find(word) != hull.cls.npos; }

    // Any shape that was made in a box of size 1.
    void put(const MeshRef& shape, const Vec3& size, const Vec3& at, Paint paint, const Vec3& turn = Vec3(0));
    // A shape that was made in units.
    void put_round(const MeshRef& shape, const Vec3& at, Paint paint, const Vec3& turn = Vec3(0)) {
        put(shape, {1 / W, 1 / H, 1 / L}, at, paint, turn);
    }

    // The plain blocks of which most of a hull consists, bent like everything of its family.
    void block(const Vec3& size, const Vec3& at, Paint paint);
    void bow(const Vec3& size, const Vec3& at, Paint paint); // comes to a point in front
    void box(const Vec3& size, const Vec3& at, Paint paint, const Vec3& turn = Vec3(0)); // with plain edges
    void ball(const Vec3& size, const Vec3& at, Paint paint);
    // Round, and lies along the hull. Its thickness is a share of the width; `front` is its radius there as a share of
    // that behind.
    void rod(double thickness, double length, const Vec3& at, Paint paint, double front = 1);
    // Stands around the hull, or lies flat around `at`.
    void hoop(double width, double height, const Vec3& at, Paint paint, double thickness = 0.06);
    void flat_hoop(double width, double length, const Vec3& at, Paint paint, double thickness = 0.06);
    // From one place to another. Its thickness at the first is a share of the width; `tip` is the share of that which is
    // left at the other.
    void limb(const Vec3& from, const Vec3& to, double thickness, Paint paint, double tip = 0.2);
    // Rows of windows on both flanks, more of them on larger hulls.
    void lights(double x, double y, double z, double length);
    // Hatches, pipes, vents and masts on a roof, and the same on the other side. They are about as large on every hull,
    // so that a large one has many.
    void clutter(const Vec3& at, double width, double length);
    // Everything that `build` adds on the right stands on the left too.
    template <class Build> void both(const Build& build) { _kit.both(build); }

    void add_wings();
    void add_turrets();
    void add_engines();

    HullShape finish(); // once

private:
    MaterialRef& _paint(Paint which) { return _paints[static_cast<int>(which)]; }

    MaterialRef _paints[11];
    PartKit _kit;
    std::vector<Vec3> _engines;
    double _engine_radius = 0;
    Random _random; // the same for the same hull
};

// The body of a hull without its wings, turrets and engines.
void build_body(HullBuilder& b);
// Each ferry is built like the boat it is named after.
void build_ferry(HullBuilder& b);
// The larger creatures of the hive, each a kind of its own.
void build_creature(HullBuilder& b);
// What its trade or its pirates add to it.
void build_extras(HullBuilder& b);

// Shapes that several bodies use.
const MeshRef& nacelle_shape();
const MeshRef& arrow_shape(); // a flat plate that narrows to its front
const MeshRef& wing_shape();
const MeshRef& fin_shape(); // stands upright, its foot in front
const MeshRef& canopy_shape();
const MeshRef& blade_shape(); // thin and tall, pointed at both ends

} // namespace kt
