#pragma once

#include <string>

namespace kt {

class DevConsole;
class DevMenu;
class PopupMenu;
class SpaceGame;
struct Mission;

// Cheats for what menus outside of space are about. They go into the "Dev" submenu through `DevSubject::build`.
void add_pilot_cheats(PopupMenu& menu, DevMenu& dev, SpaceGame& game, int pilot);
void print_pilot(DevMenu& dev, const SpaceGame& game, int pilot); // the record in the save, to the console
void teleport_to_fight(DevConsole& console, SpaceGame& game, int mission); // in space beside its beacon
void add_mission_cheats(PopupMenu& menu, DevMenu& dev, SpaceGame& game, int mission);
void add_offer_cheats(PopupMenu& menu, DevMenu& dev, SpaceGame& game, const Mission& offer);
void add_order_cheats(PopupMenu& menu, DevMenu& dev, SpaceGame& game, long long order);
void add_goods_cheats(PopupMenu& menu, DevMenu& dev, SpaceGame& game, const std::string& item); // on the order market

} // namespace kt
