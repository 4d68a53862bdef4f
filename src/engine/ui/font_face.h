#pragma once

#include <cstdint>
#include <string>
#include <vector>

struct FT_FaceRec_;
struct hb_font_t;

namespace kt {

// The pixels of one character as they go into the atlas: how much of each it covers.
struct GlyphPicture {
    int width = 0, height = 0;
    int left = 0, top = 0; // how far its first pixel lies right of and above its origin
    std::vector<uint8_t> coverage;
};

// One font file.
class FontFace {
public:
    explicit FontFace(const std::string& name); // in the assets' folder "fonts"
    ~FontFace();
    FontFace(const FontFace&) = delete;

    bool ready() const { return _face != nullptr; }
    bool has(char32_t character) const { return glyph(character) != 0; }
    uint32_t glyph(char32_t character) const;
    // Above and below the baseline, in parts of the font size.
    double ascent() const { return _ascent; }
    double descent() const { return _descent; }
    hb_font_t* shaper() const { return _shaper; }
    double units() const { return _units; } // an em, in the shaper's numbers

    // `size` and `outline` are pixels; `shift` moves the character right by a part of a pixel. With an outline, only
    // that is drawn.
    GlyphPicture draw(uint32_t glyph, double size, double shift, double outline) const;

private:
    std::string _file; // both libraries read from it
    FT_FaceRec_* _face = nullptr;
    hb_font_t* _shaper = nullptr;
    double _ascent = 1, _descent = 0.3, _units = 1000;
};

} // namespace kt
