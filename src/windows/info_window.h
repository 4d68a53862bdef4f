#pragma once

#include <initializer_list>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "data/data.h"
#include "engine/ui/panel.h"

namespace kt {

class Asteroid;
class Column;
class Flow;
class Hud;
class HullStage;
class Label;
class RichText;
class Row;
class Ship;
class SiteBeacon;
class SpaceGame;
class SpaceObject;
struct FlightEntry;
struct SiteRecord;

// The SHOW INFO window, and the page builder of the whole game. A page is written from top to bottom:
//
//     InfoWindow& page = hud.info_panel();
//     page._begin();
//     page._section("Cargo");
//     page._t(2);
//     page._kv("Ore", "120 m3");
//     page._open("Mule", "Hauler", "mule");
//
// Whoever fills a page asks `info_panel` for it at that moment: now and then a page without controls takes its place,
// which only records what is written. Every text may hold markup, so names that players typed are escaped first. The
// title and what stands below it are plain.
//
// Sources by theme: info_window (the window), info_page (the builder), info_modules, info_items, info_hulls,
// info_places (what lies in space, and star systems), info_sites.
class InfoWindow : public Panel {
public:
    // Colours for `_c`.
    static constexpr std::string_view C_HEAD = "73ccf2", C_DIM = "9aaebd", C_GOLD = "ffd966", C_GOOD = "7fe08a",
                                      C_BAD = "ff6a5c", C_LINK = "6fc8ff", C_LINK_HOVER = "d6f2ff";
    static constexpr std::string_view LINK_PREFIX = "sold:"; // of a region link's target, before the region's id

    void setup(Hud& hud); // once, before the first page
    std::string info_key; // what it shows: equal pages have equal keys
    std::string drag_key; // under which its place is remembered
    void take_contents(InfoWindow& other); // the page that the other has just written
    void _clamp_later(); // moves it onto the screen once it has its size

    // ---- pages; each shows itself
    virtual void show_item(std::string_view id); // or a hull
    void show_owned_ship(int uid);
    void show_active_ship();
    // `owned`: its fit and damage; `live`: in space, with its present values.
    virtual void _hull(std::string_view hull, const FlightEntry* owned = nullptr, Ship* live = nullptr);
    void show_object(SpaceObject& object);
    void show_site(const SiteRecord& site, SiteBeacon* beacon = nullptr);
    void show_system(std::string_view system);

    // ---- the builder
    virtual void _begin();
    virtual void _section(std::string_view heading);
    virtual void _text(std::string_view paragraph);
    virtual void _t(int columns, std::initializer_list<std::string_view> heads = {}); // begins a table
    void _kv(std::string_view label, std::string_view value);
    virtual void _kv_cells(std::span<const std::string> cells); // a row of the open table
    virtual void _end(); // of the table; every other call but rows ends it, too
    // Shows the page. Without a subtitle or an icon their places stay empty.
    virtual void _open(std::string_view title, std::string_view subtitle = "", std::string_view icon = "");
    static std::string _c(std::string_view text, std::string_view color);
    static std::string _c(std::string_view text, const Color& color);
    static std::string _b(std::string_view text);

    // ---- rows with a base value and what the player's ship makes of it, green where that is better. `format` holds one
    // number; without a ship there is no second value.
    virtual void _srow(std::string_view label, double base, double effective, std::string_view format,
                       std::string_view ship, bool lower_is_better = false);
    virtual void _srow_dist(std::string_view label, double base, double effective, std::string_view ship);
    virtual void _row3n(std::string_view label, double base, double effective); // whole numbers, always both
    void _row3(std::string_view label, std::string_view base, std::string_view effective); // as they stand
    static std::string _diff(std::string_view text, double base, double effective, bool lower_is_better = false);

    // ---- what several pages say
    static std::string _dmg_cells(const DamageProfile& profile); // "Thermal 60% · Kinetic 40%"
    std::string _sold_in(const std::vector<std::string_view>& regions); // by name, as links
    void _location(const SpaceObject& object); // how far away it is

    // The player's ship, on which the pages of items show them.
    struct OnShip {
        HullRef hull; // none without a ship
        PassiveBonuses passives;
        std::string_view id() const { return hull ? hull->id : std::string_view(); } // for the rows above
    };
    OnShip _ship_ctx() const;
    // Rows of an item's or hull's page: what it costs and who sells it.
    void _market_rows(std::string_view id, GameData::Stock list, int price, bool loot_only = false);
    void _structure_rows(const StructureDef& structure);
    const SpaceGame& game() const;

protected:
    void update(double delta) override;

private:
    friend class InfoCapture;

    void _module(const ModuleDef& module);
    virtual void _ore(const OreDef& ore, const Asteroid* rock = nullptr); // `rock`: in space, with what is left
    void _loot(const LootItemDef& item);
    void _ammo(const AmmoDef& charge);
    virtual void _drone(const DroneDef& drone, const Ship* live = nullptr); // `live`: in space, with its condition
    void _blueprint(std::string_view id);
    void _material(std::string_view id);
    void _kit(const KitDef& kit);

    void _line(std::string_view text);
    void _cell(int column, std::string_view text);
    void _show_page();
    void _show_hull();
    void _sync_links_bar();

    // What is written, until another window takes it.
    struct Page {
        std::string title, subtitle, icon;
        std::string text;
        std::vector<std::string_view> links; // regions, each once
        std::string hull; // to turn above the text; or ""
    };
    Page _page;
    int _columns = 0; // of the open table; 0 without one
    std::string _pointed_at; // the region whose link is under the pointer

    Hud* _hud = nullptr;
    // Null in a page that only records.
    Label* _title = nullptr;
    Label* _subtitle = nullptr;
    Row* _icon_slot = nullptr;
    RichText* _body = nullptr;
    Column* _preview = nullptr; // since the first hull
    HullStage* _stage = nullptr; // in it
    Flow* _links_bar = nullptr; // for pads, which can't point at the links in the text
};

} // namespace kt
