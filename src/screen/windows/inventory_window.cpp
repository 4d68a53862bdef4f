/*
 * Builds the widgets of the inventory window and keeps them in step with the game. The constructor
 * makes the header, the panes and the footer once and connects their signals. After that refresh()
 * compares the state of the game with what it saw last and fills the panes again when something
 * differs. Prices move without a stack changing, so the sums that hang on them have a path of
 * their own in _show_worth(). While panes are being filled, _filling holds back the reaction to
 * selection changes, which then runs once at the end.
 */
#include "screen/windows/inventory_window.h"

#include <algorithm>
#include <cmath>
#include <unordered_set>

#include "engine/base/counted.h"
#include "engine/base/text.h"
#include "engine/ui/box.h"
#include "engine/ui/flow.h"
#include "engine/ui/label.h"
#include "engine/ui/option_list.h"
#include "engine/ui/progress_bar.h"
#include "engine/ui/scroll.h"
#include "engine/ui/tab_bar.h"
#include "engine/ui/text_field.h"
#include "game/core/figures.h"
#include "game/fleet/drones.h"
#include "game/game.h"
#include "game/ore_prices.h"
#include "game/pilot.h"
#include "game/ships.h"
#include "game/stores.h"
#include "game/trade.h"
#include "screen/core/places.h"
#include "screen/core/widgets.h"
#include "screen/hud.h"
#include "screen/keys/controls.h"
#include "screen/windows/inventory_slot.h"
#include "screen/windows/item_order.h"

namespace kt {

// Heights of the three grids, counted in rows of tiles. _show_bay() replaces that of the drone bay
// once there are tiles to measure.
static constexpr double CARGO_ROWS = 3, DRONE_ROWS = 1.25, HANGAR_ROWS = 4;

namespace {

// A line that is cut where it lacks room, and then tells the whole of it.
class CutLabel : public Label {
public:
    CutLabel(double font_size, const Color& color) : Label("", font_size, color) {
        mouse = MouseFilter::PASS;
        set_overflow(Overflow::ELLIPSIS);
        // With a least width of 40 the label can become narrower than its text, which the ellipsis
        // relies on.
        set_custom_minimum({40, 0});
    }

protected:
    std::string tooltip_at(const Vec2&) const override {
        // One unit of slack: in a label 100 wide, a text of 100.5 counts as fitting and gets no
        // tooltip, one of 102 does.
        return Font::regular().width(text(), look(SizeItem::FONT)) > size().x + 1 ? text() : "";
    }
};

} // namespace

InventoryWindow::InventoryWindow(Hud& hud) : Window(hud) {
    set_grow(Grow::BOTH, Grow::BOTH);
    body.gap = 6;
    _build_header();
    auto& panes = body.add<Row>(10);
    panes.expand = true;
    auto& left = panes.add<Column>();
    _right_pane = &panes.add<Column>();
    for (Column* column : {&left, _right_pane}) column->expand = true;
    _build_hold(left);
    _build_hangar(*_right_pane);

    _hint = &add_label(body, "", 11, C_DIM);
    Controls::instance->prompt_label(
        *_hint, "Dock at a station to move items to your hangar or sell them. Right-click to jettison.");
    _hint->set_wrap(Wrap::WORDS);
    _footer = &body.add<Flow>(8);
    _selection_info = &add_label(*_footer, "", 12, C_ACCENT);
    _selection_info->align = Align::CENTER;

    // During a refresh the panes empty and fill scopes one after another. The handler would see
    // half of the tiles, so refresh() runs it afterwards through _show_worth().
    selection.changed.connect(this, [this] {
        if (!_filling) _on_selection_changed();
    });
    on_pad_press = [this](std::string_view action, Control& focused) { return _on_pad(action, focused); };
    // The help and the tooltips are worded by whether there are keys, which refresh() doesn't
    // compare, so a change of controls has to renew the window itself.
    Controls::instance->changed.connect(this, [this] { renew(); });
    listen(InputStage::WINDOWS);
}

void InventoryWindow::_build_header() {
    head.gap = 8;
    title.expand = false;
    title.set_overflow(Overflow::NONE);
    _help = &add_label(head, "", 11, C_DIM);
    _help->expand = true;
    _help->set_wrap(Wrap::WORDS);
    search = &head.add<TextField>();
    search->set_placeholder("Filter...");
    search->set_clear_button(true);
    search->set_custom_minimum({130, 0});
    search->set_tooltip("Show only items whose name contains this text");
    // Neither the filter nor the sorting is among the values that refresh() compares, so both ask
    // for a renewal here.
    search->changed.connect(this, [this](const std::string&) { renew(); });
    sorting = &add_choice(head, {"Sort: type", "Sort: name", "Sort: quantity", "Sort: value", "Sort: volume"},
                          [this](int) { renew(); });
    sorting->set_font_size(12);
}

void InventoryWindow::_build_hold(Column& left) {
    _cargo_title = &left.add<CutLabel>(13, Color());
    _cargo_bar = &add_bar(left, {0.45, 0.85, 0.6}, 120, 7);
    _cargo_info = &add_label(left, "", 11, C_DIM);
    _cargo_info->set_wrap(Wrap::WORDS);
    _cargo = _grid(left, Store::HOLD, CARGO_ROWS);

    _drone_pane = &left.add<Column>();
    auto& head = _drone_pane->add<Row>(8);
    add_label(head, "DRONE BAY", 13, {0.55, 1.0, 0.65});
    _drone_info = &head.add<CutLabel>(11, C_DIM);
    _drone_info->expand = true;
    _drone_info->set_text_align(Align::END);
    _drones = _grid(*_drone_pane, Store::DRONES, DRONE_ROWS);
}

void InventoryWindow::_build_hangar(Column& right) {
    hangar_tabs = &add_tab_bar(right, {"Item Hangar", "Ship Hangar", "Other Stations"});
    hangar_tabs->changed.connect(this, [this](int) { renew(); });
    _hangar_title = &right.add<CutLabel>(13, Color());
    _hangar_info = &add_label(right, "", 11, C_DIM);
    _hangar_info->set_wrap(Wrap::WORDS);
    _hangar = _grid(right, Store::HANGAR, HANGAR_ROWS);
}

// ---- the refresh

void InventoryWindow::refresh() {
    // Sums over all ships and ore prices, so that a renamed or moved ship is noticed although the
    // number of ships stays the same.
    Fingerprint ships, prices;
    for (const auto& ship : game.ships)
        ships.add(ship->uid), ships.add(ship->loc), ships.add(ship->bay), ships.add(ship->name);
    const std::string_view region = GameData::system_region(game.pilot.system);
    for (const OreDef& ore : GameData::ORES) prices.add(game.ore_prices.factor(region, ore.id));
    // Stores the new sum and compares it with the old one in one step. From here on _prices is the
    // current sum, which the call below uses.
    const bool same_prices = std::exchange(_prices, prices.sum()) == prices.sum();
    // Prices count only on the tab of other stations, where a change of them fills the pane again.
    // On the other tabs a constant 0 stands in, and moved prices merely update the sums.
    if (!changed(game.flown().cargo_ore, game.flown().cargo_items, game.flown().drones, game.stores.hangar(),
                 game.is_docked(), hangar_tabs->current(), game.pilot.ship, to_int64(game.stores.hold_size()),
                 game.pilot.base(), game.ships.count(), ships.sum(),
                 hangar_tabs->current() == OTHER_STATIONS ? _prices : 0)) {
        if (!same_prices) _show_worth();
        return;
    }

    _filling = true;
    _show_hold();
    _show_bay();
    _show_hangar();
    // What is out of sight isn't selected any more.
    if (!_drone_pane->visible()) selection.set_order(_scope(Store::DRONES), {});
    // Undocked counts as the third tab, whatever the tab bar says: it differs from both others, so
    // the scopes of the hangar's items and of the ships are both emptied.
    const int tab = game.is_docked() ? hangar_tabs->current() : OTHER_STATIONS;
    if (tab != ITEM_HANGAR) selection.set_order(_scope(Store::HANGAR), {});
    if (tab != SHIP_HANGAR) selection.set_order(_scope(Store::NONE), {});
    // Has to be reset before _show_worth(), which runs the selection's handler that was held back
    // until now.
    _filling = false;
    _show_worth();
    // Comes last, because it measures the least width, and that depends on which panes were shown
    // or hidden above.
    _fit_size();
}

void InventoryWindow::_show_worth() {
    const ItemCounts held = game.stores.items(Store::HOLD);
    const ItemCounts& stored = game.stores.hangar();
    _cargo_info->set_text(strf("%s / %s m3   ·   est. value %s", whole(game.stores.hold_used()),
                               whole(game.stores.hold_size()), credits(value_of(game, held))));
    // The other two tabs use this line for texts of their own, which a mere change of prices must
    // not overwrite.
    if (game.is_docked() && hangar_tabs->current() == ITEM_HANGAR)
        _hangar_info->set_text(
            strf("%s   ·   est. value %s", counted(stored.size(), "stack"), credits(value_of(game, stored))));
    _on_selection_changed();
}

void InventoryWindow::_show_hold() {
    _cargo_title->set_text(strf("CARGO HOLD  ·  %s", GameData::SHIPS[game.flown().type].name));
    // The divisor is at least 1, so a hold of size 0 divides nothing by zero. An overfull hold,
    // say 150 of 100, gives 1.5 and is shown as a full bar.
    _cargo_bar->set_value(clamp01(game.stores.hold_used() / std::max(game.stores.hold_size(), 1.0)));
    _fill(Store::HOLD, game.stores.items(Store::HOLD));
}

void InventoryWindow::_show_bay() {
    const double room = GameData::drone_bay(game.flown().type);
    // A hull without a bay still shows the pane while drones lie in it, so that they can be
    // reached.
    _drone_pane->set_visible(room > 0 || !game.flown().drones.empty());
    // The tiles of a hidden pane aren't touched; refresh() takes them out of the selection
    // instead.
    if (!_drone_pane->visible()) return;
    _drone_info->set_text(strf("%s / %s m3  ·  %d Mbit bandwidth", whole(volume_of(game.drones->with_launched())),
                               whole(room), std::round(GameData::drone_bandwidth(game.flown().type))));
    _fill(Store::DRONES, game.flown().drones);
    call_later([this] { // a phone enlarges the tiles first
        // This runs later, when the tiles may be gone again, and front() needs at least one.
        if (_drones.slots.empty()) return;
        const Sides edge = _drones.area->look(StyleItem::NORMAL).margin; // a whole tile is seen, with its name
        // One tile plus the margins above and below: a tile 112 high with margins of 4 and 4 makes
        // 120. The width stays as it was.
        _drones.area->set_custom_minimum(
            {_drones.area->custom_minimum().x, _drones.slots.front()->minimum_size().y + edge.sum().y});
    });
}

void InventoryWindow::_show_hangar() {
    _right_pane->set_visible(game.is_docked());
    const Controls& controls = *Controls::instance;
    const std::string_view help =
        controls.has_keys() ? "Drag between holds · Shift = 1 unit · hover for more" : "Drag between holds";
    _help->set_text(game.is_docked() ? help : ""); // else it lacks room
    _help->set_tooltip(
        controls.has_keys()
            ? "Click: select  ·  Ctrl+click: add / remove  ·  Shift+click: range  ·  drag on empty space: box select\n"
              "Ctrl+A: select all in the pane under the mouse  ·  Esc or click empty space: clear  ·  Delete: "
              "trash selected\n"
              "Drag a selected item to move the whole selection; right-click it for bulk actions. Gamepad: "
              "{@gp_stop} toggles."
            : "Drag a selected item to move the whole selection; right-click it for bulk actions.");
    // The texts and tiles of the hangar may stay outdated from here on, as the pane that holds
    // them is hidden.
    if (!game.is_docked()) return;
    if (hangar_tabs->current() == OTHER_STATIONS) return _fill_elsewhere();
    if (hangar_tabs->current() == SHIP_HANGAR) {
        _hangar_title->set_text(
            strf("SHIP HANGAR  ·  %s  ·  %s", game.pilot.station, counted(std::ssize(game.ships.here()), "ship")));
        _hangar_info->set_text(
            controls.worded("Double-click to board · right-click to board, sell, load into a hauler's ship bays"));
        return _fill_ships();
    }
    _hangar_title->set_text(strf("ITEM HANGAR  ·  %s", game.pilot.station));
    _fill(Store::HANGAR, game.stores.hangar());
}

// Docking and undocking change how wide the window has to be. What the player placed returns to its place and size.
void InventoryWindow::_fit_size() {
    // Goes on only when docking or undocking has happened since the last call. _had_hangar starts
    // as true, so the first refresh in a station leaves the size alone, while the first one in
    // space adapts it.
    if (std::exchange(_had_hangar, game.is_docked()) == game.is_docked()) return;
    // A window the player is dragging isn't pulled back; like one that was never placed, it takes
    // its least width and keeps its height.
    if (hud.places->placed(key) && !hud.places->is_dragged(*this)) return hud.places->put_in_place(key);
    set_size({minimum_size().x, size().y});
}

// ---- the footer

void InventoryWindow::_build_footer() {
    const Stacks selected = _selected_entries();
    _selection_info->set_visible(!selected.empty());
    _hint->set_visible(selected.empty() && !game.is_docked());
    // With nothing selected, the buttons concern the whole hold when docked. In space there are
    // none, and the hint stands in their place.
    if (selected.empty()) return _set_actions(game.is_docked() ? _hold_actions() : std::vector<Action>());

    // The volume is rounded up, so that a selection of 0.2 m3 isn't shown as 0.
    _selection_info->set_text(strf("%d selected  ·  %s m3  ·  %s", selected.size(),
                                   whole(std::ceil(volume_of(selected))), credits(value_of(game, selected))));
    _selection_info->set_tooltip(strf("Selected in the %s. %s to clear.", STORE_NAMES[_selected_store()],
                                      Controls::instance->has_keys() ? "Esc or click empty space" : "Choose Clear"));
    std::vector<Action> actions = _bulk_actions();
    actions.push_back({"Clear", [this] { selection.clear(); }});
    _set_actions(std::move(actions));
}

// The buttons stay while only sums change, so that a press under way isn't lost.
void InventoryWindow::_set_actions(std::vector<Action> actions) {
    // The label up to its first parenthesis, without the number that follows: "Stack all in hangar
    // (3)" and "Stack all in hangar (4)" are the same deed. A label without a parenthesis counts
    // as a whole, since substr() takes everything when find() fails.
    const auto deed = [](const Action& action) {
        return std::string_view(action.label).substr(0, action.label.find('('));
    };
    // Has to compare before _actions is overwritten. If a deed or their number differs, all
    // buttons go and the emptied list makes the loop below create new ones.
    if (!std::ranges::equal(actions, _actions, {}, deed, deed))
        for (Button* button : std::exchange(_buttons, {})) button->remove();
    _actions = std::move(actions);
    for (size_t i = 0; i < _actions.size(); ++i) {
        // A button remembers its index, not its action, so one that is kept runs whatever action
        // now has that place. The function is copied before the call, because replacing _actions
        // would destroy it while it runs.
        if (i == _buttons.size())
            _buttons.push_back(&add_button(*_footer, "", [this, i] {
                const auto run = _actions[i].run; // which may change the actions
                run();
            }));
        _buttons[i]->set_text(_actions[i].label);
        _buttons[i]->set_disabled(!_actions[i].enabled);
        _buttons[i]->set_tooltip(_actions[i].tooltip);
        _buttons[i]->costs = _actions[i].costs;
    }
    _footer->set_visible(!_actions.empty());
}

// The ids in the set are views of those in the hangar, so the hangar must not change while it is
// in use. The counts are those of the hold: with 5 of an item there and 2 in the hangar, the
// result says 5. Kits are left out.
Stacks InventoryWindow::_duplicates() const {
    std::unordered_set<std::string_view> there;
    for (const auto& [id, count] : game.stores.hangar()) there.insert(id);
    Stacks both;
    for (const auto& [id, count] : game.stores.items(Store::HOLD))
        if (there.contains(id) && !GameData::is_kit(id)) both.push_back({id, count});
    return both;
}

std::vector<InventoryWindow::Action> InventoryWindow::_hold_actions() {
    const bool empty = game.flown().cargo_ore.empty() && game.flown().cargo_items.empty();
    const Refusal no_ore = game.trade.sell_ore_refusal();
    const size_t both = _duplicates().size();
    // What can't be done now stays in the list, disabled, so the footer keeps its buttons. The
    // functions read the stores when pressed, not when the list is made, so they move what lies
    // there at that moment.
    return {{"Move all cargo to hangar",
             [this] { _move(Store::HOLD, Store::HANGAR, sorted_stacks(game, game.stores.items(Store::HOLD))); }, !empty,
             empty ? "The cargo hold is empty" : ""},
            {strf("Sell all ore in cargo  (+%s)", credits(game.trade.ore_value())),
             [this] { game.trade.sell_all_ore(); }, !no_ore, no_ore.text, true},
            {strf("Stack all in hangar (%d)", both), [this] { _move(Store::HOLD, Store::HANGAR, _duplicates()); },
             both > 0, "Move every cargo item you also have in the item hangar onto its hangar stack"}};
}

} // namespace kt
