#pragma once

namespace kt {

int living_nodes(); // in the tree and outside it

} // namespace kt
