/*
 * Draws glyphs on first use and packs them in rows onto shared pages, keeping their places per
 * face, size and outline. `Set::get` calls `_draw` for an empty slot, and all sets share one
 * cursor on the newest page. Slots refer to pages by number, so sets and pages can only be dropped
 * together.
 */
#include "engine/ui/glyph_atlas.h"

#include <algorithm>
#include <cmath>

#include "engine/ui/font_face.h"

namespace kt {

namespace {

constexpr size_t MOST_PAGES = 6;
constexpr int SPOT = 3; // pixels across: the middle one blends with nothing around

} // namespace

GlyphAtlas& GlyphAtlas::instance() {
    static GlyphAtlas atlas;
    return atlas;
}

GlyphAtlas::Set& GlyphAtlas::set(const FontFace& face, double size, double outline) {
    // Checked only here, so page numbers stay good while a caller works with its set, even if that
    // adds pages beyond the limit.
    if (_pages.size() >= MOST_PAGES) {
        _sets.clear();
        _pages.clear();
    }
    const std::tuple key(&face, static_cast<int>(std::lround(size * 16)), static_cast<int>(std::lround(outline * 16)));
    std::unique_ptr<Set>& set = _sets[key];
    if (!set) {
        set = std::make_unique<Set>();
        set->_atlas = this;
        set->_face = &face;
        // The set draws at the rounded size, so its glyphs don't depend on which request came
        // first: 12.03 and 12.0 share 192 sixteenths.
        set->_size = std::get<1>(key) / 16.0;
        set->_outline = std::get<2>(key) / 16.0;
    }
    return *set;
}

const TextureRef& GlyphAtlas::white_page() {
    if (_pages.empty()) _add_page();
    return _pages.back();
}

bool GlyphAtlas::is_page(const Texture* texture) const {
    return std::ranges::any_of(_pages, [&](const TextureRef& page) { return page.get() == texture; });
}

void GlyphAtlas::_add_page() {
    // Transparent but white: `_draw` then writes nothing but alpha.
    Image image(PAGE_SIZE, PAGE_SIZE, Color(1, 1, 1, 0));
    for (int y = 0; y < SPOT; ++y)
        for (int x = 0; x < SPOT; ++x) image.set_pixel(x, y, Color());
    _pages.push_back(std::make_shared<Texture>(std::move(image)));
    _x = SPOT + 1, _y = 0, _row = SPOT + 1;
}

void GlyphAtlas::Set::_draw(Slot& slot, uint32_t glyph, int shift) {
    const GlyphPicture picture = _face->draw(glyph, _size, static_cast<double>(shift) / SHIFTS, _outline);
    GlyphAtlas& atlas = *_atlas;
    if (atlas._pages.empty()) atlas._add_page();
    // Trimmed so that any glyph fits on a fresh page beside the white spot: 4 + 1019 + 1 is
    // exactly 1024.
    const int width = std::min(picture.width, PAGE_SIZE - SPOT - 2), height = std::min(picture.height, PAGE_SIZE - 1);
    if (atlas._x + width + 1 > PAGE_SIZE) atlas._y += atlas._row, atlas._x = 0, atlas._row = 0;
    if (atlas._y + height + 1 > PAGE_SIZE) atlas._add_page();

    slot.left = static_cast<int16_t>(picture.left);
    slot.top = static_cast<int16_t>(picture.top);
    slot.x = static_cast<uint16_t>(atlas._x);
    slot.y = static_cast<uint16_t>(atlas._y);
    slot.width = static_cast<uint16_t>(width);
    slot.height = static_cast<uint16_t>(height);
    // Set before the return for empty glyphs, so that a blank counts as drawn and isn't tried
    // again.
    slot.page = static_cast<int16_t>(atlas._pages.size() - 1);
    if (width == 0 || height == 0) return;

    Texture& page = *atlas._pages.back();
    const std::span<uint8_t> pixels = page.edit().bytes();
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x)
            pixels[((atlas._y + y) * static_cast<size_t>(PAGE_SIZE) + atlas._x + x) * 4 + 3] =
                picture.coverage[static_cast<size_t>(y) * picture.width + x];
    // Only the touched rows are reported as changed.
    page.changed(atlas._y, atlas._y + height);
    atlas._x += width + 1;
    atlas._row = std::max(atlas._row, height + 1);
}

} // namespace kt
