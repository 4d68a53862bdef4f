/*
 * Builds one popup menu at a time and runs what the player picks. `begin` empties it, the add
 * methods append entries, and `popup` opens it. An entry's id is the index of its callback in
 * `actions`, a list that the menu shares with its submenus, so each choice ends in `run` whichever
 * menu it came from.
 */
#include "screen/context_menu.h"

#include "engine/ui/view.h"
#include "game/game.h"
#include "screen/dev/dev_console.h"
#include "screen/dev/dev_menu.h"
#include "screen/hud.h"
#include "screen/keys/controls.h"
#include "screen/windows/compare_window.h"
#include "screen/windows/info_page.h"
#include "screen/windows/market_window.h"
#include "screen/windows/ship_preview_window.h"

namespace kt {

ContextMenu::ContextMenu(Hud& hud) : _hud(hud) {
    chosen.connect(this, [this](int id) { run(id); });
    refused.connect(this, [this](std::string_view why) {
        if (_hud.on_phone) // where no pointer can rest to read it
            _hud.game->msg(Controls::instance->worded(why), MsgColor::WARNING);
    });
}

void ContextMenu::begin(std::string_view heading) {
    clear_items();
    actions.clear();
    title = heading;
    subject = {};
    if (!title.empty()) PopupMenu::add_separator(title);
}

void ContextMenu::add_separator() {
    const int count = item_count();
    // Counting the heading as a separator keeps a plain one from following it directly.
    if (count > 0 && !is_separator(count - 1)) PopupMenu::add_separator();
}

void ContextMenu::add_item(std::string_view text, std::function<void()> run, bool enabled) {
    add_item(*this, text, std::move(run), enabled);
}

void ContextMenu::offer(std::string_view text, const Refusal& refusal, std::function<void()> run) {
    add_item(text, std::move(run), !refusal);
    if (refusal) set_item_tooltip(item_count() - 1, refusal.text);
}

PopupMenu& ContextMenu::add_submenu(std::string_view label, PopupMenu* under) {
    PopupMenu& above = under ? *under : *this;
    PopupMenu& submenu = above.add_submenu(std::string(label));
    // Ids count on through the submenus, so their choices can go to the same `run`.
    submenu.chosen.connect(this, [this](int id) { run(id); });
    return submenu;
}

void ContextMenu::add_item(PopupMenu& menu, std::string_view text, std::function<void()> run, bool enabled) {
    // The id is the index that the callback gets two steps below. Disabled entries store theirs
    // too, or all later ids would point at the wrong callback.
    Controls::instance->menu_item(menu, text, static_cast<int>(actions.size()));
    if (!enabled) menu.set_item_enabled(menu.item_count() - 1, false);
    actions.push_back(std::move(run));
}

void ContextMenu::popup(std::optional<Vec2> at) {
    // This comes before the test for entries, so whatever it adds to `actions` counts there.
    if (_hud.console->dev_mode()) _hud.console->dev_menu->add_dev_submenu(_hud, title, subject);
    if (actions.empty()) return;
    // A separator with text is a heading and stays; only a blank one at the end goes.
    if (const int last = item_count() - 1; is_separator(last) && item_text(last).empty()) remove_item(last);
    Vec2 place = at.value_or(view()->pointer());
    if (!at && place.x < 0) { // a pad has a focus instead, and a finger may rest on a phone's bar, below all of this
        if (const Control* focus = view()->focused())
            place = focus->canvas_rect().center();
        else if (_hud.on_phone)
            place.y = _hud.size().y;
    }
    open(place);
}

void ContextMenu::run(int id) {
    if (id < 0 || id >= static_cast<int>(actions.size())) return;
    // It has to be a copy: `begin` clears `actions`, which would destroy the function while it is
    // still running.
    const auto run = actions[id]; // which may begin the next menu
    run();
}

// ---- what every menu offers about its subject

// The item or hull that a market could list; "" when it is none. Pirates buy their hulls elsewhere.
static std::string market_id(const SpaceGame& game, const CompareEntry& subject) {
    // A hull counts unless it is an NPC's; anything else needs a sell price above 0.
    const std::string id = item_of(game, subject);
    const HullDef* hull = GameData::SHIPS.find(id);
    return (hull ? !hull->npc : GameData::sell_price(id) > 0) ? id : "";
}

void ContextMenu::add_info(std::function<void()> show) {
    add_separator();
    add_item("Show Info", show);
    // Runs `show` now, just to learn what its page is about; choosing the entry runs it again.
    const CompareEntry subject = _hud.read_page(show).subject;
    _hud.window<ShipPreviewWindow>().add_menu_items(subject);
    _hud.window<CompareWindow>().add_menu_items(subject);
    const std::string id = market_id(*_hud.game, subject);
    const auto pointed_at = [&](const MarketWindow* market) {
        return market && market->canvas_rect().contains(view()->pointer());
    };
    // Over an open market window the entry is left out, as the player is in a market already.
    if (id.empty() || pointed_at(_hud.opened<StationMarket>()) || pointed_at(_hud.opened<RegionalMarket>())) return;
    add_item("View in market", [this, id] { show_in_market(_hud, id); });
}

} // namespace kt
