/*
 * Keeps what surfaces are drawn with: the list of surface shaders, the parameters for their
 * uniforms and ready-made materials. A shader enters the list as it is constructed, and `all()`
 * hands that list out. The parameter setters find or make the entry for a name and raise the
 * version only when the stored value differs, so a reader can compare versions to notice a change.
 */
#include "engine/render/material.h"

#include <cmath>

namespace kt {

namespace {

// Made on first use, since shaders at namespace scope elsewhere may be constructed before statics
// of this one.
std::vector<const SurfaceShader*>& shaders() {
    static std::vector<const SurfaceShader*> list;
    return list;
}

} // namespace

SurfaceShader::SurfaceShader(std::string_view file, Blend blend, Faces faces)
    : file(file), blend(blend), faces(faces), index(static_cast<int>(shaders().size())) {
    shaders().push_back(this);
}

const std::vector<const SurfaceShader*>& SurfaceShader::all() { return shaders(); }

void ShaderParameters::set(std::string_view name, const Color& value) { _set(name, to_linear(value), 4); }

void ShaderParameters::set(std::string_view name, TextureRef texture) {
    Value& value = _value(name);
    if (value.size == 0 && value.texture == texture) return;
    value.size = 0;
    value.texture = std::move(texture);
    ++_version;
}

void ShaderParameters::_set(std::string_view name, const glm::dvec4& number, int size) {
    Value& value = _value(name);
    // Compared after rounding to float, as it is stored: a double such as 0.1 never equals its
    // float, and the version would rise at every call.
    const glm::vec4 single(number);
    if (value.size == size && value.number == single) return;
    value.size = size;
    value.number = single;
    ++_version;
}

ShaderParameters::Value& ShaderParameters::_value(std::string_view name) {
    for (Value& value : _values)
        if (value.name == name) return value;
    // Size -1 matches no real one, so the first value set counts as a change even if it is 0. A
    // new entry may move the others, so references from here are for immediate use.
    _values.push_back({.name = std::string(name), .size = -1});
    return _values.back();
}

MaterialRef lit_material(const Color& color, double metallic, double roughness) {
    return std::make_shared<Material>(Material{.color = color, .metallic = metallic, .roughness = roughness});
}

MaterialRef glow_material(const Color& color, double energy) {
    return std::make_shared<Material>(Material{.color = color, .energy = energy, .lit = false});
}

MaterialRef additive_material(const Color& color, double energy) {
    return std::make_shared<Material>(
        Material{.color = color, .energy = energy, .lit = false, .blend = Blend::ADD, .faces = Faces::BOTH});
}

MaterialRef sprite_material(const Color& color, double energy, TextureRef texture, Blend blend) {
    return std::make_shared<Material>(Material{.color = color,
                                               .energy = energy,
                                               .lit = false,
                                               .blend = blend,
                                               .faces = Faces::BOTH,
                                               .faces_camera = true,
                                               .texture = std::move(texture)});
}

// The material keeps a pointer, so the shader must outlive it; blend and faces are copied.
MaterialRef shader_material(const SurfaceShader& shader, const Color& color) {
    return std::make_shared<Material>(
        Material{.color = color, .lit = false, .blend = shader.blend, .faces = shader.faces, .shader = &shader});
}

float to_linear(float display) {
    return display <= 0.04045f ? display / 12.92f : std::pow((display + 0.055f) / 1.055f, 2.4f);
}

glm::vec4 to_linear(const Color& color, double energy) {
    const auto single = static_cast<float>(energy);
    // An energy of 0.5 becomes about 0.21, while 3 stays 3; the two rules meet at 1.
    const float by = single < 1 ? to_linear(single) : single;
    return {to_linear(color.r) * by, to_linear(color.g) * by, to_linear(color.b) * by, color.a};
}

} // namespace kt
