/*
 * Reads a settings file line by line into one JSON object that holds an object of keys for each
 * section, and turns that object back into text. The getters, `set` and `clear` work on this
 * object in memory only, so a change reaches the file when `save` is called and is lost otherwise.
 */
#include "engine/base/settings.h"

#include <nlohmann/json.hpp>

#include "engine/base/files.h"
#include "engine/base/text.h"

namespace kt {

Settings::Settings(std::string_view file_name) : _name(file_name), _sections(std::make_unique<Json>(Json::object())) {
    const auto content = read_file(user_file(_name));
    _loaded = content.has_value();
    if (!content) return;
    // Keys before the first header go to the section with the empty name. `save` writes that one
    // as "[]", which the header test below accepts again.
    std::string section;
    for (const std::string& raw : split(*content, "\n")) {
        const std::string line = trimmed(raw);
        if (line.size() >= 2 && line.front() == '[' && line.back() == ']') {
            section = line.substr(1, line.size() - 2);
            continue;
        }
        const size_t equals = line.find('=');
        Json value;
        // The first '=' ends the key, so a value may hold more of them: `a=b="x=1"` has the key
        // `a`, and its rest must parse as JSON.
        if (equals == std::string::npos || !parse_json(std::string_view(line).substr(equals + 1), value)) continue;
        (*_sections)[section][trimmed(std::string_view(line).substr(0, equals))] = std::move(value);
    }
}

Settings::~Settings() = default;

const Json& Settings::get(std::string_view section, std::string_view key) const {
    return json_at(json_at(*_sections, section), key);
}

double Settings::real(std::string_view section, std::string_view key, double fallback) const {
    return as_real(get(section, key), fallback);
}

bool Settings::flag(std::string_view section, std::string_view key, bool fallback) const {
    return json_flag(json_at(*_sections, section), key, fallback);
}

void Settings::set(std::string_view section, std::string_view key, const Json& value) {
    (*_sections)[std::string(section)][std::string(key)] = value;
}

void Settings::clear(std::string_view section) { _sections->erase(std::string(section)); }

void Settings::save() const {
    std::string content;
    // A section without keys leaves only its header in the file, and reading makes no section from
    // a header alone.
    for (const auto& [section, values] : _sections->items()) {
        if (!content.empty()) content += '\n';
        content += '[' + section + "]\n";
        for (const auto& [key, value] : values.items()) content += key + '=' + json_to_text(value) + '\n';
    }
    write_file_soon(user_file(_name), std::move(content));
}

} // namespace kt
