#pragma once

#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/math.h"
#include "engine/render/draw_list.h"
#include "engine/render/texture_ref.h"
#include "engine/ui/font.h"
#include "engine/ui/style.h"

namespace kt {

enum class Align { BEGIN, CENTER, END, FILL };

// How much of the spare room lies before what is aligned.
constexpr double room_before(Align align, double spare) {
    return align == Align::END ? spare : align == Align::CENTER ? spare / 2 : 0;
}

// Where a canvas stands in its view.
struct CanvasPlace {
    Vec2 origin{0}; // on the view's canvas
    double scale = 1; // canvas units a unit of its own
    double pixels = 1; // pixels a canvas unit: edges and glyphs meet whole pixels
    Color tint;
    Rect clip = EVERYWHERE; // on the view's canvas

    static constexpr Rect EVERYWHERE{-16000, -16000, 32000, 32000};
    bool operator==(const CanvasPlace&) const = default;
};

// Drawing on a control, in its own units. What is drawn is kept until the control clears it. Without a window
// everything is recorded all the same, so a test reads back texts and shapes.
class Canvas {
public:
    void rect(const Rect& area, const Color& color);
    void frame(const Rect& area, const Color& color, double width = 1); // the line lies within the area
    void style(const Rect& area, const FlatStyle& style);
    void line(Vec2 from, Vec2 to, const Color& color, double width = 1);
    void dashed_line(Vec2 from, Vec2 to, const Color& color, double width = 1, double dash = 4);
    void polyline(std::span<const Vec2> points, const Color& color, double width = 1);
    // Angles are radians, clockwise on the screen from the right.
    void arc(Vec2 center, double radius, double from, double to, int points, const Color& color, double width = 1);
    void disc(Vec2 center, double radius, const Color& color);
    void circle(Vec2 center, double radius, int points, const Color& color, double width = 1);
    void polygon(std::span<const Vec2> points, const Color& color); // convex
    void polygon(std::span<const Vec2> points, std::span<const Color> colors);
    void texture(const TextureRef& texture, const Rect& area, const Color& tint = {});

    // `at` is the left end of the baseline. Within a `width` the text is aligned; a wider text starts at its left edge
    // and isn't cut. Blanks count.
    void text(Vec2 at, std::string_view text, double size, const Color& color, Align align = Align::BEGIN,
              double width = -1, const Font& font = Font::regular());
    // The letters' edges, drawn with a pen of that width. It goes under the text of the same place, which covers half.
    void text_outline(Vec2 at, std::string_view text, double size, const Color& color, double width,
                      Align align = Align::BEGIN, double within = -1);

    // Cuts what is drawn next at an area, until the next call. Without an argument nothing is cut any more.
    void clip(const Rect& area = CanvasPlace::EVERYWHERE);

    void clear();
    bool empty() const { return _marks.empty(); }
    // Appends the triangles of everything drawn.
    void emit(DrawList& list, const CanvasPlace& place) const;

    // --- What was drawn, for tests
    struct Text {
        std::string text;
        Vec2 at; // the left end of its baseline
        double size;
        Color color;
    };
    struct Shape {
        enum Kind { RECT, FRAME, STYLE, LINE, POLYGON, TEXTURE } kind;
        Rect bounds;
        Color color;
    };
    // In the units and at the place of the view's canvas, when the control's own place is given.
    std::vector<Text> texts(const CanvasPlace& place = {}) const;
    std::vector<Shape> shapes(const CanvasPlace& place = {}) const;

private:
    enum class Kind : uint8_t { RECT, FRAME, STYLE, LINE, DISC, POLYGON, BLEND, TEXTURE, TEXT, OUTLINE, CLIP };
    // One call. Points, characters, colours, styles and textures stand in lists of their own.
    struct Mark {
        Kind kind;
        bool closed = false; // a line that ends where it began
        uint32_t first = 0, count = 0;
        uint32_t extra = 0; // the texture, or the first of the colours
        Rect area; // of a text: its baseline's left end and its advance
        Color color;
        double width = 0; // of lines and outlines
        double size = 0;
        const Font* font = nullptr;
    };

    // Begins a shape of so many points, which the caller adds.
    void _shape(Kind kind, size_t points, const Color& color, double width = 0);
    void _text(Kind kind, Vec2 at, std::string_view text, double size, const Color& color, double width, Align align,
               double within, const Font& font);

    std::vector<Mark> _marks;
    std::vector<Vec2> _points;
    std::vector<Color> _colors;
    std::vector<FlatStyle> _styles;
    std::vector<TextureRef> _textures;
    std::string _chars;
};

} // namespace kt
