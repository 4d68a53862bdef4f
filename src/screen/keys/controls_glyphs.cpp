/*
 * Turns bindings into what the player sees: names of glyph pictures, textures made from them, and
 * words. An action id goes through glyph_names, which picks the events for the device in hand, and
 * event_glyphs, which names a picture for each key or button. compose then joins those pictures
 * into one texture at the pixel height that _fineness asks for. Loaded images stay in _images and
 * joined ones in _pictures, so a repeated prompt costs two lookups at most. spelled_key,
 * button_name and key_signs give text for places where no picture fits.
 */
#include <algorithm>
#include <cmath>

#include "engine/base/files.h"
#include "engine/base/text.h"
#include "engine/scene/keyboard.h"
#include "screen/keys/controls.h"

namespace kt {

static const std::string UNKNOWN = "key_unknown", PLUS = "plus";

static std::string mouse_glyph(MouseButton button) {
    switch (button) {
    case MouseButton::LEFT: return "mouse_left";
    case MouseButton::RIGHT: return "mouse_right";
    case MouseButton::X1: return "mouse_x1";
    case MouseButton::X2: return "mouse_x2";
    case MouseButton::WHEEL_UP: return "mouse_wheel_up";
    case MouseButton::WHEEL_DOWN: return "mouse_wheel_down";
    // The middle button, and also whatever the cases above don't name.
    default: return "mouse_middle";
    }
}

static const char* button_suffix(PadButton button) {
    switch (button) {
    case PadButton::A: return "a";
    case PadButton::B: return "b";
    case PadButton::X: return "x";
    case PadButton::Y: return "y";
    case PadButton::LEFT_SHOULDER: return "lb";
    case PadButton::RIGHT_SHOULDER: return "rb";
    case PadButton::LEFT_STICK: return "l3";
    case PadButton::RIGHT_STICK: return "r3";
    case PadButton::BACK: return "back";
    case PadButton::START: return "start";
    case PadButton::UP: return "dpad_up";
    case PadButton::DOWN: return "dpad_down";
    case PadButton::LEFT: return "dpad_left";
    case PadButton::RIGHT: return "dpad_right";
    default: return nullptr;
    }
}

// The sign picks the side of a stick, where a negative Y is up. Triggers go one way, so it is
// ignored for them.
static const char* axis_suffix(PadAxis axis, bool negative) {
    switch (axis) {
    case PadAxis::LEFT_TRIGGER: return "lt";
    case PadAxis::RIGHT_TRIGGER: return "rt";
    case PadAxis::LEFT_X: return negative ? "ls_left" : "ls_right";
    case PadAxis::LEFT_Y: return negative ? "ls_up" : "ls_down";
    case PadAxis::RIGHT_X: return negative ? "rs_left" : "rs_right";
    case PadAxis::RIGHT_Y: return negative ? "rs_up" : "rs_down";
    default: return nullptr;
    }
}

// Rests on the order of the enum: the pad styles have to stand from XBOX on, and everything else
// before it.
static bool is_pad(InputDevice device) { return device >= InputDevice::XBOX; }

// As on the pictures. What isn't here is called the same on every pad.
static constexpr struct {
    // The suffixes must be spelled as button_suffix and axis_suffix give them, since button_name
    // looks them up here.
    std::string_view suffix, xbox, deck, ps;
} PRINTED[] = {
    {"a", "A", "A", "Cross"}, {"b", "B", "B", "Circle"}, {"x", "X", "X", "Square"}, {"y", "Y", "Y", "Triangle"},
    {"lb", "LB", "L1", "L1"}, {"rb", "RB", "R1", "R1"},  {"lt", "LT", "L2", "L2"},  {"rt", "RT", "R2", "R2"},
    {"l3", "LS", "L3", "L3"}, {"r3", "RS", "R3", "R3"},
};

std::string Controls::key_glyph(Key key, char32_t printed) {
    // Every keyboard has the digits on their keys, and those of other scripts have the Latin letters as well.
    const bool digit = key >= Key::N1 && key <= Key::N0;
    // The Latin blocks of Unicode end at 0x24F. On a French layout the key in the place of Q
    // prints "a" and is named by that sign, while a Cyrillic letter such as 0x444 falls back to
    // key_name.
    const bool latin = printed && printed < 0x250;
    std::string name = "key_" + (latin && !digit ? sign_name(printed) : std::string(key_name(key)));
    // A key without a picture of its own gets the common one, so the name returned here isn't
    // always that of the key.
    return _image(name).empty() ? UNKNOWN : name;
}

std::vector<std::string> Controls::event_glyphs(const ActionEvent& event, InputDevice style) {
    const auto of_pad = [&](const char* suffix) {
        // Callers may pass a style that is no pad, such as KEYS. Pad events then take the look of
        // the pad at hand.
        const InputDevice pad = is_pad(style) ? style : pad_style();
        const char* prefix = pad == InputDevice::PS ? "ps_" : pad == InputDevice::DECK ? "deck_" : "xbox_";
        return suffix ? prefix + std::string(suffix) : UNKNOWN;
    };
    switch (event.kind) {
    case InputKind::KEY: {
        // Modifiers come before the key, always in this order: Ctrl+Shift and a key give key_Ctrl,
        // key_Shift and then the key.
        std::vector<std::string> names;
        if (event.ctrl) names.push_back("key_Ctrl");
        if (event.alt) names.push_back("key_Alt");
        if (event.shift) names.push_back("key_Shift");
        names.push_back(key_glyph(event.key, printed_on(event.key)));
        return names;
    }
    case InputKind::MOUSE_BUTTON: return {mouse_glyph(event.button)};
    case InputKind::PAD_BUTTON: return {of_pad(button_suffix(event.pad_button))};
    case InputKind::PAD_AXIS: return {of_pad(axis_suffix(event.axis, event.value < 0))};
    default: return {UNKNOWN};
    }
}

std::string Controls::button_name(std::string_view pad_action) const {
    const std::vector<ActionEvent> events = pad_events(pad_action);
    const char* suffix = nullptr;
    if (!events.empty()) {
        // Only the first event is named. pad_events lets through nothing but buttons and axes, so
        // what is no button is an axis.
        const ActionEvent& event = events.front();
        suffix = event.kind == InputKind::PAD_BUTTON ? button_suffix(event.pad_button)
                                                     : axis_suffix(event.axis, event.value < 0);
    }
    // Tells apart an action with no events and one whose button has no suffix above.
    if (!suffix) return events.empty() ? "an unbound button" : "the button you chose";
    const InputDevice style = pad_style();
    for (const auto& [printed, xbox, deck, ps] : PRINTED)
        if (printed == suffix)
            return std::string(style == InputDevice::PS ? ps : style == InputDevice::DECK ? deck : xbox);
    // For what PRINTED doesn't list: "dpad_up" becomes "DPAD UP".
    return replaced(to_upper(suffix), "_", " ");
}

std::string Controls::button_use(std::initializer_list<std::string_view> pad_actions, std::string_view what) const {
    // Unbound actions are left out. If two are on A and B, the result is "A / B: " and the use; if
    // none is bound, it is empty.
    std::vector<std::string> names;
    for (const std::string_view action : pad_actions)
        if (!pad_events(action).empty()) names.push_back(button_name(action));
    return names.empty() ? "" : strf("%s: %s", joined(names, " / "), what);
}

std::vector<std::string> Controls::glyph_names(std::string_view id, InputDevice device) {
    if (device == InputDevice::CURRENT) device = _device;
    // Touch has no buttons to show, so callers get an empty list, the same as for an unbound
    // action.
    if (device == InputDevice::TOUCH) return {};
    // A pad action has no keys to show. Even with the keyboard in hand it goes on to its pad
    // events, drawn in pad_style.
    const bool pad_action = id.starts_with("gp_");
    if (device == InputDevice::KEYS && !pad_action) {
        // Shows the first binding only; those in later slots don't appear.
        const auto events = key_events(id);
        return events.empty() ? std::vector<std::string>() : event_glyphs(events.front());
    }
    std::array<std::string_view, 3> chord;
    if (pad_action) chord = {id};
    // A known action brings its own chord, which also replaces the one set from the id.
    if (const ActionDef* known = definition(id)) chord = known->pad;
    std::vector<std::string> names;
    for (const std::string_view part : chord) {
        // The parts fill the chord from the front, so the first empty one ends it.
        if (part.empty()) break;
        const auto events = pad_events(part);
        if (events.empty()) return {}; // half a chord would be a wrong answer
        std::ranges::copy(event_glyphs(events.front(), device), std::back_inserter(names));
    }
    return names;
}

const Image& Controls::_image(const std::string& name) {
    // An image that came out empty stays in the map too, so its file isn't tried again at each
    // prompt.
    const auto [at, is_new] = _images.try_emplace(name);
    if (is_new) at->second = Image::load(asset_file("assets/input/" + name + ".png"));
    return at->second;
}

Image Controls::_join(std::span<const std::string> names, int height) {
    std::vector<Image> parts;
    const auto add = [&](const std::string& name) {
        const Image& image = _image(_image(name).empty() ? UNKNOWN : name);
        if (image.empty()) return;
        // Keeps the proportions: an image of 64 by 32 at height 16 becomes 32 wide. A very narrow
        // one still gets 1 pixel.
        const double width = static_cast<double>(image.width()) * height / image.height();
        parts.push_back(image.resized(std::max(1, static_cast<int>(std::lround(width))), height));
    };
    for (const std::string& name : names) {
        // Asks for parts already drawn, so no plus stands in front when the first picture could
        // not be had.
        if (!parts.empty()) add(PLUS);
        add(name);
    }
    int width = 0;
    for (const Image& part : parts) width += part.width();
    // At least 1 pixel wide, even when there was nothing to join.
    Image joined(std::max(1, width), height);
    int x = 0;
    for (const Image& part : parts) {
        joined.blend(part, x, 0);
        x += part.width();
    }
    return joined;
}

KeyPicture Controls::compose(std::span<const std::string> names, double height) {
    if (names.empty() || height <= 0) return {};
    // At height 16 and fineness 1.5 this is 24, and the cache key for a left click is
    // "24,mouse_left".
    const int pixels = std::max(1, static_cast<int>(std::lround(height * _fineness)));
    std::string key = std::to_string(pixels);
    for (const std::string& name : names) (key += ',') += name;
    TextureRef& image = _pictures[key];
    if (!image) image = std::make_shared<Texture>(_join(names, pixels));
    // The width goes back from pixels to units: 48 pixels at the numbers above are 48 * 16 / 24 =
    // 32. The height is returned as asked, without the rounding.
    return {image, {image->width() * height / pixels, height}};
}

KeyPicture Controls::glyph(std::string_view id, double height, InputDevice device) {
    return compose(glyph_names(id, device), height);
}

KeyPicture Controls::event_texture(const ActionEvent& event, double height) {
    return compose(event_glyphs(event), height);
}

std::string Controls::glyph_text(std::string_view name) {
    // Drops the prefix: "mouse_wheel_up" becomes "wheel up". In "plus" no underscore is found, and
    // npos + 1 is 0, so the whole name stays.
    return replaced(std::string(name.substr(name.find('_') + 1)), "_", " ");
}

std::string Controls::spelled_key(std::string_view id) {
    const std::vector<std::string> glyphs = glyph_names(id);
    if (glyphs.empty()) return "";
    if (id.starts_with("gp_")) return button_name(id);
    std::vector<std::string> words;
    // With keys the glyph names are turned into words, so key_Ctrl and key_Tab give "Ctrl+Tab".
    // Otherwise the chord's buttons are named as the pad prints them.
    if (has_keys())
        std::ranges::transform(glyphs, std::back_inserter(words), glyph_text);
    else
        for (const std::string_view button : definition(id)->pad)
            if (!button.empty()) words.push_back(button_name(button));
    return joined(words, "+");
}

std::string Controls::key_signs(std::string_view id) const {
    const std::vector<ActionEvent> events = key_events(id);
    // Empty as well when the first binding is a mouse button, even if a key follows in a later
    // slot.
    if (!has_keys() || events.empty() || events.front().kind != InputKind::KEY) return "";
    const ActionEvent& event = events.front();
    const char32_t printed = printed_on(event.key);
    // Ctrl+Shift and a key that prints "s" give "^⇧S". A key that prints nothing is written by its
    // name.
    return strf("%s%s%s%s", event.ctrl ? "^" : "", event.alt ? "Alt " : "", event.shift ? "⇧" : "",
                printed ? to_upper(to_utf8(printed)) : std::string(key_name(event.key)));
}

} // namespace kt
