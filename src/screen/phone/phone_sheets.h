#pragma once

#include <array>
#include <map>
#include <string>
#include <string_view>

#include "engine/ui/panel.h"

namespace kt {

class Button;
class Column;
class Label;
class PhoneShell;

// Four sheets of large buttons that slide out above the bar, one at a time.
class PhoneSheets : public Panel {
public:
    struct Tab {
        std::string_view id, label;
        bool stays_open; // after one of its buttons
    };
    static constexpr std::array<Tab, 4> TABS{
        {{"fly", "Fly", false}, {"combat", "Combat", true}, {"windows", "Windows", false}, {"more", "More", true}}};

    explicit PhoneSheets(PhoneShell& shell);

    static std::string way_to(std::string_view action); // "Fly > Approach"; nothing where no button leads

    const Tab* open() const { return _open; } // null when none is
    void toggle(std::string_view id);
    void close();
    void close_unless_staying(); // after a button, or a touch beside it
    void fit(); // on top of the bar
    void refresh();

protected:
    void ready() override;

private:
    void _add_buttons(Column& sheet, std::string_view id);
    void _add_panel_buttons(Column& sheet);

    PhoneShell& _shell;
    const Tab* _open = nullptr;
    Label* _title = nullptr;
    std::array<Column*, TABS.size()> _sheets{};
    Button* _dock = nullptr;
    std::map<std::string_view, Button*> _panels; // that show and hide panels of the HUD
};

} // namespace kt
