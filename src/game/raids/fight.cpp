/*
 * Runs what raid fights have in common: ships, zones, timers, damage and the orders for pilots.
 * start fills the shared state and calls setup, where a fight spawns its ships; tick then advances
 * the clock and calls update, where it acts through helpers such as every, hit and zone. Damage
 * comes back through on_boss_hit and on_boss_died, which queue phases and end the fight. post_for
 * asks plan for a ship's orders and adds the common rules, and cleanup removes what was spawned.
 */
#include "game/raids/fight.h"

#include "engine/base/random.h"
#include "engine/base/text.h"
#include "game/game.h"
#include "game/pirates.h"
#include "game/raids/raids.h"
#include "game/raids/wingman.h"
#include "game/ships.h"
#include "game/star_system.h"
#include "sim/effects.h"
#include "sim/helm.h"
#include "sim/mesh_gen.h"

namespace kt {

Fight::Fight() = default;
Fight::~Fight() = default;

// ---- the raid's side of it

void Fight::start(Raids& manager) {
    // The order matters: group_dps reads the members through `raids`, and setup may use all that
    // is set here. `gdps` is measured once, at the start.
    raids = &manager;
    game = &manager.game;
    spot = raids->arena_data.spot;
    gdps = group_dps();
    setup();
}

void Fight::tick(double delta) {
    if (done) return;
    t += delta;
    // Phases queued by on_boss_hit run here, on a later tick and outside the handling of damage.
    // The list is swapped out first, so a phase that causes another one queues it for the next
    // tick.
    for (const auto& phase : std::exchange(_due, {})) phase();
    if (!enraged && t >= enrage_at) _enrage();
    _push_ships(delta);
    for (size_t i = 0; i < zones.size(); ++i) // a burst may bring new ones
        if (const Ref<Zone> zone = zones[i]) zone->step(delta);
    std::erase_if(zones, [](const Ref<Zone>& zone) { return !zone; });
    _turn_rings(delta);
    update(delta);
}

void Fight::_enrage() {
    enraged = true;
    dmg_scale = 3;
    // Periods shrink to 0.6, so 15 seconds become 9; a fight already faster keeps its pace. Timers
    // already running finish first, since every applies the pace when it sets the next time.
    pace = std::min(pace, 0.6);
    warn("ENRAGED", strf("%s has run out of patience: everything hits three times as hard.", name), {1.0, 0.2, 0.15},
         6);
}

void Fight::_push_ships(double delta) {
    // Goes backwards so that erasing one does not skip another. For a ship in warp the push runs
    // out without moving it.
    for (size_t i = _pushes.size(); i-- > 0;) {
        Push& push = _pushes[i];
        push.left -= delta;
        if (ok(push.ship) && !push.ship->is_warping())
            push.ship->set_position(push.ship->position() + push.velocity * delta);
        if (push.left <= 0) _pushes.erase(_pushes.begin() + static_cast<ptrdiff_t>(i));
    }
}

void Fight::_turn_rings(double delta) {
    static constexpr double RATE = 0.8; // radians a second
    const auto turn = [delta](const Ship* ship) {
        if (!ok(ship) || !ship->model) return;
        for (Node3D* ring : ship->model->marked(ModelMeta::RING))
            ring->set_orientation(glm::angleAxis(RATE * delta, UP) * ring->orientation());
    };
    for (const auto& boss : bosses) turn(boss);
    for (const auto& add : adds) turn(add);
}

void Fight::cleanup() {
    done = true;
    for (const auto& boss : bosses)
        if (alive(boss)) boss->remove_quietly();
    for (const auto& add : adds)
        if (alive(add)) add->remove_quietly();
    for (const auto& zone : zones)
        if (zone) zone->free_later();
    for (const auto& node : nodes)
        if (node) node->free_later();
    bosses.clear();
    adds.clear();
    zones.clear();
    nodes.clear();
    _pushes.clear();
    extra_cleanup();
}

void Fight::dev_skip() {
    for (Ship* add : live(adds)) add->take_damage({1e12});
    if (!alive(main)) return;
    // Lifts any immunity for this one blow of a fifth of the boss's total.
    const double shielded = std::exchange(main->dmg_mult, 1);
    main->take_damage({0.2 * main->hp_total()});
    if (alive(main)) main->dmg_mult = shielded;
}

// ---- orders

RaidPost Fight::post_for(Ship& ship, int index) {
    RaidPost post;
    if (alive(main) && main->dmg_mult > 0) post.target = main;
    plan(post, ship, index);
    // With priority 2 plan has the last word on the place. Below that a mender goes to its patient
    // if plan named no place, and a danger zone overrides both.
    if (post.prio < 2) {
        if (!post.pos) post.pos = _beside_patient(ship, index);
        if (const auto way_out = _dodge(ship)) post.pos = way_out;
    }
    if (!raids->is_enemy(post.target)) post.target = raids->nearest_enemy(ship.position(), SIGHT);
    return post;
}

void Fight::share_out(RaidPost& post, const std::vector<Ref<RaidBoss>>& ships, int index) {
    if (const auto targets = live(ships); !targets.empty()) post.target = targets[index % targets.size()];
}

Zone* Fight::danger(const Ship& ship, double margin) const {
    // Skips zones that do no harm, such as a marker with `pct` 0 and no hazard. The first match
    // wins, not the nearest.
    for (const auto& zone : zones)
        if (zone && zone->avoid && zone->exclude != &ship && (zone->hazard || zone->pct > 0) &&
            zone->area().contains(ship.position(), ship.radius + margin))
            return zone;
    return nullptr;
}

bool Fight::is_mender(const Ship& ship) {
    if (const auto* ally = ship.as<Wingman>()) return ally->is_healer();
    return ship.is_player && ship.has_module({ModuleKind::REMOTE}) && !ship.has_module({ModuleKind::WEAPON});
}

// Menders stay close to whom the boss attacks: their repairers reach less far than guns.
std::optional<Vec3> Fight::_beside_patient(const Ship& ship, int index) const {
    static constexpr double APART = 200; // between the surfaces: what is aimed at one spares the other
    if (!is_mender(ship) || !alive(main)) return {};
    const Ship* patient = fixate(*main);
    if (!patient || patient == &ship) return {};
    // 1.7 radians per index spread the menders around the patient. With radii of 50 and 30 the
    // distance is 280.
    return patient->position() + on_circle(1.7 * index, APART + patient->radius + ship.radius);
}

std::optional<Vec3> Fight::_dodge(const Ship& ship) const {
    Zone* zone = danger(ship, CLEARANCE);
    if (!zone) return {};
    Vec3 way = zone->area().exit_point(ship.position(), ship.radius + CLEARANCE) - ship.position();
    if (alive(main) && zone->area().shape == ZoneShape::SPHERE) {
        // Past the boss, not into it: a heavy ship would be long in coming back.
        const Vec3 to_boss = normalized(main->position() - ship.position());
        // Takes out the part that leads towards the boss and keeps the length: with the boss along
        // x, (30, 40, 0) becomes (0, 50, 0). A way that leads straight at it has nothing left
        // aside and gets any perpendicular.
        const double nearer = glm::dot(way, to_boss);
        const Vec3 aside = way - to_boss * nearer;
        if (nearer > 0) way = (length(aside) > 1 ? normalized(aside) : any_perpendicular(to_boss)) * length(way);
    }
    // Ships stop where they are sent. Sent three times as far, none brakes before it is out, and it is worth a drive.
    return ship.position() + way * 3.0;
}

std::vector<BossBar> Fight::bars() const {
    std::vector<BossBar> rows;
    for (const RaidBoss* boss : live(bosses))
        rows.push_back(
            {boss->display_name, boss->hp_frac(), boss->accent.lerp({1, 1, 1}, 0.4), boss->accent, boss->is_immune()});
    return rows;
}

void Fight::add_bars(std::vector<BossBar>& rows, const std::vector<Ref<RaidBoss>>& ships, const Color& name,
                     const Color& bar) {
    for (const RaidBoss* ship : live(ships)) rows.push_back({ship->display_name, ship->hp_frac(), name, bar});
}

// ---- its ships

double Fight::on_boss_hit(RaidBoss& boss, double amount) {
    // Returns how much of the blow gets through. With a total of 1000, a floor at 0.5 and 600
    // left, a blow of 250 is cut to 100 and the phase is queued. One floor is tested per blow, the
    // front one, so `floors` must go from high shares to low.
    if (main != &boss || floors.empty()) return amount;
    const double now = boss.shield + boss.armor + boss.hull, floor = floors.front().share * boss.hp_total();
    if (now - amount >= floor) return amount;
    _due.push_back(std::move(floors.front().phase));
    floors.erase(floors.begin());
    return std::max(0.0, now - floor);
}

void Fight::on_boss_died(RaidBoss& boss) {
    std::erase(bosses, Ref<RaidBoss>(boss));
    std::erase(adds, Ref<Ship>(boss));
    // The lists are already without the boss here, and `done` is decided afterwards: a boss
    // spawned in boss_died keeps the fight going. Adds do not.
    boss_died(boss);
    if (live(bosses).empty()) done = true;
}

RaidBoss& Fight::_spawn(HullRef hull, const BossSpec& spec, std::unique_ptr<Node3D> model, const Vec3& at) {
    auto& boss = game->star_system.world.add<RaidBoss>(*this);
    boss.setup_boss(hull, spec, std::move(model));
    boss.set_position(at);
    Effects::spark(&game->star_system.world, at, spec.accent, 2 * boss.radius);
    return boss;
}

RaidBoss& Fight::spawn_boss(HullRef hull, const BossSpec& spec, std::unique_ptr<Node3D> model, const Vec3& at) {
    RaidBoss& boss = _spawn(hull, spec, std::move(model), at);
    bosses.emplace_back(boss);
    // The first boss becomes the main one, which floors and default targets refer to.
    if (!main) main = boss;
    return boss;
}

RaidBoss& Fight::spawn_add(HullRef hull, const BossSpec& spec, std::unique_ptr<Node3D> model, const Vec3& at) {
    RaidBoss& add = _spawn(hull, spec, std::move(model), at);
    adds.emplace_back(add);
    return add;
}

Ship& Fight::spawn_pirate(HullRef hull, const Vec3& at) {
    Ship& pirate = game->pirates.add(hull);
    pirate.set_position(at);
    if (ok(main)) pirate.ai_anchor = main;
    adds.emplace_back(pirate);
    Effects::spark(&game->star_system.world, at, {0.6, 0.8, 1.0}, 3 * pirate.radius);
    return pirate;
}

void Fight::vanish(Ship& ship) {
    std::erase(adds, Ref<Ship>(ship));
    ship.remove_quietly();
}

// Lies in the horizontal plane: angle 0 is +x, a quarter turn is +z.
Vec3 Fight::on_circle(double angle, double r) { return Vec3(std::cos(angle), 0, std::sin(angle)) * r; }

Zone& Fight::zone(ZoneShape shape, const ZoneSpec& spec) {
    Zone& made = game->star_system.world.add<Zone>(*this, shape, spec);
    // The list is what lets tick step a zone, danger see it and cleanup free it.
    zones.emplace_back(made);
    return made;
}

// ---- whom to choose

std::vector<Ship*> Fight::members() const { return raids->members(); }

double Fight::group_dps() const {
    static constexpr double LEAST_SHIP = 40, LEAST_GROUP = 150;
    double group = 0;
    for (const Ship* ship : members()) {
        double own = 0;
        for (const ModuleDef* module : ship->fit_rows()) {
            if (module->kind == ModuleKind::WEAPON) own += ship->weapon_dps(module).top;
            if (module->kind == ModuleKind::AOE)
                own += ship->module_stat(module, Stat::DAMAGE) / std::max(1.0, ship->module_stat(module, Stat::CYCLE));
        }
        // A ship counts for at least 40, so one without guns still adds to the group: 200 and 0
        // make 240. A lone ship of 30 ends up at the group's least, 150.
        group += std::max(LEAST_SHIP, own);
    }
    return std::max(LEAST_GROUP, group);
}

Ship* Fight::nearest_member(const Vec3& from, double range, const Ships& skip) const {
    Ship* nearest = nullptr;
    for (Ship* ship : members()) {
        const double away = distance(ship->position(), from);
        if (away >= range || std::ranges::find(skip, ship) != skip.end()) continue;
        // The range shrinks to the best so far, and a ship at exactly that distance is out.
        range = away;
        nearest = ship;
    }
    return nearest;
}

static Ship* any_of(const std::vector<Ship*>& ships) { return ships.empty() ? nullptr : dice().pick(ships); }

Ship* Fight::random_member(const Ships& skip) const {
    std::vector<Ship*> ships = members();
    std::erase_if(ships, [&](const Ship* ship) { return std::ranges::find(skip, ship) != skip.end(); });
    return any_of(ships);
}

Ship* Fight::random_member_near(const Vec3& from, double range) const {
    std::vector<Ship*> ships = members();
    std::erase_if(ships, [&](const Ship* ship) { return distance(ship->position(), from) > range; });
    return any_of(ships);
}

Vec3 Fight::centroid(const std::vector<Ship*>& ships) const {
    Vec3 sum(0);
    double count = 0;
    for (const Ship* ship : ships)
        if (ok(ship)) {
            sum += ship->position();
            ++count;
        }
    return count > 0 ? sum / count : spot;
}

Ship* Fight::fixate(const RaidBoss& boss, double range) const {
    std::vector<Ship*> near = members();
    // The range counts from the boss's surface.
    std::erase_if(near,
                  [&](const Ship* ship) { return distance(ship->position(), boss.position()) >= range + boss.radius; });
    return boss.top_threat(near);
}

// ---- what bosses do

void Fight::hit(Ship* ship, double share, Ship* source, const std::optional<DamageProfile>& profile) {
    if (!alive(ship) || share <= 0) return;
    // `share` is of the victim's full strength, so big and small ships suffer alike: 0.4 of 5000
    // is 2000, and 6000 once enraged.
    const double amount = (ship->max_shield + ship->max_armor + ship->max_hull) * share * dmg_scale;
    // Read before the damage, which may destroy the ship.
    const Vec3 at = ship->position();
    const double size = std::max(3.0, 0.8 * ship->radius);
    ship->take_damage({amount, ok(source) ? source : nullptr, profile.value_or(prof)});
    Effects::spark(&game->star_system.world, at, C_FIRE, size);
}

void Fight::shove(Ship& ship, const Vec3& direction, double distance, double seconds) {
    if (!ok(&ship)) return;
    const Vec3 way = length(direction) < 0.01 ? FORWARD : normalized(direction);
    // 600 over 2 seconds is 300 a second; `seconds` must be above 0.
    _pushes.push_back({ship, way * (distance / seconds), seconds});
}

void Fight::drain(Ship& ship, double share) { ship.cap = std::max(0.0, ship.cap - share * ship.max_cap); }

void Fight::beam(Node3D* from, Node3D* to, const Color& color, double width, double life) {
    if (from && to) Effects::beam_flash(&game->star_system.world, *from, *to, Vec3(0), color, width, life);
}

Ship* Fight::main_attack(RaidBoss* boss, std::string_view timer, double period, double share, const Color& color,
                         double range) {
    // every is asked last, so a dormant boss does not use up its timer. A shot without a victim
    // does, and waits a full period.
    if (!alive(boss) || boss->dormant || !every(timer, period)) return nullptr;
    Ship* victim = fixate(*boss, range);
    if (!victim) return nullptr;
    beam(boss, victim, color, std::max(1.5, 0.05 * boss->radius));
    hit(victim, share, boss);
    return victim;
}

void Fight::chase(RaidBoss* boss, Ship* target, double keep_range) {
    if (!alive(boss)) return;
    if (ok(target))
        Helm::orbit(*boss, *target, keep_range);
    else
        boss->stop();
}

bool Fight::every(std::string_view timer, double period, double first, const Node* owner) {
    const auto [due, is_new] = _timers.try_emplace({timer, owner ? owner->id() : 0}, 0);
    // A timer starts when it is first asked for: with a period of 15 and `first` 9 it fires 9
    // seconds later, then every 15, times the pace. A `first` of 0 fires at once, a negative one
    // means the period.
    if (is_new) due->second = t + (first >= 0 ? first : period) * pace;
    if (t < due->second) return false;
    due->second = t + period * pace;
    return true;
}

void Fight::warn(std::string_view text, std::string_view sub, const Color& color, double seconds) {
    raids->show_banner(text, sub, color, seconds);
    // Gives "ENRAGED: ..." with a colon, while a text that ends in "!" gets a space alone.
    const std::string_view link = sub.empty() ? "" : text.ends_with('!') ? " " : ": ";
    game->msg(strf("%s%s%s", text, link, sub), color);
}

} // namespace kt
