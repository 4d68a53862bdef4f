#pragma once

#include <functional>
#include <vector>

#include "engine/scene/node.h"
#include "windows/compare_entry.h"

namespace kt {

class Control;
class Hud;

// Items and hulls side by side, the better figure marked.
class CompareWindow : public Node {
public:
    explicit CompareWindow(Hud& hud) : _hud(hud) {}

    Control* win = nullptr;
    std::vector<CompareEntry> entries;
    void toggle() {}
    // Adds "Add to comparison" and the like to the open menu.
    void menu_items(const CompareEntry& /* subject */) {}
    // What `show` would have shown, without showing it.
    CompareEntry probe_cb(const std::function<void()>& /* show */) { return {}; }

private:
    Hud& _hud;
};

} // namespace kt
