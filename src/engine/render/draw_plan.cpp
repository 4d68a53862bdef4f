/*
 * Turns a world as seen by an eye into sorted batches of mesh copies, along with lists of the
 * lights that matter. Models and particles first put copies into `_found` and batches that point
 * at them into `_solid` or `_clear`; `_finish` sorts the batches, lays their copies in that order
 * into `_copies` and joins neighbours that look the same. Positions are relative to the eye. The
 * lights have to be found before models are added, because each copy picks its lamps from them.
 */
#include "engine/render/draw_plan.h"

#include <algorithm>
#include <cstring>
#include <glm/geometric.hpp>

#include "engine/render/eye.h"
#include "engine/render/light.h"
#include "engine/render/model_node.h"
#include "engine/render/particles.h"
#include "engine/render/world_3d.h"

namespace kt {

namespace {

constexpr size_t MAX_SUNS = 4, MAX_LAMPS = 64, MAX_SHADOWS = 2;
constexpr double SMALLEST = 0.3; // pixels; what is smaller isn't drawn

// Writes a transform as three rows of four: the axes stand in the first three columns and the
// position in the last.
void place(MeshCopy& copy, const Vec3& x, const Vec3& y, const Vec3& z, const Vec3& at) {
    for (int i = 0; i < 3; ++i) {
        copy.rows[i][0] = static_cast<float>(x[i]), copy.rows[i][1] = static_cast<float>(y[i]);
        copy.rows[i][2] = static_cast<float>(z[i]), copy.rows[i][3] = static_cast<float>(at[i]);
    }
}

const Material* material_of(const ModelNode& node, const MeshGeometry::Surface& surface) {
    // A negative number becomes a huge one here and fails the test below, so one comparison covers
    // both ends. The node's material for the surface comes first, then the one for the whole node,
    // then the mesh's own.
    const auto number = static_cast<size_t>(surface.number);
    if (number < node.surfaces.size() && node.surfaces[number]) return node.surfaces[number].get();
    return node.material ? node.material.get() : surface.material.get();
}

} // namespace

void DrawPlan::make(const World3D& world, const Eye& eye) {
    _begin(eye);
    _find_lights(world);
    for (const ModelNode* node : world.models()) _add(*node);
    for (const Particles* cloud : world.particles()) _add(*cloud);
    _finish();
}

// Collects casters as seen from a lamp. `_lights` stays as the last `make` left it.
void DrawPlan::make_shadows(const World3D& world, const Eye& spot) {
    _begin(spot);
    // Without near lamps no copy gets any, so batches aren't kept apart by the lamps that shine on
    // them.
    _near.clear();
    for (const ModelNode* node : world.models())
        if (node->casts_shadow) _add(*node);
    // Only solid surfaces cast shadows; what blends is dropped before sorting.
    _clear.clear();
    _finish();
}

void DrawPlan::_begin(const Eye& eye) {
    // Only the address is kept, so the eye has to live until the plan is finished.
    _eye = &eye;
    _solid.clear();
    _clear.clear();
    _found.clear();
    _copies.clear();
    _objects = 0;
}

void DrawPlan::_finish() {
    // Walls first, the nearest of them before the others: what they hide costs next to nothing then. Floors that mirror
    // take longest, and most things stand before them.
    std::ranges::sort(_solid, [](const MeshBatch& a, const MeshBatch& b) {
        if (a.look.holds_light != b.look.holds_light) return a.look.holds_light;
        if (a.look.has_mirror != b.look.has_mirror) return b.look.has_mirror;
        // Sorting by look brings equal batches together, which `_finish` needs to join them.
        // Surfaces that hold light go by distance first and join only where they happen to be
        // neighbours.
        return a.look.holds_light && a.depth != b.depth ? a.depth < b.depth : a.look < b.look;
    });
    // What is equally far stays as it was found: in order of their addresses it would change from run to run.
    std::ranges::sort(_clear, [](const MeshBatch& a, const MeshBatch& b) {
        // `first` rises in the order of finding, so it settles ties. The farthest comes first, as
        // blending needs what lies behind to be drawn already.
        return a.depth != b.depth ? a.depth > b.depth : a.first < b.first;
    });
    for (auto* batches : {&_solid, &_clear}) {
        size_t kept = 0;
        // Joins in place: `kept` never gets ahead of the batch being read, so nothing unread is
        // overwritten. Two batches of one look with copies 5 to 6 and 0 become one batch whose
        // three copies lie side by side. Only neighbours join, so the sorted order holds.
        for (const MeshBatch& batch : *batches) {
            const auto copies = _found.begin() + batch.first;
            const auto first = static_cast<uint32_t>(_copies.size());
            _copies.insert(_copies.end(), copies, copies + batch.count);
            if (kept > 0 && (*batches)[kept - 1].look == batch.look) {
                (*batches)[kept - 1].count += batch.count;
            } else {
                (*batches)[kept] = batch;
                (*batches)[kept++].first = first;
            }
        }
        batches->resize(kept);
    }
}

void DrawPlan::_find_lights(const World3D& world) {
    _suns.clear();
    _lamps.clear();
    for (const Light* light : world.lights()) {
        if (light->energy <= 0 || !light->shown()) continue;
        if (light->kind == Light::Kind::SUN)
            _suns.push_back(light);
        else if (_eye->sees(light->global_position() - _eye->position, light->range))
            _lamps.push_back(light);
    }
    // Ordered by id, so which suns survive the limit doesn't depend on the order in which the
    // world lists them.
    std::ranges::sort(_suns, {}, &Light::id);
    if (_suns.size() > MAX_SUNS) _suns.resize(MAX_SUNS);
    _lights.sun_way.clear();
    _lights.sun_color.clear();
    for (const Light* sun : _suns) {
        // The z axis points back towards the sun, against its light; lamps below use the negative
        // axis, the way they shine.
        _lights.sun_way.emplace_back(normalized(Vec3(sun->global_transform()[2])));
        _lights.sun_color.push_back(glm::vec3(to_linear(sun->color)) * static_cast<float>(sun->energy));
    }

    const auto has_shadows = [](const Light* lamp) { return lamp->shadows && lamp->kind == Light::Kind::SPOT; };
    std::ranges::sort(_lamps, [&](const Light* a, const Light* b) {
        // Spots with shadows come first, so distance can't push them out before others when the
        // list is cut. It also makes the numbers agree: shadow 0 belongs to lamp 0, shadow 1 to
        // lamp 1.
        if (has_shadows(a) != has_shadows(b)) return has_shadows(a);
        return distance(a->global_position(), _eye->position) < distance(b->global_position(), _eye->position);
    });
    if (_lamps.size() > MAX_LAMPS) _lamps.resize(MAX_LAMPS);

    _near.clear();
    _lights.lamp_at.clear();
    _lights.lamp_color.clear();
    _lights.lamp_cone.clear();
    _lights.shadows.clear();
    for (const Light* lamp : _lamps) {
        // Subtracted in double precision before it shrinks to floats, which would be too coarse
        // far from the origin.
        const Vec3 at = lamp->global_position() - _eye->position;
        const bool spot = lamp->kind == Light::Kind::SPOT;
        const double edge = std::cos(radians(lamp->cone));
        const Vec3 axis = -normalized(Vec3(lamp->global_transform()[2]));
        // `_near` and the lists in `_lights` grow together, so one number means the same lamp in
        // each of them. Copies store that number.
        _near.push_back({at, lamp->range, lamp->energy, spot ? axis : Vec3(0), radians(lamp->cone)});
        _lights.lamp_at.emplace_back(at, 1 / std::max(lamp->range, 1e-6));
        // The fourth part is the inverse of the span from the cone's edge to its axis: a cone of
        // 60 degrees has the edge 0.5 and gives 2. The lower limit keeps a cone of 0 from dividing
        // by zero.
        _lights.lamp_color.emplace_back(glm::vec3(to_linear(lamp->color)) * static_cast<float>(lamp->energy),
                                        1 / std::max(1 - edge, 1e-6));
        // Lamps that are no spots get -2, which is below any cosine, so no direction counts as
        // outside their cone.
        _lights.lamp_cone.emplace_back(axis, spot ? edge : -2);
        if (has_shadows(lamp) && _lights.shadows.size() < MAX_SHADOWS) _lights.shadows.push_back(lamp);
    }
}

// Whether a ball may be in its cone. `way` leads from there to the lamp.
bool DrawPlan::NearLamp::shines_on(const Vec3& way, double radius) const {
    const double away = length(way);
    // A zero axis marks a lamp without a cone. A ball around the lamp itself is lit too, and
    // leaving here keeps `radius / away` below 1 for the arcsine.
    if (axis == Vec3(0) || away <= radius) return true;
    // Widens the cone by the angle the ball covers: radius 1 at distance 2 adds 30 degrees, so a
    // cone of 20 reaches balls up to 50 degrees off. The clamp catches rounding beyond 1, where
    // the arccosine has no value.
    return std::acos(std::clamp(-glm::dot(way, axis) / away, -1.0, 1.0)) < edge + std::asin(radius / away);
}

// Gives a copy the lamps that shine brightest on its box, the brightest first. A ball would do for small things, but
// long walls that meet must agree on what lights their edges.
void DrawPlan::_pick_lamps(const ModelNode& node, const Vec3& center, double radius, MeshCopy& copy) const {
    std::ranges::fill(copy.lamps, MeshCopy::NO_LAMP);
    // Meshes that hold their light take none from lamps; `_changing_light` serves them.
    if (_near.empty() || node.mesh->holds_light()) return;
    const glm::dmat4& transform = node.global_transform();
    const Vec3 half = node.mesh->bounds().size() * 0.5;
    double best[MeshCopy::LAMPS] = {};
    for (size_t i = 0; i < _near.size(); ++i) {
        const Vec3 way = _near[i].at - center;
        // A cheap test with the ball around the mesh, before the exact one with its box.
        if (length(way) - radius >= _near[i].range || !_near[i].shines_on(way, radius)) continue;
        // Becomes the way from the nearest point of the box to the lamp, by taking off what lies
        // within the box along each axis. With 10 along an axis and a scaled half size of 3, 7 are
        // left. Inside the box nothing is left, and the lamp has its full strength.
        Vec3 outside = way;
        for (int k = 0; k < 3; ++k) {
            const Vec3 axis(transform[k]);
            const double size = length(axis);
            // An axis scaled to nothing has no direction, and dividing by its length would spoil
            // the result.
            if (size <= 0) continue;
            const double along = glm::dot(way, axis) / size;
            outside -= axis / size * std::clamp(along, -half[k] * size, half[k] * size);
        }
        const double away = length(outside);
        if (away >= _near[i].range) continue;
        // Falls evenly to 0 at the range: strength 2 at distance 4 of 10 gives 1.2.
        double strength = _near[i].strength * (1 - away / _near[i].range);
        auto number = static_cast<uint8_t>(i);
        for (int k = 0; k < most_lamps; ++k) {
            // Keeps the list sorted by swapping: 4 put into 5, 3, 1 takes the place of 3, which
            // goes on to take that of 1, and 1 drops out. Equal strength leaves the earlier lamp
            // in front. `most_lamps` must not exceed `LAMPS`, the size of both arrays.
            if (strength <= best[k]) continue;
            std::swap(strength, best[k]);
            std::swap(number, copy.lamps[k]);
        }
    }
}

// For a mesh that holds its light.
glm::vec3 DrawPlan::_changing_light(const Vec3& center) const {
    // `center` is relative to the eye and `held_in` is not, so the eye's position is added back.
    // The first lamp whose box contains the point decides, and without one the light is black.
    for (const Light* lamp : _lamps)
        if (!lamp->held_in.empty() && lamp->held_in.distance_to(center + _eye->position) == 0)
            return glm::vec3(to_linear(lamp->color)) * static_cast<float>(lamp->energy);
    return glm::vec3(0);
}

void DrawPlan::_add(const ModelNode& node) {
    if (!node.mesh) return;
    const glm::dmat4& transform = node.global_transform();
    const Vec3 x(transform[0]), y(transform[1]), z(transform[2]), at = Vec3(transform[3]) - _eye->position;
    const Vec3 middle = node.mesh->bounds().center();
    const Vec3 center = at + x * middle.x + y * middle.y + z * middle.z;
    // The longest axis sets the scale, so the ball isn't too small for a mesh stretched in one
    // direction.
    const double radius = node.mesh->reach() * std::sqrt(std::max({glm::dot(x, x), glm::dot(y, y), glm::dot(z, z)}));
    if (!_eye->sees(center, radius) || !node.shown()) return;
    const double pixels = _eye->pixels(center, radius);
    // Too small to see; left out before lamps are picked and copies made.
    if (pixels < SMALLEST) return;

    ++_objects;
    MeshCopy copy;
    place(copy, x, y, z, at);
    _pick_lamps(node, center, radius, copy);
    const int level = node.mesh->level_for(pixels);
    const MeshGeometry& geometry = node.mesh->geometry(level);
    for (size_t i = 0; i < geometry.surfaces.size(); ++i) {
        const Material* material = material_of(node, geometry.surfaces[i]);
        const auto first = static_cast<uint32_t>(_found.size());
        // Each surface gets a copy of its own, since tint, look and even the axes may change below
        // while `copy` stays as the pattern for the next. The reference holds only until `_found`
        // grows again.
        MeshCopy& own = _found.emplace_back(copy);
        own.tint = glm::vec4(1);
        own.look = {0, 0, 0, -1};
        if (material) {
            // The last number packs two facts: 2 when the mesh brings no material for this
            // surface, plus 1 when the material is lit. A lit one on such a surface gives 3; -1
            // above stands for no material.
            const float covers = geometry.surfaces[i].material ? 0 : 2;
            own.tint = to_linear(material->color, material->energy);
            own.look = {material->metallic, material->roughness, material->emission, covers + (material->lit ? 1 : 0)};
            // A mesh that holds its light uses these numbers for the lamp's color instead of
            // metal, roughness and emission.
            if (node.mesh->holds_light() && material->lit) own.look = glm::vec4(_changing_light(center), 0);
        }
        if (material && material->faces_camera) {
            // Towards the eye itself, not against its line of sight: a glow at the edge of the picture would cut into
            // its lamp.
            Vec3 back = at == Vec3(0) ? _eye->back : -at, up = _eye->up;
            // Upright pictures turn only around the vertical: the height is taken out of the
            // direction.
            if (material->upright) back.y = 0, up = UP;
            back = normalized(back);
            const Vec3 right = normalized(glm::cross(up, back));
            // The turn of the node is replaced, but its scale along each axis is kept.
            place(own, right * length(x), glm::cross(back, right) * length(y), back * length(z), at);
            // Darkens the color near the eye and leaves alpha alone. With `fades_within` 10 and an
            // x axis of length 2 the reach is 20, so at distance 5 a quarter of the color is left.
            if (const double reach = material->fades_within * length(x); length(at) < reach)
                own.tint *= glm::vec4(glm::vec3(static_cast<float>(length(at) / reach)), 1);
        }
        const bool lit = !material || material->lit;
        // These fields decide what can share a batch. An odd number of mirrored axes, such as a
        // scale of (-1, 1, 1), makes the triple product negative and turns the winding of the
        // triangles around.
        _add(material, {.look = {.has_lamps = lit && copy.lamps[0] != MeshCopy::NO_LAMP,
                                 .mirrored = glm::dot(glm::cross(x, y), z) < 0,
                                 .mesh = node.mesh.get(),
                                 .level = level,
                                 .surface = i},
                        .depth = length(center),
                        .first = first});
    }
}

void DrawPlan::_add(const Particles& cloud) {
    if (!cloud.mesh || !cloud.material || cloud.alive().empty() || !cloud.shown()) return;
    glm::dmat4 frame(1);
    // Otherwise particles already have world positions, and the unit matrix leaves them there.
    if (cloud.in_own_frame) frame = cloud.global_transform();
    const Bounds bounds = cloud.reach().transformed(frame);
    const Vec3 center = bounds.center() - _eye->position;
    if (!_eye->sees(center, bounds.radius())) return;

    ++_objects;
    const glm::dmat3 axes(frame);
    const glm::vec4 base = to_linear(cloud.material->color, cloud.material->energy);
    const auto first = static_cast<uint32_t>(_found.size());
    for (const auto& particle : cloud.alive()) {
        const Vec3 at = Vec3(frame * glm::dvec4(particle.position, 1)) - _eye->position;
        const double scale = particle.scale;
        MeshCopy& copy = _found.emplace_back();
        if (cloud.material->faces_camera) {
            // Particles that face the camera take their scale from the x axis alone, so uneven
            // scaling doesn't stretch them.
            const double size = scale * length(axes[0]);
            place(copy, _eye->right * size, _eye->up * size, _eye->back * size, at);
        } else if (cloud.aligned && particle.velocity != Vec3(0)) {
            // The y axis follows the flight. A particle at rest has no direction to normalize, so
            // it takes the axes of the frame.
            const Vec3 y = normalized(particle.velocity), x = any_perpendicular(y), z = glm::cross(x, y);
            place(copy, axes * x * scale, axes * y * scale, axes * z * scale, at);
        } else {
            place(copy, axes[0] * scale, axes[1] * scale, axes[2] * scale, at);
        }
        copy.tint = base * to_linear(cloud.color_at(particle.age / cloud.lifetime));
        copy.look = glm::vec4(0);
        // Particles take no light from lamps, so their batches leave `has_lamps` at its default
        // too.
        std::ranges::fill(copy.lamps, MeshCopy::NO_LAMP);
    }
    for (size_t i = 0; i < cloud.mesh->geometry().surfaces.size(); ++i) {
        // The surfaces share one run of copies, and the cloud has a single depth: against other
        // blended things it is sorted as a whole, and its particles stay in the order of `alive`.
        _add(cloud.material.get(), {.look = {.mesh = cloud.mesh.get(), .surface = i},
                                    .depth = length(center),
                                    .first = first,
                                    .count = static_cast<uint32_t>(_found.size()) - first});
    }
}

void DrawPlan::_add(const Material* material, MeshBatch batch) {
    const MeshGeometry& geometry = batch.look.mesh->geometry(batch.look.level);
    // An empty surface would give a batch that draws nothing. Its copy stays in `_found`, but
    // `_finish` takes over only copies that a batch points at.
    if (geometry.surfaces[batch.look.surface].index_count == 0) return;
    if (material) {
        batch.look.shader = material->shader;
        // A material with its own shader leaves this and the next flags off.
        batch.look.holds_light = !material->shader && material->lit && batch.look.mesh->holds_light();
        batch.look.is_plain = !material->shader && !material->lit && material->tiling == 0;
        batch.look.has_mirror = batch.look.holds_light && material->mirror > 0;
        batch.look.has_pictures =
            !material->shader && (material->texture || material->normal_map || batch.look.holds_light);
        batch.look.faces = material->faces;
        batch.look.blend = material->blend;
        // The material becomes part of the look only when its shader or pictures are needed.
        // Otherwise two materials that differ just in color can share a batch, since the color
        // travels in each copy's tint.
        if (material->shader || batch.look.has_pictures) batch.look.material = material;
    }
    (batch.look.blend == Blend::NONE ? _solid : _clear).push_back(batch);
}

} // namespace kt
