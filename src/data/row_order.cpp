/*
 * Sets the sequence of the two large catalogue tables, with one list of ids for hulls and one for
 * modules. The rows are written in other source files, grouped by class or use, where their
 * sequence is free, so these lists supply it. Only the player's hulls are meant to be named;
 * pirate hulls take their order from their own source file. Each array is private to this file,
 * and the rest of the program reads it through a span that row_tables.h declares. The ids are
 * plain text that the compiler can't check against the rows, so spelling must agree exactly.
 */
#include "data/row_tables.h"

namespace kt {

// Shops and lists show the rows in this order, and seeded draws go through it. A new id goes to the end, where it still
// changes whatever is drawn after it.

// clang-format off
static constexpr std::string_view HULLS[] = {
    "wren", "finch", "nomad", "dart", "hornet", "lancer", "pike", "packhorse", "mule", "ox", "burrow", "bastion",
    "talon", "specter", "warden", "rampart", "gale", "monolith", "sovereign", "leviathan", "ember", "quill", "brand",
    "halberd", "corona", "longbow", "aegis", "inferno", "bulwark", "pyre", "ballista", "behemoth", "courier",
    "sledge", "burro", "prospect", "paladin", "helios", "atlas", "vanguard", "marshal", "dominion", "blaze",
    "harrier", "tempest", "palisade", "mattock", "quarry", "strongbox", "mammoth", "ferry_frigate", "ferry_destroyer",
    "ferry_cruiser", "ferry_battlecruiser", "ferry_battleship", "ferry_capital", "gnat", "drover", "shepherd",
    "tender", "corral", "matriarch", "aviary", "squib", "petard", "mortar", "thunderhead", "barrage", "bombard",
    "cataclysm", "eyrie", "stronghold", "zenith", "jackal", "outrider", "hussar", "ranger", "warhound", "conqueror",
    "pathfinder", "wayfarer", "voyager", "odyssey", "pioneer", "glint", "lumen", "meridian", "aurora", "radiance",
    "luminary", "twilight", "dusk", "umbra", "penumbra", "totality", "nightfall", "dirk", "gladius", "claymore",
    "broadsword", "warhammer", "goliath", "osprey", "merlin", "falcon", "peregrine", "harpy", "roc", "aloe",
    "comfrey", "arnica", "yarrow", "valerian", "ginseng", "chamomile", "lavender", "calendula", "echinacea",
    "feverfew", "mandrake", "willow", "birch", "linden", "rowan", "cedar", "sequoia", "candle", "lantern", "torch",
    "beacon", "lighthouse", "pharos", "picket", "herald", "arbiter", "garrison", "flare", "scorch", "solstice",
    "kestrel", "javelin", "cyclone", "buckler", "pavise", "fuse", "sapper", "maelstrom", "rupture", "epicenter",
    "magpie", "chisel", "dredge", "foreman", "bedrock", "pony", "dray", "coffer", "fortress", "mastodon", "caravan",
    "clipper", "midge", "warbler", "heron", "condor", "albatross", "mosquito", "wasp", "scarab", "wrangler",
    "homestead", "stampede", "rookery", "bellows", "anvil", "crucible", "smelter", "foundry", "caldera", "mildew",
    "canker", "fester", "miasma", "pestilence", "necrosis"
};

// The list runs across the four files that hold module rows, and a tier needn't stand beside the
// one below it: mining_upgrade_2 comes long after mining_upgrade_1. Sorting or regrouping the ids
// therefore changes what lists show and what a seed draws. Counting from 0, miner_1 is at 4; an id
// put in front of it would move it to 5 and shift all that follow, and taking one out shifts them
// the other way. To rename an id, change it here and in its row together, since a row whose id
// isn't listed falls behind all listed ones.
static constexpr std::string_view MODULES[] = {
    "pulse_laser_1", "pulse_laser_2", "rail_1", "rail_2", "miner_1", "miner_2", "strip_miner", "shield_booster_1",
    "armor_rep_1", "afterburner_1", "mwd_1", "cargo_expander_1", "overdrive_1", "damage_amp_1", "damage_amp_2",
    "tracking_comp_1", "mining_upgrade_1", "armor_plate_1", "armor_plate_2", "shield_extender_1", "cap_battery_1",
    "cap_recharger_1", "sensor_booster_1", "warp_rig_1", "heavy_beam_1", "cap_laser_1", "cap_laser_2", "cap_rail_1",
    "cap_rail_2", "siege_1", "siege_2", "conduit_s_1", "conduit_s_2", "conduit_m_1", "conduit_m_2", "conduit_l_1",
    "conduit_l_2", "conduit_xl_1", "conduit_xl_2", "corrosion_s_1", "corrosion_s_2", "corrosion_m_1", "corrosion_m_2",
    "corrosion_l_1", "corrosion_l_2", "corrosion_xl_1", "corrosion_xl_2", "mining_upgrade_2", "smuggler_hold",
    "stasis_web_1", "stasis_web_2", "warp_scrambler_1", "warp_disruptor_1", "target_painter_1", "sensor_damp_1",
    "tracking_disruptor_1", "energy_neut_1", "tracking_computer_1", "tracking_computer_2", "tracking_enhancer_1",
    "tracking_enhancer_2", "warp_stab_1", "drone_damage_amp_1", "drone_damage_amp_2", "drone_durability_1",
    "drone_mining_aug_1", "omni_link_1", "drone_link_1", "shock_s_1", "shock_s_2", "shock_m_1", "shock_m_2",
    "shock_l_1", "shock_l_2", "shock_c_1", "shock_c_2", "bomb_s_1", "bomb_s_2", "bomb_m_1", "bomb_m_2", "bomb_l_1",
    "bomb_l_2", "bomb_c_1", "bomb_c_2", "aoe_amp_1", "aoe_amp_2", "blast_expander_1", "shield_hardener_em_1",
    "shield_hardener_th_1", "shield_hardener_kin_1", "shield_hardener_exp_1", "shield_hardener_multi_1",
    "shield_hardener_em_2", "shield_hardener_th_2", "shield_hardener_kin_2", "shield_hardener_exp_2",
    "shield_hardener_multi_2", "armor_hardener_em_1", "armor_hardener_th_1", "armor_hardener_kin_1",
    "armor_hardener_exp_1", "armor_hardener_multi_1", "armor_hardener_em_2", "armor_hardener_th_2",
    "armor_hardener_kin_2", "armor_hardener_exp_2", "armor_hardener_multi_2", "shield_amp_em_1", "shield_amp_th_1",
    "shield_amp_kin_1", "shield_amp_exp_1", "shield_amp_multi_1", "shield_amp_em_2", "shield_amp_th_2",
    "shield_amp_kin_2", "shield_amp_exp_2", "shield_amp_multi_2", "armor_membrane_em_1", "armor_membrane_th_1",
    "armor_membrane_kin_1", "armor_membrane_exp_1", "armor_membrane_multi_1", "armor_membrane_em_2",
    "armor_membrane_th_2", "armor_membrane_kin_2", "armor_membrane_exp_2", "armor_membrane_multi_2",
    "damage_control_1", "damage_control_2", "bulkhead_1", "bulkhead_2", "npc_shield_hardener", "npc_armor_hardener",
    "npc_web", "npc_scram", "npc_point", "npc_paint", "npc_damp", "npc_tdisrupt", "npc_neut", "fb_autocannon",
    "hive_lance", "hive_spitter", "veil_beam", "veil_lance", "pirate_blaster", "pirate_rail", "npc_shock", "npc_bomb",
    "probe_launcher_1", "probe_launcher_2", "scan_rig_1", "deadspace_dmg_amp", "deadspace_booster", "deadspace_plate",
    "cap_booster_1", "cap_booster_2", "mjd_1", "mjd_2", "ecm_1", "ecm_2", "nosferatu_1", "nosferatu_2",
    "remote_shield_s_1", "remote_shield_s_2", "remote_shield_m_1", "remote_shield_m_2", "remote_shield_l_1",
    "remote_shield_l_2", "remote_shield_xl_1", "remote_armor_s_1", "remote_armor_s_2", "remote_armor_m_1",
    "remote_armor_m_2", "remote_armor_l_1", "remote_armor_l_2", "remote_armor_xl_1", "regen_s_1", "regen_s_2",
    "regen_m_1", "regen_m_2", "regen_l_1", "regen_l_2", "regen_xl_1", "mendbeam_s_1", "mendbeam_s_2", "mendbeam_m_1",
    "mendbeam_m_2", "mendbeam_l_1", "mendbeam_l_2", "mendbeam_xl_1", "shield_relay_1", "shield_relay_2", "syn_rail",
    "syn_scram", "syn_dmg_amp", "fb_mwd", "fb_mjd", "fb_web", "hive_rep", "hive_nos", "hive_membrane", "cov_laser",
    "cov_ecm", "cov_booster", "off_kessran_amp", "off_vey_capbooster", "off_ixa_hardener", "off_solen_hardener"
};
// clang-format on

constinit const std::span<const std::string_view> HULL_ORDER = HULLS;
// The span takes its length from the array, so adding an id needs no count to be updated. It only
// points at the array, which must stay static to live as long as the program. With constinit the
// compiler rejects an initializer that would have to run at start-up, so a table built while
// constants of another source file are being set up finds the full list and not an empty span. The
// extern declaration in the header matters too: a const at namespace scope is otherwise local to
// its file, and other files could not link to it.
constinit const std::span<const std::string_view> MODULE_ORDER = MODULES;

} // namespace kt
