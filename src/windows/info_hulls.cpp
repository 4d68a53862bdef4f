/*
 * Builds the info page of a hull, be it a catalogue type, a stored ship or a ship in space.
 * Control enters at the bottom: _hull gathers the facts into one ShownHull and hands it, or its
 * hull and ship record, to the static section writers in page order. These append to the page
 * between _begin and _open and leave out what does not apply, judging by live, fitted, mine and
 * hull.npc. Rows land in the table that the last _t call opened, so a writer without its own _t,
 * such as jump_rows or hold_rows, depends on its caller's table.
 */
#include <algorithm>

#include "core/game.h"
#include "core/jump_drive.h"
#include "engine/base/text.h"
#include "engine/ui/rich_text.h"
#include "fleet/drones.h"
#include "fleet/flights.h"
#include "galaxy/light_years.h"
#include "hud/figures.h"
#include "sim/ship.h"
#include "windows/info_window.h"

namespace kt {

// Turns world units into metres. Speeds and radii are held in world units and multiplied by this
// just before they are printed.
static constexpr double M = GameData::UNIT_M;

// A hull as one page shows it: from the catalogue, as somebody's ship, or as that ship in space.
struct ShownHull {
    // A reference, not a copy: it points at the entry _hull looked up, and the struct lives no
    // longer than that one call.
    const HullDef& hull;
    const FlightEntry* owned; // null for hulls of the catalogue and for ships of others
    Ship* live; // null unless it is in space
    bool mine; // the player flies it
    // Empty slots keep their place, because fitting() matches a module to its slot type by index.
    std::vector<ModuleRef> slots; // as fitted, with empty ones
    // Built from slots in _hull; the passives are in turn worked out from this.
    FitRows fit;
    PassiveBonuses passives;
    // True for an owned or live ship even when its slots are all empty. False marks a plain
    // catalogue page, where value() applies hull bonuses alone.
    bool fitted; // there is a fit at all

    // A figure of the hull with all that acts on it. Upgrades count only on a ship.
    double value(double base, Bonus bonus, Stat added = Stat::NONE, Stat factor = Stat::NONE) const {
        // Flat additions come first, then the fit's factor, then the hull's own multiplier, so the
        // multipliers also raise what modules add. With base 1000, 200 added, a factor of 1.1 and
        // a hull multiplier of 1.05 the result is 1200 * 1.1 * 1.05 = 1386. Without a fit it is
        // 1000 * 1.05 = 1050.
        if (fitted && added != Stat::NONE) base += GameData::fit_bonus(fit, added);
        if (fitted && factor != Stat::NONE) base *= passives[factor];
        return base * GameData::hull_mult(hull, bonus);
    }
    double shield() const { return value(hull.shield, Bonus::SHIELD_HP, Stat::SHIELD_ADD); }
    double armor() const { return value(hull.armor, Bonus::ARMOR_HP, Stat::ARMOR_ADD); }
    // Structure takes a factor from the fit where shield and armor take a flat addition, hence the
    // NONE in third place.
    double structure() const { return value(hull.hull, Bonus::HULL_HP, Stat::NONE, Stat::HULL_HP_MULT); }
};

static void bonuses(InfoWindow& page, const ShownHull& shown) {
    page._section("Hull bonuses");
    const std::vector<std::string> lines = GameData::hull_bonus_lines(shown.hull);
    if (lines.empty()) page._text(InfoWindow::_c("None.", InfoWindow::C_DIM));
    for (const std::string& line : lines) page._text(InfoWindow::_c("  · " + line, InfoWindow::C_GOLD));
}

// ---- general facts

static void glossary(InfoWindow& page, std::string_view label, const std::vector<std::string>& lines) {
    // The label stands beside the first line and is then blanked, so three lines read as one
    // labelled block. An empty list writes no row, which is why the caller adds its own "None"
    // where one is wanted.
    for (const std::string& line : lines) {
        page._kv(label, line);
        label = "";
    }
}

static void pirate_facts(InfoWindow& page, const ShownHull& shown) {
    const HullDef& hull = shown.hull;
    const FactionDef* faction = GameData::FACTIONS.find(hull.faction);
    // A faction id that the table does not know still gets a row, under a general name.
    page._kv("Faction", faction ? faction->name : "Pirate");
    page._kv("Role", hull.tier.empty() ? "?" : capitalized(hull.tier));
    page._kv("Bounty", InfoWindow::_c(credits(hull.bounty), InfoWindow::C_GOLD));
    page._kv("Aggression range", GameData::fmt_dist(hull.aggro));
    // The orbit is scaled by the hull's weapon range class: an orbit of 5 km and a class of 2 show
    // as 10 km. Hulls with no orbit set get no row.
    if (hull.orbit > 0)
        page._kv("Preferred orbit", GameData::fmt_dist(hull.orbit * GameData::weapon_range_class(hull)));
    if (shown.live) {
        // A ship in space has a real fit, so the rows name what it carries. The other branch can
        // merely give the odds.
        const std::vector<std::string> lines = GameData::npc_ewar_glossary(hull, shown.fit);
        if (lines.empty()) page._kv("EWAR fitted", InfoWindow::_c("None", InfoWindow::C_DIM));
        glossary(page, "EWAR fitted", lines);
    } else {
        // Without a ship in space the row appears if the hull's standard fit holds at least one
        // EWAR module. Bosses are worded as certain, the others by chance: 0.25 would print as
        // 25%.
        if (std::ranges::any_of(hull.fit, [](std::string_view id) { return GameData::is_ewar_module(id); }))
            page._kv("EWAR", hull.tier == "boss"
                                 ? "Boss: always outside high-sec, never in high-sec"
                                 : strf("Sometimes (%d%%) outside high-sec, never in high-sec (%.1f+)",
                                        round_half_away(GameData::NPC_EWAR_CHANCE * 100), GameData::NPC_EWAR_MAX_SEC));
        glossary(page, "Name when fitted", GameData::npc_ewar_glossary(hull, GameData::npc_fit(hull, -1)));
    }
    if (hull.tier == "frigate")
        page._kv("Warp scrambler",
                 strf("Rare (%d%%), null-sec (0.0 and below) only", round_half_away(GameData::NPC_SCRAM_CHANCE * 100)));
    if (!hull.loot.empty()) page._kv("Drops", GameData::item_name(hull.loot) + " (50%)");
    for (const std::string_view id : hull.boss_loot) page._kv("Guaranteed drop", GameData::item_name(id));
}

static void license_row(InfoWindow& page, std::string_view hull) {
    const std::string key = GameData::ship_license(hull);
    // No row when licences are switched off, when the hull has no licence key, or when its licence
    // column is zero or less.
    if (!GameData::SHIP_TREE_LOCKS || key.empty() || GameData::license_col(key) <= 0) return;
    page._kv("License",
             capitalized(GameData::license_name(key)) +
                 (page.game().hull_unlocked(hull) ? InfoWindow::_c("  (held)", InfoWindow::C_GOOD)
                                                  : InfoWindow::_c(strf("  (%s, or earn it flying this line)",
                                                                        credits(GameData::license_price(key))),
                                                                   InfoWindow::C_BAD)));
}

static void general(InfoWindow& page, const ShownHull& shown, const ShipInstance* record) {
    const HullDef& hull = shown.hull;
    page._section("General");
    page._t(2);
    page._kv("Class", hull.cls);
    page._kv("Category", GameData::ship_category(hull));
    // Pirate hulls leave here, so the market, ship line and selling rows below are written for
    // flyable hulls alone. The table opened above stays open, and pirate_facts goes on filling it.
    if (hull.npc) return pirate_facts(page, shown);
    if (GameData::is_dreadnought(hull))
        page._kv("Dreadnought", InfoWindow::_c("Fits Siege modules and capital turrets", InfoWindow::C_GOLD));
    page._market_rows(hull.id, GameData::Stock::SHIPS, hull.price);
    if (const ShipLineDef* line = GameData::SHIP_LINES.find(GameData::ship_line(hull.id))) {
        page._kv("Ship line", line->name);
        license_row(page, hull.id);
    }
    // Selling needs a record among the player's ships; other pages pass null and get no price.
    if (record) page._kv("Sells for", credits(page.game().ship_sell_price(*record)));
}

// ---- the ship in space

static void status(InfoWindow& page, const ShownHull& shown) {
    // Dereferenced without a check: the caller has to make sure that live is set, as _hull does.
    const Ship& ship = *shown.live;
    const auto left = [](double now, double most) { return strf("%s / %s", whole(now), whole(most)); };
    page._section("Status");
    page._t(2);
    page._kv("Shield", left(ship.shield, ship.max_shield));
    page._kv("Armor", left(ship.armor, ship.max_armor));
    page._kv("Hull", left(ship.hull, ship.max_hull));
    page._kv("Capacitor", left(ship.cap, ship.max_cap));
    page._kv("Velocity", strf("%d m/s", glm::length(ship.velocity) * M));
    // Pirates already show the bounty of their hull under General, and the player's own ship gets
    // no bounty row. This one is for other ships in space and reads the figure from the ship, not
    // from the hull.
    if (!shown.mine && !shown.hull.npc) page._kv("Bounty", credits(ship.bounty));
    // One row per effect now acting on the ship, with its total strength. The names of the sources
    // are escaped so that brackets in them are not read as markup.
    for (const auto& [effect, total, sources] : ship.ewar_list()) {
        const EwarEffectDef& row = GameData::EWAR_EFFECTS[effect];
        page._kv(InfoWindow::_c(row.name, row.color),
                 GameData::ewar_effect_text(effect, total) +
                     (sources.empty() ? "" : strf("  (by %s)", RichText::escape(joined(sources, ", ")))));
    }
    if (ship.warp_blocked()) page._kv("Warp drive", InfoWindow::_c("Disrupted", InfoWindow::C_BAD));
    // Rounding up keeps the countdown from reading 0 while the siege still runs: 3.2 seconds left
    // show as 4.
    if (ship.in_siege())
        page._kv("Siege mode",
                 InfoWindow::_c(strf("Locked in place, %ds left", std::ceil(ship.siege_left())), InfoWindow::C_GOLD));
}

// ---- figures

static void slots(InfoWindow& page, const HullDef& hull) {
    // Counted from the layout of the hull and not from the fit, so empty slots are included. A
    // slot type the hull lacks still gets its row, with 0.
    const std::vector<Slot> layout = GameData::slot_layout(hull);
    page._section("Slots");
    page._t(2);
    for (const Slot slot : GameData::SLOT_TYPES)
        page._kv(InfoWindow::_c(strf("%ss", GameData::SLOT_NAMES[slot]), GameData::SLOT_COLORS[slot]),
                 strf("%d", std::ranges::count(layout, slot)));
}

static void jump_rows(InfoWindow& page, const HullDef& hull) {
    // Writes into the three-column table that attributes() has open. Modules do not enter into
    // these two figures, so base and effective columns carry the same text.
    if (!JumpDrive::can_jump(hull)) return;
    const std::string range = GalaxyLy::fmt_ly(JumpDrive::range_ly(hull)),
                      fuel = thousands(JumpDrive::fuel_for(hull, 1));
    page._row3("Jump drive range", range, range);
    page._row3("Jump fuel per ly", fuel, fuel);
}

static void hold_rows(InfoWindow& page, const ShownHull& shown) {
    const HullDef& hull = shown.hull;
    // For figures the fit does not change: the same text goes into both columns.
    const auto same = [&](std::string_view label, const std::string& text) { page._row3(label, text, text); };
    // The ship being flown asks the game for its capacity, while other ships and catalogue hulls
    // work it out from the hull and what is fitted. The base column shows the bare hull either
    // way.
    const double cargo =
        shown.mine ? page.game().cargo_capacity() : shown.value(hull.cargo, Bonus::CARGO, Stat::NONE, Stat::CARGO_MULT);
    page._row3("Cargo hold", whole(hull.cargo) + " m3", whole(cargo) + " m3");
    const double bay = GameData::drone_bay(hull);
    same("Drone bay", whole(bay) + " m3");
    // A hull without a bay shows "0 m3" and stops here, since bandwidth and control range would
    // mean nothing.
    if (bay <= 0) return;
    same("Drone bandwidth", strf("%d Mbit", round_half_away(GameData::drone_bandwidth(hull))));
    same("Drones in space at once", strf("%d", GameData::max_drones(hull)));
    // The base is the common control range; the second value adds what this hull and its fit
    // change.
    page._row3("Drone control range", GameData::fmt_dist(GameData::DRONE_CONTROL),
               GameData::fmt_dist(GameData::drone_control_range(hull, shown.fit)));
}

static void attributes(InfoWindow& page, const ShownHull& shown) {
    const HullDef& hull = shown.hull;
    // For pure multipliers. Callers pass a base of 1 to value(), so that what comes back is the
    // multiplier itself and "x1.00" is the right base to set beside it.
    const auto factor = [&](std::string_view label, double value) { page._row3(label, "x1.00", strf("x%.2f", value)); };
    page._section("Attributes");
    // Opens the three-column table that the rest of this function, jump_rows and hold_rows write
    // into. Opening another section between them would close it.
    page._t(3, {"Attribute", "Base", shown.live ? "Current fit" : "With hull bonuses"});
    page._row3n("Shield HP", hull.shield, shown.shield());
    page._row3n("Armor HP", hull.armor, shown.armor());
    page._row3n("Hull HP", hull.hull, shown.structure());
    // Summed from the same three calls as the rows above, so the total agrees with them whatever
    // is fitted.
    page._row3n("Total HP", hull.shield + hull.armor + hull.hull, shown.shield() + shown.armor() + shown.structure());
    page._row3n("Capacitor", hull.cap, shown.value(hull.cap, Bonus::CAP, Stat::CAP_ADD));
    page._row3("Capacitor recharge", strf("%.1f / s", hull.cap_regen),
               strf("%.1f / s", shown.value(hull.cap_regen, Bonus::CAP_REGEN, Stat::NONE, Stat::CAP_REGEN_MULT)));
    page._row3("Max speed", strf("%d m/s", hull.speed * M),
               strf("%d m/s", shown.value(hull.speed * M, Bonus::SPEED, Stat::NONE, Stat::SPEED_MULT)));
    page._row3("Inertia", strf("%.1f", hull.inertia), strf("%.1f", hull.inertia));
    factor("Warp speed", shown.value(1, Bonus::WARP, Stat::NONE, Stat::WARP_MULT));
    jump_rows(page, hull);
    const double lock_range = GameData::base_lock_range(hull);
    page._row3("Lock range", GameData::fmt_dist(lock_range),
               GameData::fmt_dist(shown.value(lock_range, Bonus::LOCK_RANGE, Stat::NONE, Stat::LOCK_RANGE_MULT)));
    factor("Weapon range multiplier", GameData::weapon_range_class(hull));
    page._row3("Max locked targets", strf("%d", hull.max_locks), strf("%d", hull.max_locks));
    // Read straight from the fit, with no test of fitted: a catalogue page builds its fit from an
    // empty list of slots.
    page._row3("Warp core strength", "0", strf("%d", GameData::fit_bonus(shown.fit, Stat::WARP_STAB_ADD)));
    page._row3("Signature radius", whole(hull.radius * M) + " m", "");
    if (!hull.npc) hold_rows(page, shown);
    // Catalogue pages end here. The two rows below describe what a ship's fit does for damage and
    // mining.
    if (!shown.fitted) return;
    factor("Weapon damage", shown.passives[Stat::DAMAGE_MULT]);
    factor("Mining yield", shown.value(1, Bonus::MINING, Stat::NONE, Stat::MINING_MULT));
}

// ---- resistances

struct Resists {
    ResistTable table;
    // Ends up in the section heading and tells under which conditions the table holds. It views
    // string literals, so it stays valid after resists_of returns.
    std::string_view when;
};

static Resists resists_of(const ShownHull& shown) {
    // The order of the cases matters: a ship in space is asked for its resistances as they stand
    // at this moment, before a calculation from the fit is considered.
    if (shown.live) return {shown.live->resists(), "right now"};
    // A stored ship brings its own fit. A pirate hull from the catalogue has none and borrows the
    // standard fit of its type; for both, hardeners are reckoned as running. Other catalogue hulls
    // fall through to the bare values.
    const FitRows fit = shown.fitted ? shown.fit : FitRows(shown.hull.fit);
    if (shown.fitted || shown.hull.npc)
        return {GameData::ship_resists(shown.hull, fit, GameData::fit_hardeners(fit)),
                shown.fitted ? "fitted, hardeners running" : "in combat, hardeners running"};
    return {GameData::hull_resists(shown.hull), "base"};
}

static std::string resist_cell(double resist) {
    static constexpr Color NONE{1.0, 0.45, 0.4}, STRONG{0.55, 1.0, 0.6};
    // The colour slides from red at 0% to green at 70%. A resistance of 0.35 gives 0.35 / 0.7 =
    // 0.5, the middle of the two; 0.8 is clamped to full green and a negative value to full red.
    return InfoWindow::_c(strf("%d%%", round_half_away(resist * 100)),
                          NONE.lerp(STRONG, std::clamp(resist / 0.7, 0.0, 1.0)));
}

static double effective_hp(const ShownHull& shown, const ResistTable& table) {
    const HullDef& hull = shown.hull;
    // Takes the hit points from the same kind of source as the table. For a ship in space these
    // are its maxima, so damage already taken does not lower the figure.
    if (const Ship* ship = shown.live) return GameData::ehp(ship->max_shield, ship->max_armor, ship->max_hull, table);
    // A stored ship has no maxima to read, so they are worked out from hull, fit and bonuses.
    if (shown.fitted) return GameData::ehp(shown.shield(), shown.armor(), shown.structure(), table);
    return GameData::ehp(hull.shield, hull.armor, hull.hull, table);
}

static void resists(InfoWindow& page, const ShownHull& shown) {
    const auto [table, when] = resists_of(shown);
    const auto head = [](DamageType type) {
        return InfoWindow::_c(GameData::DMG_NAMES[type], GameData::DMG_COLORS[type]);
    };
    page._section(strf("Resistances (%s)", when));
    // The rows below are filled in the order of DMG_TYPES, so these headings have to stand in that
    // same order or the figures would sit under the wrong type.
    page._t(5, {"Layer", head(DamageType::EM), head(DamageType::THERMAL), head(DamageType::KINETIC),
                head(DamageType::EXPLOSIVE)});
    for (const Layer layer : GameData::LAYERS) {
        std::vector<std::string> cells{std::string(GameData::LAYER_NAMES[layer])};
        for (const DamageType type : GameData::DMG_TYPES) cells.push_back(resist_cell(table[layer][type]));
        page._kv_cells(cells);
    }
    std::string line = strf("Effective HP vs even damage: %s · weakest to %s", whole(effective_hp(shown, table)),
                            head(GameData::weakest_type(table)));
    // Only pirates of a known faction get this line. It is joined to the text above with a line
    // break, so both go to the page as one paragraph.
    if (shown.hull.npc && GameData::FACTIONS.has(shown.hull.faction))
        line += strf("\nDeals %s%s", InfoWindow::_dmg_cells(GameData::faction_damage(shown.hull.faction)),
                     InfoWindow::_c(" (faction average)", InfoWindow::C_DIM));
    page._text(line);
}

// ---- what is aboard

static void fitting(InfoWindow& page, const ShownHull& shown) {
    // A catalogue hull that is not a pirate has nothing aboard to list, so the whole section is
    // left out.
    if (!shown.fitted && !shown.hull.npc) return;
    std::vector<ModuleRef> modules = shown.slots;
    // A catalogue pirate has no slots of its own here; the standard fit of its hull stands in for
    // them.
    if (!shown.fitted) modules.assign(shown.hull.fit.begin(), shown.hull.fit.end());
    const std::vector<Slot> layout = GameData::slot_layout(shown.hull);
    page._section("Fitting");
    page._t(2);
    bool any = false;
    for (size_t i = 0; i < modules.size(); ++i) {
        const ModuleRef module = modules[i];
        // Empty slots are passed over, yet i still counts them, which keeps the later modules in
        // step with the layout.
        if (!module) continue;
        // The slot type comes from the position. With a layout of 5 slots, a module at index 6
        // lies beyond it and takes its type from the module itself.
        const Slot slot = i < layout.size() ? layout[i] : GameData::module_slot(module);
        page._kv(InfoWindow::_c(module->name, GameData::SLOT_COLORS[slot].lightened(0.45)),
                 GameData::module_desc(module, shown.hull, shown.passives));
        any = true;
    }
    // Adding text closes the empty table first, so the line stands below it and not in a cell.
    if (!any) page._text(InfoWindow::_c("Nothing fitted.", InfoWindow::C_DIM));
}

static ItemCounts drones_aboard(const SpaceGame& game, const ShownHull& shown) {
    ItemCounts drones;
    // Pirates carry the standard list of their hull, where a repeated id counts up: two equal
    // entries become 2. For the ship being flown, launched drones are included. A stored ship
    // gives what is in its record, and the ship of somebody else gives nothing.
    if (shown.hull.npc)
        for (const std::string_view id : shown.hull.drones) ++drones[id];
    else if (shown.mine)
        drones = game.drones->with_launched();
    else if (shown.owned)
        drones = shown.owned->drones;
    // Entries that are not drones or whose count has dropped to zero go, so that drones() can tell
    // from an empty result to leave out its section.
    drones.erase_if([](const auto& entry) { return !GameData::is_drone(entry.first) || entry.second <= 0; });
    return drones;
}

static void drones(InfoWindow& page, const ShownHull& shown) {
    const ItemCounts aboard = drones_aboard(page.game(), shown);
    if (aboard.empty()) return;
    page._section("Drones");
    page._t(2);
    for (const auto& [id, count] : aboard)
        page._kv(strf("%d x %s", count, GameData::item_name(id)), GameData::drone_class_label(id));
}

static void ship_bays(InfoWindow& page, const HullDef& hull, const ShipInstance* record) {
    const int bays = GameData::ship_bays(hull);
    if (bays <= 0) return;
    page._section("Ship bays");
    page._t(2);
    page._kv("Ship bays", strf("%d, each holds one ship up to %s size", bays,
                               to_lower(GameData::LICENSE_SIZES[GameData::ship_bay_size(hull)])));
    // Without a record of the ship there is only the hull to speak of, so the bays are described
    // but not what they carry.
    if (!record) return;
    const std::vector<ShipInstance*> carried = page.game().bay_ships(record->uid);
    page._kv("Carrying", strf("%d / %d", carried.size(), bays));
    // Labels are escaped before they go into rich text.
    for (const ShipInstance* ship : carried)
        page._kv("   " + RichText::escape(SpaceGame::ship_label(*ship)),
                 strf("%d modules fitted", SpaceGame::fitted_count(ship->fitting)));
}

// ---- the page

void InfoWindow::show_owned_ship(int uid) {
    const ShipInstance* ship = game().find_ship(uid);
    // An unknown uid leaves the window as it was.
    if (!ship) return;
    // Only the ship being flown can have a body in space, and only while that body is valid.
    // Otherwise null is passed and the page shows the ship as stored.
    _hull(ship->type, ship, uid == game().active_ship && ok(game().player) ? game().player.get() : nullptr);
}

void InfoWindow::show_active_ship() { show_owned_ship(game().active_ship); }

void InfoWindow::_hull(std::string_view id, const FlightEntry* owned, Ship* live) {
    const HullDef& hull = GameData::SHIPS[id];
    ShownHull shown{.hull = hull, .owned = owned, .live = live, .mine = live && live == game().player};
    // The modules on the live ship win over the saved fitting. With neither, slots stays empty.
    if (live)
        for (const ModuleState& module : live->modules) shown.slots.emplace_back(module.row);
    else if (owned)
        shown.slots.assign(owned->fitting.begin(), owned->fitting.end());
    // The order counts: the fit is made from the slots, and the bonuses from the fit.
    shown.fit = shown.slots;
    shown.passives = GameData::passive_bonuses(shown.fit);
    shown.fitted = live || owned;
    // Of a ship in a flight hangar there is no record among the player's ships.
    const ShipInstance* record = owned ? game().find_ship(owned->uid) : nullptr;
    // A matching uid is not enough: the record must be the very object that was passed in. If not,
    // it is dropped, and the selling price and carried ships go with it.
    if (record != owned) record = nullptr;

    _begin();
    // Has to follow _begin, which resets the whole page and would wipe it.
    _page.hull = id;
    if (!hull.desc.empty()) _text(hull.desc);
    bonuses(*this, shown);
    general(*this, shown, record);
    if (live) status(*this, shown);
    slots(*this, hull);
    attributes(*this, shown);
    resists(*this, shown);
    fitting(*this, shown);
    drones(*this, shown);
    game().flights->info_section(*this, hull, record);
    ship_bays(*this, hull, record);
    if (owned && !hull.npc) {
        _section("Location");
        _t(2);
        _kv("Where", record ? RichText::escape(game().ship_where(*record)) : "in a flight hangar");
    }
    if (live) _location(*live);
    // Ships of others go by the name they show in space, the player's own by their label, and
    // catalogue hulls by the name of the type.
    _open(live && !shown.mine ? live->display_name
          : owned             ? SpaceGame::ship_label(*owned)
                              : std::string(hull.name),
          strf("%s · %s", live ? live->type_label() : std::string(hull.cls), GameData::ship_category(hull)), id);
}

} // namespace kt
