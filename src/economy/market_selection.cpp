/*
 * Ties the rows of the player's items to one shared selection and turns it into a single confirmed
 * sale. Rows enter their key in `_own_rows` as they are made, and mouse, keyboard and pad then act
 * on `_selection` through those keys. Its `changed` signal leads to `_show_selection`, which
 * redraws the rows and prices the bar. The sale takes the keys from there too and prices them with
 * the same `value_of`, so bar and dialog reckon alike.
 */
#include "core/game.h"
#include "economy/market_ui.h"
#include "engine/base/counted.h"
#include "engine/ui/button.h"
#include "engine/ui/dialog.h"
#include "engine/ui/label.h"
#include "engine/ui/scroll.h"
#include "engine/ui/view.h"
#include "hud/hud.h"
#include "hud/widgets.h"

// Selecting the player's own items in the market, and selling many at once. Keys are those of `MultiSelect`, with the
// container as scope: "hangar:miner_1".
namespace kt {

static constexpr double SELECTED = 0.18; // opacity of the highlight

// The result points into `key`, so it must not outlive that string. The first colon divides:
// "hangar:miner_1" gives "hangar" here and "miner_1" from `item_of`.
static std::string_view container_of(std::string_view key) { return key.substr(0, key.find(':')); }
static std::string item_of(std::string_view key) { return std::string(key.substr(key.find(':') + 1)); }

// What the whole stack brings here. A structure buys nothing but ore, if that.
static long long value_of(const SpaceGame& game, std::string_view key) {
    const std::string id = item_of(key);
    const long long value = GameData::sell_value(id, game.inv_count(container_of(key), id));
    // Ore is dealt with before the structure is asked about, or it would bring 0 there as well.
    // With a rate of 0.8, ore worth 1000 brings 800.
    if (GameData::ORES.has(id)) return to_int64(static_cast<double>(value) * game.ore_rate());
    return game.at_structure() ? 0 : value;
}

// ---- rows

void MarketUI::_make_selectable(Row& row, const MarketEntry& entry) {
    // Both scopes are literals, so the handler below can keep this view for as long as the row
    // lives.
    const std::string_view scope = entry.kind == ListingKind::OWN_ORE ? "cargo" : "hangar";
    const std::string key = strf("%s:%s", scope, entry.id);
    _own_rows[Ref<Control>(row)] = key;
    // The press goes on to the list, where it may become a box.
    row.pointer_input.connect(this, [this, scope, key](InputEvent& event) {
        if (!event.is_press(MouseButton::LEFT)) return;
        // Tells the release handler in `_attach_band` that this press was on a row, so that it
        // doesn't clear what the click has just selected.
        _row_pressed = !event.double_click; // which never becomes a box
        _selection.click(scope, key, event.ctrl || event.meta, event.shift);
    });
    row.on_draw([this, &row, key](Canvas& canvas) {
        if (_selection.has(key)) _highlight(canvas, row, SELECTED);
    });
}

void MarketUI::_attach_band() {
    _selection.changed.connect(this, [this] { _show_selection(); });
    const auto begin = [this](bool additive) {
        _row_pressed = false;
        _selection.band_begin(_band_scope(), additive);
    };
    const auto box = [this](const Rect& canvas) {
        std::vector<std::string> hits = MultiSelect::hits(_own_rows, canvas);
        // A box can cross ore and hangar rows alike, but a selection has one scope: rows of the
        // other container are left out.
        std::erase_if(hits, [&](const std::string& key) { return container_of(key) != _selection.scope; });
        _selection.band_update(hits);
    };
    MultiSelect::attach_band(*_scroll, begin, box, [this] {
        // The flag is taken back as it is read, so one press on a row spares the selection just
        // once.
        if (!std::exchange(_row_pressed, false)) _selection.clear();
    });
}

std::vector<std::string> MarketUI::_own_keys(std::string_view scope) const {
    std::vector<std::string> keys;
    for (const auto& [row, key] : _own_rows)
        if (container_of(key) == scope) keys.push_back(key);
    return keys;
}

std::string_view MarketUI::_band_scope() const {
    // Stays with the current container while it has rows; otherwise the hangar goes before the
    // hold.
    if (!_own_keys(_selection.scope).empty()) return _selection.scope;
    return _own_keys("hangar").empty() ? "cargo" : "hangar";
}

// ---- the bar above them

void MarketUI::_add_selection_bar() {
    auto& bar = list_box->add<Row>(8);
    _selected_text = &_label(bar, "", 12, C_DIM);
    _selected_text->expand = true;
    _selected_text->set_wrap(Wrap::WORDS);
    _sell_selected = &_button(bar, "Sell selected", [this] { sell_selected(); });
    Button& all = _button(bar, "Select all", [this] { _selection.select_all(_band_scope()); });
    all.set_tooltip("Select every listed item (Ctrl+A). Ore in your hold and hangar items are selected separately.");
    _button(bar, "Clear", [this] { _selection.clear(); });
    for (Control* control : bar.controls()) control->align = Align::CENTER;
}

void MarketUI::_show_selection() {
    for (const auto& [row, key] : _own_rows)
        if (row) row->redraw();
    if (!_selected_text || !_sell_selected) return;
    long long total = 0;
    // Stacks that bring nothing here add 0 but still count as selected: of three with one
    // unsaleable, the text says 3 and the sum covers two.
    for (const std::string& key : _selection.keys()) total += value_of(*_hud.game, key);
    const int count = _selection.count();
    _selected_text->set_text(count == 0 ? "Your items: click, Ctrl / Shift-click or drag a box to select"
                                        : strf("%d selected  ·  sells for %s CR", count, GameData::fmt_num(total)));
    _selected_text->set_color(count == 0 ? C_DIM : C_ACCENT);
    _sell_selected->set_text(total > 0 ? strf("Sell selected  (+%s CR)", GameData::fmt_num(total)) : "Sell selected");
    _sell_selected->set_disabled(total <= 0);
}

// ---- the sale

void MarketUI::sell_selected() {
    static constexpr size_t MOST_LINES = 8;
    SpaceGame& game = *_hud.game;
    std::vector<std::string> keys = _selection.keys();
    // What brings nothing is dropped before the question, so the dialog counts and lists just what
    // is to be sold.
    std::erase_if(keys, [&](const std::string& key) { return value_of(game, key) <= 0; });
    if (keys.empty() || !game.docked) return;

    long long total = 0;
    std::vector<std::string> lines;
    for (const std::string& key : keys) {
        const std::string id = item_of(key);
        const long long value = value_of(game, key);
        total += value;
        lines.push_back(strf("%s x %s   %s CR", GameData::item_name(id),
                             GameData::fmt_num(game.inv_count(container_of(key), id)), GameData::fmt_num(value)));
    }
    // The total is already summed over all stacks, so only the list gets shorter: 11 stacks show 8
    // lines and "... and 3 more".
    if (lines.size() > MOST_LINES) {
        lines.resize(MOST_LINES);
        lines.push_back(strf("... and %d more", keys.size() - MOST_LINES));
    }
    const std::string stacks = counted(std::ssize(keys), "stack");
    MultiSelect::confirm(
        _hud, "Sell items", strf("Sell %s for %s CR?\n\n%s", stacks, GameData::fmt_num(total), joined(lines, "\n")),
        "Sell", [this, &game, keys, stacks] {
            // The message tells what the credits really grew by, not the sum that the dialog
            // named.
            const long long before = game.credits;
            game.bulk([&] {
                for (const std::string& key : keys) {
                    const std::string id = item_of(key);
                    // The count is read again at the sale, as the stack may have changed while the
                    // dialog was open.
                    game.sell_stack(container_of(key), id, game.inv_count(container_of(key), id));
                }
            });
            _selection.clear();
            game.msg(strf("Sold %s for %s CR", stacks, GameData::fmt_num(game.credits - before)), MsgColor::TRADE);
        });
}

// ---- keys and pad

void MarketUI::input(InputEvent& event, InputStage) {
    if (event.kind != InputKind::KEY || !event.pressed || event.repeat || !shown() || _own_rows.empty()) return;
    if (event.key == Key::A && (event.ctrl || event.meta) && _scroll->canvas_rect().contains(view()->pointer())) {
        _selection.select_all(_band_scope());
        event.use();
    } else if (event.key == Key::ESCAPE && _selection.count() > 0) {
        _selection.clear();
        event.use();
    }
}

bool MarketUI::_pad(std::string_view action, Control& focused) {
    if (action == "gp_back" && _selection.count() > 0) {
        _selection.clear();
        return true;
    }
    if (action != "gp_stop") return false;
    for (const auto& [row, key] : _own_rows) {
        // The focus may be on a button within the row, so being inside is enough.
        if (!row || !focused.is_inside(*row)) continue;
        _selection.toggle(container_of(key), key);
        return true;
    }
    return false;
}

} // namespace kt
