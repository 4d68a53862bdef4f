#pragma once

#include <vector>

#include "engine/scene/ref.h"

namespace kt {

class SpaceGame;
class SpaceObject;
class Task;
enum class ModuleKind : uint8_t;

// Orders to the flown ship about several targets or modules at once.

// Aims at the target and switches on those of the slots that are off. Nothing happens without a lock.
void activate_on(SpaceGame& g, SpaceObject* target, const std::vector<int>& slots);
// Locks the target, and switches on every idle module of the kind once that is done.
Task lock_then_activate(SpaceGame& g, Ref<SpaceObject> target, ModuleKind kind);
void unlock_all(SpaceGame& g, const SpaceObject* keep = nullptr); // locks under way, too
void deactivate_all(SpaceGame& g);

} // namespace kt
