#pragma once

#include <array>
#include <string_view>
#include <vector>

#include "engine/ui/panel.h"

namespace kt {

class Button;
class Label;
class PhoneGauges;
class PhoneModules;
class PhoneShell;

// The speed that the next press of the speed button sets, both as fractions.
double next_speed(double fraction);

// Along the bottom of a phone's screen, where the thumb is: how the ship does, its speed, what is selected, its modules
// and the tabs of the sheets.
class PhoneBar : public Panel {
public:
    explicit PhoneBar(PhoneShell& shell);

    PhoneModules* modules = nullptr;
    void light_tab(std::string_view open); // the tab of the open sheet
    void refresh_texts(); // now and then
    void refresh_pictures(); // each frame; draws only what has changed

protected:
    void ready() override;

private:
    void _add_status(Node& parent);
    void _add_tabs(Node& parent);
    void _cycle_speed();
    void _menu_selected();

    PhoneShell& _shell;
    PhoneGauges* _gauges = nullptr;
    Button* _speed = nullptr;
    Label *_name = nullptr, *_place = nullptr;
    std::vector<Button*> _tabs; // in the order of the sheets
};

// Shield, armor, hull and capacitor of the flown ship, with its menu.
class PhoneGauges : public Control {
public:
    explicit PhoneGauges(PhoneShell& shell);
    void refresh();

protected:
    void draw(Canvas& canvas) override;

private:
    struct Gauge {
        int percent = 0;
        double length = 0; // of the filled part, in whole pixels
        bool low = false;
        bool operator==(const Gauge&) const = default;
    };

    PhoneShell& _shell;
    std::array<Gauge, 4> _gauges;
};

} // namespace kt
