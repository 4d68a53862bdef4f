#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/ui/panel.h"

namespace kt {

class Label;
class PhoneNews;
class PhoneShell;
class Window;

std::string window_title(std::string_view key); // "Star Map" for "win_STAR MAP"

// Lets each window of the game fill the screen above the bar. This is the header over the one on top.
class PhoneWindows : public Panel {
public:
    explicit PhoneWindows(PhoneShell& shell);

    void refresh(); // each frame
    PhoneNews* news = nullptr;
    bool close_top(); // or folds the list that lies over it; false when no window is open
    void close_all();
    bool fold_list(); // of all windows, where it lies over one; false when it doesn't

protected:
    void ready() override;

private:
    std::vector<Window*> _open() const; // the topmost last
    void _fit(Window& window);

    PhoneShell& _shell;
    Label* _title = nullptr;
    uint64_t _top = 0; // id of the window that the header names
};

} // namespace kt
