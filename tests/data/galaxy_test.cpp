/*
 * Checks the galaxy's tables as a whole, then the queries built on them: regions and their stock,
 * distances in light years, and routes. The first tests prove what later ones lean on, such as
 * links that lead back and rows in a fixed order. Counts and extremes are written out exactly, so
 * an edit to the data has to be matched here. Routes are compared with a plain search kept in this
 * code, which defines the right answer even where several routes are equally short.
 */
#include <cmath>
#include <map>
#include <set>

#include <gmock/gmock.h>

#include "data/data.h"
#include "galaxy/light_years.h"
#include "galaxy/routes.h"
#include "game/ships.h"

// The galaxy as a whole, and the queries on it.
namespace kt {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::IsSupersetOf;
using testing::SizeIs;

// Copies the links in table order into a vector, which the matchers and the duplicate check can
// work on. The names are views into the table and stay owned by it.
static std::vector<std::string_view> links_of(std::string_view system) {
    const auto& links = GameData::SYSTEMS[system].links;
    return {links.begin(), links.end()};
}

TEST(Galaxy, EveryLinkLeadsBack) {
    int links = 0;
    for (const SystemDef& system : GameData::SYSTEMS) {
        for (const std::string_view link : system.links) {
            // Has to stop the test on failure, because the next line looks the linked system up.
            ASSERT_TRUE(GameData::SYSTEMS.has(link)) << system.id << " to " << link;
            EXPECT_TRUE(GameData::SYSTEMS[link].links.has(system.id)) << system.id << " to " << link;
            EXPECT_NE(link, system.id);
        }
        const auto list = links_of(system.id);
        // A set drops repeats, so a system that lists the same link twice ends up with fewer
        // entries than its list.
        EXPECT_EQ(std::set(list.begin(), list.end()).size(), list.size()) << system.id;
        links += system.links.size();
    }
    // Each connection is counted from both ends, so 440 links are 220 connections.
    EXPECT_EQ(links, 440);
    // The order matters as well as the names, since it settles which of two equally short routes
    // is found.
    EXPECT_THAT(links_of("Lyre"), ElementsAre("Halcyon", "Verin", "Thessaly", "Ethholt"));
    EXPECT_THAT(links_of("Gallowmark"), ElementsAre("Scarrow", "Rook's Rest", "Iskdell", "Quenmont"));
}

TEST(Galaxy, KeepsTheOrderOfItsTables) {
    const auto& systems = GameData::SYSTEMS.rows();
    ASSERT_THAT(systems, SizeIs(155));
    EXPECT_EQ(systems[0].id, "Halcyon");
    // By the counts in the next test the first eight regions hold 37 systems, so rows 36 and 37
    // lie on either side of that border.
    EXPECT_EQ(systems[36].id, "Kingsfall");
    EXPECT_EQ(systems[37].id, "Gryelle");
    EXPECT_EQ(systems[154].id, "Wyngard");
    const auto& regions = GameData::REGIONS.rows();
    ASSERT_THAT(regions, SizeIs(22));
    EXPECT_EQ(regions[7].id, "crown");
    EXPECT_EQ(regions[8].id, "aurelian");
    EXPECT_EQ(regions[21].id, "pyrewild");
}

// What a region's systems hold, and what its stations sell.
TEST(Galaxy, EachRegionHasItsCharacter) {
    // One bit for each row of the ore table: the first row is 1, the second 2, the third 4, the
    // fourth 8. Reordering that table changes what these stand for.
    enum { F = 1, C = 2, L = 4, V = 8 }; // its ores
    // Least and most are values that must really occur, not mere bounds. The map is the tightest
    // rectangle around the region's systems: "core" reaches from -150 to 150 across and from -120
    // to 110 down.
    const struct {
        std::string_view id;
        int systems, stations;
        double least_sec, most_sec;
        int ores;
        Rect map;
        int least_planets, most_planets, least_belts, most_belts;
    } regions[] = {
        {"core", 5, 5, 0.6, 1.0, F | C | L, {-150, -120, 300, 230}, 3, 5, 1, 3},
        {"reach", 6, 4, 0.0, 0.5, C | L | V, {-250, 230, 570, 290}, 2, 4, 3, 5},
        {"ashen", 5, 3, 0.0, 0.6, F | C | L | V, {-740, -90, 320, 320}, 2, 4, 4, 6},
        {"veil", 5, 4, 0.0, 0.7, F | C | L | V, {340, -40, 350, 300}, 2, 5, 2, 4},
        {"gloam", 4, 1, -0.5, 0.0, L | V, {-90, 640, 390, 140}, 2, 4, 3, 4},
        {"emberwaste", 4, 0, -0.5, 0.0, L | V, {-1080, 110, 230, 290}, 2, 4, 4, 5},
        {"choir", 4, 1, -0.5, 0.0, L | V, {820, 150, 210, 210}, 2, 5, 3, 4},
        {"crown", 4, 1, -0.5, 0.0, L | V, {-780, -480, 210, 230}, 2, 4, 3, 4},
        {"aurelian", 12, 10, 0.6, 1.0, F | C, {-276, -523, 556, 268}, 2, 6, 1, 3},
        {"seraph", 10, 8, 0.5, 0.9, F | C | L, {505, -528, 345, 295}, 2, 6, 1, 3},
        {"thornveil", 8, 4, 0.1, 0.3, C | L | V, {-544, -808, 355, 218}, 3, 6, 2, 4},
        {"coldharbor", 8, 4, 0.1, 0.4, C | L | V, {128, -783, 333, 199}, 3, 6, 2, 4},
        {"rimefall", 8, 2, -0.8, 0.0, L | V, {-487, -1049, 436, 175}, 2, 6, 3, 5},
        {"starless", 8, 1, -0.9, 0.0, L | V, {128, -1061, 335, 187}, 2, 5, 3, 5},
        {"iridine", 8, 4, 0.1, 0.4, C | L | V, {1002, -387, 203, 316}, 2, 5, 2, 4},
        {"ebon", 8, 1, -0.9, 0.0, L | V, {1231, -50, 277, 408}, 2, 6, 3, 5},
        {"glasswake", 8, 2, -0.8, 0.0, L | V, {1032, 512, 395, 202}, 2, 6, 3, 5},
        {"cobalt", 8, 4, 0.0, 0.4, C | L | V, {580, 510, 341, 232}, 2, 6, 2, 5},
        {"hollowsun", 8, 1, -0.8, 0.0, L | V, {374, 917, 345, 194}, 2, 6, 3, 5},
        {"rustcrown", 8, 1, -0.9, 0.0, L | V, {-436, 932, 356, 201}, 2, 6, 3, 4},
        {"dregmoor", 8, 4, 0.1, 0.4, C | L | V, {-720, 492, 272, 250}, 2, 6, 2, 4},
        {"pyrewild", 8, 0, -1.0, 0.0, L | V, {-1514, 55, 229, 441}, 2, 6, 3, 5},
    };
    std::set<std::string_view> descriptions;
    for (const auto& expected : regions) {
        const RegionDef& region = GameData::REGIONS[expected.id];
        EXPECT_FALSE(region.ships.empty() || region.modules.empty() || region.drops.empty()) << region.id;
        EXPECT_TRUE(region.desc.size() >= 61 && region.desc.size() <= 103) << region.id;
        // Inserting tells whether the text is new, so two regions sharing a description fail.
        EXPECT_TRUE(descriptions.insert(region.desc).second) << region.id;

        int systems = 0, stations = 0, ores = 0;
        std::vector<double> sec, x, y, planets, belts;
        for (const SystemDef& system : GameData::SYSTEMS) {
            if (system.region != region.id) continue;
            ++systems;
            stations += system.stations.size();
            sec.push_back(system.sec);
            x.push_back(system.map.x);
            y.push_back(system.map.y);
            planets.push_back(system.planets);
            belts.push_back(system.belts);
            EXPECT_FALSE(system.ores.empty()) << system.id;
            for (const std::string_view ore : system.ores) {
                ASSERT_TRUE(GameData::ORES.has(ore)) << ore;
                // The distance from the first row is the ore's row number and so its bit. The
                // check above keeps a missing ore from getting here.
                ores |= 1 << (GameData::ORES.find(ore) - GameData::ORES.rows().data());
            }
        }
        // Takes the values by copy, so it may sort them. It needs at least one value, which holds
        // while the region has a system.
        const auto spans = [&](std::vector<double> values, double least, double most) {
            std::ranges::sort(values);
            EXPECT_EQ(values.front(), least) << region.id;
            EXPECT_EQ(values.back(), most) << region.id;
        };
        EXPECT_EQ(systems, expected.systems) << region.id;
        EXPECT_EQ(stations, expected.stations) << region.id;
        EXPECT_EQ(ores, expected.ores) << region.id;
        spans(sec, expected.least_sec, expected.most_sec);
        spans(x, expected.map.x, expected.map.right());
        spans(y, expected.map.y, expected.map.bottom());
        spans(planets, expected.least_planets, expected.most_planets);
        spans(belts, expected.least_belts, expected.most_belts);
    }
}

TEST(Galaxy, IsSpreadAsItsMinersExpect) {
    std::map<int, int> planets, belts;
    std::map<std::string_view, int> ores;
    std::set<std::string_view> names;
    int dearer_first = 0;
    for (const SystemDef& system : GameData::SYSTEMS) {
        ++planets[system.planets];
        ++belts[system.belts];
        // As a set, so an ore counts once for a system however often it is listed.
        const std::set<std::string_view> kinds(system.ores.begin(), system.ores.end());
        for (const std::string_view ore : kinds) ++ores[ore];
        // Adds 1 where the ores do not run from cheap to dear.
        dearer_first += !std::is_sorted(system.ores.begin(), system.ores.end(), [](auto a, auto b) {
            return GameData::ORES[a].price < GameData::ORES[b].price;
        });
        // Systems and stations go into the same set, so a station may not bear the name of a
        // system either.
        EXPECT_TRUE(names.insert(system.id).second) << system.id;
        for (const std::string_view station : system.stations) EXPECT_TRUE(names.insert(station).second) << station;
        // The limits are 0.02 and 0.65 with a little slack, as a float does not hold such values
        // exactly.
        for (const Color& color : {system.tint, system.star})
            for (const float part : {color.r, color.g, color.b}) EXPECT_TRUE(part >= 0.0199f && part <= 1) << system.id;
        EXPECT_LE(std::max({system.tint.r, system.tint.g, system.tint.b}), 0.6501f) << system.id;
    }
    // Both tables add up to the 155 systems. The ores add up to more, because a system can hold
    // several.
    EXPECT_EQ(planets, (std::map<int, int>{{2, 39}, {3, 42}, {4, 23}, {5, 31}, {6, 20}}));
    EXPECT_EQ(belts, (std::map<int, int>{{1, 12}, {2, 24}, {3, 55}, {4, 42}, {5, 21}, {6, 1}}));
    EXPECT_EQ(ores, (std::map<std::string_view, int>{
                        {"Ferrite", 28}, {"Cobaltine", 71}, {"Lumenite", 125}, {"Voidglass", 104}}));
    EXPECT_EQ(dearer_first, 8);
}

TEST(Galaxy, LeavesRoomForNamesOnTheMap) {
    for (const SystemDef& a : GameData::SYSTEMS)
        for (const SystemDef& b : GameData::SYSTEMS)
            EXPECT_TRUE(&a == &b || length(a.map - b.map) >= 80) << a.id << " and " << b.id;
}

TEST(Galaxy, KnowsRegionAndPiratesOfASystem) {
    EXPECT_EQ(GameData::system_region("Halcyon"), "core");
    // An unknown system has no region but still has pirates: the same "syndicate" that real
    // systems can have, so that answer does not prove that a system exists.
    EXPECT_EQ(GameData::system_region("no such system"), "");
    EXPECT_EQ(GameData::region_name("pyrewild"), "Pyrewild");
    EXPECT_EQ(GameData::region_name(""), "Unknown space");
    EXPECT_EQ(GameData::system_faction("Halcyon"), "freebooters");
    EXPECT_EQ(GameData::system_faction("Rook's Rest"), "syndicate");
    EXPECT_EQ(GameData::system_faction("no such system"), "syndicate");
}

TEST(RegionStock, NamesOnlyWhatStationsMaySell) {
    for (const RegionDef& region : GameData::REGIONS) {
        for (const std::string_view lender : region.stock_from) {
            // A region that takes stock from another must list all that the lender lists, and may
            // add to it.
            EXPECT_THAT(region.ships, IsSupersetOf(GameData::REGIONS[lender].ships)) << region.id << " " << lender;
            EXPECT_THAT(region.modules, IsSupersetOf(GameData::REGIONS[lender].modules)) << region.id << " " << lender;
            EXPECT_THAT(region.drops, IsSupersetOf(GameData::REGIONS[lender].drops)) << region.id << " " << lender;
        }
        // Shared by ships and modules, so an id may appear only once across both lists.
        std::set<std::string_view> once;
        for (const std::string_view id : region.ships) {
            EXPECT_TRUE(once.insert(id).second) << region.id << " " << id;
            EXPECT_TRUE(GameData::SHIPS.has(id) && !GameData::SHIPS[id].npc) << region.id << " " << id;
        }
        for (const std::string_view id : region.modules) {
            EXPECT_TRUE(once.insert(id).second) << region.id << " " << id;
            EXPECT_TRUE((GameData::is_module(id) && !GameData::MODULES[id].npc) ||
                        (GameData::is_drone(id) && !GameData::DRONES[id].npc))
                << region.id << " " << id;
        }
        // Drops may repeat what the region sells, so they are not checked against the set, but
        // some region has to sell each of them.
        for (const std::string_view id : region.drops)
            EXPECT_FALSE(GameData::regions_selling(GameData::Stock::MODULES, id).empty()) << region.id << " " << id;
    }
    for (const HullDef& hull : GameData::SHIPS)
        EXPECT_EQ(GameData::regions_selling(GameData::Stock::SHIPS, hull.id).empty(), hull.npc) << hull.id;
    for (const DroneDef& drone : GameData::DRONES)
        EXPECT_EQ(GameData::regions_selling(GameData::Stock::MODULES, drone.id).empty(), drone.npc) << drone.id;
}

TEST(RegionStock, TellsWhereAThingIsSold) {
    using enum GameData::Stock;
    // The names come in the order of the region table, not sorted.
    EXPECT_THAT(GameData::regions_selling(SHIPS, "wren"),
                ElementsAre("Core Worlds", "Aurelian Concord", "Seraph Reach"));
    EXPECT_THAT(GameData::regions_selling(SHIPS, "ferry_frigate"), SizeIs(22));
    EXPECT_THAT(GameData::regions_selling(MODULES, "probe_launcher_1"), IsEmpty());
    EXPECT_THAT(GameData::regions_selling(MODULES, "siege_2"), ElementsAre("Pale Choir", "Ebon Litany"));
    EXPECT_THAT(GameData::regions_selling(MODULES, "strip_miner"),
                ElementsAre("Ashen Drift", "Emberwaste", "Glasswake", "Cobalt Shelf", "Dregmoor", "Pyrewild"));
    EXPECT_THAT(GameData::regions_selling(MODULES, "smuggler_hold"),
                ElementsAre("Syndicate Reach", "Gloam Expanse", "Thornveil Marches", "Coldharbor", "Starless Deep",
                            "Hollow Sun", "Rustcrown", "Dregmoor"));

    EXPECT_TRUE(GameData::region_sells_ship("core", "wren"));
    EXPECT_FALSE(GameData::region_sells_ship("reach", "wren"));
    EXPECT_TRUE(GameData::region_sells_ship("core", "cutter")); // what no region lists is sold in all
    EXPECT_TRUE(GameData::region_sells_module("emberwaste", "probe_launcher_1"));
    EXPECT_TRUE(GameData::region_sells_module("", "probe_launcher_1"));
    // Without a region only unlisted things are sold; this one is listed somewhere, so the answer
    // is no.
    EXPECT_FALSE(GameData::region_sells_module("", "pulse_laser_1"));
}

TEST(RegionStock, SomeThingsComeFromOneBaseRegionOnly) {
    const std::map<std::string_view, std::vector<std::string_view>> expected = {
        {"core",
         {"aloe", "wren", "quill", "armor_membrane_em_1", "armor_membrane_th_1", "armor_membrane_kin_1",
          "armor_membrane_exp_1"}},
        {"reach",
         {"lantern", "outrider", "hussar", "gladius", "claymore", "longbow", "mortar", "canker", "shock_s_2",
          "shock_m_1", "shock_m_2", "bomb_s_2", "bomb_m_1", "bomb_m_2", "corrosion_s_2", "corrosion_m_1"}},
        {"ashen", {"mule", "bulwark", "miner_2", "armor_membrane_multi_1"}},
        {"veil",
         {"lumen", "meridian", "aurora", "umbra", "harpy", "brand", "monolith", "crucible", "conduit_m_2",
          "conduit_l_1"}},
        {"gloam", {"goliath", "shock_l_2", "bomb_l_2"}},
        {"choir",
         {"fighter_assault_2", "fighter_lance_2", "fighter_torpedo_2", "fighter_interceptor_2", "shock_c_2", "bomb_c_2",
          "cap_laser_2", "cap_rail_2", "siege_2", "conduit_xl_2", "corrosion_xl_2"}},
        {"crown",
         {"voyager", "odyssey", "pioneer", "shield_amp_em_2", "shield_amp_th_2", "shield_amp_kin_2",
          "shield_amp_exp_2"}},
    };
    std::map<std::string_view, std::vector<std::string_view>> sellers;
    for (const RegionDef& region : GameData::REGIONS) {
        // Borrowed stock would hide where a thing comes from. The "wren" is sold in three regions,
        // but "core" alone has it without borrowing.
        if (!region.stock_from.empty()) continue;
        for (const auto* list : {&region.ships, &region.modules})
            for (const std::string_view id : *list) sellers[id].push_back(region.id);
    }
    for (const auto& [region, ids] : expected)
        for (const std::string_view id : ids) EXPECT_THAT(sellers[id], ElementsAre(region)) << id;
}

TEST(LightYears, SpreadTheGalaxyUnevenly) {
    std::vector<double> links;
    std::set<std::string_view> lonely;
    for (const SystemDef& system : GameData::SYSTEMS) {
        ASSERT_TRUE(GalaxyLy::POS.has(system.id)) << system.id;
        const Vec3 at = GalaxyLy::pos_ly(system.id);
        EXPECT_TRUE(at.x >= -100.57 && at.x <= 99.79 && at.y >= -109.26 && at.y <= 83.56) << system.id;
        EXPECT_TRUE(at.z >= -4.29 && at.z <= 3.78) << system.id;
        // Light years follow the map only loosely: a system may lie up to 80 away from its scaled
        // place on the map.
        EXPECT_LE(length(Vec2(at.x, at.y) - system.map * GalaxyLy::LY_PER_MAP), 80) << system.id;
        for (const std::string_view link : system.links) links.push_back(GalaxyLy::ly(system.id, link));
        // The search leaves out the system itself, so an empty result means that no other lies
        // within 22 light years.
        if (GalaxyLy::within(system.id, 22).empty()) lonely.insert(system.id);
    }
    EXPECT_EQ(GalaxyLy::POS.size(), 155);
    EXPECT_THAT(lonely, ElementsAre("Corara Hold", "Selhollow")); // beyond any drive
    std::ranges::sort(links);
    EXPECT_EQ(GalaxyLy::fmt_ly(links.front()), "2.6 ly");
    EXPECT_EQ(GalaxyLy::fmt_ly(links.back()), "36.4 ly");
    // Each connection is in the list twice, once from either end, which leaves the median as it
    // is.
    EXPECT_NEAR(links[links.size() / 2], 9, 0.5);
}

TEST(LightYears, MeasureBetweenSystems) {
    EXPECT_NEAR(GalaxyLy::ly("Halcyon", "Lyre"), 2.645, 0.0005);
    EXPECT_EQ(GalaxyLy::ly("Argard", "Argard"), 0);
    // Infinity fails any test against a range, so an unknown system is never in reach. This goes
    // even for an unknown name measured against itself, where equal names alone would suggest 0.
    EXPECT_TRUE(std::isinf(GalaxyLy::ly("Halcyon", "no such system")));
    EXPECT_TRUE(std::isinf(GalaxyLy::ly("no such system", "no such system")));

    const auto nearest = GalaxyLy::within("Corara Hold", 36);
    ASSERT_THAT(nearest, SizeIs(1));
    EXPECT_EQ(GalaxyLy::fmt_ly(nearest[0].ly), "35.2 ly");
    EXPECT_EQ(GalaxyLy::fmt_ly(GalaxyLy::within("Selhollow", 30).front().ly), "29.1 ly");
    // Passes the exact distance back in, not the rounded 35.2, which could fall short of it.
    EXPECT_THAT(GalaxyLy::within("Corara Hold", nearest[0].ly), SizeIs(1)); // the limit itself is in reach
    // All 155 but the one asked about.
    EXPECT_THAT(GalaxyLy::within("Halcyon", 1000), SizeIs(154));
    EXPECT_THAT(GalaxyLy::within("no such system", 1000), IsEmpty());
    for (const auto& near : GalaxyLy::within("Kessel", 15)) {
        EXPECT_LE(near.ly, 15);
        EXPECT_EQ(near.ly, GalaxyLy::ly("Kessel", near.system));
    }
}

// The plain search that tells what a route is.
static std::vector<std::string_view> searched_route(std::string_view from, std::string_view to) {
    if (from == to) return {from};
    // Holds for each system the one it was first reached from. The start has an empty name, which
    // ends the walk back.
    std::map<std::string_view, std::string_view> reached_from{{from, ""}};
    std::vector<std::string_view> queue{from};
    // Goes by index because the queue grows inside the loop, which could invalidate iterators.
    // Systems are taken in the order they were reached, so nearer ones come first and the first
    // way found is a shortest one.
    for (size_t i = 0; i < queue.size(); ++i)
        for (const std::string_view link : GameData::SYSTEMS[queue[i]].links) {
            // A system already reached keeps its first predecessor. Among equally short routes,
            // the order of the links thus decides.
            if (!reached_from.emplace(link, queue[i]).second) continue;
            if (link != to) {
                queue.push_back(link);
                continue;
            }
            std::vector<std::string_view> route;
            // Walks back from the goal and puts each system in front, so the route reads from the
            // start.
            for (std::string_view at = to; !at.empty(); at = reached_from[at]) route.insert(route.begin(), at);
            return route;
        }
    return {};
}

TEST(Routes, AreThoseOfAPlainSearch) {
    int pair = 0;
    for (const SystemDef& from : GameData::SYSTEMS)
        for (const SystemDef& to : GameData::SYSTEMS) {
            // Takes one ordered pair in seven, 3432 of 24025, to save time. As 155 is one more
            // than a multiple of 7, the targets shift with each start, and seven starts in a row
            // cover them all.
            if (++pair % 7) continue;
            const auto route = searched_route(from.id, to.id);
            ASSERT_EQ(Routes::find(from.id, to.id), route) << from.id << " to " << to.id;
            // Counts the steps between systems: 0 from a system to itself, and -1 for an empty
            // route. The cast comes before the subtraction because an unsigned 0 - 1 would wrap.
            ASSERT_EQ(Routes::jumps(from.id, to.id), static_cast<int>(route.size()) - 1);
        }
}

TEST(Routes, ReachEverySystemFromTheFirst) {
    // A tie: "Lyre" links to both ends as well, so the way through it is just as short. That
    // "Verin" wins comes from the order of the links.
    EXPECT_THAT(Routes::find("Halcyon", "Thessaly"), ElementsAre("Halcyon", "Verin", "Thessaly"));
    EXPECT_THAT(Routes::find("Halcyon", "no such system"), IsEmpty());
    EXPECT_EQ(Routes::jumps("no such system", "Halcyon"), -1);

    const auto systems = Routes::outward("Halcyon");
    // The start is among them, so 155 means that no system is cut off.
    ASSERT_THAT(systems, SizeIs(155));
    std::set<std::string_view> farthest;
    for (const SystemDef* system : systems)
        if (Routes::jumps("Halcyon", system->id) >= 12) farthest.insert(system->id);
    // The set sorts by name, so the names here are in alphabetical order and not by distance.
    EXPECT_THAT(farthest, ElementsAre("Corara Hold", "Elamar Prime", "Hesum"));
    EXPECT_EQ(Routes::jumps("Halcyon", "Hesum"), 12);
}

} // namespace kt
