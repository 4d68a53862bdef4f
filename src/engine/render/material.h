#pragma once

#include <glm/vec4.hpp>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/base/math.h"
#include "engine/render/texture_ref.h"

namespace kt {

enum class Blend { NONE, MIX, ADD };
enum class Faces { FRONT, BOTH };

// A fragment shader for surfaces, from a file in a `shaders/` folder. Define them as constants at namespace scope: the
// renderer compiles all of them when it starts, so that none is compiled in the middle of a scene.
//
// The file declares its parameters as uniforms and defines `vec4 surface()`: linear colour and alpha. It may read
// `normal`, `to_eye` (both in world axes, unit length), `facing` (their clamped dot product), `uv`, `local` (the point
// in the mesh's own frame), `tint` (the material's colour times its energy), `time` (running time in seconds), and of
// the world's `suns` the `sun_way` towards each and its `sun_color`, the one made first in front. Materials set every
// parameter: one that is left out keeps the value of whatever was drawn before.
class SurfaceShader {
public:
    explicit SurfaceShader(std::string_view file, Blend blend = Blend::NONE, Faces faces = Faces::FRONT);
    SurfaceShader(const SurfaceShader&) = delete;
    SurfaceShader& operator=(const SurfaceShader&) = delete;

    const std::string file;
    const Blend blend;
    const Faces faces;
    const int index; // its place among all shaders

    static const std::vector<const SurfaceShader*>& all();
};

// Named values for a shader's uniforms. Colours are display values and arrive there as linear ones.
class ShaderParameters {
public:
    void set(std::string_view name, double value) { _set(name, {value, 0, 0, 0}, 1); }
    void set(std::string_view name, const Vec3& value) { _set(name, {value, 0}, 3); }
    void set(std::string_view name, const Color& value);
    void set(std::string_view name, TextureRef texture);

    struct Value {
        std::string name;
        glm::vec4 number{0};
        int size = 1; // how many of the numbers count; 0 for a texture
        TextureRef texture;
    };
    const std::vector<Value>& values() const { return _values; }
    uint32_t version() const { return _version; } // rises with every change

private:
    void _set(std::string_view name, const glm::dvec4& number, int size);
    Value& _value(std::string_view name);

    std::vector<Value> _values;
    uint32_t _version = 0;
};

// What a surface looks like. Materials can be shared by any number of meshes and changed at any time, except those of
// merged parts: they are baked into the mesh.
struct Material {
    std::string name;
    Color color{1, 1, 1}; // a display value; its alpha counts where it blends
    double energy = 1; // multiplies red, green and blue
    bool lit = true; // an unlit one shows its plain colour, which glows where it is above 1
    double metallic = 0;
    double roughness = 0.5;
    double emission = 0; // how strongly a lit surface glows in its own colour as well

    Blend blend = Blend::NONE;
    Faces faces = Faces::FRONT;
    bool faces_camera = false; // a sprite: turns towards the camera and keeps its scale
    bool upright = false; // a sprite that turns about the vertical only
    double fades_within = 0; // radii of a sprite of light: an eye that is closer sees less and less of it

    TextureRef texture; // multiplies the colour
    TextureRef normal_map;
    double normal_strength = 1;
    // Above 0, textures are laid on from three sides, repeating every 1 / tiling units of the mesh's own frame, or of
    // the world.
    double tiling = 0;
    bool tiling_in_world = false;

    // How much a level floor shows of what stands on it; see `Environment::mirror`. Only on meshes that hold their light.
    double mirror = 0;

    const SurfaceShader* shader = nullptr; // replaces everything but colour, energy and `faces_camera`
    ShaderParameters parameters;
};

using MaterialRef = std::shared_ptr<Material>;

MaterialRef lit_material(const Color& color, double metallic = 0.6, double roughness = 0.4);
MaterialRef glow_material(const Color& color, double energy = 3);
// Adds its light to what is behind it, both faces; lower the colour's alpha to fade it.
MaterialRef additive_material(const Color& color, double energy = 1);
// An additive or mixing sprite; without a texture a plain square.
MaterialRef sprite_material(const Color& color, double energy, TextureRef texture, Blend blend = Blend::ADD);
MaterialRef shader_material(const SurfaceShader& shader, const Color& color = {1, 1, 1});

// A display value as the linear light that shaders reckon with; goes on above 1.
float to_linear(float display);
// An energy below 1 dims as the eye sees it, one above multiplies the light. The alpha stays.
glm::vec4 to_linear(const Color& color, double energy = 1);

} // namespace kt
