#pragma once

#include <string>
#include <string_view>

#include "screen/core/window.h"

namespace kt {

class Button;
class TabBar;
enum class Key : int;
struct ActionEvent;

// Where the player puts every action on other keys and buttons.
class ControlsWindow : public Window {
public:
    explicit ControlsWindow(Hud& hud);

    void refresh() override;
    void set_tab(bool pad); // or keys

protected:
    void input(InputEvent& event, InputStage stage) override;

private:
    // The binding that waits for a key or button.
    struct Capture {
        std::string action;
        int slot = 0;
        Ref<Button> button;
        explicit operator bool() const { return !action.empty(); }
        bool is_for(std::string_view other, int place) const { return action == other && slot == place; }
    };

    void _build_tabs();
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
    void _show_hint();

    TabBar* _tabs;
    Label* _status;
    std::string _hint; // which the status says when there is nothing else to tell
    Column* _list;
    bool _pad = false;
    Capture _capture;
    Key _modifier{}; // held alone: it is bound when it is let go
};

} // namespace kt
