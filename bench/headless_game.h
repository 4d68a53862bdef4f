#pragma once

#include "engine/app.h"
#include "engine/scene/tree.h"
#include "game/game.h"
#include "screen/hud.h"
#include "screen/whole_game.h"
#include "tests/engine/base/temp_folder.h"
#include "tests/game/fly.h"
#include "tests/screen/begin.h"

namespace kt {

// A whole game without a window, as on a first start, in a user folder of its own.
struct HeadlessGame {
    explicit HeadlessGame(const Vec2& screen = {1280, 800}) : app({.mode = App::Mode::HEADLESS, .size = screen}) {
        start_whole_game(app);
        app.step();
        game = SpaceGame::instance;
        begin(*game);
        for (int i = 0; i < 4; ++i) app.step();
    }

    Hud& hud() const { return *Hud::instance; }

    TempFolder folder;
    App app;
    SpaceGame* game;
};

} // namespace kt
