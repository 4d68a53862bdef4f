#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/scene/input.h"
#include "engine/scene/tree.h"

namespace kt {

class Image;
class View;

// The program around the tree: window, OpenGL, devices and the loop. It runs in three ways: in a window; offscreen,
// where every frame is 1/60 s of game time, nothing sleeps and pictures are drawn only when somebody asks for one; and
// headless, without SDL's video and without OpenGL, one `step` at a time.
class App {
public:
    enum class Mode { WINDOW, OFFSCREEN, HEADLESS };
    struct Options {
        Mode mode = Mode::WINDOW;
        std::string title = "Kestrune";
        Vec2 size{1280, 800};
        bool fullscreen = false;
        bool takes_focus = true; // when its window opens
        std::vector<std::string> arguments;
    };

    explicit App(const Options& options);
    ~App();
    static App* instance(); // null when none is running

    Mode mode() const { return _options.mode; }
    bool has_argument(std::string_view argument) const;
    const std::vector<std::string>& arguments() const { return _options.arguments; }

    Tree& tree() { return *_tree; }
    View& view() { return *_view; } // the window's
    // Above every scene: services that live as long as the program.
    Node& services() { return *_services; }

    int run(); // until `quit`; returns its code
    void quit(int code = 0);
    // One frame of `delta` seconds, drawing callbacks included.
    void step(double delta = 1.0 / 60);

    // An event as if it came from a device: it takes the same road.
    void send(InputEvent event);
    // Draws what is there now and gives its picture; headless an empty image.
    Image capture();

    void set_pointer(const Vec2& canvas); // also tells everyone that it moved
    void show_pointer(bool on);
    // Hidden, and giving only relative motion; let go when the window loses the focus.
    void capture_pointer(bool on);
    void set_clipboard(const std::string& text);
    std::string clipboard() const;
    void set_fullscreen(bool on);
    void set_vsync(bool on); // frames wait for the display, as at the start, or come as fast as they can
    Signal<> keyboard_changed; // its layout: the keys carry other letters now
    Signal<int> pad_connected;
    Signal<int> pad_disconnected;
    std::string pad_name(int device) const; // empty when none is there

private:
    struct Window;

    void _poll();
    void _read_window_size();
    void _let_go();
    void _dispatch(InputEvent& event);
    void _draw();
    void _update_cursor();
    void _update_text_input();

    Options _options;
    std::unique_ptr<Window> _window; // null when headless
    std::unique_ptr<Tree> _tree;
    Node* _services = nullptr;
    View* _view = nullptr;
    std::vector<InputEvent> _queue;
    std::string _clipboard; // without a window
    bool _swallow_text = false; // the key press was used: the text that follows it is too
    bool _running = true;
    int _exit_code = 0;
};

} // namespace kt
