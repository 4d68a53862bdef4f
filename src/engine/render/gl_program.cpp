/*
 * Joins shader pieces into two texts, compiles and links them, and keeps a table of the uniforms
 * that the linked program really uses. The setters look their names up in that table through
 * `_find`; a missing name ends as place -1, which OpenGL ignores without an error. They write to
 * whichever program is in use, so `use` has to come before them. When linking fails, the name
 * stays 0 and the table empty.
 */
#include "engine/render/gl_program.h"

#include <epoxy/gl.h>

#include <cstdio>

#include "engine/render/shader_texts.h"

namespace kt {

namespace {

uint32_t compiled(GLenum kind, std::span<const std::string> files, std::span<const std::string> defines) {
    // GLSL wants the version ahead of all other code, and the defines have to stand before the
    // pieces whose #ifdef ask for them.
    std::string text = "#version 330 core\n";
    for (const std::string& word : defines) text += "#define " + word + "\n";
    for (const std::string& file : files) text.append(shader_text(file)).append("\n");
    const uint32_t shader = glCreateShader(kind);
    const char* start = text.c_str();
    glShaderSource(shader, 1, &start, nullptr);
    glCompileShader(shader);
    return shader;
}

void report(std::span<const std::string> files, const char* log) {
    for (const std::string& file : files) std::fprintf(stderr, "%s ", file.c_str());
    std::fprintf(stderr, "can't be compiled:\n%s\n", log);
}

} // namespace

GlProgram::GlProgram(std::span<const std::string> vertex, std::span<const std::string> fragment,
                     std::span<const std::string> defines) {
    const uint32_t shaders[2] = {compiled(GL_VERTEX_SHADER, vertex, defines),
                                 compiled(GL_FRAGMENT_SHADER, fragment, defines)};
    _name = glCreateProgram();
    char log[2000] = "";
    for (const uint32_t shader : shaders) {
        int good = 0;
        glGetShaderiv(shader, GL_COMPILE_STATUS, &good);
        // A shader that fails is attached all the same: linking then fails too, and the clean-up
        // is left to that one place.
        if (!good) {
            glGetShaderInfoLog(shader, sizeof log, nullptr, log);
            report(shader == shaders[0] ? vertex : fragment, log);
        }
        glAttachShader(_name, shader);
    }
    glLinkProgram(_name);
    // OpenGL only marks attached shaders here; they go together with the program.
    for (const uint32_t shader : shaders) glDeleteShader(shader);
    int good = 0;
    glGetProgramiv(_name, GL_LINK_STATUS, &good);
    if (good) {
        _list_uniforms();
        return;
    }
    glGetProgramInfoLog(_name, sizeof log, nullptr, log);
    report(fragment, log);
    glDeleteProgram(_name);
    _name = 0;
}

void GlProgram::_list_uniforms() {
    int count = 0;
    glGetProgramiv(_name, GL_ACTIVE_UNIFORMS, &count);
    for (int i = 0; i < count; ++i) {
        char name[128] = "";
        int size = 0;
        GLenum kind = 0;
        glGetActiveUniform(_name, static_cast<unsigned>(i), sizeof name, nullptr, &size, &kind, name);
        std::string plain = name;
        // Arrays are listed as `name[0]`; the table keeps the bare `name`, so that this finds
        // them.
        if (const auto end = plain.find('['); end != std::string::npos) plain.resize(end);
        _uniforms.push_back({plain, glGetUniformLocation(_name, name), kind});
    }
}

GlProgram::~GlProgram() { glDeleteProgram(_name); }

void GlProgram::use() const { glUseProgram(_name); }

const GlProgram::Uniform& GlProgram::_find(std::string_view uniform) const {
    static const Uniform none{"", -1, 0};
    for (const Uniform& known : _uniforms)
        if (known.name == uniform) return known;
    return none;
}

void GlProgram::set_color(std::string_view uniform, const glm::vec4& value) const {
    // OpenGL refuses a value whose width differs from the declared one and leaves the uniform as
    // it was, so the declared type decides. An unknown name has kind 0 and takes the second way,
    // where it is ignored.
    if (_find(uniform).kind == GL_FLOAT_VEC3)
        set(uniform, glm::vec3(value));
    else
        set(uniform, value);
}

void GlProgram::set(std::string_view uniform, float value) const { glUniform1f(_at(uniform), value); }
void GlProgram::set(std::string_view uniform, int value) const { glUniform1i(_at(uniform), value); }
void GlProgram::set(std::string_view uniform, const glm::vec2& v) const { glUniform2f(_at(uniform), v.x, v.y); }
void GlProgram::set(std::string_view uniform, const glm::vec3& v) const { glUniform3f(_at(uniform), v.x, v.y, v.z); }
void GlProgram::set(std::string_view uniform, const glm::vec4& v) const {
    glUniform4f(_at(uniform), v.x, v.y, v.z, v.w);
}
void GlProgram::set(std::string_view uniform, const glm::mat4& value) const {
    // GLM stores one column after another, as OpenGL expects, so nothing is transposed.
    glUniformMatrix4fv(_at(uniform), 1, false, &value[0][0]);
}
void GlProgram::set(std::string_view uniform, std::span<const glm::vec3> values) const {
    // An empty span has no first element to point at.
    if (!values.empty()) glUniform3fv(_at(uniform), static_cast<int>(values.size()), &values[0].x);
}
void GlProgram::set(std::string_view uniform, std::span<const glm::vec4> values) const {
    if (!values.empty()) glUniform4fv(_at(uniform), static_cast<int>(values.size()), &values[0].x);
}
void GlProgram::set(std::string_view uniform, std::span<const glm::mat4> values) const {
    if (!values.empty()) glUniformMatrix4fv(_at(uniform), static_cast<int>(values.size()), false, &values[0][0][0]);
}

} // namespace kt
