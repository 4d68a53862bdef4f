#pragma once

#include "screen/core/window.h"
#include "screen/hud.h"
#include "screen/window_list.h"

namespace kt {

// A window with nothing in it. A test that needs several of them numbers them.
template <int NUMBER> class BlankWindow : public Window {
public:
    using Window::Window;
};

template <int NUMBER = 0>
Window& blank_window(Hud& hud, std::string_view title, double width = 300, double height = 200) {
    static WindowRow row;
    row = {.name = title, .title = title, .make = make_window<BlankWindow<NUMBER>>, .size = {width, height}};
    return hud.window(row);
}

} // namespace kt
