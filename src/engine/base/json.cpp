/*
 * Turns text into a document and back, and reads values out of it whatever their types turn out to
 * be. The functions that take a key find the value through `json_at`, and those for numbers and
 * text pass it to the `as_` functions, which check the type before converting. A missing key
 * travels as a shared null value that fails these checks and so ends in the fallback. References
 * that come back point into the document or to a static constant, so they must not outlive the
 * document or a change to it.
 */
#include "engine/base/json.h"

#include <nlohmann/json.hpp>

#include "engine/base/math.h"
#include "engine/base/text.h"

namespace kt {

namespace {

// Copying or writing a document calls itself once for each level, so a hostile file mustn't choose how many there are.
constexpr int MAX_DEPTH = 500;

// Scans the raw text before anything is built from it. Brackets within strings don't count; 500
// open levels pass, the 501st is refused.
bool too_deep(std::string_view text) {
    int depth = 0;
    bool quoted = false;
    for (size_t i = 0; i < text.size(); ++i) {
        const char c = text[i];
        if (quoted) {
            // Skips the escaped character, so that \" doesn't end the string.
            if (c == '\\') ++i;
            if (c == '"') quoted = false;
        } else if (c == '"') {
            quoted = true;
        } else if (c == '[' || c == '{') {
            if (++depth > MAX_DEPTH) return true;
        } else if (c == ']' || c == '}') {
            --depth;
        }
    }
    return false;
}

} // namespace

// Walks the entries in order, and the first of that name wins. The cost grows with the size of the
// object.
const Json& json_at(const Json& from, std::string_view key) {
    static const Json nothing;
    if (const auto* object = from.get_ptr<const Json::object_t*>())
        for (const auto& [name, value] : *object)
            if (name == key) return value;
    return nothing;
}

// The fallback itself isn't checked, so the result is finite only if the fallback is.
double as_real(const Json& value, double fallback) {
    if (!value.is_number()) return fallback;
    const double number = value.get<double>();
    return std::isfinite(number) ? number : fallback;
}

long long as_int64(const Json& value, long long fallback) {
    // Has to come first: unsigned numbers count as integers too, and those above the signed range
    // would turn negative. 18446744073709551615 gives 9223372036854775807.
    if (value.is_number_unsigned()) {
        constexpr unsigned long long most = std::numeric_limits<long long>::max();
        return static_cast<long long>(std::min<unsigned long long>(value.get<unsigned long long>(), most));
    }
    if (value.is_number_integer()) return value.get<long long>();
    // `to_int64` would make 0 of NaN, so it is sent to the fallback here; infinities go on and are
    // clamped.
    if (!value.is_number_float() || std::isnan(value.get<double>())) return fallback;
    return to_int64(value.get<double>());
}

std::string as_text(const Json& value, std::string_view fallback) {
    // `get_ptr` gives null for another type, where `get` would throw.
    const auto* text = value.get_ptr<const Json::string_t*>();
    return text ? *text : std::string(fallback);
}

double json_real(const Json& from, std::string_view key, double fallback) {
    return as_real(json_at(from, key), fallback);
}

// Clamped while still 64 bits wide: 5000000000 gives 2147483647 instead of wrapping around.
int json_int(const Json& from, std::string_view key, int fallback) {
    constexpr long long least = std::numeric_limits<int>::min(), most = std::numeric_limits<int>::max();
    return static_cast<int>(std::clamp(as_int64(json_at(from, key), fallback), least, most));
}

long long json_int64(const Json& from, std::string_view key, long long fallback) {
    return as_int64(json_at(from, key), fallback);
}

std::string json_text(const Json& from, std::string_view key, std::string_view fallback) {
    return as_text(json_at(from, key), fallback);
}

bool json_flag(const Json& from, std::string_view key, bool fallback) {
    const Json& value = json_at(from, key);
    if (value.is_boolean()) return value.get<bool>();
    // Text such as "true" isn't interpreted and gives the fallback.
    return value.is_number() ? value.get<double>() != 0 : fallback;
}

const Json& json_list(const Json& from, std::string_view key) {
    static const Json empty = Json::array();
    const Json& value = json_at(from, key);
    return value.is_array() ? value : empty;
}

const Json& json_object(const Json& from, std::string_view key) {
    static const Json empty = Json::object();
    const Json& value = json_at(from, key);
    return value.is_object() ? value : empty;
}

bool parse_json(std::string_view text, Json& to) {
    // Cleared first, so each failing return leaves null. `text` must therefore not point into a
    // string that `to` holds.
    to = nullptr;
    if (too_deep(text)) return false;
    Json parsed = Json::parse(text, nullptr, false);
    // Broken UTF-8 makes the parser refuse the text. The repair is tried only after a failure, so
    // sound documents are parsed once and keep their bytes.
    if (parsed.is_discarded()) parsed = Json::parse(valid_utf8(text), nullptr, false);
    if (parsed.is_discarded()) return false;
    to = std::move(parsed);
    return true;
}

std::string json_to_text(const Json& value, int indent, char fill) {
    // The `false` leaves characters beyond ASCII as they are instead of escaping them.
    return value.dump(indent, fill, false, Json::error_handler_t::replace);
}

} // namespace kt
