/*
 * Builds the info pages of things other than hulls: ore and asteroids, salvage, charges, drones,
 * blueprints, refined materials and anchoring kits. Each page method calls begin, adds sections
 * with their tables and rows, and finishes with open, which gets the title, subtitle and id. The
 * static functions above a method supply its longer sections and write to the same page, so they
 * rely on being called between those two. Ore and drone pages take an optional object in space;
 * with it they add its present state and distance, without it they show catalogue figures.
 */
#include <algorithm>
#include <map>

#include "data/production.h"
#include "engine/base/counted.h"
#include "engine/base/text.h"
#include "engine/ui/rich_text.h"
#include "game/charges.h"
#include "game/core/figures.h"
#include "game/core/jump_drive.h"
#include "game/fleet/escort.h"
#include "game/game.h"
#include "game/industry.h"
#include "game/stores.h"
#include "screen/hud.h"
#include "screen/keys/controls.h"
#include "screen/windows/info_page.h"
#include "sim/asteroid.h"
#include "sim/ship.h"

namespace kt {

// ---- ore

// m3 a minute of all mining beams on the player's ship, whether they run or not.
static double mining_yield(const Ship& ship) {
    // Adds up each miner's yield per cycle scaled to a minute: 40 m3 every 10 s counts as 240. The
    // floor of 0.01 s keeps a cycle of zero from dividing by zero.
    double yield = 0;
    for (const ModuleState& module : ship.modules)
        if (module.kind == ModuleKind::MINER)
            yield += ship.module_stat(module.row, Stat::YIELD) * 60 /
                     std::max(ship.module_stat(module.row, Stat::CYCLE), 0.01);
    return yield;
}

static void rock_rows(InfoPage& page, const OreDef& ore, const Asteroid& rock) {
    // Converted once to floating point, because it is multiplied by a fractional volume and price
    // below.
    const auto units = static_cast<double>(rock.amount);
    page.section("Asteroid");
    page.table(2);
    page.row("Ore remaining", strf("%s  (%s m3)", counted(rock.amount, "unit"), whole(units * ore.volume)));
    page.row("Started with", counted(rock.max_amount, "unit"));
    page.row("Value remaining", credits(to_int64(units * ore.price)));
    const Ship* player = page.game().player;
    // Without a valid ship or any mining beam the yield is 0 and the row is left out, which also
    // avoids dividing by it. With 5000 units of 0.1 m3 and 250 m3 a minute it shows 2.0 min.
    if (const double yield = ok(player) ? mining_yield(*player) : 0; yield > 0)
        page.row("Time to strip it",
                 strf("%.1f min with your active-capable mining beams", units * ore.volume / yield));
}

static void ore_places(InfoPage& page, std::string_view ore) {
    // A list rather than a map, so regions appear in the order in which the systems first mention
    // them. Systems A, B and C in regions r1, r2 and r1 give "A, C" for r1 and "B" for r2.
    std::vector<std::pair<std::string_view, std::string>> regions;
    for (const SystemDef& system : GameData::SYSTEMS) {
        if (!system.ores.has(ore)) continue;
        const auto known = std::ranges::find(regions, system.region, [](const auto& region) { return region.first; });
        if (known == regions.end())
            regions.emplace_back(system.region, system.id);
        else
            known->second += strf(", %s", system.id);
    }
    page.section("Found in");
    page.table(2);
    for (const auto& [region, systems] : regions) page.row(GameData::region_name(region), systems);
}

// A null rock makes this the catalogue page of the ore; otherwise the asteroid's own rows come
// first and its distance last.
void InfoPage::_ore(const OreDef& ore, const Asteroid* rock) {
    begin(ore.id);
    if (rock) rock_rows(*this, ore, *rock);
    section("Ore");
    table(2);
    row("Base price", strf("%.1f CR per unit", ore.price));
    row("Volume", strf("%.2f m3 per unit", ore.volume));
    // Price divided by volume, which makes ores of different bulk comparable: 2 CR at 0.1 m3 is 20
    // CR per m3.
    row("Value density", strf("%.0f CR per m3", ore.price / ore.volume));
    // The hold divided by the unit volume gives the units, times the price: 500 m3 of ore at 0.1
    // m3 and 2 CR is worth 10000 CR. Shown only while the player has a valid ship.
    if (const double hold = game().stores.hold_size(); ok(game().player))
        row("Full hold worth", strf("%s  (%s m3 hold)", credits(to_int64(hold / ore.volume * ore.price)), whole(hold)));
    if (const long long held = game().flown().cargo_ore.get(ore.id); held > 0)
        row("In your cargo", counted(held, "unit"));
    ore_places(*this, ore.id);
    if (rock) _distance(*rock);
    // The ore's id serves as its title too.
    open(ore.id, rock ? "Asteroid" : "Ore", ore.id);
}

// ---- salvage

static std::string dropped_by(std::string_view id) {
    // These three also come from caches and sites, which the hull table can't tell, so their text
    // is fixed and the search below is skipped.
    if (id == "salvaged_alloy") return "Every pirate wreck and every site cache.";
    if (id == "encrypted_databank") return "Combat site caches, more often in higher-level sites and signatures.";
    if (id == "navigation_relic") return "Caches in scanned-down cosmic signatures and precursor ruins.";
    std::vector<std::string> names;
    // Collects the pirate hulls that carry the item either as normal loot or among their
    // guaranteed boss drops. If none does, the page says "Unknown."
    for (const HullDef& hull : GameData::SHIPS)
        if (hull.npc && (hull.loot == id || hull.boss_loot.has(id))) names.emplace_back(hull.name);
    return names.empty() ? colored("Unknown.", PageColor::DIM) : joined(names, ", ");
}

void InfoPage::_loot(const LootItemDef& item) {
    begin(item.id);
    section("General");
    table(2);
    row("Category", "Salvage / trade good");
    row("Sells for", strf("%s at any NPC station", credits(item.price)));
    row("Volume", strf("%.0f m3", GameData::item_volume(item.id)));
    section("Dropped by");
    text(dropped_by(item.id));
    open(item.name, "Salvage", item.id);
}

// ---- charges

static std::string burners(const AmmoDef& charge) {
    // Jump fuel is burnt by the hull's own drive, so looking through the modules isn't the way to
    // find its user.
    if (charge.wtype == WeaponType::JUMP) return "Jump drives of capital hulls";
    std::vector<std::string> names;
    // A module is listed if the ammunition type it takes equals the charge's type, so a new weapon
    // appears here without further changes.
    for (const ModuleDef& module : GameData::MODULES)
        if (GameData::weapon_ammo_type(module) == charge.wtype) names.emplace_back(module.name);
    return joined(names, ", ");
}

static std::string jump_use(const SpaceGame& game) {
    // Only a hull that can jump has a fuel figure to quote; for others the sentence stays general.
    // The amount is that for a distance of one light-year.
    if (!JumpDrive::can_jump(game.flown().type)) return "By the light-year, from your cargo hold";
    return strf("%s per light-year with your %s, from your cargo hold",
                thousands(JumpDrive::fuel_for(game.flown().type, 1)), GameData::item_name(game.flown().type));
}

static void effect_rows(InfoPage& page, const AmmoDef& charge) {
    // Jump fuel and cap booster charges do no damage, so each gets a single row and leaves before
    // the damage rows. Siege fuel doesn't arrive here, since _ammo finishes its page earlier.
    switch (charge.wtype) {
    case WeaponType::JUMP: return page.row("Use", jump_use(page.game()));
    case WeaponType::CAPBOOSTER: return page.row("Use", "1 charge per cycle per booster, from your cargo hold");
    default: break;
    }
    page.row("Damage", strf("x%.2f", charge.damage_mult));
    page.row("Damage types", damage_types(GameData::dmg_profile(charge.id)));
    // Bombs are described by blast and launch range, all other charges by turret range, with one
    // more row for corrosion.
    if (charge.wtype == WeaponType::BOMB) {
        page.row("Blast radius", strf("x%.2f", charge.radius_mult));
        page.row("Launch range", strf("x%.2f", charge.range_mult));
        page.row("Use", "1 bomb per launch per launcher, from your cargo hold");
    } else {
        if (charge.wtype == WeaponType::CORROSION) page.row("Corrosion damage", strf("x%.2f", charge.dot_mult));
        page.row("Optimal & falloff", strf("x%.2f", charge.range_mult));
        page.row("Use", "1 charge per shot per turret, from your cargo hold");
    }
}

void InfoPage::_ammo(const AmmoDef& charge) {
    const std::string volume = strf("%.2f m3 each", charge.volume);
    begin(charge.id);
    text(charge.desc);
    section("Charge");
    table(2);
    row("Used by", burners(charge));
    // Siege fuel has its own short page. This branch must call open itself, because it returns
    // before the one at the end.
    if (charge.wtype == WeaponType::SIEGE) {
        row("Use", strf("%d blocks per siege cycle, from your cargo hold", GameData::SIEGE.fuel));
        row("Volume", volume);
        return open(charge.name, "Siege fuel", charge.id);
    }
    effect_rows(*this, charge);
    row("Market price", strf("%d CR each (every station)", charge.price));
    row("Sells back for", strf("%d CR each", GameData::sell_price(charge.id)));
    row("Volume", volume);
    // Compares addresses, so the charge has to be the catalogue's own entry; a copy with equal
    // values would never be marked as loaded.
    const bool loaded = _hud.game->charges.next(charge.wtype).get() == &charge;
    row("In your cargo", thousands(game().flown().cargo_items.get(charge.id)) + (loaded ? "  (loaded)" : ""));
    open(charge.name, strf("%s ammo", capitalized(text_of(charge.wtype))), charge.id);
}

// ---- drones and fighters

static void drone_market(InfoPage& page, const DroneDef& drone) {
    // Pirate drones have no buying or selling figures, so one row replaces all three.
    if (drone.npc) return page.row("Market", colored("not sold, pirate only", PageColor::DIM));
    page.row("Market price", credits(drone.price));
    page.row("Sold in", page.region_links(GameData::regions_selling(GameData::Stock::MODULES, drone.id)));
    page.row("Sells for", credits(GameData::sell_price(drone.id)));
}

static void drone_status(InfoPage& page, const Ship& drone) {
    // May be null or no longer valid; ok covers both, and the row then says "nobody".
    const Ship* owner = drone.controller();
    const auto left = [](double now, double most) { return strf("%s / %s", whole(now), whole(most)); };
    page.section("Status");
    page.table(2);
    page.row("Controlled by", ok(owner) ? RichText::escape(owner->display_name) : "nobody");
    // Only a drone that is an Escort has an order to show; for other kinds the cast gives null and
    // the row is skipped.
    if (const auto* escort = drone.as<Escort>()) page.row("Order", escort->order_label());
    page.row("Shield", left(drone.shield, drone.max_shield));
    page.row("Armor", left(drone.armor, drone.max_armor));
    page.row("Hull", left(drone.hull, drone.max_hull));
    page.row("Velocity", strf("%d m/s", glm::length(drone.velocity) * GameData::UNIT_M));
}

// Prints base values next to those the given ship's hull and passives produce. First come the rows
// that depend on the drone's role, then speed and hit points, which all roles share. The table
// must already be open with the columns that suit the ship.
static void drone_figures(InfoPage& page, const DroneDef& drone, const InfoPage::OnShip& ship) {
    using enum Stat;
    const auto flown = [&](Stat stat) { return GameData::drone_stat(ship.hull, drone, stat, ship.passives); };
    // The factor scales both columns alike, turning a figure per cycle into one per second or
    // minute without upsetting the comparison.
    const auto row = [&](std::string_view label, Stat stat, std::string_view format, double factor = 1) {
        page.compared(label, drone.stat(stat) * factor, flown(stat) * factor, format, ship.id());
    };
    const auto dist = [&](std::string_view label, Stat stat) {
        page.compared_distance(label, drone.stat(stat), flown(stat), ship.id());
    };
    // The same cycle goes in twice, as no bonus is applied to it here.
    const auto cycle = [&](std::string_view format) {
        page.compared("Cycle time", drone.cycle, drone.cycle, format, ship.id(), true);
    };
    switch (drone.role) {
    case DroneRole::COMBAT:
        row("Damage per shot", DAMAGE, "%.1f");
        cycle("%.1f s");
        // Damage over cycle time: 30 damage every 4 s shows as 7.5.
        row("Damage per second", DAMAGE, "%.1f", 1 / drone.cycle);
        dist("Optimal range", OPTIMAL);
        dist("Falloff", FALLOFF);
        row("Tracking", TRACKING, "%.2f");
        break;
    case DroneRole::MINING:
        row("Yield per cycle", YIELD, "%.0f m3");
        cycle("%.0f s");
        // Yield times cycles per minute: 50 m3 every 30 s is 50 * 60 / 30 = 100 m3.
        row("Yield per minute", YIELD, "%.0f m3", 60 / drone.cycle);
        break;
    case DroneRole::EWAR: {
        const EwarEffectDef& effect = GameData::EWAR_EFFECTS[drone.effect];
        // Strength is a fraction, so 0.2 is shown as 20%. Neither it nor the range goes through
        // drone_stat, so both columns are equal.
        const double slowed = drone.strength * 100;
        page.row("Effect on target", colored(effect.name, effect.color), "");
        page.compared("Speed reduction", slowed, slowed, "%.0f%%", ship.id());
        page.compared_distance("Range", drone.range, drone.range, ship.id());
        break;
    }
    case DroneRole::REPAIR:
        row("Armor repaired per cycle", AMOUNT, "%.0f HP");
        cycle("%.0f s");
        break;
    // No rows of its own, but the shared ones below still follow.
    case DroneRole::NONE: break;
    }
    row("Max speed", SPEED, "%.0f m/s", GameData::UNIT_M);
    row("Shield HP", SHIELD, "%.0f");
    row("Armor HP", ARMOR, "%.0f");
    row("Hull HP", HULL, "%.0f");
}

// Needs a ship with a hull, which the caller checks. Explains where the differences in the table
// above come from: first the hull's bonuses, then the fitted upgrades.
static void drone_bonuses(InfoPage& page, const InfoPage::OnShip& ship) {
    std::vector<std::string> lines;
    for (const HullBonus& bonus : ship.hull->bonuses)
        if (text_of(bonus.key).starts_with("drone_"))
            lines.push_back(colored(strf("%+d%% %s (hull)", bonus.percent, GameData::HULL_BONUS_LABELS[bonus.key]),
                                    PageColor::GOLD));
    static constexpr struct {
        Stat factor;
        std::string_view word;
    } UPGRADES[] = {{Stat::DRONE_DAMAGE_MULT, "damage"}, {Stat::DRONE_HP_MULT, "hp"},
                    {Stat::DRONE_SPEED_MULT, "speed"},   {Stat::DRONE_TRACKING_MULT, "tracking"},
                    {Stat::DRONE_RANGE_MULT, "range"},   {Stat::DRONE_MINING_MULT, "mining"}};
    for (const auto& [factor, word] : UPGRADES)
        if (const double value = ship.passives[factor]; std::abs(value - 1) > 0.001)
            lines.push_back(strf("x%.2f %s (fitted upgrades)", value, word));
    if (lines.empty()) return;
    page.section("Bonuses applied");
    for (const std::string& line : lines) page.text("  · " + line);
}

void InfoPage::_drone(const DroneDef& drone, const Ship* live) {
    const std::string cls = GameData::drone_class_label(drone);
    const std::string_view tier = GameData::tier(drone.id);
    begin(drone.id);
    if (!drone.desc.empty()) text(drone.desc);
    section("General");
    table(2);
    row("Class", cls);
    if (GameData::is_fighter(drone)) row("Fits", colored("Carriers and supercarriers only", PageColor::GOLD));
    if (drone.role == DroneRole::COMBAT) row("Damage types", damage_types(GameData::dmg_profile(drone)));
    row("Bandwidth", strf("%d Mbit", drone.bandwidth));
    row("Volume", strf("%s m3 (drone bay)", whole(drone.volume)));
    row("Tier", tier == "II" ? "Tech II" : tier == "F" ? "Pirate" : "Tech I");
    drone_market(*this, drone);
    if (live) drone_status(*this, *live);

    // Stays null for a catalogue drone, and may be null for a drone in space that nobody controls.
    const Ship* owner = live ? live->controller() : nullptr;
    // Chooses whose bonuses apply. A controlled drone uses its owner's hull and bonuses, a drone
    // adrift gets an empty OnShip, and a catalogue drone is shown as if launched from the ship the
    // player flies.
    const OnShip ship = ok(owner) ? OnShip{GameData::SHIPS.find(owner->ship_id), owner->bonus}
                        : live    ? OnShip{}
                                  : _flown_ship();
    section("Attributes");
    // Without a hull there is nothing to compare with, so the table keeps only the base column and
    // the bonus section is skipped.
    if (ship.hull)
        table(3,
              {"Stat", "Base", strf("From %s %s", ok(owner) && !owner->is_player ? "its" : "your", ship.hull->name)});
    else
        table(2, {"Stat", "Base"});
    drone_figures(*this, drone, ship);
    if (ship.hull) drone_bonuses(*this, ship);

    // A drone in space shows how far away it is; a catalogue page explains how to use drones
    // instead.
    if (live)
        _distance(*live);
    else
        text(colored(
            Controls::instance->worded(
                "\nLoad drones into a drone bay (Fitting or Inventory, docked). In space: launch them, send them at "
                "your target and bring them home from the Drones window or the ship's right-click menu."),
            PageColor::DIM));
    open(live ? std::string_view(live->display_name) : drone.name, cls, drone.id);
}

// ---- blueprints, materials, kits

void InfoPage::_blueprint(std::string_view id) {
    const BlueprintDef& blueprint = Production::blueprints()[id];
    // The kind of the product, not of the blueprint: it selects the word in the text below and
    // forms the subtitle.
    const std::string_view kind = GameData::item_kind(blueprint.product);
    const bool owned = game().industry.owns(id);
    begin(id);
    text(strf("Buy a blueprint once and you can manufacture its product for good. Start jobs from the Industry window "
              "while docked; the finished %s go to your hangar.",
              kind == "ship" ? "ships" : "items"));
    section("Blueprint");
    table(2);
    row("Status", owned ? colored("Unlocked", PageColor::GOOD) : colored("Locked", PageColor::BAD));
    row("Makes", strf("%s x %s per run", thousands(blueprint.per_run), GameData::item_name(blueprint.product)));
    row("Output value", strf("%s per run", credits(Production::product_value(id))));
    row("Where to get it", strf("NPC stations (%s%s)", credits(blueprint.price), blueprint.rare ? ", rare" : ""));

    // Fixes the column order for the heading and for every row made by at_each. Adding a place
    // means widening the table and its headings as well.
    static constexpr std::string_view PLACES[] = {"station", "outpost", "citadel"};
    // Makes one row from a label and a function that gives the figure for a place. With three
    // places it yields the four cells the table expects.
    const auto at_each = [&](std::string_view label, const auto& figure_at) {
        std::vector<std::string> cells{std::string(label)};
        for (const std::string_view place : PLACES) cells.push_back(figure_at(place));
        row(cells);
    };
    // Worked out once for each place, before the rows, because the table runs by material while
    // job_materials answers by place.
    std::map<std::string_view, ItemCounts> materials;
    for (const std::string_view place : PLACES) materials[place] = Production::job_materials(id, 1, place);
    section("One run, by facility");
    table(4, {"Needs", Production::facility(PLACES[0]).name, Production::facility(PLACES[1]).name,
              Production::facility(PLACES[2]).name});
    // The blueprint's own list decides which rows there are; the amounts come from the job at each
    // place, for a single run.
    for (const auto& need : blueprint.materials)
        at_each(GameData::item_name(need.first),
                [&](std::string_view place) { return thousands(materials[place].get(need.first)); });
    at_each("Time", [&](std::string_view place) { return duration(Production::job_time(id, 1, place)); });
    at_each("Install fee", [&](std::string_view place) { return credits(Production::job_fee(id, 1, place)); });
    open(GameData::item_name(id), strf("Blueprint · %s", capitalized(kind)), id);
}

void InfoPage::_material(std::string_view id) {
    const MaterialDef& material = Production::MATERIALS[id];
    begin(id);
    section("General");
    table(2);
    row("Category", "Refined material");
    row("Refined from", strf("%s ore, %d per %d ore at 100%% efficiency", material.ore, Production::REFINE_YIELD,
                             Production::REFINE_BATCH));
    row("Sells for", strf("%d CR at any NPC station", material.price));
    row("Volume", strf("%.2f m3", Production::MATERIAL_VOLUME));
    section("Refining efficiency");
    table(2);
    for (const std::string_view type : {"citadel", "outpost", "station"}) {
        const FacilityDef& place = Production::facility(type);
        // Efficiency and fee are fractions: 0.5 with a fee of 0.05 reads "50%  (+5% fee)". A place
        // without a fee shows the efficiency alone.
        row(place.name,
            strf("%d%%", round_half_away(place.refine * 100)) +
                (place.refine_fee > 0 ? strf("  (+%d%% fee)", round_half_away(place.refine_fee * 100)) : ""));
    }
    section("Used by");
    // Counts the blueprints that need more than zero of this material, rather than naming them.
    const auto users = std::ranges::count_if(
        Production::blueprints(), [&](const BlueprintDef& blueprint) { return blueprint.materials.get(id) > 0; });
    text(strf("%d blueprints", users));
    open(material.name, "Material", id);
}

void InfoPage::_kit(const KitDef& kit) {
    // A kit only names its structure, so the definition is looked up here for the structure's rows
    // and the subtitle.
    const StructureDef& structure = GameData::STRUCTURES[kit.structure];
    begin(kit.id);
    section("Kit");
    table(2);
    row("Price", credits(kit.price));
    row("Sells back for", credits(GameData::sell_price(kit.id)));
    row("Volume", strf("%s m3 (cargo hold only)", whole(kit.volume)));
    row("Anchor in", GameData::ANCHOR_SPACE_LABEL);
    structure_rows(structure);
    open(kit.name, strf("Anchoring kit · %s", structure.name), kit.id);
}

} // namespace kt
