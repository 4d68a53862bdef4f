/*
 * Moves the group into an arena and back. `enter` collects the ships, covers the screen and checks
 * once more before `_begin` sets up the run; `leave` and `_fail` both go through `_cleanup`, which
 * takes it down again. The arena lies far out in the same star system, so the ships are only
 * moved, and the system's star and sunlight are swapped for the time being. What has to be
 * restored waits in `before_raid`, `_old_star` and `_old_sun`.
 */
#include "engine/base/clock.h"
#include "engine/base/text.h"
#include "game/account.h"
#include "game/core/camera_rig.h"
#include "game/fleet/drones.h"
#include "game/fleet/fleet.h"
#include "game/fleet/fleet_ship.h"
#include "game/game.h"
#include "game/pilot.h"
#include "game/raids/raid_data.h"
#include "game/raids/raids.h"
#include "game/raids/wingman.h"
#include "game/ship_orders.h"
#include "game/sites/places.h"
#include "game/star_system.h"
#include "game/travel.h"
#include "sim/space_sky.h"

// Into an arena and out of it again.
namespace kt {

Vec3 Raids::entry_pos() const { return arena_data.entry; }

Vec3 Raids::around_entry(int place, double nearest) const {
    // Each place is turned 1.7 further and lies 25 units further out: with `nearest` at 60, place
    // 0 is at 60 and place 4 at 160.
    return entry_pos() + Fight::on_circle(1.7 * place, nearest + 25 * place);
}

void Raids::_place(Ship& ship, const Vec3& at) {
    // Warp, course, speed and locks belong to the old place. Left alone, they would carry the ship
    // off from the new one.
    ship.abort_warp();
    ship.stop();
    ship.nav_target = nullptr;
    ship.velocity = Vec3(0);
    ship.unlock_all();
    ship.locking.clear();
    ship.ewar.clear();
    ship.set_position(at);
    ship.look_at(center);
}

// ---- entry

Task Raids::enter(std::string id) {
    if (game.refused(enter_refusal(id))) co_return;
    const RaidDef& raid = RaidData::RAIDS[id];
    // Group, number and cost are settled before the screen is covered. The player's ship comes
    // first, so the limit can't cut it off.
    std::vector<Ref<Ship>> group;
    for (Ship* ship : group_here())
        if (std::ssize(group) < raid.size) group.emplace_back(ship);
    const int hired = hire_count(id);
    const long long cost = hire_cost(id);
    {
        const SpaceGame::BusyClaim claim(game);
        game.travel.autopilot = false;
        game.ship_orders.pending = {};
        game.msg(strf("Opening the raid conduit to %s...", raid.name), C_RAID);
        co_await game.cover(1, 0.5);
        // Time has passed under the cover: the ship may be lost or another one flown, and the
        // credits may be spent. Nothing is paid unless the raid begins.
        if (Fight::alive(game.player) && game.player == group.front() && game.account.credits >= cost) {
            if (cost > 0) game.account.pay(cost, strf("Raid wingmen: %s", raid.name));
            game.drones->scoop_all("jump");
            _begin(raid, group, hired);
        }
        co_await game.cover(0, 0.7);
    }
    if (active != id) { // the ship or the money was lost on the way
        if (Fight::alive(game.player)) game.refused(enter_refusal(id));
        co_return;
    }
    game.msg(strf("Entered %s (raid level %d). %d ships in the group.", raid.name, raid.level, members().size()),
             C_RAID);
    // `SPEED_BUFF` is a factor, while the text names the gain: (3.5 - 1) * 100 = 250.
    game.msg(
        strf("Stellar currents: +%d%% speed for your group inside the arena.", std::lround((SPEED_BUFF - 1) * 100)),
        {0.6, 0.9, 1.0});
    changed();
}

// From behind the ship, past it to where the boss waits.
static void watch(SpaceGame& game, const Vec3& arena) {
    static constexpr double ASIDE = 0.2, ABOVE = 0.16; // radians
    // Points from the arena to the ship, so the camera stands on the far side of it.
    const Vec3 back = game.player->position() - arena;
    game.camera_rig->target = game.player;
    game.camera_rig->keep_view();
    game.camera_rig->yaw = std::atan2(back.x, back.z) + ASIDE;
    game.camera_rig->pitch = ABOVE;
}

void Raids::_begin(const RaidDef& raid, const std::vector<Ref<Ship>>& group, int hired) {
    // Comes first, because `members` stays empty without it, and the steps below ask for the
    // group.
    active = raid.id;
    game.fleet->in_raid = true;
    state = RaidState::INTRO;
    wait = INTRO;
    fight_i = -1;
    _began = Clock::ticks_msec() / 1000.0;
    arena = game.star_system.world.add<Node3D>();
    arena->name = "RaidArena";
    // Has to be built before anybody is placed: `around_entry` reads the entry from it, and
    // `_light_arena` the star.
    arena_data = RaidFights::build_arena(*this, raid);
    _light_arena();

    int place = 0;
    for (const Ref<Ship>& ship : group) {
        // Who died under the cover gets no place, and leaves no gap in the spiral.
        if (!Fight::alive(ship)) continue;
        FleetShip* alt = ship->as<FleetShip>();
        Pilot& pilot = alt ? game.fleet->pilot(alt->pilot_id) : game.pilot;
        // Noted before `_place` moves the ship. `_take_along` then adds the order to the same
        // record, so it must exist by then.
        pilot.before_raid = Pilot::BeforeRaid{.place = ship->position()};
        _place(*ship, around_entry(place++, 60));
        if (alt) _take_along(*alt);
    }
    for (SpaceObject* object : game.star_system.objects()) // nobody warps after them
        if (Ship* ship = object->as_ship(); ship && ship->nav == Nav::WARP_ALIGN && is_member(ship->warp_target))
            ship->stop();
    _hire_wingmen(hired, place);
    // After the hiring, so that the wingmen get the speed, too.
    for (Ship* ship : members()) ship->tailwind = SPEED_BUFF;
    watch(game, center);
    game.fleet->changed();
}

void Raids::_light_arena() {
    static constexpr double FAINT = 0.6; // of the system's own star, so far out
    Color& sun = game.star_system.sky.sun.color;
    // Kept for each arena, with a star or without, as `_clear_arena` puts the colour back in both
    // cases.
    _old_sun = sun;
    sun = arena_data.star ? Color(1.0, 0.75, 0.45) : _old_sun.darkened(1 - FAINT);
    if (!arena_data.star) return;
    _old_star = game.star_system.star;
    game.star_system.star = arena_data.star;
}

// Takes the place of one who is gone, if there is any.
void Raids::_take_along(FleetShip& ship) {
    const auto free = std::ranges::find_if_not(alts_in, Fight::alive);
    if (free == alts_in.end())
        alts_in.emplace_back(ship);
    else
        *free = ship;
    Pilot& pilot = game.fleet->pilot(ship.pilot_id);
    // Holding keeps the pilot from following the old order inside the arena; `resume_order` gives
    // it back.
    pilot.before_raid->order = std::exchange(pilot.mode, FleetMode::HOLD);
}

static void resume_order(Pilot& pilot) {
    // Taken out as it is read, so a second call changes nothing and a newer order stands.
    const FleetMode order = std::exchange(pilot.before_raid->order, FleetMode::NONE);
    if (order != FleetMode::NONE) pilot.mode = order;
}

void Raids::_hire_wingmen(int count, int first_place) {
    // One for every four begun, but none for a single wingman: 2 to 4 hired give 1, 5 give (5 + 3)
    // / 4 = 2. They are the first in the list.
    const int menders = count >= 2 ? (count + 3) / 4 : 0;
    for (int k = 0; k < count; ++k) {
        auto& ally = game.star_system.world.add<Wingman>(*this);
        ally.setup_wingman(RaidData::WINGMEN[k < menders ? "mender" : "vanguard"],
                           RaidData::WINGMAN_NAMES[k % RaidData::WINGMAN_NAMES.size()]);
        _place(ally, around_entry(first_place + k, 60));
        allies.emplace_back(ally);
    }
}

// ---- exit

Task Raids::leave(std::string announcement) {
    if (active.empty() || game.busy()) co_return;
    bool leaves = false;
    {
        const SpaceGame::BusyClaim claim(game);
        co_await game.cover(1, 0.5);
        leaves = !active.empty() && Fight::alive(game.player); // it may have been destroyed meanwhile
        if (leaves) {
            game.drones->scoop_all("jump");
            // Copied, because `_cleanup` empties the records of the pilots on the roster.
            const auto before = game.pilot.before_raid;
            _cleanup();
            game.ship_orders.pending = {}; // the loot would call the ship back
            if (before) _place(*game.player, before->place);
            game.camera_rig->target = game.player;
        }
        co_await game.cover(0, 0.7);
    }
    if (!leaves) co_return;
    if (!announcement.empty()) game.msg(announcement, C_RAID);
    game.save();
}

void Raids::_cleanup() {
    if (active.empty()) return;
    // The fight cleans up while `active` is still set, since `members` and `raid` depend on it.
    if (fight) fight->cleanup();
    fight.reset();
    _calls.end();
    _send_fleet_back();
    if (ok(game.player)) game.player->tailwind = 1;
    for (Wingman* ally : allies)
        if (Fight::alive(ally)) ally->remove_quietly();
    _clear_arena();

    active.clear();
    game.fleet->in_raid = false;
    state = RaidState::NONE;
    fight_i = -1;
    allies.clear();
    hide_banner();
    game.fleet->changed();
    changed();
}

// Each stands where they stood before, and goes on with their order. Who is flown by now stays where the ship is, and so
// does who lost theirs in the arena and has undocked in another.
void Raids::_send_fleet_back() {
    for (const int id : game.fleet->roster()) {
        Pilot& pilot = game.fleet->pilot(id);
        if (!pilot.before_raid) continue;
        // Before the record is emptied on the next line, as the order is in it.
        resume_order(pilot);
        const Vec3 place = std::exchange(pilot.before_raid, std::nullopt)->place;
        FleetShip* ship = game.fleet->ship_of(id);
        if (!ship) continue;
        ship->tailwind = 1;
        if (!is_far(ship->position())) continue;
        ship->aggressor = nullptr;
        _place(*ship, place);
    }
    alts_in.clear();
}

void Raids::_clear_arena() {
    // Set only if the arena brought its own star; otherwise the system's star was never replaced.
    if (_old_star) game.star_system.star = _old_star;
    game.star_system.sky.sun.color = _old_sun;
    if (arena) {
        for (const auto& child : arena->children())
            if (auto* object = child->as<SpaceObject>()) object->vanish();
        arena->free_later();
    }
    if (exit_portal) exit_portal->vanish();
    _old_star = nullptr;
    arena_data = {};
}

void Raids::_fail(std::string_view reason) {
    if (active.empty()) return;
    // Read before `_cleanup`, which empties `active`, destroys the fight and sets `fight_i` back
    // to -1. The tip is for the fight that was lost, so a countdown gives none.
    const std::string_view name = raid().name, advice = fight ? RaidData::FIGHTS[raid().fights[fight_i]].tip : "";
    const bool won = state == RaidState::WON; // then it counts, however it is left
    _cleanup();
    if (won) return game.msg(strf("You leave %s.", name), C_RAID);
    game.msg(strf("Raid failed: %s. %s will be waiting.", reason, name), {1.0, 0.35, 0.3});
    if (!advice.empty()) game.msg(advice, C_RAID);
}

// Does nothing without a raid, as `_fail` checks for one.
void Raids::on_leave_system() { _fail("you left the system"); }

// ---- another pilot takes over

// The one who was flown takes the other's place in the group, and the other takes theirs. Orders and teams stay with
// their pilots.
void Raids::_on_switched(int from, int to) {
    if (active.empty()) return;
    // The pilot who takes over was on HOLD as a member of the group.
    if (game.pilot.before_raid) resume_order(game.pilot);
    // If pilot 5 flew with team 2 and pilot 3 had team 1, then after the switch "you" has 1 and
    // "alt:5" has 2. A missing entry counts as 0.
    const int flown = std::exchange(teams["you"], teams[strf("alt:%d", to)]);
    teams[strf("alt:%d", from)] = flown;

    FleetShip* left = game.fleet->ship_of(from);
    // Only a pilot who came along has the record that `_take_along` writes to.
    if (left && game.fleet->pilot(from).before_raid) {
        left->tailwind = SPEED_BUFF;
        _take_along(*left);
    }
    game.player->tailwind = SPEED_BUFF;
}

} // namespace kt
