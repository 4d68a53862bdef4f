#pragma once

#include <charconv>
#include <cmath>
#include <optional>
#include <string>
#include <string_view>

#include "data/table.h"
#include "engine/base/text.h"

// What a person means who types in a hurry.
namespace kt {

// A decimal number and nothing else.
inline std::optional<double> typed_number(std::string_view text) {
    if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
    double number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc() || end != text.data() + text.size() || !std::isfinite(number)) return std::nullopt;
    return number;
}

// The row of that id, whatever the case of its letters; null when there is none.
template <class Row> const Row* typed_row(const Table<Row>& table, std::string_view text) {
    if (const Row* row = table.find(text)) return row;
    const std::string wanted = to_lower(text);
    for (const Row& row : table)
        if (to_lower(row.id) == wanted) return &row;
    return nullptr;
}

} // namespace kt
