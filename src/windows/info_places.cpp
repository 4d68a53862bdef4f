/*
 * Writes the pages for things met in space and for star systems. show_object sorts out the object:
 * ships, drones, asteroids and sites go to pages of their own, and the rest share one frame of
 * _begin, a section by kind, the distance and _open. show_system builds its page from the
 * catalogue and ends with the way there from the current system. Several sections read
 * game().current_system instead of asking the object, so they hold for objects in the system the
 * player is in.
 */
#include <algorithm>

#include "core/game.h"
#include "core/pirate_numbers.h"
#include "core/structures.h"
#include "engine/base/counted.h"
#include "engine/base/text.h"
#include "galaxy/routes.h"
#include "hud/figures.h"
#include "sim/asteroid.h"
#include "sim/ship.h"
#include "windows/info_window.h"
#include "world/capsuleers.h"
#include "world/local_list.h"
#include "world/site_beacon.h"
#include "world/site_data.h"

namespace kt {

static std::string security(const SystemDef& system) {
    // The text keeps the true value while the colour scale is held to 0 to 1: a security of -0.3
    // prints as -0.3 in the colour of 0.0.
    return InfoWindow::_c(strf("%.1f", system.sec), GameData::sec_color(std::clamp(system.sec, 0.0, 1.0)));
}

template <class List> static std::string listed(const List& names, std::string_view if_none) {
    std::vector<std::string> each;
    // Repeated names are listed once, in order of first appearance: a, b, a becomes "a, b". The
    // search is linear, which suits short lists.
    for (const std::string_view name : names)
        if (std::ranges::find(each, name) == each.end()) each.emplace_back(name);
    return each.empty() ? std::string(if_none) : joined(each, ", ");
}

static std::string bad(std::string_view text) { return InfoWindow::_c(text, InfoWindow::C_BAD); }

// ---- what lies in space

static void station(InfoWindow& page) {
    const SystemDef& system = GameData::SYSTEMS[page.game().current_system];
    const RegionDef* region = GameData::REGIONS.find(system.region);
    page._section("Station");
    page._t(2);
    page._kv("System", strf("%s (%.1f)", system.id, system.sec));
    page._kv("Region", GameData::region_name(system.region));
    page._kv("Services", "Market, shipyard, fitting, repair");
    page._kv("Ore buy rate", "100% of base price");
    // If the region is unknown, the page keeps the rows above and leaves out the stock and
    // description.
    if (!region) return;
    page._kv("Ships for sale", strf("%d", region->ships.size()));
    page._kv("Modules for sale", strf("%d", region->modules.size()));
    page._text(InfoWindow::_c(region->desc, InfoWindow::C_DIM));
}

static void own_structure(InfoWindow& page, const SpaceObject& object, const StructureDef& type) {
    // Counts down to the moment of coming online: with online_at at 500 and the clock at 440, 60
    // are left. Zero or less means it is online.
    const double left = object.data.online_at - Structures::now();
    page._section("Your structure");
    page._t(2);
    page._kv("Status",
             left <= 0 ? InfoWindow::_c("online", InfoWindow::C_GOOD)
                       : InfoWindow::_c(strf("anchoring, %s left", Structures::fmt_time(left)), InfoWindow::C_GOLD));
    page._kv("System", page.game().current_system);
    page._structure_rows(type);
}

void InfoWindow::_structure_rows(const StructureDef& structure) {
    // Starts a section of its own, which closes the table the caller had open; rows added after
    // this call land in the table opened below.
    _section(structure.name);
    _text(structure.desc);
    _t(2);
    _kv("Anchoring time", Structures::fmt_time(structure.anchor_time));
    _kv("Size", GameData::fmt_dist(structure.radius));
    // The rate is a fraction of the base price, so 0.9 shows as 90%. Zero means that the structure
    // buys no ore.
    _kv("Ore buyer", structure.ore_rate > 0 ? strf("%d%% of base price", structure.ore_rate * 100) : "none");
    _kv("Services", "Board and fit ships, store modules, repair");
    const StructureDef::Defense& defense = structure.defense;
    // Structures without a weapon stop here, ahead of the division by the cycle. For the others,
    // 120 damage every 4 seconds makes 30 DPS.
    if (defense.damage <= 0) return;
    _kv("Point defense",
        strf("%.0f dmg / %.1f s  (%.0f DPS)", defense.damage, defense.cycle, defense.damage / defense.cycle));
    _kv("Defense range", GameData::fmt_dist(defense.range));
}

static void gate(InfoWindow& page, std::string_view to) {
    const SystemDef* system = GameData::SYSTEMS.find(to);
    // An unknown destination leaves out the section; show_object still adds the distance and the
    // title.
    if (!system) return;
    page._section("Stargate");
    page._t(2);
    page._kv("Leads to", system->id);
    page._kv("Destination security", security(*system));
    page._kv("Destination region", GameData::region_name(system->region));
    page._kv("Stations there", listed(system->stations, bad("none")));
    const std::vector<std::string>& route = page.game().route;
    // A route with a single entry does not count, even if that entry is where the gate leads.
    if (route.size() > 1 && std::ranges::find(route, to) != route.end())
        page._kv("Route", InfoWindow::_c("on your route", InfoWindow::C_GOLD));
}

static void wreck(InfoWindow& page, const ItemCounts& loot) {
    page._section("Contents");
    if (loot.empty()) return page._text(InfoWindow::_c("Empty.", InfoWindow::C_DIM));
    page._t(3, {"Item", "Qty", "Value"});
    long long total = 0;
    for (const auto& [id, count] : loot) {
        // The value is for the whole stack, so the total is a plain sum with no multiplying by
        // count.
        const long long value = GameData::sell_value(id, count);
        page._row3(GameData::item_name(id), thousands(count), credits(value));
        total += value;
    }
    page._row3(InfoWindow::_b("Total"), "", InfoWindow::_b(credits(total)));
}

static void belt(InfoWindow& page, const SpaceObject& belt) {
    static constexpr double BELT_SIZE = 20000; // world units around its centre
    const SpaceGame& game = page.game();
    // Counts the asteroids that are in the world now, so the number falls as rocks disappear.
    // Distance is measured between centres and must be under the limit: a rock at 19999 counts,
    // one at 20000 does not.
    const auto rocks = std::ranges::count_if(game.world->children(), [&](const auto& child) {
        const auto* rock = child->template as<Asteroid>();
        return ok(rock) && distance(rock->position(), belt.position()) < BELT_SIZE;
    });
    page._section("Asteroid belt");
    page._t(2);
    page._kv("System", game.current_system);
    page._kv("Asteroids left", strf("%d", rocks));
    // These are the ores of the whole system, not of the rocks counted above.
    page._kv("Ores in this system", listed(GameData::SYSTEMS[game.current_system].ores, "none"));
}

static void celestial(InfoWindow& page, const SpaceObject& body) {
    page._section("Celestial");
    page._t(2);
    page._kv("System", page.game().current_system);
    page._kv("Radius", GameData::fmt_dist(body.radius));
}

void InfoWindow::show_object(SpaceObject& object) {
    if (!ok(&object)) return;
    if (Ship* ship = object.as_ship()) {
        // Drones are ships too, so they have to be picked out before the cases for ships below.
        if (const DroneRef drone = ship->ship_id) return _drone(*drone, ship);
        // Going by way of the active ship brings in its record, and with it the selling price and
        // location that a bare ship in space lacks.
        if (ship == game().player) return show_active_ship();
        if (const CapsuleerPilot* pilot = game().capsuleers->pilot_of(object))
            return LocalList::show_page(*this, *pilot);
        // There is no record for the ship of somebody else, hence the null.
        return _hull(ship->ship_id, nullptr, ship);
    }
    // Asteroids and sites have pages of their own and return before _begin clears this one.
    if (const auto* rock = object.as<Asteroid>()) return _ore(GameData::ORES[rock->ore], rock);
    if (auto* beacon = object.as<SiteBeacon>()) return show_site(*beacon->site, beacon);

    const StructureDef* structure = Structures::def_of(&object);
    _begin();
    switch (object.kind) {
    case ObjectKind::STATION:
        // Stations and the player's structures share one kind; a structure definition tells them
        // apart.
        if (structure)
            own_structure(*this, object, *structure);
        else
            station(*this);
        break;
    case ObjectKind::GATE: gate(*this, object.data.dest); break;
    // A wreck with no loot set is treated as an empty one and says so.
    case ObjectKind::WRECK: wreck(*this, object.data.loot.value_or(ItemCounts())); break;
    case ObjectKind::BELT: belt(*this, object); break;
    case ObjectKind::PLANET:
    case ObjectKind::STAR: celestial(*this, object); break;
    default:
        // Other kinds get a section if they have a description. Without one, the page is left with
        // its title and the distance.
        if (object.data.desc.empty()) break;
        _section(object.type_label());
        _text(object.data.desc);
    }
    _location(object);
    // A structure passes on the id of its kit; for other objects this stays empty.
    _open(object.display_name, object.type_label(), structure ? structure->kit : "");
}

// ---- star systems

static std::string pirate_activity(const SystemDef& system) {
    static constexpr int MOST = 4;
    const int pirates = pirates_at(system.sec);
    // Shown on a scale that ends at 4: two pirates read "2 / 4", six read "4 / 4".
    return pirates > 0 ? strf("%d / %d", std::min(pirates, MOST), MOST) : "none";
}

static std::string faction_of(std::string_view system) {
    const FactionDef* faction = GameData::FACTIONS.find(GameData::system_faction(system));
    // Systems whose faction is not in the table fall back to this name.
    return std::string(faction ? faction->name : "Syndicate");
}

void InfoWindow::show_system(std::string_view id) {
    const SystemDef& system = GameData::SYSTEMS[id];
    const std::string_view region = GameData::region_name(system.region);
    _begin();
    _section("System");
    _t(2);
    _kv("Security", security(system));
    _kv("Region", region);
    _kv("Pirate faction", faction_of(id));
    _kv("Pirate activity", pirate_activity(system));
    _kv("Stations", listed(system.stations, bad("none")));
    _kv("Planets", strf("%d", system.planets));
    _kv("Asteroid belts", strf("%d", system.belts));
    _kv("Ores", listed(system.ores, "none"));
    _kv("Anchoring", GameData::can_anchor_in(id) ? _c("allowed", C_GOOD)
                                                 : strf("not allowed (%s only)", GameData::ANCHOR_SPACE_LABEL));

    int level = 0;
    // Looks for the highest level among the kinds of anomaly allowed here. It stays 0 if there are
    // none. The false picks anomalies; the count of signatures below passes true.
    for (const SiteKind* kind : SiteData::allowed_sites(id, false)) level = std::max(level, kind->level);
    _kv("Combat anomalies", strf("%d, up to level %d", SiteData::site_count(id, false), level));
    _kv("Cosmic signatures", strf("%d", SiteData::site_count(id, true)));

    _section("Stargates");
    _t(2);
    for (const std::string_view link : system.links) {
        const SystemDef& next = GameData::SYSTEMS[link];
        _kv(link, strf("%s  ·  %s", security(next), GameData::region_name(next.region)));
    }
    // The description is left out if the region is not in the table.
    if (const RegionDef* row = GameData::REGIONS.find(system.region)) {
        _section("Region");
        _text(row->desc);
    }
    const std::string& here = game().current_system;
    if (id == here)
        _text(_c("\nYou are here.", C_GOLD));
    else if (const int jumps = Routes::jumps(here, id); jumps > 0)
        _text(strf("\n%s from %s.", counted(jumps, "jump"), here));
    _open(id, strf("Star system · %s", region));
}

} // namespace kt
