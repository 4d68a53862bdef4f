/*
 * Describes the six sorts of landmark as plain data: an id, a label, a colour, patterns for names
 * and a text. The ids are what the rest of the class branches on, so they tie a row to its model
 * and to its loot. Colours reach further than text, since the glowing parts of several models take
 * theirs from here.
 */
#include "game/sites/poi.h"

namespace kt {

// An id changed here has to change in Poi::model and Poi::visit as well: an id that model doesn't
// know gets the look of an ore pocket, and visit finds no loot for it. Each name pattern has
// exactly one %s to fill.
static std::vector<PoiKind> poi_kinds() {
    return {
        {.id = "derelict",
         .label = "Derelict",
         .color = {0.85, 0.75, 0.55},
         .names = {"Derelict %s Dreadnought", "Hulk of the %s Ark", "Derelict %s Carrier", "Gutted %s Freighter"},
         .desc =
             "A capital hull, gutted from bow to stern. Come close and your crew pulls whatever is left of it into a "
             "container."},
        {.id = "graveyard",
         .label = "Ship Graveyard",
         .color = {0.75, 0.7, 0.65},
         .names = {"%s Ship Graveyard", "Battle of %s Wreckfield", "%s Boneyard"},
         .desc = "Nobody remembers who won. The wrecks of an old battle still drift in formation, and some still hold "
                 "their cargo."},
        {.id = "relay",
         .label = "Comms Relay",
         .color = {0.45, 0.85, 1.0},
         .names = {"%s Relay Outpost", "Silent %s Beacon", "%s Listening Array"},
         .desc = "An abandoned relay that goes on listening. Brokers pay for its logs, whatever is in them."},
        {.id = "ruins",
         .label = "Precursor Ruins",
         .color = {0.75, 0.55, 1.0},
         .names = {"%s Monoliths", "Precursor Spire of %s", "%s Reliquary"},
         .desc =
             "Monoliths of a people who were gone before ours learned to count. Relic hunters pay well for what lies "
             "between them. Pirates know that, too, and keep watch."},
        {.id = "ore_pocket",
         .label = "Ore Pocket",
         .color = {0.95, 0.8, 0.35},
         .names = {"%s Ore Pocket", "%s Mother Lode", "%s Rich Cluster"},
         .desc = "A knot of rock, richer than any belt of this system. Mine it like one."},
        {.id = "monument",
         .label = "Monument",
         .color = {0.6, 1.0, 0.8},
         .names = {"The %s Ring", "%s Gateway Remnant", "Halo of %s"},
         .desc =
             "A ring several kilometres across that leads nowhere and holds nothing. Pilots come from far away only "
             "to have seen it."},
    };
}
// The table takes the function itself, not a finished list.
const Table<PoiKind> Poi::KINDS(poi_kinds);

} // namespace kt
