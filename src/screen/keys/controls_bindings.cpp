/*
 * Holds the player's key, mouse and pad bindings: gives actions their default events, lets them be
 * changed, and stores what differs from the defaults. The constructor fills _defaults before _load
 * lays the saved events over them; saving, resetting and the search for conflicts later walk that
 * same list. The events in force live in Actions. bind, unbind and the resets write there and then
 * call _after_change, which mirrors pad buttons to the menus, saves, and redraws the prompts.
 * Apart from that, update compares the device in hand with the last one seen and refreshes the
 * prompts when it differs.
 */
#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <nlohmann/json.hpp>

#include "engine/app.h"
#include "engine/base/settings.h"
#include "engine/base/text.h"
#include "engine/ui/view.h"
#include "screen/keys/controls.h"
#include "screen/pad/gamepad.h"
#include "screen/phone/phone_shell.h"

namespace kt {

static constexpr const char* FILE_NAME = "controls.cfg";
static constexpr const char* SECTION = "bind";

Controls* Controls::instance = nullptr;

Controls::Controls() {
    instance = this;
    name = "controls";
    set_always_running();
    set_updating();
    for (const ActionDef& def : ACTIONS) {
        std::vector<ActionEvent> events;
        for (const std::string_view keys : def.keys)
            if (!keys.empty()) events.push_back(key_event(keys));
        const std::string full = action(def.id);
        Actions::add(full);
        // Has to come before the move into _defaults below, which leaves nothing in the vector.
        Actions::set_events(full, events);
        _defaults.push_back({full, std::move(events)});
    }
    // The pad defaults are read back from Actions, so they must be made first. Both lists must
    // also be recorded before _load, or the player's own choices would be taken for defaults.
    Gamepad::make_actions();
    for (const PadActionDef& def : PAD_ACTIONS) _defaults.push_back({std::string(def.name), Actions::events(def.name)});
    _load();

    App& app = *App::instance();
    app.pad_connected.connect(this, [this](int pad) { _pads.push_back(pad); });
    app.pad_disconnected.connect(this, [this](int pad) { std::erase(_pads, pad); });
    app.keyboard_changed.connect(this, [this] { _refresh(); });
    _device = device();
    _fineness = app.view().pixels_per_unit();
    // The function holds this object, so the destructor has to take it away again.
    View::tooltip_words = [this](std::string_view text) { return spelled(text); };
}

Controls::~Controls() {
    // If a newer Controls has taken over, instance and the tooltip function belong to that one and
    // must stay.
    if (instance != this) return;
    instance = nullptr;
    View::tooltip_words = nullptr;
}

void Controls::update(double) {
    const InputDevice now = device();
    const double fineness = App::instance()->view().pixels_per_unit();
    if (now == _device && fineness == _fineness) return;
    // Pictures are keyed by their height in pixels, so those of the old fineness would only pile
    // up.
    if (fineness != _fineness) _pictures.clear();
    // Both are set before _refresh, since glyph_names reads _device and compose reads _fineness
    // while the prompts are redrawn.
    _device = now;
    _fineness = fineness;
    _refresh();
}

// --- Asking

// Whether two events can't both have an action of their own.
static bool same_binding(const ActionEvent& a, const ActionEvent& b) {
    if (a.kind != b.kind) return false;
    switch (a.kind) {
    case InputKind::KEY: return a.key == b.key && a.shift == b.shift && a.ctrl == b.ctrl && a.alt == b.alt;
    case InputKind::MOUSE_BUTTON: return a.button == b.button;
    case InputKind::PAD_BUTTON: return a.pad_button == b.pad_button;
    // Only the direction counts: -0.4 and -1 are the same binding, -1 and 1 are two, and 0 goes
    // with the positive side.
    case InputKind::PAD_AXIS: return a.axis == b.axis && (a.value < 0) == (b.value < 0);
    // Other kinds match nothing, not even themselves, so an action that holds one never counts as
    // being at its default.
    default: return false;
    }
}

static bool of_pad(const ActionEvent& event) {
    return event.kind == InputKind::PAD_BUTTON || event.kind == InputKind::PAD_AXIS;
}

// Works on a copy and keeps the order, which is what gives a slot number in bind and unbind its
// meaning. Mouse events count with the keys.
static std::vector<ActionEvent> events_of(std::string_view action, bool pad) {
    std::vector<ActionEvent> found = Actions::events(action);
    std::erase_if(found, [&](const ActionEvent& event) { return of_pad(event) != pad; });
    return found;
}

// The event without the modifiers that the player holds for running.
static InputEvent as_if_walking(InputEvent event) {
    // Goes by what is bound to running: with run on Shift alone, shift is cleared but a held Ctrl
    // still counts.
    for (const ActionEvent& run : Actions::events("kt_run")) {
        if (run.key == Key::SHIFT) event.shift = false;
        if (run.key == Key::CTRL) event.ctrl = false;
        if (run.key == Key::ALT) event.alt = false;
    }
    return event;
}

bool Controls::pressed(const InputEvent& event, std::string_view id) const {
    // An axis is down beyond half its way to either side: -0.6 and 0.6 are, 0.5 is not.
    const bool down = event.kind == InputKind::PAD_AXIS ? std::abs(event.value) > 0.5 : event.pressed;
    if (!down || event.repeat) return false;
    const auto triggers = [](const InputEvent& press, std::string_view which) {
        return Actions::matches(press, "kt_" + std::string(which), true);
    };
    if (triggers(event, id)) return true;
    const ActionDef* known = definition(id);
    // Say run is on Shift and a walking action on E. If Shift+E fails the test above, it is tried
    // again as plain E. Actions of other contexts get no second try.
    if (!known || known->context != BindingContext::WALK || !triggers(as_if_walking(event), id)) return false;
    // Unless the modifier makes it the key of another action there.
    return std::ranges::none_of(ACTIONS, [&](const ActionDef& other) {
        return other.context == BindingContext::WALK && triggers(event, other.id);
    });
}

std::vector<ActionEvent> Controls::key_events(std::string_view id) const { return events_of(action(id), false); }

std::vector<ActionEvent> Controls::pad_events(std::string_view action) const { return events_of(action, true); }

// Null for an action that the constructor didn't record. Otherwise the pointer leads into
// _defaults itself.
const Controls::Default* Controls::_default_of(std::string_view action) const {
    const auto at = std::ranges::find(_defaults, action, &Default::action);
    return at == _defaults.end() ? nullptr : &*at;
}

bool Controls::is_default(std::string_view action) const {
    const Default* known = _default_of(action);
    const std::vector<ActionEvent>& events = Actions::events(action);
    // Compared in order, so the same two keys in swapped slots count as a change. An action with
    // no recorded default is at its default while it has no events.
    return known ? std::ranges::equal(events, known->events, same_binding) : events.empty();
}

InputDevice Controls::device() const {
    // A pad in use wins over both touch and keys.
    if (Gamepad::active) return pad_style();
    return PhoneShell::wanted() ? InputDevice::TOUCH : InputDevice::KEYS;
}

InputDevice Controls::pad_style() const {
    const char* on_deck = std::getenv("SteamDeck");
    if (on_deck && std::string_view(on_deck) == "1") return InputDevice::DECK;
    // Of the pads still connected, the one that came first sets the style. With none, the empty
    // name falls through to XBOX.
    return pad_style_of(_pads.empty() ? "" : App::instance()->pad_name(_pads.front()));
}

InputDevice Controls::pad_style_of(std::string_view pad_name) {
    const auto named = [&](std::initializer_list<const char*> words) {
        return std::ranges::any_of(words, [&](const char* word) { return contains_ignoring_case(pad_name, word); });
    };
    // Asked before the PS words, so a name that has both "steam" and "ps4" in it gives DECK.
    if (named({"steam", "valve"})) return InputDevice::DECK;
    if (named({"ps4", "ps5", "dualsense", "dualshock", "sony", "playstation"})) return InputDevice::PS;
    return InputDevice::XBOX;
}

// --- Changing

std::vector<std::string> Controls::bind(std::string_view action, int slot, const ActionEvent& event) {
    // Takes the event away from the other actions of the same context, then gives it to this one.
    // Actions of different contexts may share an event.
    std::vector<std::string> losers;
    const BindingContext context = context_of(action);
    for (const Default& other : _defaults) {
        if (other.action == action || context_of(other.action) != context) continue;
        std::vector<ActionEvent> events = Actions::events(other.action);
        const size_t lost = std::erase_if(events, [&](const ActionEvent& old) { return same_binding(old, event); });
        if (lost == 0) continue;
        // One entry for each event lost, so a name can stand here twice.
        losers.insert(losers.end(), lost, display_name(other.action));
        Actions::set_events(other.action, std::move(events));
    }

    const bool pad = context == BindingContext::PAD;
    std::vector<ActionEvent> events = events_of(action, pad);
    // An event that the action already has stays where it is, so it can't fill two slots.
    if (std::ranges::none_of(events, [&](const ActionEvent& old) { return same_binding(old, event); })) {
        // With W and Up bound, slot 1 replaces Up, while slot 2 or -1 appends a third event.
        const bool taken = slot >= 0 && slot < static_cast<int>(events.size());
        (taken ? events[slot] : events.emplace_back()) = event;
    }
    // Slots number one side only, either the pad's events or the keys and mouse. The other side is
    // put behind them, or setting the list would drop it.
    std::ranges::copy(events_of(action, !pad), std::back_inserter(events));
    Actions::set_events(action, std::move(events));
    _after_change();
    return losers;
}

void Controls::unbind(std::string_view action, int slot) {
    const bool pad = context_of(action) == BindingContext::PAD;
    std::vector<ActionEvent> events = events_of(action, pad);
    // A slot out of range changes no event, though the step after it still runs.
    if (slot >= 0 && slot < static_cast<int>(events.size())) {
        events.erase(events.begin() + slot);
        std::ranges::copy(events_of(action, !pad), std::back_inserter(events));
        Actions::set_events(action, std::move(events));
    }
    _after_change();
}

void Controls::reset(std::string_view action) {
    const Default* known = _default_of(action);
    if (!known) return;
    Actions::set_events(action, known->events);
    _after_change();
}

void Controls::reset_all() {
    for (const Default& known : _defaults) Actions::set_events(known.action, known.events);
    _after_change();
}

void Controls::_after_change() {
    // Comes before _refresh, so that whoever listens to changed finds the menu actions up to date.
    _mirror_buttons();
    _save();
    _pictures.clear();
    _refresh();
}

// The pad's buttons also work lists and menus: there they follow the player's choice.
void Controls::_mirror_buttons() {
    const auto is_button = [](const ActionEvent& event) { return event.kind == InputKind::PAD_BUTTON; };
    for (const auto& [to, from] : UI_SYNC) {
        if (!Actions::has(to)) continue;
        std::vector<ActionEvent> events = Actions::events(to);
        // Without this, each change would add the buttons once more. Keys and axes of the target
        // stay.
        std::erase_if(events, is_button);
        std::ranges::copy_if(Actions::events(from), std::back_inserter(events), is_button);
        Actions::set_events(to, std::move(events));
    }
}

// --- The file

static Json to_save(const ActionEvent& event) {
    switch (event.kind) {
    case InputKind::KEY:
        return {{"k", static_cast<int>(event.key)}, {"s", event.shift}, {"c", event.ctrl}, {"a", event.alt}};
    case InputKind::MOUSE_BUTTON: return {{"m", static_cast<int>(event.button)}};
    case InputKind::PAD_BUTTON: return {{"jb", static_cast<int>(event.pad_button)}};
    case InputKind::PAD_AXIS:
        // Stores the direction alone: -0.4 is written as -1, which same_binding takes for the same
        // event.
        return {{"ja", static_cast<int>(event.axis)}, {"v", event.value < 0 ? -1.0 : event.value > 0 ? 1.0 : 0.0}};
    // from_save refuses an empty object, so such an event is gone after the next load.
    default: return Json::object();
    }
}

// False when it says nothing.
static bool from_save(const Json& saved, ActionEvent& event) {
    // The number under a key, or -1 where it is none that this game knows.
    const auto number = [&](const char* key, int least, int most) {
        const int value = json_int(saved, key, -1);
        return value >= least && value <= most ? value : -1;
    };
    // Keys and mouse buttons start at 1, pad buttons and axes at 0, hence the different tests
    // against -1. A "k" of 600 is out of range and the next kind is tried.
    if (const int key = number("k", 1, 511); key > 0) {
        event = {.key = static_cast<Key>(key)};
        event.shift = json_flag(saved, "s");
        event.ctrl = json_flag(saved, "c");
        event.alt = json_flag(saved, "a");
    } else if (const int button = number("m", 1, static_cast<int>(MouseButton::X2)); button > 0) {
        event = {.kind = InputKind::MOUSE_BUTTON, .button = static_cast<MouseButton>(button)};
    } else if (const int pad = number("jb", 0, static_cast<int>(PadButton::TOUCHPAD)); pad >= 0) {
        event = {.kind = InputKind::PAD_BUTTON, .pad_button = static_cast<PadButton>(pad)};
    } else if (const int axis = number("ja", 0, static_cast<int>(PadAxis::RIGHT_TRIGGER)); axis >= 0) {
        event = {.kind = InputKind::PAD_AXIS, .axis = static_cast<PadAxis>(axis), .value = json_real(saved, "v", 1)};
    } else {
        return false;
    }
    return true;
}

// Only what the player changed; a failure costs nothing but the next start.
void Controls::_save() const {
    Settings file(FILE_NAME);
    // Actions back at their defaults are skipped below, so their old entries have to go here.
    file.clear(SECTION);
    for (const Default& known : _defaults) {
        if (is_default(known.action)) continue;
        // An action with nothing bound is saved as an empty array. _load then keeps it unbound,
        // while a missing entry leaves the default.
        Json events = Json::array();
        for (const ActionEvent& event : Actions::events(known.action)) events.push_back(to_save(event));
        file.set(SECTION, known.action, events);
    }
    file.save();
}

void Controls::_load() {
    const Settings file(FILE_NAME);
    for (const Default& known : _defaults) {
        const Json& saved = file.get(SECTION, known.action);
        if (!saved.is_array()) continue;
        std::vector<ActionEvent> events;
        // Entries that can't be read are dropped singly; the others close up in their order.
        for (const Json& one : saved)
            if (ActionEvent event; from_save(one, event)) events.push_back(event);
        Actions::set_events(known.action, std::move(events));
    }
    // Needs the loaded events, so it follows the loop.
    _mirror_buttons();
}

} // namespace kt
