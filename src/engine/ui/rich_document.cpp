/*
 * Turns markup into blocks of styled text, finds places and tags at a point, and draws what is
 * visible. `append` cuts its input at line breaks and brackets: tags change the open style or the
 * state of the table, and text goes into the paragraph that `_last` hands out. Spans refer to
 * styles by index, and styles refer to links and hints in the same way. Whatever takes a point or
 * draws reads the tops, lines and pieces that `lay_out` sets, so `lay_out` has to run between the
 * last change and such a call.
 */
#include "engine/ui/rich_document.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <utility>

#include "engine/base/text.h"

namespace kt {

namespace {

constexpr int MOST_COLUMNS = 32;

// What follows `name=` in a tag.
std::optional<std::string_view> value_of(std::string_view tag, std::string_view name) {
    // At least one character must follow the `=`, so `color=` is no tag, while `url=x` gives `x`.
    if (!tag.starts_with(name) || tag.size() <= name.size() + 1 || tag[name.size()] != '=') return std::nullopt;
    return tag.substr(name.size() + 1);
}

// A whole number from 1 to 999, else 0.
int number(std::string_view text) {
    int value = 0;
    // Three digits can't overflow the sum. `042` gives 42, `1000` and `4x` give 0.
    if (text.empty() || text.size() > 3) return 0;
    for (const char c : text) {
        if (c < '0' || c > '9') return 0;
        value = value * 10 + (c - '0');
    }
    return value;
}

bool is_color(std::string_view text) {
    return text.size() == 7 && text[0] == '#' &&
           text.substr(1).find_first_not_of("0123456789abcdefABCDEF") == std::string_view::npos;
}

} // namespace

// --- Reading

void RichDocument::clear() { *this = RichDocument(); }

// Hands out the paragraph for the next text and makes what is missing: a block at the start or
// after a table, a cell where a table is open but no cell is. The caller is expected to change the
// paragraph, so its block loses its layout. The reference holds until a block, cell or line is
// added.
RichDocument::Paragraph& RichDocument::_last() {
    if (_blocks.empty() || _after_table) {
        _blocks.emplace_back().cells.emplace_back().lines.emplace_back();
        _after_table = false;
    }
    Block& block = _blocks.back();
    if (_columns > 0 && !_in_cell) {
        block.cells.emplace_back().lines.emplace_back();
        _in_cell = true;
    }
    // With 10 blocks set and text going into the last, 10 becomes 9, and `lay_out` sets that one
    // block again.
    _laid_out = std::min(_laid_out, _blocks.size() - 1);
    return block.cells.back().lines.back();
}

// In a cell the new line belongs to the cell, between cells the break is dropped, and elsewhere it
// begins a new block. `_last` is called for its effects, so a text that starts with a break gets
// an empty first line.
void RichDocument::_new_line() {
    if (_columns > 0) {
        if (!_in_cell) return;
        _last();
        _blocks.back().cells.back().lines.emplace_back();
    } else {
        _last();
        _blocks.emplace_back().cells.emplace_back().lines.emplace_back();
    }
}

// The newest style is compared first, which saves the search while it is still open. Styles are
// never removed singly, so the indices in spans stay valid until `clear`.
uint32_t RichDocument::_style_index() {
    if (_styles.back() != _style) {
        const auto known = std::ranges::find(_styles, _style);
        if (known != _styles.end()) return static_cast<uint32_t>(known - _styles.begin());
        _styles.push_back(_style);
    }
    return static_cast<uint32_t>(_styles.size() - 1);
}

int RichDocument::_target(std::string_view text) {
    const auto known = std::ranges::find(_targets, text);
    if (known != _targets.end()) return static_cast<int>(known - _targets.begin());
    _targets.emplace_back(text);
    return static_cast<int>(_targets.size() - 1);
}

void RichDocument::_put(std::string_view text) {
    if (text.empty()) return;
    // Between its cells a table holds only the blanks of whoever wrote the markup.
    if (_columns > 0 && !_in_cell && trimmed(text).empty()) return;
    Paragraph& paragraph = _last();
    const auto first = static_cast<uint32_t>(paragraph.text.size()), count = static_cast<uint32_t>(text.size());
    const uint32_t style = _style_index();
    paragraph.text += text;
    // Text grows only at its end, so more of the same style follows the last span directly and can
    // lengthen it. An image in between forces a new span.
    if (!paragraph.spans.empty() && !paragraph.spans.back().image && paragraph.spans.back().style == style)
        paragraph.spans.back().count += count;
    else
        paragraph.spans.push_back({first, count, style, nullptr});
}

void RichDocument::append_image(const TextureRef& image, double height) {
    // The image adds no bytes: its span has a count of 0 at the present end of the text. It
    // carries the open style, so it can be part of a link.
    if (!image || height <= 0) return;
    Paragraph& paragraph = _last();
    paragraph.spans.push_back({static_cast<uint32_t>(paragraph.text.size()), 0, _style_index(), image, height});
}

void RichDocument::append(std::string_view text, bool markup) {
    while (!text.empty()) {
        // A tag has to arrive whole in one call, since a `[` with no `]` after it is written out
        // as text at once.
        const size_t stop = std::min(text.find_first_of(markup ? "[\n" : "\n"), text.size());
        _put(text.substr(0, stop));
        text.remove_prefix(stop);
        if (text.empty()) return;
        if (text.front() == '\n') {
            // After a table the break just opens the paragraph below. In `_new_line`, `_last`
            // would make one paragraph and the break a second, leaving an empty line under the
            // table.
            if (std::exchange(_after_table, false))
                _blocks.emplace_back().cells.emplace_back().lines.emplace_back();
            else
                _new_line();
            text.remove_prefix(1);
            continue;
        }
        const size_t close = text.find(']');
        if (close != std::string_view::npos && _tag(text.substr(1, close - 1))) {
            text.remove_prefix(close + 1);
        } else {
            // Only the bracket becomes text and reading goes on behind it: in `[[b]` the first `[`
            // is kept and `[b]` still counts as a tag.
            _put("[");
            text.remove_prefix(1);
        }
    }
}

// False for what is no tag and stays text.
bool RichDocument::_tag(std::string_view tag) {
    // Saves the style from before the tag, so it must run before the style is changed. The comma
    // expressions below keep that order.
    const auto open = [this](char kind) { _open.push_back({kind, _style}); };
    if (tag == "lb") return _put("["), true;
    if (tag == "b") return open('b'), _style.bold = true, true;
    if (tag == "/b") return _close('b'), true;
    if (tag == "code") return open('m'), _style.mono = true, true;
    if (tag == "/code") return _close('m'), true;
    if (tag == "/color") return _close('c'), true;
    if (tag == "/font_size") return _close('s'), true;
    if (tag == "/url") return _close('u'), true;
    if (tag == "/hint") return _close('h'), true;
    if (const auto color = value_of(tag, "color")) {
        if (!is_color(*color)) return false;
        open('c');
        _style.color = Color::from_html(*color, {});
        _style.colored = true;
        return true;
    }
    if (const auto size = value_of(tag, "font_size")) {
        if (number(*size) == 0) return false;
        open('s');
        _style.size = number(*size);
        return true;
    }
    if (const auto link = value_of(tag, "url")) return open('u'), _style.link = _target(*link), true;
    if (const auto hint = value_of(tag, "hint")) return open('h'), _style.hint = _target(*hint), true;
    return _table_tag(tag);
}

bool RichDocument::_table_tag(std::string_view tag) {
    const auto columns = value_of(tag, "table");
    if (columns && number(*columns) > 0) {
        if (_columns > 0) return true; // a table in a table goes on with the cells of the outer one
        // It takes the place of the empty line in which it begins.
        Paragraph& here = _last();
        // A line that already holds something stays, and the table gets the next block. An empty
        // one is replaced by a block that has no cells until a cell tag, text or an image comes.
        if (!here.spans.empty()) _blocks.emplace_back();
        _blocks.back() = Block();
        _columns = _blocks.back().columns = std::min(number(*columns), MOST_COLUMNS);
        _in_cell = false;
        return true;
    }
    if (tag == "/table") {
        if (_columns > 0) _after_table = true;
        _columns = 0;
        _in_cell = false;
        return true;
    }
    // A cell tag carries one setting: `cell expand=2` gives 2 here and 0 for `least`. With `cell
    // expand=0` nothing is set, and the tag stays text.
    const int expand = number(value_of(tag, "cell expand").value_or(""));
    const int least = number(value_of(tag, "cell least").value_or(""));
    const bool right = tag == "cell right";
    if (tag == "cell" || expand > 0 || least > 0 || right) {
        if (_columns == 0) return true;
        // Makes `_last` add a cell even if the one before was never closed.
        _in_cell = false;
        _last();
        Cell& cell = _blocks.back().cells.back();
        cell.expand = expand;
        cell.least = least;
        cell.right = right;
        return true;
    }
    if (tag == "/cell") return _in_cell = false, true;
    return false;
}

// Ends the innermost tag of its kind; others that are open stay so. One that was never opened does nothing.
void RichDocument::_close(char kind) {
    for (size_t i = _open.size(); i-- > 0;) {
        if (_open[i].kind != kind) continue;
        const Style before = _open[i].before;
        // Touches just the fields of the closed kind. If bold is closed while a colour opened
        // inside it is still open, the text goes on in that colour without bold.
        const auto restore = [&](Style& style) {
            switch (kind) {
            case 'b': style.bold = before.bold; break;
            case 'm': style.mono = before.mono; break;
            case 'c': style.color = before.color, style.colored = before.colored; break;
            case 's': style.size = before.size; break;
            case 'u': style.link = before.link; break;
            default: style.hint = before.hint;
            }
        };
        restore(_style);
        for (size_t later = i + 1; later < _open.size(); ++later) restore(_open[later].before);
        _open.erase(_open.begin() + static_cast<ptrdiff_t>(i));
        return;
    }
}

// --- Asking

int RichDocument::line_count() const {
    int count = 0;
    // A table counts its rows, rounded up: 5 cells in 2 columns give (5 + 1) / 2 = 3. A paragraph
    // counts as 1 even when it is wrapped.
    for (const Block& block : _blocks)
        count += block.columns > 0 ? (static_cast<int>(block.cells.size()) + block.columns - 1) / block.columns : 1;
    return count;
}

bool RichDocument::has_links() const {
    return std::ranges::any_of(_styles, [](const Style& style) { return style.link != 0; });
}

template <class Visit> void RichDocument::_each(const Block& block, Visit visit) {
    for (size_t c = 0; c < block.cells.size(); ++c) {
        const Cell& cell = block.cells[c];
        double y = block.top + cell.area.y;
        for (size_t i = 0; i < cell.lines.size(); ++i) {
            visit(cell.lines[i], Vec2(cell.area.x, y), static_cast<int>(c), static_cast<int>(i));
            y += cell.lines[i].height;
        }
    }
}

const RichDocument::Block* RichDocument::_block_at(double y) const {
    // The search needs ascending tops, which new blocks don't have before `lay_out`. It finds the
    // last block that begins at or above `y`, or the first block if none does, so a result doesn't
    // mean that `y` lies inside it.
    const auto after = std::ranges::upper_bound(_blocks, y, {}, &Block::top);
    return _blocks.empty() ? nullptr : after == _blocks.begin() ? &_blocks.front() : &*(after - 1);
}

const RichDocument::Piece* RichDocument::_piece_at(const Vec2& at, const Paragraph*& paragraph) const {
    const Piece* found = nullptr;
    const Block* block = _block_at(at.y);
    if (!block) return nullptr;
    _each(*block, [&](const Paragraph& candidate, const Vec2& origin, int, int) {
        for (const Line& line : candidate.lines) {
            const Vec2 in = at - origin - Vec2(line.x, line.y);
            if (in.y < 0 || in.y >= line.height) continue;
            for (uint32_t i = 0; i < line.piece_count; ++i) {
                const Piece& piece = candidate.pieces[line.first_piece + i];
                // The range is half open, so a point on the border of two pieces belongs to the
                // right one. `paragraph` is set only along with a piece.
                if (in.x >= piece.x && in.x < piece.x + piece.width) found = &piece, paragraph = &candidate;
            }
        }
    });
    return found;
}

const std::string& RichDocument::_tag_at(const Vec2& at, int Style::*tag) const {
    const Paragraph* paragraph = nullptr;
    const Piece* piece = _piece_at(at, paragraph);
    return _targets[piece ? _styles[paragraph->spans[piece->span].style].*tag : 0];
}

RichDocument::Place RichDocument::place_at(const Vec2& at) const {
    const Block* block = _block_at(at.y);
    if (!block) return {};
    Place place{static_cast<int>(block - _blocks.data())};
    double nearest = 1e18;
    _each(*block, [&](const Paragraph& paragraph, const Vec2& origin, int cell, int index) {
        for (const Line& line : paragraph.lines) {
            const Vec2 in = at - origin - Vec2(line.x, line.y);
            const double away =
                std::max({0.0, -in.y, in.y - line.height + 0.01}) * 1000 + std::max({0.0, -in.x, in.x - line.width});
            if (away >= nearest) continue;
            nearest = away;
            place.cell = cell, place.line = index, place.byte = 0;
            for (uint32_t i = 0; i < line.piece_count; ++i) {
                const Piece& piece = paragraph.pieces[line.first_piece + i];
                // The first piece counts even for a point to its left; later ones take over while
                // they begin at or before the point.
                if (i > 0 && in.x < piece.x) break;
                const Span& span = paragraph.spans[piece.span];
                const auto text = std::string_view(paragraph.text).substr(piece.first, piece.count);
                place.byte = piece.first + _font(span).caret_at(text, _size(span), in.x - piece.x);
            }
        }
    });
    return place;
}

RichDocument::Place RichDocument::end() const {
    if (_blocks.empty()) return {};
    const Block& block = _blocks.back();
    Place place{static_cast<int>(_blocks.size()) - 1};
    // A table that was just opened may have no cells yet.
    if (block.cells.empty()) return place;
    place.cell = static_cast<int>(block.cells.size()) - 1;
    place.line = static_cast<int>(block.cells.back().lines.size()) - 1;
    place.byte = block.cells.back().lines.back().text.size();
    return place;
}

// Puts a tab between the cells of a row and a break between rows, lines and blocks: cells a, b, c
// in 2 columns give a, tab, b, break, c. Expects `from` not to come after `to`, and needs no
// layout.
std::string RichDocument::plain_text(const Place& from, const Place& to) const {
    std::string result;
    for (int b = from.block; b <= to.block && b < static_cast<int>(_blocks.size()); ++b) {
        const Block& block = _blocks[b];
        if (b > from.block) result += '\n';
        for (int c = 0; c < static_cast<int>(block.cells.size()); ++c) {
            for (int i = 0; i < static_cast<int>(block.cells[c].lines.size()); ++i) {
                const std::string& text = block.cells[c].lines[i].text;
                Place start{b, c, i, 0}, stop{b, c, i, text.size()};
                if (stop < from || to < start) continue;
                // A line gets a separator only if the range began before it. The first line of a
                // block already has its break from above.
                if (start > from && (c > 0 || i > 0))
                    result += i > 0 || c % std::max(block.columns, 1) == 0 ? '\n' : '\t';
                start = std::max(start, from);
                stop = std::min(stop, to);
                result += text.substr(start.byte, stop.byte - start.byte);
            }
        }
    }
    return result;
}

// --- Drawing

void RichDocument::draw(Canvas& canvas, const Vec2& at, double top, double bottom, const Ink& ink) const {
    // `top` and `bottom` are in the document's own coordinates, and `at` is added only for the
    // canvas. The loop ends at the first block that begins at or below `bottom`.
    const Block* first = _block_at(top);
    if (!first) return;
    for (size_t b = static_cast<size_t>(first - _blocks.data()); b < _blocks.size() && _blocks[b].top < bottom; ++b) {
        _each(_blocks[b], [&](const Paragraph& paragraph, const Vec2& origin, int cell, int index) {
            if (origin.y > bottom || origin.y + paragraph.height < top) return;
            for (const Line& line : paragraph.lines) {
                const Vec2 corner = at + origin + Vec2(line.x, line.y);
                if (origin.y + line.y > bottom || origin.y + line.y + line.height < top) continue;
                for (uint32_t i = 0; i < line.piece_count; ++i) {
                    const Piece& piece = paragraph.pieces[line.first_piece + i];
                    const Span& span = paragraph.spans[piece.span];
                    const Style& style = _styles[span.style];
                    const Vec2 place = corner + Vec2(piece.x, 0);
                    if (span.image) {
                        canvas.texture(span.image,
                                       {place.x, place.y + (line.height - span.height) / 2, piece.width, span.height});
                        continue;
                    }
                    const auto text = std::string_view(paragraph.text).substr(piece.first, piece.count);
                    const Font& font = _font(span);
                    const double size = _size(span);
                    const int block = static_cast<int>(b);
                    // Cuts the selection down to this piece. For 5 bytes from byte 10 and a
                    // selection from byte 12 into the next line, start is 12 and stop is 15. If
                    // start comes before stop, both lie in this piece, so the byte differences
                    // below are valid.
                    const Place start = std::max(Place{block, cell, index, piece.first}, ink.from);
                    const Place stop = std::min(Place{block, cell, index, piece.first + piece.count}, ink.to);
                    if (start < stop) {
                        const double x = font.width(text.substr(0, start.byte - piece.first), size);
                        const double to = font.width(text.substr(0, stop.byte - piece.first), size);
                        // Painted first, so that the text stays on top of it.
                        canvas.style({place.x + x, place.y, to - x, line.height}, ink.selected);
                    }
                    const Vec2 baseline = place + Vec2(0, line.baseline);
                    if (ink.shadow.a > 0)
                        canvas.text(baseline + ink.shadow_offset, text, size, ink.shadow, Align::BEGIN, -1, font);
                    canvas.text(baseline, text, size, style.colored ? style.color : ink.color, Align::BEGIN, -1, font);
                }
            }
        });
    }
}

} // namespace kt
