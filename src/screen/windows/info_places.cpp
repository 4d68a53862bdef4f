/*
 * Writes the pages of things in space, of star systems and of other pilots. `show_object` first
 * passes ships, asteroids and site beacons on to pages that begin and open themselves. For the
 * rest it calls `begin`, lets one of the static writers here add its sections according to the
 * object's kind, then adds the distance and opens the page. Those writers only append to a page
 * that has been begun, so they may return early and still leave a page that can be opened.
 */
#include <algorithm>

#include "engine/base/counted.h"
#include "engine/base/text.h"
#include "galaxy/routes.h"
#include "game/core/figures.h"
#include "game/game.h"
#include "game/people/capsuleers.h"
#include "game/pilot.h"
#include "game/pirates.h"
#include "game/sites/site_beacon.h"
#include "game/sites/site_data.h"
#include "game/star_system.h"
#include "game/structures/structure.h"
#include "game/trade.h"
#include "game/travel.h"
#include "screen/windows/info_page.h"
#include "sim/asteroid.h"
#include "sim/ship.h"
#include "sim/stargate.h"
#include "sim/wreck.h"

namespace kt {

// The figure is printed as it is and only the colour lookup is clamped, so a system at -0.4 reads
// "-0.4" in the colour of 0.0.
static std::string security(const SystemDef& system) {
    return colored(strf("%.1f", system.sec), GameData::sec_color(std::clamp(system.sec, 0.0, 1.0)));
}

// Keeps the first of equal names and their order: Iron, Gold, Iron gives "Iron, Gold". `if_none`
// goes into the page unchanged, so it may hold markup such as that of `bad`.
template <class List> static std::string listed(const List& names, std::string_view if_none) {
    std::vector<std::string> each;
    for (const std::string_view name : names)
        if (std::ranges::find(each, name) == each.end()) each.emplace_back(name);
    return each.empty() ? std::string(if_none) : joined(each, ", ");
}

static std::string bad(std::string_view text) { return colored(text, PageColor::BAD); }

// ---- what lies in space

static void station(InfoPage& page) {
    const SystemDef& system = GameData::SYSTEMS[page.game().pilot.system];
    const RegionDef* region = GameData::REGIONS.find(system.region);
    page.section("Station");
    page.table(2);
    page.row("System", strf("%s (%.1f)", system.id, system.sec));
    page.row("Region", GameData::region_name(system.region));
    page.row("Services", "Market, shipyard, fitting, repair");
    page.row("Ore buy rate", "100% of base price");
    // The region may be missing from the table. The rows that need its stock lists come last, so
    // the page simply ends here without them.
    if (!region) return;
    page.row("Ships for sale", strf("%d", region->ships.size()));
    page.row("Modules for sale", strf("%d", region->modules.size()));
    page.text(colored(region->desc, PageColor::DIM));
}

static void own_structure(InfoPage& page, const Structure& structure) {
    // Zero or less means that anchoring is over. Only a positive rest is shown as a duration.
    const double left = structure.anchoring_left();
    page.section("Your structure");
    page.table(2);
    page.row("Status", left <= 0 ? colored("online", PageColor::GOOD)
                                 : colored(strf("anchoring, %s left", duration(left)), PageColor::GOLD));
    page.row("System", page.game().pilot.system);
    page.structure_rows(structure.type);
}

void InfoPage::structure_rows(const StructureDef& structure) {
    section(structure.name);
    text(structure.desc);
    table(2);
    row("Anchoring time", duration(structure.anchor_time));
    row("Size", GameData::fmt_dist(structure.radius));
    // `ore_rate` is a share of the base price: 0.5 is shown as 50%, and 0 means that the structure
    // buys no ore.
    row("Ore buyer", structure.ore_rate > 0 ? strf("%d%% of base price", structure.ore_rate * 100) : "none");
    row("Services", "Board and fit ships, store modules, repair");
    const StructureDef::Defense& defense = structure.defense;
    // Unarmed structures stop here, so the division by the cycle below is reached only with damage
    // above 0. There 300 damage every 4 s reads "300 dmg / 4.0 s  (75 DPS)".
    if (defense.damage <= 0) return;
    row("Point defense",
        strf("%.0f dmg / %.1f s  (%.0f DPS)", defense.damage, defense.cycle, defense.damage / defense.cycle));
    row("Defense range", GameData::fmt_dist(defense.range));
}

static void gate(InfoPage& page, std::string_view to) {
    const SystemDef* system = GameData::SYSTEMS.find(to);
    // An unknown destination adds no section, but `show_object` still gives the page its distance
    // and title.
    if (!system) return;
    page.section("Stargate");
    page.table(2);
    page.row("Leads to", system->id);
    page.row("Destination security", security(*system));
    page.row("Destination region", GameData::region_name(system->region));
    page.row("Stations there", listed(system->stations, bad("none")));
    const std::vector<std::string>& route = page.game().travel.route;
    // A route of a single system has no jump left and marks nothing. The whole route is searched,
    // so a gate is marked even if its destination comes later than the next jump.
    if (route.size() > 1 && std::ranges::find(route, to) != route.end())
        page.row("Route", colored("on your route", PageColor::GOLD));
}

static void wreck(InfoPage& page, const ItemCounts& loot) {
    page.section("Contents");
    if (loot.empty()) return page.text(colored("Empty.", PageColor::DIM));
    page.table(3, {"Item", "Qty", "Value"});
    // Stacks are valued whole, count included, and added up in a wide integer, as the sum can
    // outgrow an `int`.
    long long total = 0;
    for (const auto& [id, count] : loot) {
        const long long value = page.game().trade.market_value(id, count);
        page.row(GameData::item_name(id), thousands(count), credits(value));
        total += value;
    }
    page.row(bold("Total"), "", bold(credits(total)));
}

// Rocks are not taken from the belt itself: they are found among the children of the world by
// their distance to its centre. A rock at exactly `BELT_SIZE` is left out, and one within reach of
// two belts counts for both.
static void belt(InfoPage& page, const SpaceObject& belt) {
    static constexpr double BELT_SIZE = 20000; // world units around its centre
    const SpaceGame& game = page.game();
    const auto rocks = std::ranges::count_if(game.star_system.world.children(), [&](const auto& child) {
        const auto* rock = child->template as<Asteroid>();
        return ok(rock) && distance(rock->position(), belt.position()) < BELT_SIZE;
    });
    page.section("Asteroid belt");
    page.table(2);
    page.row("System", game.pilot.system);
    page.row("Asteroids left", strf("%d", rocks));
    // These come from the system's definition, not from the rocks counted above, so they are
    // listed even when no asteroid is left.
    page.row("Ores in this system", listed(GameData::SYSTEMS[game.pilot.system].ores, "none"));
}

static void celestial(InfoPage& page, const SpaceObject& body) {
    page.section("Celestial");
    page.table(2);
    page.row("System", page.game().pilot.system);
    page.row("Radius", GameData::fmt_dist(body.radius));
}

// The order of the tests matters. Drones are ships too and are told apart by looking up their
// `ship_id` as a drone, then come the player's own ship and the ships of capsuleers. What remains
// gets the page of its hull with live values.
void InfoPage::show_object(SpaceObject& object) {
    if (!ok(&object)) return;
    if (Ship* ship = object.as_ship()) {
        if (const DroneRef drone = ship->ship_id) return _drone(*drone, ship);
        if (ship == game().player) return show_active_ship();
        if (const CapsuleerPilot* pilot = game().capsuleers->pilot_of(object)) return show_pilot(*pilot);
        return show_hull(ship->ship_id, nullptr, ship);
    }
    if (const auto* rock = object.as<Asteroid>()) return _ore(GameData::ORES[rock->ore], rock);
    if (auto* beacon = object.as<SiteBeacon>()) return show_site(*beacon->site, beacon);

    // Stations and the player's structures share the kind `STATION`. This pointer tells them apart
    // and is null for an ordinary station.
    const auto* structure = object.as<Structure>();
    begin();
    switch (object.kind) {
    case ObjectKind::STATION:
        if (structure)
            own_structure(*this, *structure);
        else
            station(*this);
        break;
    // Kind and class must agree here: the casts of gates and wrecks are used without a null test,
    // so an object of kind `GATE` has to be a `Stargate` and one of kind `WRECK` a `Wreck`.
    case ObjectKind::GATE: gate(*this, object.as<Stargate>()->destination); break;
    case ObjectKind::WRECK: wreck(*this, object.as<Wreck>()->loot); break;
    case ObjectKind::BELT: belt(*this, object); break;
    case ObjectKind::PLANET:
    case ObjectKind::STAR: celestial(*this, object); break;
    default:
        if (object.description().empty()) break;
        section(object.type_label());
        text(object.description());
    }
    _distance(object);
    open(object.display_name, object.type_label(), structure ? structure->type.kit : "");
}

// ---- star systems

static std::string pirate_activity(const SystemDef& system) {
    static constexpr int MOST = 4;
    // The scale ends at `MOST`: 2 guards read "2 / 4", 7 read "4 / 4", and 0 reads "none".
    const int pirates = Pirates::guards_at(system.sec);
    return pirates > 0 ? strf("%d / %d", std::min(pirates, MOST), MOST) : "none";
}

static std::string faction_of(std::string_view system) {
    const FactionDef* faction = GameData::FACTIONS.find(GameData::system_faction(system));
    return std::string(faction ? faction->name : "Syndicate");
}

// `id` must be a key of the system table, and so must the names in its links, since both are
// looked up without a test.
void InfoPage::show_system(std::string_view id) {
    const SystemDef& system = GameData::SYSTEMS[id];
    const std::string_view region = GameData::region_name(system.region);
    begin();
    section("System");
    table(2);
    row("Security", security(system));
    row("Region", region);
    row("Pirate faction", faction_of(id));
    row("Pirate activity", pirate_activity(system));
    row("Stations", listed(system.stations, bad("none")));
    row("Planets", strf("%d", system.planets));
    row("Asteroid belts", strf("%d", system.belts));
    row("Ores", listed(system.ores, "none"));
    row("Anchoring", GameData::can_anchor_in(id) ? colored("allowed", PageColor::GOOD)
                                                 : strf("not allowed (%s only)", GameData::ANCHOR_SPACE_LABEL));

    // The highest level among the kinds that may appear here without being hidden. It stays 0 if
    // there are none. The flag passed to `SiteData` selects anomalies with false and signatures
    // with true.
    int level = 0;
    for (const SiteKind* kind : SiteData::allowed_sites(id, false)) level = std::max(level, kind->level);
    row("Combat anomalies", strf("%d, up to level %d", SiteData::site_count(id, false), level));
    row("Cosmic signatures", strf("%d", SiteData::site_count(id, true)));

    section("Stargates");
    table(2);
    for (const std::string_view link : system.links) {
        const SystemDef& next = GameData::SYSTEMS[link];
        row(link, strf("%s  ·  %s", security(next), GameData::region_name(next.region)));
    }
    // The local `row` hides the method of that name, so no table row can be added inside this
    // block.
    if (const RegionDef* row = GameData::REGIONS.find(system.region)) {
        section("Region");
        text(row->desc);
    }
    // The line break that starts these texts leaves an empty line above them. If no jumps are
    // found to another system, nothing is said.
    const std::string& here = game().pilot.system;
    if (id == here)
        text(colored("\nYou are here.", PageColor::GOLD));
    else if (const int jumps = Routes::jumps(here, id); jumps > 0)
        text(strf("\n%s from %s.", counted(jumps, "jump"), here));
    open(id, strf("Star system · %s", region));
}

static std::string activity(const CapsuleerPilot& pilot) {
    // Indexed by the pilot's role, so the order must follow the enumerators of that role, and a
    // new role needs a text here. Being docked or travelling goes before the role.
    static constexpr std::string_view WORK[] = {"Mining", "Hauling cargo", "Hunting pirates", "Roaming for kills",
                                                "Exploring"};
    if (pilot.state == CapsuleerState::DOCKED) return "Docked";
    // The last system of the route is the destination. With an empty route the pilot's present
    // system is named instead.
    if (pilot.state == CapsuleerState::TRAVEL)
        return strf("Travelling to %s", (pilot.route.empty() ? pilot.system : pilot.route.back())->id);
    return std::string(WORK[static_cast<int>(pilot.role)]);
}

void InfoPage::show_pilot(const CapsuleerPilot& pilot) {
    begin();
    section("Pilot");
    table(2);
    row("Corporation", strf("%s [%s]", pilot.corp->name, pilot.corp->id));
    row("Ship", strf("%s (%s)", pilot.ship->name, pilot.ship->cls));
    row("Location", strf("%s (%.1f)", pilot.system->id, pilot.system->sec));
    row("Home", strf("%s  ·  %s", pilot.home->id, GameData::region_name(pilot.home->region)));
    row("Activity", activity(pilot));
    row("Kills / losses", strf("%d / %d", pilot.kills, pilot.losses));
    // Empty strings in the fit are left out. Equal modules are repeated, unlike in `listed`, so
    // two of a kind show as two. A fit without modules gets no section at all.
    std::vector<std::string> modules;
    for (const std::string& module : pilot.fit)
        if (!module.empty()) modules.push_back(GameData::item_name(module));
    if (!modules.empty()) {
        section("Fitting");
        text(joined(modules, ", "));
    }
    open(pilot.name, strf("Capsuleer · %s", pilot.corp->name), pilot.ship->id);
}

} // namespace kt
