#pragma once

#include <string>

#include "engine/ui/control.h"
#include "screen/windows/inventory_window.h"

namespace kt {

// A tile: the picture of a stack or a ship with its badges, and its name below. It draws all of that itself, so that
// hundreds of them are quickly made.
class InventoryWindow::Slot : public Control {
public:
    static constexpr double WIDTH = 84, HEIGHT = 112, GAP = 6; // least sizes
    static constexpr double TEXT = 10;

    Slot(InventoryWindow& inv, Tile tile);

    const Store store; // NONE: of a ship
    const std::string id;
    const int uid; // of a ship
    const std::string key; // in the selection
    long long count;

    bool shows(const Tile& tile) const;
    void update_to(const Tile& tile); // that it shows already
    void set_selected(bool on);
    bool is_selected() const { return _selected; }

protected:
    Vec2 content_minimum() const override;
    void draw(Canvas& canvas) override;
    std::string tooltip_at(const Vec2& at) const override;
    bool uses_pointer() const override { return true; }
    void control_input(InputEvent& event) override;
    void on_hover(bool) override { redraw(); }
    bool can_start_drag() const override { return uid == 0; }
    std::unique_ptr<Drag> start_drag(const Vec2& at) override;

private:
    void _draw_icon(Canvas& canvas, const Rect& box, const Color& kind) const;
    void _draw_badges(Canvas& canvas, const Rect& box) const;
    void _draw_name(Canvas& canvas, double top) const;
    std::string _name() const;

    InventoryWindow& _inv;
    const bool _carried;
    bool _selected = false;
};

} // namespace kt
