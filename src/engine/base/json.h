#pragma once

#include <nlohmann/json_fwd.hpp>
#include <string>
#include <string_view>

// Reading of saved documents that may be old, damaged or edited by hand. A missing key or a value of the wrong type
// gives the fallback; nothing here throws. Headers include only this file; sources that build documents also include
// <nlohmann/json.hpp>.
namespace kt {

using Json = nlohmann::ordered_json; // keeps the order of its keys

// The value under `key`; a null value when `from` is no object or lacks it.
const Json& json_at(const Json& from, std::string_view key);

double json_real(const Json& from, std::string_view key, double fallback = 0); // always finite
// A real is cut towards zero and clamped to the range.
int json_int(const Json& from, std::string_view key, int fallback = 0);
long long json_int64(const Json& from, std::string_view key, long long fallback = 0);
std::string json_text(const Json& from, std::string_view key, std::string_view fallback = "");
bool json_flag(const Json& from, std::string_view key, bool fallback = false); // numbers count as "not 0"
// An empty list or object where there is none, so that it can be walked at once.
const Json& json_list(const Json& from, std::string_view key);
const Json& json_object(const Json& from, std::string_view key);

// The same for a value itself, as found while walking a list.
double as_real(const Json& value, double fallback = 0);
long long as_int64(const Json& value, long long fallback = 0);
std::string as_text(const Json& value, std::string_view fallback = "");

// False when the text is no JSON document; `to` is then null.
bool parse_json(std::string_view text, Json& to);
// Compact with `indent` below 0. Broken UTF-8 is replaced, never refused.
std::string json_to_text(const Json& value, int indent = -1, char fill = ' ');

} // namespace kt
