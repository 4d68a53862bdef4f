#pragma once

#include "engine/app.h"
#include "engine/scene/tree.h"
#include "game/core/game.h"
#include "screen/keys/controls.h"
#include "tests/engine/base/temp_folder.h"
#include "tests/game/begin.h"

namespace kt {

// A whole game without a window, as on a first start, in a user folder of its own.
struct InGame {
    InGame() {
        app.services().add<Controls>();
        app.tree().change_scene([] { return std::make_unique<SpaceGame>(); });
        app.step();
        game = SpaceGame::instance;
        begin(*game);
        for (int i = 0; i < 4; ++i) app.step();
    }

    TempFolder folder;
    App app{{.mode = App::Mode::HEADLESS}};
    SpaceGame* game;
};

} // namespace kt
