/*
 * Lists the actions with their bindings and lets the player replace, clear or reset them. Pressing
 * a slot stores it in _capture; from then on input passes events to the handler for mouse, pad or
 * keys, and _bind hands the result to Controls. The list is rebuilt from Controls and _capture, so
 * a changed state shows after renew and refresh. _cancel ends a waiting capture and comes before
 * steps that would leave it pointing at an outdated slot or tab.
 */
#include "screen/windows/controls_window.h"

#include <algorithm>

#include "engine/base/text.h"
#include "engine/scene/input.h"
#include "engine/ui/box.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "engine/ui/scroll.h"
#include "engine/ui/tab_bar.h"
#include "screen/core/widgets.h"
#include "screen/dev/console_window.h"
#include "screen/keys/controls.h"
#include "screen/pad/gamepad.h"

namespace kt {

static constexpr Vec2 SLOT_SIZE{170, 32}, PHONE_SLOT{110, 32};
static constexpr double PHONE_NAME = 80; // least width
static constexpr double KEY_HEIGHT = 24, HEADING_HEIGHT = 26;
static constexpr double PUSHED = 0.7; // how far a stick has to go to be bound

// What a pad's button does in windows, where its name speaks of space only.
static constexpr std::pair<std::string_view, std::string_view> IN_WINDOWS[] = {
    {"gp_up", "in windows: up"},
    {"gp_right", "in windows: right"},
    {"gp_down", "in windows: down"},
    {"gp_left", "in windows: left"},
};

ControlsWindow::ControlsWindow(Hud& hud) : Window(hud) {
    body.gap = 8;
    _build_tabs();
    _status = &add_label(body, "", 13, C_DIM);
    _status->set_wrap(Wrap::WORDS);
    _list = &add_scroll_area(body).add<Column>(3);

    listen(InputStage::CAPTURE);
    Controls::instance->changed.connect(this, [this] {
        // Only the standing hint is worded anew; a message such as "Taken off" stays until
        // something else replaces it.
        if (_status->text() == _hint) _show_hint(); // in the words for what the player holds now
        renew();
    });
    shown_changed.connect(this, [this](bool on) {
        // A hidden window must not keep waiting, or the capture would still be open when it is
        // shown again.
        if (!on) _cancel();
    });
    const InputDevice device = Controls::instance->device();
    // Comes last because set_tab writes to _status and so needs the widgets made above.
    set_tab(device != InputDevice::KEYS && device != InputDevice::TOUCH);
}

void ControlsWindow::_build_tabs() {
    auto& row = body.add<Row>(6);
    _tabs = &add_tab_bar(row, {"Keyboard", "Controller"});
    _tabs->expand = true;
    _tabs->changed.connect(this, [this](int tab) { set_tab(tab == 1); });
    add_costly_button(row, "Reset all to defaults", [this] {
        // The cancel may put the hint back, so the message is set after it.
        _cancel();
        Controls::instance->reset_all();
        _status->set_text("Every control is back to its default.");
    });
}

void ControlsWindow::_show_hint() {
    _hint = Controls::instance->worded(
        strf("Click a binding, then press the new %s. Right-click a binding to clear it.", _pad ? "button" : "key"));
    _status->set_text(_hint);
}

void ControlsWindow::set_tab(bool pad) {
    if (_tabs->current() != (pad ? 1 : 0)) return _tabs->set_current(pad ? 1 : 0); // which comes back here
    // Ends the capture while _pad still names the tab it belongs to. The hint is then written
    // again for the new tab.
    _cancel();
    _pad = pad;
    _show_hint();
    renew();
}

// ---- the list

void ControlsWindow::refresh() {
    if (!changed()) return;
    // This removes the slot buttons as well. If one of them is waiting, _add_slot points _capture
    // at its successor.
    _list->remove_children();
    if (_pad) {
        _add_heading("Controller buttons");
        for (const PadActionDef& action : Controls::PAD_ACTIONS) _add_row(action.text, std::string(action.name), 1);
        return;
    }
    std::string_view category;
    for (const ActionDef& action : Controls::ACTIONS) {
        // Headings appear when the category changes from one action to the next, so actions of one
        // category have to stand together in the table.
        if (action.category != category) _add_heading(category = action.category);
        _add_row(action.label, Controls::action(action.id), 2);
    }
}

void ControlsWindow::_add_heading(std::string_view text) {
    Label& heading = add_label(*_list, to_upper(text), 12, C_ACCENT);
    heading.set_custom_minimum({0, HEADING_HEIGHT});
    heading.set_text_align(Align::BEGIN, Align::END);
}

void ControlsWindow::_add_row(std::string_view label, const std::string& action, int slots) {
    auto& row = _list->add<Row>(6);
    row.name = action;
    Label& name = add_label(row, label);
    name.expand = true;
    if (on_phone) {
        name.set_wrap(Wrap::WORDS);
        name.set_custom_minimum({PHONE_NAME, 0});
    } else {
        name.set_overflow(Overflow::ELLIPSIS);
    }
    for (const auto& [button, there] : IN_WINDOWS)
        if (button == action) add_label(row, there, 13, C_DIM);
    const Controls& controls = *Controls::instance;
    const std::vector<ActionEvent> bound = _pad ? controls.pad_events(action) : controls.key_events(action);
    // Slots beyond the bound events get null and read "unbound". The pointers lead into the local
    // list and are used just while the slot is built; the handlers keep action and slot instead.
    for (int slot = 0; slot < slots; ++slot)
        _add_slot(row, action, slot, slot < std::ssize(bound) ? &bound[static_cast<size_t>(slot)] : nullptr);
    Button& reset = add_costly_button(row, "Reset", [this, action] {
        _cancel();
        Controls::instance->reset(action);
    });
    reset.set_disabled(controls.is_default(action));
}

void ControlsWindow::_add_slot(Row& row, const std::string& action, int slot, const ActionEvent* bound) {
    auto& button = row.add<Button>();
    button.focus_mode = FocusMode::NONE;
    button.set_custom_minimum(on_phone ? PHONE_SLOT : SLOT_SIZE);
    if (_capture.is_for(action, slot)) {
        // The list may have been rebuilt since the press, and _capture_mouse needs the button that
        // is on screen now.
        _capture.button = &button;
        button.set_text(_pad ? "press a button..." : "press a key...");
    } else if (bound) {
        const KeyPicture picture = Controls::instance->event_texture(*bound, KEY_HEIGHT);
        button.set_icon(picture.image, picture.size);
        button.set_tooltip("Click to change, right-click to clear");
    } else {
        button.set_text("unbound");
        button.set_look(ColorItem::TEXT, C_DIM);
    }
    button.pressed.connect(this, [this, action, slot, &button] { _press_slot(action, slot, button); });
    on_right_click(button, [this, action, slot] {
        _cancel();
        if (_may_change(action, slot)) Controls::instance->unbind(action, slot);
    });
}

// Without a button that confirms, players who hold only a pad could press nothing any more, not even here.
bool ControlsWindow::_may_change(const std::string& action, int slot, const ActionEvent* to) {
    static constexpr std::string_view CONFIRM = "gp_confirm";
    // Works out what "Confirm" would keep after the change and refuses if no button is left. If
    // its one button is given to another action, or its slot gets a stick direction, `rest` has no
    // button and the change fails.
    const std::vector<ActionEvent> before = Controls::instance->pad_events(CONFIRM);
    std::vector<ActionEvent> rest = before;
    if (action == CONFIRM && slot < std::ssize(rest)) rest.erase(rest.begin() + slot);
    if (to && action == CONFIRM)
        rest.push_back(*to);
    else if (to)
        std::erase(rest, *to);
    const auto is_button = [](const ActionEvent& event) { return event.kind == InputKind::PAD_BUTTON; };
    // A change that does not touch "Confirm" passes, even if it has no button at present.
    if (rest == before || std::ranges::any_of(rest, is_button)) return true;
    _status->set_text("\"Confirm\" always needs a button. Give it another one first.");
    return false;
}

// ---- waiting for a key

void ControlsWindow::_press_slot(const std::string& action, int slot, Button& button) {
    // Has to be read before _cancel empties _capture; a second press on the waiting slot then just
    // ends the wait.
    const bool again = _capture.is_for(action, slot);
    _cancel();
    if (again) return;
    _capture = {action, slot, &button};
    renew();
    const std::string_view what = _pad ? "button" : "key";
    const bool can_press_again = !_pad || !Gamepad::active; // else the press would be the new binding
    _status->set_text(strf("Waiting for a %s for: %s.%s", what, Controls::display_name(action),
                           can_press_again ? Controls::instance->worded("  Click the binding again to cancel.") : ""));
}

void ControlsWindow::_cancel() {
    // Without a capture nothing happens, so callers need not check first and the message in the
    // status survives.
    if (!_capture) return;
    _capture = {};
    _modifier = Key::NONE;
    _show_hint();
    renew();
}

void ControlsWindow::input(InputEvent& event, InputStage) {
    // Mouse events are looked at on both tabs, since a click elsewhere ends the wait. Other events
    // count only for the kind of device the tab is about, and key repeats are ignored.
    if (!_capture || !visible()) return;
    if (event.kind == InputKind::MOUSE_BUTTON)
        _capture_mouse(event);
    else if (_pad)
        _capture_pad(event);
    else if (event.kind == InputKind::KEY && !event.repeat)
        _capture_key(event);
}

void ControlsWindow::_capture_mouse(InputEvent& event) {
    if (!_pad && event.is_spare_button() && event.pressed) // the others work the interface
        return _bind(event, {.kind = InputKind::MOUSE_BUTTON, .button = event.button});
    if (event.pressed) return; // the list stands until the release, which may be that of another slot
    // A release over the waiting slot is left to the button, whose press reaches _press_slot.
    // Cancelling here as well would make that press start a new capture.
    if (!_capture.button || !_capture.button->canvas_rect().contains(event.canvas)) _cancel();
}

void ControlsWindow::_capture_pad(InputEvent& event) {
    if (event.kind == InputKind::PAD_BUTTON && event.pressed)
        _bind(event, {.kind = InputKind::PAD_BUTTON, .pad_button = event.pad_button});
    else if (event.kind == InputKind::PAD_AXIS && std::abs(event.value) > PUSHED)
        _bind(event, {.kind = InputKind::PAD_AXIS, .axis = event.axis, .value = event.value > 0 ? 1.0 : -1.0});
}

void ControlsWindow::_capture_key(InputEvent& event) {
    // Used up before anything is decided, so that a refused key or a held modifier does not act
    // elsewhere too.
    event.use();
    // The physical key is preferred, which ties the binding to a place on the keyboard; the
    // logical one serves where no physical key is known.
    const Key key = event.physical != Key::NONE ? event.physical : event.key;
    if (std::ranges::find(ConsoleWindow::KEYS, key) != std::end(ConsoleWindow::KEYS)) {
        _status->set_text("That key always opens the developer console. Press another one.");
    } else if (key == Key::SHIFT || key == Key::CTRL || key == Key::ALT || key == Key::META) {
        // A modifier may be the start of a combination, so its press is just noted. Ctrl then K
        // binds K with ctrl and ends the capture; Ctrl pressed and let go alone binds Ctrl. With
        // Shift then Ctrl held, the later one counts.
        if (event.pressed)
            _modifier = key;
        else if (key == _modifier)
            _bind(event, {.key = key});
    } else if (event.pressed) {
        _bind(event, {.key = key, .shift = event.shift, .ctrl = event.ctrl, .alt = event.alt});
    }
}

void ControlsWindow::_bind(InputEvent& event, const ActionEvent& binding) {
    event.use();
    // The capture is taken out first, so a rebuild of the list from here on no longer shows the
    // slot as waiting.
    const Capture capture = std::exchange(_capture, {});
    _modifier = Key::NONE;
    if (_may_change(capture.action, capture.slot, &binding)) {
        const std::vector<std::string> others = Controls::instance->bind(capture.action, capture.slot, binding);
        _show_hint();
        if (!others.empty()) _status->set_text(strf("Taken off: %s.", joined(others, ", ")));
    }
    // Needed after a refusal too: the slot has to show its old binding again, while the status
    // keeps the reason.
    renew();
}

} // namespace kt
