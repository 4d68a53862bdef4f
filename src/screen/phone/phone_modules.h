#pragma once

#include <string>
#include <vector>

#include "engine/ui/scroll.h"

namespace kt {

class ModuleButton;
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
    std::vector<ModuleButton*> _buttons;
};

} // namespace kt
