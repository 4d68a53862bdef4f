/*
 * Opens a font file for two libraries: HarfBuzz gets it for shaping, FreeType for finding glyph
 * numbers and drawing their pixels. Both read the bytes held in `_file`, which must stay unchanged
 * as long as either is in use. When loading fails, the object remains usable but empty: glyph
 * numbers are 0, pictures have no pixels and the shaper is null.
 */
#include "engine/ui/font_face.h"

#include <cmath>
#include <cstdio>
#include <ft2build.h>
#include <hb-ot.h>
#include <hb.h>

#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_STROKER_H

#include "engine/base/files.h"

namespace kt {

namespace {

FT_Library library() {
    // One FreeType instance serves all faces. It stays null if starting it failed, which the
    // constructor checks before opening a face.
    static const FT_Library made = [] {
        FT_Library fresh = nullptr;
        return FT_Init_FreeType(&fresh) == 0 ? fresh : nullptr;
    }();
    return made;
}

} // namespace

FontFace::FontFace(const std::string& name) {
    const Path file = asset_file("assets/fonts/" + name);
    if (auto content = read_file(file)) _file = std::move(*content);
    const auto* bytes = reinterpret_cast<const FT_Byte*>(_file.data());
    if (_file.empty() || !library() || FT_New_Memory_Face(library(), bytes, _file.size(), 0, &_face) != 0) {
        std::fprintf(stderr, "The font %s is missing or damaged.\n", name.c_str());
        _face = nullptr;
        return;
    }
    // The blob only points into `_file` and copies nothing.
    hb_blob_t* blob = hb_blob_create(_file.data(), _file.size(), HB_MEMORY_MODE_READONLY, nullptr, nullptr);
    hb_face_t* face = hb_face_create(blob, 0);
    _shaper = hb_font_create(face);
    hb_ot_font_set_funcs(_shaper);
    _units = hb_face_get_upem(face);
    // The font holds a reference to the face and the face one to the blob, so these two can be
    // released here.
    hb_face_destroy(face);
    hb_blob_destroy(blob);
    _ascent = _face->ascender / _units;
    // FreeType gives the descender as negative below the baseline; -600 of 2048 units becomes
    // about 0.29.
    _descent = -_face->descender / _units;
}

FontFace::~FontFace() {
    if (_shaper) hb_font_destroy(_shaper);
    if (_face) FT_Done_Face(_face);
}

uint32_t FontFace::glyph(char32_t character) const { return _face ? FT_Get_Char_Index(_face, character) : 0; }

GlyphPicture FontFace::draw(uint32_t glyph, double size, double shift, double outline) const {
    GlyphPicture picture;
    if (!_face) return picture;
    // FreeType counts in 64ths, and at 72 dots per inch a point is a pixel: 12.5 pixels become
    // 800.
    FT_Set_Char_Size(_face, 0, static_cast<FT_F26Dot6>(std::lround(size * 64)), 72, 72);
    // Light hinting moves outlines only up and down: lines stay sharp and the spacing even.
    if (FT_Load_Glyph(_face, glyph, FT_LOAD_TARGET_LIGHT | FT_LOAD_NO_BITMAP) != 0) return picture;
    FT_Glyph shape = nullptr;
    if (FT_Get_Glyph(_face->glyph, &shape) != 0) return picture;
    if (outline > 0) {
        FT_Stroker stroker = nullptr;
        if (FT_Stroker_New(library(), &stroker) == 0) {
            FT_Stroker_Set(stroker, std::lround(outline * 64), FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
            // Puts the outer border in place of the glyph and frees the old shape.
            FT_Glyph_StrokeBorder(&shape, stroker, false, true);
            FT_Stroker_Done(stroker);
        }
    }
    FT_Vector origin{static_cast<FT_Pos>(std::lround(shift * 64)), 0};
    // On success `shape` becomes the bitmap and the outline is freed; on failure it is still the
    // outline. Either way it is released once below.
    if (FT_Glyph_To_Bitmap(&shape, FT_RENDER_MODE_NORMAL, &origin, true) == 0) {
        const auto* drawn = reinterpret_cast<FT_BitmapGlyph>(shape);
        const FT_Bitmap& bitmap = drawn->bitmap;
        picture.width = static_cast<int>(bitmap.width);
        picture.height = static_cast<int>(bitmap.rows);
        picture.left = drawn->left;
        picture.top = drawn->top;
        picture.coverage.reserve(static_cast<size_t>(picture.width) * picture.height);
        for (int y = 0; y < picture.height; ++y) {
            // Rows in the bitmap are `pitch` bytes apart, which can be more than the width, so
            // they are copied singly.
            const uint8_t* row = bitmap.buffer + static_cast<ptrdiff_t>(y) * bitmap.pitch;
            picture.coverage.insert(picture.coverage.end(), row, row + picture.width);
        }
    }
    FT_Done_Glyph(shape);
    return picture;
}

} // namespace kt
