#pragma once

#include <nlohmann/json.hpp>
#include <utility>

#include "engine/base/json.h"

namespace kt {

inline void add_to_record(Json::object_t&) {}
template <class Value, class... Rest>
void add_to_record(Json::object_t& record, const char* key, Value&& value, Rest&&... rest) {
    record.emplace_back(key, Json(std::forward<Value>(value)));
    add_to_record(record, std::forward<Rest>(rest)...);
}

// An object of these keys, each followed by its value. For records that a document holds by thousands: a braced list
// takes several times as long, because it copies them.
template <class... Parts> Json json_record(Parts&&... parts) {
    Json::object_t record;
    record.reserve(sizeof...(parts) / 2);
    add_to_record(record, std::forward<Parts>(parts)...);
    return record;
}

} // namespace kt
