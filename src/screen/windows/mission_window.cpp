/*
 * Draws the missions window as one scrolled list: the local agents' office, the active missions,
 * the offers and a count of completed missions. refresh() rebuilds the list when system, station,
 * offer period or standing has changed, and then lets _set_texts() update what moves on between
 * rebuilds. A rebuild leaves pointers to labels and buttons in _countdown and _cards for
 * _set_texts() to use, so both are reset together with the list. Buttons and menus act on Missions
 * through a uid or a copy of the offer, since they can outlive the data they were made from.
 */
#include "screen/windows/mission_window.h"

#include <cmath>

#include "data/data.h"
#include "engine/base/clock.h"
#include "engine/base/text.h"
#include "engine/ui/box.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "engine/ui/panel.h"
#include "engine/ui/scroll.h"
#include "game/core/figures.h"
#include "game/game.h"
#include "game/missions/mission_data.h"
#include "game/missions/missions.h"
#include "game/pilot.h"
#include "game/ship_orders.h"
#include "game/star_system.h"
#include "game/travel.h"
#include "screen/context_menu.h"
#include "screen/core/widgets.h"
#include "screen/dev/dev_entries.h"
#include "screen/hud.h"

namespace kt {

static constexpr Color PLAIN{0.78, 0.86, 0.92}, DONE{1.0, 0.9, 0.55}, NO_AGENTS{1.0, 0.8, 0.45}, GAIN{0.6, 0.9, 1.0};

struct TypeLook {
    std::string_view name;
    Color color;
};
// Entries carry no key of their own, so their order has to follow the values of MissionType.
static constexpr ByEnum<MissionType, TypeLook> TYPES{
    {{"Combat", {1.0, 0.5, 0.4}}, {"Courier", {0.5, 0.85, 1.0}}, {"Mining", {0.85, 0.75, 0.45}}}};

MissionWindow::MissionWindow(Hud& hud)
    : Window(hud), _missions(*game.missions), _list(add_scroll_area(body, {500, 300}).add<Column>(6)) {
    _missions.changed.connect(this, [this] { renew(); });
}

void MissionWindow::refresh() {
    // All that decides which cards exist. The station is blanked in space, so docking and
    // undocking rebuild too, and the standing is the one with the region of the current system.
    if (changed(game.pilot.system, game.is_docked() ? game.pilot.station : "", Missions::offer_period(),
                _missions.get_standing(GameData::system_region(game.pilot.system))))
        _rebuild();
    // Runs without a rebuild as well, because the countdown and the status lines go on changing
    // while the cards stay. It also fills the labels that a rebuild leaves empty.
    _set_texts();
}

void MissionWindow::_rebuild() {
    _list.remove_children();
    // The cards point to widgets that have just been removed from the list. They must go before
    // _set_texts() walks over them.
    _cards.clear();
    _countdown = nullptr;
    // A refusal takes the place of the office and of the offers, but the active missions are
    // listed either way.
    const Refusal no_agents = _missions.offers_refusal();
    if (no_agents)
        add_label(_list, no_agents.text, 13, NO_AGENTS).set_wrap(Wrap::WORDS);
    else
        _add_office();
    _add_active();
    if (!no_agents) _add_offers();
    add_label(_list, strf("Missions completed: %d", _missions.completed), 11, C_DIM);
}

void MissionWindow::_add_office() {
    // Indexed by the level itself, so NEEDED[2] is the standing that level 2 asks for.
    static constexpr auto& NEEDED = MissionData::LEVEL_STANDING;
    const double security = game.star_system.security();
    add_label(_list, strf("AGENT OFFICE · %s", game.pilot.station), 15, {1, 1, 1}).set_overflow(Overflow::ELLIPSIS);
    auto& place = _list.add<Row>();
    add_label(place, strf("%s  %.1f", game.pilot.system, security), 13, GameData::sec_color(security));
    add_label(place, strf("   Rewards x%.2f for security", MissionData::security_mult(security)), 12, C_DIM);
    const std::string_view region = GameData::system_region(game.pilot.system);
    add_label(_list,
              strf("Standing with %s agents: %.2f  (level %d missions; level 2 at %.1f, level 3 at %.1f)",
                   GameData::region_name(region), _missions.get_standing(region), _missions.max_level(region),
                   NEEDED[2], NEEDED[3]),
              12, C_DIM)
        .set_wrap(Wrap::WORDS);
}

void MissionWindow::_add_active() {
    add_header(_list, strf("ACTIVE MISSIONS  (%d / %d)", _missions.active.size(), Missions::MAX_ACTIVE));
    if (_missions.active.empty())
        add_label(_list, "None. Accept a mission from an agent office in high-sec.", 12, C_DIM);
    for (const Mission& mission : _missions.active) _add_active_card(mission);
}

void MissionWindow::_add_offers() {
    // Left empty here: _set_texts() writes the heading with the minutes later in the same refresh.
    _countdown = &add_header(_list, "");
    const std::vector<Mission> offers = _missions.offers_here();
    if (offers.empty()) add_label(_list, "No more offers at this station right now.", 12, C_DIM);
    for (const Mission& offer : offers) _add_offer_card(offer);
}

// ---- cards

Column& MissionWindow::_add_card(const Mission& mission) {
    const TypeLook& type = TYPES[mission.type];
    auto& card = _list.add<Panel>(framed({0.05, 0.075, 0.1, 0.95}, type.color.with_alpha(0.35), 6));
    card.name = strf("%s %d", mission.key, mission.uid);
    auto& lines = card.add<Column>(3);
    auto& head = lines.add<Row>();
    add_label(head, strf("L%d %s", mission.level, type.name), 12, type.color);
    Label& title = add_label(head, "  " + mission.title, 14, {1, 1, 1});
    title.expand = true;
    title.set_overflow(Overflow::ELLIPSIS);
    add_label(head, credits(mission.reward), 13, C_GOLD);
    // Gives the column inside the frame, for the caller to add its lines to. The frame itself is
    // then reached with above(), which is how the whole card becomes clickable.
    return lines;
}

// What is to be done, with a picture of the ore that is asked for.
static Label& add_task(Column& card, const Mission& mission, std::string_view text) {
    auto& row = card.add<Row>(8);
    if (!mission.ore.empty()) add_item_icon(row, mission.ore, 28);
    // The colour is chosen once, when the card is built. _set_texts() replaces only the text.
    Label& task = add_label(row, text, 12, mission.done ? DONE : PLAIN);
    task.set_wrap(Wrap::WORDS);
    task.expand = true;
    return task;
}

void MissionWindow::_add_offer_card(const Mission& offer) {
    Column& card = _add_card(offer);
    add_task(card, offer, Missions::describe(offer));
    auto& foot = card.add<Row>();
    add_label(foot, strf("+%.2f standing", MissionData::STANDING_GAIN[offer.level]), 12, GAIN).expand = true;
    // The offer is captured by value, as the vector in _add_offers() is gone by the time of a
    // click. The refusal is read at build time and stays until the next rebuild.
    set_refusal(add_button(foot, "  Accept  ", [this, offer] { _missions.accept(offer); }), _missions.accept_refusal());
    on_card_click(*card.above(), [this, offer] { _offer_menu(offer); });
}

void MissionWindow::_add_active_card(const Mission& mission) {
    const int uid = mission.uid;
    const std::string& goal = Missions::goal_system(mission);
    Column& card = _add_card(mission);
    // The status starts empty and the buttons as null. Those that apply are filled in below, and
    // _set_texts() tests for null before it touches them.
    Card made{.uid = uid, .status = &add_task(card, mission, ""), .turn_in = nullptr, .warp = nullptr};
    auto& foot = card.add<Row>();
    Label& from = add_label(foot, strf("From %s (%s)", mission.station, mission.system), 11, C_DIM);
    from.expand = true;
    from.set_overflow(Overflow::ELLIPSIS);
    from.set_tooltip(from.text());
    if (goal != game.pilot.system)
        add_button(foot, " Set route ", [this, goal] {
            game.travel.set_destination(goal);
        }).set_tooltip(strf("Route to %s", goal));
    // Only a pilot in space with the work still to do and a beacon to fly to gets this button.
    if (!game.is_docked() && !mission.done && _missions.beacon_of(uid))
        made.warp = &add_button(foot, " Warp to site ", [this, uid] {
            _missions.warp_to_site(uid);
            make_way_for_warp();
        });
    if (mission.type != MissionType::COURIER)
        made.turn_in = &add_button(foot, " Turn in ", [this, uid] { _missions.turn_in(uid); });
    add_costly_button(foot, " Abandon ", [this, uid] {
        _missions.abandon(uid);
    }).set_tooltip(strf("Drop this mission (standing -%.2f)", MissionData::ABANDON_LOSS));
    on_card_click(*card.above(), [this, uid] { _active_menu(uid); });
    _cards.push_back(made);
}

// ---- what changes while the list stands

void MissionWindow::_set_texts() {
    if (_countdown) {
        // Offers turn over at whole multiples of the period in Unix time. With 600 seconds left
        // this shows 10 min, with 601 it shows 11. The remainder is less than the period, so
        // something is always left and rounding up never shows 0.
        const double left = MissionData::OFFER_PERIOD - std::fmod(Clock::unix_time(), MissionData::OFFER_PERIOD);
        _countdown->set_text(strf("AVAILABLE HERE  (new offers in %d min)", to_int(std::ceil(left / 60))));
    }
    for (const Card& card : _cards) {
        const Mission* mission = _missions.mission(card.uid);
        if (!mission) continue;
        card.status->set_text(_missions.status(*mission));
        if (card.turn_in)
            set_refusal(*card.turn_in, _missions.turn_in_refusal(*mission), "Collect " + credits(mission->reward));
        // Both are needed: a card may have no warp button, and warp_refusal() takes the beacon by
        // reference.
        if (const SpaceObject* beacon = _missions.beacon_of(card.uid); card.warp && beacon)
            set_refusal(*card.warp, game.ship_orders.warp_refusal(*beacon));
    }
}

// ---- menus

void MissionWindow::_offer_menu(const Mission& offer) {
    hud.menu->begin(offer.title);
    hud.menu->offer("Accept", _missions.accept_refusal(), [this, offer] { _missions.accept(offer); });
    hud.menu->subject.build = [this, offer](PopupMenu& menu, DevMenu& dev) {
        add_offer_cheats(menu, dev, game, offer);
    };
    hud.menu->popup();
}

void MissionWindow::_active_menu(int uid) {
    // Looked up again by uid, because the mission may have ended since its card was built.
    const Mission* mission = _missions.mission(uid);
    if (!mission) return;
    const std::string& goal = Missions::goal_system(*mission);
    hud.menu->begin(mission->title);
    // At the goal the entry stays in the menu with a reason against it, whereas the card leaves
    // its route button out.
    hud.menu->offer(strf("Set route to %s", goal), goal == game.pilot.system ? "You are here" : "",
                    [this, goal] { game.travel.set_destination(goal); });
    if (mission->type != MissionType::COURIER)
        hud.menu->offer("Turn in", _missions.turn_in_refusal(*mission), [this, uid] { _missions.turn_in(uid); });
    hud.menu->add_item("Abandon", [this, uid] { _missions.abandon(uid); });
    hud.menu->subject.build = [this, uid](PopupMenu& menu, DevMenu& dev) { add_mission_cheats(menu, dev, game, uid); };
    hud.menu->popup();
}

} // namespace kt
