#pragma once

#include <string>
#include <string_view>

#include "engine/ui/rich_document.h"
#include "engine/ui/scroll_bar.h"

namespace kt {

// A text of several styles, with tables, images, links and hints, that may scroll. These are all its tags; anything
// else in brackets is printed as it stands:
//
//   [b]  [color=#rrggbb]  [font_size=N]  [table=N]  [cell]  [url=TARGET]  [hint=TEXT]  [lb] for "["
//   [cell expand=K] takes K shares of the spare width; [cell least=N] is at least N text sizes wide; [cell right] is for
//   figures, which end at its right edge
//   [code] in letters of one width, so that blanks line up columns
class RichText : public Control {
public:
    explicit RichText(std::string_view text = "");

    bool markup = true; // whether tags of texts that are set from now on count
    void set_text(std::string_view text);
    void clear();
    // Goes on in the style that is open.
    void append(std::string_view text);
    // The picture goes on in the line, at its middle, and keeps its proportions.
    void append_image(const TextureRef& image, double height);
    // A text that shows as it is when it stands in markup.
    static std::string escape(std::string_view text);
    std::string plain_text() const;
    int line_count() const { return _document.line_count(); } // before wrapping

    LayoutValue<Align> text_align{this, Align::BEGIN};
    LayoutValue<bool> wraps{this, true};
    // Makes it as high as its text at its present width and, where that doesn't wrap, as wide. It then never scrolls.
    void set_fits_content(bool on);
    bool follows_end = false; // new lines scroll it on, unless the player has scrolled back
    void set_selectable(bool on); // with the mouse; Ctrl+C copies
    std::string selected_text() const;
    void scroll_to_end();
    ScrollBar& bar() { return _bar; }

    Signal<const std::string&> link_clicked;
    Signal<const std::string&> link_entered; // the pointer came upon it
    Signal<const std::string&> link_left;

    ControlKind kind() const override { return ControlKind::RICH_TEXT; }

protected:
    Vec2 content_minimum() const override;
    void arrange() override;
    void draw(Canvas& canvas) override;
    void part_input(InputEvent& event) override;
    bool swipe(const Vec2& by) override { return _bar.swipe(by.y); }
    void control_input(InputEvent& event) override;
    bool uses_pointer() const override { return _selectable || _document.has_links(); }
    std::string tooltip_at(const Vec2& at) const override;
    Cursor cursor_at(const Vec2& at) const override;
    void on_hover(bool on) override;
    void on_focus(bool) override { redraw(); }
    void on_press_lost() override;

private:
    RichDocument::Look _look() const;
    Vec2 _in_text(const Vec2& at) const;
    void _changed();
    void _key(InputEvent& event);
    void _hover_link(const std::string& link);

    mutable RichDocument _document; // asked for its height, it sets its lines
    ScrollBar _bar{*this};
    RichDocument::Place _from, _to; // the selection, as it was made
    std::string _hovered_link, _pressed_link;
    bool _fits = false, _selectable = false, _selecting = false, _to_end = false;
};

} // namespace kt
