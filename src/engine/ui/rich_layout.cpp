#include <algorithm>
#include <cmath>
#include <limits>
#include <numeric>

#include "engine/base/text.h"
#include "engine/render/image.h"
#include "engine/ui/rich_document.h"

namespace kt {

namespace {

constexpr double SLACK = 0.01;

double image_width(const Texture& image, double height) {
    return image.height() > 0 ? image.width() * height / image.height() : height;
}

// Gives everybody what he needs as far as there is room. Who needs least comes first; what one leaves, the next may
// have.
std::vector<double> dealt_out(const std::vector<double>& needs, double& room) {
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

const Font& RichDocument::_font(const Span& span) const {
    const Style& style = _styles[span.style];
    return style.mono ? Font::mono() : style.bold ? Font::bold() : Font::regular();
}

double RichDocument::_size(const Span& span) const {
    const Style& style = _styles[span.style];
    if (style.size > 0) return style.size;
    return style.mono ? _look.mono_size : style.bold ? _look.bold_size : _look.size;
}

double RichDocument::lay_out(double width, const Look& look) {
    if (width <= 0) width = std::numeric_limits<double>::infinity();
    if (width != _width || look != _look) _laid_out = 0;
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
    const double width = _look.wraps ? _width : std::numeric_limits<double>::infinity();
    if (block.columns > 0) return _set_table(block, width);
    Cell& cell = block.cells.front();
    Paragraph& paragraph = cell.lines.front();
    _set_paragraph(paragraph, width);
    block.height = paragraph.height;
    cell.area = {0, 0, paragraph.width, paragraph.height};
    if (_look.align == Align::BEGIN || std::isinf(_width)) return;
    for (Line& line : paragraph.lines) line.x = std::max(0.0, room_before(_look.align, _width - line.width));
}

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

void RichDocument::_set_table(Block& block, double width) const {
    const auto columns = static_cast<size_t>(block.columns);
    std::vector<double> words(columns), more(columns), share(columns); // its longest word, and the rest of its width
    for (size_t i = 0; i < block.cells.size(); ++i) {
        const size_t column = i % columns;
        for (const Paragraph& paragraph : block.cells[i].lines) {
            const Vec2 widths = _widths(paragraph);
            more[column] = std::max(more[column], std::ceil(widths.x));
            words[column] = std::max(words[column], std::ceil(widths.y));
        }
        words[column] = std::max(words[column], block.cells[i].least * _look.size);
        share[column] = std::max(share[column], block.cells[i].expand);
    }
    for (size_t i = 0; i < columns; ++i) more[i] = std::max(0.0, more[i] - words[i]);

    double spare = std::max(0.0, width - _look.gap_across * (block.columns - 1));
    std::vector<double> widths = dealt_out(words, spare);
    more = dealt_out(more, spare);
    const double shares = std::reduce(share.begin(), share.end());
    for (size_t i = 0; i < columns; ++i) {
        widths[i] += more[i];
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
                _set_paragraph(paragraph, widths[i - first]);
                cell.area.h += paragraph.height;
                if (!cell.right) continue;
                for (Line& line : paragraph.lines) line.x = std::max(0.0, widths[i - first] - line.width);
            }
            height = std::max(height, cell.area.h);
            x += widths[i - first] + _look.gap_across;
        }
        y += height + _look.gap_down;
    }
    block.height = y;
}

void RichDocument::_set_paragraph(Paragraph& paragraph, double width) const {
    paragraph.pieces.clear();
    paragraph.lines.clear();
    paragraph.height = paragraph.width = 0;
    const std::string_view text = paragraph.text;
    size_t line_start = 0; // among the pieces
    double x = 0;

    const auto end_line = [&] {
        Line line{paragraph.height,
                  0,
                  0,
                  0,
                  x,
                  static_cast<uint32_t>(line_start),
                  static_cast<uint32_t>(paragraph.pieces.size() - line_start)};
        double ascent = 0, descent = 0, image = 0;
        const auto count_in = [&](const Font& font, double size) {
            ascent = std::max(ascent, font.ascent(size));
            descent = std::max(descent, font.line_height(size) - font.ascent(size));
        };
        for (size_t i = line_start; i < paragraph.pieces.size(); ++i) {
            const Span& span = paragraph.spans[paragraph.pieces[i].span];
            if (span.image)
                image = std::max(image, span.height);
            else
                count_in(_font(span), _size(span));
        }
        if (ascent == 0) count_in(Font::regular(), _look.size);
        line.height = std::max(ascent + descent, image) + _look.line_gap;
        line.baseline = ascent + std::round((line.height - ascent - descent) / 2);
        paragraph.height += line.height;
        paragraph.width = std::max(paragraph.width, x);
        paragraph.lines.push_back(line);
        line_start = paragraph.pieces.size();
        x = 0;
    };
    // Text that goes on where the last piece ended joins it.
    const auto put = [&](uint32_t span, size_t first, size_t count, double wide) {
        const bool joins = paragraph.pieces.size() > line_start && paragraph.pieces.back().span == span &&
                           paragraph.pieces.back().first + paragraph.pieces.back().count == first && count > 0;
        if (joins) {
            paragraph.pieces.back().count += static_cast<uint32_t>(count);
            paragraph.pieces.back().width += wide;
        } else {
            paragraph.pieces.push_back({span, static_cast<uint32_t>(first), static_cast<uint32_t>(count), x, wide});
        }
        x += wide;
    };

    double whole = 0;
    for (uint32_t i = 0; i < paragraph.spans.size(); ++i) {
        const Span& span = paragraph.spans[i];
        const double wide = span.image ? image_width(*span.image, span.height)
                                       : _font(span).width(text.substr(span.first, span.count), _size(span));
        put(i, span.first, span.count, wide);
        whole += wide;
    }
    if (whole <= width + SLACK) return end_line();

    // Blanks at the place where a line is wrapped go with the break.
    const auto wrap_line = [&] {
        while (paragraph.pieces.size() > line_start) {
            Piece& last = paragraph.pieces.back();
            const Span& span = paragraph.spans[last.span];
            if (span.image || text[last.first + last.count - 1] != ' ') break;
            const size_t kept = text.substr(last.first, last.count).find_last_not_of(' ') + 1;
            last.count = static_cast<uint32_t>(kept);
            last.width = _font(span).width(text.substr(last.first, kept), _size(span));
            x = last.x + last.width;
            if (kept > 0) break;
            paragraph.pieces.pop_back();
        }
        end_line();
    };

    // Too long: word by word. A word may run through several spans.
    paragraph.pieces.clear();
    x = 0;
    std::vector<Piece> word;
    double word_width = 0;
    const auto end_word = [&] {
        if (x > 0 && x + word_width > width + SLACK) wrap_line();
        for (const Piece& part : word) {
            const Span& span = paragraph.spans[part.span];
            size_t first = part.first, count = part.count;
            double wide = part.width;
            while (!span.image && x + wide > width + SLACK) { // longer than a line: cut
                const Font& font = _font(span);
                size_t fits = font.fitting(text.substr(first, count), _size(span), width - x);
                if (fits == 0) {
                    if (x > 0) {
                        end_line();
                        continue;
                    }
                    fits = char_end(text, first) - first;
                }
                if (fits >= count) break;
                const double cut = font.width(text.substr(first, fits), _size(span));
                put(part.span, first, fits, cut);
                end_line();
                first += fits, count -= fits;
                wide = font.width(text.substr(first, count), _size(span));
            }
            put(part.span, first, count, wide);
        }
        word.clear();
        word_width = 0;
    };
    for (uint32_t i = 0; i < paragraph.spans.size(); ++i) {
        const Span& span = paragraph.spans[i];
        if (span.image) {
            const double wide = image_width(*span.image, span.height);
            word.push_back({i, span.first, 0, 0, wide});
            word_width += wide;
            continue;
        }
        const Font& font = _font(span);
        const double size = _size(span);
        for (size_t at = span.first; at < span.first + span.count;) {
            const size_t end = span.first + span.count;
            const bool blank = text[at] == ' ';
            const size_t stop = std::min(blank ? text.find_first_not_of(' ', at) : text.find(' ', at), end);
            const double wide = font.width(text.substr(at, stop - at), size);
            if (blank) {
                end_word();
                if (x > 0 && x + wide > width + SLACK)
                    wrap_line();
                else if (x > 0 || paragraph.lines.empty())
                    put(i, at, stop - at, wide);
            } else {
                word.push_back({i, static_cast<uint32_t>(at), static_cast<uint32_t>(stop - at), 0, wide});
                word_width += wide;
            }
            at = stop;
        }
    }
    end_word();
    if (paragraph.pieces.size() > line_start || paragraph.lines.empty()) end_line();
}

} // namespace kt
