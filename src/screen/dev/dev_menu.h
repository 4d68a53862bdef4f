#pragma once

#include <functional>
#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/ui/control.h"

namespace kt {

class DevConsole;
class Hud;
class ItemPicker;
class Landmark;
class PopupMenu;
class Ship;
class SpaceGame;
class SpaceObject;
struct DevSubject;
struct HullDef;

// The "Dev" submenu of context menus: cheats for whatever the menu is about. Others add entries of their own through
// `DevSubject::build`. Sources: dev_menu, dev_object_menus (things in space), dev_spawn_menus (points in space).
class DevMenu : public Control {
public:
    explicit DevMenu(DevConsole& console);

    DevConsole* console;
    ItemPicker* picker;
    static constexpr int MAX_FLAT = 24, CHUNK = 20; // longer lists are cut into submenus of this many entries

    void add_dev_submenu(Hud& hud, std::string_view title, const DevSubject& subject);
    // An entry runs perhaps much later: hold things in space weakly, and test again what made it possible.
    void add_entry(PopupMenu& menu, std::string_view text, std::function<void()> run, bool enabled = true);

    // Asks for a whole number, at least 1.
    void ask(std::string_view question, long long count, std::function<void(long long)> then);
    // Hostile ships of these hulls, if the player is in space to meet them. A single one without a ring stands exactly
    // there.
    void spawn_hostiles(std::span<const std::string_view> pool, int count, const Vec3& at, double ring);

private:
    void _run(PopupMenu& menu, std::string_view text, std::string line, bool enabled = true);
    void _done(std::string_view text); // in the log
    using Entries = std::vector<std::pair<std::string, std::function<void()>>>;
    void _add_entries(PopupMenu& menu, Entries entries);
    void _add_item(PopupMenu& menu, const std::string& id);
    void _add_hull(PopupMenu& menu, const HullDef& hull);
    void _add_stock(PopupMenu& menu, const std::string& id);
    bool _at_market() const;
    void _add_system(PopupMenu& menu, const std::string& system);
    void _add_general(PopupMenu& menu);

    // dev_object_menus.cpp
    using Act = std::function<void(SpaceObject&)>;
    void _object_item(PopupMenu& menu, std::string_view text, SpaceObject& object, Act act, bool enabled = true);
    void _add_object(PopupMenu& menu, SpaceObject& object);
    void _add_rock(PopupMenu& menu, SpaceObject& rock);
    void _add_wreck(PopupMenu& menu, SpaceObject& wreck);
    void _add_landmark(PopupMenu& menu, Landmark& landmark);
    void _add_site(PopupMenu& menu, SpaceObject& beacon);
    void _add_ship(PopupMenu& menu, Ship& ship);

    // dev_spawn_menus.cpp
    void _add_point(PopupMenu& menu, SpaceObject* object, const Vec3& at);
    void _add_pirates(PopupMenu& menu);
    void _add_hulls(PopupMenu& menu);
    void _add_ships(PopupMenu& menu, const std::vector<const HullDef*>& hulls);
    void _add_pools(PopupMenu& menu, std::string_view faction, std::string_view tier,
                    std::initializer_list<int> counts);
    void _spawn_here(std::span<const std::string_view> pool, int count) { spawn_hostiles(pool, count, _at, _ring); }
    void _move_ship(const Vec3& to);

    SpaceGame& game;
    Hud* _hud = nullptr;
    // Where the open menu puts ships.
    Vec3 _at{0};
    double _ring = 0;
};

} // namespace kt
