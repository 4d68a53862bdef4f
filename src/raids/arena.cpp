/*
 * Works out where the things of a raid's arena stand: its spot and entry, the portal out, and the
 * bastions, which circle a center given by the caller.
 */
#include "core/game.h"
#include "engine/base/text.h"
#include "raids/raid_data.h"
#include "raids/raid_fights.h"
#include "raids/raids.h"

// The scenery of the arenas.
namespace kt {

std::string BastionEntry::name() const { return strf("Bastion %s", SpaceGame::roman(i + 1)); }

Vec3 BastionEntry::place(const Vec3& center) const {
    return center + Vec3(std::cos(ang) * orbit, y, std::sin(ang) * orbit);
}

ArenaData RaidFights::build_arena(Raids& raids, const RaidDef& raid) {
    ArenaData data;
    // A solar arena's spot moves by `SOLAR_SPOT`, but its entry is still measured from the raids'
    // center: 4000 along z, not 2400.
    data.spot = raids.center + (raid.arena == "solar" ? SOLAR_SPOT : Vec3(0));
    data.entry = raids.center + Vec3(0, 0, raid.arena == "solar" ? 4000 : 2400);
    return data;
}

void RaidFights::tick_arena(Raids&, double) {}

SpaceObject& RaidFights::make_portal(Raids& raids, const Vec3& at) {
    (void)raids;
    SpaceObject& portal = SpaceGame::instance->make_obj("Raid Exit Conduit", ObjectKind::SITE, 60);
    portal.set_position(at);
    return portal;
}

} // namespace kt
