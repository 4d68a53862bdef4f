#pragma once

#include <array>
#include <span>
#include <string>
#include <string_view>
#include <unordered_map>
#include <utility>
#include <vector>

#include "engine/render/image.h"
#include "engine/scene/actions.h"
#include "engine/scene/node.h"

namespace kt {

class Button;
class Label;
class PopupMenu;
class RichText;

// Where an action counts. Within one context a key serves one action; W orbits in space and walks in a station.
enum class BindingContext { SPACE, WALK, PAD };

// What the player plays with: keys, a phone's screen, or a pad of one of three styles. `CURRENT` is only for asking.
enum class InputDevice { CURRENT, KEYS, TOUCH, XBOX, PS, DECK };

struct ActionDef {
    std::string_view id, label, category;
    std::array<std::string_view, 2> keys; // by default, as "Ctrl+F1"
    std::array<std::string_view, 3> pad; // pad actions that do the same when pressed together, for showing
    BindingContext context = BindingContext::SPACE;
};

struct PadActionDef {
    std::string_view name, text;
};

// Keys or buttons as a picture. On fine screens it has more pixels than `size` has units.
struct KeyPicture {
    TextureRef image;
    Vec2 size{0};
    explicit operator bool() const { return image != nullptr; }
};

// Which keys and buttons the player has for what, and how texts show them. An action goes by its id, "stop"; among all
// named actions it is called "kt_stop". Those of the pad begin with "gp_" and have no shorter id.
//
// A text for the player may hold "{@stop}" for the key that stops the ship now, and "{#key_F12}" for one fixed picture.
class Controls : public Node {
public:
    Controls();
    ~Controls() override;
    static Controls* instance; // lives as long as the program

    // --- Actions (controls_actions.cpp)
    static const std::span<const ActionDef> ACTIONS;
    static const std::span<const PadActionDef> PAD_ACTIONS; // those that the player can change
    // With a trigger held, these work the slots 1 to 8.
    static constexpr std::array<std::string_view, 8> QUICK{"gp_confirm", "gp_back",  "gp_secondary", "gp_context",
                                                           "gp_up",      "gp_right", "gp_down",      "gp_left"};

    static const ActionDef* definition(std::string_view id); // null without one
    static std::string label(std::string_view id); // the id itself when there is no such action
    static std::string display_name(std::string_view action);
    static std::string action(std::string_view id); // its full name; full names stay as they are
    static BindingContext context_of(std::string_view action);
    static ActionEvent key_event(std::string_view keys); // of "Ctrl+F1"

    // What works lists and menus, and the pad's action that does the same there.
    static constexpr std::pair<const char*, const char*> UI_SYNC[] = {
        {"ui_accept", "gp_confirm"}, {"ui_cancel", "gp_back"}, {"ui_up", "gp_up"},
        {"ui_down", "gp_down"},      {"ui_left", "gp_left"},   {"ui_right", "gp_right"},
    };

    // --- Bindings (controls_bindings.cpp); `action` is always a full name

    // Whether this press of a key or button triggers the action. The modifiers must be exactly those of the binding; on
    // foot the one that is held for running doesn't count.
    bool pressed(const InputEvent& event, std::string_view id) const;
    std::vector<ActionEvent> key_events(std::string_view id) const; // keys and mouse buttons, the first is shown
    std::vector<ActionEvent> pad_events(std::string_view action) const;

    // Puts the event in the place of the action's key or button number `slot`, or behind the last. Other actions of the
    // context lose it; returns their names as shown.
    std::vector<std::string> bind(std::string_view action, int slot, const ActionEvent& event);
    void unbind(std::string_view action, int slot);
    void reset(std::string_view action); // takes nothing from others: a key may then serve two
    void reset_all();
    bool is_default(std::string_view action) const;
    Signal<> changed; // what texts show for a key: time to write them again

    InputDevice device() const; // never `CURRENT`
    InputDevice pad_style() const; // also while no pad is in use
    static InputDevice pad_style_of(std::string_view pad_name);

    // --- Pictures (controls_glyphs.cpp); each goes by the name of its file in "assets/input/"

    // A style that is no pad's counts as the present pad's.
    std::vector<std::string> event_glyphs(const ActionEvent& event, InputDevice style = InputDevice::CURRENT);
    std::string button_name(std::string_view pad_action) const; // "Y", on some pads "Triangle"
    // "LB / RB: select", without those that have no button; empty when none has one.
    std::string button_use(std::initializer_list<std::string_view> pad_actions, std::string_view what) const;
    // `printed`: what the player's keyboard has on the key, 0 when it has no single sign.
    std::string key_glyph(Key key, char32_t printed);
    // Of what triggers the action; none when any part of it is unbound.
    std::vector<std::string> glyph_names(std::string_view id, InputDevice device = InputDevice::CURRENT);
    KeyPicture compose(std::span<const std::string> names, double height = 20);
    // Quick enough to be asked in every drawing.
    KeyPicture glyph(std::string_view id, double height = 20, InputDevice device = InputDevice::CURRENT);
    KeyPicture event_texture(const ActionEvent& event, double height = 22);
    static std::string glyph_text(std::string_view name); // "Ctrl" for "key_Ctrl"
    std::string spelled_key(std::string_view id); // "Ctrl+1", on a pad "RT+A"; "" where nothing triggers the action
    // "⇧F1" for Shift and F1, where a picture lacks room; "" for what is no key of a keyboard.
    std::string key_signs(std::string_view id) const;

    // --- Texts with keys (controls_markup.cpp)

    // Fills the label. Without a height, pictures are a little higher than its text.
    void rich(RichText& label, std::string_view text, double height = 0, InputDevice device = InputDevice::CURRENT);
    static std::string plain(std::string_view text); // without pictures, and without the gaps they would leave
    std::string shown(std::string_view text); // the same for those keys only that the player doesn't have now
    static bool has_tokens(std::string_view text);
    // A text for mouse and keys, as it reads for what the player holds: "Right-click" is "Hold" for a thumb and "Press Y
    // on" for a pad.
    std::string worded(std::string_view text) const;
    std::string spelled(std::string_view text); // the same without pictures: keys go by their names, "Ctrl+1"
    bool has_keys() const { return device() == InputDevice::KEYS; } // else texts say nothing of Ctrl, Shift or F9
    // The label says it in those words from now on, whatever the player takes up.
    void prompt_label(Label& label, std::string_view text);
    // The button's icon is the action's key from now on, whatever changes.
    void prompt_button(Button& button, std::string_view id, double height = 18);
    // With the first key of the text as icon.
    void menu_item(PopupMenu& menu, std::string_view text, int id);

protected:
    void update(double delta) override;

private:
    struct Default {
        std::string action;
        std::vector<ActionEvent> events;
    };
    struct Prompt {
        Ref<Button> button;
        std::string id;
        double height;
    };
    struct Wording {
        Ref<Label> label;
        std::string text; // for a mouse
    };

    const Default* _default_of(std::string_view action) const;
    void _after_change();
    void _mirror_buttons();
    void _save() const;
    void _load();
    void _refresh();
    const Image& _image(const std::string& name);
    Image _join(std::span<const std::string> names, int height);
    void _show(const Prompt& prompt);

    std::vector<Default> _defaults; // in the order of the tables
    InputDevice _device = InputDevice::KEYS;
    double _fineness = 1; // pixels a unit
    std::vector<int> _pads; // connected, the first one first
    std::unordered_map<std::string, Image> _images; // as read; empty for missing files
    std::unordered_map<std::string, TextureRef> _pictures; // composed since the last change
    std::vector<Prompt> _prompts;
    std::vector<Wording> _wordings;
};

} // namespace kt
