#pragma once

#include "engine/ui/scroll_bar.h"

namespace kt {

enum class ScrollMode {
    OFF, // the content is never longer that way than the area, and its minimum counts for the area
    AUTO, // with a bar as soon as there is something to scroll
    NO_BAR, // scrolls, but shows no bar
};

// A window onto its one child, which fills it when smaller. The values survive when the content is cleared and filled
// again within a frame. The margin of its style belongs to the area: presses and drops count there too. Children that
// float, such as a selection band, are no content.
class Scroll : public Control {
public:
    explicit Scroll(ScrollMode across = ScrollMode::OFF, ScrollMode down = ScrollMode::AUTO);

    LayoutValue<ScrollMode> across, down;
    void set_style(const FlatStyle& style) { set_look(StyleItem::NORMAL, style); }
    bool follows_focus = false; // scrolls a control that gets the focus into view

    bool scrolls() const { return _across_bar.needed() || _down_bar.needed(); } // there is more than can be seen
    Vec2 scroll() const { return {_across_bar.value(), _down_bar.value()}; }
    // Kept in range at the next layout, so it can be set together with new content.
    void set_scroll(const Vec2& value);
    void scroll_to(const Control& below); // as little as needed to see it

    ControlKind kind() const override { return ControlKind::SCROLL_AREA; }

protected:
    Vec2 content_minimum() const override;
    void arrange() override;
    void draw(Canvas& canvas) override;
    void part_input(InputEvent& event) override; // presses on the bars
    void control_input(InputEvent& event) override; // the wheel
    void on_hover(bool) override { redraw(); }
    void reveal(Control& below) override;
    bool swipe(const Vec2& by) override;
    void on_press_lost() override;
    Rect clip_area() const override { return _window; }

private:
    Control* _content() const;
    Sides _margin() const { return look(StyleItem::NORMAL).margin; }
    void _fit(const Vec2& least);
    void _place_content();

    ScrollBar _across_bar{*this, false}, _down_bar{*this, true};
    Rect _window; // within the margin, without the bars
    Vec2 _whole{0}; // the content's size
    Vec2 _wish{-1, -1}; // a scroll value set since the last layout
    Ref<Control> _reveal; // asked for since the last layout
};

} // namespace kt
