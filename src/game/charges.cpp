/*
 * Decides which charge a weapon type fires next and tells the player what is loaded or left
 * ashore. The player's choice for each type is only a preference: the charges themselves lie in
 * the ship's hold, and `take` removes one at a time from there. `next` therefore checks the hold
 * at each call.
 */
#include "game/charges.h"

#include <nlohmann/json.hpp>
#include <set>

#include "engine/base/text.h"
#include "game/core/station_key.h"
#include "game/game.h"
#include "game/pilot.h"
#include "game/stores.h"
#include "sim/ship.h"

namespace kt {

bool Charges::can_load(const AmmoDef& charge) { return GameData::ammo_of_type(charge.wtype).size() > 1; }

// An unknown id changes nothing. The hold is not checked, so a charge may be chosen before any is
// aboard.
void Charges::load(std::string_view id) {
    const AmmoDef* charge = GameData::AMMO.find(id);
    if (!charge) return;
    _loaded[std::string(text_of(charge->wtype))] = id;
    _game.msg(strf("%s loaded", charge->name));
    _game.events.ship_changed();
}

AmmoRef Charges::next(WeaponType type) const {
    const ItemCounts& hold = _game.flown().cargo_items;
    const auto loaded = _loaded.find(text_of(type));
    // A choice that has run out is kept, and counts again once the hold has some. Until then the
    // first kind in table order that is aboard is used.
    if (loaded != _loaded.end() && hold.has(loaded->second)) return loaded->second;
    for (const AmmoDef& charge : GameData::AMMO)
        if (charge.wtype == type && hold.has(charge.id)) return charge;
    return {};
}

AmmoRef Charges::take(WeaponType type) {
    const AmmoRef charge = next(type);
    if (charge) _game.stores.take(Store::HOLD, charge->id, 1);
    return charge;
}

long long Charges::left(WeaponType type) const {
    long long count = 0;
    for (const AmmoDef& charge : GameData::AMMO)
        if (charge.wtype == type) count += _game.flown().cargo_items.get(charge.id);
    return count;
}

std::string Charges::ashore(WeaponType type) const {
    std::vector<std::string> kinds;
    for (const std::string_view charge : GameData::ammo_of_type(type))
        if (const long long count = _game.stores.hangar().get(charge); count > 0)
            kinds.push_back(strf("%sx %s", thousands(count), GameData::item_name(charge)));
    if (kinds.empty()) return "";
    return strf("Your hangar at %s has %s.", station_of(_game.pilot.base()), joined(kinds, ", "));
}

void Charges::warn_of_those_ashore() const {
    // NONE counts as seen from the start, which skips modules that use no charges. Two launchers
    // of one type give one warning, under the name of the first.
    std::set<WeaponType> seen{WeaponType::NONE};
    for (const ModuleState& module : _game.player->modules) {
        const WeaponType type = GameData::weapon_ammo_type(module.row);
        if (!seen.insert(type).second || left(type) > 0) continue;
        if (const std::string there = ashore(type); !there.empty())
            _game.msg(strf("No charges aboard for your %s. %s", module.row->name, there), MsgColor::WARNING);
    }
}

void Charges::to_save(Json& save) const { save["ammo_pref"] = _loaded; }

void Charges::from_save(const Json& save) {
    _loaded.clear();
    // A saved charge that is no longer ammunition is dropped, and its type falls back to table
    // order.
    for (const auto& [type, charge] : json_object(save, "ammo_pref").items())
        if (GameData::is_ammo(as_text(charge))) _loaded[type] = as_text(charge);
}

} // namespace kt
