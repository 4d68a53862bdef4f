#include "engine/render/world_painter.h"

#include <epoxy/gl.h>

#include <cstddef>
#include <cstring>
#include <glm/geometric.hpp>

#include "engine/base/clock.h"
#include "engine/render/camera.h"
#include "engine/render/gpu_store.h"
#include "engine/render/light.h"
#include "engine/render/model_node.h"
#include "engine/render/particles.h"
#include "engine/render/renderer.h"
#include "engine/render/world_3d.h"

namespace kt {

namespace {

constexpr size_t MAX_SUNS = 4, MAX_POINTS = 64;
constexpr double SMALLEST = 0.3; // pixels; what is smaller isn't drawn
constexpr int FLUSH_AFTER = 10000;

void set_rows(MeshCopy& copy, const Vec3& x, const Vec3& y, const Vec3& z, const Vec3& at) {
    for (int i = 0; i < 3; ++i) {
        copy.rows[i][0] = static_cast<float>(x[i]), copy.rows[i][1] = static_cast<float>(y[i]);
        copy.rows[i][2] = static_cast<float>(z[i]), copy.rows[i][3] = static_cast<float>(at[i]);
    }
}

// Single and positive numbers sort like the bits they are made of.
uint32_t sortable(double x) {
    const auto single = static_cast<float>(std::max(x, 0.0));
    uint32_t bits;
    std::memcpy(&bits, &single, sizeof bits);
    return bits;
}

void copy_part(uint32_t place, int size, GLenum type, size_t offset) {
    glEnableVertexAttribArray(place);
    glVertexAttribDivisor(place, 1);
    glVertexAttribPointer(place, size, type, false, sizeof(MeshCopy), reinterpret_cast<const void*>(offset));
}

const Material& plain_material() {
    static const Material plain;
    return plain;
}

bool has_detail(const Material& material) { return material.texture || material.normal_map; }

} // namespace

Eye::Eye(const Camera& camera, int width, int height)
    : position(camera.global_position()), half(camera.half_extent(static_cast<double>(width) / height)),
      near_plane(camera.near_plane), far_plane(camera.far_plane), width(width), height(height) {
    const glm::dmat4& transform = camera.global_transform();
    right = normalized(Vec3(transform[0]));
    up = normalized(Vec3(transform[1]));
    back = normalized(Vec3(transform[2]));
}

bool Eye::sees(const Vec3& center, double radius) const {
    const double depth = -glm::dot(center, back);
    if (depth + radius < near_plane || depth - radius > far_plane) return false;
    // The distance to the picture's edges, each seen from the side.
    const double x = std::abs(glm::dot(center, right)), y = std::abs(glm::dot(center, up));
    return x - depth * half.x <= radius * std::sqrt(1 + half.x * half.x) &&
           y - depth * half.y <= radius * std::sqrt(1 + half.y * half.y);
}

double Eye::pixels(const Vec3& center, double radius) const {
    return radius / std::max(length(center), near_plane) * height / 2 / half.y;
}

glm::mat4 Eye::to_clip() const {
    const glm::dmat4 view(glm::dvec4(right.x, up.x, back.x, 0), glm::dvec4(right.y, up.y, back.y, 0),
                          glm::dvec4(right.z, up.z, back.z, 0), glm::dvec4(0, 0, 0, 1));
    const glm::dmat4 project(glm::dvec4(1 / half.x, 0, 0, 0), glm::dvec4(0, 1 / half.y, 0, 0), glm::dvec4(0, 0, 0, -1),
                             glm::dvec4(0, 0, near_plane, 0));
    return glm::mat4(project * view);
}

WorldPainter::WorldPainter(GpuStore& store, RenderStats& stats, bool log_depth, bool software)
    : _store(store), _stats(stats), _software(software) {
    std::vector<std::string> defines;
    if (log_depth) defines.emplace_back("LOG_DEPTH");
    const std::string vertex[] = {"mesh_vertex.glsl"}, fragment[] = {"mesh_fragment.glsl"};
    for (int kind = 0; kind < KINDS; ++kind) {
        std::vector<std::string> words = defines;
        if (kind & POINT_LIGHTS) words.emplace_back("POINT_LIGHTS");
        if (kind & DETAIL) words.emplace_back("DETAIL");
        _programs.push_back(std::make_unique<GlProgram>(vertex, fragment, words));
    }
    defines.emplace_back("DETAIL");
    for (const SurfaceShader* shader : SurfaceShader::all()) {
        const std::string files[] = {"surface_begin.glsl", "noise.glsl", shader->file, "surface_end.glsl"};
        _programs.push_back(std::make_unique<GlProgram>(vertex, files, defines));
    }
    glGenBuffers(1, &_copy_buffer);
}

WorldPainter::~WorldPainter() { glDeleteBuffers(1, &_copy_buffer); }

void WorldPainter::prepare(World3D& world, const Eye& eye) {
    _eye = &eye;
    _environment = &world.environment;
    ++_stamp;
    _solid.clear();
    _clear.clear();
    _copies.clear();
    _find_lights(world);
    for (const ModelNode* node : world.models()) _add(*node);
    for (const Particles* cloud : world.particles()) _add(*cloud);

    const auto first = [](const Item& a, const Item& b) { return a.key < b.key; };
    std::sort(_solid.begin(), _solid.end(), first);
    std::sort(_clear.begin(), _clear.end(), first);
    // In the order of drawing, so that neighbours can be drawn in one call.
    _sorted.clear();
    for (auto* items : {&_solid, &_clear}) {
        for (Item& item : *items) {
            const auto from = _copies.begin() + item.first;
            item.first = static_cast<uint32_t>(_sorted.size());
            _sorted.insert(_sorted.end(), from, from + item.count);
        }
    }
    glBindBuffer(GL_ARRAY_BUFFER, _copy_buffer);
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(_sorted.size() * sizeof(MeshCopy)), _sorted.data(),
                 GL_STREAM_DRAW);
}

void WorldPainter::_find_lights(World3D& world) {
    _points.clear();
    _sun_way.clear();
    _sun_color.clear();
    for (const Light* light : world.lights()) {
        if (light->energy <= 0 || !light->shown()) continue;
        if (light->kind != Light::Kind::SUN) {
            if (_eye->sees(light->global_position() - _eye->position, light->range)) _points.push_back(light);
        } else if (_sun_way.size() < MAX_SUNS) {
            _sun_way.emplace_back(normalized(Vec3(light->global_transform()[2])));
            _sun_color.push_back(glm::vec3(to_linear(light->color)) * static_cast<float>(light->energy));
        }
    }
    if (_points.size() > MAX_POINTS) {
        std::nth_element(_points.begin(), _points.begin() + MAX_POINTS, _points.end(), [&](auto* a, auto* b) {
            return distance(a->global_position(), _eye->position) < distance(b->global_position(), _eye->position);
        });
        _points.resize(MAX_POINTS);
    }
    _near.clear();
    _light_at.clear();
    _light_color.clear();
    _light_cone.clear();
    for (const Light* light : _points) {
        const Vec3 at = light->global_position() - _eye->position;
        const bool spot = light->kind == Light::Kind::SPOT;
        const double edge = std::cos(radians(light->cone));
        _near.push_back({at, light->range, light->energy});
        _light_at.emplace_back(at, 1 / std::max(light->range, 1e-6));
        _light_color.emplace_back(glm::vec3(to_linear(light->color)) * static_cast<float>(light->energy),
                                  1 / std::max(1 - edge, 1e-6));
        _light_cone.emplace_back(-normalized(Vec3(light->global_transform()[2])), spot ? edge : -2);
    }
}

void WorldPainter::_pick_lights(const Vec3& center, double radius, uint8_t (&lights)[8]) const {
    std::memset(lights, 255, 8);
    double best[8] = {};
    for (size_t i = 0; i < _near.size(); ++i) {
        const double away = std::max(distance(_near[i].at, center) - radius, 0.0);
        if (away >= _near[i].range) continue;
        double strength = _near[i].strength * (1 - away / _near[i].range);
        auto number = static_cast<uint8_t>(i);
        for (int k = 0; k < 8; ++k) {
            if (strength <= best[k]) continue;
            std::swap(strength, best[k]);
            std::swap(number, lights[k]);
        }
    }
}

void WorldPainter::_add(const ModelNode& node) {
    if (!node.mesh) return;
    const glm::dmat4& transform = node.global_transform();
    const Vec3 x(transform[0]), y(transform[1]), z(transform[2]), at = Vec3(transform[3]) - _eye->position;
    const Vec3 middle = node.mesh->bounds().center();
    const Vec3 center = at + x * middle.x + y * middle.y + z * middle.z;
    const double radius =
        node.mesh->reach() * std::sqrt(std::max({glm::dot(x, x), glm::dot(y, y), glm::dot(z, z)}));
    if (!_eye->sees(center, radius) || !node.shown()) return;
    const double pixels = _eye->pixels(center, radius);
    if (pixels < SMALLEST) return;

    const auto first = static_cast<uint32_t>(_copies.size());
    MeshCopy& copy = _copies.emplace_back();
    if (node.material && node.material->faces_camera)
        set_rows(copy, _eye->right * length(x), _eye->up * length(y), _eye->back * length(z), at);
    else set_rows(copy, x, y, z, at);
    _pick_lights(center, radius, copy.lights);
    ++_stats.objects;
    _add_surfaces(*node.mesh, Mesh::level_for(pixels), &node, node.material.get(), first, 1, length(center));
}

void WorldPainter::_add(const Particles& cloud) {
    if (!cloud.mesh || !cloud.material || cloud.alive().empty() || !cloud.shown()) return;
    glm::dmat4 frame(1);
    if (cloud.in_own_frame) frame = cloud.global_transform();
    const Bounds bounds = cloud.reach().transformed(frame);
    const Vec3 center = bounds.center() - _eye->position;
    if (!_eye->sees(center, bounds.radius())) return;

    const glm::dmat3 axes(frame);
    const bool faces_camera = cloud.material->faces_camera;
    const glm::vec4 base = to_linear(cloud.material->color, cloud.material->energy);
    const auto first = static_cast<uint32_t>(_copies.size());
    for (const auto& particle : cloud.alive()) {
        const Vec3 at = Vec3(frame * glm::dvec4(particle.position, 1)) - _eye->position;
        const double scale = particle.scale;
        MeshCopy& copy = _copies.emplace_back();
        if (faces_camera) {
            const double size = scale * length(axes[0]);
            set_rows(copy, _eye->right * size, _eye->up * size, _eye->back * size, at);
        } else if (cloud.aligned && particle.velocity != Vec3(0)) {
            const Vec3 y = normalized(particle.velocity), x = any_perpendicular(y), z = glm::cross(x, y);
            set_rows(copy, axes * x * scale, axes * y * scale, axes * z * scale, at);
        } else {
            set_rows(copy, axes[0] * scale, axes[1] * scale, axes[2] * scale, at);
        }
        const double share = particle.age / cloud.lifetime;
        copy.tint = base * to_linear(cloud.color_at(share));
        copy.look = {0, 0, 0, 0};
        std::memset(copy.lights, 255, 8);
    }
    ++_stats.objects;
    const auto count = static_cast<uint32_t>(_copies.size()) - first;
    _add_surfaces(*cloud.mesh, 0, nullptr, cloud.material.get(), first, count, length(center));
}

void WorldPainter::_add_surfaces(const Mesh& mesh, int level, const ModelNode* node, const Material* whole,
                                 uint32_t first, uint32_t count, double depth) {
    const MeshGeometry& geometry = mesh.geometry(level);
    bool taken = false;
    for (size_t i = 0; i < geometry.surfaces.size(); ++i) {
        const auto& surface = geometry.surfaces[i];
        if (surface.index_count == 0) continue;
        const Material* own = whole;
        if (node && static_cast<size_t>(surface.number) < node->surfaces.size() && node->surfaces[surface.number])
            own = node->surfaces[surface.number].get();
        if (!own) own = surface.material.get();
        const Material& look = own ? *own : plain_material();

        uint32_t from = first;
        if (node) { // particles have their colours already
            if (taken) {
                from = static_cast<uint32_t>(_copies.size());
                _copies.push_back(MeshCopy(_copies[first]));
            }
            taken = true;
            MeshCopy& copy = _copies[from];
            copy.tint = own ? to_linear(look.color, look.energy) : glm::vec4(1);
            copy.look = own ? glm::vec4(look.metallic, look.roughness, look.emission, look.lit ? 1 : 0)
                            : glm::vec4(0, 0, 0, -1);
        }

        Item item{.key = 0,
                  .mesh = &mesh,
                  .material = nullptr,
                  .first = from,
                  .count = count,
                  .level = static_cast<uint8_t>(level),
                  .surface = static_cast<uint8_t>(i),
                  .program = PLAIN,
                  .blend = look.blend,
                  .faces = look.faces};
        if (look.shader) {
            item.program = static_cast<uint8_t>(KINDS + look.shader->index);
            item.material = &look;
        } else {
            if (look.lit && _copies[from].lights[0] != 255) item.program = POINT_LIGHTS;
            if (has_detail(look)) item.program |= DETAIL, item.material = &look;
        }
        const auto place = [](const void* of) { return reinterpret_cast<uintptr_t>(of) >> 4; };
        if (item.blend == Blend::NONE) {
            item.key = static_cast<uint64_t>(item.program) << 56 | static_cast<uint64_t>(item.faces) << 55 |
                       (place(item.material) & 0x7ffff) << 36 | (place(&mesh) & 0xfffffff) << 8 |
                       static_cast<uint64_t>(level) << 6 | (i & 63);
            _solid.push_back(item);
        } else {
            // The farthest first; a mesh's own surfaces keep their order.
            item.key = static_cast<uint64_t>(~sortable(depth)) << 32 | (place(&mesh) & 0xffffff) << 8 | (i & 255);
            _clear.push_back(item);
        }
    }
}

void WorldPainter::_draw(std::vector<Item>& items) {
    if (items.empty()) return;
    const bool clear = &items == &_clear;
    glEnable(GL_DEPTH_TEST);
    glDepthFunc(GL_GEQUAL);
    glDepthMask(!clear);
    for (size_t i = 0; i < items.size();) {
        const Item& item = items[i];
        uint32_t count = item.count;
        size_t next = i + 1;
        for (; next < items.size(); ++next) {
            const Item& other = items[next];
            if (other.mesh != item.mesh || other.material != item.material || other.level != item.level ||
                other.surface != item.surface || other.program != item.program || other.blend != item.blend ||
                other.faces != item.faces)
                break;
            count += other.count;
        }
        _draw_batch(item, item.first, count);
        i = next;
    }
    glDepthMask(true);
}

GlProgram& WorldPainter::_use(const Item& item) {
    GlProgram& program = *_programs[item.program];
    program.use();
    if (program.stamp != _stamp) {
        program.stamp = _stamp;
        program.set("to_clip", _eye->to_clip());
        if (item.program >= KINDS) {
            program.set("time", static_cast<float>(Clock::game_seconds()));
        } else {
            const Environment& e = *_environment;
            const glm::vec3 ambient = glm::vec3(to_linear(e.ambient)) * static_cast<float>(e.ambient_energy);
            glm::vec3 suns(0);
            for (const glm::vec3& sun : _sun_color) suns += sun;
            const auto share = static_cast<float>(e.reflection);
            program.set("ambient", ambient);
            program.set("mirror_low", (ambient * 0.5f + suns * 0.02f) * share);
            program.set("mirror_high", (ambient * 2.0f + suns * 0.14f) * share);
            program.set("fog", glm::vec4(glm::vec3(to_linear(e.fog)), e.fog_density));
            program.set("suns", static_cast<int>(_sun_way.size()));
            program.set("sun_way", std::span<const glm::vec3>(_sun_way));
            program.set("sun_color", std::span<const glm::vec3>(_sun_color));
            if (item.program & POINT_LIGHTS) {
                program.set("light_at", std::span<const glm::vec4>(_light_at));
                program.set("light_color", std::span<const glm::vec4>(_light_color));
                program.set("light_cone", std::span<const glm::vec4>(_light_cone));
            }
        }
    }
    if (!item.material) return program;
    const Material& look = *item.material;
    if (item.program >= KINDS) {
        _store.apply(look.parameters, program, 0);
    } else {
        program.set("picture", 0);
        program.set("normal_picture", 1);
        _store.bind(0, look.texture.get());
        _store.bind(1, look.normal_map.get());
        program.set("normal_strength", look.normal_map ? static_cast<float>(look.normal_strength) : 0.0f);
        program.set("tiling", static_cast<float>(look.tiling));
        program.set("tiling_in_world", look.tiling_in_world ? 1 : 0);
        // Textures repeat after whole tiles: what is left of the eye's position is small enough for single floats.
        if (look.tiling > 0) program.set("eye", glm::vec3(glm::mod(_eye->position, 1 / look.tiling)));
    }
    return program;
}

void WorldPainter::_draw_batch(const Item& item, uint32_t first, uint32_t count) {
    const MeshGeometry& geometry = item.mesh->geometry(item.level);
    const auto& surface = geometry.surfaces[item.surface];
    const Mesh::Gpu& gpu = _store.mesh(*item.mesh, item.level);
    if (!_programs[item.program]->works()) return;
    _use(item);

    if (item.faces == Faces::FRONT) glEnable(GL_CULL_FACE);
    else glDisable(GL_CULL_FACE);
    if (item.blend == Blend::NONE) glDisable(GL_BLEND);
    else glEnable(GL_BLEND);
    // The picture's alpha tells how much of it covers what lies below; light that is only added covers nothing.
    if (item.blend == Blend::MIX)
        glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA, GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    if (item.blend == Blend::ADD) glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE, GL_ZERO, GL_ONE);

    glBindVertexArray(gpu.vertex_array);
    glBindBuffer(GL_ARRAY_BUFFER, _copy_buffer);
    const size_t start = first * sizeof(MeshCopy);
    for (uint32_t row = 0; row < 3; ++row) copy_part(5 + row, 4, GL_FLOAT, start + row * 4 * sizeof(float));
    copy_part(8, 4, GL_FLOAT, start + offsetof(MeshCopy, tint));
    copy_part(9, 4, GL_FLOAT, start + offsetof(MeshCopy, look));
    copy_part(10, 4, GL_UNSIGNED_BYTE, start + offsetof(MeshCopy, lights));
    copy_part(11, 4, GL_UNSIGNED_BYTE, start + offsetof(MeshCopy, lights) + 4);
    const auto indices = static_cast<int>(surface.index_count);
    glDrawElementsInstanced(GL_TRIANGLES, indices, GL_UNSIGNED_INT,
                            reinterpret_cast<const void*>(surface.first_index * sizeof(uint32_t)),
                            static_cast<int>(count));
    ++_stats.draw_calls;
    const int triangles = indices / 3 * static_cast<int>(count);
    _stats.triangles += triangles;
    _unflushed += triangles;
    // A software renderer starts its work at a flush; it overlaps with ours then.
    if (_software && _unflushed > FLUSH_AFTER) _unflushed = 0, glFlush();
}

} // namespace kt
