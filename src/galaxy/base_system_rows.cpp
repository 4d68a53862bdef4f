#include "galaxy/galaxy_rows.h"

namespace kt {

// clang-format off
static constexpr SystemDef SYSTEMS[] = {
    // Core Worlds
    {.id = "Halcyon", .region = "core", .sec = 1, .map = {0, 0}, .tint = {0.22, 0.32, 0.6}, .star = {1, 0.93, 0.78},
     .links = {"Aster", "Verin", "Solace", "Lyre"}, .planets = 4, .belts = 2, .stations = {"Meridian Trade Hub"},
     .ores = {"Ferrite", "Ferrite", "Cobaltine"}},
    {.id = "Solace", .region = "core", .sec = 0.9, .map = {-83, -120}, .tint = {0.25, 0.37, 0.57},
     .star = {1, 0.89, 0.75}, .links = {"Halcyon", "Aster"}, .planets = 5, .belts = 1,
     .stations = {"Solace Pilot Academy"}, .ores = {"Ferrite", "Ferrite", "Cobaltine"}},
    {.id = "Lyre", .region = "core", .sec = 0.9, .map = {150, -43}, .tint = {0.2, 0.31, 0.56},
     .star = {1, 0.94, 0.72}, .links = {"Halcyon", "Verin", "Thessaly"}, .planets = 3, .belts = 1,
     .stations = {"Lyre Commerce Exchange"}, .ores = {"Ferrite", "Ferrite", "Cobaltine"}},
    {.id = "Aster", .region = "core", .sec = 0.8, .map = {-150, 76}, .tint = {0.2, 0.37, 0.52},
     .star = {1, 0.93, 0.75}, .links = {"Halcyon", "Verin", "Calder", "Solace", "Cinder"}, .planets = 5, .belts = 3,
     .stations = {"Aster Mining Collective"}, .ores = {"Ferrite", "Ferrite", "Cobaltine"}},
    {.id = "Verin", .region = "core", .sec = 0.6, .map = {71, 110}, .tint = {0.16, 0.24, 0.48},
     .star = {1, 0.9, 0.73}, .links = {"Halcyon", "Aster", "Kessel", "Lyre", "Thessaly"}, .planets = 5, .belts = 2,
     .stations = {"Verin Naval Yard"}, .ores = {"Ferrite", "Cobaltine", "Lumenite"}},

    // Syndicate Reach
    {.id = "Calder", .region = "reach", .sec = 0.5, .map = {-250, 230}, .tint = {0.49, 0.09, 0.07},
     .star = {1, 0.82, 0.55}, .links = {"Aster", "Kessel", "Cinder", "Brannoch"}, .planets = 4, .belts = 5,
     .stations = {"Calder Refinery"}, .ores = {"Cobaltine", "Cobaltine", "Lumenite"}},
    {.id = "Kessel", .region = "reach", .sec = 0.3, .map = {10, 290}, .tint = {0.42, 0.1, 0.15},
     .star = {1, 0.93, 0.76}, .links = {"Verin", "Calder", "Dusk", "Morrow Deep", "Brannoch", "Vigil"}, .planets = 4,
     .belts = 3, .stations = {"Kessel Free Port"}, .ores = {"Cobaltine", "Cobaltine", "Lumenite"}},
    {.id = "Brannoch", .region = "reach", .sec = 0.2, .map = {-145, 349}, .tint = {0.4, 0.16, 0.11},
     .star = {1, 0.6, 0.4}, .links = {"Calder", "Kessel", "Morrow Deep"}, .planets = 4, .belts = 4,
     .stations = {"Brannoch Smugglers' Den"}, .ores = {"Cobaltine", "Lumenite", "Voidglass"}},
    {.id = "Dusk", .region = "reach", .sec = 0.1, .map = {103, 409}, .tint = {0.37, 0.09, 0.17},
     .star = {1, 0.93, 0.77}, .links = {"Kessel", "Morrow Deep", "Scarrow"}, .planets = 2, .belts = 3,
     .ores = {"Lumenite", "Lumenite", "Voidglass"}},
    {.id = "Morrow Deep", .region = "reach", .sec = 0, .map = {-19, 431}, .tint = {0.38, 0.07, 0.06},
     .star = {1, 0.8, 0.58}, .links = {"Dusk", "Kessel", "Brannoch", "Ninefold"}, .planets = 4, .belts = 3,
     .stations = {"Syndicate Hideout"}, .ores = {"Voidglass", "Voidglass", "Lumenite"}},
    {.id = "Scarrow", .region = "reach", .sec = 0, .map = {320, 520}, .tint = {0.36, 0.08, 0.13},
     .star = {1, 0.78, 0.55}, .links = {"Dusk", "Gallowmark"}, .planets = 2, .belts = 5,
     .ores = {"Lumenite", "Voidglass"}},

    // Ashen Drift
    {.id = "Cinder", .region = "ashen", .sec = 0.6, .map = {-420, 158}, .tint = {0.5, 0.3, 0.13},
     .star = {1, 0.91, 0.76}, .links = {"Aster", "Calder", "Kiln", "Slag"}, .planets = 4, .belts = 5,
     .stations = {"Cinder Ore Exchange"}, .ores = {"Ferrite", "Cobaltine", "Lumenite"}},
    {.id = "Kiln", .region = "ashen", .sec = 0.4, .map = {-552, 88}, .tint = {0.44, 0.29, 0.08},
     .star = {1, 0.94, 0.76}, .links = {"Cinder", "Slag", "Hollowmere"}, .planets = 3, .belts = 5,
     .stations = {"Kiln Deepcore Refinery"}, .ores = {"Cobaltine", "Cobaltine", "Lumenite"}},
    {.id = "Slag", .region = "ashen", .sec = 0.3, .map = {-586, 230}, .tint = {0.46, 0.24, 0.11},
     .star = {1, 0.57, 0.39}, .links = {"Cinder", "Kiln", "Ashfall"}, .planets = 4, .belts = 6,
     .stations = {"Slag Prospectors' Camp"}, .ores = {"Cobaltine", "Cobaltine", "Lumenite"}},
    {.id = "Hollowmere", .region = "ashen", .sec = 0.1, .map = {-649, -90}, .tint = {0.42, 0.32, 0.09},
     .star = {1, 0.81, 0.55}, .links = {"Kiln", "Ashfall", "Driftmoor"}, .planets = 3, .belts = 4,
     .ores = {"Lumenite", "Lumenite", "Voidglass"}},
    {.id = "Ashfall", .region = "ashen", .sec = 0, .map = {-740, 129}, .tint = {0.37, 0.21, 0.11},
     .star = {1, 0.83, 0.59}, .links = {"Slag", "Hollowmere", "Pyreholt"}, .planets = 2, .belts = 4,
     .ores = {"Lumenite", "Lumenite", "Voidglass"}},

    // Veil Marches
    {.id = "Thessaly", .region = "veil", .sec = 0.7, .map = {340, -40}, .tint = {0.36, 0.19, 0.53},
     .star = {1, 0.98, 0.89}, .links = {"Lyre", "Verin", "Orison"}, .planets = 4, .belts = 2,
     .stations = {"Thessaly Naval Shipyards"}, .ores = {"Ferrite", "Cobaltine", "Cobaltine"}},
    {.id = "Orison", .region = "veil", .sec = 0.5, .map = {539, 116}, .tint = {0.35, 0.2, 0.53},
     .star = {0.9, 0.94, 1}, .links = {"Thessaly", "Vigil", "Sable"}, .planets = 5, .belts = 3,
     .stations = {"Orison Cathedral Market"}, .ores = {"Cobaltine", "Cobaltine", "Lumenite"}},
    {.id = "Vigil", .region = "veil", .sec = 0.3, .map = {516, 260}, .tint = {0.39, 0.19, 0.46},
     .star = {1, 0.96, 0.92}, .links = {"Orison", "Kessel", "Reliquary"}, .planets = 5, .belts = 4,
     .stations = {"Vigil Bastion"}, .ores = {"Cobaltine", "Lumenite", "Lumenite"}},
    {.id = "Sable", .region = "veil", .sec = 0.1, .map = {690, 111}, .tint = {0.3, 0.21, 0.46},
     .star = {0.75, 0.86, 1}, .links = {"Orison", "Reliquary"}, .planets = 2, .belts = 4,
     .ores = {"Lumenite", "Lumenite", "Voidglass"}},
    {.id = "Reliquary", .region = "veil", .sec = 0, .map = {669, 260}, .tint = {0.34, 0.21, 0.44},
     .star = {0.76, 0.87, 1}, .links = {"Sable", "Vigil", "Vespers"}, .planets = 5, .belts = 2,
     .stations = {"Covenant Reliquary"}, .ores = {"Voidglass", "Voidglass", "Lumenite"}},

    // Gloam Expanse
    {.id = "Gallowmark", .region = "gloam", .sec = 0, .map = {300, 669}, .tint = {0.34, 0.08, 0.21},
     .star = {1, 0.62, 0.39}, .links = {"Scarrow", "Rook's Rest"}, .planets = 3, .belts = 4,
     .ores = {"Lumenite", "Lumenite", "Voidglass"}},
    {.id = "Rook's Rest", .region = "gloam", .sec = -0.2, .map = {130, 690}, .tint = {0.32, 0.05, 0.2},
     .star = {0.95, 0.4, 0.6}, .links = {"Gallowmark", "Ninefold", "Blackwake"}, .planets = 4, .belts = 3,
     .stations = {"Rook's Rest Black Market"}, .ores = {"Voidglass", "Voidglass", "Lumenite"}},
    {.id = "Ninefold", .region = "gloam", .sec = -0.3, .map = {-9, 640}, .tint = {0.28, 0.05, 0.14},
     .star = {0.93, 0.47, 0.63}, .links = {"Morrow Deep", "Rook's Rest", "Blackwake"}, .planets = 2, .belts = 3,
     .ores = {"Voidglass", "Voidglass", "Lumenite"}},
    {.id = "Blackwake", .region = "gloam", .sec = -0.5, .map = {-90, 780}, .tint = {0.27, 0.07, 0.19},
     .star = {1, 0.62, 0.41}, .links = {"Rook's Rest", "Ninefold"}, .planets = 2, .belts = 3,
     .ores = {"Voidglass", "Voidglass"}},

    // Emberwaste
    {.id = "Pyreholt", .region = "emberwaste", .sec = 0, .map = {-876, 211}, .tint = {0.42, 0.15, 0.04},
     .star = {1, 0.42, 0.22}, .links = {"Ashfall", "Grist", "Tallow Deep"}, .planets = 4, .belts = 4,
     .ores = {"Lumenite", "Lumenite", "Voidglass"}},
    {.id = "Grist", .region = "emberwaste", .sec = -0.2, .map = {-1071, 110}, .tint = {0.36, 0.09, 0.05},
     .star = {0.93, 0.41, 0.22}, .links = {"Pyreholt", "The Furnace"}, .planets = 2, .belts = 5,
     .ores = {"Voidglass", "Voidglass", "Lumenite"}},
    {.id = "Tallow Deep", .region = "emberwaste", .sec = -0.3, .map = {-850, 400}, .tint = {0.33, 0.15, 0.04},
     .star = {1, 0.59, 0.38}, .links = {"Pyreholt", "The Furnace"}, .planets = 4, .belts = 4,
     .ores = {"Voidglass", "Voidglass", "Lumenite"}},
    {.id = "The Furnace", .region = "emberwaste", .sec = -0.5, .map = {-1080, 246}, .tint = {0.32, 0.13, 0.06},
     .star = {0.92, 0.4, 0.23}, .links = {"Grist", "Tallow Deep"}, .planets = 3, .belts = 4, .ores = {"Voidglass"}},

    // Pale Choir
    {.id = "Vespers", .region = "choir", .sec = 0, .map = {820, 268}, .tint = {0.28, 0.3, 0.41},
     .star = {0.88, 0.92, 1}, .links = {"Reliquary", "Canticle", "Lament"}, .planets = 3, .belts = 3,
     .ores = {"Lumenite", "Lumenite", "Voidglass"}},
    {.id = "Canticle", .region = "choir", .sec = -0.2, .map = {1030, 150}, .tint = {0.28, 0.28, 0.41},
     .star = {0.91, 0.89, 1}, .links = {"Vespers", "Requiem"}, .planets = 5, .belts = 4,
     .stations = {"Choir Sanctum"}, .ores = {"Voidglass", "Voidglass", "Lumenite"}},
    {.id = "Lament", .region = "choir", .sec = -0.3, .map = {939, 360}, .tint = {0.26, 0.29, 0.38},
     .star = {0.76, 0.88, 1}, .links = {"Vespers", "Requiem"}, .planets = 2, .belts = 3,
     .ores = {"Lumenite", "Voidglass", "Voidglass"}},
    {.id = "Requiem", .region = "choir", .sec = -0.5, .map = {1030, 247}, .tint = {0.22, 0.23, 0.31},
     .star = {0.9, 0.9, 1}, .links = {"Canticle", "Lament"}, .planets = 2, .belts = 3, .ores = {"Voidglass"}},

    // Hollow Crown
    {.id = "Driftmoor", .region = "crown", .sec = 0, .map = {-678, -250}, .tint = {0.09, 0.37, 0.33},
     .star = {0.88, 0.94, 1}, .links = {"Hollowmere", "Saltgrave", "Wrackline"}, .planets = 3, .belts = 3,
     .ores = {"Lumenite", "Lumenite", "Voidglass"}},
    {.id = "Saltgrave", .region = "crown", .sec = -0.2, .map = {-570, -355}, .tint = {0.09, 0.35, 0.3},
     .star = {0.91, 0.94, 1}, .links = {"Driftmoor", "Kingsfall"}, .planets = 4, .belts = 3,
     .stations = {"Freeholders' Rest"}, .ores = {"Voidglass", "Voidglass", "Lumenite"}},
    {.id = "Wrackline", .region = "crown", .sec = -0.3, .map = {-780, -366}, .tint = {0.08, 0.31, 0.32},
     .star = {1, 0.98, 0.9}, .links = {"Driftmoor", "Kingsfall"}, .planets = 3, .belts = 4,
     .ores = {"Lumenite", "Voidglass", "Voidglass"}},
    {.id = "Kingsfall", .region = "crown", .sec = -0.5, .map = {-649, -480}, .tint = {0.08, 0.31, 0.27},
     .star = {0.81, 1, 0.93}, .links = {"Saltgrave", "Wrackline"}, .planets = 2, .belts = 4, .ores = {"Voidglass"}},
};
// clang-format on

std::span<const SystemDef> base_systems() { return SYSTEMS; }

} // namespace kt
