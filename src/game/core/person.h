#pragma once

#include <array>
#include <optional>
#include <string>

namespace kt {

// What a portrait is made of: for each of `PilotCreator::FEATURES` the index of the chosen option.
using PilotLook = std::array<int, 7>;

// Who a pilot is.
struct Person {
    std::string name = "Capsuleer";
    PilotLook look{};
    std::string origin;
    std::optional<long long> born; // Unix seconds
};

} // namespace kt
