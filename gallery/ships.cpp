// Every hull, class by class, in the light of space.

#include "data/data.h"
#include "engine/base/text.h"
#include "gallery/stage.h"
#include "sim/mesh_gen.h"

namespace kt {

// The models are built anew at each call, because draw_sheet takes them over and a list can't be
// drawn twice.
static std::vector<Exhibit> ships(std::span<const char* const> ids) {
    std::vector<Exhibit> list;
    for (const char* id : ids) list.push_back({MeshGen::ship_model(id), strf("%s  %s", GameData::item_name(id), id)});
    return list;
}

static void draw_ships(Gallery& gallery) {
    // A list of pairs and not a map, so that the sheets keep the order in which their first hulls
    // appear in the data.
    std::vector<std::pair<std::string, std::vector<Exhibit>>> sheets;
    for (const HullDef& hull : GameData::SHIPS) {
        const std::string name = hull.npc ? strf("pirates_%s", hull.faction) : strf("ships_%s", text_of(hull.category));
        auto found = std::ranges::find(sheets, name, [](auto& sheet) { return sheet.first; });
        // The iterator is taken from emplace, since a list that grows may move its elements and
        // leave older iterators invalid.
        if (found == sheets.end()) found = sheets.emplace(sheets.end(), name, std::vector<Exhibit>());
        found->second.push_back({MeshGen::ship_model(hull), strf("%s  %s", hull.name, hull.id)});
    }
    for (auto& [name, hulls] : sheets) draw_sheet(gallery, name, std::move(hulls), {});

    // One of each kind, from both sides.
    constexpr const char* KINDS[] = {"pyre",       "dart",         "monolith", "ballista", "atlas",
                                     "quarry",     "aviary",       "bombard",  "valerian", "cedar",
                                     "lighthouse", "fb_privateer", "wren",     "umbra",    "foundry"};
    // The 15 kinds in 3 columns make 5 rows, so a picture of 2400 by 2800 pixels.
    const Sheet large{.columns = 3, .width = 800, .height = 560};
    draw_sheet(gallery, "portraits_front", ships(KINDS), large);
    Sheet behind = large;
    behind.pitch = 20, behind.yaw = 40;
    draw_sheet(gallery, "portraits_rear", ships(KINDS), behind);

    // A line from its smallest to its largest, all to one scale.
    constexpr const char* LINE[] = {"ember", "pyre", "helios"};
    // A scale above 0 turns off the fitting of each model to its tile: a hull 50 units long takes
    // 50 * 0.012 = 0.6 of a tile's height, and the three can be compared.
    draw_sheet(gallery, "sizes", ships(LINE), {.columns = 3, .width = 800, .height = 560, .scale = 0.012});
}

static const GalleryTopic SHIPS("ships", "every hull, by class", draw_ships);

} // namespace kt
