/*
 * Shows rows of a label and a value under section headings, with resists as a small table.
 * _height() is the common measure: the minimum size, the tooltips and the drawing all add it up
 * from the top, so they agree on where a row lies. Whatever changes the look of a row must change
 * its height there too.
 */
#include "screen/windows/stat_list.h"

#include "engine/base/text.h"
#include "engine/ui/text_layout.h"
#include "screen/core/widgets.h"

namespace kt {

static constexpr double INDENT = 8, GAP = 3, SECTION_GAP = 12;

StatList::StatList() {
    mouse = MouseFilter::PASS;
    // A narrow list puts values on a second line, so its height depends on its width.
    _width_matters = true;
}

void StatList::set_rows(std::vector<StatRow> rows) {
    _rows = std::move(rows);
    minimum_changed();
    redraw();
}

double StatList::_height(size_t row) const {
    const double line = Font::regular().line_height(look(SizeItem::FONT)) + GAP;
    switch (_rows[row].kind) {
    case StatRow::SECTION: return line + (row > 0 ? SECTION_GAP : 0);
    case StatRow::RESISTS:
        return (1 + std::size(GameData::LAYERS)) * Font::regular().line_height(look(SizeItem::NORMAL_FONT)) + 2 * GAP;
    case StatRow::VALUE: break;
    }
    return _breaks(_rows[row]) ? 2 * line : line;
}

// At a width of 200, a label of 120 and a value of 70 need 8 + 120 + 9 + 70 = 207 and break.
// Without a width yet, nothing does.
bool StatList::_breaks(const StatRow& row) const {
    const Font& font = Font::regular();
    const double text = look(SizeItem::FONT);
    return size().x > 0 && INDENT + font.width(row.label, text) + 3 * GAP + font.width(row.value, text) > size().x;
}

Vec2 StatList::content_minimum() const {
    double height = 0;
    for (size_t i = 0; i < _rows.size(); ++i) height += _height(i);
    return {0, height};
}

std::string StatList::tooltip_at(const Vec2& at) const {
    double bottom = 0;
    for (size_t i = 0; i < _rows.size(); ++i)
        if (at.y < (bottom += _height(i))) return _rows[i].tooltip;
    // Below the last row there is nothing to explain.
    return "";
}

void StatList::draw(Canvas& canvas) {
    const Font& font = Font::regular();
    const double text = look(SizeItem::FONT), right = size().x - GAP;
    double top = 0;
    for (size_t i = 0; i < _rows.size(); ++i) {
        const StatRow& row = _rows[i];
        // Counted from the bottom of the row, so a section's gap ends up above its heading and a
        // broken value on the second line.
        const double bottom = top + _height(i), base = bottom - GAP - font.line_height(text) + font.ascent(text);
        if (row.kind == StatRow::RESISTS) {
            _draw_resists(canvas, row.resists, top + GAP);
        } else if (row.kind == StatRow::SECTION) {
            canvas.text({0, base}, row.label, text, C_ACCENT);
        } else {
            const double value = font.width(row.value, text);
            canvas.text({right - value, base}, row.value, text, row.color);
            // Lifts the label of a broken row to the first line.
            const double up = _breaks(row) ? font.line_height(text) + GAP : 0;
            canvas.text({INDENT, base - up}, with_ellipsis(font, row.label, text, right - INDENT), text, C_DIM);
        }
        top = bottom;
    }
}

void StatList::_draw_resists(Canvas& canvas, const ResistTable& resists, double top) const {
    const Font& font = Font::regular();
    const double text = look(SizeItem::NORMAL_FONT), names = size().x * 0.28;
    // Names take 28% of the width, and the damage types share the rest equally, aligned to the
    // right.
    const double column = (size().x - GAP - names) / std::size(GameData::DMG_TYPES);
    double base = top + font.ascent(text);
    // Writes one line and moves base down, so the order of calls is the order on screen. _height()
    // counts on one heading and one line a layer.
    const auto row = [&](std::string_view name, const Color& color, const auto& cell) {
        canvas.text({INDENT, base}, name, text, color);
        double right = names;
        for (const DamageType type : GameData::DMG_TYPES) {
            const auto& [words, shade] = cell(type);
            right += column;
            canvas.text({right - font.width(words, text), base}, words, text, shade);
        }
        base += font.line_height(text);
    };
    using Cell = std::pair<std::string, Color>;
    row("Resists", C_DIM, [](DamageType type) { return Cell(GameData::DMG_SHORT[type], GameData::DMG_COLORS[type]); });
    for (const Layer layer : GameData::LAYERS)
        row(GameData::LAYER_NAMES[layer], GameData::LAYER_COLORS[layer], [&](DamageType type) {
            const double resist = resists[layer][type];
            // Halves round away from zero: 0.125 is shown as 13%.
            return Cell(strf("%d%%", round_half_away(100 * resist)), resist_color(resist));
        });
}

} // namespace kt
