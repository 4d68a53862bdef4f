#pragma once

#include "engine/ui/box.h"

namespace kt {

class CheckBox;
class DevConsole;

// Buttons that run what could be typed as well: the log shows each as a command.
class CheatMenu : public Column {
public:
    explicit CheatMenu(DevConsole& console);

    static constexpr double WIDTH = 520; // at least

protected:
    void update(double delta) override;

private:
    void _run(const std::string& line);
    Row& _section(std::string_view title);
    void _add(Row& row, std::string_view text, std::string line);
    void _add(Row& row, std::string_view text, std::function<std::string()> line);
    CheckBox& _add_switch(Node& parent, std::string_view text, std::string_view command, bool on);
    void _add_credits();
    void _add_enemies();
    void _add_items();
    void _add_ships();
    void _add_systems();
    void _add_world();

    DevConsole& _console;
    CheckBox *_dev_mode, *_god;
};

} // namespace kt
