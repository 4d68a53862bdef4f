#pragma once

#include <string_view>

#include "engine/ui/control.h"
#include "hud/message_colors.h"

namespace kt {

class Column;
class ColorRect;
class Neocom;
class SpaceGame;
class SpaceObject;

// What the player sees over space, and the one road by which every part of the game tells them something.
class Hud : public Control {
public:
    static constexpr Color C_HOSTILE{1.0, 0.32, 0.26}, C_NEUTRAL{0.85, 0.9, 0.95}, C_ACCENT{0.45, 0.8, 0.95},
        C_GOLD{1.0, 0.85, 0.4}, C_DIM{0.6, 0.68, 0.74};

    Hud();

    SpaceGame* game = nullptr; // set before it enters the tree
    Column* msg_box = nullptr; // the feed, its newest line last
    ColorRect* fade_rect = nullptr;
    Neocom* neocom = nullptr;

    // A line in the feed. It may hold "{@action}" and "{#glyph}" for pictures of keys; only then is the rest markup.
    void msg(std::string_view text, const Color& color = MsgColor::NEUTRAL);
    Signal<std::string_view, const Color&> said; // every message, as it was given
    // Black over everything, to this opacity; `co_await` waits for its end. The next fade ends this one.
    Tween fade(double alpha, double seconds);

    // Until the windows stand, these do nothing.
    void show_station(bool) {}
    void refresh_station() {}
    void refresh_inventory() {}
    void rebuild_modules() {}
    void pilot_changed() {}
    bool close_windows() { return false; } // whether any was open
    void toggle_cargo() {}
    void toggle_map() {}
    void toggle_help() {}
    SpaceObject* pick(const Vec2&) const { return nullptr; } // what is drawn there
    void show_context(SpaceObject&, const Vec2&) {}
    void show_space_menu(const Vec2&) {}

protected:
    void ready() override;

private:
    Control& _msg_rich(std::string_view text);

    Tween _fade;
};

} // namespace kt
