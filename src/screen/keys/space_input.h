#pragma once

#include "engine/scene/node.h"

namespace kt {

class Hud;
class SpaceGame;

// Events that no window took: the mouse over open space, and the keys of the player's actions.
class SpaceInput : public Node {
public:
    explicit SpaceInput(Hud& hud);

protected:
    void input(InputEvent& event, InputStage stage) override;

private:
    void _on_button(InputEvent& event);
    void _on_motion(const InputEvent& event);
    void _on_left_click(const Vec2& at, bool ctrl);
    void _on_double_click(const Vec2& at);
    uint64_t _thing_at(const Vec2& at) const; // 0 in open space

    Hud& _hud;
    SpaceGame& _game;
    Vec2 _press_pos{0};
    uint64_t _pressed_on = 0;
    bool _left_down = false, _right_down = false, _dragged = false;
    bool _hasty = false; // the press may turn the camera, but clicks nothing
};

} // namespace kt
