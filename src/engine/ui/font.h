#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "engine/base/math.h"

namespace kt {

class FontFace;

// One drawn character, in parts of the font size from the start of its text.
struct Glyph {
    const FontFace* face; // null for a blank
    uint32_t index; // in its face
    float x, y; // where its origin stands on the baseline
    uint32_t byte; // of the text, where its character begins
};

// A text as a row of glyphs. It holds at every size.
struct GlyphRun {
    std::vector<Glyph> glyphs;
    double advance = 0; // in parts of the font size
};

// A face that texts are set in, with a second one for the symbols that it lacks. Sizes are in canvas units; measuring
// needs no window.
class Font {
public:
    static const Font& regular();
    static const Font& bold();
    static const Font& mono();

    Vec2 measure(std::string_view text, double size) const { return {width(text, size), line_height(size)}; }
    double width(std::string_view text, double size) const; // of one line, its blanks included
    double ascent(double size) const; // from the top of a line to its baseline
    double line_height(double size) const;

    // How many bytes of the text fit into `width`: whole characters only.
    size_t fitting(std::string_view text, double size, double width) const;
    // The byte before which a caret goes when somebody points at `x`.
    size_t caret_at(std::string_view text, double size, double x) const;

    // Fills `run` anew; a caller that keeps it spares the allocation.
    void shape(std::string_view text, GlyphRun& run) const;

    Font(const char* file, const char* symbols);
    ~Font();
    Font(const Font&) = delete;

private:
    struct Data;
    std::unique_ptr<Data> _data;
};

} // namespace kt
