/*
 * Runs a boss fight whose mode hangs on heat_t. While it is below 0, the boss hunts, burns and
 * brands. At two hit point floors _overheat() spawns barges and sets heat_t, and update() then
 * also calls _boil() each frame, until _settle() ends the mode because the barges are gone or the
 * time is up. The other attacks go on meanwhile. The pylons list feeds the healing, the vent, the
 * bars and the group's targets, and branded tells plan() whom to keep apart from the rest.
 */
#include "game/raids/ignis.h"

#include "engine/base/counted.h"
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

static constexpr Color C_PYRE{1.0, 0.45, 0.1}, C_COOLANT{0.4, 0.8, 1.0};
// The OVERHEAT warning spells out these 40 s as plain text, so a change here has to be made there
// too.
static constexpr double BOILS = 40; // seconds until the reactor is vented
static constexpr double TORPEDO_R = 320; // around its target

void Ignis::setup() {
    name = RaidData::fight_name("ignis");
    prof = {.em = 0.2, .thermal = 0.8};
    // No hit takes the boss past a floor at once, so even a huge one can't skip the first
    // overheat.
    floors = {{0.66, [this] { _overheat(); }}, {0.33, [this] { _overheat(); }}};
    spawn_boss("syn_overlord",
               {.name = name,
                .cls = "Pirate Dreadnought",
                .hp = hp_for(170),
                .speed = 6,
                .radius = 60,
                .resist = 0.35,
                .accent = C_PYRE},
               RaidModels::hull("syn_juggernaut", 60, C_PYRE), spot)
        .add<Glare>(C_PYRE, 350);
}

void Ignis::update(double delta) {
    _burn();
    chase(main, fixate(*main), 300);
    if (every("brand", 18, 10)) _brand();
    if (every("magma", 12, 6)) _pour_napalm();
    if (heat_t >= 0)
        _boil(delta);
    else
        phase = "Torpedo-locked ships fly away from the group. Stay out of the napalm.";
}

void Ignis::_burn() {
    Ship* ship = main_attack(main, "heat", 3, GUNS, C_FIRE);
    if (alive(ship))
        ship->apply_corrosion(SourceKey("ignis"), 0.0015 * ship->max_armor * dmg_scale, 10, 12, {.thermal = 1}, main);
}

// Both pools stay where their ship was at that moment. If the two picks are the same ship, they
// lie on top of each other.
void Ignis::_pour_napalm() {
    for (const Ship* ship : {fixate(*main), random_member()})
        if (ship)
            zone(ZoneShape::SPHERE,
                 {.at = ship->position(), .r = 150, .t = 20, .dps = 0.06, .hazard = true, .col = {1.0, 0.3, 0.05}});
}

// ---- the torpedo

// The ship that it hunts already is spared, unless there is no other.
void Ignis::_brand() {
    branded = members().size() > 1 ? random_member({fixate(*main)}) : random_member();
    if (!branded) return;
    warn(strf("TORPEDO LOCK on %s", raids->member_name(*branded)),
         "A siege torpedo is homing on that ship: fly away from the group! It hits in 7 s.", {1.0, 0.4, 0.1}, 5);
    // The burst spares its target through exclude, so the target gets its own 0.1 here against 0.4
    // for the ships around it. Emptying branded in the same step ends the orders of _keep_apart().
    const auto strike = [this] { hit(std::exchange(branded, nullptr), 0.1, main); };
    zone(ZoneShape::SPHERE, {.follow = branded,
                             .r = TORPEDO_R,
                             .t = 7,
                             .pct = 0.4,
                             .col = {1.0, 0.35, 0.05},
                             .exclude = branded,
                             .on_burst = strike});
}

// ---- the reactor

void Ignis::_overheat() {
    // At a gdps of 150 a barge has 150 * 9 * 0.5 = 675 hit points. All four take the group about
    // 36 s before resistance, just within the 40 s.
    const BossSpec barge{.name = "Coolant Barge",
                         .cls = "Coolant Barge",
                         .hp = hp_for(9),
                         .speed = 0,
                         .radius = 18,
                         .resist = 0.1,
                         .accent = C_COOLANT};
    for (int i = 0; i < 4; ++i)
        pylons.emplace_back(spawn_add("syn_overlord", barge, RaidModels::hull("syn_marauder", 18, C_COOLANT),
                                      main->position() + on_circle(0.4 + i * TAU / 4, 650)));
    main->dmg_mult = 0;
    heat_t = BOILS;
    if (!_fire) _fire = main->add<ReactorFire>(C_PYRE);
    warn("OVERHEAT", "Ignis seals its armor: destroy the four coolant barges within 40 s or it vents its reactor.",
         C_COOLANT, 5);
}

void Ignis::_boil(double delta) {
    drop_dead(pylons);
    heat_t -= delta;
    if (every("cool", 1, 0))
        for (RaidBoss* barge : live(pylons)) {
            beam(barge, main, C_COOLANT, 1.5, 0.9);
            main->heal_frac(0.004);
        }
    // This relies on drop_dead() above: a barge shot since the last frame has already left the
    // list, so the last kill ends the overheat at once.
    if (heat_t <= 0 || pylons.empty()) return _settle();
    _fire->burn(1 - heat_t / BOILS);
    phase = strf("REACTOR OVERHEAT: %s, vents in %ds", counted(pylons.size(), "coolant barge"), std::ceil(heat_t));
}

void Ignis::_settle() {
    if (pylons.empty())
        warn("Ignis cools down", "Its armor shutters are open again.", C_CHANCE, 3);
    else
        _vent();
    // Has to come before heat_t is reset, as it reads how far the fire had got: with 10 s left
    // that is 0.75. Emptying _fire lets the next overheat add a new one.
    std::exchange(_fire, nullptr)->cool(1 - heat_t / BOILS);
    heat_t = -1;
    main->dmg_mult = 1;
}

void Ignis::_vent() {
    const auto left = live(pylons);
    warn("VENT",
         strf("%s left: the dreadnought vents its reactor over the whole grid.", counted(left.size(), "coolant barge")),
         {1.0, 0.3, 0.1}, 4);
    Aoe::shockwave_fx(&game->star_system.world, main->position(), 4000, {1.0, 0.4, 0.1}, 1.2);
    Effects::explosion(&game->star_system.world, main->position(), 250);
    // No distance is checked, so flying off doesn't help. Each barge left costs 0.2: with three it
    // is 0.6 of a ship's hit points before resistances.
    for (Ship* ship : members()) hit(ship, 0.2 * static_cast<double>(left.size()), main);
    for (RaidBoss* barge : left) vanish(*barge);
    pylons.clear();
}

// ---- the group

void Ignis::plan(RaidPost& post, Ship& ship, int index) {
    share_out(post, pylons, index);
    if (alive(branded)) _keep_apart(post, ship);
}

void Ignis::_keep_apart(RaidPost& post, const Ship& ship) const {
    static constexpr double ALONE = 900, FLIGHT = 600; // from the middle of the others, and how far it flies at a time
    // Others are sent off within 420 plus their radius, and to 520, so they end up well outside
    // the blast instead of on its edge.
    static constexpr double NEAR = TORPEDO_R + 100, CLEAR = TORPEDO_R + 200; // for the others
    const auto away_from = [&ship](const Vec3& place, const Vec3& otherwise) {
        const Vec3 way = ship.position() - place;
        return length(way) < 1 ? otherwise : normalized(way);
    };
    if (branded == &ship) {
        std::vector<Ship*> others = members();
        std::erase(others, &ship);
        const Vec3 middle = centroid(others);
        // The order is renewed from where the ship is now: at 400 from the middle it is sent to
        // 1000. Beyond 900 it keeps the place it had been given, if any.
        if (distance(ship.position(), middle) < ALONE)
            post.pos = ship.position() + away_from(middle, {1, 0, 0}) * FLIGHT;
        post.prio = 2;
    } else if (distance(ship.position(), branded->position()) < NEAR + ship.radius) {
        post.pos = branded->position() + away_from(branded->position(), {0, 0, 1}) * CLEAR;
        post.prio = 2;
    }
}

std::vector<BossBar> Ignis::bars() const {
    auto rows = Fight::bars();
    add_bars(rows, pylons, {0.6, 0.9, 1.0}, C_COOLANT);
    return rows;
}

} // namespace kt
