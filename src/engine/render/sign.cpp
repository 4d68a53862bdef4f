/*
 * Shows a line of text in the world as a flat rectangle with a picture of the letters on it. The
 * picture is painted on the processor at a fixed resolution, whatever the size of the sign, and
 * the rectangle is scaled to fit. Changing the text replaces both picture and mesh but keeps the
 * material.
 */
#include "engine/render/sign.h"

#include "engine/render/image.h"
#include "engine/ui/font.h"
#include "engine/ui/font_face.h"

namespace kt {

namespace {

constexpr double PIXELS = 80, EDGE = 6, MARGIN = EDGE + 2; // of a font size of 1; around all letters

// White letters within a black edge.
Image picture_of(std::string_view text, bool with_edge) {
    const Font& font = Font::bold();
    // Without an edge the empty pixels are white too, not black, so that filtering at the rim of a
    // letter doesn't mix in grey.
    Image image(static_cast<int>(font.width(text, PIXELS) + MARGIN * 2),
                static_cast<int>(font.line_height(PIXELS) + MARGIN * 2),
                with_edge ? Color(0, 0, 0, 0) : Color(1, 1, 1, 0));
    GlyphRun run;
    font.shape(text, run);
    const double baseline = MARGIN + font.ascent(PIXELS);
    const auto bytes = image.bytes();
    for (const bool edge : {true, false}) {
        if (edge && !with_edge) continue;
        for (const Glyph& glyph : run.glyphs) {
            if (!glyph.face) continue;
            const GlyphPicture letter = glyph.face->draw(glyph.index, PIXELS, 0, edge ? EDGE : 0);
            const int left = static_cast<int>(std::lround(MARGIN + glyph.x * PIXELS)) + letter.left;
            const int top = static_cast<int>(std::lround(baseline + glyph.y * PIXELS)) - letter.top;
            // Keeps to the part of the letter that lies within the image. With a top of -3, for
            // example, the letter's first three rows are skipped.
            for (int y = std::max(-top, 0); y < std::min(letter.height, image.height() - top); ++y) {
                for (int x = std::max(-left, 0); x < std::min(letter.width, image.width() - left); ++x) {
                    const uint8_t covered = letter.coverage[static_cast<size_t>(y) * letter.width + x];
                    uint8_t* pixel = &bytes[(static_cast<size_t>(top + y) * image.width() + left + x) * 4];
                    // Values only ever grow, so a black edge raises the alpha but can't darken a
                    // neighbouring letter that it overlaps.
                    for (int k = 0; k < 3 && !edge; ++k) pixel[k] = std::max(pixel[k], covered);
                    pixel[3] = std::max(pixel[3], covered);
                }
            }
        }
    }
    return image;
}

} // namespace

Sign::Sign(std::string_view text, double size, const Color& color, bool edge)
    : ModelNode(nullptr, sprite_material(color, 1, nullptr, Blend::MIX)), _size(size), _edge(edge) {
    material->faces_camera = false;
    material->faces = Faces::FRONT;
    casts_shadow = false;
    // The mesh is still null here, so even an empty text gets past the check in set_text and
    // receives its mesh and texture.
    set_text(text);
}

void Sign::set_text(std::string_view text) {
    if (text == _text && mesh) return;
    _text = text;
    Image image = picture_of(text, _edge);
    // The margin counts too: 160 pixels at a size of 0.5 become 1 unit. The image is measured
    // before it is moved into the texture.
    mesh = Mesh::quad(image.width() / PIXELS * _size, image.height() / PIXELS * _size);
    // The smaller copies of repeating pictures pass into each other, so that letters stay calm when one walks.
    material->texture = std::make_shared<Texture>(std::move(image), true);
}

} // namespace kt
