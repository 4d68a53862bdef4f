/*
 * Keeps the set of licence keys that the player holds and the experience gathered for each line of
 * ships. Buying and earning both end in grant(), which adds the key and tells the player. earn()
 * spends experience on whatever next() names, and the save carries both the keys and the
 * experience.
 */
#include "game/licenses.h"

#include <nlohmann/json.hpp>

#include "engine/base/text.h"
#include "game/account.h"
#include "game/game.h"
#include "game/ships.h"
#include "game/trade.h"

namespace kt {

// Column 0 counts as held without being in `held`. That is why next() never returns such a key and
// grant_all() starts at column 1.
bool Licenses::has(std::string_view key) const { return GameData::license_col(key) == 0 || held.contains(key); }

bool Licenses::may_fly(std::string_view hull) const { return GameData::ship_unlocked(hull, held); }

// Returns the first gap, even below a larger licence: with columns 1 and 3 held, it names column
// 2.
std::string Licenses::next(std::string_view line) const {
    for (int column = 0; column < static_cast<int>(std::size(GameData::LICENSE_SIZES)); ++column) {
        std::string key = GameData::license_key(line, column);
        if (!has(key)) return key;
    }
    return "";
}

Refusal Licenses::buy_refusal(std::string_view key) const {
    if (has(key)) return "You hold this license";
    if (!_game.is_docked() || _game.trade.at_structure()) return "Dock at an NPC station to buy ship licenses";
    // Tested last, so the MONEY kind means that credits are all that is lacking.
    if (_game.account.credits < GameData::license_price(key))
        return {strf("Not enough credits for the %s", GameData::license_name(key)), Refusal::MONEY};
    return {};
}

void Licenses::buy(std::string_view key) {
    if (has(key) || _game.refused(buy_refusal(key))) return;
    _game.account.pay(GameData::license_price(key), "Bought " + GameData::license_name(key));
    grant(key);
}

void Licenses::grant(std::string_view key, std::string_view why) {
    if (has(key)) return;
    held.emplace(key);
    _game.msg(strf("%s%s - you can now buy and fly those hulls", capitalized(GameData::license_name(key)),
                   why.empty() ? " acquired" : strf(" earned %s", why)),
              MsgColor::GAIN);
    if (_game.is_docked()) _game.events.station_changed();
}

void Licenses::grant_all() {
    // Inserts straight into `held`, as grant() would send a message for each key.
    for (const ShipLineDef& line : GameData::SHIP_LINES)
        for (int column = 1; column < static_cast<int>(std::size(GameData::LICENSE_SIZES)); ++column)
            held.insert(GameData::license_key(line.id, column));
    if (_game.is_docked()) _game.events.station_changed();
}

void Licenses::earn(long long amount, std::string_view why) {
    const std::string line(GameData::ship_line(_game.flown().type));
    if (line.empty() || amount <= 0) return;
    double& earned = experience[line];
    earned += static_cast<double>(amount);
    // One payment may earn several licences, and the rest is kept. With prices of 100 and 300, 450
    // credits grant both and leave 50. The loop moves on because grant() adds the key, so next()
    // names a larger one or none.
    for (std::string key = next(line); !key.empty(); key = next(line)) {
        const int price = GameData::license_price(key);
        if (earned < price) return;
        earned -= price;
        grant(key, why);
    }
}

void Licenses::to_save(Json& save) const {
    save["licenses"] = held;
    save["license_xp"] = experience;
}

void Licenses::from_save(const Json& save) {
    held.clear();
    const Json& keys = json_at(save, "licenses");
    if (keys.is_array()) {
        for (const Json& key : keys) held.insert(as_text(key));
    } else { // from before there were licences: those of every hull that the player had
        // Needs hull_history to be loaded already. A hull of column 3 gives the keys of columns 3,
        // 2 and 1; one of column 0 gives none.
        for (const std::string& hull : _game.ships.hull_history) {
            const std::string key = GameData::ship_license(hull);
            for (int column = GameData::license_col(key); column > 0; --column)
                held.insert(GameData::license_key(GameData::license_line(key), column));
        }
    }
    experience.clear();
    // Negative amounts in a save are raised to zero.
    for (const auto& [line, earned] : json_object(save, "license_xp").items())
        experience[line] = std::max(0.0, as_real(earned));
}

} // namespace kt
