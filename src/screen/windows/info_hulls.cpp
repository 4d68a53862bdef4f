/*
 * Builds the info page of a hull, whether it is a catalogue entry, a ship somebody owns or a ship
 * flying in space. show_hull gathers the hull, the optional record and the optional live ship into
 * one ShownHull, then hands it to a chain of static functions that each append a section to the
 * page. For fitted figures it also builds a temporary Ship carrying the same modules, so that
 * passing effects on the live ship don't colour the comparison with the base values. A section
 * with nothing to say usually returns before it prints its heading. The page is started with
 * begin, filled in order and shown by open at the end.
 */
#include <algorithm>

#include "engine/base/counted.h"
#include "engine/base/text.h"
#include "engine/ui/rich_text.h"
#include "galaxy/light_years.h"
#include "game/core/figures.h"
#include "game/core/jump_drive.h"
#include "game/fitting/slots.h"
#include "game/fleet/drones.h"
#include "game/fleet/flights.h"
#include "game/game.h"
#include "game/licenses.h"
#include "game/pilot.h"
#include "game/ships.h"
#include "screen/windows/fit_sheet.h"
#include "screen/windows/info_page.h"
#include "sim/ship.h"

namespace kt {

// Factor from the simulation's units to metres: speeds and radii are multiplied by it just before
// they are printed as m/s or m.
static constexpr double M = GameData::UNIT_M;

// A hull as one page shows it: from the catalogue, as somebody's ship, or as that ship in space.
struct ShownHull {
    // The reference members point at objects that show_hull keeps on its stack, so a ShownHull
    // must not be stored beyond that call.
    const HullDef& hull;
    const ShipRecord* owned; // null for hulls of the catalogue and for ships of others
    Ship* live; // null unless it is in space
    bool mine; // the player flies it
    // Set when there is a live ship or a record. A pirate from the catalogue counts as not fitted,
    // and the functions below fall back to the stock modules in hull.fit for it.
    bool fitted; // there is a fit at all
    const Fit& fit; // with its empty slots
    // A separate Ship built by show_hull, not the one in space. Fitted maxima and bonuses are read
    // from it, while current shield, armor and speed come from live.
    const Ship& at_rest; // with that fit, whatever runs or weighs on the one in space

    // Multiplies what the fitted modules give by what the hull itself gives: a passive of 1.20 and
    // a hull bonus of 1.10 make 1.32.
    double factor(Stat passive, Bonus bonus) const { return at_rest.bonus[passive] * at_rest.hull_bonus(bonus); }
};

static void bonuses(InfoPage& page, const ShownHull& shown) {
    page.section("Hull bonuses");
    const std::vector<std::string> lines = GameData::hull_bonus_lines(shown.hull);
    if (lines.empty()) page.text(colored("None.", PageColor::DIM));
    for (const std::string& line : lines) page.text(colored("  · " + line, PageColor::GOLD));
}

// ---- general facts

static void glossary(InfoPage& page, std::string_view label, const std::vector<std::string>& lines) {
    // Only the first row carries the label. It is blanked afterwards, so the following lines read
    // as a continuation, and an empty list adds no row at all.
    for (const std::string& line : lines) {
        page.row(label, line);
        label = "";
    }
}

// Replaces the market, ship line and sale rows for pirate hulls; general returns straight after
// it.
static void pirate_facts(InfoPage& page, const ShownHull& shown) {
    const HullDef& hull = shown.hull;
    // An unknown faction gives null, and the row then says "Pirate".
    const FactionDef* faction = GameData::FACTIONS.find(hull.faction);
    page.row("Faction", faction ? faction->name : "Pirate");
    page.row("Role", hull.tier.empty() ? "?" : capitalized(hull.tier));
    page.row("Bounty", colored(credits(hull.bounty), PageColor::GOLD));
    page.row("Aggression range", GameData::fmt_dist(hull.aggro));
    if (hull.orbit > 0)
        page.row("Preferred orbit", GameData::fmt_dist(hull.orbit * GameData::weapon_range_class(hull)));
    // A pirate in space has a definite fit, so its actual EWAR modules are listed. A catalogue
    // hull can only state the odds and what each module would do.
    if (shown.live) {
        const std::vector<std::string> lines = GameData::npc_ewar_glossary(hull, shown.at_rest.fit_rows());
        if (lines.empty()) page.row("EWAR fitted", colored("None", PageColor::DIM));
        glossary(page, "EWAR fitted", lines);
    } else {
        // The row appears only if the stock fit holds at least one EWAR module. Bosses get fixed
        // wording; for the rest the chance is a fraction, so 0.25 prints as 25%.
        if (std::ranges::any_of(hull.fit, [](std::string_view id) { return GameData::is_ewar_module(id); }))
            page.row("EWAR", hull.tier == "boss"
                                 ? "Boss: always outside high-sec, never in high-sec"
                                 : strf("Sometimes (%d%%) outside high-sec, never in high-sec (%.1f+)",
                                        round_half_away(GameData::NPC_EWAR_CHANCE * 100), GameData::NPC_EWAR_MAX_SEC));
        glossary(page, "Name when fitted", GameData::npc_ewar_glossary(hull, GameData::npc_fit(hull, -1)));
    }
    if (hull.tier == "frigate")
        page.row("Warp scrambler",
                 strf("Rare (%d%%), null-sec (0.0 and below) only", round_half_away(GameData::NPC_SCRAM_CHANCE * 100)));
    if (!hull.loot.empty()) page.row("Drops", GameData::item_name(hull.loot) + " (50%)");
    for (const std::string_view id : hull.boss_loot) page.row("Guaranteed drop", GameData::item_name(id));
}

static void license_row(InfoPage& page, std::string_view hull) {
    const std::string key = GameData::ship_license(hull);
    // No row when ship locks are switched off, when the hull needs no license, or when its license
    // sits in column 0 or lower.
    if (!GameData::SHIP_TREE_LOCKS || key.empty() || GameData::license_col(key) <= 0) return;
    // A held license is marked in the good colour. Otherwise the row names the price and the other
    // way to get it.
    page.row("License", capitalized(GameData::license_name(key)) +
                            (page.game().licenses.may_fly(hull) ? colored("  (held)", PageColor::GOOD)
                                                                : colored(strf("  (%s, or earn it flying this line)",
                                                                               credits(GameData::license_price(key))),
                                                                          PageColor::BAD)));
}

// The record is null unless the ship is among the player's own, and the sale price is shown only
// with it.
static void general(InfoPage& page, const ShownHull& shown, const OwnedShip* record) {
    const HullDef& hull = shown.hull;
    page.section("General");
    page.table(2);
    page.row("Class", hull.cls);
    page.row("Category", GameData::ship_category(hull));
    // Leaves early, because the rows below are about buying, licensing and selling, which a pirate
    // hull doesn't show.
    if (hull.npc) return pirate_facts(page, shown);
    if (GameData::is_dreadnought(hull))
        page.row("Dreadnought", colored("Fits Siege modules and capital turrets", PageColor::GOLD));
    page.market_rows(hull.id, GameData::Stock::SHIPS, hull.price);
    if (const ShipLineDef* line = GameData::SHIP_LINES.find(GameData::ship_line(hull.id))) {
        page.row("Ship line", line->name);
        license_row(page, hull.id);
    }
    if (record) page.row("Sells for", credits(page.game().ships.sell_price(*record)));
}

// ---- the ship in space

static void status(InfoPage& page, const ShownHull& shown) {
    // Dereferenced without a check, so the caller must have a live ship; show_hull tests for it
    // first.
    const Ship& ship = *shown.live;
    const auto left = [](double now, double most) { return strf("%s / %s", whole(now), whole(most)); };
    page.section("Status");
    page.table(2);
    page.row("Shield", left(ship.shield, ship.max_shield));
    page.row("Armor", left(ship.armor, ship.max_armor));
    page.row("Hull", left(ship.hull, ship.max_hull));
    page.row("Capacitor", left(ship.cap, ship.max_cap));
    page.row("Velocity", strf("%d m/s", glm::length(ship.velocity) * M));
    // Left out for the player's own ship, and for pirates because pirate_facts has already printed
    // theirs from the hull.
    if (!shown.mine && !shown.hull.npc) page.row("Bounty", credits(ship.bounty));
    // One row for each effect, with its total strength and the ships causing it. Their names are
    // escaped so that characters in them can't be read as text markup.
    for (const auto& [effect, total, sources] : ship.ewar_list()) {
        const EwarEffectDef& row = GameData::EWAR_EFFECTS[effect];
        page.row(colored(row.name, row.color),
                 GameData::ewar_effect_text(effect, total) +
                     (sources.empty() ? "" : strf("  (by %s)", RichText::escape(joined(sources, ", ")))));
    }
    if (ship.warp_blocked()) page.row("Warp drive", colored("Disrupted", PageColor::BAD));
    if (ship.in_siege())
        page.row("Siege mode",
                 colored(strf("Locked in place, %ds left", std::ceil(ship.siege_left())), PageColor::GOLD));
}

// ---- figures

static void slots(InfoPage& page, const HullDef& hull) {
    const std::vector<Slot> layout = GameData::slot_layout(hull);
    page.section("Slots");
    page.table(2);
    // Goes through the slot types rather than the layout, so a type the hull lacks still gets a
    // row with 0.
    for (const Slot slot : GameData::SLOT_TYPES)
        page.row(colored(strf("%ss", GameData::SLOT_NAMES[slot]), GameData::SLOT_COLORS[slot]),
                 strf("%d", std::ranges::count(layout, slot)));
}

// Fills the Base and fit cells with the same text, since both figures are computed from the hull
// alone. It adds rows to the three-column table that attributes has opened, so it can't be called
// before that.
static void jump_rows(InfoPage& page, const HullDef& hull) {
    if (!JumpDrive::can_jump(hull)) return;
    const std::string range = GalaxyLy::fmt_ly(JumpDrive::range_ly(hull)),
                      fuel = thousands(JumpDrive::fuel_for(hull, 1));
    page.row("Jump drive range", range, range);
    page.row("Jump fuel per ly", fuel, fuel);
}

static void hold_rows(InfoPage& page, const ShownHull& shown) {
    const HullDef& hull = shown.hull;
    // For figures that the fit doesn't change: the same text goes into both columns.
    const auto same = [&](std::string_view label, const std::string& text) { page.row(label, text, text); };
    const FitRows& fit = shown.at_rest.fit_rows();
    page.row("Cargo hold", whole(hull.cargo) + " m3", whole(GameData::cargo_hold(hull, fit)) + " m3");
    const double bay = GameData::drone_bay(hull);
    same("Drone bay", whole(bay) + " m3");
    // Without a bay the "0 m3" row above stays, but bandwidth, drone count and control range would
    // mean nothing and are skipped.
    if (bay <= 0) return;
    same("Drone bandwidth", strf("%d Mbit", round_half_away(GameData::drone_bandwidth(hull))));
    same("Drones in space at once", strf("%d", GameData::max_drones(hull)));
    // The base is the common control range; the second column adds what this hull and its fit make
    // of it.
    page.row("Drone control range", GameData::fmt_dist(GameData::DRONE_CONTROL),
             GameData::fmt_dist(GameData::drone_control_range(hull, fit)));
}

static void attributes(InfoPage& page, const ShownHull& shown) {
    const HullDef& hull = shown.hull;
    const Ship& ship = shown.at_rest;
    // For multipliers, whose base is by definition x1.00. A value of 1.25 prints as "x1.00" beside
    // "x1.25".
    const auto factor = [&](std::string_view label, double value) { page.row(label, "x1.00", strf("x%.2f", value)); };
    page.section("Attributes");
    page.table(3, {"Attribute", "Base", shown.live ? "Current fit" : "With hull bonuses"});
    page.compared("Shield HP", hull.shield, ship.max_shield);
    page.compared("Armor HP", hull.armor, ship.max_armor);
    page.compared("Hull HP", hull.hull, ship.max_hull);
    page.compared("Total HP", hull.shield + hull.armor + hull.hull, ship.max_shield + ship.max_armor + ship.max_hull);
    page.compared("Capacitor", hull.cap, ship.max_cap);
    // The fitted rate is the hull's rate times both bonuses: 5.0 / s with a factor of 1.20 gives
    // 6.0 / s.
    page.row("Capacitor recharge", strf("%.1f / s", hull.cap_regen),
             strf("%.1f / s", hull.cap_regen * shown.factor(Stat::CAP_REGEN_MULT, Bonus::CAP_REGEN)));
    page.row("Max speed", strf("%d m/s", hull.speed * M), strf("%d m/s", ship.max_speed() * M));
    page.row("Inertia", strf("%.1f", hull.inertia), strf("%.1f", hull.inertia));
    factor("Warp speed", shown.factor(Stat::WARP_MULT, Bonus::WARP));
    jump_rows(page, hull);
    page.row("Lock range", GameData::fmt_dist(GameData::base_lock_range(hull)), GameData::fmt_dist(ship.lock_range()));
    factor("Weapon range multiplier", GameData::weapon_range_class(hull));
    page.row("Max locked targets", strf("%d", hull.max_locks), strf("%d", hull.max_locks));
    page.row("Warp core strength", "0", strf("%d", ship.warp_stab));
    // The last cell is left empty on purpose of the layout: the table has three columns, and only
    // the hull's own radius is given here.
    page.row("Signature radius", whole(hull.radius * M) + " m", "");
    if (!hull.npc) hold_rows(page, shown);
    // A bare catalogue hull has no modules, so the damage and mining multipliers are dropped for
    // it.
    if (!shown.fitted) return;
    factor("Weapon damage", ship.bonus[Stat::DAMAGE_MULT]);
    factor("Mining yield", shown.factor(Stat::MINING_MULT, Bonus::MINING));
}

// ---- resistances

struct Resists {
    ResistTable table;
    std::string_view when;
};

// Picks the table and the words for the heading together, so the heading tells which state the
// numbers describe. The live case must come first, because a live ship also counts as fitted and
// would otherwise get the table with its hardeners assumed running.
static Resists resists_of(const ShownHull& shown) {
    if (shown.live) return {shown.live->resists(), "right now"};
    // Copies the rows of the actual fit, or makes rows from the hull's stock modules. For a player
    // hull from the catalogue the result goes unused, and the last return gives the bare hull's
    // resists.
    const FitRows fit = shown.fitted ? shown.at_rest.fit_rows() : FitRows(shown.hull.fit);
    if (shown.fitted || shown.hull.npc)
        return {GameData::ship_resists(shown.hull, fit, GameData::fit_hardeners(fit)),
                shown.fitted ? "fitted, hardeners running" : "in combat, hardeners running"};
    return {GameData::hull_resists(shown.hull), "base"};
}

static std::string resist_cell(double resist) {
    // Resists are fractions: 0.25 becomes "25%", coloured by its height.
    return colored(strf("%d%%", round_half_away(resist * 100)), resist_color(resist));
}

// Uses the layers' maxima, not what is left of them, so damage taken doesn't lower the result. The
// table passed in must come from resists_of for the same ship, or hit points and resists would
// belong to different states.
static double effective_hp(const ShownHull& shown, const ResistTable& table) {
    const HullDef& hull = shown.hull;
    if (!shown.fitted) return GameData::ehp(hull.shield, hull.armor, hull.hull, table);
    const Ship& ship = shown.live ? *shown.live : shown.at_rest;
    return GameData::ehp(ship.max_shield, ship.max_armor, ship.max_hull, table);
}

static void resists(InfoPage& page, const ShownHull& shown) {
    const auto [table, when] = resists_of(shown);
    const auto head = [](DamageType type) { return colored(GameData::DMG_NAMES[type], GameData::DMG_COLORS[type]); };
    page.section(strf("Resistances (%s)", when));
    page.table(5, {"Layer", head(DamageType::EM), head(DamageType::THERMAL), head(DamageType::KINETIC),
                   head(DamageType::EXPLOSIVE)});
    for (const Layer layer : GameData::LAYERS) {
        // The layer name is the first cell, followed by one cell for each damage type. DMG_TYPES
        // has to run in the order of the headings above, or the numbers end up under the wrong
        // type.
        std::vector<std::string> cells{std::string(GameData::LAYER_NAMES[layer])};
        for (const DamageType type : GameData::DMG_TYPES) cells.push_back(resist_cell(table[layer][type]));
        page.row(cells);
    }
    std::string line = strf("Effective HP vs even damage: %s · weakest to %s", whole(effective_hp(shown, table)),
                            head(GameData::weakest_type(table)));
    if (shown.hull.npc && GameData::FACTIONS.has(shown.hull.faction))
        line += strf("\nDeals %s%s", damage_types(GameData::faction_damage(shown.hull.faction)),
                     colored(" (faction average)", PageColor::DIM));
    page.text(line);
}

// ---- what is aboard

static void fitting(InfoPage& page, const ShownHull& shown) {
    if (!shown.fitted && !shown.hull.npc) return;
    std::vector<ModuleRef> modules(shown.fit.begin(), shown.fit.end());
    // For a pirate from the catalogue the stock modules stand in, since its own fit is empty.
    if (!shown.fitted) modules.assign(shown.hull.fit.begin(), shown.hull.fit.end());
    const std::vector<Slot> layout = GameData::slot_layout(shown.hull);
    page.section("Fitting");
    page.table(2);
    bool any = false;
    for (size_t i = 0; i < modules.size(); ++i) {
        const ModuleRef module = modules[i];
        // Empty slots are skipped but still advance i, so each module keeps the slot type found at
        // its position in the layout.
        if (!module) continue;
        // A module beyond the end of the layout takes the slot type it has by its own definition
        // instead of reading past the vector.
        const Slot slot = i < layout.size() ? layout[i] : GameData::module_slot(module);
        page.row(colored(module->name, GameData::SLOT_COLORS[slot].lightened(0.45)),
                 GameData::module_desc(module, shown.hull, shown.at_rest.bonus));
        any = true;
    }
    if (!any) page.text(colored("Nothing fitted.", PageColor::DIM));
}

static ItemCounts drones_aboard(const SpaceGame& game, const ShownHull& shown) {
    ItemCounts drones;
    // The hull's list names each drone separately, so a list of a, a, b is counted up to a: 2 and
    // b: 1.
    if (shown.hull.npc)
        for (const std::string_view id : shown.hull.drones) ++drones[id];
    else if (shown.mine)
        drones = game.drones->with_launched();
    else if (shown.owned)
        drones = shown.owned->drones;
    // Drops entries that aren't drones and counts of zero or less, so a bay left with nothing
    // hides the whole section.
    drones.erase_if([](const auto& entry) { return !GameData::is_drone(entry.first) || entry.second <= 0; });
    return drones;
}

static void drones(InfoPage& page, const ShownHull& shown) {
    const ItemCounts aboard = drones_aboard(page.game(), shown);
    if (aboard.empty()) return;
    page.section("Drones");
    page.table(2);
    for (const auto& [id, count] : aboard)
        page.row(strf("%d x %s", count, GameData::item_name(id)), GameData::drone_class_label(id));
}

static std::string contents(const ShipRecord& frigate, bool out) {
    std::vector<std::string> modules;
    for (const std::string& id : frigate.fitting)
        if (!id.empty()) modules.push_back(GameData::item_name(id));
    std::string text = modules.empty() ? "nothing fitted" : joined(modules, ", ");
    // A missing share means undamaged. With armor at 0.5 and no hull value the text reads "(armor
    // 50%, hull 100%)".
    const auto percent = [](std::optional<double> share) { return std::round(100 * share.value_or(1)); };
    if (frigate.armor || frigate.hull)
        text += strf("  (armor %d%%, hull %d%%)", percent(frigate.armor), percent(frigate.hull));
    // The caller decides whether the frigate is out, as the record alone isn't asked for it.
    return out ? text + "  [in space]" : text;
}

// With the frigates in it where there is a ship.
static void flight_hangar(InfoPage& page, const HullDef& hull, const OwnedShip* ship) {
    const int slots = GameData::flight_slots(hull);
    if (slots == 0) return;
    page.section("Flight hangar");
    page.table(2);
    page.row("Frigate slots", std::to_string(slots));
    page.row("Takes", "Any frigate hull you own (Frigates category)");
    page.row("Flight control range", GameData::fmt_dist(GameData::flight_range(hull)));
    if (const std::string bonuses = wing_bonus_desc(hull, ", "); !bonuses.empty()) page.row("Wing bonuses", bonuses);
    const int stored = ship ? static_cast<int>(ship->flight.size()) : 0;
    // Runs to the larger of the two counts, so frigates beyond the hull's slots still show: 3
    // slots with 4 stored give 4 rows. With 5 slots and 2 stored, rows 3 to 5 read "empty".
    // Without a ship there are no slot rows.
    for (int slot = 0; ship && slot < std::max(slots, stored); ++slot) {
        // The bounds test has to stand first, since it keeps the index within the stored frigates.
        // An entry whose uid is zero also counts as empty.
        if (slot >= stored || !ship->flight[slot].uid) {
            page.row(strf("Slot %d", slot + 1), colored("empty", PageColor::DIM));
            continue;
        }
        const ShipRecord& frigate = ship->flight[slot];
        // The flights are asked about a slot only if this is the ship being flown; frigates of
        // other ships never get the "in space" mark.
        page.row(strf("Slot %d: %s", slot + 1, Flights::entry_label(frigate)),
                 contents(frigate, ship->uid == page.game().pilot.ship && page.game().flights->frigate_of(slot)));
    }
}

static void ship_bays(InfoPage& page, const HullDef& hull, const OwnedShip* record) {
    const int bays = GameData::ship_bays(hull);
    if (bays <= 0) return;
    page.section("Ship bays");
    page.table(2);
    page.row("Ship bays", strf("%d, each holds one ship up to %s size", bays,
                               to_lower(GameData::LICENSE_SIZES[GameData::ship_bay_size(hull)])));
    // A catalogue hull or a ship without a record stops here, having no uid by which to look up
    // what it carries.
    if (!record) return;
    const std::vector<OwnedShip*> carried = page.game().ships.carried_by(record->uid);
    page.row("Carrying", strf("%d / %d", carried.size(), bays));
    for (const OwnedShip* ship : carried)
        page.row("   " + RichText::escape(Ships::label(*ship)),
                 counted(fitted_count(ship->fitting), "module") + " fitted");
}

// ---- the page

void InfoPage::show_owned_ship(int uid) {
    const OwnedShip* ship = game().ships.find(uid);
    // An unknown uid leaves whatever page is open untouched.
    if (!ship) return;
    // The live ship is passed only for the one being flown, and only while the player's ship is
    // valid. Otherwise the page is made from the record alone.
    show_hull(ship->type, ship, uid == game().pilot.ship && ok(game().player) ? game().player.get() : nullptr);
}

void InfoPage::show_active_ship() { show_owned_ship(game().pilot.ship); }

// Decides what the comparison will refer to. Needs the flown ship or a record, as the last two
// cases read owned without a check.
static CompareEntry subject_of(const SpaceGame& game, const ShownHull& shown) {
    if (shown.mine) return ShipSubject{game.pilot.ship};
    if (game.ships.find(shown.owned->uid)) return ShipSubject{shown.owned->uid};
    // A ship that isn't in the player's list can't be found again by uid, so the entry keeps its
    // own shared copy of the record.
    return HullSubject{std::string(shown.hull.id), std::make_shared<const ShipRecord>(*shown.owned)};
}

// Both pointers may be null: with neither, this is the catalogue page. The live ship's modules
// take precedence over the record's when both are given.
void InfoPage::show_hull(std::string_view id, const ShipRecord* owned, Ship* live) {
    const HullDef& hull = GameData::SHIPS[id];
    Fit fit;
    if (live)
        for (const ModuleState& module : live->modules) fit.emplace_back(module.id());
    else if (owned)
        fit = owned->fitting;
    // The hull is assigned before the fit, so set_fit works on a ship that knows its hull. With an
    // empty fit the ship shows just the hull and its own bonuses.
    Ship at_rest;
    at_rest.stats = &hull;
    at_rest.set_fit(fit);
    const ShownHull shown{.hull = hull,
                          .owned = owned,
                          .live = live,
                          .mine = live && live == game().player,
                          .fitted = live || owned,
                          .fit = fit,
                          .at_rest = at_rest};
    // Of a ship in a flight hangar there is no record among the player's ships.
    const OwnedShip* record = owned ? game().ships.find(owned->uid) : nullptr;
    // Compares addresses, not uids: the record counts only if the caller passed the very object in
    // the player's list. Sections that need an owned ship are then skipped by their null test.
    if (record != owned) record = nullptr;

    begin(id);
    // The condition covers what subject_of needs, so it never meets a null record.
    if (shown.mine || owned) _page.subject = subject_of(game(), shown);
    _page.hull = id;
    if (!hull.desc.empty()) text(hull.desc);
    bonuses(*this, shown);
    general(*this, shown, record);
    if (live) status(*this, shown);
    slots(*this, hull);
    attributes(*this, shown);
    resists(*this, shown);
    fitting(*this, shown);
    drones(*this, shown);
    flight_hangar(*this, hull, record);
    ship_bays(*this, hull, record);
    if (owned && !hull.npc) {
        section("Location");
        table(2);
        // An owned ship missing from the player's list is taken to be stored in a flight hangar,
        // the other place for such records.
        row("Where", record ? RichText::escape(game().ships.where(*record)) : "in a flight hangar");
    }
    if (live) _distance(*live);
    // Another ship in space goes by its display name, an owned one by its label, and what remains
    // by the hull's name. The player's own ship therefore keeps its label even while flying.
    open(live && !shown.mine ? live->display_name
         : owned             ? Ships::label(*owned)
                             : std::string(hull.name),
         strf("%s · %s", live ? live->type_label() : std::string(hull.cls), GameData::ship_category(hull)), id);
}

} // namespace kt
