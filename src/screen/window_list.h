#pragma once

#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "screen/core/placement.h"

namespace kt {

class Hud;
class Window;

// All that others have to know about a window: the window bar, placement, keys, phones and pads read it here.
struct WindowRow {
    std::string_view name = ""; // in the window bar; without one it is listed there only while it is open
    std::string_view title; // in its frame
    std::unique_ptr<Window> (*make)(Hud& hud) = nullptr; // make_window<Wallet>
    Vec2 size{0}; // at first, unless the content needs more
    Home home{}; // where it opens, until the player moves it
    std::vector<std::string_view> beside{}; // keys of the windows that it is usually open with
    bool stays = false; // until its owner closes it: Escape leaves it, and it has no " X "
    std::string_view action = ""; // of the key that opens and closes it, see controls_actions.cpp
    std::string_view tip = "";
    std::string (*tip_now)(Hud& hud) = nullptr; // a tip that changes
    bool (*listed)(Hud& hud) = nullptr; // where the bar lists it; everywhere without
    std::string_view saved_as = ""; // the key of its place in the layout file; "win_" and the title without one

    // Of a row without a window, which switches a panel of the HUD on and off.
    void (*flip)(Hud& hud) = nullptr;
    bool (*is_on)(Hud& hud) = nullptr;

    std::string place_key() const;
    bool is_listed(Hud& hud) const { return !name.empty() && (!listed || listed(hud)); }
    bool only_docked() const; // the bar lists it at stations alone: it closes when the ship leaves
};

std::span<const WindowRow> window_list(); // in the order of the window bar
const WindowRow* listed_window(Hud& hud, std::string_view name); // null where the bar doesn't list one of this name
const WindowRow* window_row(std::string_view key); // by the key of its place; null for the HUD's own panels

} // namespace kt
