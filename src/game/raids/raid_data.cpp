/*
 * Holds the fixed tables from which raids, their fights and the hired ships are made. Rows refer
 * to each other by text id: a raid's `fights` name rows of `FIGHTS`, its `after` names other
 * raids, and `RaidFights::make` compares the same fight ids. Whoever renames an id has to change
 * it in all these places, as the compiler doesn't check them. Each table is filled once, by a
 * lambda that returns its rows.
 */
#include "game/raids/raid_data.h"

#include "engine/base/text.h"

namespace kt {

// Fields that a row leaves out keep the defaults of `RaidDef`: the first three raids can be
// entered with one ship and ask for no other raid. Named fields must stand in the order in which
// the struct declares them.
const Table<RaidDef> RaidData::RAIDS([] {
    return std::vector<RaidDef>{
        {.id = "brood",
         .name = "Brood Crucible",
         .level = 8,
         .size = 4,
         .faction = "hive",
         .fights = {"sovereign"},
         .hire = 250'000,
         .reward = 4'000'000,
         .faction_rares = 1,
         .loot = {"hive_heart", "strip_miner"},
         .arena = "deep",
         .color = {0.5, 1.0, 0.35},
         .desc = "A Hive mothership has nested in the wreckage of a dead moon. It sends frigates in swarms, breathes "
                 "clouds of acid and sets hatchery pods adrift, each with cruisers inside that are nearly ripe."},
        {.id = "vault",
         .name = "The Black Vault",
         .level = 9,
         .size = 6,
         .faction = "syndicate",
         .fights = {"warden"},
         .hire = 400'000,
         .reward = 6'500'000,
         .faction_rares = 1,
         .officer_rares = 1,
         .loot = {"warlord_core", "rail_2"},
         .arena = "deep",
         .color = {1.0, 0.45, 0.3},
         .desc =
             "What the Syndicate's cartels have taken in ten years lies in one armed strongroom, behind a shield that "
             "three generators keep up. Once it feels threatened, it scrambles and webs the whole group and calls "
             "down artillery on every ship."},
        {.id = "choir",
         .name = "Cathedral of the Choir",
         .level = 9,
         .size = 8,
         .faction = "covenant",
         .fights = {"cantor"},
         .hire = 550'000,
         .reward = 9'000'000,
         .faction_rares = 2,
         .officer_rares = 1,
         .loot = {"hierarch_relic", "heavy_beam_1"},
         .arena = "deep",
         .color = {1.0, 0.85, 0.45},
         .desc = "The Covenant's cathedral is a battleship, and its choir sings over every open channel. The singers "
                 "repair it as long as they live, and their hymn breaks any ship that hears it alone: only a group "
                 "gathered in one spot survives."},
        {.id = "hollow_sun",
         .name = "Siege of the Sunforge",
         .level = MAX_LEVEL,
         .size = MAX_SIZE,
         .min = 6,
         .after = {"brood", "vault", "choir"},
         .fights = {"ignis", "twins", "leviathan", "sun"},
         .hire = 900'000,
         .reward = 40'000'000,
         .faction_rares = 4,
         .officer_rares = 3,
         .loot = {"hive_heart", "warlord_core", "hierarch_relic", "corsair_ledger"},
         .arena = "solar",
         .color = {1.0, 0.6, 0.2},
         .desc =
             "The Syndicate has built a citadel in front of a star and drains it for power. Three pirate capitals hold "
             "the approach. Behind them waits the citadel under its shield, with fortress moons that each need a team "
             "of their own. When it lets the starlight go, the only cover is the wreck of a bastion that you have "
             "destroyed."},
    };
});

// The rows have no field names, so their order counts: id, name, tip. Distances and times in the
// tips are plain text and don't follow the fights' own numbers; whoever changes one there has to
// change it here too. Which fight comes first is decided by a raid's `fights`, not by the order
// here.
const Table<FightDef> RaidData::FIGHTS([] {
    return std::vector<FightDef>{
        {"sovereign", "Brood Sovereign, Hive Mothership",
         "Kill the hatchery pods before they launch, keep moving out of acid clouds."},
        {"warden", "The Black Vault",
         "Destroy the aegis generators to drop the vault's shield. When the lockdown hits, fly out of the artillery "
         "marks."},
        {"cantor", "Cantor Prime, Covenant Cathedral",
         "Kill the choir frigates, they repair it. When the Hymn marks someone, everyone stacks on them."},
        {"ignis", "Ignis, Syndicate Pyre Dreadnought",
         "A torpedo-locked ship must fly away from the group. Kill the coolant barges while its reactor overheats."},
        {"twins", "The Eclipse Twins, Freebooter Galleons",
         "Split into two teams and drag the galleons more than 15 km apart (their shields link), then kill them within "
         "15 s of each other."},
        {"leviathan", "The Corona, Hive Dread-Carrier",
         "During the Broadside Sweep get under its hull (inside 3 km). Sidestep the flak cone."},
        {"sun", "The Sunforge, Syndicate Citadel",
         "Split up so every fortress moon has its own team, tank moons from their far side, and get behind a shattered "
         "bastion when the citadel discharges."},
    };
});

// The order within a list matters, as it starts over when a hull has more slots. On six high
// slots, Mender's four entries would give five of the first module and one "rail_2", because the
// fifth and sixth slots begin the list again. A list holds at most eight entries.
const Table<WingmanLoadout> RaidData::WINGMEN([] {
    return std::vector<WingmanLoadout>{
        {.id = "vanguard",
         .name = "Vanguard",
         .hull = "monolith",
         .high = {"rail_2"},
         .mid = {"mwd_1", "shield_booster_1", "shield_hardener_multi_2", "shield_hardener_multi_2", "shield_booster_1"},
         .low = {"damage_amp_2", "damage_amp_2", "armor_plate_2", "damage_control_2", "tracking_enhancer_2",
                 "armor_plate_2"}},
        {.id = "mender",
         .name = "Mender",
         .hull = "valerian",
         .high = {"remote_armor_l_2", "remote_armor_l_2", "remote_armor_l_2", "rail_2"},
         .mid = {"mwd_1", "shield_booster_1", "shield_hardener_multi_2", "shield_hardener_multi_2"},
         .low = {"armor_plate_2", "armor_plate_2", "armor_membrane_multi_2", "damage_control_2", "armor_plate_2",
                 "armor_membrane_multi_2", "armor_plate_2"}},
    };
});

// As many as `MAX_SIZE`, so even the largest group has a name for each of its ships.
const FixedList<std::string_view, 12> RaidData::WINGMAN_NAMES{
    "Maro", "Isolde", "Tavik", "Brenna", "Okoro", "Sunniva", "Dragan", "Yumi", "Castor", "Nerys", "Rafe", "Halima"};

// The lookup gives null for an id without a row, and then the id itself has to serve as the name.
// The result is a string of its own and doesn't depend on the view passed in.
std::string RaidData::fight_name(std::string_view id) {
    const FightDef* fight = FIGHTS.find(id);
    return fight ? std::string(fight->name) : capitalized(id);
}

} // namespace kt
