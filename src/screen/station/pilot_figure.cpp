/*
 * Builds a suited figure from simple shapes and swings its limbs as it walks. The constructor
 * merges the parts for torso, arms and legs into meshes and hangs the limbs on joint nodes; walk
 * then only turns those joints and lifts the torso. The phase and the limb angles carry over
 * between calls, so walk has to be called on after the pilot stops, or the limbs freeze in
 * mid-swing.
 */
#include "screen/station/pilot_figure.h"

#include "engine/render/model_node.h"

namespace kt {

static constexpr double STEP_SPEED = 4.2; // metres a second that make a full swing

namespace {

// The order of the fields matters: torso unpacks them by position, not by name.
struct Suit {
    MaterialRef cloth = lit_material({0.2, 0.27, 0.34}, 0.25, 0.6), plate = lit_material({0.72, 0.76, 0.8}, 0.6, 0.3),
                trim = lit_material({0.75, 0.55, 0.25}, 0.6, 0.4), dark = lit_material({0.1, 0.11, 0.13}, 0.5, 0.5),
                lamp = glow_material({0.4, 1.0, 0.6}, 3), visor = glow_material({0.4, 0.85, 1.0}, 2.5);
};

// Corners of a circle that looks round from three metres; few steps, so that sleeves fit their limbs.
int around(double radius) { return 4 * to_int(11.5 * std::sqrt(radius)); }

// For a radius of 0.19, around takes 11.5 * 0.436 = 5.01 and gives 4 * 5 = 20, so the sphere gets
// 20 and 11 as its step counts.
MeshRef ball(double radius, double height = 0) {
    return Mesh::sphere(radius, around(radius), around(radius) / 2 + 1, height);
}
MeshRef limb(double radius, double height) { return Mesh::capsule(radius, height, around(radius)); }
// The corners are counted from the top radius alone, also where the foot is wider.
MeshRef tube(double top_radius, double foot_radius, double height) {
    return Mesh::cylinder(top_radius, foot_radius, height, around(top_radius));
}

// Places are relative to the torso's node, 0.9 above the feet. The figure faces -z, where the
// visor lies.
std::vector<MeshPart> torso(const Suit& suit) {
    const auto& [cloth, plate, trim, dark, lamp, visor] = suit;
    std::vector<MeshPart> parts = {
        {limb(0.27, 0.78), {0, 0.12, 0}, {}, cloth, {1, 1, 0.86}},
        {Mesh::box(0.46, 0.34, 0.12), {0, 0.28, -0.17}, {}, plate},
        {Mesh::box(0.3, 0.12, 0.13), {0, 0.05, -0.18}, {}, dark},
        {Mesh::box(0.5, 0.08, 0.36), {0, -0.2, 0}, {}, trim},
        {Mesh::box(0.4, 0.48, 0.2), {0, 0.22, 0.24}, {}, dark},
        {Mesh::box(0.3, 0.05, 0.22), {0, 0.36, 0.245}, {}, plate},
        {Mesh::box(0.3, 0.05, 0.22), {0, 0.1, 0.245}, {}, plate},
        {Mesh::box(0.06, 0.06, 0.02), {0.12, 0.38, 0.35}, {}, lamp},
        {ball(0.19, 0.4), {0, 0.74, 0}, {}, plate},
        {tube(0.07, 0.07, 0.42), {0, 0.74, 0.02}, {0, 0, 90}, dark}, // over both ears
        {Mesh::box(0.08, 0.035, 0.38), {0, 0.925, 0.01}, {}, trim},
        {Mesh::cylinder(0.006, 0.009, 0.22, 6), {0.2, 0.9, 0.03}, {}, dark},
        {Mesh::box(0.3, 0.12, 0.2), {0, 0.76, -0.1}, {}, visor},
        {tube(0.17, 0.17, 0.08), {0, 0.55, 0}, {}, dark},
    };
    for (const double side : {-1, 1}) {
        parts.push_back({ball(0.11, 0.22), {0.3 * side, 0.42, 0}, {}, plate});
        parts.push_back({tube(0.055, 0.055, 0.42), {0.12 * side, 0.22, 0.36}, {}, cloth});
    }
    return parts;
}

// The origin is the shoulder and everything hangs below it, so that turning the joint swings the
// whole arm.
std::vector<MeshPart> arm(const Suit& suit) {
    return {{limb(0.075, 0.62), {0, -0.29, 0}, {}, suit.cloth},
            {tube(0.081, 0.081, 0.05), {0, -0.16, 0}, {}, suit.trim},
            {tube(0.07, 0.088, 0.16), {0, -0.46, 0}, {}, suit.plate},
            {ball(0.08, 0.16), {0, -0.62, 0}, {}, suit.dark}};
}

// The lowest box is 0.12 high around -0.56 and so ends at -0.62. With the hip at 0.62, that puts
// the sole at 0. Only the box on the outer side needs `side`.
std::vector<MeshPart> leg(const Suit& suit, double side) {
    return {{limb(0.1, 0.62), {0, -0.3, 0}, {}, suit.cloth},
            {ball(0.13), {0, 0.02, 0}, {}, suit.cloth},
            {ball(0.085), {0, -0.27, -0.045}, {}, suit.plate},
            {Mesh::box(0.07, 0.16, 0.15), {0.1 * side, -0.12, 0.01}, {}, suit.dark},
            {tube(0.095, 0.112, 0.14), {0, -0.435, 0}, {}, suit.plate},
            {Mesh::box(0.16, 0.12, 0.3), {0, -0.56, -0.05}, {}, suit.dark}};
}

} // namespace

PilotFigure::PilotFigure() : _torso(add<Node3D>()) {
    const Suit suit;
    _torso.set_position({0, 0.9, 0});
    _torso.add<ModelNode>(Mesh::merged(torso(suit)));
    for (const double side : {-1, 1}) {
        auto& shoulder = _torso.add<Node3D>();
        shoulder.set_position({0.33 * side, 0.42, 0});
        shoulder.add<ModelNode>(Mesh::merged(arm(suit)));
        // The hips belong to the figure and not to the torso, so the legs stay down while torso
        // and arms bob.
        auto& hip = add<Node3D>();
        hip.set_position({0.13 * side, 0.62, 0});
        hip.add<ModelNode>(Mesh::merged(leg(suit, side)));
        // Opposite signs set each arm against the leg on its side, and the two legs against each
        // other.
        _limbs.push_back({&shoulder, -side});
        _limbs.push_back({&hip, side});
    }
}

void PilotFigure::walk(double speed, double seconds) {
    const double share = std::clamp(speed / STEP_SPEED, 0.0, 1.6);
    _torso.set_position({0, 0.9 + std::abs(std::sin(_stride)) * 0.05 * std::min(share, 1.0), 0});
    // Below 5% of STEP_SPEED, 0.21 metres a second, the phase stands still. At 4.2 it advances by
    // 9.5 radians a second, and fmod keeps it within one turn.
    if (share > 0.05) _stride = std::fmod(_stride + seconds * (6 + 3.5 * share), TAU);
    for (Limb& limb : _limbs) {
        const double wanted = std::sin(_stride) * 0.55 * std::min(share, 1.3) * limb.weight;
        // Moves by a share of the gap that depends on the time passed, about 21% in 1/60 second,
        // so that the easing looks alike at different frame rates.
        limb.angle += (wanted - limb.angle) * (1 - std::exp(-14 * seconds));
        limb.joint->set_rotation_deg({degrees(limb.angle), 0, 0});
    }
}

} // namespace kt
