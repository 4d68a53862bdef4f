#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "data/vocab.h"
#include "engine/scene/node.h"

namespace kt {

class SpaceGame;

// Flying, fighting and walking through stations with a pad, while no window has the focus.
class PadShip : public Node {
public:
    // Which slots the eight buttons work while triggers are held; none without a trigger.
    static std::optional<Slot> slots_held(bool left, bool right);
    static std::optional<Slot> slots_held(); // now

    // What one of the eight buttons does with those slots: a weapon group, counted from 1, or the module in a slot.
    struct Chord {
        int group = 0;
        int slot = -1; // below 0 for nothing
    };
    static Chord chord(SpaceGame& game, Slot type, int button);

    bool press_chord(std::string_view action); // true also where no module answers: the ship must not do something else
    void press(std::string_view action);
    bool release_shoulder(std::string_view action); // selects, unless something was done with it held
    void release(); // forgets what is held

    void steer(const Vec2& stick, double delta);
    void look(const Vec2& stick, double delta); // turns the camera; with a shoulder held it zooms

private:
    struct Shoulder {
        std::string action;
        bool used; // something else was done while it was held
    };

    bool _use_shoulders(); // false when none is held
    void _walk(std::string_view action);
    void _confirm();
    void _order(std::string_view direction);
    void _cycle_selection(int step);
    void _open_menu();

    std::vector<Shoulder> _held;
    Vec3 _sent{0}; // the last direction that the ship was given
    double _resend_in = 0; // seconds
    bool _was_refused = false; // during this push of the stick
};

} // namespace kt
