/*
 * Lists the outer regions as plain rows and hands them out as a span. No row here has ships,
 * modules or drops of its own: `stock_from` says whose lists to take. `merged_regions` in
 * galaxy.cpp copies each row, fills its lists from the base regions named there, and puts the
 * result behind the base rows in `GameData::REGIONS`. The order of the rows therefore carries over
 * into that table, where a region's place is also its bit number in the masks that tell who sells
 * what.
 */
#include "galaxy/galaxy_rows.h"

namespace kt {

// clang-format off
std::span<const RegionDef> GalaxyExt::regions() {
    // The order within `stock_from` is the order of the stock: "seraph" gets all that "veil"
    // lists, then what "core" adds, and an id that both list comes once. The names are looked up
    // among the base regions alone, so one that is misspelt, or that belongs to another outer
    // region, adds nothing and raises no error. A row whose `id` equals that of a base region
    // takes that region's place instead of being added.
    static const std::vector<RegionDef> REGIONS = {
        {.id = "aurelian", .name = "Aurelian Concord", .faction = "freebooters", .color = {0.95, 0.8, 0.35},
         .label_at = {-10, -570},
         .desc = "Even the asteroids have postcodes. Quiet, rich, and a good place to buy a first ship.",
         .stock_from = {"core"}},
        {.id = "seraph", .name = "Seraph Reach", .faction = "covenant", .color = {0.6, 0.55, 1},
         .label_at = {700, -560},
         .desc = "Abbeys with gun decks and a gift shop, where a pilgrim can buy a mining frigate or a carrier.",
         .stock_from = {"veil", "core"}},
        {.id = "thornveil", .name = "Thornveil Marches", .faction = "freebooters", .color = {0.4, 0.85, 0.45},
         .label_at = {-360, -840},
         .desc = "Smugglers know every gap in this hedge. Ask for expedition hulls, haulers and a second set of papers.",
         .stock_from = {"crown", "reach"}},
        {.id = "coldharbor", .name = "Coldharbor", .faction = "syndicate", .color = {0.55, 0.8, 0.95},
         .label_at = {300, -840},
         .desc = "The docks freeze over twice a day; the trade in rail hulls and shockwave emitters never does.",
         .stock_from = {"reach"}},
        {.id = "rimefall", .name = "Rimefall", .faction = "freebooters", .color = {0.7, 0.95, 1},
         .label_at = {-260, -1100},
         .desc = "Crews count rations here, not jumps. Two depots sell long-range hulls and warp rigs.",
         .stock_from = {"crown"}},
        {.id = "starless", .name = "Starless Deep", .faction = "syndicate", .color = {0.45, 0.35, 0.75},
         .label_at = {330, -1100},
         .desc = "With no sun to steer by, pilots go by rumour, and most rumours end at a free port full of bombs.",
         .stock_from = {"gloam"}},
        {.id = "iridine", .name = "Iridine Shoals", .faction = "covenant", .color = {0.85, 0.5, 0.95},
         .label_at = {1090, -430},
         .desc = "Gas shoals shimmer like oil on water between chapterhouses that sell beam ships and hardeners.",
         .stock_from = {"veil"}},
        {.id = "ebon", .name = "Ebon Litany", .faction = "covenant", .color = {0.6, 0.3, 0.75},
         .label_at = {1360, -110},
         .desc = "Sermons on the distress channel, and one sanctum that arms capital ships for the last day.",
         .stock_from = {"choir"}},
        {.id = "glasswake", .name = "Glasswake", .faction = "hive", .color = {0.4, 0.95, 0.75},
         .label_at = {1230, 810},
         .desc = "A battle melted these belts into glass. Two ore towns dig it out, and sell the exhumers to do it.",
         .stock_from = {"emberwaste"}},
        {.id = "cobalt", .name = "Cobalt Shelf", .faction = "hive", .color = {0.35, 0.55, 1}, .label_at = {760, 790},
         .desc = "Blue rock to the edge of the scanner, and depots that sell barges, mining drones and patience.",
         .stock_from = {"ashen"}},
        {.id = "hollowsun", .name = "Hollow Sun", .faction = "syndicate", .color = {1, 0.55, 0.3},
         .label_at = {520, 1190},
         .desc = "Ask three locals what put the sun out and you will own three blast hulls. Bombs are extra.",
         .stock_from = {"gloam"}},
        {.id = "rustcrown", .name = "Rustcrown", .faction = "syndicate", .color = {0.75, 0.4, 0.25},
         .label_at = {-260, 1190},
         .desc = "Seven ruined systems and Vorrith, where siege modules and stolen rail hulls change hands by night.",
         .stock_from = {"gloam", "reach"}},
        {.id = "dregmoor", .name = "Dregmoor", .faction = "hive", .color = {0.75, 0.65, 0.35},
         .label_at = {-560, 810},
         .desc = "Barge crews and smugglers share a bar, so strip miners and rail drivers share a counter.",
         .stock_from = {"ashen", "reach"}},
        {.id = "pyrewild", .name = "Pyrewild", .faction = "hive", .color = {1, 0.4, 0.2}, .label_at = {-1370, -10},
         .desc = "What the Hive cannot eat, it burns. There is no station left to sell you fuel.",
         .stock_from = {"emberwaste"}},
    };
    // The span points into the static vector, which is built at the first call and lives until the
    // program ends, so callers may keep it.
    return REGIONS;
}
// clang-format on

} // namespace kt
