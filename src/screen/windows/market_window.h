#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/ui/text_field.h"
#include "screen/core/window.h"
#include "screen/windows/item_drag.h"
#include "screen/windows/market_list.h"
#include "screen/windows/multi_select.h"

namespace kt {

class Button;
class CheckBox;
class GoodsRow;
class Label;
class ListRow;
class OptionList;
class RowList;
class Scroll;
struct GoodsText;
struct MarketOffers;

// What a region sells, what it pays, and what the player has of it. Its parts by theme: market_window (tree, filters,
// listing), market_rows (a row and what it offers), market_selection (the player's own items).
class MarketWindow : public Window {
public:
    void refresh() override;
    void close() override;

    TextField* search; // `renew` after a change by program
    Column* list_box; // the rows, and what stands above them
    void reset_filters();
    void show_category(std::string_view key); // "all", "module/high"
    void look_up(std::string_view id); // opens it on that item

    void sell_selected(); // asks first

protected:
    explicit MarketWindow(Hud& hud);

    virtual MarketPlace _place() const = 0; // what can be done here

    void input(InputEvent& event, InputStage stage) override;

private:
    // ---- tree, filters, listing
    void _add_filters(Node& parent);
    MarketFilter _filter() const;
    void _build_tree();
    void _show_counts();
    void _reveal();
    void _choose(std::string_view key);
    void _fill();
    void _add_nothing(bool filtered);
    std::string _heading(size_t count) const;

    // ---- a row; it keeps its entry
    void _add_row(const MarketEntry& entry);
    void _add_buttons(Row& row, const MarketEntry& entry);
    std::string _tip(const MarketEntry& entry) const;
    void _add_ore_bar();
    void _open_menu(const MarketEntry& entry);
    MarketOffers _offers(const MarketEntry& entry);
    void _make_signpost(Row& row, const MarketEntry& entry);
    void _lead_to_kiosk(ListingKind kind, const std::string& id);
    static void _highlight(Canvas& canvas, const Row& row, double opacity);
    GoodsText _text_of(const MarketEntry& entry) const;
    void _follow_rows();

    // ---- the player's own items
    void _make_selectable(Row& row, const MarketEntry& entry);
    void _attach_band();
    Store _band_store() const;
    std::vector<std::string> _own_keys(Store store) const;
    Stacks _selected() const;
    void _add_selection_bar();
    void _show_selection();
    void _show_sums(); // that the buttons above the rows would bring
    bool _pad(std::string_view action, Control& focused);

    MarketList _list;

    RowList* _tree;
    std::string _tree_shows; // the signature of its list
    std::vector<ListRow*> _nodes; // by the places of the categories
    std::map<std::string, bool, std::less<>> _folds; // by category, also of other regions
    std::string _category = "all";
    bool _selecting = false; // by program
    std::string _looked_up; // the item that `look_up` searched for

    OptionList *_least, *_most, *_tech, *_size, *_sort;
    CheckBox* _fits;
    Label* _header;
    Scroll* _scroll;

    struct LiveRow { // of ore, or an empty shelf
        Ref<GoodsRow> row;
        const MarketEntry* entry;
        bool empty;
    };
    std::vector<LiveRow> _live_rows;
    std::vector<const MarketEntry*> _too_dear; // for the credits of the last refresh
    long long _credits = 0;
    Ref<Button> _sell_ore;

    MultiSelect _selection;
    OrderedMap<Ref<Control>, std::string> _own_rows; // the selection key of each: "hangar:miner_1"
    bool _row_pressed = false; // the press that may become a band was made on a row
    Ref<Label> _selected_text;
    Ref<Button> _sell_selected;
};

// Where the player is docked. An NPC station trades there.
class StationMarket : public MarketWindow {
public:
    explicit StationMarket(Hud& hud) : MarketWindow(hud) {}

protected:
    MarketPlace _place() const override;
};

// The region's prices, without trade. At an NPC station its own market opens instead.
class RegionalMarket : public MarketWindow {
public:
    explicit RegionalMarket(Hud& hud) : MarketWindow(hud) {}

    void refresh() override;

protected:
    MarketPlace _place() const override { return MarketPlace::VIEW; }
};

// Opens the market of where the player is, with this item looked up.
void show_in_market(Hud& hud, std::string_view id);

} // namespace kt
