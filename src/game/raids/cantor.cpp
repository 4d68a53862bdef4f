#include "game/raids/cantor.h"

#include "engine/base/counted.h"
#include "engine/base/text.h"
#include "game/game.h"
#include "game/raids/boss_light.h"
#include "game/raids/raid_data.h"
#include "game/raids/raid_models.h"
#include "game/raids/raids.h"
#include "game/star_system.h"
#include "sim/aoe.h"

namespace kt {

static constexpr double HYMN_R = 300; // from the marked ship; who is nearer takes a share
static constexpr double HYMN_LASTS = 6; // seconds until it strikes
static constexpr Color C_CATHEDRAL{1.0, 0.85, 0.45}, C_HYMN{1.0, 0.9, 0.5}, C_CHOIR{0.6, 1.0, 0.7};

void Cantor::setup() {
    name = RaidData::fight_name("cantor");
    prof = {.em = 0.6, .thermal = 0.4};
    enrage_at = 480;
    spawn_boss("veil_hierarch",
               {.name = name,
                .cls = "Cathedral Battleship",
                .hp = hp_for(180),
                .speed = 5,
                .radius = 55,
                .resist = 0.3,
                .accent = C_CATHEDRAL},
               RaidModels::hull("veil_exarch", 55, {1.0, 0.85, 0.4}), spot)
        .add<Glare>(C_CATHEDRAL, 350);
    _choir();
}

void Cantor::update(double delta) {
    main_attack(main, "beam", 3, GUNS, C_CATHEDRAL);
    chase(main, fixate(*main), 350);
    _sing();
    if (every("censure", 15, 9)) _censure();

    if (hymn_t < 0) {
        phase = strf("%s repairing the cathedral", counted(choir.size(), "choir frigate"));
        if (every("hymn", 22, 12)) _begin_hymn();
        return;
    }
    hymn_t -= delta;
    if (hymn_t <= 0) return _end_hymn();
    if (alive(marked)) _rose->face(main->position(), marked->position());
    phase = strf("Hymn of Unity in %ds: stack!", std::ceil(hymn_t));
}

// ---- the choir

// Each singer's place beside the cathedral; they wheel around it.
Vec3 Cantor::_stall(size_t singer, size_t singers) const {
    const double angle = 0.25 * t + TAU * static_cast<double>(singer) / static_cast<double>(singers);
    return main->position() + on_circle(angle, 350) + 105.0 * UP;
}

void Cantor::_choir() {
    static constexpr size_t VOICES = 3;
    drop_dead(choir);
    if (choir.size() >= VOICES) return;
    const BossSpec frigate{.name = "Choir Frigate",
                           .cls = "Logistics Frigate",
                           .hp = hp_for(8),
                           .speed = 0,
                           .radius = 14,
                           .resist = 0.1,
                           .accent = C_CHOIR};
    while (choir.size() < VOICES)
        choir.emplace_back(spawn_add("veil_hierarch", frigate, RaidModels::hull("veil_acolyte", 14, C_CHOIR),
                                     _stall(choir.size(), VOICES)));
    warn("The choir sings", "Choir frigates keep the cathedral repaired: kill them.", C_CHOIR, 3);
}

void Cantor::_sing() {
    if (every("choir", 50)) _choir();
    drop_dead(choir);
    for (size_t i = 0; i < choir.size(); ++i) {
        choir[i]->set_position(_stall(i, choir.size()));
        choir[i]->look_at(main->position());
    }
    if (choir.empty() || !every("heal", 1, 0)) return;
    main->heal_frac(0.005 * static_cast<double>(choir.size()));
    for (RaidBoss* singer : live(choir)) beam(singer, main, {0.5, 1.0, 0.6}, 1.2, 0.8);
}

// ---- what it does to the group

void Cantor::_censure() {
    Ship* ship = random_member();
    if (!ship) return;
    ship->apply_ewar(EwarEffect::DAMP, SourceKey("raid_censure"), 0.5, 8, main);
    drain(*ship, 0.4);
    beam(main, ship, {0.7, 0.6, 1.0}, 2, 0.6);
}

void Cantor::_begin_hymn() {
    marked = random_member();
    if (!marked) return;
    hymn_t = HYMN_LASTS;
    warn("HYMN OF UNITY",
         strf("Everyone stack on %s! The hymn's damage is split between ships within 3 km.",
              raids->member_name(*marked)),
         C_HYMN, HYMN_LASTS);
    _rose = game->star_system.world.add<RoseWindow>(C_HYMN);
    nodes.emplace_back(*_rose);
    zone(ZoneShape::SPHERE, {.follow = marked, .r = HYMN_R, .t = HYMN_LASTS, .pct = 0, .col = C_HYMN});
}

void Cantor::_end_hymn() {
    hymn_t = -1;
    std::exchange(_rose, nullptr)->flare();
    const Ref<Ship> struck = std::exchange(marked, nullptr);
    if (!alive(struck)) return;
    std::vector<Ship*> together = members();
    std::erase_if(together, [&](const Ship* ship) {
        return distance(ship->position(), struck->position()) > HYMN_R + ship->radius;
    });
    beam(main, struck, C_HYMN, 12, 0.9);
    Aoe::shockwave_fx(&game->star_system.world, struck->position(), HYMN_R, C_HYMN);
    for (Ship* ship : together) hit(ship, 1.2 / static_cast<double>(together.size()), main, DamageProfile{.em = 1});
}

// ---- the group

// Everybody's place before the cathedral: within reach of short guns, and so close together that the hymn finds all at once.
// Its six seconds are too short to come from far.
Vec3 Cantor::_gathering(int index) const {
    static constexpr double BEFORE = 425, AROUND = 110; // eight capital ships have room on such a circle
    const Vec3 way = centroid(members()) - main->position();
    return main->position() + normalized(way) * BEFORE + on_circle(TAU * index / 8, AROUND);
}

void Cantor::plan(RaidPost& post, Ship&, int index) {
    // The choir first: it heals the cathedral as fast as that is hurt. Two at a time, so that soon fewer sing.
    if (const auto singers = live(choir); !singers.empty())
        post.target = singers[index % std::min<size_t>(singers.size(), 2)];
    post.pos = _gathering(index);
    if (hymn_t < 0 || !alive(marked)) return;
    post.prio = 2;
    post.pos = marked->position(); // the marked ship itself waits for the others
}

std::vector<BossBar> Cantor::bars() const {
    auto rows = Fight::bars();
    add_bars(rows, choir, {0.7, 1.0, 0.75}, {0.5, 1.0, 0.6});
    return rows;
}

} // namespace kt
