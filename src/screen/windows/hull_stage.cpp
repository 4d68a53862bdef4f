#include "screen/windows/hull_stage.h"

#include "data/data.h"
#include "engine/render/bounds.h"
#include "engine/render/camera.h"
#include "engine/render/light.h"
#include "engine/render/world_3d.h"
#include "sim/mesh_gen.h"

namespace kt {

static constexpr double FIELD_OF_VIEW = 32; // degrees
static constexpr double CLOSEST = 1.08; // radii from its middle: nobody looks into a hull
static constexpr double EMPTY_MODEL = 6; // edge of the cube that is framed where a model has no parts

HullStage::HullStage() {
    mouse = MouseFilter::IGNORE;
    inner().give_own_world();
    inner().transparent = true;
    inner().samples = 4;
    Environment& environment = inner().world().environment;
    environment.ambient = {0.4, 0.5, 0.6};
    environment.ambient_energy = 0.7;
    environment.tone = ToneCurve::FILMIC;
    const auto shine = [&](const Vec3& degrees, double energy, const Color& color = {}) {
        inner().add<Light>(Light::Kind::SUN, color, energy).set_rotation_deg(degrees);
    };
    shine({-35, -40, 0}, 1.7);
    shine({-15, 150, 0}, 0.9, {0.5, 0.75, 1});
    shine({40, 60, 0}, 0.35);
    _pivot = &inner().add<Node3D>();
    _camera = &inner().add<Camera>();
    _camera->fov = FIELD_OF_VIEW;
    set_updating();
}

bool HullStage::show_ship(std::string_view hull) {
    if (hull == _hull || !GameData::SHIPS.has(hull)) return false;
    _hull = hull;
    _pivot->remove_children();
    auto& model = static_cast<Node3D&>(_pivot->add_node(MeshGen::ship_model(hull)));
    // They glow in flight only, and would count for its size.
    for (Node3D* engine : model.marked(ModelMeta::ENGINES)) engine->remove();

    const Bounds box = model_bounds(*_pivot);
    model.set_position(model.position() - box.center());
    const Vec3 half = (box.radius() > 0 ? box.size() : Vec3(EMPTY_MODEL)) / 2.0;
    _reach = std::hypot(half.x, half.z);
    _height = half.y;
    _place_camera();
    return true;
}

void HullStage::look(const Vec3& from, double zoom) {
    _from = from;
    _zoom = zoom;
    _place_camera();
}

void HullStage::_place_camera() {
    const Vec3 from = normalized(_from);
    const double up = std::abs(from.y), level = std::sqrt(1 - up * up);
    const Vec2 seen = _camera->half_extent(size().y > 0 ? size().x / size().y : 1);
    // So far away that the widest turn fits across, and a nose that points at the camera fits down.
    const double across = _reach * std::hypot(1, 1 / seen.x);
    const double down = _reach * level + _height * up + (_reach * up + _height * level) / seen.y;
    const double ball = std::hypot(_reach, _height);
    const double away = std::max(std::max(across, down) * _zoom, ball * CLOSEST);
    _camera->near_plane = ball * 0.02;
    _camera->far_plane = away + ball * 2;
    _camera->set_position(from * away);
    _camera->look_at(Vec3(0));
}

void HullStage::on_size() {
    ViewBox::on_size();
    _camera->fov_is_across = size().x > size().y; // a wide stage is no wide angle
    _place_camera();
}

void HullStage::update(double delta) {
    if (spin != 0 && shown()) _pivot->set_orientation(glm::angleAxis(spin * delta, UP) * _pivot->orientation());
}

} // namespace kt
