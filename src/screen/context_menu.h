#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/ui/popup_menu.h"
#include "sim/refusal.h"

namespace kt {

class DevMenu;
class Hud;
class SpaceObject;

// What an open menu is about, for the developer's submenu. Whoever builds the menu fills in what there is.
struct DevSubject {
    Ref<SpaceObject> object;
    std::optional<Vec3> pos;
    std::string item; // or a hull
    std::string system;
    std::function<void(PopupMenu& submenu, DevMenu& menu)> build; // adds entries of its own
};

// What a right click offers: the one menu of the HUD. It is begun, filled and popped up. Callbacks run once chosen,
// perhaps much later: they hold ids or weak references.
//
//     hud.menu->begin(drone.display_name);
//     hud.menu->add_item("Return to drone bay", [&drones, id] { drones.recall(id); });
//     hud.menu->add_info([&hud, id] { hud.info_page().show_item(id); });
//     hud.menu->popup();
class ContextMenu : public PopupMenu {
public:
    explicit ContextMenu(Hud& hud);

    void begin(std::string_view heading = "");
    void add_separator(); // never first, doubled or last
    // The key in a text like "Stop ship {@stop}" becomes the entry's icon.
    void add_item(std::string_view text, std::function<void()> run, bool enabled = true);
    void add_item(PopupMenu& submenu, std::string_view text, std::function<void()> run, bool enabled = true);
    // Greyed out when it is refused, with the reason as its tooltip.
    void offer(std::string_view text, const Refusal& refusal, std::function<void()> run);
    PopupMenu& add_submenu(std::string_view label, PopupMenu* under = nullptr); // under another submenu
    // "Show Info" and what goes with it: preview, comparison, market. `show` writes an `info_page()` and changes nothing
    // else; it runs more than once.
    void add_info(std::function<void()> show);
    void popup(std::optional<Vec2> at = {}); // at the pointer; not at all without an entry

    std::string title;
    DevSubject subject; // set after `begin`
    std::vector<std::function<void()>> actions; // by the ids of the entries
    void run(int id);

private:
    Hud& _hud;
};

} // namespace kt
