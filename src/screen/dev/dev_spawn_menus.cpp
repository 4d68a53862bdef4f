/*
 * Builds the entries that put something at a point in space: NPC ships, single hulls, items or the
 * player's own ship. _add_point stores the place and a distance around it in _at and _ring.
 * Entries read these members when chosen, so they belong to the menu built last. The submenus sort
 * hulls by faction and tier or by category, and spawn_hostiles leaves the creation to the console
 * and reports the names it returns.
 */
#include "engine/base/text.h"
#include "engine/ui/popup_menu.h"
#include "game/game.h"
#include "game/travel.h"
#include "screen/context_menu.h"
#include "screen/dev/catalogue.h"
#include "screen/dev/dev_console.h"
#include "screen/dev/dev_menu.h"
#include "screen/dev/item_picker.h"
#include "screen/hud.h"
#include "sim/ship.h"

// What the developer's submenu puts at a point in space.
namespace kt {

void DevMenu::spawn_hostiles(std::span<const std::string_view> pool, int count, const Vec3& at, double ring) {
    // A pool can be empty, and command can be lost while the menu is open. In both cases nothing
    // happens.
    if (!game.can_command() || pool.empty()) return;
    const auto names = console->spawn_at(pool, count, at, ring, count > 1 ? 300 : 0);
    _done(strf("Spawned %d: %s", names.size(), joined(names, ", ")));
}

// Callers must have asked can_command() first, as the player's ship is used here without a test.
void DevMenu::_move_ship(const Vec3& to) {
    game.travel.calm_ship();
    game.player->set_position(to);
}

void DevMenu::_add_point(PopupMenu& menu, SpaceObject* object, const Vec3& at) {
    const bool own = object == game.player;
    _at = at;
    // Measured from the object's centre, so its radius is added: a radius of 40 gives 640 around
    // the player's own ship and 240 around anything else. Empty space has nothing to keep clear of
    // and gets 0.
    _ring = own ? object->radius + 600 : object ? object->radius + 200 : 0;
    // Null for empty space, for the player's own ship and for things that are not ships, so one
    // test rules out all three.
    if (Ship* ship = object && !own ? object->as_ship() : nullptr; ship && !ship->dead) {
        _object_item(menu, strf("Destroy %s", ship->display_name), *ship, [this](SpaceObject& target) {
            Ship& ship = *target.as_ship();
            if (!ship.dead) ship.take_damage({1e12, ok(game.player) ? game.player.get() : nullptr});
        });
        menu.add_separator();
    }
    _add_pirates(_hud->menu->add_submenu("Spawn NPC here", &menu));
    _add_hulls(_hud->menu->add_submenu("Spawn ship here", &menu));
    PopupMenu& items = _hud->menu->add_submenu("Spawn item", &menu);
    add_entry(items, "Search all items...", [this] { picker->open_items(); });
    items.add_separator();
    for (const ItemCategory& category : ITEM_CATS)
        add_entry(items, strf("%s...", category.label), [this, key = category.key] { picker->open_items(key); });
    // For an object, _add_object has its own teleport entry, which keeps a distance.
    if (object) return;
    add_entry(menu, "Move my ship here", [this] {
        if (!game.can_command()) return;
        _move_ship(_at);
        _done("Moved your ship");
    });
}

// Each id must be a hull in GameData::SHIPS, since the sort reads the name through the pointer.
// Hulls of the same name keep the order they came in.
static std::vector<const HullDef*> rows_of(const std::vector<std::string_view>& hulls) {
    std::vector<const HullDef*> rows;
    for (const std::string_view id : hulls) rows.push_back(GameData::SHIPS.find(id));
    std::ranges::stable_sort(rows, {}, &HullDef::name);
    return rows;
}

// Each entry spawns one.
void DevMenu::_add_ships(PopupMenu& menu, const std::vector<const HullDef*>& hulls) {
    Entries entries;
    // The pool is a span of one over the hull's own id. It is made when the entry is chosen, so
    // the hull must outlive the menu, as those in GameData::SHIPS do.
    for (const HullDef* hull : hulls)
        entries.emplace_back(hull->name, [this, hull] { _spawn_here({&hull->id, 1}, 1); });
    _add_entries(menu, std::move(entries));
}

void DevMenu::_add_pools(PopupMenu& menu, std::string_view faction, std::string_view tier,
                         std::initializer_list<int> counts) {
    // An empty tier gives the entries for the whole faction. The pool is looked up only when an
    // entry is chosen; until then faction and tier are mere views, so their text must outlive the
    // menu.
    for (const int count : counts)
        add_entry(menu, tier.empty() ? strf("Random mix x%d", count) : strf("Random %s x%d", tier, count),
                  [this, faction, tier, count] { _spawn_here(DevConsole::faction_pool(faction, tier), count); });
    menu.add_separator();
}

void DevMenu::_add_pirates(PopupMenu& menu) {
    for (const FactionDef& faction : GameData::FACTIONS) {
        PopupMenu& ships = _hud->menu->add_submenu(faction.name, &menu);
        _add_pools(ships, faction.id, "", {1, 3, 5});
        for (const std::string_view tier : DevConsole::TIERS) {
            const auto hulls = GameData::faction_hulls(faction.id, tier);
            // Not every faction has hulls in every tier, and a tier without any gets no submenu.
            if (hulls.empty()) continue;
            PopupMenu& among = _hud->menu->add_submenu(capitalized(tier), &ships);
            _add_pools(among, faction.id, tier, {1, 3});
            _add_ships(among, rows_of(hulls));
        }
    }
}

void DevMenu::_add_hulls(PopupMenu& menu) {
    using Category = std::pair<std::string_view, std::vector<const HullDef*>>;
    // Collected on the first call and kept for all later menus, leaving out categories without
    // hulls. It would not notice hulls added to GameData afterwards.
    static const std::vector<Category> CATEGORIES = [] {
        std::vector<Category> found;
        for (const std::string_view category : GameData::SHIP_CATEGORIES)
            if (const auto hulls = GameData::ships_in_category(category); !hulls.empty())
                found.emplace_back(category, rows_of(hulls));
        return found;
    }();
    add_entry(menu, "Search hulls...", [this] { picker->open_hulls(_at); });
    menu.add_separator();
    for (const auto& [category, hulls] : CATEGORIES) _add_ships(_hud->menu->add_submenu(category, &menu), hulls);
}

} // namespace kt
