#pragma once

#include "engine/base/clock.h"
#include "engine/scene/tree.h"
#include "engine/ui/view.h"
#include "gallery/gallery.h"
#include "game/game.h"
#include "screen/hud.h"
#include "screen/pad/gamepad.h"
#include "screen/whole_game.h"
#include "tests/game/fly.h"
#include "tests/screen/begin.h"

namespace kt {

// A whole game as on a first start, past what asks who plays.
inline void start_game(Gallery& gallery, bool handheld = false) {
    start_whole_game(gallery.app, handheld);
    if (!handheld) Gamepad::instance->remove(); // nothing in these pictures speaks of a pad
    gallery.run(0.1);
    begin(*SpaceGame::instance);
}

// That game, docked in Halcyon, for pictures of what the player sees in it.
struct InGame {
    InGame(Gallery& gallery, int width, int height, bool handheld = false) : gallery(gallery) {
        gallery.resize(width, height);
        if (Node* stage = gallery.app.view().find("stage")) stage->remove(); // its lights would shine on
        gallery.app.view().root().remove_children();
        start_game(gallery, handheld);
        gallery.run(0.5);
    }
    ~InGame() {
        gallery.app.tree().change_scene([] { return std::make_unique<Node>(); }), gallery.run(0.1);
    }
    InGame(const InGame&) = delete;

    SpaceGame& game() const { return *SpaceGame::instance; }
    Hud& hud() const { return *Hud::instance; }
    void save(std::string_view name, double seconds = 0.7) const { // after this time
        gallery.run(seconds);
        gallery.save(name);
    }

    Gallery& gallery;
};

// The sizes in which every window has to look good.
inline constexpr struct {
    int width, height;
    const char* name;
} WINDOW_SIZES[] = {{1280, 800, "800"}, {1920, 1080, "1080"}};

} // namespace kt
