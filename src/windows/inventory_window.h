#pragma once

#include <string_view>

#include "engine/ui/panel.h"

namespace kt {

class Hud;

// The player's goods and ships: hold, drone bay, hangars here and elsewhere.
class InventoryWindow : public Panel {
public:
    // Until there is something in it, nobody offers it.
    static constexpr bool BUILT = false;
    explicit InventoryWindow(Hud& hud) : _hud(hud) { hide(); }

    void open(bool /* on */) {}
    void refresh(bool /* force */ = false) {} // unforced only when something changed
    // The menu of a stack. `in_pane`: opened in this window, not from a list elsewhere.
    void item_menu(std::string_view /* container */, std::string_view /* id */, long long /* count */,
                   bool /* in_pane */) {}

private:
    Hud& _hud;
};

} // namespace kt
