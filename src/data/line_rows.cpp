#include "data/data.h"

namespace kt {

// clang-format off
constinit const Table<ShipLineDef> GameData::SHIP_LINES{[] { return std::vector<ShipLineDef>{
    {.id = "frontier", .name = "Frontier", .color = {0.7, 0.74, 0.8},
     .desc = "Turrets of any make on shield and armor in equal parts, up to the Chancellor. Side roads lead to "
             "explorers, fast raiders, and command ships that spoil the enemy's aim.",
     .tree = {{"wren", "", 0}, {"lancer", "wren", 1}, {"bastion", "lancer", 2},
              {"nomad", "wren", 0}, {"pathfinder", "nomad", 1}, {"wayfarer", "pathfinder", 2},
              {"voyager", "wayfarer", 3}, {"odyssey", "voyager", 4}, {"pioneer", "odyssey", 5},
              {"specter", "nomad", 2},
              {"dart", "wren", 0},
              {"vanguard", "bastion", 3}, {"marshal", "vanguard", 4}, {"dominion", "marshal", 5},
              {"picket", "dart", 1},
              {"herald", "specter", 3}, {"arbiter", "herald", 4}, {"garrison", "arbiter", 5},
              {"jackal", "wren", 0}, {"outrider", "jackal", 1}, {"hussar", "outrider", 2}, {"ranger", "hussar", 3},
              {"warhound", "ranger", 4}, {"conqueror", "warhound", 5}}},
    {.id = "solar", .name = "Solar Line", .color = {1.0, 0.58, 0.25},
     .desc = "Pulse lasers behind thick armor, up to the Habanero and the carrier Cinnamon. Its branches see "
             "farther with long beams, or drain capacitors in the dark.",
     .tree = {{"ember", "", 0}, {"brand", "ember", 1}, {"corona", "brand", 2}, {"inferno", "corona", 3},
              {"pyre", "inferno", 4}, {"helios", "pyre", 5},
              {"talon", "brand", 2}, {"blaze", "talon", 3},
              {"sovereign", "inferno", 4},
              {"flare", "ember", 0}, {"scorch", "flare", 1},
              {"solstice", "sovereign", 5},
              {"glint", "ember", 0}, {"lumen", "glint", 1}, {"meridian", "lumen", 2}, {"aurora", "meridian", 3},
              {"radiance", "aurora", 4}, {"luminary", "radiance", 5},
              {"twilight", "ember", 0}, {"dusk", "twilight", 1}, {"umbra", "dusk", 2}, {"penumbra", "umbra", 3},
              {"totality", "penumbra", 4}, {"nightfall", "totality", 5}}},
    {.id = "longshot", .name = "Longshot Line", .color = {0.4, 0.82, 1.0},
     .desc = "Rail drivers that reach across a battle, shields to outlast the reply, and the Condor and the "
             "carrier Gannet at the top. Brawlers saw the barrels off; spotters mark targets for everyone else.",
     .tree = {{"quill", "", 0}, {"pike", "quill", 1}, {"longbow", "pike", 2}, {"gale", "longbow", 3},
              {"ballista", "gale", 4}, {"behemoth", "ballista", 5}, {"zenith", "behemoth", 5},
              {"harrier", "pike", 2}, {"tempest", "harrier", 3},
              {"kestrel", "quill", 0}, {"javelin", "kestrel", 1},
              {"cyclone", "tempest", 4},
              {"dirk", "quill", 0}, {"gladius", "dirk", 1}, {"claymore", "gladius", 2}, {"broadsword", "claymore", 3},
              {"warhammer", "broadsword", 4}, {"goliath", "warhammer", 5},
              {"osprey", "quill", 0}, {"merlin", "osprey", 1}, {"falcon", "merlin", 2}, {"peregrine", "falcon", 3},
              {"harpy", "peregrine", 4}, {"roc", "harpy", 5}}},
    {.id = "ironclad", .name = "Ironclad Line", .color = {0.6, 0.78, 0.5},
     .desc = "Slow ships with any turret you like and more armor than sense, ending in the Aurochs and the "
             "carrier Pachyderm. A second branch trusts in shields instead, up to the Leatherback.",
     .tree = {{"hornet", "", 0}, {"halberd", "hornet", 1}, {"warden", "halberd", 2}, {"rampart", "warden", 3},
              {"monolith", "rampart", 4}, {"leviathan", "monolith", 5}, {"stronghold", "leviathan", 5},
              {"aegis", "halberd", 2}, {"bulwark", "aegis", 3}, {"paladin", "bulwark", 4}, {"palisade", "paladin", 5},
              {"buckler", "hornet", 0}, {"pavise", "buckler", 1}}},
    {.id = "prospector", .name = "Prospector Line", .color = {0.75, 0.9, 0.35},
     .desc = "Mining beams and deep ore holds under a working shield, from the Pebble to the mighty Granite. The "
             "armored branch leaves the digging to drones and ends in the Craton.",
     .tree = {{"finch", "", 0}, {"prospect", "finch", 1}, {"mule", "prospect", 2}, {"sledge", "mule", 3},
              {"burrow", "sledge", 4}, {"quarry", "burrow", 5},
              {"mattock", "prospect", 2},
              {"magpie", "finch", 0}, {"chisel", "magpie", 1},
              {"dredge", "mattock", 3}, {"foreman", "dredge", 4}, {"bedrock", "foreman", 5}}},
    {.id = "ferry", .name = "Ferry Line", .color = {0.45, 0.85, 0.95},
     .desc = "Three bays for your other ships and a thick hull around them, no guns to speak of. Each ferry "
             "carries ships up to its own size; the Ark takes capitals.",
     .tree = {{"ferry_frigate", "", 0}, {"ferry_destroyer", "ferry_frigate", 1},
              {"ferry_cruiser", "ferry_destroyer", 2}, {"ferry_battlecruiser", "ferry_cruiser", 3},
              {"ferry_battleship", "ferry_battlecruiser", 4}, {"ferry_capital", "ferry_battleship", 5}}},
    {.id = "freight", .name = "Freight Line", .color = {0.85, 0.72, 0.5},
     .desc = "Cargo first, everything else in what room is left. The Mastodon holds the most, the Glyptodon "
             "survives the most, and the Pronghorn arrives the soonest.",
     .tree = {{"burro", "", 0}, {"packhorse", "burro", 1}, {"ox", "packhorse", 2}, {"atlas", "ox", 3},
              {"mammoth", "atlas", 4},
              {"courier", "packhorse", 2}, {"strongbox", "courier", 3},
              {"pony", "burro", 0}, {"dray", "pony", 1},
              {"coffer", "strongbox", 4}, {"fortress", "coffer", 5},
              {"mastodon", "mammoth", 5},
              {"caravan", "mammoth", 5},
              {"clipper", "courier", 5}}},
    {.id = "swarm", .name = "Swarm Line", .color = {0.55, 1.0, 0.6},
     .desc = "Drones do the fighting while sturdy, mixed defences keep their owner alive. The carriers Bluefin, "
             "Wahoo and Marlin top it; sentry, repair and interceptor hulls branch off below.",
     .tree = {{"gnat", "", 0}, {"drover", "gnat", 1}, {"shepherd", "drover", 2}, {"corral", "shepherd", 3},
              {"matriarch", "corral", 4}, {"aviary", "matriarch", 5}, {"eyrie", "aviary", 5},
              {"midge", "gnat", 0}, {"warbler", "midge", 1}, {"heron", "warbler", 2}, {"condor", "heron", 3},
              {"albatross", "condor", 4},
              {"mosquito", "gnat", 0}, {"wasp", "mosquito", 1},
              {"tender", "drover", 2}, {"wrangler", "tender", 3}, {"homestead", "wrangler", 4},
              {"scarab", "drover", 2},
              {"stampede", "matriarch", 5},
              {"rookery", "eyrie", 5}}},
    {.id = "nova", .name = "Nova Line", .color = {1.0, 0.78, 0.2},
     .desc = "Bombs and blasts for whoever stands too close together, on ships that balance shield and armor. "
             "One branch throws them from afar up to the Crescendo, the other is the explosion, up to the "
             "Fortissimo.",
     .tree = {{"squib", "", 0}, {"petard", "squib", 1}, {"mortar", "petard", 2}, {"barrage", "mortar", 3},
              {"bombard", "barrage", 4}, {"cataclysm", "bombard", 5},
              {"thunderhead", "petard", 2},
              {"fuse", "squib", 0}, {"sapper", "fuse", 1},
              {"maelstrom", "thunderhead", 3}, {"rupture", "maelstrom", 4}, {"epicenter", "rupture", 5}}},
    {.id = "furnace", .name = "Furnace Line", .color = {1.0, 0.45, 0.12},
     .desc = "Conduit beams that grow hotter the longer they stay on one target, and the armor to stand there "
             "meanwhile. The Locomotive is the largest, and the last to warm up.",
     .tree = {{"bellows", "", 0}, {"anvil", "bellows", 1}, {"crucible", "anvil", 2}, {"smelter", "crucible", 3},
              {"foundry", "smelter", 4}, {"caldera", "foundry", 5}}},
    {.id = "blight", .name = "Blight Line", .color = {0.75, 1.0, 0.2},
     .desc = "Corrosion canisters that pile up on a target and eat it slowly, fired by shielded ships that can "
             "wait. It all leads to the Honeyfungus.",
     .tree = {{"mildew", "", 0}, {"canker", "mildew", 1}, {"fester", "canker", 2}, {"miasma", "fester", 3},
              {"pestilence", "miasma", 4}, {"necrosis", "pestilence", 5}}},
    {.id = "mender", .name = "Mender Line", .color = {0.5, 1.0, 0.75},
     .desc = "Remote repairers for friends in trouble. One branch wears armor and mends it, up to the Infirmary; "
             "the other does the same for shields, up to the Sanatorium.",
     .tree = {{"aloe", "", 0}, {"comfrey", "aloe", 1}, {"arnica", "comfrey", 2}, {"yarrow", "arnica", 3},
              {"valerian", "yarrow", 4}, {"ginseng", "valerian", 5},
              {"chamomile", "aloe", 0}, {"lavender", "chamomile", 1}, {"calendula", "lavender", 2},
              {"echinacea", "calendula", 3}, {"feverfew", "echinacea", 4}, {"mandrake", "feverfew", 5}}},
    {.id = "grove", .name = "Grove Line", .color = {0.45, 0.95, 0.5},
     .desc = "Shielded ships that plant regeneration in other people's shields, layer upon layer, well before it "
             "is needed. The Arboretum shelters a whole fleet.",
     .tree = {{"willow", "", 0}, {"birch", "willow", 1}, {"linden", "birch", 2}, {"rowan", "linden", 3},
              {"cedar", "rowan", 4}, {"sequoia", "cedar", 5}}},
    {.id = "kindle", .name = "Kindle Line", .color = {1.0, 0.82, 0.45},
     .desc = "Armored ships whose mending beams grow stronger while they stay on one friend. Pick a ship worth "
             "saving; the Midsummer can save nearly anything.",
     .tree = {{"candle", "", 0}, {"lantern", "candle", 1}, {"torch", "lantern", 2}, {"beacon", "torch", 3},
              {"lighthouse", "beacon", 4}, {"pharos", "lighthouse", 5}}},
}; }};
// clang-format on

} // namespace kt
