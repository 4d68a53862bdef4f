#pragma once

#include <bit>
#include <concepts>
#include <cstdint>
#include <string_view>

#include "data/item_counts.h"

namespace kt {

// Many values as one number, which is another as soon as one of them is.
class Fingerprint {
public:
    void add(std::integral auto value) { _mix(static_cast<uint64_t>(value)); }
    void add(double value) { _mix(std::bit_cast<uint64_t>(value)); }
    void add(std::string_view text) { _mix(std::hash<std::string_view>{}(text)); }
    void add(const ItemCounts& items) {
        add(items.size());
        for (const auto& [id, count] : items) add(id), add(count);
    }
    uint64_t sum() const { return _sum; }

private:
    void _mix(uint64_t value) {
        _sum = (_sum ^ value) * 0x9E3779B97F4A7C15ULL;
        _sum ^= _sum >> 32;
    }
    uint64_t _sum = 1;
};

} // namespace kt
