/*
 * Turns a fight's id into a new object that runs it and hands that over to the caller.
 */
#include "raids/raid_fights.h"

#include "raids/cantor.h"
#include "raids/ignis.h"
#include "raids/leviathan.h"
#include "raids/sovereign.h"
#include "raids/sun.h"
#include "raids/twins.h"
#include "raids/warden.h"

namespace kt {

std::unique_ptr<Fight> RaidFights::make(std::string_view id) {
    if (id == "warden") return std::make_unique<Warden>();
    if (id == "cantor") return std::make_unique<Cantor>();
    if (id == "ignis") return std::make_unique<Ignis>();
    if (id == "twins") return std::make_unique<Twins>();
    if (id == "leviathan") return std::make_unique<Leviathan>();
    if (id == "sun") return std::make_unique<Sun>();
    // Any id not named above ends here, a misspelled one too, so the result is never null.
    return std::make_unique<Sovereign>();
}

} // namespace kt
