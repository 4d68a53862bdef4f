/*
 * Builds market rows from a GoodsText: an icon, then a column with name, note and price, and below
 * them story, figures and bonuses. Empty parts get no label when the row is built. Later, follow
 * writes new texts into the labels that were kept, without building anything. For ships, hull_text
 * turns a hull's data into such a text.
 */
#include "screen/windows/goods_row.h"

#include "data/data.h"
#include "engine/ui/flow.h"
#include "engine/ui/label.h"
#include "game/core/figures.h"

namespace kt {

static constexpr double GAP = 8, NAME_SIZE = 14, PRICE_SIZE = 15, SMALL = 12;

// As wide as all others, so that they stand in columns.
class Figure : public Label {
public:
    using Label::Label;

protected:
    Vec2 content_minimum() const override {
        // A least width, not a fixed one: at text size 12 a figure takes at least 12 * 8.2 = 98.4,
        // and a longer text keeps the width it needs. The height stays that of the label.
        static constexpr double WIDTH = 8.2; // times the text size
        return glm::max(Label::content_minimum(), Vec2(look(SizeItem::FONT) * WIDTH, 0));
    }
};

static Label& wrapped(Node& column, std::string_view text, const Color& color) {
    Label& label = add_label(column, text, SMALL, color);
    label.set_wrap(Wrap::WORDS);
    return label;
}

GoodsRow::GoodsRow(const GoodsText& text, std::string_view icon, double icon_size) : Row(GAP) {
    name = text.name;
    // The order of adding is the order on screen: the icon first, then the lines. What a caller
    // adds to the row later stands behind both.
    add_item_icon(*this, icon, icon_size);
    lines = &add<Column>(1);
    lines->expand = true;
    lines->align = Align::CENTER;
    _add_head(*lines, text);
    if (!text.story.empty()) wrapped(*lines, text.story, C_DIM);
    if (!text.figures.empty()) _add_figures(*lines, text.figures);
    if (!text.bonuses.empty()) wrapped(*lines, text.bonuses, C_GOLD);
}

void GoodsRow::_add_head(Node& column, const GoodsText& text) {
    auto& head = column.add<Row>(GAP);
    auto& names = head.add<Flow>(GAP, 0);
    // The names take the spare width, which pushes the price to the right end of the row.
    names.expand = true;
    title = &add_label(names, text.name, NAME_SIZE, text.color);
    if (!text.note.empty()) note = &add_label(names, text.note, SMALL, C_DIM);
    // _price stays null then, and follow passes over it: a row built without a price doesn't get
    // one later.
    if (text.price.empty()) return;
    _price = &add_label(head, text.price, PRICE_SIZE, text.price_color);
    _price->align = Align::BEGIN;
}

void GoodsRow::_add_figures(Node& column, const std::vector<std::string>& figures) {
    // A single figure may wrap like a sentence and is kept in _figure, so follow can change it.
    // Several become cells of equal least width, to which no pointer is kept.
    if (figures.size() == 1) {
        _figure = &wrapped(column, figures[0], C_TEXT);
        return;
    }
    auto& cells = column.add<Flow>(GAP, 0);
    for (const std::string& figure : figures) cells.add<Figure>(figure, SMALL);
}

// Changes texts only. A note that was empty at the start has no label and stays away, while one
// that becomes empty leaves its label there without text. Name, story and bonuses remain as built.
void GoodsRow::follow(const GoodsText& text) {
    if (note) note->set_text(text.note);
    if (_price) _price->set_text(text.price);
    if (_figure && !text.figures.empty()) _figure->set_text(text.figures[0]);
}

// Eight figures make this a row of cells, so follow leaves them alone. The class of the hull goes
// where other goods have their note, and a price of 0 reads "Free".
GoodsText hull_text(std::string_view id) {
    const HullDef& hull = GameData::SHIPS[id];
    // The widest ones end a line.
    return {.name = std::string(hull.name),
            .note = std::string(hull.cls),
            .story = std::string(hull.desc),
            .figures = {strf("slots %d/%d/%d", hull.high, hull.mid, hull.low), strf("shield %s", whole(hull.shield)),
                        strf("armor %s", whole(hull.armor)), strf("hull %s", whole(hull.hull)),
                        strf("%d m/s", to_int64(hull.speed * GameData::UNIT_M)), strf("cap %s", whole(hull.cap)),
                        strf("lock %s", GameData::fmt_dist(GameData::base_lock_range(id))),
                        strf("cargo %s m3", whole(hull.cargo))},
            .bonuses = GameData::hull_bonus_desc(id),
            .price = hull.price > 0 ? credits(hull.price) : "Free"};
}

} // namespace kt
