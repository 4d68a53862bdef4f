/*
 * Finds an item or a hull by typed text and spawns it. One window serves both: open_items() and
 * open_hulls() set _spawns and the categories, then _open() resets the fields and goes through
 * _take_category() to _refill(). _rows holds everything in the chosen category, and typing only
 * filters it. _go() hands the selected key to the console as a command or, for hulls at a point in
 * space, to DevMenu::spawn_hostiles().
 */
#include "screen/dev/item_picker.h"

#include <algorithm>

#include "data/data.h"
#include "engine/base/text.h"
#include "engine/scene/actions.h"
#include "engine/ui/box.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "engine/ui/number_box.h"
#include "engine/ui/row_list.h"
#include "engine/ui/text_field.h"
#include "engine/ui/view.h"
#include "game/game.h"
#include "screen/core/widgets.h"
#include "screen/dev/catalogue.h"
#include "screen/dev/dev_console.h"
#include "screen/dev/dev_menu.h"
#include "screen/dev/id_list.h"

namespace kt {

// ---- the rows

std::vector<PickerRow> item_rows(std::string_view wanted) {
    std::vector<PickerRow> rows;
    for (const ItemCategory& category : ITEM_CATS) {
        // No category wanted means all of them. Only then does the label name the category, since
        // otherwise it would be the same on each row.
        if (!wanted.empty() && category.key != wanted) continue;
        for (const std::string_view id : ids_in(category.key)) {
            const std::string name = GameData::item_name(id);
            rows.push_back({wanted.empty() ? strf("%s  (%s)", name, category.label) : name, id});
        }
    }
    // Sorts across the categories, so the full list is alphabetical and not grouped.
    std::ranges::stable_sort(rows, {}, &PickerRow::label);
    return rows;
}

std::vector<PickerRow> hull_rows(bool only_pirates) {
    std::vector<PickerRow> rows;
    for (const HullDef& hull : GameData::SHIPS) {
        if (only_pirates && !hull.npc) continue;
        // Stands in for a missing faction in the label only; the hull itself is not changed.
        const std::string_view faction = hull.faction.empty() ? "syndicate" : hull.faction;
        const std::string kind =
            hull.npc ? strf("NPC %s %s", faction, hull.tier) : std::string(GameData::ship_category(hull));
        rows.push_back({strf("%s  (%s)", hull.name, kind), hull.id});
    }
    std::ranges::stable_sort(rows, {}, &PickerRow::label);
    return rows;
}

std::vector<const PickerRow*> matching(const std::vector<PickerRow>& rows, std::string_view typed) {
    const std::string query = to_lower(trimmed(typed));
    // Points into rows, so the result is good only until that vector changes.
    std::vector<const PickerRow*> found;
    for (const PickerRow& row : rows)
        if (contains_ignoring_case(row.label, query) || contains_ignoring_case(row.id, query)) found.push_back(&row);
    return found;
}

// ---- the window

ItemPicker::ItemPicker(DevMenu& menu) : Panel(framed({0.03, 0.05, 0.075}, {0.35, 0.62, 0.78}, 12)), _menu(menu) {
    // With all anchors in the middle and growth to both sides, the window stays centred whatever
    // its size.
    set_anchors(0.5, 0.5, 0.5, 0.5);
    set_grow(Grow::BOTH, Grow::BOTH);
    set_custom_minimum({560, 520});
    listen(InputStage::TOOLS);
    hide();
    auto& body = add<Column>(8);

    auto& head = body.add<Row>(8);
    _title = &add_header(head, "");
    _title->expand = true;
    add_button(head, "Close", [this] { hide(); });

    auto& filter = body.add<Row>(8);
    _search = &filter.add<TextField>();
    _search->expand = true;
    _search->keeps_keys = true;
    _search->set_placeholder("Search by name or id...");
    _search->set_clear_button(true);
    _search->changed.connect(this, [this](const std::string&) { _refill(); });
    _search->submitted.connect(this, [this](const std::string&) { _go(); });
    _search->key_input.connect(this, [this](InputEvent& event) {
        // The arrow keys move the selection in the list while the cursor stays in the search
        // field. Only these two are used up; all others go on to the field.
        const int way = event.is_key(Key::DOWN) ? 1 : event.is_key(Key::UP) ? -1 : 0;
        if (way == 0) return;
        _step(way);
        event.use();
    });
    _category = &filter.add<IdList>();
    _category->set_custom_minimum({190, 0});
    _category->chosen.connect(this, [this](int) { _take_category(); });

    _list = &body.add<RowList>();
    _list->expand = true;
    _list->set_custom_minimum({0, 360});
    _list->row_activated.connect(this, [this](ListRow&) { _go(); });

    auto& row = body.add<Row>(8);
    add_label(row, "Amount");
    // The lower limit spares _go() and _give() a test for amounts of 0 or less.
    _count = &row.add<NumberBox>(1, 1e9);
    _count->set_custom_minimum({120, 0});
    // The order must match DESTINATIONS in _give(), which is indexed by the selected place.
    _destination = &add_choice(row, {"Hangar if docked, else cargo", "Cargo", "Hangar"});
    row.add<Control>().expand = true;
    _go_button = &add_button(
        row, "", [this] { _go(); }, 110);
    add_label(body, "Double-click or Enter spawns the selected entry · Esc closes", 11, C_DIM);
}

void ItemPicker::open_items(std::string_view category) {
    // Set before _open(), which uses it to choose the rows and to show or hide the destination.
    // The category is selected beforehand for the same reason.
    _spawns = false;
    _category->clear();
    _category->add("All items", "");
    for (const ItemCategory& each : ITEM_CATS) _category->add(each.label, each.key);
    _category->select_id(category);
    _open("Dev: spawn items", "Spawn");
}

void ItemPicker::open_hulls(const Vec3& at) {
    _spawns = true;
    _at = at;
    _category->clear();
    // _take_category() asks only for npc, so this id stands for no filter.
    _category->add("All hulls", "ship");
    _category->add("NPC hulls", "npc");
    _open("Dev: spawn hostile ship at the clicked spot", "Spawn here");
}

void ItemPicker::_open(std::string_view title, std::string_view go) {
    _title->set_text(title);
    _go_button->set_text(std::string(go));
    _destination->set_visible(!_spawns);
    _count->set_value(1);
    _search->set_text("");
    show();
    _take_category();
    _search->grab_focus();
}

void ItemPicker::input(InputEvent& event, InputStage) {
    // While a popup such as the category list is open, Esc is left to it, and the window closes
    // with the next one.
    if (!visible() || view()->top_popup() || !event.pressed || !Actions::matches(event, "ui_cancel")) return;
    hide();
    event.use();
}

void ItemPicker::_take_category() {
    // Replaces all rows, after which _refill() must run to bring the list in line with them.
    _rows = _spawns ? hull_rows(_category->id() == "npc") : item_rows(_category->id());
    _refill();
}

void ItemPicker::_refill() {
    const std::string query = to_lower(trimmed(_search->text()));
    ListRow* best = nullptr; // the first that begins with the text
    _list->clear();
    for (const PickerRow* found : matching(_rows, query)) {
        ListRow& row = _list->add_row(found->label);
        row.key = found->id;
        // Prefers a label that starts with the text to an earlier one that merely contains it:
        // "pul" selects "Pulse..." although "Heavy Pulse..." comes first in the list.
        if (!best && to_lower(found->label).starts_with(query)) best = &row;
    }
    // Otherwise the first row is taken. If nothing matched there is none, so nothing is selected
    // and _go() does nothing.
    if (!best) best = _list->next_row(nullptr, 1);
    _list->select(best);
    if (best) _list->scroll_to(*best);
}

void ItemPicker::_step(int way) {
    // Where there is no row in that direction the selection stays.
    if (ListRow* row = _list->next_row(_list->selected(), way)) {
        _list->select(row);
        _list->scroll_to(*row);
    }
}

// ---- what is picked

void ItemPicker::_go() {
    if (!_list->selected()) return;
    const std::string id = _list->selected()->key;
    const auto count = static_cast<long long>(_count->value());
    if (!_spawns) return _give(id, count);
    const std::string_view pool[] = {GameData::SHIPS[id].id};
    // An amount of 300 gives 50 ships. The limit applies before the cast, so the number always
    // fits an int.
    _menu.spawn_hostiles(pool, static_cast<int>(std::min(count, 50LL)), _at, 0);
}

void ItemPicker::_give(const std::string& id, long long count) {
    static constexpr std::string_view DESTINATIONS[] = {"", " cargo", " hangar"};
    // Anything that is not a ship goes as one command with its full amount and destination.
    if (!GameData::SHIPS.has(id))
        return _menu.console->menu_run(strf("give %s %d%s", id, count, DESTINATIONS[_destination->selected()]));
    const SpaceGame::ActionClaim claim(*SpaceGame::instance); // many ships are one save
    // Ships take one command each, without a destination, and stop at 20 even if the amount is
    // 1,000.
    for (long long i = std::min(count, 20LL); i > 0; --i) _menu.console->menu_run("ship " + id);
}

} // namespace kt
