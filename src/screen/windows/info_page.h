#pragma once

#include <initializer_list>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "data/data.h"
#include "screen/windows/compare_entry.h"
#include "screen/windows/markup.h"

namespace kt {

class Asteroid;
struct CapsuleerPilot;
class Hud;
class Ship;
class SiteBeacon;
class SpaceGame;
class SpaceObject;
struct SiteRecord;

// A figure of a thing, and what the player's ship makes of it.
struct ComparedNumbers {
    double base;
    std::optional<double> effective; // none without a ship
    bool lower_is_better = false;
};

// A page of SHOW INFO as it was written. `InfoWindow` shows it, `CompareWindow` puts several side by side.
struct WrittenPage {
    struct Line {
        enum class Kind { HEADING, PARAGRAPH, TABLE, ROW };
        Kind kind;
        std::vector<std::string> cells; // markup; the heads of a table
        int columns = 0; // of a table
        std::optional<ComparedNumbers> numbers; // of a row that shows them
    };

    std::string title, subtitle, icon; // plain text; without an icon its place stays empty
    std::vector<Line> lines;
    CompareEntry subject;
    std::string hull; // to turn above the text; or ""
    std::vector<std::string_view> links; // regions in the text, each once
};

// Writes a page of SHOW INFO, from top to bottom:
//
//     InfoPage page = hud.info_page();
//     page.begin();
//     page.section("Cargo");
//     page.table(2);
//     page.row("Ore", "120 m3");
//     page.open("Mule", "Hauler", "mule");
//
// Every text may hold markup, so names that players typed are escaped first. The title and what stands below it are
// plain.
//
// Sources by theme: info_page (the builder), info_modules, info_items, info_hulls, info_places (what lies in space, and
// star systems), info_sites.
class InfoPage {
public:
    explicit InfoPage(Hud& hud) : _hud(hud) {}

    // ---- whole pages; each opens itself
    void show_item(std::string_view id); // or a hull
    void show_owned_ship(int uid);
    void show_active_ship();
    // `owned`: its fit and damage; `live`: in space, with its present values.
    void show_hull(std::string_view hull, const ShipRecord* owned = nullptr, Ship* live = nullptr);
    void show_object(SpaceObject& object);
    void show_pilot(const CapsuleerPilot& pilot); // another one in this galaxy
    void show_site(const SiteRecord& site, SiteBeacon* beacon = nullptr);
    void show_system(std::string_view system);
    void show_subject(const CompareEntry& subject);

    // ---- the builder
    void begin(std::string_view item = ""); // the item or hull that it is about
    void section(std::string_view heading);
    void text(std::string_view paragraph);
    void table(int columns, std::initializer_list<std::string_view> heads = {}); // of the rows that follow
    void row(std::string_view label, std::string_view value);
    void row(std::string_view label, std::string_view base, std::string_view effective);
    void row(std::span<const std::string> cells);
    void open(std::string_view title, std::string_view subtitle = "", std::string_view icon = "");

    // ---- rows with a base value and what the player's ship makes of it, green where that is better
    void compared(std::string_view label, double base, double effective); // whole numbers
    // `format` holds one number. Without a ship there is no second value.
    void compared(std::string_view label, double base, double effective, std::string_view format, std::string_view ship,
                  bool lower_is_better = false);
    void compared_distance(std::string_view label, double base, double effective, std::string_view ship);

    // ---- what several pages say
    std::string region_links(const std::vector<std::string_view>& regions); // by name, as links

    // The player's ship, on which the pages of items show them.
    struct OnShip {
        HullRef hull; // none without a ship
        PassiveBonuses passives;
        std::string_view id() const { return hull ? hull->id : std::string_view(); } // for the rows above
    };
    // Rows of an item's or hull's page: what it costs and who sells it.
    void market_rows(std::string_view id, GameData::Stock list, int price, bool loot_only = false);
    void structure_rows(const StructureDef& structure);
    const SpaceGame& game() const;

    static constexpr std::string_view LINK_PREFIX = "sold:"; // of a region link's target, before the region's id

private:
    void _module(const ModuleDef& module);
    void _ore(const OreDef& ore, const Asteroid* rock = nullptr); // `rock`: in space, with what is left
    void _loot(const LootItemDef& item);
    void _ammo(const AmmoDef& charge);
    void _drone(const DroneDef& drone, const Ship* live = nullptr); // `live`: in space, with its condition
    void _blueprint(std::string_view id);
    void _material(std::string_view id);
    void _kit(const KitDef& kit);
    void _distance(const SpaceObject& object); // from the player's ship
    OnShip _flown_ship() const;

    void _add(WrittenPage::Line::Kind kind, std::initializer_list<std::string_view> cells, int columns = 0);
    // `shown` makes a text of a number.
    template <class Shown>
    void _add_compared(std::string_view label, const ComparedNumbers& numbers, const Shown& shown);

    Hud& _hud;
    WrittenPage _page;
};

std::string damage_types(const DamageProfile& profile); // "Thermal 60% · Kinetic 40%"

} // namespace kt
