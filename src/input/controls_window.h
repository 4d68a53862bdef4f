#pragma once

#include <string>
#include <string_view>

#include "engine/scene/node.h"

namespace kt {

class Button;
class Column;
class Hud;
class Label;
class Panel;
class Row;
class TabBar;
enum class Key : int;
struct ActionEvent;

// The window in which the player puts every action on other keys and buttons.
class ControlsWindow : public Node {
public:
    explicit ControlsWindow(Hud& hud);

    Panel* win;
    void toggle();
    void _set_tab(bool pad); // or keys

protected:
    void input(InputEvent& event, InputStage stage) override;

private:
    // The binding that waits for a key or button.
    struct Capture {
        std::string action;
        int slot = 0;
        Ref<Button> button;
        explicit operator bool() const { return !action.empty(); }
    };

    void _build_head(Column& body);
    void _rebuild();
    void _add_heading(std::string_view text);
    void _add_row(std::string_view label, const std::string& action, int slots);
    void _add_slot(Row& row, const std::string& action, int slot, const ActionEvent* bound);
    void _press_slot(const std::string& action, int slot, Button& button);
    void _cancel();
    void _capture_mouse(InputEvent& event);
    void _capture_pad(InputEvent& event);
    void _capture_key(InputEvent& event);
    void _bind(InputEvent& event, const ActionEvent& binding);
    bool _may_change(const std::string& action, int slot, const ActionEvent* to = nullptr); // null clears it
    std::string _hint() const;

    Hud& _hud;
    TabBar* _tabs;
    Label* _status;
    Column* _list;
    bool _pad = false;
    Capture _capture;
    Key _modifier{}; // held alone: it is bound when it is let go
};

} // namespace kt
