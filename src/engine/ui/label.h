#pragma once

#include "engine/ui/control.h"
#include "engine/ui/text_layout.h"

namespace kt {

enum class Overflow { NONE, CLIP, ELLIPSIS };

// Text that nobody edits. Blanks and line breaks count; an empty one is a line high. It ignores the mouse.
class Label : public Control {
public:
    explicit Label(std::string_view text = "");
    Label(std::string_view text, double font_size);
    Label(std::string_view text, double font_size, const Color& color);

    const std::string& text() const { return _text; }
    void set_text(std::string_view text);
    void set_font_size(double size) { set_look(SizeItem::FONT, size); }
    void set_color(const Color& color) { set_look(ColorItem::TEXT, color); }
    void set_text_align(Align across, Align down = Align::CENTER);
    void set_wrap(Wrap wrap);
    // A clipped or wrapped text has no width of its own.
    void set_overflow(Overflow overflow);
    void set_max_lines(int lines); // 0 shows all

    ControlKind kind() const override { return ControlKind::LABEL; }

protected:
    Vec2 content_minimum() const override;
    void draw(Canvas& canvas) override;

private:
    const std::vector<TextLine>& _broken() const;

    std::string _text;
    Align _across = Align::BEGIN, _down = Align::CENTER;
    Wrap _wrap = Wrap::OFF;
    Overflow _overflow = Overflow::NONE;
    int _max_lines = 0;
    mutable std::vector<TextLine> _lines; // as broken last
    mutable double _lines_width = -1, _lines_size = 0;
};

} // namespace kt
