#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/clock.h"
#include "engine/scene/input.h"
#include "engine/scene/tree.h"

namespace kt {

class Image;
class View;

// The program around the tree: window, OpenGL, devices and the loop. It runs in three ways: in a window; offscreen,
// where every frame is 1/60 s of game time, nothing sleeps and pictures are drawn only when somebody asks for one; and
// headless, without SDL's video and without OpenGL, one `step` at a time. An offscreen run begins at the date in the
// environment variable SOURCE_DATE_EPOCH, where it is set: two such runs see the same.
class App {
public:
    enum class Mode { WINDOW, OFFSCREEN, HEADLESS };
    struct Options {
        Mode mode = Mode::WINDOW;
        std::string title; // of the window
        Vec2 size{1280, 800}; // of the window, in points
        bool maximized = false; // the window fills the screen at first; the argument "--size=1920x1080" replaces both
        bool fullscreen = false;
        bool takes_focus = true; // the window takes the keyboard when it opens
        std::vector<std::string> arguments;
    };

    explicit App(const Options& options);
    ~App();
    static App* instance(); // null when none is running

    Mode mode() const { return _options.mode; }
    bool has_argument(std::string_view argument) const;
    const std::vector<std::string>& arguments() const { return _options.arguments; }

    Tree& tree() { return *_tree; }
    View& view() { return *_view; } // the view that fills the window
    // The parent of services that live as long as the program, whatever the scene.
    Node& services() { return *_services; }

    int run(); // returns the code given to `quit`
    void quit(int code = 0);
    bool quits() const { return !_running; }
    // The player wants to leave, by closing the window or otherwise. Whoever listens to `close_asked` decides; without a
    // listener the program ends. The system's own signals to end never come here: they end it at once.
    void ask_to_close();
    Signal<> close_asked;
    void fail(const std::string& why); // tells the player and quits with 1
    // In a window of the system's own where there are any, and in the terminal.
    static void tell_failure(const Options& options, const std::string& why);
    // One frame of `delta` seconds, drawing callbacks included.
    void step(double delta = 1.0 / 60);

    // Sends an event down the road of those that come from devices.
    void send(InputEvent event);
    // Draws what is there now and gives its picture; headless an empty image.
    Image capture();

    // Whether the player's last press was one of a pad. Text fields then wait for its confirm button.
    bool played_by_pad() const { return _by_pad; }
    Vec2 screen_size() const; // of the whole screen that the window is on, in pixels; zero when headless
    // How many points a unit of the interface covers, in a window of this size. A screen finer than 1440 lines shows as
    // much as one of 1080 does, only sharper; a small window on it keeps room for 1280 x 720 units.
    static double points_per_unit(const Vec2& window, const Vec2& screen);
    void show_pointer(bool on);
    // Hidden, and giving only relative motion. Its events come first to whoever listens to `InputStage::POINTER`.
    void capture_pointer(bool on);
    bool pointer_captured() const { return _captured; } // no longer when the window lost the focus
    void set_clipboard(const std::string& text);
    std::string clipboard() const;
    void set_vsync(bool on); // frames keep to the display's rate, as at the start, or come as fast as they can
    Signal<> keyboard_changed; // the keys carry other letters now
    Signal<int> pad_connected;
    Signal<int> pad_disconnected;
    std::string pad_name(int device) const; // empty when none is there

private:
    struct Window;

    void _poll();
    void _turn_wheel(InputEvent turn, int steps, MouseButton forth, MouseButton back);
    void _read_window_size();
    void _let_go();
    void _dispatch(InputEvent event);
    bool _accept_press(const InputEvent& event);
    void _draw();
    void _update_cursor();
    void _update_text_input();

    Options _options;
    std::unique_ptr<Window> _window; // null when headless
    std::unique_ptr<Tree> _tree;
    Node* _services = nullptr;
    View* _view = nullptr;
    std::vector<InputEvent> _queue;
    std::string _clipboard; // stands in for the system's when there is no window
    bool _by_pad = false, _captured = false;
    int64_t _press_ms = Clock::LONG_AGO; // of the last press
    int64_t _close_ms = Clock::LONG_AGO; // when the player last wanted to leave
    bool _press_captured = false; // of the last one that counted
    bool _swallow_text = false; // a key press was used: so is the text that follows it
    bool _running = true;
    int _exit_code = 0;
};

} // namespace kt
