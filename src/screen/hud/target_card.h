#pragma once

#include <vector>

#include "data/vocab.h"
#include "engine/ui/panel.h"

namespace kt {

class Flow;
class Hud;
class Label;
class ProgressBar;
class Ship;
class SpaceObject;
struct ModuleDef;

// One locked object, or one that is being locked: how far away it is, how it fares, and all that acts on it. A click
// aims at it.
class TargetCard : public Panel {
public:
    TargetCard(Hud& hud, SpaceObject& object, double width);

    void refresh(const Ship& player); // the object is there

private:
    // What its badges tell, in whole numbers: they are made anew when one of those changes.
    struct Badges {
        int ramp = 0; // per cent
        int corrosion = 0, any_corrosion = 0, regen = 0; // stacks; the first are those of the player
        std::vector<std::pair<EwarEffect, int>> ewar; // per cent
        std::vector<const ModuleDef*> modules; // of the player, at work on it

        bool operator==(const Badges&) const = default;
    };
    static Badges _badges_of(const Ship& player, const Ship& target);
    void _show_badges(const Ship& player, const Ship& target);
    void _mark_active(bool on);
    void _on_press(InputEvent& event);

    Hud& _hud;
    Ref<SpaceObject> _object;
    Color _color;
    bool _active = false;
    Label* _distance;
    std::vector<ProgressBar*> _bars; // shield, armor and hull, or the ore that is left
    Flow* _badge_area = nullptr; // ships only
    Badges _badges;
};

} // namespace kt
