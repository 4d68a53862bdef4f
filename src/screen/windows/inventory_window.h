#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "data/item_counts.h"
#include "game/stores.h"
#include "screen/core/window.h"
#include "screen/windows/item_drag.h"
#include "screen/windows/multi_select.h"

namespace kt {

class Button;
class Column;
class Flow;
class OptionList;
class ProgressBar;
class Scroll;
class TabBar;
class TextField;

// The player's goods and ships as tiles: on the left the hold and the drone bay of the flown ship, on the right, while
// docked, the hangars here and what lies elsewhere.
//
// Each store has a pane. Ships, which lie in none, share that of the item hangar.
//
// Its parts by theme: inventory_window (the frame and its refresh), inventory_panes, inventory_slot (a tile),
// inventory_select, inventory_moves, inventory_menus.
class InventoryWindow : public Window {
public:
    explicit InventoryWindow(Hud& hud);

    void refresh() override;

    // The menu of a stack. `in_pane`: opened in this window, not from a list elsewhere.
    void item_menu(Store from, std::string_view id, long long count, bool in_pane = true);

    enum Tab { ITEM_HANGAR, SHIP_HANGAR, OTHER_STATIONS };
    TabBar* hangar_tabs;
    TextField* search;
    OptionList* sorting;
    MultiSelect selection; // its scopes are the words of `Store`, and "ships"

protected:
    void input(InputEvent& event, InputStage stage) override;

private:
    class Slot;

    // What a tile shows: a stack, or a ship that stands here or is carried by one.
    struct Tile {
        Store store = Store::NONE;
        std::string id;
        long long count = 1;
        int uid = 0; // of a ship
        bool carried = false;
    };
    struct Pane {
        Scroll* area = nullptr;
        Flow* grid = nullptr;
        Column* text = nullptr; // what is said where there are no tiles
        std::vector<Slot*> slots; // in the order in which they are seen
    };
    // What a button of the footer or an entry of a menu does.
    struct Action {
        std::string label;
        std::function<void()> run;
        bool enabled = true;
        std::string tooltip = "";
        bool costs = false; // see `Control::costs`
    };

    // ---- the frame (inventory_window.cpp)
    void _build_header();
    void _build_hold(Column& left);
    void _build_hangar(Column& right);
    void _show_hold();
    void _show_bay();
    void _show_hangar();
    void _show_worth();
    void _fit_size();
    void _build_footer();
    void _set_actions(std::vector<Action> actions);
    std::vector<Action> _hold_actions();
    Stacks _duplicates() const; // what lies in the hold and in the hangar, too

    // ---- panes (inventory_panes.cpp)
    Pane _grid(Column& parent, Store store, double rows);
    Pane& _pane(Store store); // NONE: of ships
    bool _shows_goods(Store pane) const; // false for the hangar's while it shows ships
    Store _pane_under_mouse(); // NONE when there is none
    void _fill(Store store, const ItemCounts& items);
    void _fill_ships();
    void _fill_elsewhere();
    // The same tiles in the same order stay: a press, a drag or a tooltip under way outlives a change of counts. Where
    // there are none, the pane says `none`.
    void _set_tiles(Store store, std::vector<Tile> tiles, std::string_view none);
    void _clear(Pane& pane);
    void _show_text(Pane& pane, std::string_view text);
    Stacks _sorted(const ItemCounts& items) const; // as the player wants to see them

    // ---- selecting (inventory_select.cpp)
    static std::string_view _scope(Store store);
    Store _selected_store() const; // NONE: ships, or nothing yet
    void _press(Slot& slot, const InputEvent& event);
    void _release(Slot& slot);
    void _right_click(Slot& slot);
    void _on_selection_changed();
    Stacks _selected_entries() const;
    bool _on_pad(std::string_view action, const Control& focused);

    // ---- moving and what else is done to many stacks at once (inventory_moves.cpp)
    std::unique_ptr<Drag> _drag_from(const Slot& slot);
    bool _takes(Store pane, const ItemDrag& drag) const;
    void _drop(Store to, const ItemDrag& drag);
    void _move(Store from, Store to, const Stacks& stacks);
    std::vector<Action> _bulk_actions();
    void _trash_selected();

    // ---- menus (inventory_menus.cpp)
    void _bulk_menu();
    void _slot_menu(const Slot& slot);
    void _default_action(const Slot& slot); // of a double click
    void _offer_hold(const std::string& id, long long count);
    void _offer_hangar(const std::string& id, long long count);
    void _offer_move(Store from, Store to, const std::string& id, long long count);
    void _offer_fit(Store from, const std::string& id);
    void _offer_sale(Store from, const std::string& id, long long count);

    Label* _help;
    Label* _cargo_title;
    ProgressBar* _cargo_bar;
    Label* _cargo_info;
    Column* _drone_pane;
    Label* _drone_info;
    Column* _right_pane;
    Label* _hangar_title;
    Label* _hangar_info;
    Label* _hint;
    Label* _selection_info;
    Flow* _footer;
    std::vector<Button*> _buttons; // of the footer, one for each action
    std::vector<Action> _actions;

    Pane _cargo, _drones, _hangar;
    bool _filling = false; // the selection may change meanwhile, but half of the tiles are missing
    bool _had_hangar = true;
    uint64_t _prices = 0; // of ore, as they were seen last: they move by themselves
    std::string _pending; // the selected tile that was pressed: its release selects it alone, a drag takes all
};

} // namespace kt
