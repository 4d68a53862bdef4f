/*
 * Builds the meshes of a zone's look once and afterwards only moves, turns and scales them. The
 * constructor picks the skins by shape and mood, and place() then follows the zone. When a radius
 * or the length has changed, _measure() works out the scales and shader parameters anew from the
 * copy in _area. Age and light go straight to the figure's material.
 */
#include "game/raids/zone_look.h"

#include "sim/effects.h"

namespace kt {

static const SurfaceShader FIGURE("zone_figure.glsl", Blend::MIX, Faces::BOTH);
static const SurfaceShader SKIN("zone_skin.glsl", Blend::MIX, Faces::BOTH);
static constexpr Vec3 FLAT{-90, 0, 0}; // lays a square down, and a cylinder along the nose

static bool is_long(const ZoneArea& area) { return area.shape == ZoneShape::LINE || area.shape == ZoneShape::CONE; }

// From the middle of a zone, or from its axis, to the farthest edge.
static double half_width(const ZoneArea& area) {
    switch (area.shape) {
    case ZoneShape::SPHERE:
    case ZoneShape::LINE: return area.r;
    case ZoneShape::BAND: return area.r2;
    // A cone is widest at its far end: with a half angle of 0.4 and a length of 400, this gives
    // about 169.
    case ZoneShape::CONE: return std::tan(area.half) * area.r2;
    }
    return area.r;
}

ZoneLook::ZoneLook(const ZoneArea& area, Mood mood, const Color& color)
    : _area(area), _figure(add<ModelNode>(Mesh::quad(), shader_material(FIGURE, color))) {
    _figure.set_rotation_deg(FLAT);
    _figure.casts_shadow = false;
    _figure.material->parameters.set("shape", static_cast<double>(area.shape));
    _figure.material->parameters.set("mood", static_cast<double>(mood));
    const auto skin = [&](const MeshRef& mesh) {
        auto& made = add<ModelNode>(mesh, shader_material(SKIN, color));
        made.casts_shadow = false;
        made.material->parameters.set("haze", mood == Mood::SHELTERS ? 0.08 : mood == Mood::LASTS ? 0.03 : 0.0);
        return &made;
    };
    const MeshRef ball = Effects::unit_sphere(64, 32);
    switch (area.shape) {
    case ZoneShape::SPHERE: _skin = skin(ball); break;
    case ZoneShape::BAND: _skin = skin(ball), _inner = skin(ball); break;
    case ZoneShape::LINE: _skin = skin(Mesh::cylinder(1, 1, 2, 48)); break;
    case ZoneShape::CONE: _skin = skin(Mesh::cylinder(1, 0, 2, 48)); break;
    }
    if (mood == Mood::CALLS) _pillar = skin(Mesh::cylinder(1, 1, 2, 16));
    set_age(0);
    // place() won't measure here: _area already equals the area it is given, so it returns before
    // that. Without this call the meshes would keep their unscaled size.
    _measure();
    place(area);
}

void ZoneLook::place(const ZoneArea& area) {
    set_position(area.center);
    if (is_long(area)) set_orientation(look_along(area.dir));
    if (area.r == _area.r && area.r2 == _area.r2) return;
    _area = area;
    _measure();
}

// `up` is the mesh's own direction that stands upright, `fence` the height of the light at its foot.
static void fit(ModelNode* skin, const Vec3& size, const Vec3& up, double fence) {
    if (!skin) return;
    skin->set_scale(size);
    skin->material->parameters.set("lift", up * size);
    skin->material->parameters.set("fence", fence);
}

void ZoneLook::_measure() {
    static constexpr double MARGIN = 1.06; // room for what is drawn beyond the edge
    const double wide = half_width(_area), half_length = 0.5 * _area.r2;
    const bool is_long = kt::is_long(_area);
    const Vec3 reach = Vec3(wide, is_long ? half_length : wide, 0) * MARGIN;
    _figure.set_scale({reach.x, reach.y, 1});
    _figure.material->parameters.set("reach", reach);
    _figure.material->parameters.set("size", Vec3(_area.r, _area.r2, std::tan(_area.half)));

    // A half width of 150 gives 22.5; the limits hold below about 67 and above 400.
    const double fence = std::clamp(0.15 * wide, 10.0, 60.0);
    if (is_long) {
        // Scaled by half the length, the mesh of height 2 gets the full length. Moved ahead by as
        // much, it begins at the zone's centre: a line of 400 reaches from 0 to 400.
        fit(_skin, {wide, half_length, wide}, {0, 0, 1}, fence);
        _skin->set_rotation_deg(FLAT);
        _skin->set_position(FORWARD * half_length);
        _figure.set_position(FORWARD * half_length);
    } else {
        fit(_skin, Vec3(wide), UP, fence);
        // For a sphere _inner is null and fit() leaves it alone; for a band it takes the inner
        // radius, while the skin above took the outer one.
        fit(_inner, Vec3(_area.r), UP, fence);
    }
    fit(_pillar, {0.014 * wide, 4 * wide, 0.014 * wide}, UP, 4 * wide);
}

void ZoneLook::set_age(double share) { _figure.material->parameters.set("age", clamp01(share)); }

void ZoneLook::set_light(double energy) { _figure.material->energy = energy; }

} // namespace kt
