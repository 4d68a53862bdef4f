/*
 * Lists the pilots in the player's star system and lets the player act on them by click or menu.
 * update() polls once a second, and a signal from the capsuleers forces a refresh at once.
 * refresh() compares a small snapshot with the last one and rebuilds the rows only if they differ
 * or it is forced. Rows keep just a pilot's id, which each click looks up again.
 */
#include "screen/hud/local_list.h"

#include <algorithm>

#include "engine/base/text.h"
#include "engine/ui/box.h"
#include "engine/ui/label.h"
#include "engine/ui/row_list.h"
#include "game/game.h"
#include "game/people/capsuleer_ship.h"
#include "game/people/capsuleers.h"
#include "game/pilot.h"
#include "game/ship_orders.h"
#include "screen/context_menu.h"
#include "screen/core/widgets.h"
#include "screen/dev/dev_entries.h"
#include "screen/hud.h"
#include "screen/window_layout.h"
#include "screen/windows/info_page.h"
#include "sim/ship.h"

namespace kt {

static constexpr double REFRESH_GAP = 1; // seconds
static constexpr double WARP_LAND = 1000; // units
static constexpr double WIDTH = 230, HEIGHT = 210, LEAST_HEIGHT = 70; // of the list
static constexpr double FEED_ROOM = 100; // for its title and three messages
// _on_click() looks this up like any other id and does nothing if no pilot is found.
static constexpr int PLAYER = -1; // instead of a pilot's id

LocalList::LocalList(Hud& hud) : _hud(hud) {
    auto& body = add<Column>();
    _title = &add_label(body, "", 13, C_ACCENT);
    _list = &body.add<RowList>();
    _list->set_custom_minimum({WIDTH, HEIGHT});
    _list->set_look(SizeItem::FONT, 12);
    _list->focus_mode = FocusMode::NONE;
    _list->expand = true;
    _list->row_pressed.connect(this, [this](ListRow& row, const Vec2& at, MouseButton button) {
        if (button == MouseButton::LEFT || button == MouseButton::RIGHT)
            _on_click(row, _list->to_canvas(at), button == MouseButton::RIGHT);
    });
    set_anchors(0, 0, 0, 0);
    set_offsets(126, 135, 366, 135);
    // Forced, because the snapshot knows only id, state and hostility and would miss other
    // changes.
    _hud.game->capsuleers->local_changed.connect(this, [this] { refresh(true); });
    set_updating();
}

// Entries of `locked` may be null, and a locked object that is no ship does not count.
static bool aims_at_ship(const SpaceGame& game) {
    return ok(game.player) &&
           std::ranges::any_of(game.player->locked, [](const auto& at) { return at && at->as_ship(); });
}

void LocalList::update(double delta) {
    _refresh_in -= delta;
    if (_refresh_in > 0) return;
    _refresh_in = REFRESH_GAP;
    refresh();
    // Below it stand the newest messages, also where the screen is low or its texts are large.
    const double room = _hud.window_layout->floor_below(*this) - position().y - FEED_ROOM;
    // Takes the room that is left within its limits: 150 stays 150, 40 becomes 70 and 400 becomes
    // 210.
    _list->set_custom_minimum({WIDTH, std::clamp(room, LEAST_HEIGHT, HEIGHT)});
    // On a low screen the rows give way while the player has a ship locked. The title stays.
    _list->set_visible(!(_hud.window_layout->is_low() && aims_at_ship(*_hud.game)));
}

void LocalList::refresh(bool force) {
    const SpaceGame& game = *_hud.game;
    const Capsuleers& all = *game.capsuleers;
    std::vector<CapsuleerPilot*> pilots = all.in_system(game.pilot.system);
    // The snapshot is compared place by place, so both need a steady order.
    std::ranges::sort(pilots, {}, &CapsuleerPilot::name);
    std::vector<Shown> shown;
    // A pilot without a live ship counts as not hostile; ok() has to come before the pointer is
    // followed.
    for (const CapsuleerPilot* pilot : pilots)
        shown.push_back({pilot->id, pilot->state, ok(pilot->live) && all.is_hostile(*pilot->live)});
    if (shown == _shown && !force) return;
    _shown = std::move(shown);

    // The player is counted too: no others give "1 pilot", two others "3 pilots".
    _title->set_text(
        strf("LOCAL  ·  %s  ·  %d pilot%s", game.pilot.system, pilots.size() + 1, pilots.empty() ? "" : "s"));
    _list->clear();
    ListRow& own = _list->add_row(strf("%s (you)", game.pilot.who.name.empty() ? "You" : game.pilot.who.name));
    own.set_color(C_GOLD);
    own.value = PLAYER;
    // _shown was filled from the sorted pilots, so one index fits both.
    for (size_t i = 0; i < pilots.size(); ++i) _add_row(*pilots[i], _shown[i].hostile);
}

void LocalList::_add_row(const CapsuleerPilot& pilot, bool hostile) {
    const bool docked = pilot.state == CapsuleerState::DOCKED;
    ListRow& row = _list->add_row(strf("[%s] %s", pilot.corp->id, pilot.name));
    row.value = pilot.id;
    row.set_tooltip(0, strf("%s  ·  %s", pilot.corp->name, docked ? "docked" : "in space"));
    // The first match wins, so a docked pilot who hunts gets the hunter's colour, not the dim one.
    row.set_color(hostile ? C_HOSTILE : pilot.hunts() ? Color(1.0, 0.6, 0.4) : docked ? C_DIM : Color(0.62, 0.8, 0.95));
}

void LocalList::_on_click(const ListRow& row, const Vec2& at, bool menu) {
    SpaceGame& game = *_hud.game;
    // The pilot may be gone since the row was made.
    const CapsuleerPilot* pilot = game.capsuleers->find_pilot(static_cast<int>(row.value));
    if (!pilot) return;
    if (menu) return _menu(*pilot, at);
    if (Ship* ship = pilot->live; ok(ship) && !game.is_docked()) game.ship_orders.select(ship);
}

void LocalList::_menu(const CapsuleerPilot& pilot, const Vec2& at) {
    SpaceGame& game = *_hud.game;
    _hud.menu->begin(strf("%s [%s]", pilot.name, pilot.corp->id));
    // The entries keep this Ref and ask ok() again when chosen, since the ship can be lost while
    // the menu is open. The refusal, however, is worked out now, as the menu is built.
    if (const Ref<Ship> ship = pilot.live; ok(ship) && !game.is_docked()) {
        const auto offer = [&](std::string_view text, const Refusal& why_not, void (*run)(SpaceGame&, Ship*)) {
            _hud.menu->offer(text, why_not, [&game, ship, run] {
                if (ok(ship)) run(game, ship);
            });
        };
        offer("Select ship", {}, [](SpaceGame& g, Ship* to) { g.ship_orders.select(to); });
        // WARP_LAND is 1000 units, which the entry calls 10 km.
        offer("Warp to within 10 km", game.ship_orders.warp_refusal(*ship),
              [](SpaceGame& g, Ship* to) { g.ship_orders.warp(to, WARP_LAND); });
        offer("Lock target", {}, [](SpaceGame& g, Ship* to) { g.ship_orders.lock(to); });
        _hud.menu->subject.object = ship.get();
        _hud.menu->subject.pos = ship->global_position();
    } else {
        // A disabled entry tells why there are no orders. It also says "Not on grid" for a pilot
        // in space while the player is docked.
        _hud.menu->add_item(
            pilot.state == CapsuleerState::DOCKED ? "Docked" : "Not on grid", [] {}, false);
    }
    // Keeps the id and not the pilot, who may no longer be found when the entry is chosen.
    _hud.menu->add_info([&hud = _hud, id = pilot.id] {
        if (const CapsuleerPilot* shown = hud.game->capsuleers->find_pilot(id)) hud.info_page().show_pilot(*shown);
    });
    _hud.menu->subject.build = [&game, id = pilot.id](PopupMenu& menu, DevMenu& dev) {
        add_pilot_cheats(menu, dev, game, id);
    };
    _hud.menu->popup(at);
}

} // namespace kt
