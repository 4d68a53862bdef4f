#pragma once

#include "engine/ui/control.h"

namespace kt {

// Titles side by side, one of them current. A bar too narrow for them scrolls with the wheel and with arrows; it never
// asks for more width.
class TabBar : public Control {
public:
    TabBar();

    struct Tab {
        std::string title;
        bool disabled = false;
    };
    int add_tab(std::string title); // returns its index; the first one becomes current without a signal
    void set_title(int tab, std::string title);
    void set_tab_disabled(int tab, bool on);
    void clear_tabs();
    int tab_count() const { return static_cast<int>(_tabs.size()); }
    const Tab& tab(int index) const { return _tabs[index]; }

    int current() const { return _current; } // -1 without tabs
    void set_current(int tab); // signals when it changed
    int tab_at(const Vec2& at) const; // -1 where there is none
    Signal<int> changed;

    ControlKind kind() const override { return ControlKind::TAB_BAR; }

protected:
    Vec2 content_minimum() const override;
    void draw(Canvas& canvas) override;
    void control_input(InputEvent& event) override;
    bool uses_pointer() const override { return true; }
    void on_hover(bool on) override;
    void on_size() override { _reveal(); }

private:
    double _width_of(const Tab& tab) const;
    Rect _rect_of(int tab) const;
    double _all_width() const;
    double _room() const; // the width that is left for titles
    void _scroll_by(double by);
    void _reveal(); // scrolls to the current tab
    void _changed_tabs();

    std::vector<Tab> _tabs;
    int _current = -1, _over = -1;
    double _scroll = 0;
};

} // namespace kt
