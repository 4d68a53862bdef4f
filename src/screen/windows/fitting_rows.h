#pragma once

#include "screen/windows/fitting_window.h"

namespace kt {

inline constexpr Color DRONE_GREEN{0.55, 1, 0.65}; // everything about drones on the fitting screen

// A stack to drag to where it is wanted. A double click sends one unit there. It draws itself: there may be hundreds.
class FittingWindow::StackTile : public Control {
public:
    static constexpr double THUMB = 60; // its least side on a phone

protected:
    StackTile(FittingWindow& window, Store store, const Ware& ware);
    virtual void send_one() = 0;

    void control_input(InputEvent& event) override;
    bool uses_pointer() const override { return true; }
    bool can_start_drag() const override { return true; }
    std::unique_ptr<Drag> start_drag(const Vec2& at) override;
    void on_hover(bool) override { redraw(); }

    FittingWindow& _window;
    Store _store; // where the stack lies
    Ware _ware;
};

// A row of the browser.
class FittingWindow::ModRow : public StackTile {
public:
    ModRow(FittingWindow& window, Store store, const Ware& ware);

    const std::string& id() const { return _ware.id; }
    void show_count(long long count); // and what the module does on the edited hull now

protected:
    Vec2 content_minimum() const override;
    void draw(Canvas& canvas) override;
    std::string tooltip_at(const Vec2& at) const override;
    void send_one() override { _window.fit_from(_store, _ware.id); }

private:
    std::string _about() const;
    Color _color() const;
};

// A stack in the drone bay.
class FittingWindow::DroneChip : public StackTile {
public:
    DroneChip(FittingWindow& window, const Ware& ware);

protected:
    Vec2 content_minimum() const override;
    void draw(Canvas& canvas) override;
    std::string tooltip_at(const Vec2& at) const override;
    void send_one() override { _window.unload_drone(_ware.id, 1); }

private:
    std::string _text() const;
};

} // namespace kt
