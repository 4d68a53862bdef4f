#pragma once

#include <string>
#include <vector>

#include "engine/base/files.h"
#include "engine/base/json.h"
#include "game/core/person.h"
#include "game/core/ship_record.h"

namespace kt {

// A pilot in a file, with the ship that they flew. A ship without a type is none.
struct PilotCandidate {
    Person pilot;
    ShipRecord ship;
};

// Pilots in files: those that were exported, each in a file of its own, and those in saves, a character with its fleet.
// Files may come from anywhere: what can't be used is passed over.
class PilotFiles {
public:
    static Path folder(); // of exported pilots; made by the first
    static std::string file_name(const Person& pilot); // the same whenever that pilot is exported
    // The file, or an empty path when it couldn't be written whole.
    static Path write(const PilotCandidate& pilot);

    static std::vector<Path> known(); // all that may hold pilots: the saves first
    static std::vector<PilotCandidate> read(const Path& file);
    static std::vector<PilotCandidate> pilots_in(const Json& document);
};

// What a copy of a ship costs: hull, modules and drones at their list prices.
long long copy_cost(const ShipRecord& ship);
// The next name in the family that nobody has: "Mara Quell II" after "Mara Quell".
std::string clone_name(const std::string& name, const std::vector<std::string>& taken);

} // namespace kt
