/*
 * Opens SDL's video with a window, an OpenGL 3.3 core context and the renderer, and turns SDL's
 * events into the game's own. The constructor goes from hints to video, window, context and
 * renderer, since the later steps build on the earlier ones; the destructor ends with the window
 * and SDL itself. Events pass through `translate`, which remembers the modifiers of the last key
 * event and scales mouse positions by `pixels_per_point`.
 */
#include "engine/app_window.h"

#include <algorithm>
#include <cstdlib>
#include <stdexcept>

#include "engine/base/text.h"

namespace kt {

// What a screen leaves a window, below its title.
static Vec2 room_on_screen() {
    constexpr int TITLE = 40;
    SDL_Rect room;
    // Where SDL can't tell, 10000 points each way leave any smaller wish as it is.
    if (SDL_GetDisplayUsableBounds(0, &room) != 0) return Vec2(1e4);
    return {room.w, std::max(room.h - TITLE, 1)};
}

App::Window::Window(const Options& options, bool fits_screen) {
    // Set before SDL_Init, which picks the driver. The hint also lets an offscreen run pass the
    // check below, as SDL_VIDEODRIVER in the environment does.
    if (options.mode == Mode::OFFSCREEN) SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
    SDL_SetHint(SDL_HINT_VIDEO_HIGHDPI_DISABLED, "0");
    SDL_SetHint(SDL_HINT_WINDOW_NO_ACTIVATION_WHEN_SHOWN, options.takes_focus ? "0" : "1");
    if (SDL_Init(SDL_INIT_VIDEO) != 0) throw std::runtime_error(strf("No window can be opened: %s", SDL_GetError()));
    // Where there is no screen, SDL draws for nobody, and the game would go on unseen for ever.
    const std::string_view driver = SDL_GetCurrentVideoDriver();
    if (!SDL_GetHint(SDL_HINT_VIDEODRIVER) && (driver == "offscreen" || driver == "dummy"))
        throw std::runtime_error("There is no screen to play on. SDL_VIDEODRIVER=offscreen plays without one.");
    SDL_InitSubSystem(SDL_INIT_GAMECONTROLLER); // where it fails, keyboard and mouse still play
    // SDL reads these attributes when it makes the window and the context, so they come before
    // both.
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_CORE);
    SDL_GL_SetAttribute(SDL_GL_DOUBLEBUFFER, 1);
    Uint32 flags = SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI;
    if (options.maximized) flags |= SDL_WINDOW_MAXIMIZED;
    if (options.fullscreen) flags |= SDL_WINDOW_FULLSCREEN_DESKTOP;
    // With 1366 x 728 points usable, a wish for 1280 x 800 becomes 1280 x 688: the title takes 40.
    const Vec2 size = fits_screen ? glm::min(options.size, room_on_screen()) : options.size;
    const int width = static_cast<int>(size.x), height = static_cast<int>(size.y);
    window =
        SDL_CreateWindow(options.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height, flags);
    // The player's hand can't make it so small that the interface has no room; an option can.
    if (window) SDL_SetWindowMinimumSize(window, std::min(width, 960), std::min(height, 600));
    if (window) context = SDL_GL_CreateContext(window);
    // Without a window no context is tried, so this one check catches both failures.
    if (!context) throw std::runtime_error(strf("OpenGL 3.3 is missing: %s", SDL_GetError()));
    // Acts on the current context, which the new one has just become. Offscreen, a swap must not
    // wait for a display.
    SDL_GL_SetSwapInterval(options.mode == Mode::WINDOW ? 1 : 0);
    renderer = std::make_unique<Renderer>();
}

App::Window::~Window() {
    // Both go while the context still lives. Left to the members' own end, they would outlast it,
    // as that comes after this body.
    picture.reset();
    renderer.reset();
    for (const auto& [device, pad] : pads) SDL_GameControllerClose(pad);
    for (const auto& [kind, cursor] : cursors) SDL_FreeCursor(cursor);
    if (context) SDL_GL_DeleteContext(context);
    if (window) SDL_DestroyWindow(window);
    SDL_Quit();
}

void App::Window::read_display_rate() {
    SDL_DisplayMode mode;
    // SDL gives a negative index on failure; the first display is asked then. A rate of 0 means
    // that SDL doesn't know it, and 60 stands in.
    const int display = std::max(SDL_GetWindowDisplayIndex(window), 0);
    display_rate = SDL_GetCurrentDisplayMode(display, &mode) == 0 && mode.refresh_rate > 0 ? mode.refresh_rate : 60;
}

// Left and right modifier keys are one key each; the right ones follow the left in SDL's numbers.
static Key key_of(SDL_Scancode code) {
    // Right shift, 229, becomes left shift, 225. This counts on `Key` having SDL's scancode
    // numbers.
    if (code >= SDL_SCANCODE_RCTRL && code <= SDL_SCANCODE_RGUI) return static_cast<Key>(code - 4);
    return static_cast<Key>(code);
}

// The key by what the layout prints on it: where the layout puts an A on the place of Q, this
// gives `Key::A`, while `physical` stays Q. Letters and the digits 1 to 9 are counted from the
// first of their row, so 'c' is `Key::A` + 2, and `Key` must keep them in sequence. Whatever
// prints neither letter nor digit falls back to its place.
static Key printed_key(const SDL_Keysym& key) {
    if (key.sym >= 'a' && key.sym <= 'z') return static_cast<Key>(static_cast<int>(Key::A) + key.sym - 'a');
    if (key.sym >= '1' && key.sym <= '9') return static_cast<Key>(static_cast<int>(Key::N1) + key.sym - '1');
    if (key.sym == '0') return Key::N0;
    return key_of(key.scancode);
}

static MouseButton button_of(int button) {
    switch (button) {
    case SDL_BUTTON_LEFT: return MouseButton::LEFT;
    case SDL_BUTTON_RIGHT: return MouseButton::RIGHT;
    case SDL_BUTTON_MIDDLE: return MouseButton::MIDDLE;
    case SDL_BUTTON_X1: return MouseButton::X1;
    case SDL_BUTTON_X2: return MouseButton::X2;
    default: return MouseButton::NONE;
    }
}

// Whether a mouse event comes from a finger, or from a mouse that stands for one.
static bool is_finger(Uint32 mouse) {
    // With the hint on, SDL makes touches out of the mouse, so every mouse event counts as a
    // finger's.
    return mouse == SDL_TOUCH_MOUSEID || SDL_GetHintBoolean(SDL_HINT_MOUSE_TOUCH_EVENTS, SDL_FALSE);
}

InputEvent App::Window::translate(const SDL_Event& from) {
    // Kept for the events that follow: a click carries no modifiers of its own and gets those of
    // the last key event.
    if (from.type == SDL_KEYDOWN || from.type == SDL_KEYUP) modifiers = from.key.keysym.mod;
    InputEvent to;
    to.shift = modifiers & KMOD_SHIFT;
    to.ctrl = modifiers & KMOD_CTRL;
    to.alt = modifiers & KMOD_ALT;
    to.meta = modifiers & KMOD_GUI;
    // At 2 pixels per point a click at (100, 50) lands on (200, 100).
    const double k = pixels_per_point;
    switch (from.type) {
    case SDL_KEYDOWN:
    case SDL_KEYUP:
        to.kind = InputKind::KEY;
        to.pressed = from.type == SDL_KEYDOWN;
        to.repeat = from.key.repeat != 0;
        to.physical = key_of(from.key.keysym.scancode);
        to.key = printed_key(from.key.keysym);
        // The key's name, not what it types; typed text comes as an event of its own.
        to.text = SDL_GetKeyName(from.key.keysym.sym);
        break;
    case SDL_TEXTINPUT:
        to.kind = InputKind::TEXT;
        to.text = valid_utf8(from.text.text);
        break;
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
        to.kind = InputKind::MOUSE_BUTTON;
        to.pressed = from.type == SDL_MOUSEBUTTONDOWN;
        to.button = button_of(from.button.button);
        to.by_finger = is_finger(from.button.which);
        to.canvas = {from.button.x * k, from.button.y * k};
        break;
    case SDL_MOUSEMOTION:
        to.kind = InputKind::MOUSE_MOTION;
        to.by_finger = is_finger(from.motion.which);
        to.canvas = {from.motion.x * k, from.motion.y * k};
        to.relative = {from.motion.xrel * k, from.motion.yrel * k};
        break;
    case SDL_MOUSEWHEEL:
        // A turn of the wheel passes for a mouse button, but only its place is filled in here:
        // neither direction nor steps are.
        to.kind = InputKind::MOUSE_BUTTON;
        to.canvas = {from.wheel.mouseX * k, from.wheel.mouseY * k};
        break;
    case SDL_CONTROLLERBUTTONDOWN:
    case SDL_CONTROLLERBUTTONUP:
        to.kind = InputKind::PAD_BUTTON;
        // SDL's instance id, which stays with a pad while it is connected, unlike its index among
        // the devices.
        to.device = from.cbutton.which;
        to.pressed = from.type == SDL_CONTROLLERBUTTONDOWN;
        to.pad_button = static_cast<PadButton>(from.cbutton.button);
        break;
    case SDL_CONTROLLERAXISMOTION:
        to.kind = InputKind::PAD_AXIS;
        to.device = from.caxis.which;
        to.axis = static_cast<PadAxis>(from.caxis.axis);
        // The range is lopsided: -32768 / 32767 is a little below -1 and is cut to -1, while 32767
        // gives exactly 1.
        to.value = std::max(-1.0, from.caxis.value / 32767.0);
        break;
    case SDL_FINGERDOWN:
    case SDL_FINGERUP:
    case SDL_FINGERMOTION: {
        int width, height;
        // Fingers come as fractions of the window, so they are multiplied by its size in pixels
        // and not by `k`: 0.5 of 1280 is 640.
        SDL_GL_GetDrawableSize(window, &width, &height);
        to.kind = from.type == SDL_FINGERMOTION ? InputKind::TOUCH_MOTION : InputKind::TOUCH;
        to.pressed = from.type != SDL_FINGERUP;
        to.touch = static_cast<int>(from.tfinger.fingerId);
        to.canvas = {from.tfinger.x * width, from.tfinger.y * height};
        to.relative = {from.tfinger.dx * width, from.tfinger.dy * height};
        break;
    }
    default: to.kind = InputKind::TEXT; break;
    }
    return to;
}

} // namespace kt
