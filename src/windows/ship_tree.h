#pragma once

#include <string>
#include <string_view>

#include "engine/ui/box.h"

namespace kt {

class Hud;

// The lines of hulls from frigate to capital ship, with what each step costs.
class ShipTree : public Column {
public:
    // Until there is something in it, nobody offers it.
    static constexpr bool BUILT = false;
    // `region`: whose stations sell; "" sells nothing.
    void build(Hud& /* hud */, std::string_view /* region */) {}
    static inline std::string selected; // the line that is shown
};

} // namespace kt
