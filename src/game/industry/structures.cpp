#include "game/industry/structures.h"

#include <cmath>

#include "engine/base/clock.h"
#include "engine/base/text.h"
#include "game/fleet/fleet.h"
#include "game/game.h"
#include "game/pilot.h"
#include "game/pirates.h"
#include "game/sites/places.h"
#include "game/star_system.h"
#include "sim/effects.h"
#include "sim/mesh_gen.h"
#include "sim/ship.h"

namespace kt {

static constexpr double RING_TURN = 0.06; // radians a second
static constexpr double LOOK_AGAIN = 0.5; // seconds between two searches of a battery without a target

double Structures::now() { return Clock::unix_time(); }

const StructureDef* Structures::def_of(const SpaceObject* object) {
    return ok(object) && object->data.structure ? GameData::STRUCTURES.find(object->data.stype) : nullptr;
}

bool Structures::is_online(const SpaceObject* object) { return ok(object) && object->data.online_at <= now(); }

std::string Structures::fmt_time(double seconds) {
    const long long left = std::max(0LL, to_int64(std::ceil(seconds)));
    return strf("%d:%02d", left / 60, left % 60);
}

static std::string time_left(const SpaceObject& object) {
    return Structures::fmt_time(object.data.online_at - Structures::now());
}

// ---- up and down

std::string Structures::anchor_refusal(SpaceGame& g, std::string_view kit) {
    if (!g.can_command()) return "You must be in space";
    if (!GameData::is_kit(kit) || g.flown().cargo_items.get(kit) <= 0) return "No kit in cargo";
    if (!GameData::can_anchor_in(g.pilot.system)) return strf("only in %s space", GameData::ANCHOR_SPACE_LABEL);
    if (g.player->is_warping()) return "not while in warp";
    if (is_far(g.player->position())) return "the stellar currents would carry it away"; // arenas don't last
    for (const SpaceObject* object : g.star_system.objects()) {
        const bool in_the_way = object->kind == ObjectKind::STATION || object->kind == ObjectKind::GATE;
        if (in_the_way && distance(object->position(), g.player->position()) < CLEARANCE)
            return strf("too close to %s (need %s)", object->display_name, GameData::fmt_dist(CLEARANCE));
    }
    return "";
}

void Structures::anchor(SpaceGame& g, std::string_view kit) {
    if (const std::string why = anchor_refusal(g, kit); !why.empty())
        return g.msg(strf("Can't anchor here: %s", why), MsgColor::WARNING);
    const StructureDef& def = GameData::STRUCTURES[GameData::KITS[kit].structure];
    g.inv_remove("cargo", kit, 1);

    const Vec3 nose = g.player->forward(), level(nose.x, 0, nose.z);
    const Vec3 way = length(level) > 0.01 ? normalized(level) : FORWARD;
    const int uid = g.next_structure_uid++;
    const StructureRecord& record = g.structures.emplace_back(
        StructureRecord{.uid = uid,
                        .type = std::string(def.id),
                        .system = g.pilot.system,
                        .name = strf("%s %s #%d", g.pilot.system, def.name, uid),
                        .position = g.player->position() + way * (def.radius + g.player->radius + 250),
                        .online_at = now() + def.anchor_time});
    spawn(g, record);
    g.msg(strf("Anchoring %s. It comes online in %s.", record.name, fmt_time(def.anchor_time)), MsgColor::TRADE);
    g.save_game();
}

std::string Structures::unanchor_refusal(SpaceGame& g, const SpaceObject* object) {
    const StructureDef* def = def_of(object);
    if (!def || !g.can_command()) return "not available";
    if (g.player->surface_distance_to(*object) > SpaceGame::ACTION_RANGE)
        return strf("get within %s", GameData::fmt_dist(SpaceGame::ACTION_RANGE));
    const double volume = GameData::item_volume(def->kit);
    return g.cargo_free() < volume ? strf("needs %s m3 of cargo", thousands(to_int64(volume))) : "";
}

void Structures::unanchor(SpaceGame& g, SpaceObject* object) {
    if (const std::string why = unanchor_refusal(g, object); !why.empty())
        return g.msg(strf("Can't unanchor: %s", why), MsgColor::WARNING);
    const std::string place = object->display_name;
    g.fleet->leave_station(g.pilot.system, place);
    std::erase_if(g.structures, [&](const StructureRecord& record) { return record.uid == object->data.structure; });
    g.inv_add("cargo", def_of(object)->kit, 1);
    if (g.pilot.home_station == place) {
        g.pilot.home_station = "Meridian Trade Hub";
        g.pilot.home_system = "Halcyon";
        g.msg(strf("Your home station is back at %s in %s.", g.pilot.home_station, g.pilot.home_system),
              MsgColor::INFO);
    }
    if (g.selected == object) g.selected = nullptr;
    object->vanish();
    g.msg(strf("%s unanchored. The kit is in your cargo hold.", place), MsgColor::TRADE);
    g.save_game();
}

std::string Structures::dock_refusal(const SpaceObject& object) {
    if (!def_of(&object) || is_online(&object)) return "";
    return strf("%s is still anchoring (%s left)", object.display_name, time_left(object));
}

// ---- in space

static void set_label(SpaceObject& object, const StructureDef& def) {
    object.data.label = Structures::is_online(&object) ? strf("Your %s", def.name)
                                                       : strf("%s (anchoring %s)", def.name, time_left(object));
}

void Structures::spawn_all(SpaceGame& g) {
    for (const StructureRecord& record : g.structures)
        if (record.system == g.pilot.system) spawn(g, record);
}

SpaceObject& Structures::spawn(SpaceGame& g, const StructureRecord& record) {
    const StructureDef& def = GameData::STRUCTURES[record.type];
    SpaceObject& object = g.star_system.add(record.name, ObjectKind::STATION, def.radius);
    object.set_position(record.position);
    object.data.structure = record.uid;
    object.data.stype = record.type;
    object.data.online_at = record.online_at;
    object.data.player = true;
    set_label(object, def);

    MeshGen::Model model = model_for(record.type);
    for (Node3D* ring : model->marked(ModelMeta::RING)) g.star_system.spin(*ring, RING_TURN);
    object.add_node(std::move(model));
    return object;
}

static void shoot(SpaceGame& g, SpaceObject& structure, const StructureDef::Defense& battery, Ship& target) {
    Effects::beam_flash(&g.star_system.world, structure, target, Vec3(0), battery.color, 1.2, 0.3);
    Effects::spark(&g.star_system.world, target.position(), battery.color, target.radius);
    const double luck = dice().range(0.8, 1.2);
    Ship::dmg_by_structure = true;
    target.take_damage(battery.damage * luck, nullptr, battery.dmg);
    Ship::dmg_by_structure = false;
    if (!target.dead || target.kind == ObjectKind::DRONE) return; // drones pay nothing and leave nothing
    g.tx(target.bounty, strf("Bounty (structure defenses): %s", target.plain_name()));
    g.msg(strf("%s's defenses destroyed %s. Bounty +%s CR", structure.display_name, target.display_name,
               thousands(target.bounty)),
          MsgColor::TRADE);
    g.spawn_wreck(target);
}

void Structures::tick(SpaceGame& g, double delta) {
    for (SpaceObject* object : g.star_system.objects()) {
        const StructureDef* def = object->data.structure ? def_of(object) : nullptr;
        if (!def) continue;
        set_label(*object, *def);
        if (def->defense.damage <= 0 || !is_online(object)) continue;
        double& wait = object->data.defense_t;
        wait -= delta;
        if (wait > 0) continue;
        Ship* target = g.pirates.nearest(*object, def->defense.range);
        wait = target ? def->defense.cycle : LOOK_AGAIN;
        if (target) shoot(g, *object, def->defense, *target);
    }
}

} // namespace kt
