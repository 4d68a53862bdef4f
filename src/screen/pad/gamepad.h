#pragma once

#include <map>
#include <span>
#include <string_view>

#include "engine/scene/actions.h"
#include "engine/scene/node.h"

namespace kt {

class Hud;
class PadCursor;
class PadFocus;
class PadMenu;
class PadScreen;
class PadShip;
class ScreenFit;
class SpaceGame;
class View;

// Playing with a gamepad, beside mouse and keyboard: a service that hears every event before the windows do. It counts
// from the first button or push of a stick, and ends with the next key or the next move of the mouse.
//
// A pressed button goes to the first that has a use for it: an open menu or dialog, a held trigger with its module slots
// (PadShip), the virtual cursor (PadCursor), the control that has the focus (PadFocus), and at last the ship.
class Gamepad : public Node {
public:
    // `handheld`: the interface is laid out for a small screen; see `ScreenFit`.
    explicit Gamepad(bool handheld = false);
    ~Gamepad() override;
    static Gamepad* instance; // null where nobody made one

    static inline bool active = false; // a pad is what the player used last
    void set_active(bool on);

    PadShip* ship;
    PadFocus* focus;
    PadCursor* cursor;
    PadMenu* menu;
    PadScreen* screen;
    ScreenFit* fit;

    static SpaceGame* game(); // null until one runs and has its HUD
    static Hud& hud(); // of that game
    static View& game_view(); // in which it is shown

    static constexpr int OWN_DEVICE = -2; // of the mouse events that the layer makes

    // What a pad can do, under names of its own: the player may put any of it on another button.
    struct PadAction {
        std::string_view name;
        ActionEvent event; // what triggers it at first, on any pad
        double dead_zone = 0.5;
    };
    static const std::span<const PadAction> BUTTONS; // a pressed button belongs to the first that it matches
    static const std::span<const PadAction> AXES;
    static void make_actions(); // those that don't exist yet

protected:
    void update(double delta) override;
    void input(InputEvent& event, InputStage stage) override;

private:
    void _follow_device(const InputEvent& event);
    bool _press(std::string_view action); // false leaves it to the toolkit
    bool _release(std::string_view action);
    static const PadAction* _action_of(const InputEvent& event); // of a button; null for none
    void _follow_axis(InputEvent event);
    void _use_sticks(double delta);

    std::map<PadAxis, double> _pushed; // which way each axis is held like a button: -1 or 1, else 0
};

} // namespace kt
