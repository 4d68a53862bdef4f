#pragma once

#include "engine/ui/control.h"

namespace kt {

// Pressed by releasing the left button inside, or by accepting while it has the focus. What is drawn with `on_draw`
// lies above its face; children that ignore the mouse may stand on it.
class Button : public Control {
public:
    explicit Button(std::string_view text = "");

    const std::string& text() const { return _text; }
    void set_text(std::string_view text); // may have several lines
    void set_font_size(double size) { set_look(SizeItem::FONT, size); }
    void set_text_align(Align align);
    void set_clip_text(bool on); // a long text is cut at the edge instead of making the button wider
    // Without a size the icon keeps the picture's own. Where there is no text it stands in the middle.
    void set_icon(TextureRef icon, const Vec2& size = {0, 0});
    void set_icon_stretched(bool on); // makes the icon as large as the button allows
    void set_flat(bool on); // draws no face while nobody points at it

    void set_toggles(bool on);
    bool is_on() const { return _on; }
    void set_on(bool on); // signals as if the player had done it
    void set_on_quietly(bool on);

    bool once = false; // two quick presses do it once: each would buy, start or delete another thing
    Signal<> pressed;
    Signal<bool> toggled;

    ControlKind kind() const override { return ControlKind::BUTTON; }

protected:
    Vec2 content_minimum() const override;
    void draw(Canvas& canvas) override;
    void control_input(InputEvent& event) override;
    bool uses_pointer() const override { return true; }
    void on_hover(bool) override { redraw(); }
    void on_press_lost() override;

    virtual void press(); // toggles and signals
    bool held() const { return _held; }
    bool lies_pressed() const { return _on || (_held && _inside); }
    StyleItem state() const;
    const Color& text_color() const;
    void draw_text(Canvas& canvas, const Rect& area) const;
    bool clips_text() const { return _clip_text; }

    double room_at_end = 0; // the width that icon and text leave free at the right

private:
    Vec2 _text_size() const;
    Vec2 _icon_room() const; // the icon's own size

    std::string _text;
    TextureRef _icon;
    Vec2 _icon_size{0};
    Align _text_align = Align::CENTER;
    bool _clip_text = false, _icon_stretched = false, _flat = false, _toggles = false;
    bool _on = false, _held = false, _inside = false;
};

} // namespace kt
