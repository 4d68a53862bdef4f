/*
 * Runs two bosses that repair and take a fifth of the damage while they are close, and that have
 * to die within 15 seconds of each other. Each tick steers them, settles the link from their
 * distance, then runs their own attacks, the mines, the swap and the return of a fallen one, and
 * writes the phase line last. _swapped ties teams to galleons across a swap. _fallen and _grief
 * span the time from a first death to the return or the second death. plan turns the same state
 * into orders for each member.
 */
#include "game/raids/twins.h"

#include "engine/base/random.h"
#include "engine/base/text.h"
#include "game/game.h"
#include "game/raids/boss_light.h"
#include "game/raids/raid_data.h"
#include "game/raids/raid_models.h"
#include "game/raids/raids.h"
#include "game/star_system.h"
#include "sim/aoe.h"
#include "sim/effects.h"

namespace kt {

static constexpr double LINK_RANGE = 1500; // between the two hulls
static constexpr double GRIEF = 15; // seconds in which the second twin has to follow the first
static constexpr Color C_LINK{0.85, 0.7, 1.0}, C_LEECH{0.5, 0.3, 1.0};

const Twins::Galleon Twins::MORROW{"morrow", "Morrow", {1.0, 0.85, 0.4}};
const Twins::Galleon Twins::VESPER{"vesper", "Vesper", {0.6, 0.35, 1.0}};

void Twins::setup() {
    name = RaidData::fight_name("twins");
    prof = {.em = 0.5, .thermal = 0.5};
    // The centres start 600 apart. The link reaches 1500 between the hulls, which is 1590 between
    // the centres of two ships with a radius of 45, so the fight opens linked.
    morrow = _launch(MORROW, spot - Vec3(300, 0, 0));
    vesper = _launch(VESPER, spot + Vec3(300, 0, 0));
}

Ref<RaidBoss> Twins::_launch(const Galleon& galleon, const Vec3& at) {
    auto model = RaidModels::hull("fb_galleon", 45, galleon.color);
    model->add<Glare>(galleon.color, 200); // they share a hull, and have to be told apart from afar
    return spawn_boss("veil_hierarch",
                      {.name = strf("%s, Freebooter Galleon", galleon.name),
                       .cls = "Freebooter Flagship",
                       .hp = hp_for(85),
                       .speed = 26,
                       .radius = 45,
                       .resist = 0.3,
                       .accent = galleon.color,
                       .tag = std::string(galleon.tag)},
                      std::move(model), at);
}

void Twins::update(double delta) {
    for (RaidBoss* galleon : {morrow.get(), vesper.get()}) {
        if (!alive(galleon)) continue;
        main_attack(galleon, galleon == morrow ? "main_morrow" : "main_vesper", 3, GUNS, galleon->accent);
        chase(galleon, fixate(*galleon), 250);
    }
    _share_shields(delta);
    if (alive(morrow)) _aim_lance();
    if (alive(vesper)) {
        _drain_near();
        _send_mines();
    }
    _hunt(delta);
    if (alive(morrow) && alive(vesper) && every("swap", 55, 60)) _swap_places();
    _mourn(delta);
    phase = _phase_line();
}

// ---- the shield link

bool Twins::_linked() const {
    return alive(morrow) && alive(vesper) &&
           distance(morrow->position(), vesper->position()) < LINK_RANGE + morrow->radius + vesper->radius;
}

void Twins::_share_shields(double delta) {
    const bool linked = _linked();
    for (RaidBoss* galleon : {morrow.get(), vesper.get()})
        if (alive(galleon)) galleon->dmg_mult = linked ? 0.2 : 1;
    _show_link(linked);
    if (!linked) return;
    // A link implies that both live, so neither needs a test here.
    if (every("bondheal", 1, 0))
        for (RaidBoss* galleon : {morrow.get(), vesper.get()}) galleon->heal_frac(0.008);
    // Counts linked seconds only and starts at 0: the first linked tick warns, and then one comes
    // after every 8 seconds of link.
    _note_in -= delta;
    if (_note_in > 0) return;
    _note_in = 8;
    warn("SHIELD LINK", "The galleons share shields within 15 km (80% less damage, repairing): pull them apart!",
         C_LINK);
}

void Twins::_show_link(bool on) {
    if (on && !_link) _link = Effects::persistent_beam(&game->star_system.world, *morrow, *vesper, C_LINK, 4);
    if (!on && _link) _link->remove();
}

// ---- what each of them does

void Twins::_aim_lance() {
    if (!every("lance", 16, 9)) return;
    const Ship* victim = random_member();
    if (!victim) return;
    // Without a follow target the line keeps the place and direction of this moment, so the aimed
    // ship has 4 seconds to leave it.
    zone(ZoneShape::LINE, {.at = morrow->position(),
                           .dir = victim->position() - morrow->position(),
                           .r = 90,
                           .r2 = 4500,
                           .t = 4,
                           .pct = 0.4,
                           .col = MORROW.color,
                           .src = morrow});
    warn("Rail Lance", strf("Morrow's spinal rail aims at %s: step out of the line.", raids->member_name(*victim)),
         MORROW.color, 3);
}

void Twins::_drain_near() {
    if (!every("nightfall", 2, 2)) return;
    static constexpr double REACH = 900;
    for (Ship* ship : members())
        if (distance(ship->position(), vesper->position()) <= REACH) drain(*ship, 0.08);
}

void Twins::_send_mines() {
    if (!every("orbs", 20, 12)) return;
    for (int i = 0; i < 2; ++i) {
        Ship* prey = random_member();
        if (!prey) return;
        const double x = dice().range(-80, 80), z = dice().range(-80, 80);
        RaidBoss& mine = spawn_add("veil_hierarch",
                                   {.name = "Leech Mine",
                                    .cls = "Leech Mine",
                                    .hp = hp_for(3),
                                    .speed = 20,
                                    .radius = 10,
                                    .resist = 0,
                                    .accent = C_LEECH},
                                   RaidModels::drone(10, C_LEECH), vesper->position() + Vec3(x, 30, z));
        _mines.push_back({mine, prey, 25});
    }
}

void Twins::_hunt(double delta) {
    static constexpr double TOUCH = 60; // from the prey's hull
    // Dead mines go first, so the loop can use mine.ship freely. One that bursts in the loop keeps
    // its entry until the next tick, which is why plan and bars test alive themselves.
    std::erase_if(_mines, [](const Mine& mine) { return !alive(mine.ship); });
    for (Mine& mine : _mines) {
        mine.life -= delta;
        if (!alive(mine.prey)) mine.prey = random_member();
        chase(mine.ship, mine.prey, 0);
        const bool there =
            mine.prey && distance(mine.ship->position(), mine.prey->position()) <= TOUCH + mine.prey->radius;
        if (there || mine.life <= 0) _burst(*mine.ship);
    }
}

// Hits every member within 200 of the mine's centre plus the ship's own radius, not just the prey.
// A mine that is shot down never gets here.
void Twins::_burst(RaidBoss& mine) {
    static constexpr double REACH = 200;
    for (Ship* ship : members()) {
        if (distance(ship->position(), mine.position()) > REACH + ship->radius) continue;
        hit(ship, 0.3, &mine, DamageProfile{.em = 1});
        drain(*ship, 0.3);
    }
    Aoe::shockwave_fx(&game->star_system.world, mine.position(), REACH, C_LEECH, 0.5);
    vanish(mine);
}

// Each turns on the ships that it finds in its new place, and they on it: flying back, the two would meet and link.
void Twins::_swap_places() {
    warn("Jump Swap", "The galleons micro-jump past each other. Keep them apart!", C_LINK, 3);
    const Vec3 place = morrow->position();
    morrow->set_position(vesper->position());
    vesper->set_position(place);
    std::swap(morrow->threat, vesper->threat);
    // The teams stay where they are and take over the galleon that lands with them: flipping this
    // makes _galleon_of follow.
    _swapped = !_swapped;
    for (const RaidBoss* galleon : {morrow.get(), vesper.get()})
        Aoe::shockwave_fx(&game->star_system.world, galleon->position(), 150, C_LINK, 0.5);
}

// ---- one of them dies

void Twins::boss_died(RaidBoss& boss) {
    // Mines are spawned without a tag and end here.
    if (boss.tag.empty()) return;
    const bool was_morrow = boss.tag == MORROW.tag;
    const bool alone = alive(was_morrow ? vesper : morrow);
    // The first death starts the countdown. If the other is dead too, _fallen becomes null and
    // _mourn brings nobody back.
    _fallen = !alone ? nullptr : was_morrow ? &MORROW : &VESPER;
    if (!alone) return;
    _grief = GRIEF;
    warn(strf("%s falls", _fallen->name), "Kill the other twin within 15 s!", C_CHANCE);
}

void Twins::_mourn(double delta) {
    if (!_fallen) return;
    _grief -= delta;
    if (_grief > 0) return;
    const bool was_morrow = _fallen == &MORROW;
    // The survivor can be used untested: had it died as well, boss_died would have cleared
    // _fallen.
    const RaidBoss& survivor = was_morrow ? *vesper : *morrow;
    // At 400 beside the survivor the pair is inside the link range again at once. _launch builds a
    // fresh ship, so its health is cut to 40% afterwards.
    const Ref<RaidBoss> back = _launch(*_fallen, survivor.position() + Vec3(400, 0, 0));
    back->set_hp_frac(0.4);
    (was_morrow ? morrow : vesper) = back;
    _fallen = nullptr;
    warn("Recrewed", "The other galleon is back in the fight at 40%. Kill them together!", {1.0, 0.4, 0.3});
}

// ---- orders and what the player reads

RaidBoss* Twins::_galleon_of(int team) const {
    RaidBoss *own = morrow, *other = vesper;
    // Team 1 has Morrow until a swap. For team 2 before it, false == false exchanges the two and
    // gives Vesper; for team 1 after it, true == true does the same. A team whose own galleon is
    // dead gets the other.
    if ((team == 1) == _swapped) std::swap(own, other);
    return alive(own) ? own : other;
}

Vec3 Twins::holding_point(const Vec3& spot, int team, const Vec3& own, const Vec3& other, int index) {
    static constexpr double FROM_SPOT = 1400; // twice that keeps the link from forming
    const Vec3 away(own.x - other.x, 0, own.z - other.z);
    // Each team pulls straight away from the other galleon, on the level. Within 50 that direction
    // means little, so team 1 takes -x and the other +x, the sides on which setup places Morrow
    // and Vesper.
    const Vec3 side = length(away) > 50 ? normalized(away) : Vec3(team == 1 ? -1 : 1, 0, 0);
    // Two opposite points lie 2800 apart, beyond the 1590 of the link. The index spreads members
    // over -90, -30, 30 and 90, and index 4 is back at -90.
    return spot + side * FROM_SPOT + Vec3(0, 0, index % 4 * 60 - 90);
}

void Twins::plan(RaidPost& post, Ship& ship, int index) {
    const int team = raids->team_of(ship, 2);
    RaidBoss* own = _galleon_of(team);
    post.target = own;
    if (alive(morrow) && alive(vesper)) {
        const RaidBoss& other = own == morrow ? *vesper : *morrow;
        post.pos = holding_point(spot, team, own->position(), other.position(), index);
    }
    static constexpr double FLIGHT = 300;
    // Comes last so that a mine on this ship's heels overrides the galleon: shoot it and fly 300
    // straight away from it. With two of them the later entry wins.
    for (const Mine& mine : _mines) {
        if (mine.prey != &ship || !alive(mine.ship)) continue;
        post.target = mine.ship;
        post.pos = ship.position() + normalized(ship.position() - mine.ship->position()) * FLIGHT;
    }
}

std::string Twins::_phase_line() const {
    if (_fallen)
        return strf("%s is beaming its twin's crew aboard: kill it within %ds or the twin is back",
                    _fallen == &MORROW ? VESPER.name : MORROW.name, std::ceil(_grief));
    if (!alive(morrow) || !alive(vesper)) return phase;
    std::string line =
        _linked() ? "Shield link: 80% less damage. Pull them apart!" : "Kill both galleons within 15 s of each other.";
    if (!ok(game->player)) return line;
    const int team = raids->team_of(*game->player, 2);
    return line + strf("  You: team %d (%s).", team, _galleon_of(team) == morrow ? MORROW.name : VESPER.name);
}

std::vector<BossBar> Twins::bars() const {
    auto rows = Fight::bars();
    for (const Mine& mine : _mines)
        if (alive(mine.ship))
            rows.push_back({mine.ship->display_name, mine.ship->hp_frac(), {0.7, 0.55, 1.0}, C_LEECH});
    return rows;
}

// The beam hangs in the world, not on a galleon, so it has to be taken away here.
void Twins::extra_cleanup() { _show_link(false); }

} // namespace kt
