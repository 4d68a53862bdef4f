/*
 * Alternates between a shield that lets no damage through and 40 seconds in the open. _raise
 * spawns three generators and sets the station's damage multiplier to 0; _tick_shield opens the
 * shield when the list of generators is empty and raises it again when down_t runs out. The
 * multiplier itself is the state: is_immune tells which half of the cycle is running. The lockdown
 * runs beside it on its own clock.
 */
#include "game/raids/warden.h"

#include "engine/base/counted.h"
#include "engine/base/random.h"
#include "engine/base/text.h"
#include "game/raids/boss_light.h"
#include "game/raids/raid_data.h"
#include "game/raids/raid_models.h"

namespace kt {

static constexpr double OPEN = 40; // seconds without a shield
static constexpr Color C_AEGIS{0.4, 0.7, 1.0};
static const SurfaceShader DOME("aegis.glsl", Blend::ADD);

void Warden::setup() {
    name = RaidData::fight_name("warden");
    prof = {.thermal = 0.4, .kinetic = 0.6};
    enrage_at = 480;
    spawn_boss("syn_overlord",
               {.name = name,
                .cls = "Pirate Vault Station",
                .hp = hp_for(170),
                .speed = 5,
                .radius = 55,
                .resist = 0.3,
                .accent = {1.0, 0.4, 0.25}},
               RaidModels::station(55, {1.0, 0.35, 0.2}), spot);
    // After spawn_boss, since _raise works on main.
    _raise();
}

void Warden::update(double delta) {
    main_attack(main, "rail", 3, GUNS, {1.0, 0.45, 0.3});
    chase(main, fixate(*main), 400);
    _tick_shield(delta);
    if (every("lockdown", 28, 18)) _lock_down();
}

// ---- the shield

void Warden::_raise() {
    const BossSpec generator{.name = "Aegis Generator",
                             .cls = "Shield Generator",
                             .hp = hp_for(10),
                             .speed = 0,
                             .radius = 18,
                             .resist = 0.1,
                             .accent = C_AEGIS};
    // The generators stand a third of a turn apart, each with a random shift, 700 from the
    // station.
    for (int i = 0; i < 3; ++i) {
        const double angle = i * TAU / 3 + dice().real();
        pylons.emplace_back(spawn_add("syn_overlord", generator, RaidModels::pylon(18, C_AEGIS),
                                      main->position() + on_circle(angle, 700)));
    }
    main->dmg_mult = 0;
    _dome = main->add<Shell>(DOME, C_AEGIS, 190);
    warn("Aegis shield up", "Destroy the three aegis generators.", C_AEGIS, 4);
}

void Warden::_tick_shield(double delta) {
    // The dead go first, so an empty list means that the last generator fell.
    drop_dead(pylons);
    for (RaidBoss* generator : live(pylons))
        if (every("link", 1, 0, generator)) beam(generator, main, C_AEGIS, 1.5, 0.9);
    _feed_dome();

    if (main->is_immune() && pylons.empty()) {
        main->dmg_mult = 1;
        down_t = OPEN;
        // Emptying _dome along with the burst keeps _feed_dome off a shell that is on its way out.
        std::exchange(_dome, nullptr)->burst();
        warn("Aegis down!", "40 seconds to hurt the vault.", C_CHANCE, 3);
    } else if (!main->is_immune()) {
        down_t -= delta;
        // _raise makes the station immune again, so this branch rests until the next opening, and
        // the phase line below already counts the new generators.
        if (down_t <= 0) _raise();
    }
    phase = main->is_immune() ? strf("Aegis shield up: %s left", counted(pylons.size(), "generator"))
                              : strf("Shield down: %ds", std::ceil(down_t));
}

// The shield as one sees it: bright where the generators' beams arrive.
void Warden::_feed_dome() {
    static constexpr std::string_view FEEDS[] = {"feed_0", "feed_1", "feed_2"};
    if (!_dome) return;
    // One slot for each of the three generators of _raise. When one falls the later ones move up,
    // and the freed slot gets a zero vector.
    for (size_t i = 0; i < std::size(FEEDS); ++i)
        _dome->set(FEEDS[i], i < pylons.size() ? normalized(pylons[i]->position() - main->position()) : Vec3(0));
}

// ---- the lockdown

void Warden::_lock_down() {
    static constexpr double REACH = 6000;
    static constexpr double HELD = 8; // seconds
    warn("LOCKDOWN", "The vault's scramblers and webs lock you down: fly out of the artillery marks!", {1.0, 0.35, 0.3},
         5);
    const SourceKey key("raid_lock");
    for (Ship* ship : members()) {
        if (distance(ship->position(), main->position()) > REACH) continue;
        ship->apply_ewar(EwarEffect::SCRAM, key, 2, HELD, main);
        ship->apply_ewar(EwarEffect::WEB, key, 0.5, HELD, main);
        // The mark stays where the ship is now and bursts after 6 seconds, while the hold lasts 8,
        // so the way out has to be flown under it. With no src given, the zone takes main as the
        // source of the hit.
        zone(ZoneShape::SPHERE, {.at = ship->position(), .r = 150, .t = 6, .pct = 0.35, .col = {1.0, 0.3, 0.2}});
    }
}

// ---- the group

void Warden::plan(RaidPost& post, Ship&, int index) { share_out(post, pylons, index); }

std::vector<BossBar> Warden::bars() const {
    auto rows = Fight::bars();
    add_bars(rows, pylons, {0.6, 0.85, 1.0}, C_AEGIS);
    return rows;
}

} // namespace kt
