#pragma once

#include <string_view>

#include "engine/ui/control.h"
#include "screen/phone/phone_layout.h"
#include "screen/phone/phone_settings.h"

namespace kt {

class Button;
class Hud;
class PhoneBar;
class PhoneHud;
class PhoneSheets;
class PhoneWindows;
class SpaceGame;
class ViewBox;

// The game in one hand, upright and played with a thumb: what the program runs on a phone. The game itself is the same;
// it stands in an inner view above a bar with everything that a finger has to reach.
class PhoneShell : public Control {
public:
    PhoneShell();
    ~PhoneShell() override;

    static bool wanted(); // on a phone, and with the argument "--phone" everywhere

    SpaceGame* inner_game = nullptr;
    Hud* hud() const; // of that game
    PhoneSettings settings;
    ViewBox* box = nullptr; // shows the game
    PhoneBar* bar = nullptr;
    PhoneSheets* sheets = nullptr;
    PhoneWindows* windows = nullptr;

    const PhoneLayout& layout() const { return _layout; }
    void lay_out(); // for the window's size as it is now
    void put_on_bar(Control& panel) const; // across the whole screen, as high as its content
    void set_ui_scale(double scale);
    void toggle_panel(std::string_view key); // of the HUD
    void light_tab();
    bool is_covered() const; // by a screen of the game that fills its view and has a title and buttons of its own
    // Closes what lies on top: a menu or dialog, a sheet, a window. With nothing open it deselects.
    void go_back();

protected:
    void ready() override;
    void update(double delta) override;
    void input(InputEvent& event, InputStage stage) override;

private:
    void _add_interface();
    void _show_overview_button();

    PhoneLayout _layout;
    Control* _interface = nullptr; // everything but the game
    Button* _overview_button = nullptr;
    PhoneHud* _adapted = nullptr;
    double _refresh_in = 0; // seconds
    bool _paused = false;
};

} // namespace kt
