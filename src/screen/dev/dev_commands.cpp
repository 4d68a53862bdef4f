/*
 * Holds the commands of the console as plain functions with one signature, and
 * DevConsole::_register at the end puts them into the console's list under their names. A command
 * gets the words typed after its name, looks ids up in the game's tables, changes the state
 * directly and answers through print, print_ok or print_error. Commands that change goods, credits
 * or blueprints mostly end with save_goods(), so a new one of that sort has to think of it too.
 * Those that need the ship in space ask in_space first, and go_to refuses while the game is busy.
 */
#include <algorithm>

#include "data/production.h"
#include "engine/base/clock.h"
#include "engine/base/counted.h"
#include "engine/base/text.h"
#include "engine/scene/tree.h"
#include "engine/ui/rich_text.h"
#include "game/account.h"
#include "game/core/camera_rig.h"
#include "game/core/figures.h"
#include "game/core/jump_drive.h"
#include "game/game.h"
#include "game/industry.h"
#include "game/licenses.h"
#include "game/ore_prices.h"
#include "game/people/capsuleer_pilot.h"
#include "game/people/capsuleers.h"
#include "game/pilot.h"
#include "game/save_file.h"
#include "game/ship_orders.h"
#include "game/ships.h"
#include "game/sites/places.h"
#include "game/sites/site_beacon.h"
#include "game/sites/site_manager.h"
#include "game/star_system.h"
#include "game/stores.h"
#include "game/structures.h"
#include "game/structures/structure.h"
#include "game/travel.h"
#include "screen/dev/console_window.h"
#include "screen/dev/dev_console.h"
#include "screen/dev/typed_words.h"
#include "screen/hud.h"
#include "sim/nearest.h"
#include "sim/ship.h"

// What the console can do. They write the game's state as it stands, without the rules that bind a player.
namespace kt {

using Args = DevConsole::Args;

static constexpr std::string_view C_DIM = DevConsole::C_DIM, C_HEAD = DevConsole::C_HEAD;

// The console prints rich text, where square brackets start a tag. What was typed, and usages such
// as "[count]", must pass through here or they would be read as markup.
static std::string typed(std::string_view text) { return RichText::escape(text); }
static std::string credits_text(const SpaceGame& g) { return strf("Credits: %s CR", thousands(g.account.credits)); }

static std::string names_text(std::span<const std::string_view> names, std::string_view separator = ", ") {
    return joined(std::vector<std::string>(names.begin(), names.end()), separator);
}

// "on", "1" or "true"; without a word the other way round.
static bool switched(Args words, bool now) {
    // A word that is not one of the three means off, whatever the state was: "god yes" switches it
    // off.
    if (words.empty()) return !now;
    const std::string word = to_lower(words[0]);
    return word == "on" || word == "1" || word == "true";
}

// Prints the refusal itself, so a caller only has to return. Callers use g.player without a
// further check once this has passed.
static bool in_space(DevConsole& c, const SpaceGame& g) {
    if (!g.can_command()) c.print_error("Undock first (or wait for the current jump to finish).");
    return g.can_command();
}

// ---- the console itself

static void help(DevConsole& c, SpaceGame&, Args words) {
    if (!words.empty()) {
        const std::string name = to_lower(words[0]);
        // resolved() turns an alias into the name of its command, so "help" works for both.
        const auto found = c.commands.find(DevConsole::resolved(name));
        if (found == c.commands.end()) return c.print_error(strf("No command '%s'", typed(name)));
        return c.print(strf("[b]%s[/b]  %s", typed(found->second.usage), found->second.description));
    }
    c.print(strf("[color=%s][b]Commands[/b][/color]", C_HEAD));
    // Every command is a table of its own, so the columns line up only because the usage is padded
    // to 38 characters. The padding is done before escaping; the other way round, the escape
    // characters would count towards the width.
    for (const auto& [name, command] : c.commands) // what wraps stays in its column
        c.print(strf("[table=2][cell]  [b]%s[/b]  [/cell][cell][color=%s]%s[/color][/cell][/table]",
                     typed(strf("%-38s", command.usage)), C_DIM, command.description));
    std::vector<std::string> aliases;
    for (const auto& [name, command] : DevConsole::ALIASES) aliases.push_back(strf("%s=%s", name, command));
    c.print(strf("[color=%s]Aliases: %s[/color]", C_DIM, joined(aliases, ", ")));
    c.print(strf("[color=%s]Toggle with ` or F12 · Tab completes · Up/Down history[/color]", C_DIM));
}

static void clear(DevConsole& c, SpaceGame&, Args) { c.window->clear(); }

static void devmode(DevConsole& c, SpaceGame&, Args words) {
    c.set_dev_mode(switched(words, c.dev_mode()));
    c.print_ok(c.dev_mode() ? "Dev mode ON  (right-click items, ships or empty space for the Dev submenu)"
                            : "Dev mode OFF");
}

static void timescale(DevConsole& c, SpaceGame& g, Args words) {
    // No word and a word that is no number are treated alike: the current scale is shown and
    // nothing changes.
    const auto wanted = words.empty() ? std::nullopt : typed_number(words[0]);
    double& scale = g.tree()->time_scale;
    if (!wanted) return c.print(strf("Time scale: %.2f", scale));
    // The lower bound keeps the game from standing still: "timescale 0" gives 0.05, and 100 gives
    // 20.
    scale = std::clamp(*wanted, 0.05, 20.0);
    c.print_ok(strf("Time scale %.2f", scale));
}

static void save(DevConsole& c, SpaceGame& g, Args) {
    g.save();
    // finish() tells whether the write went well, so success is reported after it and not after
    // save(). While saving is off the answer is a failure, even if finish() has nothing to
    // complain of.
    if (g.save_file.finish() && !g.save_file.off) return c.print_ok("Saved.");
    c.print_error("The game could not be saved.");
}

// ---- credits and goods

static void money(DevConsole& c, SpaceGame& g, Args words) {
    if (words.empty()) return c.print(credits_text(g));
    const long long amount = DevConsole::parse_amount(words[0]);
    // Credits do not fall below zero: with 300 credits, "money -500" leaves 0. The answer still
    // names the amount that was typed, -500, not the 300 taken.
    g.account.credits = std::max(0LL, g.account.credits + amount);
    // thousands() writes the minus of a negative amount, so only the plus has to be added here.
    c.print_ok(strf("%s (%s%s)", credits_text(g), amount >= 0 ? "+" : "", thousands(amount)));
    g.save_goods();
}

static void setmoney(DevConsole& c, SpaceGame& g, Args words) {
    if (words.empty()) return c.print_error("Usage: setmoney <amount>");
    // A negative amount sets the credits to 0.
    g.account.credits = std::max(0LL, DevConsole::parse_amount(words[0]));
    c.print_ok(credits_text(g));
    g.save_goods();
}

// Gives the id of the row that matches the text, or an empty view if no table has one. The view
// points into the table and not at the typed text, so it stays good after the words are gone.
static std::string_view typed_item(std::string_view text) {
    std::string_view id;
    const auto in = [&](const auto& table) {
        const auto* row = typed_row(table, text);
        if (row) id = row->id;
        return row != nullptr;
    };
    // The chain stops at the first table with a match, so the order decides when a text would fit
    // rows in two of them: a module comes before an item, and a blueprint is last.
    in(GameData::MODULES) || in(GameData::AMMO) || in(GameData::DRONES) || in(GameData::ITEMS) || in(GameData::ORES) ||
        in(GameData::KITS) || in(Production::MATERIALS) || in(Production::blueprints());
    return id;
}

static void give(DevConsole& c, SpaceGame& g, Args words) {
    if (words.empty())
        return c.print_error(
            typed("Usage: give <item> [count] [cargo|hangar]   (see list modules / items / ores / kits)"));
    const std::string_view id = typed_item(words[0]);
    if (id.empty()) return c.print_error(strf("Unknown item '%s'", typed(words[0])));
    long long count = 1;
    // The default follows the ship: the hangar when docked, the hold in space.
    Store to = g.is_docked() ? Store::HANGAR : Store::HOLD;
    // The words may come in either order, "5 hangar" or "hangar 5". What names no store is taken
    // as the count, which is at least 1; of two stores or two counts the last one holds.
    for (const std::string& word : words.subspan(1)) {
        const std::string lower = to_lower(word);
        if (const Store named = from_text<Store>(lower); named != Store::NONE)
            to = named;
        else
            count = std::max(1LL, DevConsole::parse_amount(lower));
    }
    // A blueprint is unlocked and not stored, so count and store have no meaning for it and it
    // leaves before they are used.
    if (Production::is_blueprint(id)) {
        g.industry.unlock(id);
        c.print_ok(strf("Unlocked %s", GameData::item_name(id)));
        return g.save_goods();
    }
    // Kits go into the hold even if another store was typed, which is why this stands after the
    // loop.
    if (GameData::is_kit(id)) to = Store::HOLD;
    // The drone bay takes drones only; this must be refused before anything is added.
    if (to == Store::DRONES && !GameData::is_drone(id))
        return c.print_error(strf("%s is no drone", GameData::item_name(id)));
    // The hold keeps ore apart from other items, in two lists, while the hangar has one for both.
    // The ship's cargo space is not asked about.
    ItemCounts& hold = GameData::ORES.has(id) ? g.flown().cargo_ore : g.flown().cargo_items;
    (to == Store::HANGAR ? g.stores.hangar() : to == Store::DRONES ? g.flown().drones : hold)[id] += count;
    c.print_ok(strf("Gave %s x %s (%s)", thousands(count), GameData::item_name(id), text_of(to)));
    g.save_goods();
}

static void mats(DevConsole& c, SpaceGame& g, Args words) {
    const long long count = words.empty() ? 10000 : std::max(1LL, DevConsole::parse_amount(words[0]));
    // One component for 200 of a material: the default 10000 gives 50. Below 200 the division
    // yields 0, so it is raised to 1.
    const long long rare = std::max(1LL, count / 200);
    for (const MaterialDef& material : Production::MATERIALS) g.stores.hangar()[material.id] += count;
    for (const std::string_view component : Production::COMPONENTS) g.stores.hangar()[component] += rare;
    c.print_ok(strf("Gave %s of each material and %s of each component (hangar).", thousands(count), thousands(rare)));
    g.save_goods();
}

static void ship(DevConsole& c, SpaceGame& g, Args words) {
    if (words.empty()) return c.print_error(typed("Usage: ship <hull> [board]   (see list ships)"));
    const HullDef* hull = typed_row(GameData::SHIPS, words[0]);
    if (!hull) return c.print_error(strf("Unknown hull '%s'", typed(words[0])));
    // Refused before anything is added, because such a ship would not survive saving and loading.
    if (hull->npc)
        return c.print_error(
            strf("%s is an NPC hull; it would be dropped from the save. Use spawn to fight it.", hull->id));
    const OwnedShip& added = g.ships.add(hull->id);
    c.print_ok(strf("Added %s to your ship hangar", typed(Ships::label(added))));
    // The hull is already in the hangar at this point; boarding is an extra, and if it is refused
    // in space the ship is kept.
    if (words.size() > 1 && to_lower(words[1]) == "board") {
        if (g.is_docked())
            g.ships.board(added.uid);
        else
            c.print_error("Dock to board it.");
    }
    g.save_goods();
}

static void unlockships(DevConsole& c, SpaceGame& g, Args) {
    g.licenses.grant_all();
    c.print_ok(strf("Every ship license granted: all %d ship lines are unlocked", GameData::SHIP_LINES.size()));
}

template <class Row, class Label> static void print_rows(DevConsole& c, const Table<Row>& table,
                                                         std::string_view category, std::string_view filter,
                                                         const Label& label) {
    // The filter is held against the whole printed line, not just the id. "list ships npc"
    // therefore finds the NPC hulls, whose lines contain ", NPC". The category serves only as the
    // noun behind the count.
    int shown = 0;
    for (const Row& row : table) {
        const std::string text = label(row);
        if (!contains_ignoring_case(text, filter)) continue;
        c.print("  " + text);
        ++shown;
    }
    c.print(strf("[color=%s]%d %s[/color]", C_DIM, shown, category));
}

static void list(DevConsole& c, SpaceGame&, Args words) {
    const std::string category = words.empty() ? "" : to_lower(words[0]), filter = words.size() > 1 ? words[1] : "";
    // Works for any row with an id that item_name() knows. Ores, ships and systems have lines of
    // their own below.
    const auto item = [](const auto& row) { return strf("%s (%s)", row.id, GameData::item_name(row.id)); };
    const auto print = [&](const auto& table, const auto& label) { print_rows(c, table, category, filter, label); };
    if (category == "modules") return print(GameData::MODULES, item);
    if (category == "drones") return print(GameData::DRONES, item);
    if (category == "items") return print(GameData::ITEMS, item);
    if (category == "ores") return print(GameData::ORES, [](const OreDef& ore) { return std::string(ore.id); });
    if (category == "kits") return print(GameData::KITS, item);
    if (category == "ships")
        return print(GameData::SHIPS, [](const HullDef& hull) {
            return strf("%s (%s%s)", hull.id, hull.name, hull.npc ? strf(", NPC %s %s", hull.faction, hull.tier) : "");
        });
    if (category == "systems")
        return print(GameData::SYSTEMS, [](const SystemDef& system) {
            return strf("%s (%.1f, %s)", system.id, system.sec, GameData::region_name(system.region));
        });
    // Reached without a category as well as with an unknown one, since each known one has returned
    // by now.
    c.print_error(typed("Usage: list <modules|drones|items|ores|kits|ships|systems> [filter]"));
}

// ---- industry

static void jobs(DevConsole& c, SpaceGame& g, Args words) {
    if (!words.empty() && to_lower(words[0]) == "finish") {
        // Counted first, because delivering may take jobs off the list.
        const size_t count = g.industry.jobs.size();
        // An end of 0 lies in the past for any clock, so deliver_finished() regards every job as
        // done and hands over the goods in its usual way.
        for (IndustryJob& job : g.industry.jobs) job.end = 0;
        g.industry.deliver_finished();
        return c.print_ok(strf("Finished %d job(s).", count));
    }
    if (g.industry.jobs.empty()) c.print("No industry jobs running.");
    for (const IndustryJob& job : g.industry.jobs)
        c.print(strf("  #%d  %s x%d runs at %s  ·  %s left", job.uid, GameData::item_name(job.blueprint), job.runs,
                     job.place, duration(job.end - Clock::unix_time())));
}

static void bp(DevConsole& c, SpaceGame& g, Args words) {
    if (words.empty())
        return c.print(strf("%d blueprints unlocked: %s", g.industry.blueprints.size(),
                            joined(g.industry.blueprints_by_name(), ", ")));
    const auto& all = Production::blueprints();
    const std::string word = to_lower(words[0]);
    // "all" and "clear" are looked at before the table, so they cannot be used to name a
    // blueprint.
    if (word == "all") {
        for (const BlueprintDef& blueprint : all) g.industry.unlock(blueprint.id);
        c.print_ok(strf("Unlocked all %d blueprints.", all.size()));
    } else if (word == "clear") {
        g.industry.blueprints.clear();
        c.print_ok("Cleared every blueprint unlock.");
    } else {
        const BlueprintDef* found = typed_row(all, word);
        // The prefix may be left out: if "x" matches nothing, "bp_x" is tried.
        if (!found) found = typed_row(all, "bp_" + word);
        if (!found) return c.print_error(strf("Unknown blueprint '%s'", typed(words[0])));
        g.industry.unlock(found->id);
        c.print_ok(strf("Unlocked %s.", GameData::item_name(found->id)));
    }
    g.save_goods();
}

// ---- space

static void factions(DevConsole& c, SpaceGame&, Args) {
    for (const FactionDef& faction : GameData::FACTIONS) {
        std::vector<std::string_view> regions;
        for (const RegionDef& region : GameData::REGIONS)
            if (region.faction == faction.id) regions.push_back(region.name);
        c.print(strf("[color=%s][b]%s[/b][/color] (%s)  [color=%s]%s[/color]", C_HEAD, faction.id, faction.name, C_DIM,
                     names_text(regions)));
        // A tier in which the faction has no hulls gets no line.
        for (const std::string_view tier : DevConsole::TIERS)
            if (const auto hulls = GameData::faction_hulls(faction.id, tier); !hulls.empty())
                c.print(strf("    %-13s: %s", tier, names_text(hulls)));
    }
}

static void spawn(DevConsole& c, SpaceGame& g, Args words) {
    if (words.empty()) return c.print_error(typed("Usage: spawn <faction|hull> [tier] [count]   (see factions)"));
    // Asked before the other words are read, and it guarantees the ship whose position is used at
    // the end.
    if (!in_space(c, g)) return;
    const std::string subject = to_lower(words[0]);
    std::string tier;
    int count = 1;
    for (const std::string& typed_word : words.subspan(1)) {
        const std::string word = to_lower(typed_word);
        const auto number = typed_number(word);
        // Only whole numbers count as a number of ships; "2.5" falls through and ends as an
        // unknown argument. The clamp comes before the cast, so a huge number becomes 50 instead
        // of overflowing the int, and 0 becomes 1.
        if (number && *number == std::trunc(*number))
            count = static_cast<int>(std::clamp(*number, 1.0, 50.0));
        else if (std::ranges::find(DevConsole::TIERS, word) != std::end(DevConsole::TIERS))
            tier = word;
        else
            return c.print_error(strf("Unknown argument '%s' (tiers: %s)", typed(word), names_text(DevConsole::TIERS)));
    }

    std::vector<std::string_view> pool;
    // Hulls are looked up before factions, so a word that fits both means the hull. With a hull
    // the pool has that one entry and a typed tier has no effect; with a faction an empty tier
    // leaves the choice to faction_pool.
    if (const HullDef* hull = typed_row(GameData::SHIPS, subject)) {
        pool = {hull->id};
    } else if (const FactionDef* faction = typed_row(GameData::FACTIONS, subject)) {
        pool = DevConsole::faction_pool(faction->id, tier);
        // Must not go on with an empty pool, since there would be nothing to pick a hull from.
        if (pool.empty()) return c.print_error(strf("%s has no %s hulls", faction->id, tier));
    } else {
        std::vector<std::string_view> known;
        for (const FactionDef& row : GameData::FACTIONS) known.push_back(row.id);
        return c.print_error(strf("'%s' is not a faction or hull id. Factions: %s", typed(subject), names_text(known)));
    }
    const auto names = c.spawn_at(pool, count, g.player->position(), g.player->radius + 600, 600);
    c.print_ok(strf("Spawned %d: %s", count, joined(names, ", ")));
}

static void killall(DevConsole& c, SpaceGame& g, Args words) {
    constexpr double UNITS_IN_KM = 100;
    const auto range = words.empty() ? std::nullopt : typed_number(words[0]);
    // Null when the player has no living ship. The damage then has no author, and the range is not
    // applied, as there is no place to measure it from.
    Ship* killer = ok(g.player) ? g.player.get() : nullptr;
    int hit = 0;
    for (SpaceObject* object : g.star_system.objects()) {
        Ship* pirate = object->as_ship();
        // Dead ships can still be among the objects; they are skipped so that they are neither hit
        // again nor counted.
        if (!ok(pirate) || pirate->dead || pirate->faction != ShipFaction::PIRATE) continue;
        // The range is typed in kilometres and positions are in units: "killall 5" spares what is
        // more than 500 units away.
        if (range && killer && distance(pirate->position(), killer->position()) > *range * UNITS_IN_KM) continue;
        // Death goes through ordinary damage, far more than any ship can bear, with the player as
        // its source. That is what brings the bounties and wrecks; removing the ships would not.
        pirate->take_damage({1e12, killer});
        ++hit;
    }
    c.print_ok(strf("Destroyed %s", counted(hit, "hostile")));
}

// The map is sorted by its words, so the parts come in alphabetical order.
static std::string counts_text(const std::map<std::string_view, int>& counts) {
    std::vector<std::string> parts;
    for (const auto& [word, count] : counts) parts.push_back(strf("%s %d", word, count));
    return joined(parts, ", ");
}

static std::string ore_market_text(const OrePrices& market) {
    std::vector<std::string> parts;
    for (const auto& [region, factors] : market.factors())
        for (const auto& [ore, factor] : factors) parts.push_back(strf("%s %s %.3f", region, ore, factor));
    // No factors at all means that no price differs from the catalogue.
    return parts.empty() ? "as in the catalogue" : joined(parts, ", ");
}

static void pilots(DevConsole& c, SpaceGame& g, Args words) {
    const Capsuleers& all = *g.capsuleers;
    if (!words.empty() && to_lower(words[0]) == "here") {
        const auto here = all.in_system(g.pilot.system);
        if (here.empty()) c.print("No pilots here.");
        // The entire line is escaped, because it starts with the corporation's id in square
        // brackets and would otherwise be read as a tag.
        for (const CapsuleerPilot* pilot : here)
            c.print(typed(strf("  [%s] %s  ·  %s %s  ·  %s%s", pilot->corp->id, pilot->name, text_of(pilot->role),
                               pilot->ship->name, text_of(pilot->state), pilot->live ? "  ·  LIVE" : "")));
        return;
    }
    std::map<std::string_view, int> states, roles;
    // One pass fills both counts; a word that is met for the first time starts at 0.
    for (const auto& pilot : all.pilots) ++states[text_of(pilot->state)], ++roles[text_of(pilot->role)];
    c.print(strf("%d pilots, %d live here. States %s. Roles %s", all.pilots.size(), all.live_ships().size(),
                 counts_text(states), counts_text(roles)));
    const auto counts = all.counts_by_system();
    // Copied into a vector so that it can be sorted by count instead of by system. The sort is
    // stable, so systems with equal counts keep the order they came in.
    std::vector<std::pair<std::string, int>> busiest(counts.begin(), counts.end());
    std::ranges::stable_sort(busiest, std::greater(), &std::pair<std::string, int>::second);
    // The size is taken into account because resize() would otherwise fill a shorter list up to
    // eight with empty names.
    busiest.resize(std::min<size_t>(busiest.size(), 8));
    std::vector<std::string> names;
    for (const auto& [system, count] : busiest) names.push_back(strf("%s %d", system, count));
    c.print(strf("Busiest: %s", joined(names, ", ")));
    c.print(strf("Ore market: %s", ore_market_text(g.ore_prices)));
}

static void god_mode(DevConsole& c, SpaceGame&, Args words) {
    // Only the flag is changed here; it is kept in the console and lasts until it is switched
    // again.
    c.god = switched(words, c.god);
    c.print_ok(strf("God mode %s", c.god ? "ON" : "OFF"));
}

static void repair(DevConsole& c, SpaceGame& g, Args) {
    Ship* ship = g.player;
    if (!ship) return;
    ship->make_whole();
    c.print_ok("Ship fully repaired");
    // While docked the station's windows may show the ship's state, so they are told to refresh.
    if (g.is_docked()) g.events.station_changed();
}

static void reveal(DevConsole& c, SpaceGame& g, Args) {
    int found = 0;
    for (const auto& site : g.sites->site_list(g.pilot.system)) {
        // Sites that were never hidden or are already scanned are left alone, so a second "reveal"
        // finds 0 and makes no second beacon.
        if (!site->hidden || site->scanned) continue;
        site->scanned = true;
        // The result is stored under the site's uid with the site's own position, seen from above,
        // so there is no error in it as there could be in a guess.
        g.sites->results[site->uid] = {1, SiteManager::from_above(site->pos), 0};
        g.sites->make_beacon(site);
        ++found;
    }
    // Called once after the loop and not for every site, and also when nothing was found.
    g.sites->scan_changed();
    c.print_ok(strf("Revealed %s in %s", counted(found, "signature"), g.pilot.system));
}

static void anchor(DevConsole& c, SpaceGame& g, Args) {
    // One second in the past, so that a comparison with the present finds the time already over.
    const double then = Clock::unix_time() - 1;
    int early = 0;
    for (StructureRecord& record : g.structures.records) {
        // What is online already keeps its time and is not counted.
        if (record.online_at <= then) continue;
        record.online_at = then;
        ++early;
    }
    // The records cover the saved structures, while those in the current system also exist as
    // objects with a time of their own. Both have to be changed, or the object would go on waiting
    // until it is built anew. The smaller time is kept, so none is moved later.
    for (SpaceObject* object : g.star_system.objects())
        if (auto* structure = object->as<Structure>()) structure->online_at = std::min(structure->online_at, then);
    g.save();
    c.print_ok(strf("%s brought online", counted(early, "structure")));
}

static void dock(DevConsole& c, SpaceGame& g, Args) {
    if (!in_space(c, g)) return;
    // Without a limit on the distance. Stations that would refuse the ship are left out of the
    // search, so a farther one that accepts it is chosen instead of failing at the nearest.
    SpaceObject* station = nearest(*g.player, HUGE_VAL, g.star_system.objects(), [](const SpaceObject* object) {
        return ok(object) && object->kind == ObjectKind::STATION && !Structures::dock_refusal(*object);
    });
    if (!station) return c.print_error("No dockable station in this system");
    g.travel.dock(*station);
    c.print_ok(strf("Docked at %s", station->display_name));
}

// ---- to another system

// The longest run of leading words that names a system; `words` keeps the rest.
static const SystemDef* typed_system(Args& words) {
    // Starts with all the words and drops one from the end each time, because names may have
    // spaces and a station may follow. If "a b" is a system, "a b c" fails with three words,
    // matches with two and leaves "c". Longest first also lets "a b" win over a system called just
    // "a". Without a match `words` stays as it was.
    for (size_t count = words.size(); count > 0; --count) {
        const SystemDef* system = typed_row(GameData::SYSTEMS, joined(words.first(count), " "));
        if (!system) continue;
        words = words.subspan(count);
        return system;
    }
    return nullptr;
}

// Any part of the station's name will do, in either case, and the first match is taken. Without a
// text or a match it is the first station of the system, so a misspelt name does not stop the
// journey; null if the system has none.
static SpaceObject* typed_station(SpaceGame& g, std::string_view text) {
    if (!text.empty())
        for (SpaceObject* object : g.star_system.objects())
            if (object->kind == ObjectKind::STATION && contains_ignoring_case(object->display_name, text))
                return object;
    return g.star_system.first(ObjectKind::STATION);
}

static void put_in_space(SpaceGame& g, const SpaceObject& place) {
    // The ship is brought into space first and placed afterwards, so that the position set here is
    // the one that stays.
    g.travel.into_space();
    g.player->set_position(beside(place));
    // The distance grows with the hull: a radius of 10 gives 110.
    g.camera_rig->set_distance(11 * g.player->radius);
}

static void go_to(DevConsole& c, SpaceGame& g, Args words) {
    if (words.empty()) return c.print_error(typed("Usage: goto <system> [station]   (see list systems)"));
    if (g.busy()) return c.print_error("Busy (jumping or respawning)");
    // A copy, since typed_system shortens what it is given and the error below quotes everything
    // that was typed.
    Args rest = words;
    const SystemDef* system = typed_system(rest);
    if (!system) return c.print_error(strf("Unknown system '%s'", typed(joined(words, " "))));

    // From here to enter() everything tied to the old system is ended: a jump under way, running
    // modules, the waiting order and the autopilot. It has to happen before the change, as they
    // may refer to objects that do not outlast it. All refusals stand above, so a mistyped name
    // disturbs nothing.
    g.jump->cancel();
    if (Ship* ship = ok(g.player) ? g.player.get() : nullptr) {
        g.travel.calm_ship();
        for (ModuleState& module : ship->modules) ship->switch_off(module);
    }
    g.ship_orders.pending = {};
    g.travel.autopilot = false;
    g.star_system.enter(system->id);
    // After enter(), since the route has to start from the new system.
    g.travel.renew_route();

    SpaceObject* station = typed_station(g, joined(rest, " "));
    // Docks if the ship is docked or if words for a station were typed, so naming one also docks a
    // ship that was in space. A station that refuses it is still used below, as the place to
    // appear beside.
    if ((g.is_docked() || !rest.empty()) && station && !Structures::dock_refusal(*station)) {
        g.travel.dock(*station, false);
        return c.print_ok(strf("Teleported to %s, docked at %s", system->id, station->display_name));
    }
    // A system without a station has the ship appear at a gate. With neither, it is not moved and
    // the answer says "nothing".
    const SpaceObject* place = station ? station : g.star_system.first(ObjectKind::GATE);
    if (ok(g.player) && place) put_in_space(g, *place);
    g.save();
    c.print_ok(strf("Teleported to %s, in space near %s", system->id, place ? place->display_name : "nothing"));
}

// ---- the list

void DevConsole::_register() {
    // To add a command, write a function with this signature and give it a row here; usage and
    // description are what "help" prints. Usages are written plainly, with their brackets, and
    // escaped only when printed.
    static constexpr struct {
        std::string_view name;
        void (*run)(DevConsole&, SpaceGame&, Args);
        std::string_view usage, description;
    } COMMANDS[] = {
        {"help", help, "help [command]", "List commands, or show one command's usage"},
        {"clear", clear, "clear", "Clear the console"},
        {"money", money, "money <amount>", "Add credits (negative removes). Accepts 250k, 5m, 1b"},
        {"setmoney", setmoney, "setmoney <amount>", "Set credits to an exact amount"},
        {"spawn", spawn, "spawn <faction|hull> [tier] [count]",
         "Spawn hostile NPCs next to you. e.g. spawn hive cruiser 3, spawn syndicate boss, spawn freebooters"},
        {"factions", factions, "factions", "List pirate factions and their hulls by tier"},
        {"give", give, "give <item> [count] [cargo|hangar|drones]",
         "Give a module, item, ore or anchoring kit (ignores cargo space). Default: hangar when docked, cargo in "
         "space"},
        {"ship", ship, "ship <hull> [board]", "Add a player hull to your ship hangar; add 'board' to fly it (docked)"},
        {"list", list, "list <modules|drones|items|ores|kits|ships|systems> [filter]",
         "List ids you can use with give/ship/goto"},
        {"goto", go_to, "goto <system> [station]",
         "Teleport to a system: docked at its first station if you were docked, else in space"},
        {"god", god_mode, "god [on|off]", "Toggle invulnerability for your ship"},
        {"repair", repair, "repair", "Refill shield, armor, hull and capacitor"},
        {"reveal", reveal, "reveal", "Scan down every hidden signature in this system"},
        {"unlockships", unlockships, "unlockships",
         "Grant every ship line license, so every hull can be bought and flown"},
        {"anchor", anchor, "anchor", "Bring every anchoring structure online right now"},
        {"killall", killall, "killall [range_km]",
         "Destroy hostile NPCs (everywhere in the system, or within range_km). You get the bounties and wrecks"},
        {"dock", dock, "dock", "Dock instantly at the nearest station or online structure"},
        {"timescale", timescale, "timescale <x>", "Game speed multiplier (1 = normal, 0.25 slow-mo, 4 fast)"},
        {"save", save, "save", "Save the game now"},
        {"jobs", jobs, "jobs [finish]", "List industry jobs, or finish them all right now"},
        {"bp", bp, "bp <blueprint|all|clear>", "Unlock a blueprint (or every one), or clear all unlocks"},
        {"mats", mats, "mats [count]", "Give every refined material and salvage component (default 10000 / 50)"},
        {"pilots", pilots, "pilots [here]", "AI capsuleer summary, or list the pilots in this system"},
        {"devmode", devmode, "devmode [on|off]",
         "Toggle dev mode: a Dev submenu in right-click menus (spawn items, ships, NPCs)"},
    };
    // The lambda keeps its own copy of the function pointer and reaches the game through `this`,
    // so the commands may run only as long as the console exists.
    for (const auto& row : COMMANDS)
        add_command(
            row.name, [this, run = row.run](Args words) { run(*this, game, words); }, row.usage, row.description);
}

} // namespace kt
