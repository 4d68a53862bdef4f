#pragma once

#include "engine/scene/node.h"

namespace kt {

// Holds the ship tree, the wallet, the regional market, the fitting and the industry window.
class Neocom : public Node {
public:
    void open_tree() {}
    void open_wallet() {}
    void open_industry() {}
};

} // namespace kt
