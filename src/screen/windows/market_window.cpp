/*
 * Builds the market window and keeps its category tree and listing in step with the game. When the
 * pilot's system, dock, ship or licences have changed, refresh collects the entries anew, rebuilds
 * the tree if its categories differ, and fills the listing; otherwise it only lets the present
 * rows follow. Search, filters and tree clicks all lead to renew. The tree nodes in _nodes share
 * their indices with the categories of _list, so both must change together. Subclasses tell
 * through _place whether the player can trade, is at a structure, or only views prices.
 */
#include "screen/windows/market_window.h"

#include "engine/base/counted.h"
#include "engine/ui/box.h"
#include "engine/ui/check_box.h"
#include "engine/ui/flow.h"
#include "engine/ui/label.h"
#include "engine/ui/margin.h"
#include "engine/ui/option_list.h"
#include "engine/ui/row_list.h"
#include "engine/ui/scroll.h"
#include "game/game.h"
#include "game/licenses.h"
#include "game/pilot.h"
#include "game/ships.h"
#include "game/stores.h"
#include "game/structures.h"
#include "game/trade.h"
#include "game/travel.h"
#include "screen/core/widgets.h"
#include "screen/hud.h"
#include "screen/station/station_interior.h"

namespace kt {

static constexpr size_t MAX_ROWS = 120; // built at once
static constexpr double SMALL = 12; // text size of filters and heading
static constexpr double GAP = 8;

// Nothing in this constructor may call _place: it is pure virtual here, and the subclass that
// answers it is not yet constructed.
MarketWindow::MarketWindow(Hud& hud) : Window(hud) {
    // Upright, the filters stand beside the tree, and the listing has the whole width below them.
    auto& page = body.add<Box>(on_phone, GAP);
    page.expand = true;
    Node* top = &page;
    if (on_phone) top = &page.add<Row>(GAP);
    auto& left = top->add<Column>();
    left.set_custom_minimum({230, 0});
    left.expand = on_phone;
    search = &left.add<TextField>();
    search->set_placeholder("Search items...");
    search->set_clear_button(true);
    search->changed.connect(this, [this](const std::string&) { renew(); });
    _tree = &left.add<RowList>();
    _tree->focus_mode = FocusMode::NONE;
    _tree->expand = true;
    _tree->set_custom_minimum({230, on_phone ? 210 : 120});
    _tree->row_selected.connect(this, [this](ListRow& row) {
        // _reveal selects rows by program. Without this test that would count as a choice, scroll
        // the listing to its top and renew it.
        if (!_selecting) _choose(row.key);
    });

    auto& right = page.add<Column>(6);
    right.expand = true;
    auto& filters = (on_phone ? *top : right).add<Flow>(3, 6);
    filters.expand = on_phone;
    _add_filters(filters);
    _header = &add_label(right, "", SMALL, C_DIM);
    _header->set_wrap(Wrap::WORDS);
    _scroll = &add_scroll_area(right, {240, 120});
    // Room for the highlight around a row.
    list_box = &_scroll->add<Margin>(Sides{4, 2, 4, 2}).add<Column>(8);
    _tree->set_neighbor(Direction::RIGHT, _scroll);
    _tree->set_neighbor(Direction::UP, search);

    // Needs _scroll, which the box selection is attached to, so it can't move above the layout.
    _attach_band();
    on_pad_press = [this](std::string_view action, Control& focused) { return _pad(action, focused); };
    listen(InputStage::WINDOWS);
}

void MarketWindow::refresh() {
    if (!changed(game.pilot.system, game.is_docked(), game.flown().type, game.ships.hull_history.size(),
                 game.licenses.held.size()))
        return _follow_rows();
    _list.collect(game, _place());
    // The tree is rebuilt only when its signature differs, which spares its nodes and their
    // folding. The listing below is filled in either case.
    if (std::string now = _list.signature(); now != _tree_shows) {
        _tree_shows = std::move(now);
        _build_tree();
    }
    _fill();
}

// ---- which one

static bool at_npc_station(const SpaceGame& game) { return game.is_docked() && !game.trade.at_structure(); }

MarketPlace StationMarket::_place() const {
    return at_npc_station(game) ? MarketPlace::STATION : MarketPlace::STRUCTURE;
}

void RegionalMarket::refresh() {
    if (!at_npc_station(game)) return MarketWindow::refresh();
    call_later([this] { // whoever opens it isn't done yet
        close();
        hud.window<StationMarket>().open();
    });
}

void show_in_market(Hud& hud, std::string_view id) {
    // The two windows are siblings without a common type for the conditional, so one branch is
    // cast to their base and the other converts.
    MarketWindow& market = at_npc_station(*hud.game) ? static_cast<MarketWindow&>(hud.window<StationMarket>())
                                                     : hud.window<RegionalMarket>();
    market.look_up(id);
}

void MarketWindow::look_up(std::string_view id) {
    // The order matters: reset_filters empties the search field, so the name is set after it. The
    // category becomes "all" so that the item is found wherever it belongs.
    reset_filters();
    show_category("all");
    _looked_up = id;
    search->set_text(GameData::item_name(id));
    open();
}

void MarketWindow::close() {
    Window::close();
    const bool on_the_way = game.is_docked() && hud.interior->waypoint_item == _looked_up; // to the kiosk that has it
    // Clears the search only if it still holds the looked-up name. What the player typed instead
    // stays for the next opening, as does the name itself on the way to the kiosk.
    if (!on_the_way && search->text() == GameData::item_name(_looked_up)) search->set_text("");
}

// ---- filters

static std::string short_price(long long credits) {
    // Whole division drops the rest: 2,500,000 gives "2M" and 1,500 gives "1K". That loses nothing
    // for steps that are round numbers.
    if (credits >= 1'000'000'000) return strf("%dB", credits / 1'000'000'000);
    if (credits >= 1'000'000) return strf("%dM", credits / 1'000'000);
    return credits >= 1000 ? strf("%dK", credits / 1000) : strf("%d", credits);
}

static std::vector<std::string> price_choices(std::string_view word) {
    std::vector<std::string> choices{strf("%s: any", word)};
    // "Any" takes the place of a step of 0. _filter hands on the index of the chosen entry and not
    // its price, so the entries must keep the order of PRICE_STEPS.
    for (const long long step : MarketList::PRICE_STEPS)
        if (step > 0) choices.push_back(strf("%s %s", word, short_price(step)));
    return choices;
}

void MarketWindow::_add_filters(Node& parent) {
    const auto add_list = [&](const std::vector<std::string>& entries, std::string tip) {
        OptionList& list = add_choice(parent, entries, [this](int) { renew(); });
        list.set_font_size(SMALL);
        list.set_tooltip(std::move(tip));
        return &list;
    };
    // "Any size" has index 0, so the first size class is at 1, the second at 2, and so on.
    std::vector<std::string> sizes{"Any size"};
    for (const std::string_view size : Words<ModuleSize>::LIST) sizes.push_back(capitalized(size));
    _least = add_list(price_choices("Min"), "Min price");
    _most = add_list(price_choices("Max"), "Max price");
    _tech =
        add_list({std::begin(MarketList::TECHS), std::end(MarketList::TECHS)},
                 "Tech level: Tech I, Tech II, or regional specialities (sold in a quarter of the regions or fewer)");
    _size = add_list(sizes, "Size class: ships by hull size, drones by weight, area weapons by size");
    _sort = add_list({std::begin(MarketList::SORTS), std::end(MarketList::SORTS)}, "Sort the listings");
    _fits = &add_tick_box(parent, "Fits my ship", false, [this](bool) { renew(); });
    _fits->set_font_size(SMALL);
    Button& reset = add_costly_button(parent, "Reset", [this] { reset_filters(); });
    reset.set_font_size(SMALL);
    reset.set_tooltip("Clear the search and every filter");
}

MarketFilter MarketWindow::_filter() const {
    return {.search = search->text(),
            .least = _least->selected(),
            .most = _most->selected(),
            .tech = _tech->selected(),
            .size = _size->selected(),
            .sort = _sort->selected(),
            .fits = _fits->is_on()};
}

void MarketWindow::reset_filters() {
    search->set_text("");
    // Index 0 is "any" in the price and size lists, so an entry put before it would turn the reset
    // into a filter.
    for (OptionList* list : {_least, _most, _tech, _size, _sort}) list->select(0);
    _fits->set_on_quietly(false);
    renew();
}

// ---- the tree

static bool starts_folded(const MarketCategory& category) {
    // Nested categories start folded, and of the top ones just "ship" and "bp". It counts only
    // until a state is stored in _folds.
    return category.above >= 0 || category.key == "ship" || category.key == "bp";
}

void MarketWindow::_build_tree() {
    const std::vector<MarketCategory>& categories = _list.categories();
    // Folding is saved before the clear, while the old nodes still exist. Only nodes with children
    // have a state worth keeping, and categories that are absent now keep their earlier one.
    for (const ListRow* node : _nodes)
        if (!node->rows().empty()) _folds[node->key] = node->collapsed();
    _nodes.clear();
    _tree->clear();
    for (const MarketCategory& category : categories) {
        // A parent must come before its children in the categories, as its node is looked up by
        // index among those already added.
        ListRow& node = category.above < 0 ? _tree->add_row("") : _nodes[category.above]->add_row();
        node.key = category.key;
        if (category.above < 0) node.set_color(C_ACCENT);
        _nodes.push_back(&node);
    }
    // A second pass, because a node has its children only after the first, and one without
    // children isn't folded.
    for (size_t i = 0; i < _nodes.size(); ++i) {
        const auto fold = _folds.find(categories[i].key);
        if (!_nodes[i]->rows().empty())
            _nodes[i]->set_collapsed(fold == _folds.end() ? starts_folded(categories[i]) : fold->second);
    }
    // The chosen category may be missing from the new list; the window then falls back to "all".
    if (_list.find(_category) < 0) _category = "all";
    _reveal();
}

void MarketWindow::_reveal() {
    const int at = _list.find(_category);
    // Before the first build there are no nodes, so a category chosen that early is only stored.
    // _build_tree reveals it later.
    if (at < 0 || at >= std::ssize(_nodes)) return;
    _selecting = true;
    _tree->select(_nodes[at]);
    _tree->scroll_to(*_nodes[at]);
    _selecting = false;
}

void MarketWindow::_choose(std::string_view key) {
    // Copied before renew, since the key may belong to a tree row that a rebuild removes.
    _category = key;
    _scroll->set_scroll({0, 0});
    renew();
}

void MarketWindow::show_category(std::string_view key) {
    _choose(key);
    call_later([this] { _reveal(); }); // when a new window has its size, and a phone has made its rows higher
}

// Empty categories are hidden, but for those that the player looks for whatever is in them.
void MarketWindow::_show_counts() {
    const std::vector<MarketCategory>& categories = _list.categories();
    for (size_t i = 0; i < _nodes.size(); ++i) {
        const MarketCategory& category = categories[i];
        _nodes[i]->set_text(0, strf("%s  (%d)", category.label, category.count));
        // Keeps the parents of the chosen category visible even at a count of 0. With
        // "module/high" chosen, "module" stays; the added slash keeps "mod" from matching too.
        const bool leads_there = _category == category.key || _category.starts_with(category.key + '/');
        _nodes[i]->set_visible(category.count > 0 || leads_there || category.key == "all" ||
                               category.key.starts_with("own"));
    }
}

// ---- the listing

std::string MarketWindow::_heading(size_t count) const {
    std::string text = _list.path(_category);
    if (!text.empty()) text += "  ·  ";
    text += counted(count, "listing");
    // The count is taken before the listing is cut. With 300 matches the heading says 300
    // listings, and that the first 120 are shown.
    if (count > MAX_ROWS) text += strf(" (first %d shown, narrow the filters for the rest)", MAX_ROWS);
    const std::string_view region = GameData::region_name(_list.region());
    if (_list.place() == MarketPlace::VIEW)
        text += strf("  ·  %s prices, view only: dock at a station to trade", region);
    if (_list.place() == MarketPlace::STATION) text += strf("  ·  %s stock", region);
    if (_fits->is_on() && !_category.starts_with("own"))
        text += strf("  ·  fits your %s", GameData::item_name(game.flown().type));
    return text;
}

// Names the other categories in which the filter finds something. One click leads there.
void MarketWindow::_add_nothing(bool filtered) {
    add_row(*list_box, filtered ? "Nothing here matches the filters." : "Nothing here.", C_DIM);
    if (!filtered) return;
    Flow* elsewhere = nullptr;
    for (const MarketCategory& category : _list.categories()) {
        // Only top categories are offered: a nested one would repeat its parent, and "all" would
        // name no place.
        if (category.above >= 0 || category.count == 0 || category.key == "all") continue;
        // Made at the first find, so the label doesn't stand there alone when no category has a
        // match.
        if (!elsewhere) {
            add_label(*list_box, "Found elsewhere:");
            elsewhere = &list_box->add<Flow>(6, 6);
        }
        add_button(*elsewhere, strf("%s  (%d)", category.label, category.count),
                   [this, key = category.key] { show_category(key); });
    }
}

// What the player's own station offers.
static void add_structure(Node& parent, const SpaceGame& game) {
    // No definition means that the player isn't docked at a known structure, and nothing is added.
    const StructureDef* structure = Structures::type_of(game.travel.docked_at.get());
    if (!structure) return;
    add_header(parent, "YOUR " + to_upper(structure->name));
    add_row(parent, structure->desc, C_GOLD);
    add_row(parent, "There is no NPC market here: buy and sell modules and ships at an NPC station.", C_DIM);
    if (structure->ore_rate <= 0) add_row(parent, "No ore buyer at this structure.", C_DIM);
    add_row(parent, "");
}

void MarketWindow::_fill() {
    // Rows are removed together with all that refers to them or their entries. The selection isn't
    // cleared here, since its keys outlive the rows.
    list_box->remove_children();
    _live_rows.clear();
    _too_dear.clear();
    _own_rows.clear();

    const MarketFilter filter = _filter();
    // Filters before _show_counts, _heading and _add_nothing, which all report on the result.
    std::vector<const MarketEntry*> shown = _list.filter(game, filter, _category);
    _show_counts();
    _header->set_text(_heading(shown.size()));
    const RegionDef* region = GameData::REGIONS.find(_list.region());
    _header->set_tooltip(region ? strf("%s Stations in other regions sell different modules and ships.", region->desc)
                                : "");
    // Cut only after the heading has got the full count.
    if (shown.size() > MAX_ROWS) shown.resize(MAX_ROWS);

    const bool at_structure = _list.place() == MarketPlace::STRUCTURE; // where all that is listed is the player's
    // At a structure "all" gets the ore bar too, because the whole listing is the player's own
    // there.
    const bool own = _category == "own" || _category == "own/ore" || (at_structure && _category == "all");
    if (_list.place() != MarketPlace::VIEW) {
        if (std::ranges::any_of(shown, &MarketEntry::owned)) _add_selection_bar();
        if (at_structure && (_category == "all" || _category == "own")) add_structure(*list_box, game);
        if (own) _add_ore_bar();
    }
    // With an empty hold, "own/ore" gets no "Nothing here" under its ore bar. If a filter is set,
    // the message does appear, together with the matches elsewhere.
    const bool told = _category == "own/ore" && game.flown().cargo_ore.empty() && _list.place() != MarketPlace::VIEW;
    if (shown.empty() && (!told || filter.any())) _add_nothing(filter.any());
    for (const MarketEntry* entry : shown) _add_row(*entry);
    // Comes after the rows are added, since _own_keys reads what they registered. Each store gets
    // its own order, as it is a scope of its own.
    for (const Store store : {Store::HANGAR, Store::HOLD}) _selection.set_order(text_of(store), _own_keys(store));
    _show_selection();
}

} // namespace kt
