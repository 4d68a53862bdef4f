/*
 * Runs the code of the info window without showing anything, to learn either what a page is about
 * or what it says. In a probe, the overridden page methods just note their subject in `_found`. In
 * a capture they call the base class, whose output arrives in the overridden builder methods and
 * is gathered in `_sheet` as rows without tags. `_probing` tells the two apart. Heading, table
 * heads and pending numbers are carried from one builder call to the next, so the calls must come
 * in page order.
 */
#include "windows/info_capture.h"

#include "core/game.h"
#include "engine/base/text.h"
#include "hud/hud.h"
#include "sim/ship.h"

namespace kt {

InfoCapture::InfoCapture(Hud& hud) {
    _hud = &hud;
    hide();
}

// ---- what a page is about

CompareEntry InfoCapture::probe(const std::function<void()>& show) {
    // Whatever `show` does, the spare window gets its place back.
    struct Stand {
        InfoCapture& page;
        Ref<InfoWindow> spare;
        explicit Stand(InfoCapture& page) : page(page), spare(page._hud->_info_spare) {
            // Pages that open in the spare window now land here. `spare` holds on to the real one
            // meanwhile.
            page._hud->_info_spare = &page;
            page._probing = true;
        }
        // A destructor, so that the window returns even if `show` throws.
        ~Stand() {
            page._hud->_info_spare = spare;
            page._probing = false;
        }
    };
    _found = {};
    const Stand stand(*this);
    show();
    // Empties `_found` as well, so no subject lingers. If `show` opened no page, the result is a
    // default entry.
    return std::exchange(_found, {});
}

void InfoCapture::show_item(std::string_view id) {
    if (!_probing) return InfoWindow::show_item(id);
    _found = ItemSubject{std::string(id)};
}

void InfoCapture::_hull(std::string_view hull, const FlightEntry* owned, Ship* live) {
    const SpaceGame& game = *_hud->game;
    if (!_probing) return InfoWindow::_hull(hull, owned, live);
    // From the most lasting subject to the least. Ships that the player owns are kept by uid and
    // looked up afresh later; an entry that the game can't find is copied, since the caller's may
    // not last. Any other live ship is reduced to its bare hull.
    if (live && live == game.player)
        _found = ShipSubject{game.active_ship};
    else if (owned && game.find_ship(owned->uid))
        _found = ShipSubject{owned->uid};
    else if (owned)
        _found = HullSubject{std::string(hull), std::make_shared<const FlightEntry>(*owned)};
    else
        _found = ItemSubject{std::string(hull)};
}

void InfoCapture::_ore(const OreDef& ore, const Asteroid* rock) {
    if (!_probing) return InfoWindow::_ore(ore, rock);
    _found = ItemSubject{std::string(ore.id)};
}

void InfoCapture::_drone(const DroneDef& drone, const Ship* live) {
    if (!_probing) return InfoWindow::_drone(drone, live);
    _found = ItemSubject{std::string(drone.id)};
}

void InfoCapture::show(InfoWindow& page, const CompareEntry& entry) {
    // An entry holds one kind of subject, so at most one of these applies.
    if (const auto* item = std::get_if<ItemSubject>(&entry)) page.show_item(item->id);
    if (const auto* hull = std::get_if<HullSubject>(&entry)) page._hull(hull->hull, hull->ship.get());
    if (const auto* ship = std::get_if<ShipSubject>(&entry)) page.show_owned_ship(ship->uid);
}

InfoSheet InfoCapture::capture(const CompareEntry& entry) {
    // Cleared beforehand, so that an entry that opens no page yields an empty sheet and not the
    // previous one.
    _sheet = {};
    show(*this, entry);
    return std::exchange(_sheet, {});
}

// ---- the builder, which writes rows

void InfoCapture::_begin() {
    InfoWindow::_begin();
    _sheet = {};
    _heading.clear();
    _heads.clear();
    _columns = 0;
}

void InfoCapture::_open(std::string_view title, std::string_view subtitle, std::string_view icon) {
    _sheet.title = title;
    _sheet.subtitle = subtitle;
    _sheet.icon = icon;
}

void InfoCapture::_section(std::string_view heading) {
    _heading = without_tags(heading);
    // "Resistances (base)" and "Resistances (right now)" are the same to the reader of a comparison.
    if (const size_t caption = _heading.find(" ("); caption != _heading.npos && caption > 0) _heading.resize(caption);
    // Ends the table of the section before, or its heads would be matched with the cells of this
    // one.
    _heads.clear();
    _columns = 0;
}

void InfoCapture::_text(std::string_view paragraph) {
    // Prose can't be compared and is dropped, except for the bonuses of a hull.
    if (_heading != "Hull bonuses") return;
    std::string bonus = without_tags(paragraph);
    // The dot takes more than one byte in UTF-8, so its length is measured rather than assumed.
    if (bonus.starts_with("·")) bonus = trimmed(std::string_view(bonus).substr(std::string_view("·").size()));
    // All bonuses share one row: "· A" and then "· B" give the base text "A", a line break, "B".
    if (!_sheet.rows.empty() && _sheet.rows.back().section == _heading)
        _sheet.rows.back().base += "\n" + bonus;
    else
        _add_row("Bonuses", bonus);
}

void InfoCapture::_t(int columns, std::initializer_list<std::string_view> heads) {
    _columns = columns;
    _heads.clear();
    for (const std::string_view head : heads) _heads.push_back(without_tags(head));
}

void InfoCapture::_add_row(std::string_view label, std::string_view base, std::string_view effective) {
    // Taken even if the row is then skipped for want of a label, so that its numbers can't end up
    // on the next row.
    const Numbers numbers = std::exchange(_numbers, {});
    if (label.empty()) return;
    _sheet.rows.push_back({_heading, std::string(label), std::string(base), std::string(effective), numbers.base,
                           numbers.effective, numbers.lower_is_better});
}

void InfoCapture::_kv_cells(std::span<const std::string> cells) {
    if (_probing) return;
    std::vector<std::string> texts;
    for (const std::string& cell : cells) texts.push_back(without_tags(cell));
    // Short rows are filled up with empty texts, so that the first three can be read below without
    // a test.
    texts.resize(std::max<size_t>(texts.size(), 3));
    // With numbers waiting, or "Base" as the second head, the cells are label, base and effective
    // value.
    if (_numbers.base || (_heads.size() >= 3 && _heads[1] == "Base")) return _add_row(texts[0], texts[1], texts[2]);
    // Without one head per column the cells can't be named, and just the first two are kept.
    // Otherwise heads Size, Range, Tracking with cells Small, 10, 0.3 give the rows "Small ·
    // Range" with 10 and "Small · Tracking" with 0.3.
    if (_columns <= 2 || static_cast<int>(_heads.size()) != _columns) return _add_row(texts[0], texts[1]);
    // A table of figures: each cell is a row of its own.
    for (size_t i = 1; i < _heads.size() && i < texts.size(); ++i)
        _add_row(strf("%s · %s", texts[0], _heads[i]), texts[i]);
}

void InfoCapture::_srow(std::string_view label, double base, double effective, std::string_view format,
                        std::string_view ship, bool lower_is_better) {
    // Stored before the base class writes the row, so that `_add_row` finds the raw figures beside
    // the formatted text. Without a ship text there is no effective value, and a comparison has
    // the base alone.
    _numbers = {base, ship.empty() ? std::nullopt : std::optional(effective), lower_is_better};
    InfoWindow::_srow(label, base, effective, format, ship, lower_is_better);
}

void InfoCapture::_srow_dist(std::string_view label, double base, double effective, std::string_view ship) {
    _numbers = {base, ship.empty() ? std::nullopt : std::optional(effective), false};
    InfoWindow::_srow_dist(label, base, effective, ship);
}

void InfoCapture::_row3n(std::string_view label, double base, double effective) {
    // The effective value always counts here, as no ship text can say that it is absent.
    _numbers = {base, effective, false};
    InfoWindow::_row3n(label, base, effective);
}

} // namespace kt
