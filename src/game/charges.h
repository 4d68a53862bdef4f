#pragma once

#include <map>
#include <string>
#include <string_view>

#include "data/rows.h"
#include "engine/base/json.h"

namespace kt {

class SpaceGame;

// What the modules of the flown ship burn: slugs, bombs, fuel for a siege. They take it from the hold.
class Charges {
public:
    explicit Charges(SpaceGame& game) : _game(game) {}

    // Whether there are others of its type to choose from; a fuel is the only one.
    static bool can_load(const AmmoDef& charge);
    void load(std::string_view id); // modules of its type take it first, while the hold has some
    AmmoRef next(WeaponType type) const; // null when the hold has none
    AmmoRef take(WeaponType type); // one of those out of the hold
    long long left(WeaponType type) const; // in the hold, of all kinds

    // What the hangar has of them, as a sentence: "Your hangar at Calder Refinery has 729x Iron Slug."; or "".
    std::string ashore(WeaponType type) const;
    void warn_of_those_ashore() const; // the player, when modules have none aboard

    void to_save(Json& save) const; // among the keys of the whole game
    void from_save(const Json& save);

private:
    SpaceGame& _game;
    std::map<std::string, std::string, std::less<>> _loaded; // weapon type to charge
};

} // namespace kt
