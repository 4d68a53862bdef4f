#pragma once

#include <vector>

#include "engine/render/model_node.h"

namespace kt {

// Begins to reckon the light in the rooms, beside the game; they are the same at every station. It takes about a second
// of processor time, once in a run.
void prepare_rooms();

// Puts the rooms into a scene; waits for their light where it isn't there yet. `kiosks` gets what stands at the kiosks.
void add_rooms(Node3D& scene, std::vector<Node3D*>& kiosks);

} // namespace kt
