#pragma once

#include "screen/windows/fitting_window.h"

namespace kt {

class HullStage;

// The circle on which the slots stand, each type in its own third: high at the top, mid on the right, low on the left.
struct SlotRing {
    explicit SlotRing(const Vec2& area);

    Vec2 center;
    double slot; // the side of a slot with room around it
    double radius; // to the middle of the slots
    double inner; // of the disc on which the hull turns

    struct Span {
        double step; // degrees between two slots
        double size; // the side of each
    };
    Span span(int slots) const; // they close up, then shrink, before they leave their third
    Rect place(Slot type, int number, int slots) const; // of the slot with that number among those of its type
    static double angle(Slot type); // of the middle of its third, in degrees, clockwise from the right
};

// The ring with the hull in its middle. It takes modules from anywhere.
class FittingWindow::Wheel : public Control {
public:
    explicit Wheel(FittingWindow& window);

    void build(const std::string& hull, const Fit& fit);
    void light_slots(); // after `drag_type` changed

protected:
    void arrange() override;
    void draw(Canvas& canvas) override;
    bool uses_pointer() const override { return true; }

private:
    int _count(Slot type) const;

    FittingWindow& _window;
    HullStage* _stage;
    std::vector<FitSlot*> _fit_slots; // as the hull has them
};

class FittingWindow::FitSlot : public Control {
public:
    FitSlot(FittingWindow& window, int index, Slot type);

    void set_module(std::string_view id); // "" for an empty one
    Slot type() const { return _type; }

protected:
    void draw(Canvas& canvas) override;
    bool uses_pointer() const override { return true; }
    bool can_start_drag() const override { return !_id.empty(); }
    std::unique_ptr<Drag> start_drag(const Vec2&) override { return _window.drag_slot(_index); }
    std::string tooltip_at(const Vec2&) const override { return _window.slot_tooltip(_index); }
    void on_hover(bool) override { redraw(); }

private:
    void _draw_module(Canvas& canvas) const;

    FittingWindow& _window;
    int _index;
    Slot _type;
    std::string _id;
};

} // namespace kt
