/*
 * Keeps the set of licences the player holds and adds to it by purchase, by progress or all at
 * once. Buying and earning both end in grant_license, which stores the key, tells the player and,
 * when docked, signals the change. Progress is kept per ship line and pays for that line's
 * licences from the lowest column up.
 */
#include "engine/base/text.h"
#include "game/core/refusals.h"
#include "game/game.h"
#include "game/pilot.h"

// Ship licences: which hulls the player may buy and fly.
namespace kt {

bool SpaceGame::has_license(std::string_view key) const {
    return GameData::license_col(key) == 0 || licenses.contains(key);
}

bool SpaceGame::hull_unlocked(std::string_view hull) const { return GameData::ship_unlocked(hull, licenses); }

std::string SpaceGame::next_license(std::string_view line) const {
    for (int column = 0; column < static_cast<int>(std::size(GameData::LICENSE_SIZES)); ++column) {
        std::string key = GameData::license_key(line, column);
        if (!has_license(key)) return key;
    }
    return "";
}

// The held check must come before the payment, because grant_license does nothing for a licence
// already held.
void SpaceGame::buy_license(std::string_view key) {
    if (has_license(key) || refused(license_refusal(*this, key))) return;
    tx(-GameData::license_price(key), "Bought " + GameData::license_name(key));
    grant_license(key);
}

void SpaceGame::grant_license(std::string_view key, std::string_view why) {
    if (has_license(key)) return;
    licenses.emplace(key);
    msg(strf("%s%s - you can now buy and fly those hulls", capitalized(GameData::license_name(key)),
             why.empty() ? " acquired" : strf(" earned %s", why)),
        MsgColor::GAIN);
    if (pilot.docked) events.station_changed();
}

// Credits progress to the line of the flown hull and spends it on missing licences in column
// order. With prices of 100 and 250, 400 points grant both and leave 50 towards the next.
void SpaceGame::earn_license(long long amount, std::string_view why) {
    const std::string line(GameData::ship_line(flown().type));
    if (line.empty() || amount <= 0) return;
    double& earned = license_xp[line];
    earned += static_cast<double>(amount);
    for (std::string key = next_license(line); !key.empty(); key = next_license(line)) {
        const int price = GameData::license_price(key);
        if (earned < price) return;
        earned -= price;
        grant_license(key, why);
    }
}

// Column 0 is left out because has_license accepts it without an entry.
void SpaceGame::unlock_all_licenses() {
    for (const ShipLineDef& line : GameData::SHIP_LINES)
        for (int column = 1; column < static_cast<int>(std::size(GameData::LICENSE_SIZES)); ++column)
            licenses.insert(GameData::license_key(line.id, column));
    if (pilot.docked) events.station_changed();
}

} // namespace kt
