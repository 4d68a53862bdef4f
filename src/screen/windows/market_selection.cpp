/*
 * Lets the player mark own rows of the market listing by click, box, key or pad, and sell what is
 * marked in one go. Rows are registered in _own_rows under a text key, and the selection holds
 * such keys, not the row controls. When it changes, _show_selection redraws the rows and renews
 * the sums on the bar above them. Stack sizes are not remembered but read from the stores when a
 * sum or a sale needs them. A sale covers one store, the scope of the selection.
 */
#include "engine/ui/button.h"
#include "engine/ui/drag_threshold.h"
#include "engine/ui/label.h"
#include "engine/ui/scroll.h"
#include "engine/ui/view.h"
#include "game/core/figures.h"
#include "game/game.h"
#include "game/stores.h"
#include "game/trade.h"
#include "screen/core/widgets.h"
#include "screen/hud.h"
#include "screen/keys/controls.h"
#include "screen/windows/market_window.h"
#include "screen/windows/questions.h"

// Selecting the player's own items in the market, and selling many at once. Keys are those of `MultiSelect`, with the
// store as scope: "hangar:miner_1".
namespace kt {

static constexpr double SELECTED = 0.18; // opacity of the highlight

static Store store_of(std::string_view key) { return from_text<Store>(key.substr(0, key.find(':'))); }
// Cuts at the first colon only, so an id may hold colons itself: "hangar:a:b" gives "a:b".
static std::string item_of(std::string_view key) { return std::string(key.substr(key.find(':') + 1)); }

// ---- rows

void MarketWindow::_make_selectable(Row& row, const MarketEntry& entry) {
    const std::string_view scope = text_of(entry.kind == ListingKind::OWN_ORE ? Store::HOLD : Store::HANGAR);
    const std::string key = strf("%s:%s", scope, entry.id);
    _own_rows[Ref<Control>(row)] = key;
    // The press goes on to the list, where it may become a box.
    row.pointer_input.connect(this, [this, scope, key](InputEvent& event) {
        if (!is_click(event, MouseButton::LEFT)) return;
        // The last callback in _attach_band reads this flag; without it, that callback would clear
        // what this click has just selected.
        _row_pressed = !event.double_click; // which never becomes a box
        const bool one_more = event.ctrl || event.meta || event.by_finger; // a thumb has no other way to several
        _selection.click(scope, key, one_more, event.shift);
    });
    // The highlight is looked up at each draw, so a redraw is enough to show a changed selection.
    row.on_draw([this, &row, key](Canvas& canvas) {
        if (_selection.has(key)) _highlight(canvas, row, SELECTED);
    });
}

void MarketWindow::_attach_band() {
    _selection.changed.connect(this, [this] { _show_selection(); });
    const auto begin = [this](bool additive) {
        // A box has begun, so the press on the row is used up. Left set, the flag would keep a
        // later click on empty space from clearing the selection.
        _row_pressed = false;
        _selection.band_begin(text_of(_band_store()), additive);
    };
    const auto box = [this](const Rect& canvas) {
        std::vector<std::string> hits = MultiSelect::hits(_own_rows, canvas);
        // Rows of both stores can lie under the box. Those outside the scope given to band_begin
        // are dropped, so ore and hangar items don't mix.
        std::erase_if(hits,
                      [&](const std::string& key) { return store_of(key) != from_text<Store>(_selection.scope); });
        _selection.band_update(hits);
    };
    MultiSelect::attach_band(*_scroll, begin, box, [this] {
        if (!std::exchange(_row_pressed, false)) _selection.clear();
    });
}

std::vector<std::string> MarketWindow::_own_keys(Store store) const {
    std::vector<std::string> keys;
    for (const auto& [row, key] : _own_rows)
        if (store_of(key) == store) keys.push_back(key);
    return keys;
}

// Stays with the store of the current selection while that has rows listed. Otherwise hangar items
// go before ore, and HOLD is also the answer when nothing is listed.
Store MarketWindow::_band_store() const {
    const auto selected = from_text<Store>(_selection.scope);
    if (!_own_keys(selected).empty()) return selected;
    return _own_keys(Store::HANGAR).empty() ? Store::HOLD : Store::HANGAR;
}

// ---- the bar above them

void MarketWindow::_add_selection_bar() {
    // The bar is a child of list_box and goes away at the next _fill, so its label and sell button
    // are held as Refs and tested before use.
    auto& bar = list_box->add<Row>(8);
    _selected_text = &add_label(bar, "", 12, C_DIM);
    _selected_text->expand = true;
    _selected_text->set_wrap(Wrap::WORDS);
    _sell_selected = &add_costly_button(bar, "Sell selected", [this] { sell_selected(); });
    Button& all = add_button(bar, "Select all", [this] { _selection.select_all(text_of(_band_store())); });
    all.set_tooltip("Select every listed item (Ctrl+A). Ore in your hold and hangar items are selected separately.");
    add_button(bar, "Clear", [this] { _selection.clear(); });
    for (Control* control : bar.controls()) control->align = Align::CENTER;
}

void MarketWindow::_show_selection() {
    for (const auto& [row, key] : _own_rows)
        if (row) row->redraw();
    _show_sums();
}

void MarketWindow::_show_sums() {
    // Comes before the return below, since the ore button can be there when the selection bar is
    // not.
    if (_sell_ore) _sell_ore->set_text(strf("Sell All Ore  (+%s)", credits(game.trade.ore_value())));
    if (!_selected_text || !_sell_selected) return;
    long long total = 0;
    for (const auto& [id, count] : _selected()) total += game.trade.sale_value(id, count);
    const int count = _selection.count();
    const Controls& controls = *Controls::instance;
    const std::string how = controls.has_keys() ? "Your items: click, Ctrl / Shift-click or drag a box to select"
                                                : controls.worded("Your items: click to select");
    _selected_text->set_text(count == 0 ? how : strf("%d selected  ·  sells for %s", count, credits(total)));
    _selected_text->set_color(count == 0 ? C_DIM : C_ACCENT);
    // Selected items may be worth nothing. The label still counts them then, but the button names
    // no sum and is disabled.
    _sell_selected->set_text(total > 0 ? strf("Sell selected  (+%s)", credits(total)) : "Sell selected");
    _sell_selected->set_disabled(total <= 0);
}

// ---- the sale

Stacks MarketWindow::_selected() const {
    Stacks stacks;
    // A key stands for the whole stack: "hangar:miner_1" gives miner_1 with the count that the
    // hangar holds at this moment.
    for (const std::string& key : _selection.keys())
        stacks.push_back({item_of(key), game.stores.count(store_of(key), item_of(key))});
    return stacks;
}

void MarketWindow::sell_selected() {
    ask_to_sell(hud, from_text<Store>(_selection.scope), _selected(), [this] { _selection.clear(); });
}

// ---- keys and pad

void MarketWindow::input(InputEvent& event, InputStage) {
    if (event.kind != InputKind::KEY || !event.pressed || event.repeat || !shown() || _own_rows.empty()) return;
    // Only with the pointer over the listing; elsewhere the key press is left unused for others,
    // such as a text field.
    if (event.key == Key::A && (event.ctrl || event.meta) && _scroll->canvas_rect().contains(view()->pointer())) {
        _selection.select_all(text_of(_band_store()));
        event.use();
    } else if (event.key == Key::ESCAPE && _selection.count() > 0) {
        // Escape is used up only while something is selected. Without a selection it passes on.
        _selection.clear();
        event.use();
    }
}

bool MarketWindow::_pad(std::string_view action, Control& focused) {
    if (action == "gp_back" && _selection.count() > 0) {
        _selection.clear();
        return true;
    }
    if (action != "gp_stop") return false;
    // The focus may be on a button within a row, so the row is found by containment. False leaves
    // the press to others.
    for (const auto& [row, key] : _own_rows) {
        if (!row || !focused.is_inside(*row)) continue;
        _selection.toggle(text_of(store_of(key)), key);
        return true;
    }
    return false;
}

} // namespace kt
