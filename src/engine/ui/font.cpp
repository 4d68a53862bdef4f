/*
 * Measures single lines of text and lays them out as glyphs, with all positions in parts of the
 * font size until a caller's size is multiplied in. Widths and shaping both go through `cut`,
 * which sends plain ASCII to tables of advances and pair distances, and words with other bytes to
 * HarfBuzz. Pair distances and shaped words are kept once found. Since the const methods fill
 * these stores and share one HarfBuzz buffer, calls on one font have to come one after another.
 */
#include "engine/ui/font.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <hb.h>
#include <string>
#include <unordered_map>

#include "engine/base/text.h"
#include "engine/ui/font_face.h"

namespace kt {

namespace {

constexpr int PLAIN_FIRST = 32, PLAIN_COUNT = 95; // the printable characters of ASCII
constexpr size_t MOST_KEPT = 8192;
constexpr double TAB_BLANKS = 4;
// Larger than a real distance between two letters, so a single comparison in `step` tells whether
// an entry was filled.
constexpr float UNKNOWN = 1e9f; // ems

// Ligatures would leave no place for a caret between their letters.
constexpr hb_feature_t NO_LIGATURES[] = {
    {HB_TAG('l', 'i', 'g', 'a'), 0, 0, HB_FEATURE_GLOBAL_END},
    {HB_TAG('c', 'l', 'i', 'g'), 0, 0, HB_FEATURE_GLOBAL_END},
};

} // namespace

struct Font::Data {
    Data(const char* file, const char* symbols) : main(file), symbols(symbols), buffer(hb_buffer_create()) {
        steps.fill(UNKNOWN);
        for (int i = 0; i < PLAIN_COUNT; ++i) {
            glyphs[i] = main.glyph(PLAIN_FIRST + i);
            // Without a main face each plain character counts as 0.6 of the font size, the same
            // figure that `shape_any` falls back on, so layout still gets widths.
            advances[i] = main.ready() ? hb_font_get_glyph_h_advance(main.shaper(), glyphs[i]) / main.units() : 0.6;
        }
    }
    ~Data() { hb_buffer_destroy(buffer); }

    // How far the second of two plain characters begins behind the first.
    float step(int first, int second) {
        // The first character picks the row: "AV" has the numbers 33 and 54, so its entry is 33 *
        // 95 + 54 = 3189.
        float& known = steps[first * PLAIN_COUNT + second];
        if (known < UNKNOWN) return known;
        const char pair[2] = {static_cast<char>(PLAIN_FIRST + first), static_cast<char>(PLAIN_FIRST + second)};
        GlyphRun run;
        shape_any({pair, 2}, run);
        // The pair's advance ends behind the second character, so taking off that one's own
        // advance leaves its origin, kerning included. With a run of 1.05 and a second advance of
        // 0.5, the step is 0.55.
        return known = static_cast<float>(run.advance - advances[second]);
    }

    // Calls `put(byte, its number, x)` for every character of a plain text and returns the advance. No text of this
    // kind ever reaches the shaper: pairs are all that moves its letters.
    template <class Put> double walk_plain(std::string_view text, Put put) {
        double x = 0;
        int before = -1;
        for (size_t i = 0; i < text.size(); ++i) {
            const int c = static_cast<unsigned char>(text[i]) - PLAIN_FIRST;
            if (c < 0 || c >= PLAIN_COUNT) {
                // `x` stays at the origin of the last plain character, because the next pair step
                // already contains its advance. The advance is added only where no pair follows:
                // here and at the end of the text.
                if (before >= 0) x += advances[before];
                put(i, 0, x);
                // Other control characters take no width of their own. In "a\tb" the tab stands
                // one "a" from the start, and "b" follows four blanks later.
                if (text[i] == '\t') x += TAB_BLANKS * advances[0];
                before = -1;
                continue;
            }
            if (before >= 0) x += step(before, c);
            put(i, c, x);
            before = c;
        }
        return before >= 0 ? x + advances[before] : x;
    }

    // Cuts a text into stretches of plain characters and single words with others, which go through the shaper once.
    template <class Plain, class Word> void cut(std::string_view text, Plain plain, Word word) {
        for (size_t at = 0; at < text.size();) {
            // A set top bit marks a byte of a character outside ASCII in UTF-8. The word around it
            // is then widened to the blanks on both sides, so that the shaper sees it whole.
            const auto other = std::ranges::find_if(text.substr(at), [](char c) { return (c & 0x80) != 0; });
            if (other == text.end()) return plain(at, text.substr(at));
            const size_t found = static_cast<size_t>(other - text.begin());
            const size_t blank = text.substr(at, found - at).rfind(' ');
            const size_t start = blank == std::string_view::npos ? at : at + blank + 1;
            const size_t end = std::min(text.find(' ', found), text.size());
            // In "on the café now" the first such byte is 10 and the last blank before it is 6. So
            // "on the " goes to `plain` from 0, "café" to `word` from 7, and " now" to `plain`
            // from 12.
            if (start > at) plain(at, text.substr(at, start - at));
            word(start, kept(text.substr(start, end - start)));
            // `end` lies behind the byte that was found, so each round moves on. The blank itself
            // is left for the next plain stretch.
            at = end;
        }
    }

    void shape_any(std::string_view text, GlyphRun& run);
    const GlyphRun& kept(std::string_view text);

    FontFace main, symbols;
    hb_buffer_t* buffer;
    std::array<uint32_t, PLAIN_COUNT> glyphs;
    std::array<double, PLAIN_COUNT> advances;
    std::array<float, PLAIN_COUNT * PLAIN_COUNT> steps;
    std::unordered_map<std::string, GlyphRun, TextHash, std::equal_to<>> runs;
};

void Font::Data::shape_any(std::string_view text, GlyphRun& run) {
    run.glyphs.clear();
    run.advance = 0;
    if (!main.ready()) {
        run.advance = char_count(text) * 0.6;
        return;
    }
    struct Character {
        uint32_t code, byte;
    };
    hb_buffer_clear_contents(buffer);
    // This first filling only decodes the UTF-8 and gives each character its byte offset as
    // cluster; nothing is shaped yet.
    hb_buffer_add_utf8(buffer, text.data(), static_cast<int>(text.size()), 0, static_cast<int>(text.size()));
    unsigned count = 0;
    const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer, &count);
    // A copy is needed because the same buffer is cleared and filled again for each stretch below,
    // which would overwrite `infos`.
    std::vector<Character> characters(count);
    for (unsigned i = 0; i < count; ++i) {
        const uint32_t code = infos[i].codepoint;
        // Control characters are shaped as blanks but keep their byte, so carets still find them.
        characters[i] = {code < 32 || code == 127 ? 32 : code, infos[i].cluster};
    }

    // The main face wins whenever it has the character, and also when neither has it; then its own
    // glyph for missing characters appears.
    const auto face_of = [&](uint32_t code) { return main.has(code) || !symbols.has(code) ? &main : &symbols; };
    double x = 0;
    for (unsigned first = 0; first < count;) {
        const FontFace* face = face_of(characters[first].code);
        unsigned end = first + 1;
        while (end < count && face_of(characters[end].code) == face) ++end;
        hb_buffer_clear_contents(buffer);
        for (; first < end; ++first) hb_buffer_add(buffer, characters[first].code, characters[first].byte);
        // Characters added one by one leave the content type unset, and guessing script and
        // direction requires it to be Unicode.
        hb_buffer_set_content_type(buffer, HB_BUFFER_CONTENT_TYPE_UNICODE);
        hb_buffer_guess_segment_properties(buffer);
        hb_shape(face->shaper(), buffer, NO_LIGATURES, std::size(NO_LIGATURES));
        unsigned made = 0;
        const hb_glyph_info_t* shaped = hb_buffer_get_glyph_infos(buffer, &made);
        const hb_glyph_position_t* places = hb_buffer_get_glyph_positions(buffer, &made);
        const double units = face->units();
        for (unsigned i = 0; i < made; ++i) {
            // Each face's numbers are divided by its own units, as the two may differ. `x` runs on
            // across the stretches, and the sign of y turns because HarfBuzz counts upwards.
            run.glyphs.push_back({face, shaped[i].codepoint, static_cast<float>(x + places[i].x_offset / units),
                                  static_cast<float>(-places[i].y_offset / units), shaped[i].cluster});
            x += places[i].x_advance / units;
        }
    }
    run.advance = x;
}

const GlyphRun& Font::Data::kept(std::string_view text) {
    const auto found = runs.find(text);
    if (found != runs.end()) return found->second;
    // All words go at once, which ends every reference returned before. `cut` therefore hands over
    // each word before it asks for the next.
    if (runs.size() >= MOST_KEPT) runs.clear();
    GlyphRun& run = runs[std::string(text)];
    shape_any(text, run);
    return run;
}

Font::Font(const char* file, const char* symbols) : _data(std::make_unique<Data>(file, symbols)) {}
Font::~Font() = default;

const Font& Font::regular() {
    // Built at the first call and kept until the program ends, so its stored pairs and words serve
    // all callers.
    static const Font font("OpenSans-Regular.ttf", "DejaVuSans.ttf");
    return font;
}
const Font& Font::bold() {
    static const Font font("OpenSans-Bold.ttf", "DejaVuSans-Bold.ttf");
    return font;
}
const Font& Font::mono() {
    static const Font font("DejaVuSansMono.ttf", "DejaVuSans.ttf");
    return font;
}

double Font::width(std::string_view text, double size) const {
    double width = 0;
    _data->cut(
        text, [&](size_t, std::string_view plain) { width += _data->walk_plain(plain, [](size_t, int, double) {}); },
        [&](size_t, const GlyphRun& word) { width += word.advance; });
    return width * size;
}

// Whole units, so that the lines of a text stand at even distances.
double Font::ascent(double size) const { return std::ceil(_data->main.ascent() * size - 0.01); }
// Both parts are rounded up separately, so the baseline also lies on a whole unit. The 0.01 keeps
// small excesses from adding a unit: 15.004 gives 15, but 15.2 gives 16.
double Font::line_height(double size) const { return ascent(size) + std::ceil(_data->main.descent() * size - 0.01); }

void Font::shape(std::string_view text, GlyphRun& run) const {
    run.glyphs.clear();
    run.advance = 0;
    // If the main face failed to load, plain characters become blanks that still take their width.
    const FontFace* const main = _data->main.ready() ? &_data->main : nullptr;
    const auto put = [&](const FontFace* face, uint32_t index, double x, double y, size_t byte) {
        run.glyphs.push_back(
            {face, index, static_cast<float>(run.advance + x), static_cast<float>(y), static_cast<uint32_t>(byte)});
    };
    _data->cut(
        text,
        [&](size_t start, std::string_view plain) {
            // `run.advance` grows only after the walk returns, so during it `put` still adds the
            // start of this stretch to each `x`. Number 0 covers blanks, tabs and control
            // characters, which get no face.
            run.advance += _data->walk_plain(plain, [&](size_t byte, int c, double x) {
                put(c != 0 ? main : nullptr, _data->glyphs[c], x, 0, start + byte);
            });
        },
        [&](size_t start, const GlyphRun& word) {
            // A kept word counts places and bytes from its own start, so both are moved to where
            // it stands in this text.
            for (const Glyph& glyph : word.glyphs) put(glyph.face, glyph.index, glyph.x, glyph.y, start + glyph.byte);
            run.advance += word.advance;
        });
}

size_t Font::fitting(std::string_view text, double size, double width) const {
    GlyphRun run;
    shape(text, run);
    if (run.advance * size <= width) return text.size();
    size_t fits = 0;
    for (const Glyph& glyph : run.glyphs) {
        // A glyph that begins within the width proves that those before it fit, so its first byte
        // is the answer so far. Three characters of 10 in a width of 25 begin at 0, 10 and 20,
        // which gives two characters.
        if (glyph.x * size > width) break;
        fits = glyph.byte;
    }
    return fits;
}

size_t Font::caret_at(std::string_view text, double size, double x) const {
    GlyphRun run;
    shape(text, run);
    for (size_t i = 0; i < run.glyphs.size(); ++i) {
        const double end = i + 1 < run.glyphs.size() ? run.glyphs[i + 1].x : run.advance;
        // The middle of a glyph decides the side: on one from 0 to 10, a point at 4 goes before it
        // and one at 6 before the next. Beyond the last middle, or in an empty text, the end is
        // returned.
        if (x < (run.glyphs[i].x + end) / 2 * size) return run.glyphs[i].byte;
    }
    return text.size();
}

} // namespace kt
