#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <tuple>
#include <unordered_map>
#include <vector>

#include "engine/base/math.h"
#include "engine/render/image.h"

namespace kt {

class FontFace;

// Every character that was drawn so far, at its final size in pixels, on a few shared pictures. A white spot on each
// serves the plain shapes, so they need no picture of their own.
class GlyphAtlas {
public:
    static constexpr int PAGE_SIZE = 1024;
    static constexpr int SHIFTS = 4; // a character can begin at each quarter of a pixel
    static constexpr float WHITE = 1.5f / PAGE_SIZE; // where the white spot is, across and down

    struct Slot {
        int16_t left = 0, top = 0; // how far its first pixel lies right of and above its origin
        uint16_t x = 0, y = 0, width = 0, height = 0;
        int16_t page = -1; // -1 until it is drawn
    };

    // The characters of one face at one size.
    class Set {
    public:
        const Slot& get(uint32_t glyph, int shift) {
            const uint32_t key = glyph * SHIFTS + shift;
            Slot& slot = key < _common.size() ? _common[key] : _rare[key];
            if (slot.page < 0) _draw(slot, glyph, shift);
            return slot;
        }

    private:
        friend class GlyphAtlas;
        void _draw(Slot& slot, uint32_t glyph, int shift);

        GlyphAtlas* _atlas = nullptr;
        const FontFace* _face = nullptr;
        double _size = 0, _outline = 0;
        std::vector<Slot> _common = std::vector<Slot>(128 * SHIFTS);
        std::unordered_map<uint32_t, Slot> _rare;
    };

    static GlyphAtlas& instance();

    // Valid until the next call: when too many sizes have filled the pictures, new ones are begun. Draw lists that
    // use the old ones keep them alive.
    Set& set(const FontFace& face, double size, double outline);
    const TextureRef& page(int index) const { return _pages[index]; }
    const TextureRef& white_page(); // the page that plain shapes use: the newest
    bool is_page(const Texture* texture) const;

private:
    void _add_page();

    std::map<std::tuple<const FontFace*, int, int>, std::unique_ptr<Set>> _sets; // face, size and outline in 1/16 pixel
    std::vector<TextureRef> _pages;
    int _x = 0, _y = 0, _row = 0; // where the next character goes on the newest page; the row's height
};

} // namespace kt
