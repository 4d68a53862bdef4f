#pragma once

#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "engine/ui/panel.h"

namespace kt {

class Label;
class PhoneNews;
class PhoneShell;

// Lets each window of the game fill the screen above the bar. This is the header over the one on top.
class PhoneWindows : public Panel {
public:
    explicit PhoneWindows(PhoneShell& shell);

    static bool fills_screen(std::string_view key); // panels and a few small windows keep their size
    void refresh(); // each frame
    PhoneNews* news = nullptr;
    bool close_top(); // false when none is open
    void close_all();

protected:
    void ready() override;

private:
    struct Window {
        std::string_view key;
        Control* panel;
    };
    std::vector<Window> _open() const; // the topmost last
    void _fit(std::string_view key, Control& panel);

    PhoneShell& _shell;
    Label* _title = nullptr;
    std::string _key; // of the window on top
    std::set<uint64_t> _styled; // ids of windows that suit a phone
};

} // namespace kt
