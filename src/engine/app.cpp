#include "engine/app.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <optional>
#include <stdexcept>
#include <thread>
#ifdef __GLIBC__
#include <malloc.h>
#endif

#include "engine/app_window.h"
#include "engine/base/background.h"
#include "engine/base/clock.h"
#include "engine/base/files.h"
#include "engine/base/text.h"
#include "engine/render/image.h"
#include "engine/scene/actions.h"
#include "engine/ui/control.h"
#include "engine/ui/drag_threshold.h"
#include "engine/ui/view.h"

namespace kt {

static App* running = nullptr;
static constexpr double LONGEST_FRAME = 0.25; // a game that was held up goes on, it doesn't leap

App* App::instance() { return running; }

// Memory that was freed is needed again within frames. Handing it back to the system and asking anew for every page
// would take longer than whatever it is for. A software renderer allocates even inside of draw calls: it keeps all.
static void keep_freed_memory([[maybe_unused]] bool all) {
#ifdef __GLIBC__
    mallopt(M_MMAP_THRESHOLD, all ? 1 << 30 : 1 << 20);
    mallopt(M_TRIM_THRESHOLD, all ? 1 << 30 : 16 << 20);
    if (all) mallopt(M_TOP_PAD, 64 << 20);
#endif
}

// A text that is one whole number; anything else is -1.
static int64_t whole_number(std::string_view text) {
    int64_t value = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    return error == std::errc() && end == text.data() + text.size() ? value : -1;
}

// What the argument "--size=1920x1080" asks for.
static std::optional<Vec2> asked_size(const std::vector<std::string>& arguments) {
    constexpr std::string_view OPTION = "--size=";
    constexpr int LARGEST = 16384; // as large as pictures can be on any graphics card of today
    const auto at = std::ranges::find_if(arguments, [&](const auto& each) { return each.starts_with(OPTION); });
    if (at == arguments.end()) return {};
    const std::string_view text = std::string_view(*at).substr(OPTION.size());
    const size_t cross = text.find('x');
    const int64_t width = whole_number(text.substr(0, cross));
    const int64_t height = cross == std::string_view::npos ? -1 : whole_number(text.substr(cross + 1));
    if (std::min(width, height) < 1 || std::max(width, height) > LARGEST)
        throw std::runtime_error(strf("%s is no size: it takes a width and a height, as in %s1920x1080", *at, OPTION));
    return Vec2(width, height);
}

// The date at which an offscreen run begins.
static double offscreen_date() {
    const char* asked = std::getenv("SOURCE_DATE_EPOCH");
    if (!asked) return Clock::unix_time();
    const int64_t seconds = whole_number(asked);
    if (seconds < 0) throw std::runtime_error(strf("SOURCE_DATE_EPOCH is no number of seconds: %s", asked));
    return static_cast<double>(seconds);
}

App::App(const Options& options) : _options(options) {
    const auto asked = asked_size(options.arguments);
    if (asked) {
        _options.size = *asked;
        _options.maximized = false;
    }
    if (options.mode == Mode::OFFSCREEN) Clock::take_over(offscreen_date());
    // A run that nobody watches makes pictures and measures: it keeps its size.
    const bool fits_screen = !asked && options.mode == Mode::WINDOW && options.takes_focus;
    if (options.mode != Mode::HEADLESS) _window = std::make_unique<Window>(_options, fits_screen);
    keep_freed_memory(_window && _window->renderer->in_software());
    running = this;
    hold_background(false);
    _tree = std::make_unique<Tree>();
    _view = &_tree->root().add<View>();
    const Vec2 size = _options.size;
    _view->set_pixel_size(static_cast<int>(size.x), static_cast<int>(size.y), points_per_unit(size, size));
    if (_window && !_window->renderer->in_software()) _view->samples = 4;
    if (options.mode == Mode::WINDOW) _read_window_size();
    _services = &_view->add<Node>();
    _services->name = "services";
    _services->set_always_running();
    _tree->scene_parent = _view;
}

App::~App() {
    _tree.reset();
    if (_options.mode == Mode::OFFSCREEN) Clock::release();
    _window.reset();
    hold_background(true);
    finish_files();
    running = nullptr;
}

bool App::has_argument(std::string_view argument) const {
    return std::ranges::find(_options.arguments, argument) != _options.arguments.end();
}

void App::quit(int code) {
    _exit_code = code;
    _running = false;
}

void App::fail(const std::string& why) {
    tell_failure(_options, why);
    quit(1);
}

void App::tell_failure(const Options& options, const std::string& why) {
    std::fprintf(stderr, "%s\n", why.c_str());
    if (options.mode == Mode::WINDOW)
        SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, options.title.c_str(), why.c_str(), nullptr);
}

void App::ask_to_close() {
    if (close_asked.listeners() == 0) return quit();
    const int64_t before = std::exchange(_close_ms, Clock::ticks_msec());
    if (!is_quick_after(before)) close_asked(); // a double click on the window's X asks once
}

// The system wants the program to end. Should that take too long, the same signal again ends it in the system's own way.
static volatile std::sig_atomic_t told_to_end = 0;
static void on_end_signal(int signal) {
    told_to_end = 1;
    std::signal(signal, SIG_DFL);
}

int App::run() {
    told_to_end = 0;
    for (const int signal : {SIGINT, SIGTERM}) std::signal(signal, on_end_signal);
    int64_t last = Clock::ticks_usec();
    while (_running && !told_to_end) {
        if (_options.mode != Mode::WINDOW) {
            step();
            continue;
        }
        const int64_t now = Clock::ticks_usec();
        const double delta = std::min(LONGEST_FRAME, static_cast<double>(now - last) / 1e6);
        last = now;
        step(delta);
    }
    return _exit_code;
}

void App::step(double delta) {
    Clock::begin_frame();
    for (auto& event : std::exchange(_queue, {})) _dispatch(std::move(event));
    if (_window) _poll();
    if (_options.mode == Mode::OFFSCREEN) Clock::advance(delta);
    _tree->update(delta);
    _view->layout();
    _draw();
    _tree->finish_frame();
}

// --- Input

void App::send(InputEvent event) { _queue.push_back(std::move(event)); }

// Each event is dealt with before the next one is read: what is held, focused or open is then as it was at its moment.
void App::_poll() {
    SDL_Event event;
    while (SDL_PollEvent(&event)) {
        switch (event.type) {
        case SDL_QUIT: ask_to_close(); break;
        case SDL_WINDOWEVENT:
            if (event.window.event == SDL_WINDOWEVENT_SIZE_CHANGED ||
                event.window.event == SDL_WINDOWEVENT_DISPLAY_CHANGED)
                _read_window_size();
            if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST) _let_go();
            // The pointer is elsewhere: nothing stays lit, and no tooltip comes up.
            if (event.window.event == SDL_WINDOWEVENT_LEAVE)
                _dispatch({.kind = InputKind::MOUSE_MOTION, .device = -1, .canvas = {-1, -1}});
            break;
        case SDL_KEYMAPCHANGED: keyboard_changed.emit(); break;
        case SDL_CONTROLLERDEVICEADDED:
            if (SDL_GameController* pad = SDL_GameControllerOpen(event.cdevice.which)) {
                const int device = SDL_JoystickInstanceID(SDL_GameControllerGetJoystick(pad));
                if (_window->pads.emplace(device, pad).second)
                    pad_connected.emit(device);
                else
                    SDL_GameControllerClose(pad); // SDL counts how often it was opened
            }
            break;
        case SDL_CONTROLLERDEVICEREMOVED:
            if (const auto at = _window->pads.find(event.cdevice.which); at != _window->pads.end()) {
                SDL_GameControllerClose(at->second);
                _window->pads.erase(at);
                pad_disconnected.emit(event.cdevice.which);
            }
            break;
        default: {
            InputEvent known = _window->translate(event);
            if (known.kind == InputKind::TEXT && known.text.empty()) break;
            known.canvas = _view->to_canvas(known.canvas);
            known.relative /= _view->pixels_per_unit();
            if (event.type != SDL_MOUSEWHEEL) {
                _dispatch(std::move(known));
                break;
            }
            _turn_wheel(known, event.wheel.y, MouseButton::WHEEL_UP, MouseButton::WHEEL_DOWN);
            _turn_wheel(known, event.wheel.x, MouseButton::WHEEL_RIGHT, MouseButton::WHEEL_LEFT);
        }
        }
    }
}

// Each step is a press and a release of a button of its own.
void App::_turn_wheel(InputEvent turn, int steps, MouseButton forth, MouseButton back) {
    turn.button = steps > 0 ? forth : back;
    for (int i = 0; i < std::abs(steps); ++i) {
        for (const bool pressed : {true, false}) {
            turn.pressed = pressed;
            _dispatch(turn);
        }
    }
}

void App::_read_window_size() {
    int width, height, across, down;
    SDL_GL_GetDrawableSize(_window->window, &width, &height);
    SDL_GetWindowSize(_window->window, &across, &down);
    const double pixels = across > 0 ? static_cast<double>(width) / across : 1;
    _window->pixels_per_point = pixels;
    _window->read_display_rate();
    // Both sizes are whole numbers: without rounding, letters would be drawn anew for every size of the window.
    _view->set_pixel_size(width, height,
                          std::round(pixels * 20) / 20 * points_per_unit({across, down}, screen_size() / pixels));
}

double App::points_per_unit(const Vec2& window, const Vec2& screen) {
    constexpr double COARSE = 1440, LINES = 1080;
    constexpr double STEPS = 4; // in one unit: while a window is made larger, its letters seldom change
    const double lines = std::min(screen.x, screen.y); // a screen may stand upright
    if (lines <= COARSE) return 1;
    const double room = std::floor(STEPS * std::min(window.x / 1280, window.y / 720)) / STEPS;
    return std::max(1.0, std::min(lines / LINES, room));
}

// What is held now is let go over another window, and nobody tells us.
void App::_let_go() {
    if (_captured) capture_pointer(false);
    _view->abort_drag();
    for (const auto button : {MouseButton::LEFT, MouseButton::RIGHT, MouseButton::MIDDLE}) {
        if (!Actions::is_down(button)) continue;
        InputEvent release{.kind = InputKind::MOUSE_BUTTON, .button = button};
        release.canvas = _view->pointer();
        _dispatch(release);
    }
    Actions::release_all();
}

// Whether the player's hands are on a pad, after this event and by what was known before.
static bool on_pad(const InputEvent& event, bool before) {
    constexpr double PUSHED = 0.4; // a stick at rest is never quite still
    switch (event.kind) {
    case InputKind::PAD_BUTTON: return true;
    case InputKind::PAD_AXIS: return before || std::abs(event.value) > PUSHED;
    case InputKind::KEY:
    case InputKind::MOUSE_BUTTON: return before && (!event.pressed || event.device < 0); // the game makes some itself
    default: return before;
    }
}

// Two quick presses are for one thing, and what a captured pointer meets is none of the controls. The view judges those
// that both were made with a free one.
bool App::_accept_press(const InputEvent& event) {
    if (event.kind != InputKind::MOUSE_BUTTON || !event.pressed || event.is_wheel()) return true;
    const bool quick = is_quick_after(std::exchange(_press_ms, Clock::ticks_msec()));
    if (quick && _press_captured != _captured) return false;
    _press_captured = _captured;
    return true;
}

void App::_dispatch(InputEvent event) {
    _by_pad = on_pad(event, _by_pad);
    if (!_accept_press(event)) event.use();
    // The letters of a key press that somebody used must not end up in a text field that it opened. Those of one that
    // the field itself used are its own.
    if (event.kind == InputKind::TEXT && _swallow_text) return;
    Actions::track(event);
    for (const auto stage : {InputStage::CAPTURE, InputStage::PAD, InputStage::SHELL, InputStage::TOOLS})
        if (!event.used) _tree->send_input(event, stage);
    const bool by_mouse = event.kind == InputKind::MOUSE_BUTTON || event.kind == InputKind::MOUSE_MOTION;
    if (_captured && by_mouse && !event.used) _tree->send_input(event, InputStage::POINTER);
    const Control* field = event.used ? nullptr : _view->typing();
    // A release ends the press of a control even when somebody else has used it.
    const bool is_release = event.kind == InputKind::MOUSE_BUTTON && !event.pressed;
    if (!event.used || is_release) _view->dispatch(event);
    const bool typed = event.used && field && _view->typing() == field;
    for (const auto stage : {InputStage::WINDOWS, InputStage::GAME})
        if (!event.used) _tree->send_input(event, stage);
    if (event.kind == InputKind::KEY) _swallow_text = event.pressed && event.used && !typed;
}

// --- Pictures

void App::_draw() {
    _view->draw();
    if (_options.mode != Mode::WINDOW) return;
    _window->renderer->begin_frame();
    _update_text_input();
    constexpr Uint32 UNSEEN = SDL_WINDOW_MINIMIZED | SDL_WINDOW_HIDDEN;
    if (SDL_GetWindowFlags(_window->window) & UNSEEN) return SDL_Delay(15); // there is no display to wait for
    _view->render();
    _update_cursor();
    SDL_GL_SwapWindow(_window->window);
    if (!_window->paced) return;
    const int64_t rest = _window->pace.wait(Clock::ticks_usec(), _window->display_rate);
    if (rest > 0) std::this_thread::sleep_for(std::chrono::microseconds(rest));
}

Image App::capture() {
    if (!_window) return {};
    _view->layout();
    _view->draw();
    _window->renderer->begin_frame();
    auto& picture = _window->picture;
    if (!picture) picture = std::make_unique<Texture>(1, 1);
    picture->set_size(_view->pixel_width(), _view->pixel_height());
    _view->render(picture.get());
    return _window->renderer->read_back();
}

// Only while a text field is edited: a handheld shows its keyboard for it, and an input method takes the keys that
// else steer the game.
void App::_update_text_input() {
    const bool typing = _view->typing();
    if (typing == (SDL_IsTextInputActive() == SDL_TRUE)) return;
    if (typing)
        SDL_StartTextInput();
    else
        SDL_StopTextInput();
}

void App::_update_cursor() {
    static constexpr SDL_SystemCursor SHAPES[] = {
        SDL_SYSTEM_CURSOR_ARROW,    SDL_SYSTEM_CURSOR_HAND,   SDL_SYSTEM_CURSOR_SIZEALL,
        SDL_SYSTEM_CURSOR_SIZEWE,   SDL_SYSTEM_CURSOR_SIZENS, SDL_SYSTEM_CURSOR_SIZENWSE,
        SDL_SYSTEM_CURSOR_SIZENESW, SDL_SYSTEM_CURSOR_HAND,   SDL_SYSTEM_CURSOR_IBEAM,
    };
    const int wanted = static_cast<int>(_view->cursor());
    if (wanted == _window->cursor) return;
    _window->cursor = wanted;
    SDL_Cursor*& shape = _window->cursors[wanted];
    if (!shape) shape = SDL_CreateSystemCursor(SHAPES[wanted]);
    SDL_SetCursor(shape);
}

// --- The window

void App::show_pointer(bool on) {
    if (_window) SDL_ShowCursor(on ? SDL_ENABLE : SDL_DISABLE);
}

Vec2 App::screen_size() const {
    SDL_DisplayMode mode;
    if (!_window || SDL_GetDesktopDisplayMode(std::max(SDL_GetWindowDisplayIndex(_window->window), 0), &mode) != 0)
        return {0, 0};
    return Vec2{mode.w, mode.h} * _window->pixels_per_point;
}

void App::capture_pointer(bool on) {
    _captured = on;
    if (on) _view->lose_pointer();
    if (_window) SDL_SetRelativeMouseMode(on ? SDL_TRUE : SDL_FALSE);
}

void App::set_vsync(bool on) {
    if (_options.mode != Mode::WINDOW) return;
    SDL_GL_SetSwapInterval(on ? 1 : 0);
    _window->paced = on;
}

void App::set_clipboard(const std::string& text) {
    if (_window)
        SDL_SetClipboardText(text.c_str());
    else
        _clipboard = text;
}

std::string App::clipboard() const {
    if (!_window) return _clipboard;
    char* text = SDL_GetClipboardText();
    const std::string copy = valid_utf8(text ? text : "");
    SDL_free(text);
    return copy;
}

std::string App::pad_name(int device) const {
    if (!_window) return "";
    const auto at = _window->pads.find(device);
    const char* name = at == _window->pads.end() ? nullptr : SDL_GameControllerName(at->second);
    return name ? name : "";
}

} // namespace kt
