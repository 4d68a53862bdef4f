#pragma once

#include "core/manager.h"

namespace kt {

// The limited stock of the stations.
class Stock : public Manager {
public:
    using Manager::Manager;

    std::string refusal(std::string_view, long long) const { return ""; } // "" when that many are on the shelf here
    void take(std::string_view, long long) {}
};

} // namespace kt
