/*
 * Turns a fight's id, as the raids list it, into a new fight that the caller owns.
 */
#include "game/raids/raid_fights.h"

#include "game/raids/cantor.h"
#include "game/raids/ignis.h"
#include "game/raids/leviathan.h"
#include "game/raids/sovereign.h"
#include "game/raids/sun.h"
#include "game/raids/twins.h"
#include "game/raids/warden.h"

namespace kt {

// A new fight needs its own line here: an id without one, "sovereign" among them, reaches the last
// return.
std::unique_ptr<Fight> RaidFights::make(std::string_view id) {
    if (id == "warden") return std::make_unique<Warden>();
    if (id == "cantor") return std::make_unique<Cantor>();
    if (id == "ignis") return std::make_unique<Ignis>();
    if (id == "twins") return std::make_unique<Twins>();
    if (id == "leviathan") return std::make_unique<Leviathan>();
    if (id == "sun") return std::make_unique<Sun>();
    return std::make_unique<Sovereign>();
}

} // namespace kt
