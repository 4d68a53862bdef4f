/*
 * Puts the weapon group panel into a window, inside a scrolling body of 240 by 160.
 */
#include "screen/hud/weapon_groups_window.h"

#include "engine/ui/scroll.h"
#include "screen/hud/group_panel.h"
#include "screen/hud/widgets.h"

namespace kt {

WeaponGroupsWindow::WeaponGroupsWindow(Hud& hud) : Window(hud) { _scroll_area(body, {240, 160}).add<GroupPanel>(hud); }

} // namespace kt
