#pragma once

#include <span>
#include <string>
#include <vector>

#include "engine/ui/control.h"

namespace kt {

class Gamepad;

// Keeps the interface legible and whole: the layout for handhelds, the size of all texts, and windows that would stick
// out of the screen.
class ScreenFit : public Node {
public:
    ScreenFit(Gamepad& pad, bool handheld);

    // Small screens get a canvas of 1280 x 800, on which no control has texts below size 12. What a control draws by itself
    // keeps the size that it chose.
    static bool is_handheld(std::span<const std::string> arguments, bool steam_deck, const Vec2& screen, bool phone);

    double text_scale() const { return _text_scale; } // kept for every later start
    void set_text_scale(double scale);
    void next_text_scale();

    // Once a frame: those just opened are fitted and, with a pad, get the focus. Its cursor ends with the last one.
    void follow_windows();
    struct Place {
        Rect rect; // in units of the window, which is drawn at `scale`
        double scale;
    };
    // Where a window stands as a whole: as it is if possible, else moved, smaller, and at last drawn smaller.
    static Place fitted(const Rect& window, const Vec2& least, const Vec2& screen);

private:
    struct Due {
        Ref<Control> window;
        int frames;
    };

    void _raise_fonts_of(Node& node);
    void _apply_text_scale();
    void _fit_open_windows();
    static void _fit(Control& window);

    Gamepad& _pad;
    double _text_scale = 1;
    std::vector<uint64_t> _open, _open_before; // ids
    std::vector<Due> _due;
    std::vector<Ref<Control>> _entered; // in this frame
};

} // namespace kt
