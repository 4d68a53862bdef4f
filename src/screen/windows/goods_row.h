#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/ui/box.h"
#include "screen/core/widgets.h"

namespace kt {

// What there is to say of something that is bought or sold. Empty parts take no room.
struct GoodsText {
    std::string name, note; // the note says how many there are
    std::string story;
    std::vector<std::string> figures; // several stand below those of the rows above
    std::string bonuses;
    std::string price;
    Color color{1, 1, 1}, price_color = C_GOLD; // of the name and of the price
};

// A row of a market: the icon, the text line by line, and the price beside the name. Buttons go behind it.
class GoodsRow : public Row {
public:
    GoodsRow(const GoodsText& text, std::string_view icon, double icon_size);

    Label *title = nullptr, *note = nullptr; // no note where there is nothing to note
    Column* lines; // of the text; more can go below
    void follow(const GoodsText& text); // takes note, price and figure from it, where it has had them from the start

private:
    void _add_head(Node& column, const GoodsText& text);
    void _add_figures(Node& column, const std::vector<std::string>& figures);

    Label *_price = nullptr, *_figure = nullptr; // several figures stay as they are
};

// Of a hull at a shipyard.
GoodsText hull_text(std::string_view hull);

} // namespace kt
