#pragma once

#include <map>
#include <set>
#include <string>
#include <string_view>

#include "engine/base/json.h"
#include "sim/refusal.h"

namespace kt {

class SpaceGame;

// Ship licences: which hulls the player may buy, build and fly. Each is for one line and size: "frontier:2". They are
// bought, or earned with a ship of that line. The smallest hulls need none.
class Licenses {
public:
    explicit Licenses(SpaceGame& game) : _game(game) {}

    std::set<std::string, std::less<>> held;
    std::map<std::string, double, std::less<>> experience; // by line, in credits towards its next licence

    bool has(std::string_view key) const; // also one that nobody needs
    bool may_fly(std::string_view hull) const;
    std::string next(std::string_view line) const; // the smallest that is missing; "" when none is

    Refusal buy_refusal(std::string_view key) const;
    void buy(std::string_view key);
    void grant(std::string_view key, std::string_view why = ""); // the player reads `why`: "from bounties"
    void grant_all(); // without a word
    void earn(long long amount, std::string_view why); // experience for the line of the flown hull

    void to_save(Json& save) const; // among the keys of the whole game
    void from_save(const Json& save);

private:
    SpaceGame& _game;
};

} // namespace kt
