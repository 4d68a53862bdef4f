#include <glm/geometric.hpp>

#include "engine/app.h"
#include "engine/base/background.h"
#include "engine/base/random.h"
#include "engine/base/text.h"
#include "sim/mesh_gen.h"
#include "sim/planet_maps.h"

namespace kt {

namespace {

const SurfaceShader GROUND("planet.glsl"), AIR("atmosphere.glsl", Blend::ADD);
const SurfaceShader DUST("planet_ring.glsl", Blend::MIX, Faces::BOTH);
const SurfaceShader STAR("star_surface.glsl"), CORONA("corona.glsl", Blend::ADD, Faces::BOTH);
constexpr int ROWS = 512; // height of a planet's maps
constexpr double AIR_SHARE[] = {0.45, 1, 0.7, 0.55, 1, 0.6, 1}; // how thick it is, by kind of planet
constexpr double AIR_DEPTH = 0.035; // in radii; `atmosphere.glsl` knows it

// Planets and stars share one ball of radius 1.
MeshRef ball_mesh() {
    static const MeshRef made = Mesh::sphere(1, 96, 48);
    return made;
}

// The planet whose usual colour is the nearest.
PlanetKind kind_of(const Color& base) {
    const auto away = [&](const Color& color) {
        const Vec3 d(color.r - base.r, color.g - base.g, color.b - base.b);
        return glm::dot(d, d);
    };
    return static_cast<PlanetKind>(std::ranges::min_element(MeshGen::PLANET_COLORS, {}, away) - MeshGen::PLANET_COLORS);
}

Color air_of(PlanetKind kind, const Color& base) {
    return base.lightened(0.4).darkened(1 - AIR_SHARE[static_cast<int>(kind)]);
}

TextureRef dot(const Color& color) { return std::make_shared<Texture>(Image(1, 1, color), true); }

// A ball that is painted while the game goes on, and plain until then.
class Planet : public ModelNode {
public:
    Planet(double radius, PlanetKind kind, uint32_t seed, const Color& base, const Color& tint)
        : ModelNode(ball_mesh(), shader_material(GROUND, tint)), _kind(kind), _seed(seed) {
        set_scale(radius);
        const bool gas = kind == PlanetKind::GAS;
        ShaderParameters& look = material->parameters;
        look.set("ground", dot(base.with_alpha(0)));
        look.set("relief", dot({0, 0.5, 0.5, 0}));
        look.set("air", air_of(kind, base));
        const bool lava = kind == PlanetKind::LAVA;
        look.set("lights", lava ? Color(1, 0.5, 0.15) : Color(1, 0.8, 0.5));
        look.set("cities", lava ? 0.0 : 1.0);
        look.set("grain", gas ? Vec3(12, 130, 12) : Vec3(90));
        if (!gas || seed % 2) return;
        _ring = &add<ModelNode>(Mesh::quad(4.2, 4.2), shader_material(DUST, base.lightened(0.3)));
        _ring->material->parameters.set("seed", seed % 100 / 10.0);
        _ring->set_rotation_deg({-90, 0, 0});
    }
    ~Planet() override {
        if (_job) _job->dropped = true;
    }

protected:
    void ready() override {
        const App* app = App::instance();
        if (!app || app->mode() == App::Mode::HEADLESS) return;
        _job = std::make_shared<Job>();
        in_background([job = _job, kind = _kind, seed = _seed] {
            job->maps = PlanetMaps::paint(kind, seed, ROWS, job->dropped);
            job->done = true;
            job->done.notify_all();
        });
        set_updating();
    }
    void entered() override {
        ModelNode::entered();
        // Planets keep their attitude, so once is enough.
        material->parameters.set("north", normalized(Vec3(global_transform()[1])));
        if (!_ring) return;
        _ring->material->parameters.set("across", normalized(Vec3(_ring->global_transform()[0])));
        _ring->material->parameters.set("along", normalized(Vec3(_ring->global_transform()[1])));
    }
    void update(double) override {
        // A picture for its own sake has to be complete, however long it takes.
        if (App::instance()->mode() == App::Mode::OFFSCREEN) _job->done.wait(false);
        if (!_job->done) return;
        material->parameters.set("ground", std::make_shared<Texture>(std::move(_job->maps.ground), true));
        material->parameters.set("relief", std::make_shared<Texture>(std::move(_job->maps.relief), true));
        _job.reset();
        set_updating(false);
    }

private:
    struct Job {
        std::atomic<bool> dropped = false, done = false;
        PlanetMaps maps; // the game may read them once `done` is set
    };
    PlanetKind _kind;
    uint32_t _seed;
    ModelNode* _ring = nullptr; // only some of the gas giants have one
    std::shared_ptr<Job> _job;
};

// The planet with a picture from the assets; null when there is none.
std::unique_ptr<ModelNode> painted_planet(double radius, PlanetKind kind, const Color& tint) {
    constexpr std::string_view NAMES[] = {"rocky", "ocean", "gas", "ice", "jungle", "lava", "violet"};
    const TextureRef picture =
        Texture::load(asset_file(strf("assets/textures/planets/planet_%s.jpg", NAMES[static_cast<int>(kind)])), true);
    if (!picture) return nullptr;
    const MaterialRef look = lit_material(tint, 0, 0.9);
    // A square picture is laid on from all sides, any other one is a map of the whole ball.
    if (picture->width() == picture->height()) look->tiling = 1 / 0.9;
    look->texture = picture;
    auto ball = std::make_unique<ModelNode>(ball_mesh(), look);
    ball->set_scale(radius);
    return ball;
}

MeshGen::Model ground(double radius, PlanetKind kind, uint32_t seed, const Color& base, const Color& tint) {
    auto root = std::make_unique<Node3D>();
    std::unique_ptr<ModelNode> ball = painted_planet(radius, kind, tint);
    if (!ball) ball = std::make_unique<Planet>(radius, kind, seed, base, tint);
    // The same side on every visit, but never quite the same sight.
    ball->set_rotation_deg({0, seed % 360, visual_dice().range(-20, 20)});
    root->add_node(std::move(ball));
    return root;
}

} // namespace

MeshGen::Model MeshGen::moon_model(double radius, uint32_t seed, const Color& base) {
    static constexpr Color ROCK{0.6, 0.43, 0.3}; // as it is painted
    return ground(radius, PlanetKind::ROCKY, seed, base, {base.r / ROCK.r, base.g / ROCK.g, base.b / ROCK.b});
}

MeshGen::Model MeshGen::planet_model(double radius, uint32_t seed, const Color& base) {
    const PlanetKind kind = kind_of(base);
    auto root = ground(radius, kind, seed, base, Color(1, 1, 1).lerp(base.lightened(0.25), 0.3));
    root->add<ModelNode>(ball_mesh(), shader_material(AIR, air_of(kind, base))).set_scale(radius * (1 + AIR_DEPTH));
    return root;
}

MeshGen::Model MeshGen::star_model(double radius, const Color& color) {
    auto root = std::make_unique<Node3D>();
    root->add<ModelNode>(ball_mesh(), shader_material(STAR, color)).set_scale(radius);
    const MaterialRef rays = shader_material(CORONA, color);
    rays->faces_camera = true;
    root->add<ModelNode>(Mesh::quad(8 * radius, 8 * radius), rays);
    return root;
}

} // namespace kt
