#pragma once

#include <string>
#include <vector>

#include "data/vocab.h"
#include "engine/scene/node.h"

namespace kt {

class Canvas;
class Control;
class Gamepad;
class Panel;
class RichText;
class SpaceGame;

// What only players with a pad see: a frame around the focus, the cursor, which buttons do what, and the module slots
// while a trigger is held.
class PadScreen : public Node {
public:
    explicit PadScreen(Gamepad& pad);

    void refresh(); // draws what has changed
    static std::string slots_text(SpaceGame& game, Slot type);

protected:
    void ready() override;

private:
    struct Marks {
        Rect focus;
        Vec2 cursor{0};
        bool points = false, held = false;
        bool operator==(const Marks&) const = default;
    };

    Marks _marks_now() const;
    void _draw(Canvas& canvas) const;
    void _write_hint();
    void _place_hint();
    void _show_slots();

    Gamepad& _pad;
    Control* _overlay;
    RichText* _hint;
    Panel* _slots;
    RichText* _slots_label;
    Marks _marks;
    bool _selects = true; // and locks: not at a station, nor in the overview, where the same buttons do something else
    std::vector<Rect> _taken; // by what the hint must not cover
    std::string _slots_text;
};

} // namespace kt
