#pragma once

#include <array>
#include <string>
#include <vector>

#include "engine/ui/box.h"
#include "game/core/weapon_groups.h"

namespace kt {

class Button;
class Hud;

// Sets up the weapon groups of the flown ship: a row of buttons for each weapon.
class GroupPanel : public Column {
public:
    static constexpr std::array<Color, WeaponGroups::COUNT> COLORS{
        {{1.0, 0.55, 0.3}, {0.4, 0.8, 1.0}, {0.55, 1.0, 0.5}, {1.0, 0.85, 0.35}}};

    explicit GroupPanel(Hud& hud);

protected:
    void update(double delta) override;

private:
    struct Weapon {
        int slot;
        std::array<Button*, WeaponGroups::COUNT + 1> buttons; // by group
    };
    void _rebuild();
    void _add_weapon(Weapon& weapon);
    void _show_groups();

    Hud& _hud;
    int _ship = 0; // uid of the ship that is listed
    std::vector<std::string> _fit; // and its modules
    std::vector<Weapon> _weapons;
};

} // namespace kt
