#pragma once

#include <string>
#include <vector>

namespace kt {

class SpaceGame;

// Up to four groups of high-slot modules that are switched together. Every ship of the player keeps its own; these
// rules are about the flown one. Groups are numbered from 1, and 0 is no group.
class WeaponGroups {
public:
    static constexpr int COUNT = 4;

    static bool groupable(const SpaceGame& g, int slot);
    // A slot loses its group once it is seen with another module.
    static int group_of(SpaceGame& g, int slot);
    static void set_group(SpaceGame& g, int slot, int group);
    static std::vector<int> slots_in(SpaceGame& g, int group);
    static bool any_groups(SpaceGame& g);
    static std::vector<int> ungrouped(SpaceGame& g);

    static void clear(SpaceGame& g);
    static void group_all(SpaceGame& g); // puts all weapons into group 1
    static void group_by_type(SpaceGame& g); // one group for each of the first four kinds of module
    // Groups by type a ship that has no groups yet and carries some module twice. False for any other.
    static bool group_doubles(SpaceGame& g);

    static std::string describe(SpaceGame& g, int group); // "2x Pulse Laser I, Bomb Launcher I"
    // Switches all modules of the group on, or all off when all are on.
    static void fire(SpaceGame& g, int group);
};

} // namespace kt
