#pragma once

#include <vector>

#include "engine/scene/node.h"

namespace kt {

class Control;
class PhoneShell;

// Fits the HUD of the game to a phone: larger texts, the overview at the top, and only the panels that the player wants.
class PhoneHud : public Node {
public:
    explicit PhoneHud(PhoneShell& shell);

    void place();
    void apply_panels(); // each frame: what the player has hidden stays hidden, whatever the game shows
    void tidy_up(); // for somebody who has never played on this phone

protected:
    void ready() override;

private:
    void _enlarge_all(Node& node); // with all below
    double _place_panels(double top); // returns where they end
    void _place_messages(double top, double foot, double floor);
    void _place_picture(double from, double to); // what is free of panels

    PhoneShell& _shell;
    std::vector<Ref<Control>> _entered; // in this frame, and may be too small
};

} // namespace kt
