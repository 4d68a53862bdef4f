#pragma once

#include <compare>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/ui/canvas.h"

namespace kt {

// A text with markup, set in lines: paragraphs and tables one below the other. Lines are set anew only where the text
// or the width has changed, and only the visible ones are drawn, so a long log costs no more than a short one.
class RichDocument {
public:
    struct Look {
        double size = 13, bold_size = 13, mono_size = 13;
        double gap_across = 14, gap_down = 3; // between the cells of a table
        double line_gap = 0;
        Align align = Align::BEGIN; // of lines outside tables
        bool wraps = true;
        bool operator==(const Look&) const = default;
    };

    void clear();
    // Goes on in the style that is open.
    void append(std::string_view text, bool markup);
    void append_image(const TextureRef& image, double height);

    // Returns the height. Without a width no line is wrapped.
    double lay_out(double width, const Look& look);
    double width() const; // of the longest line in the last layout
    int line_count() const;
    bool empty() const { return _blocks.empty(); }
    bool has_links() const;

    // A place in the text, in reading order.
    struct Place {
        int block = 0, cell = 0, line = 0;
        size_t byte = 0;
        auto operator<=>(const Place&) const = default;
    };
    Place place_at(const Vec2& at) const; // the nearest
    Place end() const;
    std::string plain_text(const Place& from, const Place& to) const;

    // What a tag said about the text at a point; empty where there is none.
    const std::string& link_at(const Vec2& at) const { return _tag_at(at, &Style::link); }
    const std::string& hint_at(const Vec2& at) const { return _tag_at(at, &Style::hint); }

    struct Ink {
        Color color, shadow;
        Vec2 shadow_offset;
        FlatStyle selected;
        Place from, to; // the selection
    };
    // Lines between `top` and `bottom` of the text, which stands at `at`.
    void draw(Canvas& canvas, const Vec2& at, double top, double bottom, const Ink& ink) const;

private:
    struct Style {
        Color color;
        bool colored = false, bold = false, mono = false;
        double size = 0; // 0 for the usual one
        int link = 0, hint = 0; // among the targets
        bool operator==(const Style&) const = default;
    };
    // A run of one style, or an image.
    struct Span {
        uint32_t first, count;
        uint32_t style;
        TextureRef image;
        double height = 0;
    };
    struct Piece {
        uint32_t span;
        uint32_t first, count;
        double x, width;
    };
    struct Line {
        double y, height, baseline; // the baseline from the line's top
        double x, width;
        uint32_t first_piece, piece_count;
    };
    struct Paragraph {
        std::string text;
        std::vector<Span> spans;
        std::vector<Piece> pieces;
        std::vector<Line> lines;
        double height = 0, width = 0;
    };
    struct Cell {
        std::vector<Paragraph> lines;
        double expand = 0, least = 0; // its share of the spare width, and its least width in text sizes
        bool right = false;
        Rect area;
    };
    // One paragraph, or a table.
    struct Block {
        int columns = 0;
        std::vector<Cell> cells; // a single one outside tables
        double top = 0, height = 0;
    };
    struct OpenTag {
        char kind;
        Style before;
    };
    class LineSetter;

    bool _tag(std::string_view tag);
    bool _table_tag(std::string_view tag);
    void _close(char kind);
    void _new_line();
    void _put(std::string_view text);
    Paragraph& _last();
    uint32_t _style_index();
    int _target(std::string_view text);

    void _set(Block& block) const;
    void _set_table(Block& block, double width) const;
    // The width of the whole paragraph in one line, and of its longest word.
    Vec2 _widths(const Paragraph& paragraph) const;
    const Font& _font(const Span& span) const;
    double _size(const Span& span) const;
    const Piece* _piece_at(const Vec2& at, const Paragraph*& paragraph) const;
    const std::string& _tag_at(const Vec2& at, int Style::*tag) const;
    const Block* _block_at(double y) const;
    // Paragraphs of a block with their places.
    template <class Visit> static void _each(const Block& block, Visit visit);

    std::vector<Block> _blocks;
    std::vector<Style> _styles{Style()};
    std::vector<std::string> _targets{""};
    Style _style; // open now
    std::vector<OpenTag> _open;
    int _columns = 0; // of the table that is open
    bool _in_cell = false;
    bool _after_table = false; // a line break that follows a table ends the table's line

    size_t _laid_out = 0; // blocks whose lines are set
    double _width = -1;
    Look _look;
};

} // namespace kt
