#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/node.h"

namespace kt {

class Gamepad;
class PopupMenu;

// The menu behind Start: everything that has no button of its own.
class PadMenu : public Node {
public:
    explicit PadMenu(Gamepad& pad) : _pad(pad) {}

    void open();
    void open_windows(); // the window bar, with the focus on its first entry
    // Where the menu has what a key does, "{@gp_menu} Undock"; empty where it hasn't.
    static std::string way_to(std::string_view action);

private:
    void _add(std::string_view text, std::function<void()> run);
    void _add_windows();
    void _add_station();
    void _add_flight();
    void _add_options();

    Gamepad& _pad;
    Ref<PopupMenu> _menu; // of the HUD that is there now
    std::vector<std::function<void()>> _actions; // by the ids of the entries
};

} // namespace kt
