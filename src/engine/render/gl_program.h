#pragma once

#include <cstdint>
#include <glm/mat4x4.hpp>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace kt {

// A compiled pair of shaders. Uniforms are set by name while it is in use; names that the shader lacks are ignored.
class GlProgram {
public:
    // Both texts are joined from pieces: names of files in `shaders/`. `defines` are words for their #ifdef.
    GlProgram(std::span<const std::string> vertex, std::span<const std::string> fragment,
              std::span<const std::string> defines = {});
    ~GlProgram();
    GlProgram(const GlProgram&) = delete;
    GlProgram& operator=(const GlProgram&) = delete;

    bool works() const { return _name != 0; } // a broken shader of the game is reported and leaves its surfaces out
    void use() const;
    void set(std::string_view uniform, float value) const;
    void set(std::string_view uniform, int value) const;
    void set(std::string_view uniform, const glm::vec2& value) const;
    void set(std::string_view uniform, const glm::vec3& value) const;
    void set(std::string_view uniform, const glm::vec4& value) const;
    void set(std::string_view uniform, const glm::mat4& value) const;
    void set(std::string_view uniform, std::span<const glm::vec3> values) const;
    void set(std::string_view uniform, std::span<const glm::vec4> values) const;
    void set(std::string_view uniform, std::span<const glm::mat4> values) const;

    // Sends three parts or all four, as the shader declares them.
    void set_color(std::string_view uniform, const glm::vec4& value) const;

    uint64_t stamp = 0; // the last picture whose uniforms it got; for whoever sets them

private:
    struct Uniform {
        std::string name;
        int at;
        uint32_t kind; // its type as OpenGL names it
    };
    int _at(std::string_view uniform) const { return _find(uniform).at; }
    void _list_uniforms();
    const Uniform& _find(std::string_view uniform) const;

    uint32_t _name = 0;
    std::vector<Uniform> _uniforms;
};

} // namespace kt
