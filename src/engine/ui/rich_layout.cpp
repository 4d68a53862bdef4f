/*
 * Sets the blocks of a document in lines. `lay_out` goes on from the first block that has no valid
 * layout, puts it under the one before and hands it to `_set`, which runs a `LineSetter` over a
 * paragraph or has `_set_table` find the column widths first. A `LineSetter` fills the pieces and
 * lines of one paragraph and measures with the same `_font` and `_size` that drawing uses.
 * Positions in a block count from the block's top, so a block can be set without regard to the
 * others.
 */
#include <algorithm>
#include <cmath>
#include <limits>
#include <numeric>
#include <span>

#include "engine/base/text.h"
#include "engine/render/image.h"
#include "engine/ui/rich_document.h"

namespace kt {

namespace {

// Sums of piece widths carry rounding errors, which must not wrap a line that exactly fills its
// width.
constexpr double SLACK = 0.01;

// Keeps the proportions: 200 by 100 at a height of 50 is 100 wide. An image without height counts
// as square.
double image_width(const Texture& image, double height) {
    return image.height() > 0 ? image.width() * height / image.height() : height;
}

// Gives everybody what he needs as far as there is room. Who needs least comes first; what one leaves, the next may
// have.
std::vector<double> dealt_out(const std::vector<double>& needs, double& room) {
    // Needs of 50, 200 and 100 with a room of 240: the 50 is below its third of 80 and is met, the
    // 100 gets half of the remaining 190, and the 200 gets the last 95. The parts come back in the
    // order of the needs, and `room` keeps what nobody took.
    std::vector<size_t> order(needs.size());
    std::iota(order.begin(), order.end(), 0);
    std::ranges::stable_sort(order, {}, [&](size_t i) { return needs[i]; });
    std::vector<double> parts(needs.size());
    for (size_t i = 0; i < order.size(); ++i) {
        double& part = parts[order[i]];
        part = std::min(needs[order[i]], std::max(0.0, room / static_cast<double>(order.size() - i)));
        room -= part;
    }
    return parts;
}

} // namespace

// Sets a paragraph in lines. One that is too long is wrapped word by word; a word may run through several spans.
class RichDocument::LineSetter {
public:
    LineSetter(const RichDocument& document, Paragraph& paragraph, double width)
        : _document(document), _paragraph(paragraph), _text(paragraph.text), _width(width) {}

    // Tries everything in one line first, which is enough for short paragraphs and for an infinite
    // width. If that is too long, the pieces are thrown away and the text is set again word by
    // word. A setter serves one call, because `_line_start` isn't reset.
    void set() {
        _paragraph.lines.clear();
        _paragraph.height = _paragraph.width = 0;
        _clear_line();
        for (uint32_t i = 0; i < _paragraph.spans.size(); ++i) _put(_whole(i));
        if (_fits(0)) return _end_line();

        _clear_line();
        for (uint32_t i = 0; i < _paragraph.spans.size(); ++i) {
            if (_paragraph.spans[i].image)
                _add_to_word(_whole(i));
            else
                _add_words(i);
        }
        _end_word();
        // An empty paragraph still gets one line and so a height, but blanks that were dropped at
        // a wrap leave no empty line at the end.
        if (_paragraph.pieces.size() > _line_start || _paragraph.lines.empty()) _end_line();
    }

private:
    const Span& _span(const Piece& piece) const { return _paragraph.spans[piece.span]; }

    Piece _piece(uint32_t span, size_t first, size_t count) const {
        const Span& of = _paragraph.spans[span];
        const double width = of.image ? image_width(*of.image, of.height)
                                      : _document._font(of).width(_text.substr(first, count), _document._size(of));
        return {span, static_cast<uint32_t>(first), static_cast<uint32_t>(count), 0, width};
    }
    Piece _whole(uint32_t span) const {
        return _piece(span, _paragraph.spans[span].first, _paragraph.spans[span].count);
    }

    bool _fits(double width) const { return _x + width <= _width + SLACK; }

    void _clear_line() {
        _paragraph.pieces.clear();
        _x = 0;
    }

    // Text that goes on where the last piece ended joins it.
    void _put(const Piece& piece) {
        Piece* last = _paragraph.pieces.size() > _line_start ? &_paragraph.pieces.back() : nullptr;
        // The count keeps images apart, as theirs is 0. The first piece of a line never joins the
        // line above, even where the text runs on.
        if (last && piece.count > 0 && last->span == piece.span && last->first + last->count == piece.first) {
            last->count += piece.count;
            last->width += piece.width;
        } else {
            _paragraph.pieces.push_back(piece);
            _paragraph.pieces.back().x = _x;
        }
        _x += piece.width;
    }

    void _end_line() {
        double ascent = 0, descent = 0, image = 0;
        const auto count_in = [&](const Font& font, double size) {
            ascent = std::max(ascent, font.ascent(size));
            descent = std::max(descent, font.line_height(size) - font.ascent(size));
        };
        const auto pieces = std::span(_paragraph.pieces).subspan(_line_start);
        for (const Piece& piece : pieces) {
            const Span& span = _span(piece);
            if (span.image)
                image = std::max(image, span.height);
            else
                count_in(_document._font(span), _document._size(span));
        }
        // Without text, as in an empty line or one of images alone, the usual font gives the
        // height and baseline.
        if (ascent == 0) count_in(Font::regular(), _document._look.size);
        // With an ascent of 10, a descent of 3, an image 20 high and no gap, the height is 20 and
        // the baseline lies at 10 + round(3.5) = 14, which centres the text beside the image.
        const double height = std::max(ascent + descent, image) + _document._look.line_gap;
        _paragraph.lines.push_back({.y = _paragraph.height,
                                    .height = height,
                                    .baseline = ascent + std::round((height - ascent - descent) / 2),
                                    .x = 0,
                                    .width = _x,
                                    .first_piece = static_cast<uint32_t>(_line_start),
                                    .piece_count = static_cast<uint32_t>(pieces.size())});
        _paragraph.height += height;
        _paragraph.width = std::max(_paragraph.width, _x);
        _line_start = _paragraph.pieces.size();
        _x = 0;
    }

    // Blanks at the place where a line is wrapped go with the break.
    void _wrap_line() {
        // Blanks may be spread over several pieces where the style changes, hence the loop. A
        // piece of blanks alone has `kept` 0, because `npos` + 1 wraps to 0, and is removed;
        // otherwise the piece is measured again without its end. `_piece` sets x to 0, so the old
        // x is put back.
        while (_paragraph.pieces.size() > _line_start) {
            Piece& last = _paragraph.pieces.back();
            if (_span(last).image || _text[last.first + last.count - 1] != ' ') break;
            const size_t kept = _text.substr(last.first, last.count).find_last_not_of(' ') + 1;
            const double x = last.x;
            last = _piece(last.span, last.first, kept);
            last.x = x;
            _x = x + last.width;
            if (kept > 0) break;
            _paragraph.pieces.pop_back();
        }
        _end_line();
    }

    void _add_words(uint32_t index) {
        const Span& span = _paragraph.spans[index];
        const size_t end = span.first + span.count;
        for (size_t at = span.first, stop; at < end; at = stop) {
            const bool blank = _text[at] == ' ';
            // Runs of blanks and of other characters alternate. The search may pass the end of the
            // span, so `end` limits it. A word that reaches the end isn't finished here, as the
            // next span may continue it.
            stop = std::min(blank ? _text.find_first_not_of(' ', at) : _text.find(' ', at), end);
            const Piece piece = _piece(index, at, stop - at);
            if (!blank) {
                _add_to_word(piece);
                continue;
            }
            _end_word();
            // Blanks that don't fit are swallowed by the wrap. At the start of a wrapped line they
            // are dropped as well, but in the first line they stay as an indent.
            if (_x > 0 && !_fits(piece.width))
                _wrap_line();
            else if (_x > 0 || _paragraph.lines.empty())
                _put(piece);
        }
    }

    void _add_to_word(const Piece& piece) {
        _word.push_back(piece);
        _word_width += piece.width;
    }

    void _end_word() {
        // An empty line isn't wrapped, since the next one would have no more room. `_put_cut` then
        // deals with a word that is still too long.
        if (_x > 0 && !_fits(_word_width)) _wrap_line();
        for (const Piece& part : _word) _put_cut(part);
        _word.clear();
        _word_width = 0;
    }

    // Cuts what is longer than a line.
    void _put_cut(Piece part) {
        const Span& span = _span(part);
        while (!span.image && !_fits(part.width)) {
            const std::string_view text = _text.substr(part.first, part.count);
            size_t fits = _document._font(span).fitting(text, _document._size(span), _width - _x);
            // Nothing fits in the rest of this line, so the same part is tried again with a whole
            // one.
            if (fits == 0 && _x > 0) {
                _end_line();
                continue;
            }
            // Even a line narrower than one character takes one, or the loop would never end.
            if (fits == 0) fits = char_end(text, 0);
            if (fits >= part.count) break;
            _put(_piece(part.span, part.first, fits));
            _end_line();
            part = _piece(part.span, part.first + fits, part.count - fits);
        }
        _put(part);
    }

    const RichDocument& _document;
    Paragraph& _paragraph;
    const std::string_view _text;
    const double _width;
    size_t _line_start = 0; // among the pieces
    double _x = 0; // where the next piece goes
    std::vector<Piece> _word; // that isn't in a line yet
    double _word_width = 0;
};

const Font& RichDocument::_font(const Span& span) const {
    const Style& style = _styles[span.style];
    // Mono wins over bold, here and in `_size`, so that font and size belong together.
    return style.mono ? Font::mono() : style.bold ? Font::bold() : Font::regular();
}

double RichDocument::_size(const Span& span) const {
    const Style& style = _styles[span.style];
    if (style.size > 0) return style.size;
    return style.mono ? _look.mono_size : style.bold ? _look.bold_size : _look.size;
}

double RichDocument::lay_out(double width, const Look& look) {
    if (width <= 0) width = std::numeric_limits<double>::infinity();
    // Infinity equals itself, so repeated calls without a width keep what is set. A new width or
    // look touches all blocks; otherwise the loop starts at the first one that changed.
    if (width != _width || look != _look) _laid_out = 0;
    // Stored before the loop, because `_set`, `_size` and `LineSetter` read them.
    _width = width;
    _look = look;
    for (; _laid_out < _blocks.size(); ++_laid_out) {
        Block& block = _blocks[_laid_out];
        const Block* before = _laid_out > 0 ? &_blocks[_laid_out - 1] : nullptr;
        block.top = before ? before->top + before->height : 0;
        _set(block);
    }
    return _blocks.empty() ? 0 : _blocks.back().top + _blocks.back().height;
}

double RichDocument::width() const {
    double width = 0;
    for (const Block& block : _blocks)
        for (const Cell& cell : block.cells) width = std::max(width, cell.area.right());
    return width;
}

void RichDocument::_set(Block& block) const {
    // Without wrapping the lines may grow freely, but they are still aligned within `_width`
    // below.
    const double width = _look.wraps ? _width : std::numeric_limits<double>::infinity();
    if (block.columns > 0) return _set_table(block, width);
    Cell& cell = block.cells.front();
    Paragraph& paragraph = cell.lines.front();
    LineSetter(*this, paragraph, width).set();
    block.height = paragraph.height;
    cell.area = {0, 0, paragraph.width, paragraph.height};
    if (_look.align == Align::BEGIN || std::isinf(_width)) return;
    // A line longer than the width would get a negative start, so it begins at 0 instead.
    for (Line& line : paragraph.lines) line.x = std::max(0.0, room_before(_look.align, _width - line.width));
}

// The word isn't reset between spans, so one that changes style midway is measured whole, just as
// `LineSetter` keeps it together. An image counts as part of the word it touches. If all
// characters were 10 wide, `ab cde` would give 60 and 30.
Vec2 RichDocument::_widths(const Paragraph& paragraph) const {
    double whole = 0, word = 0, longest = 0;
    for (const Span& span : paragraph.spans) {
        if (span.image) {
            const double width = image_width(*span.image, span.height);
            whole += width, word += width;
            longest = std::max(longest, word);
            continue;
        }
        std::string_view text = std::string_view(paragraph.text).substr(span.first, span.count);
        const Font& font = _font(span);
        const double size = _size(span);
        whole += font.width(text, size);
        for (;;) {
            const size_t blank = text.find(' ');
            word += font.width(text.substr(0, blank), size);
            longest = std::max(longest, word);
            if (blank == std::string_view::npos) break;
            word = 0;
            text.remove_prefix(blank + 1);
        }
    }
    return {whole, longest};
}

// Columns first get their longest word, then what their longest line needs beyond it, then a share
// of the rest by `expand`. A width of 314 with 2 columns and a gap of 14 leaves 300. Words of 60
// and 40 leave 200, lines of 200 and 80 want 140 and 40 more, and the last 20 go to the second
// column if it alone expands: 200 and 100.
void RichDocument::_set_table(Block& block, double width) const {
    const auto columns = static_cast<size_t>(block.columns);
    std::vector<double> words(columns), more(columns), share(columns); // its longest word, and the rest of its width
    for (size_t i = 0; i < block.cells.size(); ++i) {
        const size_t column = i % columns;
        for (const Paragraph& paragraph : block.cells[i].lines) {
            const Vec2 widths = _widths(paragraph);
            // Rounded up, so that the text surely fits a column that gets all it needs.
            more[column] = std::max(more[column], std::ceil(widths.x));
            words[column] = std::max(words[column], std::ceil(widths.y));
        }
        words[column] = std::max(words[column], block.cells[i].least * _look.size);
        share[column] = std::max(share[column], block.cells[i].expand);
    }
    // `least` may ask for more than the longest line, and then nothing more is needed.
    for (size_t i = 0; i < columns; ++i) more[i] = std::max(0.0, more[i] - words[i]);

    double spare = std::max(0.0, width - _look.gap_across * (block.columns - 1));
    std::vector<double> widths = dealt_out(words, spare);
    more = dealt_out(more, spare);
    const double shares = std::reduce(share.begin(), share.end());
    for (size_t i = 0; i < columns; ++i) {
        widths[i] += more[i];
        // An infinite width leaves an infinite rest, which can't be shared out.
        if (shares > 0 && !std::isinf(spare)) widths[i] += spare * share[i] / shares;
    }

    double y = 0;
    for (size_t first = 0; first < block.cells.size(); first += columns) {
        double x = 0, height = 0;
        const size_t stop = std::min(first + columns, block.cells.size());
        for (size_t i = first; i < stop; ++i) {
            Cell& cell = block.cells[i];
            cell.area = {x, y, widths[i - first], 0};
            for (Paragraph& paragraph : cell.lines) {
                LineSetter(*this, paragraph, widths[i - first]).set();
                cell.area.h += paragraph.height;
                if (!cell.right) continue;
                for (Line& line : paragraph.lines) line.x = std::max(0.0, widths[i - first] - line.width);
            }
            // The tallest cell sets the height of the row, while `area` keeps the height of the
            // cell's own text.
            height = std::max(height, cell.area.h);
            x += widths[i - first] + _look.gap_across;
        }
        // The gap follows the last row too, and so keeps the table apart from the next block.
        y += height + _look.gap_down;
    }
    block.height = y;
}

} // namespace kt
