/*
 * Puts the game and its screen together and makes them the current scene. The screen is not built
 * with the game but when the game reports that it is built, because its parts are placed behind
 * nodes of the game that must exist by then. First screens wait for a later event, when play has
 * begun.
 */
#include "screen/whole_game.h"

#include "engine/app.h"
#include "game/core/camera_rig.h"
#include "game/fleet/drones.h"
#include "game/game.h"
#include "game/sites/site_manager.h"
#include "screen/dev/autotest.h"
#include "screen/dev/dev_console.h"
#include "screen/dev/raid_command.h"
#include "screen/first_screens.h"
#include "screen/hud.h"
#include "screen/hud/dps_meter.h"
#include "screen/hud/tactical_overlay.h"
#include "screen/keys/controls.h"
#include "screen/keys/space_input.h"
#include "screen/pad/gamepad.h"
#include "screen/phone/phone_shell.h"
#include "screen/quit_dialog.h"
#include "screen/station/station_interior.h"
#include "screen/windows/combat_log.h"

namespace kt {

// Updates, input and drawing follow the order of the tree: each part stands behind what it shows.
template <class Part, class Shown> static Part& add_behind(Node& sibling, Shown& shown) {
    // The reference is taken before the pointer is moved away. The sibling must already have a
    // parent, and of two parts put behind the same sibling the later one stands nearer to it.
    auto made = std::make_unique<Part>(shown);
    Part& part = *made;
    sibling.parent()->add_node(std::move(made), sibling.index() + 1);
    return part;
}

// The Hud comes first since the other parts are given it. From the tactical overlay on, each part
// is placed behind the one made just before, so changing these lines changes the order of drawing
// and input.
static void add_screen(SpaceGame& game) {
    Hud& hud = add_behind<Hud>(*game.camera_rig, game);
    game.add_node(std::make_unique<SpaceInput>(hud), 0); // the last to hear of a key
    hud.console = &add_behind<DevConsole>(*game.sites, hud);
    hud.tactical = &add_behind<TacticalOverlay>(*game.drones, hud);
    hud.dps_meter = &add_behind<DPSMeter>(*hud.tactical, hud);
    hud.combat_log = &add_behind<CombatLog>(*hud.dps_meter, hud);
    hud.interior = &add_behind<StationInterior>(*hud.combat_log, hud);
    add_raid_command(*hud.console, *game.raids);

    App::instance()->close_asked.connect(&hud, [&hud] { ask_to_quit(hud); });
    game.events.begun.connect(&hud, [&hud](bool loaded) {
        show_first_screens(hud, loaded);
        if (App::instance()->has_argument("--autotest")) hud.game->add<Autotest>(hud);
    });
}

std::unique_ptr<SpaceGame> whole_game() {
    auto game = std::make_unique<SpaceGame>();
    // Captures the game itself and not the local pointer, which is gone once this function has
    // returned.
    game->events.built.connect(game.get(), [&game = *game] { add_screen(game); });
    return game;
}

void start_whole_game(App& app, bool handheld) {
    // Those of an earlier game serve the next one, too.
    if (!Gamepad::instance) app.services().add<Gamepad>(handheld);
    if (!Controls::instance) app.services().add<Controls>();
    // The scene is made inside the function passed on, which picks the phone's shell or the bare
    // game when it is called.
    app.tree().change_scene([]() -> std::unique_ptr<Node> {
        if (PhoneShell::wanted()) return std::make_unique<PhoneShell>();
        return whole_game();
    });
}

} // namespace kt
