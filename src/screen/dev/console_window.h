#pragma once

#include "engine/ui/control.h"
#include "screen/dev/command_line.h"

namespace kt {

class Button;
class CheatMenu;
class DevConsole;
class Hud;
class Panel;
class RichText;
class Row;
class TextField;

// The console as it lies over the game: a log, a command line and buttons that cheat. The keys ` and F12 open and close
// it before any window hears of them, and so does a small button that is always there.
class ConsoleWindow : public Control {
public:
    ConsoleWindow(DevConsole& console, Hud& hud);

    static constexpr int LAYER = 100; // above the HUD and all its windows
    static constexpr Key KEYS[] = {Key::GRAVE, Key::F12}; // no action of the game can have them
    Button* opener; // the small button

    void toggle();
    bool is_open() const;
    void take_keys(); // what is typed from now on goes into the command line
    void clear(); // the log

protected:
    void input(InputEvent& event, InputStage stage) override;

private:
    void _build_log(Row& row);
    bool _is_typed(const InputEvent& key) const; // a key of the console that is meant for a text
    void _submit(std::string_view typed);
    void _complete();
    void _recall(int step);

    DevConsole& _console;
    Panel* _panel;
    Row* _content;
    CheatMenu* _cheats = nullptr; // made when the console first opens
    RichText* _log = nullptr;
    TextField* _line = nullptr;
    LineHistory _history;
};

} // namespace kt
