/*
 * Assembles the markup of an info page and holds the rows that several pages share. Text gathers
 * in _page.text from _begin on, while _columns remembers the width of the open table, with 0 for
 * none. Lines and headings go through _line, which closes an open table first; rows go through
 * _kv_cells, which fits them to that width. So a page calls _begin, then _section, _t and its rows
 * in turn, and the closing tag needs no call from the section writers.
 */
#include <algorithm>

#include "core/game.h"
#include "core/industry.h"
#include "engine/base/text.h"
#include "hud/figures.h"
#include "hud/hud.h"
#include "sim/ship.h"
#include "windows/info_window.h"

namespace kt {

const SpaceGame& InfoWindow::game() const { return *_hud->game; }

// ---- the builder

void InfoWindow::_begin() {
    // Drops the text, links and hull of the last page. Resetting the width as well keeps a table
    // left open there from being closed in the new text.
    _page = {};
    _columns = 0;
}

void InfoWindow::_line(std::string_view text) {
    // Closing the table here is what lets a section start without ending the one before. The line
    // break goes between lines, so the first line of a page has none in front.
    _end();
    if (!_page.text.empty()) _page.text += '\n';
    _page.text += text;
}

void InfoWindow::_section(std::string_view heading) {
    // The extra break leaves one blank line above a heading, except at the top of the page.
    _line((_page.text.empty() ? "" : "\n") + _c(_b(to_upper(heading)), C_HEAD));
}

void InfoWindow::_text(std::string_view paragraph) { _line(paragraph); }

void InfoWindow::_t(int columns, std::initializer_list<std::string_view> heads) {
    _line(strf("[table=%d]", columns));
    // Must come after _line, which sets the width back to 0 through _end. The heading cells below
    // already need the new width to choose their markup.
    _columns = columns;
    int column = 0;
    for (const std::string_view head : heads) _cell(column++, _c(head, C_DIM));
}

// Values stand beside their labels, at one place in all sections; several columns of figures stand at the right.
void InfoWindow::_cell(int column, std::string_view text) {
    // The markup depends on the width of the open table, so a cell has to be written after _t.
    _page.text += _columns == 2 ? (column == 0 ? "[cell least=11]" : "[cell]")
                                : (column == 0 ? "[cell expand=3]" : "[cell right]");
    _page.text += text;
    _page.text += "[/cell]";
}

void InfoWindow::_kv(std::string_view label, std::string_view value) {
    const std::string cells[] = {std::string(label), std::string(value)};
    _kv_cells(cells);
}

void InfoWindow::_row3(std::string_view label, std::string_view base, std::string_view effective) {
    const std::string cells[] = {std::string(label), std::string(base), std::string(effective)};
    _kv_cells(cells);
}

void InfoWindow::_kv_cells(std::span<const std::string> cells) {
    // Exactly as many cells as the table is wide, because a short row would pull the next one up
    // into its gaps. Two cells in a table of three get an empty third, surplus cells are dropped,
    // and with no table open nothing is written.
    for (int i = 0; i < _columns; ++i) {
        const std::string_view text = i < static_cast<int>(cells.size()) ? std::string_view(cells[i]) : "";
        _cell(i, i == 0 ? _c(text, C_DIM) : text);
    }
}

void InfoWindow::_end() {
    // Harmless to call twice: once the width is 0, no second closing tag is written.
    if (_columns) _page.text += "[/table]";
    _columns = 0;
}

std::string InfoWindow::_c(std::string_view text, std::string_view color) {
    // Expects the bare hex digits, since the # is added here.
    return strf("[color=#%s]%s[/color]", color, text);
}

std::string InfoWindow::_c(std::string_view text, const Color& color) {
    return strf("[color=%s]%s[/color]", color.html(), text);
}

std::string InfoWindow::_b(std::string_view text) { return strf("[b]%s[/b]", text); }

// ---- rows with a base value

std::string InfoWindow::_diff(std::string_view text, double base, double effective, bool lower_is_better) {
    // Differences too small to matter stay uncoloured. The tolerance grows with the base: at 2000
    // it is 1, so 2000.5 stays plain and 2002 is coloured. Below a base of 1 it stays at 0.0005.
    if (std::abs(effective - base) < 0.0005 * std::max(1.0, std::abs(base))) return std::string(text);
    // The comparison flips the verdict when less is better: going from 10 to 8 is no increase, so
    // false != true gives the good colour.
    return _c(text, (effective > base) != lower_is_better ? C_GOOD : C_BAD);
}

void InfoWindow::_srow(std::string_view label, double base, double effective, std::string_view format,
                       std::string_view ship, bool lower_is_better) {
    // With no ship to compare against, the row has two cells and shows the base alone. The caller
    // must have opened a table to suit.
    if (ship.empty()) return _kv(label, strf(format, base));
    _row3(label, strf(format, base), _diff(strf(format, effective), base, effective, lower_is_better));
}

void InfoWindow::_srow_dist(std::string_view label, double base, double effective, std::string_view ship) {
    if (ship.empty()) return _kv(label, GameData::fmt_dist(base));
    _row3(label, GameData::fmt_dist(base), _diff(GameData::fmt_dist(effective), base, effective));
}

void InfoWindow::_row3n(std::string_view label, double base, double effective) {
    _row3(label, whole(base), _diff(whole(effective), base, effective));
}

// ---- what several pages say

std::string InfoWindow::_dmg_cells(const DamageProfile& profile) {
    std::vector<DamageType> types;
    for (const DamageType type : GameData::DMG_TYPES)
        if (profile[type] > 0) types.push_back(type);
    // Largest share first; equal shares keep the order of DMG_TYPES because the sort is stable.
    // Shares of 0.2 and 0.8 come out as 80% and then 20%.
    std::ranges::stable_sort(types, std::greater{}, [&](DamageType type) { return profile[type]; });
    std::vector<std::string> parts;
    for (const DamageType type : types)
        parts.push_back(_c(strf("%s %d%%", GameData::DMG_NAMES[type], round_half_away(profile[type] * 100)),
                           GameData::DMG_COLORS[type]));
    return joined(parts, " · ");
}

std::string InfoWindow::_sold_in(const std::vector<std::string_view>& regions) {
    // An empty list is read as no restriction, not as sold nowhere.
    if (regions.empty()) return "every region";
    std::vector<std::string> parts;
    for (const std::string_view name : regions) {
        const auto region = std::ranges::find(GameData::REGIONS, name, &RegionDef::name);
        // A name that matches no region stays in the list as plain text, without a link.
        if (region == GameData::REGIONS.end()) {
            parts.emplace_back(name);
            continue;
        }
        // The page notes the id of a linked region once, however often it is named.
        if (std::ranges::find(_page.links, region->id) == _page.links.end()) _page.links.push_back(region->id);
        parts.push_back(strf("[url=%s%s][hint=Left-click: nearest station on the star map. Right-click: route options.]"
                             "%s[/hint][/url]",
                             LINK_PREFIX, region->id, _c(name, C_LINK)));
    }
    return joined(parts, ", ");
}

void InfoWindow::_location(const SpaceObject& object) {
    const Ship* player = game().player;
    // No distance without a valid player ship, nor from that ship to itself.
    if (!ok(player) || player == &object) return;
    _text(_c(strf("\nDistance: %s", GameData::fmt_dist(player->surface_distance_to(object))), C_DIM));
}

InfoWindow::OnShip InfoWindow::_ship_ctx() const {
    const HullRef hull = game().ship_type;
    if (!hull) return {};
    // In space the bonuses come from the ship itself; otherwise they are worked out from the saved
    // fitting. With no ship type at all the result is empty.
    return {hull, ok(game().player) ? game().player->bonus : GameData::passive_bonuses(game().fitting)};
}

void InfoWindow::_market_rows(std::string_view id, GameData::Stock list, int price, bool loot_only) {
    const bool is_module = list == GameData::Stock::MODULES;
    // The rows go into a table that the caller has already opened.
    if (loot_only) {
        _kv("Market", _c(is_module ? "not sold, loot only" : "not sold", C_DIM));
    } else {
        _kv("Market price", price > 0 ? credits(price) : "free (starter hull)");
        _kv("Sold in", _sold_in(GameData::regions_selling(list, id)));
    }
    // The row appears just for things that have a blueprint.
    if (const std::string blueprint = Industry::bp_of(id); Industry::is_blueprint(blueprint))
        _kv("Blueprint", Industry::owns(game(), blueprint) ? _c("Unlocked", C_GOOD) : _c("Locked", C_DIM));
    if (!is_module) return;
    _kv("Sells for", credits(GameData::sell_price(id)));
    _kv("Volume", strf("%.0f m3", GameData::item_volume(id)));
}

} // namespace kt
