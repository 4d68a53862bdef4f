// What one meets in the raids: their arenas, their bosses, and what tells of danger.

#include "engine/base/text.h"
#include "gallery/in_raid.h"
#include "gallery/in_space.h"
#include "game/raids/raid_models.h"
#include "game/raids/zone_look.h"

namespace kt {

namespace {

void draw_arrivals(Gallery& gallery) {
    // Each pair of size and raid gets its own short-lived InRaid, which ends right after its
    // picture.
    for (const auto& [width, height, name] : WINDOW_SIZES)
        for (const RaidDef& raid : RaidData::RAIDS)
            InRaid(gallery, width, height, raid.id).save(strf("arrival_%s_%s", raid.id, name), 1);
}

// Every sort of danger at once, as a pilot sees it; then the way home.
void draw_danger(Gallery& gallery) {
    for (const auto& [width, height, name] : WINDOW_SIZES) {
        const InRaid in(gallery, width, height, "hollow_sun");
        Raids& raids = in.raids();
        SpaceGame& game = in.game();
        game.camera_rig->set_distance(190);
        game.camera_rig->pitch = 0.3;
        // A plain Fight replaces the raid's own, so the scene holds just what is put into it
        // below. Setting the state by hand skips the rest of the countdown.
        raids.fight = std::make_unique<Fight>();
        raids.state = RaidState::FIGHT;
        Fight& fight = *raids.fight;
        // Started before anything is spawned, and before its spot is read for the boss and the
        // directions.
        fight.start(raids);
        raids.hide_banner(); // of the countdown
        // With 1e9 hit points the boss outlasts the group's fire until the pictures are done.
        fight.spawn_boss(HullRef("syn_juggernaut"), {.name = "Ignis", .hp = 1e9, .radius = 60},
                         RaidModels::hull(HullRef("syn_juggernaut"), 60, {1.0, 0.45, 0.1}), fight.spot);
        const Vec3 here = game.player->position(), ahead = normalized(fight.spot - here);
        // Points to the player's right when facing the boss: ahead (0, 0, -1) and UP (0, 1, 0)
        // give (1, 0, 0).
        const Vec3 side = glm::cross(ahead, UP);
        // A time of 6 outlasts both pictures, which are taken 3.5 and then 1 later, at about 4.5.
        fight.zone(ZoneShape::SPHERE, {.at = here, .t = 6, .pct = 0.01});
        // Follows the sixth member, so the group has to have at least six.
        fight.zone(ZoneShape::SPHERE, {.follow = raids.members()[5], .t = 6, .pct = 0.01});
        // Lies ahead and to the left. Its centre is about 460 from the player, so with a radius of
        // 160 its edge stays some 300 away.
        fight.zone(
            ZoneShape::SPHERE,
            {.at = here + ahead * 380.0 - side * 260.0, .r = 160, .t = 20, .hazard = true, .col = {0.55, 1.0, 0.25}});
        // From the boss's spot to a point 330 to the right of the player, so the line isn't aimed
        // at the ship itself.
        const Vec3 aim = here + side * 330.0 - fight.spot;
        fight.zone(ZoneShape::LINE, {.dir = aim, .r = 90, .r2 = 4500, .t = 6, .pct = 0.01, .col = {1.0, 0.85, 0.4}});
        in.save(strf("danger_%s", name), 3.5);
        gallery.app.view().set_scale(1.3); // as on a handheld with large texts
        in.save(strf("danger_large_%s", name), 1);
        // Back to the normal scale before the conduit is pictured and the next size begins.
        gallery.app.view().set_scale(1);
        // The fight has to clean up before it is destroyed. The reference to it is dead after the
        // reset, so nothing below may use it.
        fight.cleanup();
        raids.fight.reset();
        raids.state = RaidState::WON;
        raids.exit_portal = RaidFights::make_portal(raids, here + ahead * 700.0);
        game.camera_rig->set_distance(90);
        game.player->set_position(raids.exit_portal->position() -
                                  ahead * 380.0); // nearer, it would take the group home
        in.save(strf("conduit_%s", name), 0.1);
    }
}

void draw_places(Gallery& gallery) {
    for (const RaidDef& raid : RaidData::RAIDS) {
        const InRaid in(gallery, 1920, 1080, raid.id);
        in.hud().set_visible(false);
        in.save(strf("place_%s", raid.id), 0.1);
        // Only an arena with a sun object gets the second view. The name of that picture carries
        // no raid id, which fits as long as one arena has such an object.
        if (!in.raids().arena_data.sun_obj) continue;
        in.game().player->set_position(in.raids().center + Vec3(250, -60, 1500));
        in.game().camera_rig->set_distance(120);
        in.game().camera_rig->pitch = 0.02;
        // Added to the yaw that the camera already has, while distance and pitch are set outright.
        in.game().camera_rig->yaw += 0.2;
        in.save("citadel", 0.1);
    }
}

// Each beside a battleship.
void draw_models(Gallery& gallery) {
    using R = RaidModels;
    // The radius is kept beside the model because it frames the picture: both the camera and the
    // battleship are placed by it.
    struct Exhibit {
        double r;
        R::Model model;
    };
    std::vector<Exhibit> exhibits;
    const auto hull = [&](const char* id, double r, const Color& color) {
        exhibits.push_back({r, R::hull(HullRef(id), r, color)});
    };
    hull("hive_mother", 50, {0.5, 1.0, 0.3});
    exhibits.push_back({55, R::station(55, {1.0, 0.35, 0.2})});
    hull("veil_exarch", 55, {1.0, 0.85, 0.4});
    hull("syn_juggernaut", 60, {1.0, 0.45, 0.1});
    hull("fb_galleon", 45, {1.0, 0.85, 0.4});
    hull("fb_galleon", 45, {0.6, 0.35, 1.0});
    hull("hive_colossus", 90, {1.0, 0.55, 0.15});
    exhibits.push_back({RaidFights::SUN_R, R::station(RaidFights::SUN_R, {1.0, 0.3, 0.15})});
    for (const int i : {0, 1, 2, 3})
        exhibits.push_back(
            {RaidFights::PLANET_RADII[i], R::bastion(RaidFights::PLANET_RADII[i], 40 + i, RaidFights::PLANET_COLS[i])});
    exhibits.push_back({16, R::orb(16, {0.7, 1.0, 0.3}, 2)});
    // Built with 18 but framed with 30, which moves the camera back from 2.6 * 18 + 10 = 57 to 88
    // units.
    exhibits.push_back({30, R::pylon(18, {0.4, 0.7, 1.0})});
    exhibits.push_back({10, R::drone(10, {0.5, 0.3, 1.0})});
    exhibits.push_back({12, R::drone(12, {1.0, 0.9, 0.5})});

    // The list has exactly sixteen exhibits for these 4 by 4 cells, so adding one calls for a
    // larger sheet.
    PictureSheet sheet(4, 4, 640, 480);
    // Not const, because the model is moved out of the exhibit into its scene. Each exhibit can be
    // shown only once.
    for (Exhibit& exhibit : exhibits) {
        const InSpace space(gallery, 640, 480, "Solace", {0.8, 0.5, 0.7});
        const double r = exhibit.r;
        space.put(std::move(exhibit.model), Vec3(0)).set_rotation_deg({0, 140, 0});
        // The place follows the radius but the ship keeps its size, so it serves as a measure for
        // the models.
        space.put(MeshGen::ship_model(HullRef("monolith")), {0.8 * r, -0.9 * r, 1.3 * r}).set_rotation_deg({0, 70, 0});
        // Grows with the model, so that large and small ones fill their cells about alike. For r =
        // 50 this is (15, 25, 140).
        space.camera->set_position(Vec3(0.3, 0.5, 2.6) * r + Vec3(0, 0, 10));
        space.camera->look_at(Vec3(0));
        sheet.add(space.picture());
    }
    gallery.save("bosses", sheet);
}

// The two galleons as one sees them while they are kept apart.
void draw_twins(Gallery& gallery) {
    const InSpace space(gallery, 1280, 800, "Solace", {0.8, 0.5, 0.7});
    // The galleons are 800 apart and 1350 deep, each about 16 degrees off the straight view from
    // the origin.
    space.put(RaidModels::hull(HullRef("fb_galleon"), 45, {1.0, 0.85, 0.4}), {-400, 0, -1350});
    space.put(RaidModels::hull(HullRef("fb_galleon"), 45, {0.6, 0.35, 1.0}), {400, 0, -1350});
    space.put(MeshGen::ship_model(HullRef("monolith")), {0, -30, -120});
    gallery.save("twins", space.picture());
}

// Each sort of zone from behind a battleship inside, and from a kilometre or more outside; early, then late.
void draw_zones(Gallery& gallery) {
    using enum ZoneShape;
    using Mood = ZoneLook::Mood;
    // Fields that an area doesn't name keep their defaults, so the first four rows use the default
    // shape. For the band, the ship's 500 lies between its r of 120 and r2 of 1020.
    const struct {
        ZoneArea area;
        Mood mood;
        Color color;
        double inside; // where the ship is, along the nose
    } zones[] = {
        {{.r = 150}, Mood::BURSTS, {1.0, 0.3, 0.2}, 0},
        {{.r = 150}, Mood::LASTS, {0.55, 1.0, 0.25}, 0},
        {{.r = 150}, Mood::LASTS, {1.0, 0.3, 0.05}, 0},
        {{.r = 300}, Mood::CALLS, {1.0, 0.9, 0.5}, 0},
        {{.shape = BAND, .r = 120, .r2 = 1020}, Mood::BURSTS, {0.9, 0.6, 0.35}, 500},
        {{.shape = LINE, .r = 90, .r2 = 4500}, Mood::BURSTS, {1.0, 0.85, 0.4}, 800},
        {{.shape = CONE, .r2 = 4000, .half = radians(25)}, Mood::BURSTS, {1.0, 0.75, 0.3}, 800},
        {{.shape = LINE, .r = 150, .r2 = 3000}, Mood::SHELTERS, RaidFights::C_SAFE, 250},
    };
    // One row for each zone. The four columns are inside early, inside late, outside early and
    // outside late, in the order in which the loops below add them.
    PictureSheet sheet(4, std::ssize(zones), 640, 400);
    for (const auto& zone : zones) {
        for (const bool inside : {true, false}) {
            const InSpace space(gallery, 640, 400, "Calder", {0.8, 0.3, 0.7});
            const Vec3 ship = FORWARD * zone.inside;
            auto& look = space.stage.add<ZoneLook>(zone.area, zone.mood, zone.color);
            space.put(MeshGen::ship_model(HullRef("monolith")), ship).set_rotation_deg({0, 20, 0});
            space.camera->set_position(ship + (inside ? Vec3(50, 35, 130) : Vec3(700, 260, 800)));
            space.camera->look_at(ship);
            // The star is placed along the camera's view, so this has to come after look_at(). It
            // gives the outside pictures something bright behind the zone.
            if (!inside)
                space.put(MeshGen::star_model(2600, {1.0, 0.55, 0.2}),
                          space.camera->forward() * 14000.0 + Vec3(0, 1800, 0));
            // Both ages use the same scene and camera, so the two pictures differ by the look of
            // the zone alone.
            for (const double age : {0.25, 0.85}) {
                look.set_age(age);
                sheet.add(space.picture(0.2));
            }
        }
    }
    gallery.save("zones", sheet);
}

void draw_raids(Gallery& gallery) {
    draw_models(gallery);
    draw_twins(gallery);
    draw_zones(gallery);
    draw_danger(gallery);
    draw_places(gallery);
    draw_arrivals(gallery);
}

const GalleryTopic TOPIC("raids", "arenas, bosses and the marks of danger", draw_raids);

} // namespace

} // namespace kt
