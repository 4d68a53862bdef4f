#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/base/json.h"

namespace kt {

// A small settings file in the user folder: "[section]" lines, then `key=` and a JSON value each. Lines that can't be
// read are skipped.
class Settings {
public:
    explicit Settings(std::string_view file_name); // reads the file when there is one
    ~Settings();

    bool loaded() const { return _loaded; } // false when there was no file
    const Json& get(std::string_view section, std::string_view key) const; // null when missing
    double real(std::string_view section, std::string_view key, double fallback) const;
    bool flag(std::string_view section, std::string_view key, bool fallback) const;
    void set(std::string_view section, std::string_view key, const Json& value);
    void clear(std::string_view section);
    void save() const; // in the background

private:
    std::string _name;
    bool _loaded = false;
    std::unique_ptr<Json> _sections;
};

} // namespace kt
