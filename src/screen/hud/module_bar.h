#pragma once

#include <array>
#include <vector>

#include "data/vocab.h"
#include "engine/ui/box.h"
#include "game/core/weapon_groups.h"

namespace kt {

class Hud;
class ModuleButton;

// The modules of the flown ship, a row for each sort of slot. Those of a weapon group share one button. Passive ones in
// low slots are small pictures, not buttons.
class ModuleBar : public Column {
public:
    explicit ModuleBar(Hud& hud);

    void rebuild(); // after a change of the ship or its fit
    void follow_groups(); // the same, if the weapon groups have changed
    void refresh(); // each frame
    const std::vector<ModuleButton*>& buttons() const { return _buttons; }

private:
    struct Groups {
        int ship = 0; // uid
        std::array<std::vector<int>, WeaponGroups::COUNT> slots;
        bool operator==(const Groups&) const = default;
    };
    Groups _groups_now() const;
    Row& _add_row(Slot type);
    void _add_module(Row& row, int slot, std::string key, double size);
    void _add_group(Row& row, int group);
    void _add_chip(Row& row, int slot);

    Hud& _hud;
    std::vector<ModuleButton*> _buttons;
    Groups _groups;
};

} // namespace kt
