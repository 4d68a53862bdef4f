#pragma once

#include "data/rows.h"

namespace kt {

// A job that modules do in a fit. The fit planner wishes for families, and takes the best module of each.
// clang-format off
enum class ModuleFamily : uint8_t {
    W_ANY, W_LASER, W_RAIL, W_CONDUIT, W_CORROSION, // weapons; "any" are those that lie around, or all that is left
    AOE_SHOCK, AOE_BOMB,
    REMOTE_SHIELD, REMOTE_ARMOR, REMOTE_REGEN, REMOTE_BEAM,
    MINER, STRIP, // the second allows strip miners, too
    SIEGE, PROBE,
    PROP, PROP_AB, // the second works under a warp scrambler
    WEB, SCRAM, POINT, PAINT, DAMP, TDISRUPT, NEUT, JAM, NOS,
    BOOSTER, REPAIRER, TCOMP, CAPBOOSTER, MJD,
    S_HARD, A_HARD, S_AMP, A_MEMB, DC, PLATE, EXTENDER, BULKHEAD,
    DMG_AMP, TENH, AOE_AMP, DRONE_AMP, DRONE_DUR, DRONE_MINE, OMNI, DRONE_LINK,
    MINE_UPG, CARGO, WARP, SCAN, CAP_RECH, CAP_BAT, SENSOR, RELAY,
    COUNT
};
// clang-format on

bool in_family(ModuleFamily family, const ModuleDef& module);
// Families of one group share a limit: a ship has one propulsion module, of whatever kind.
ModuleFamily family_group(ModuleFamily family);
int family_max(ModuleFamily group); // the most modules of a group in one plan
// Whether performance on the hull makes the best module of the family. Elsewhere the price does.
bool is_stat_family(ModuleFamily family);
// How good a module is within its family; higher is better.
double family_value(ModuleFamily family, const ModuleDef& module, const HullDef& hull);

// The size for which the planner arms a hull: 0 (small) to 3 (capital).
int planner_size(const HullDef& hull);

} // namespace kt
