/*
 * Builds the scrolling panes of the inventory and fills them with tiles or text. Item counts are
 * filtered and sorted into tiles, and _set_tiles then updates the slots in place or builds them
 * anew. It also tells the selection the new order of keys. Hangar goods, ships and the list of
 * other stations share one pane, so code that works on panes asks _shows_goods whether that one
 * holds goods at the moment.
 */
#include "engine/base/counted.h"
#include "engine/base/text.h"
#include "engine/ui/box.h"
#include "engine/ui/flow.h"
#include "engine/ui/label.h"
#include "engine/ui/margin.h"
#include "engine/ui/option_list.h"
#include "engine/ui/scroll.h"
#include "engine/ui/tab_bar.h"
#include "engine/ui/text_field.h"
#include "engine/ui/view.h"
#include "game/core/figures.h"
#include "game/core/station_key.h"
#include "game/game.h"
#include "game/ships.h"
#include "game/stores.h"
#include "screen/core/widgets.h"
#include "screen/windows/inventory_slot.h"
#include "screen/windows/item_order.h"

namespace kt {

// Sets the least width of a pane: three tiles with their gaps, plus 18 for what surrounds them.
static constexpr int MIN_COLS = 3;
static constexpr double ROW_HEIGHT = 86; // of the least size; as a rule there is more room
static constexpr int NAMED_STACKS = 12; // of each other station

// ---- the panes themselves

InventoryWindow::Pane InventoryWindow::_grid(Column& parent, Store store, double rows) {
    auto& area = parent.add<Scroll>();
    area.expand = true;
    area.mouse = MouseFilter::STOP;
    area.set_style(framed({0.015, 0.025, 0.035, 0.75}, {0.35, 0.6, 0.7, 0.2}, 6));
    area.set_custom_minimum({MIN_COLS * (Slot::WIDTH + Slot::GAP) + 18, rows * ROW_HEIGHT});

    // The cast gives null for a drag that carries no items, and such a drag is turned down before
    // _takes is asked.
    area.can_drop = [this, store](const Vec2&, Drag& drag) {
        const auto* items = drag.as<ItemDrag>();
        return items && _takes(store, *items);
    };
    // Doesn't check the cast, so it relies on can_drop having accepted the drag first.
    area.drop = [this, store](const Vec2&, Drag& drag) { _drop(store, *drag.as<ItemDrag>()); };
    // The band selects goods only: over the ship hangar the first two callbacks do nothing, as
    // ships are selected one at a time.
    MultiSelect::attach_band(
        area,
        [this, store](bool additive) {
            if (_shows_goods(store)) selection.band_begin(_scope(store), additive);
        },
        [this, store](const Rect& box) {
            if (!_shows_goods(store)) return;
            // Collected anew on each update, because _set_tiles may have replaced the slots since
            // the last one.
            OrderedMap<Ref<Control>, std::string> tiles;
            for (Slot* slot : _pane(store).slots) tiles[slot] = slot->key;
            selection.band_update(MultiSelect::hits(tiles, box));
        },
        [this] { selection.clear(); });

    auto& content = area.add<Column>(0);
    auto& grid = content.add<Flow>(Slot::GAP, Slot::GAP);
    // The slots read this font size through look(), for their names and badges as well as for
    // their least height.
    Theme small;
    small.set(ControlKind::CONTROL, SizeItem::FONT, Slot::TEXT);
    grid.set_theme(std::move(small));
    // The text column lies below the grid in the same scroll area. One of the two is normally
    // empty, see _set_tiles and _fill_elsewhere.
    return {&area, &grid, &content.add<Column>(), {}};
}

// Store::NONE, which stands for ships, ends up at the hangar pane too.
InventoryWindow::Pane& InventoryWindow::_pane(Store store) {
    return store == Store::HOLD ? _cargo : store == Store::DRONES ? _drones : _hangar;
}

bool InventoryWindow::_shows_goods(Store pane) const {
    return pane != Store::HANGAR || hangar_tabs->current() != SHIP_HANGAR;
}

// The control under the pointer is usually a slot or something else within the area, so this asks
// for being inside and not for the area itself. NONE means that the pointer is over no pane.
Store InventoryWindow::_pane_under_mouse() {
    const Control* at = view()->control_at(view()->pointer());
    for (const Store store : {Store::HOLD, Store::DRONES, Store::HANGAR})
        if (at && at->is_inside(*_pane(store).area)) return store;
    return Store::NONE;
}

// ---- what they show

Stacks InventoryWindow::_sorted(const ItemCounts& items) const {
    return sorted_stacks(game, items, static_cast<ItemSort>(sorting->selected()), trimmed(search->text()));
}

// Looks at the unfiltered items to choose the text: "Empty" if the store has none, the other one
// if the filter hid them all.
void InventoryWindow::_fill(Store store, const ItemCounts& items) {
    std::vector<Tile> tiles;
    for (ItemStack& stack : _sorted(items)) tiles.push_back({store, std::move(stack.id), stack.count});
    _set_tiles(store, std::move(tiles), items.empty() ? "Empty" : "Nothing matches the filter");
}

// Each ship is followed directly by those in its bay, which are marked as carried. They go by the
// scope of Store::NONE, though they are shown in the hangar pane.
void InventoryWindow::_fill_ships() {
    std::vector<Tile> tiles;
    for (const OwnedShip* ship : game.ships.here()) {
        tiles.push_back({.id = ship->type, .uid = ship->uid});
        for (const OwnedShip* aboard : game.ships.carried_by(ship->uid))
            tiles.push_back({.id = aboard->type, .uid = aboard->uid, .carried = true});
    }
    _set_tiles(Store::NONE, std::move(tiles), "No ships here");
}

// Slots are kept if they show the same things in the same order, whatever the counts. If ore drops
// from 50 to 40 and keeps its place, its slot is only updated; if it changes places with another
// stack, all slots are built anew.
void InventoryWindow::_set_tiles(Store store, std::vector<Tile> tiles, std::string_view none) {
    Pane& pane = _pane(store);
    const auto shows = [](const Slot* slot, const Tile& tile) { return slot->shows(tile); };
    if (tiles.empty()) {
        _show_text(pane, none);
    } else if (std::ranges::equal(pane.slots, tiles, shows)) {
        // Indexing both lists is fine here, since equal also compares their lengths.
        for (size_t i = 0; i < tiles.size(); ++i) pane.slots[i]->update_to(tiles[i]);
    } else {
        _clear(pane);
        for (Tile& tile : tiles) pane.slots.push_back(&pane.grid->add<Slot>(*this, std::move(tile)));
    }
    // Done in all three cases, since ranges and "select all" go by this order. An empty pane hands
    // over an empty list.
    std::vector<std::string> order;
    for (const Slot* slot : pane.slots) order.push_back(slot->key);
    selection.set_order(_scope(store), std::move(order));
}

// `slots` points at the children of the grid, so both have to be emptied together.
void InventoryWindow::_clear(Pane& pane) {
    pane.grid->remove_children();
    pane.slots.clear();
    pane.text->remove_children();
}

void InventoryWindow::_show_text(Pane& pane, std::string_view text) {
    _clear(pane);
    add_label(*pane.text, text, 12, C_DIM);
}

// ---- other stations

static std::string names_of(const Stacks& stacks) {
    // Of 15 stacks the first 12 are named, followed by "(+3 more)".
    std::vector<std::string> names;
    for (size_t i = 0; i < stacks.size() && i < NAMED_STACKS; ++i)
        names.push_back(strf("%s x%s", GameData::item_name(stacks[i].id), thousands(stacks[i].count)));
    const std::string list = joined(names, ", ");
    return stacks.size() > NAMED_STACKS ? strf("%s  (+%d more)", list, stacks.size() - NAMED_STACKS) : list;
}

// Writes plain rows into the text column and leaves the grid empty. With no slots there is nothing
// to select, drag or open a menu on.
void InventoryWindow::_fill_elsewhere() {
    const auto places = game.stores.elsewhere();
    _hangar_title->set_text(strf("OTHER STATIONS  ·  %d", places.size()));
    _hangar_info->set_text("Read-only: dock there to use these, or carry them in a cargo hold / Ferry Line ship bays");
    if (places.empty()) return _show_text(_hangar, "Nothing stored anywhere else.");

    _clear(_hangar);
    Column& list = *_hangar.text;
    const auto line = [&](std::string_view text, double size, const Color& color) {
        auto& row = list.add<Margin>(Sides{12, 0, 0, 0});
        add_label(row, text, size, color).set_wrap(Wrap::WORDS_OR_CUT);
    };
    for (const auto& [station, place] : places) {
        add_label(list, strf("%s  (%s)", station_of(station), system_of(station)), 13, C_ACCENT);
        std::vector<std::string> names;
        for (const OwnedShip* ship : place.ships) names.push_back(Ships::label(*ship));
        if (!names.empty()) line("Ships: " + joined(names, ", "), 12, {0.8, 0.88, 0.95});
        // A place may hold ships only, and then the lines about items are left out.
        if (!place.items) continue;
        const ItemCounts& items = *place.items;
        long long units = 0;
        for (const auto& [id, count] : items) units += count;
        line(strf("%s, %s, est. %s", counted(items.size(), "item stack"), counted(units, "unit"),
                  credits(value_of(game, items))),
             12, C_DIM);
        // The filter and the sorting apply to these names only. The totals above count all that is
        // stored there.
        line(names_of(_sorted(items)), 11, {0.7, 0.76, 0.82});
    }
}

} // namespace kt
