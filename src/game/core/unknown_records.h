#pragma once

#include "engine/base/json.h"

// A save may come from a version of the game that knows more than this one. Both functions compare such a save with
// what this version would write after loading it.
namespace kt {

// The top-level records that `written` lacks, to be handed back with every save.
Json unknown_records(const Json& loaded, const Json& written);

// Whether something of the player's has vanished while loading: a ship, an item, a module, a structure, a job.
bool loses_records(const Json& loaded, const Json& written);

} // namespace kt
