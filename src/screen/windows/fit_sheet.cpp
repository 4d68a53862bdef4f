/*
 * Turns the computed figures of a ship and its fit into an ordered list of labelled rows.
 * fit_sheet chooses the ship to measure: the frigate in the given slot if there is one, otherwise
 * a fresh ship with the flown ship's hull and fit. A FitSheet made for that one call works out the
 * FitStats, and its section methods append to one shared list, so the order of the calls in rows()
 * is the order the player reads. Rows that would carry no news for a fit are often left out, so
 * the list has no fixed length or positions.
 */
#include "screen/windows/fit_sheet.h"

#include <cmath>

#include "engine/base/counted.h"
#include "engine/base/text.h"
#include "game/charges.h"
#include "game/core/figures.h"
#include "game/fitting/fit_stats.h"
#include "game/fitting/slots.h"
#include "game/fleet/drones.h"
#include "game/fleet/flights.h"
#include "game/game.h"
#include "game/pilot.h"
#include "game/ships.h"
#include "game/stores.h"
#include "screen/core/widgets.h"
#include "sim/host.h"
#include "sim/ship.h"

// The figures of a fit as the rows that the player reads.
namespace kt {

static constexpr Color VALUE{0.88, 0.94, 0.98}, WHITE{1, 1, 1}, BAD{1, 0.5, 0.4}, STABLE{0.55, 1, 0.6},
    DPS{1, 0.6, 0.5}, PEAK{1, 0.55, 0.2}, AREA{1, 0.78, 0.3}, ORE{0.6, 1, 0.7}, DRONE{0.55, 1, 0.65},
    FLIGHT{1, 0.8, 0.45};

// The order of the keys is the order of the lines. A bonus of 0 gives no line, so an empty result
// means that the carrier lends nothing. A bonus of 10 reads "+10%" and then its label.
static std::vector<std::string> wing_bonuses(HullRef carrier) {
    std::vector<std::string> lines;
    for (const Bonus key : {Bonus::WING_DAMAGE, Bonus::WING_HP, Bonus::WING_SPEED})
        if (const double percent = GameData::hull_pct(carrier, key); percent != 0)
            lines.push_back(strf("+%d%% %s", percent, GameData::HULL_BONUS_LABELS[key]));
    return lines;
}

std::string wing_bonus_desc(HullRef carrier, std::string_view between) {
    return joined(wing_bonuses(carrier), between);
}

Color resist_color(double resist) { return Color(1, 0.45, 0.4).lerp({0.55, 1, 0.6}, clamp01(resist / 0.7)); }

// Collects the rows for one ship. It keeps references to the game, the ship and the hull, so all
// three have to outlive it. For a frigate, the sections about the hold and the drones are skipped,
// because they read the flown ship's stores and drone bay through the game and not through _ship.
class FitSheet {
public:
    // The ship's stats must be set, as they are dereferenced here. A frigate is measured by
    // itself, while the flown ship is measured with the current host and with the drones that
    // with_launched() gives.
    FitSheet(SpaceGame& game, const Ship& ship, bool frigate)
        : _game(game), _ship(ship), _hull(*ship.stats), _frigate(frigate),
          _stats(frigate ? fit_stats(ship) : fit_stats(ship, SimHost::current(), game.drones->with_launched())) {}

    // Area weapons, siege and damage types open no section of their own. Their rows land under
    // OFFENSE only because they are called between _offense() and _defense(), so moving one of
    // these calls puts its rows under another heading.
    std::vector<StatRow> rows() {
        _offense();
        _area_weapons();
        _siege();
        _damage_types();
        _defense();
        _capacitor();
        _navigation();
        _targeting();
        if (!_frigate) _cargo();
        _flight();
        if (!_frigate) _drones();
        // A member isn't moved out by a plain return, so without the move the whole list would be
        // copied. It leaves _rows without its content, so rows() is good for one call per sheet.
        return std::move(_rows);
    }

private:
    void _section(std::string_view title) { _rows.push_back({.kind = StatRow::SECTION, .label = std::string(title)}); }
    // Returns nothing, which lets a section end early with "return _stat(...)" as its last row.
    void _stat(std::string_view label, std::string value, const Color& color = VALUE, std::string tooltip = "") {
        _rows.push_back(
            {.label = std::string(label), .value = std::move(value), .color = color, .tooltip = std::move(tooltip)});
    }

    void _offense() {
        _section("OFFENSE");
        std::string about = "All weapons cycling at their loaded ammo (average hit, no misses)";
        if (_stats.no_ammo) about += "\nSome weapons have no ammo in the cargo hold";
        _stat("Damage per second", strf("%.1f", _stats.dps), DPS, about);
        // The figures are shown with one decimal, so a gap of up to 0.05 counts as none. 120.00
        // and 120.04 would both read 120.0, and a second row would tell the player nothing.
        if (_stats.dps_max > _stats.dps + 0.05)
            _stat("Max DPS (spun up)", strf("%.1f", _stats.dps_max), PEAK,
                  "Turret DPS once Conduit beams reach full ramp and Corrosion launchers hold full stacks on one "
                  "target.\nThe figure above is the first-shot damage; it climbs toward this while you keep firing at "
                  "the same target.");
        _stat("Volley", strf("%.0f", _stats.volley));
        if (_stats.no_ammo) _stat("Ammo", "none in cargo", BAD);
        _stat("Damage bonus", strf("x%.2f", _ship.bonus[Stat::DAMAGE_MULT]));
    }

    void _area_weapons() {
        if (_stats.area_dps <= 0) return;
        std::string about = "Shockwave emitters and bomb launchers: every hostile inside a blast takes this much "
                            "(bombs hit hulls smaller than the launcher's size for less)";
        if (_stats.no_bombs) about += "\nSome bomb launchers have no bombs in the cargo hold";
        _stat("AoE DPS (per target)", strf("%.1f", _stats.area_dps), AREA, about);
        _stat("AoE volley", strf("%.0f", _stats.area_volley), AREA);
        // The shockwave and the bombs have separate tests because a fit may carry one kind without
        // the other.
        if (_stats.shock_radius > 0)
            _stat("Shockwave radius", GameData::fmt_dist(_stats.shock_radius), AREA, "Measured from your hull");
        if (_stats.bomb_radius > 0) {
            _stat("Bomb blast radius", GameData::fmt_dist(_stats.bomb_radius), AREA,
                  "Around the impact point, with the loaded bombs");
            _stat("Bomb range", GameData::fmt_dist(_stats.bomb_range));
        }
        if (_stats.no_bombs) _stat("Bombs", "none in cargo", BAD);
        const double bonus = _ship.bonus[Stat::AOE_DAMAGE_MULT];
        // The bonus is a factor, so 1 means none. The small tolerance keeps rounding errors from
        // showing a row that reads x1.00.
        if (std::abs(bonus - 1) > 0.001) _stat("AoE damage bonus", strf("x%.2f", bonus));
    }

    void _siege() {
        // siege_damage is a factor as well: at 1 or below there is nothing to gain from a siege,
        // and neither the DPS rows nor the fuel row appear.
        if (_stats.siege_damage <= 1) return;
        // The plain DPS figures enter the sums below in full, so only the part above 1 is added
        // for the capital weapons. With 500 turret DPS, 100 area DPS, 400 capital DPS and a factor
        // of 3, the boost is 2 and the sieged figure is 500 + 100 + 400 * 2 = 1400.
        const double boost = _stats.siege_damage - 1;
        if (_stats.capital_dps <= 0) {
            _stat("Sieged DPS", "no capital weapons", BAD,
                  "Siege mode only boosts capital turrets and capital area weapons");
        } else {
            if (_stats.capital_dps_max > _stats.capital_dps + 0.05)
                _stat("Sieged max DPS", strf("%.1f", _stats.dps_max + _stats.area_dps + _stats.capital_dps_max * boost),
                      PEAK, "Sieged, with Conduit beams at full ramp and Corrosion at full stacks");
            _stat("Sieged DPS", strf("%.1f", _stats.dps + _stats.area_dps + _stats.capital_dps * boost), PEAK,
                  strf("Turret + area weapon DPS while the Siege module runs: capital weapons x%.1f damage, x%.2f "
                       "tracking. You can't move, warp, dock or jump for each %ds cycle.",
                       _stats.siege_damage, _stats.siege_tracking, std::round(GameData::MODULES["siege_1"].cycle)));
        }
        const long long fuel = _game.charges.left(WeaponType::SIEGE);
        const int each = GameData::SIEGE.fuel;
        // The division drops the remainder, so only full cycles are counted: at 100 blocks a
        // cycle, 250 blocks make 2. The row turns red once the hold can't feed even one cycle.
        _stat("Siege fuel", strf("%s blocks (%d cycles)", thousands(fuel), fuel / each), fuel < each ? BAD : C_DIM,
              strf("Siege Fuel Blocks in your cargo hold; %d are burned per cycle", each));
    }

    void _damage_types() {
        if (_stats.drone_dps > 0)
            _stat("+ Drone DPS", strf("%.1f", _stats.drone_dps), DRONE,
                  "Best combat drones in your drone bay, launched together");
        // The test also guards the division below, since a ship without weapons or drones has a
        // total of 0. The shares add up to 1: damage of 300 and 100 becomes 0.75 and 0.25.
        if (const double total = _stats.damage.sum(); total > 0) {
            DamageProfile shares;
            for (const DamageType type : GameData::DMG_TYPES) shares[type] = _stats.damage[type] / total;
            _stat("Damage types", GameData::profile_text(shares), {0.95, 0.85, 0.7},
                  "Share of your total damage (turrets with loaded ammo, area weapons, drones) by type.\nSwap ammo to "
                  "change it: pick what the target resists least.");
        }
        if (_stats.mining > 0) _stat("Mining yield", strf("%.0f m3 / min", _stats.mining), ORE);
    }

    void _defense() {
        static constexpr Color SHIELD = GameData::LAYER_COLORS[Layer::SHIELD],
                               ARMOR = GameData::LAYER_COLORS[Layer::ARMOR];
        _section("DEFENSE");
        const double shield = _ship.max_shield, armor = _ship.max_armor, hull = _ship.max_hull;
        _stat("Shield", whole(shield) + " HP", SHIELD);
        _stat("Armor", whole(armor) + " HP", ARMOR);
        _stat("Hull", whole(hull) + " HP", GameData::LAYER_COLORS[Layer::HULL]);
        _stat("Total HP", whole(shield + armor + hull), WHITE);

        const FitRows& fit = _ship.fit_rows();
        // All hardeners of the fit are passed in as running, whatever is switched on at the
        // moment. The same table feeds the resist row and both effective HP rows, so these always
        // agree with each other.
        const ResistTable resists = GameData::ship_resists(_hull, fit, GameData::fit_hardeners(fit));
        // This row has neither label nor value. What it shows is in its resist table, so whoever
        // draws the rows has to look at the kind first.
        _rows.push_back({.kind = StatRow::RESISTS,
                         .tooltip = "Resistances with every fitted hardener running. Several modules on the same "
                                    "resist are stacking-penalized.\nShields are naturally weak to EM, armor to "
                                    "explosive.",
                         .resists = resists});
        _stat("Effective HP (even split)", whole(GameData::ehp(shield, armor, hull, resists)), WHITE,
              "HP you can soak through your resists from damage spread evenly over all four types, every hardener "
              "running");
        // Which pirates are meant depends on the system the pilot is in. If its faction isn't
        // found in the table, the row is left out.
        if (const FactionDef* pirates = GameData::FACTIONS.find(GameData::system_faction(_game.pilot.system))) {
            const DamageProfile& damage = GameData::faction_damage(pirates->id);
            const DamageType weakest = GameData::weakest_type(GameData::faction_resists(pirates->id));
            // Here the layers are weighed by the damage these pirates deal, while the row above
            // leaves the profile out and assumes an even split.
            _stat(strf("EHP vs %s", pirates->name), whole(GameData::ehp(shield, armor, hull, resists, damage)),
                  {1, 0.75, 0.6},
                  strf("Against this region's pirates (%s). They are weakest to %s damage.",
                       GameData::profile_text(damage, true), GameData::DMG_NAMES[weakest]));
        }
        // A rate of 0 adds no row, so a fit without repairers shows none of the four.
        const auto repair = [&](std::string_view label, double rate, const Color& color, std::string_view end = "") {
            if (rate > 0) _stat(label, strf("%.1f HP / s%s", rate, end), color);
        };
        repair("Shield boost", _stats.shield_boost, SHIELD);
        repair("Armor repair", _stats.armor_repair, ARMOR);
        // The sum of the two rows above. With only one kind fitted it repeats that figure.
        repair("Active tank", _stats.shield_boost + _stats.armor_repair, WHITE);
        repair("Remote repair", _stats.remote_repair, {0.45, 1, 0.65}, " to allies");
    }

    void _capacitor() {
        _section("CAPACITOR");
        // The hull's own rate times the factor from the ship's bonuses times the hull's bonus. It
        // has to be in GJ per second like cap_use, because the two are compared and subtracted
        // below.
        const double recharge =
            _hull.cap_regen * _ship.bonus[Stat::CAP_REGEN_MULT] * _ship.hull_bonus(Bonus::CAP_REGEN);
        _stat("Capacity", whole(_ship.max_cap) + " GJ", {1, 0.9, 0.55});
        _stat("Recharge", strf("%.1f GJ / s", recharge));
        _stat("Use, all active", strf("%.1f GJ / s", _stats.cap_use), VALUE,
              "Every active module cycling at once (weapons, miners, repairers, propulsion)");
        // The tolerance absorbs rounding errors when use and recharge are equal. Leaving here also
        // means that the difference used as a divisor below is above 0.
        if (_stats.cap_use <= recharge + 0.001) return _stat("Stability", "Stable", STABLE);
        // Seconds until a full capacitor is empty at the net drain. With 1000 GJ, a use of 25 and
        // a recharge of 20 it lasts 1000 / 5 = 200 seconds, shown as 3:20.
        const long long lasts = to_int64(_ship.max_cap / (_stats.cap_use - recharge));
        _stat("Stability", strf("Lasts %d:%02d", lasts / 60, lasts % 60), {1, 0.6, 0.4});
    }

    void _navigation() {
        _section("NAVIGATION");
        // Speeds and sizes are kept in world units, and UNIT_M turns them into metres.
        const double speed = _ship.max_speed() * GameData::UNIT_M;
        _stat("Max speed", strf("%d m/s", to_int64(speed)));
        // prop is a factor on the plain speed, so at 1 or below there is no second speed to show.
        if (_stats.prop > 1) _stat("With propulsion", strf("%d m/s", to_int64(speed * _stats.prop)), {0.6, 0.85, 1});
        _stat("Warp speed", strf("x%.2f", _ship.bonus[Stat::WARP_MULT] * _ship.hull_bonus(Bonus::WARP)));
        _stat("Inertia", strf("%.1f", _hull.inertia));
    }

    void _targeting() {
        _section("TARGETING");
        _stat("Lock range", GameData::fmt_dist(_ship.lock_range()));
        _stat("Max locked targets", strf("%d", _hull.max_locks));
        _stat("Signature radius", whole(_hull.radius * GameData::UNIT_M) + " m");
    }

    void _cargo() {
        _section("CARGO");
        _stat("Cargo hold", whole(_game.stores.hold_size()) + " m3");
        const int bays = GameData::ship_bays(_hull);
        if (bays <= 0) return;
        const std::vector<OwnedShip*> carried = _game.ships.carried_by(_game.pilot.ship);
        // The names run parallel to carried: names[i] belongs to carried[i] in the loop at the
        // end. They are gathered first because the tooltip needs them all before the ships get
        // rows of their own.
        std::vector<std::string> names;
        for (const OwnedShip* ship : carried) names.push_back(Ships::label(*ship));
        _stat(
            "Ship bays",
            strf("%d / %d  (up to %s)", carried.size(), bays,
                 to_lower(GameData::LICENSE_SIZES[GameData::ship_bay_size(_hull)])),
            {0.55, 0.9, 1},
            strf("Carrying: %s\nLoad: right-click a ship in the station's ship hangar > Load into this hauler. Unload "
                 "the same way at the destination.",
                 names.empty() ? "nothing" : joined(names, ", ")));
        // The leading spaces in the label indent each ship below the "Ship bays" row.
        for (size_t i = 0; i < carried.size(); ++i)
            _stat("   " + names[i], counted(fitted_count(carried[i]->fitting), "module"), {0.7, 0.8, 0.9});
    }

    // The carrier is the flown ship even when the sheet is about one of its frigates. A frigate's
    // sheet names what the carrier lends it and stops there, while the carrier's own sheet counts
    // the stored frigates and lists its bonuses one by one.
    void _flight() {
        const HullDef& carrier = GameData::SHIPS[_game.flown().type];
        const Flights& flights = *_game.flights;
        if (flights.slots() <= 0) return;
        const std::string lent = wing_bonus_desc(carrier), range = GameData::fmt_dist(GameData::flight_range(carrier));
        _section("FLIGHT");
        if (_frigate) {
            _stat("Wing bonuses", "included", FLIGHT,
                  strf("From your %s: %s", carrier.name, lent.empty() ? "none" : lent));
            _stat("Ammo", "not needed", C_DIM, "Flight frigates fire without using ammo from your cargo hold");
            return _stat("Control range", range);
        }
        _stat("Frigates stored", strf("%d / %d", flights.stored_count(), flights.slots()), FLIGHT);
        _stat("Control range", range);
        std::string_view label = "Wing bonuses";
        // exchange hands out the label once and leaves "" behind, so only the first bonus is
        // labelled and the others line up below it.
        for (const std::string& bonus : wing_bonuses(carrier)) _stat(std::exchange(label, ""), bonus, C_DIM);
    }

    void _drones() {
        const double bay = GameData::drone_bay(_hull);
        // A hull without a bay still gets the section while drones are recorded aboard, so that
        // they don't vanish from the sheet.
        if (bay <= 0 && _game.flown().drones.empty()) return;
        _section("DRONES");
        _stat("Drone bay", strf("%s / %s m3", whole(_game.drones->bay_used()), whole(bay)));
        _stat("Bandwidth", strf("%d Mbit", std::round(GameData::drone_bandwidth(_hull))));
        _stat("Max in space", strf("%d", GameData::max_drones(_hull)));
        _stat("Control range", GameData::fmt_dist(GameData::drone_control_range(_hull, _ship.fit_rows())));
        _stat("Drone DPS", strf("%.1f", _stats.drone_dps), DPS,
              "Best combat drones in your bay that fit the bandwidth and the drone limit");
        if (_stats.drone_mining > 0)
            _stat("Drone mining", strf("%.0f m3 / min", _stats.drone_mining), ORE,
                  "Mining drones in your bay, launched together");
        _stat("Drone damage bonus",
              strf("x%.2f", _ship.bonus[Stat::DRONE_DAMAGE_MULT] * _ship.hull_bonus(Bonus::DRONE_DAMAGE)));
    }

    SpaceGame& _game;
    const Ship& _ship;
    const HullDef& _hull;
    bool _frigate;
    FitStats _stats;
    std::vector<StatRow> _rows;
};

// A slot without a frigate, such as the default -1, is meant to fall through to the flown ship.
// That one has to pass the ok() test before anything is read from it.
std::vector<StatRow> fit_sheet(SpaceGame& game, int flight_slot) {
    if (const Ship* frigate = game.flights->stat_ship(flight_slot)) return FitSheet(game, *frigate, true).rows();
    if (!ok(game.player)) return {{.label = "No active ship.", .color = C_DIM}};
    // The ship as it would be in dock, whatever runs on it or weighs on it now.
    Ship at_rest;
    at_rest.is_player = true;
    // Only the hull is taken from the live ship, and the fit comes from the record of the owned
    // ship. FitSheet reads through stats in its constructor, so it must be set before the sheet is
    // made.
    at_rest.stats = game.player->stats;
    at_rest.set_fit(game.flown().fitting);
    // at_rest ends with this function. That does no harm, as the rows hold their own strings and
    // tables and the sheet is gone by then too.
    return FitSheet(game, at_rest, false).rows();
}

} // namespace kt
