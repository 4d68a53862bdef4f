/*
 * Wraps a GroupPanel in a scroll area, so the window itself needs no refresh code.
 */
#include "screen/windows/weapon_groups_window.h"

#include "engine/ui/scroll.h"
#include "screen/core/widgets.h"
#include "screen/windows/group_panel.h"

namespace kt {

WeaponGroupsWindow::WeaponGroupsWindow(Hud& hud) : Window(hud) {
    add_scroll_area(body, {240, 160}).add<GroupPanel>(hud);
}

} // namespace kt
