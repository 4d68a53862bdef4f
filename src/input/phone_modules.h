#pragma once

#include <string>
#include <vector>

#include "data/vocab.h"
#include "engine/ui/button.h"
#include "engine/ui/scroll.h"

namespace kt {

class PhoneModule;
class PhoneShell;
class Row;
class SpaceGame;
struct ModuleDef;

// The buttons of the flown ship's modules, in a strip that scrolls sideways. It is hidden while there are none.
class PhoneModules : public Scroll {
public:
    explicit PhoneModules(PhoneShell& shell);

    void refresh(); // now and then; makes buttons anew only for another ship, fit or grouping
    void refresh_pictures();
    // By which the settings know the flown ship: every character numbers their ships from 1.
    static std::string ship_key(const SpaceGame& game);

protected:
    void ready() override;

private:
    struct Contents { // what the buttons were made for
        uint64_t ship = 0;
        std::vector<const ModuleDef*> fit;
        std::vector<int> groups; // by slot
        bool operator==(const Contents&) const = default;
    };
    void _group_weapons();
    Contents _contents();
    void _rebuild();

    PhoneShell& _shell;
    Row* _row = nullptr;
    Contents _shown;
    std::vector<PhoneModule*> _buttons;
};

// Switches a module, or a group of weapons, and shows how it works.
class PhoneModule : public Button {
public:
    PhoneModule(SpaceGame& game, std::vector<int> slots, int group, const Color& color); // without a group: 0
    void refresh();

protected:
    void draw(Canvas& canvas) override;

private:
    struct Face {
        bool fitted = false, active = false;
        long long charges = -1; // below 0: it burns none
        double cycle = 0; // length of the bar, in whole units
        bool operator==(const Face&) const = default;
    };
    Face _read() const;

    SpaceGame& _game;
    std::vector<int> _slots;
    int _group;
    Color _color;
    WeaponType _charge = WeaponType::NONE;
    Face _face;
};

} // namespace kt
