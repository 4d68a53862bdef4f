#pragma once

#include <string>

#include "engine/scene/node.h"
#include "windows/compare_entry.h"

namespace kt {

class Control;
class Hud;
class Label;

// A hull to turn and to look at from all sides.
class ShipPreviewWindow : public Node {
public:
    explicit ShipPreviewWindow(Hud& hud) : _hud(hud) {}

    Control* win = nullptr;
    Label* title = nullptr;
    std::string hull_id; // shown last; "" until then
    void open() {}
    void show_hull(std::string_view /* hull */) {}
    // Adds "Preview" to the open menu when it is about a ship.
    void menu_items(const CompareEntry& /* subject */) {}

private:
    Hud& _hud;
};

} // namespace kt
