#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "engine/base/json.h"
#include "engine/base/ordered_map.h"
#include "engine/ui/control.h"

namespace kt {

class Hud;
class Task;

// Where the player put a window. Without a size it is as large as it was made.
struct LayoutEntry {
    Vec2 at{0};
    std::optional<Vec2> size;
};

// What the player moves and resizes, windows as well as panels of the HUD. A file remembers by their keys where they were
// put. `WindowLayout` places the others.
class Places : public Node {
public:
    explicit Places(Hud& hud);

    // How the panel is anchored now is its home; a window is hidden now.
    void make_draggable(Control& panel, std::string_view key);
    void forget_draggable(std::string_view key, const Control& panel); // unless the key is another's by now
    OrderedMap<std::string, Ref<Control>> draggables; // by key
    bool is_dragged(const Control& panel) const;
    static void detach_anchors(Control& panel); // it stays where it is, measured from the top left corner
    static void clamp_on_screen(Control& panel);

    std::optional<LayoutEntry> placed(std::string_view key) const; // by the player
    void put_in_place(std::string_view key); // where the player has placed it, or as near as it fits
    void put_all_in_place();
    void forget_place(std::string_view key);
    void reset(); // everything goes home
    bool loaded() const { return _layout != nullptr; } // two frames after the start

protected:
    void ready() override;

private:
    // The window that the player holds, by its face or by its edges: -1 left or top, 1 right or bottom.
    struct Grip {
        Ref<Control> panel;
        std::string key;
        int edge_x = 0, edge_y = 0;
        Vec2 at{0}; // where on the window it was taken
        bool moved = false;
        bool resizes() const { return edge_x || edge_y; }
    };
    void _on_panel_input(Control& panel, const std::string& key, InputEvent& event);
    void _let_go();
    void _store_place(const Control& panel, const std::string& key, bool sized);
    Task _load();

    Hud& _hud;
    Grip _grip;
    std::unique_ptr<Json> _layout; // the file "ui_layout.json": also what this version can't use
};

} // namespace kt
