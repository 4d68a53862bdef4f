/*
 * Pictures the inventory window in each of the window sizes, in a new game every time. The steps
 * build on each other: stock goes into the hold and the hangar, then come goods and a ship
 * elsewhere, more ships here, a crowded hangar, and last the undocked ship. A step moved or left
 * out therefore changes the pictures after it.
 */
#include "data/production.h"
#include "engine/base/text.h"
#include "engine/ui/tab_bar.h"
#include "gallery/in_game.h"
#include "game/save_file.h"
#include "game/ships.h"
#include "game/stores.h"
#include "game/travel.h"
#include "screen/windows/inventory_window.h"

namespace kt {

// Assigns whole maps, so whatever the new game had in hold and hangar is gone. The ore table must
// have at least four rows.
static void fill_stores(SpaceGame& game) {
    game.flown().cargo_ore = {{"Ferrite", 1800}, {std::string(GameData::ORES.rows()[3].id), 120}};
    game.flown().cargo_items = {
        {"salvaged_alloy", 3}, {"syndicate_insignia", 1}, {"hive_heart", 1}, {"encrypted_databank", 2}};
    game.stores.hangar() = {{"pulse_laser_2", 1},    {"shield_booster_1", 2}, {"damage_amp_1", 1},
                            {"warp_rig_1", 1},       {"Lumenite", 400},       {"armor_plate_1", 3},
                            {"miner_2", 1},          {"warlord_core", 1},     {"veil_lance", 1},
                            {"probe_launcher_1", 1}, {"fb_autocannon", 2},    {"hierarch_relic", 1},
                            {"deadspace_plate", 1},  {"drone_light_1", 5},    {"salvaged_alloy", 40}};
}

static void draw_inventory(Gallery& gallery) {
    for (const auto& [width, height, name] : WINDOW_SIZES) {
        const InGame in(gallery, width, height);
        SpaceGame& game = in.game();
        InventoryWindow& window = in.hud().window<InventoryWindow>();
        const auto save = [&](std::string_view what, double seconds = 0.15) {
            in.save(strf("inventory_%s_%s", what, name), seconds);
        };
        game.save_file.off = true; // the next one starts anew
        fill_stores(game);
        in.hud().window<InventoryWindow>().toggle();
        save("docked");
        window.selection.select_all("hangar");
        save("selection");

        const StationKey far = station_key("Brannoch", "Brannoch Smugglers' Den");
        game.stores.hangar_at(far) = game.stores.hangar();
        game.ships.add("talon", {}, far);
        window.hangar_tabs->set_current(InventoryWindow::OTHER_STATIONS);
        save("elsewhere");
        OwnedShip& hauler = game.ships.add("mule");
        game.ships.rename(hauler.uid, "Old Faithful of the Outer Rim");
        for (const char* hull : {"talon", "mattock", "wren"}) game.ships.add(hull);
        window.hangar_tabs->set_current(InventoryWindow::SHIP_HANGAR);
        save("ships");

        window.hangar_tabs->set_current(InventoryWindow::ITEM_HANGAR);
        // Amounts from 1 to 17 that depend on nothing but the price, so they repeat on the next
        // run: a price of 100 leaves 15 and gives 16.
        for (const ModuleDef& module : GameData::MODULES) game.stores.hangar()[module.id] = module.price % 17 + 1;
        // Blueprints only fill up to 300 kinds; if the modules already reach that, none is added.
        for (const auto& blueprint : Production::blueprints())
            if (game.stores.hangar().size() < 300) game.stores.hangar()[blueprint.id] = 1;
        save("full", 0.5);
        game.travel.undock();
        save("space", 0.7);
    }
}

// Its constructor enters the topic in the list that main searches, so no other place has to name
// it.
static const GalleryTopic INVENTORY{"inventory", "what the player owns, in tiles", draw_inventory};

} // namespace kt
