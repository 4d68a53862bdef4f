/*
 * Photographs space as the player sees it, at both window sizes: a mining ship before a rock, then
 * a dreadnought among pirates. Both scenes take an undocked ship from launch and place things by
 * the camera's rays, so what matters lands at known spots of the screen. Each scene gets its own
 * game, because the ship, its locks and its effects would otherwise show up in the next one.
 */
#include "engine/base/text.h"
#include "gallery/in_game.h"
#include "game/core/camera_rig.h"
#include "game/pirates.h"
#include "game/ship_orders.h"
#include "game/star_system.h"
#include "game/stores.h"
#include "game/travel.h"
#include "screen/object_menus.h"
#include "screen/windows/overview_editor.h"

namespace kt {

// Makes the ship invulnerable before it leaves the dock, and returns the player's ship as the game
// knows it after undocking.
static Ship& launch(SpaceGame& game, std::string_view hull, const Fit& fit) {
    fly(game, hull, fit).invulnerable = true;
    game.travel.undock();
    return *game.player;
}

static void draw_belt(const InGame& in, std::string_view name) {
    SpaceGame& game = in.game();
    Ship& ship = launch(game, "wren", {"pulse_laser_1", "miner_1"});
    in.gallery.run(0.1);
    const Camera& camera = game.camera_rig->camera;
    // The ray through the middle of the screen is the direction in which the camera looks.
    const Vec3 ahead = camera.ray_direction(in.hud().size() / 2.0);
    const SpaceObject& belt = *game.star_system.belts.front();
    SpaceObject* rock = nullptr; // on the near side of the belt
    // Of the asteroids within 3000 of the belt's centre, this keeps the one least far along the
    // view. With ahead as (0, 0, 1), a rock at z 200 replaces one at z 500, as the difference of
    // -300 is below zero.
    for (SpaceObject* object : game.star_system.objects())
        if (object->kind == ObjectKind::ASTEROID && distance(object->position(), belt.position()) < 3000 &&
            (!rock || glm::dot(object->position() - rock->position(), ahead) < 0))
            rock = object;
    // Stops short of the rock's surface and 60 to the left, so the ship doesn't hide it. With a
    // radius of 40 the ship stands 190 before the rock's centre. This needs a rock to have been
    // found.
    ship.set_position(rock->position() - ahead * (rock->radius + 150) - camera.right_axis() * 60.0);
    game.ship_orders.select(rock);
    game.ship_orders.lock(rock);
    in.save(strf("flight_belt_%s", name), 5);
    open_object_menu(in.hud(), rock, Vec2(420, 250));
    in.save(strf("flight_menu_%s", name));
}

// Four pirates and a dreadnought in siege mode. All that can act on a ship acts on one of them and on the player.
static void draw_fight(const InGame& in, std::string_view name) {
    SpaceGame& game = in.game();
    // One entry for each slot of the hull, so that the first and the last can be filled without
    // counting them. Slot 0, the laser, is the one switched on below.
    Fit fit(GameData::slot_layout("leviathan").size());
    fit.front() = "pulse_laser_1";
    fit.back() = "siege_1";
    Ship& ship = launch(game, "leviathan", fit);
    game.stores.add(Store::HOLD, "siege_fuel", 100);
    ship.set_position(game.star_system.first(ObjectKind::STATION)->position() + Vec3(0, 0, 1200));
    in.gallery.run(0.2);

    std::vector<Ship*> foes;
    // Puts the pirates on a slanted line across the screen, each farther away than the one before.
    // The fourth, with i = 3, is at (690, 350) on the screen and 270 from the camera.
    const auto line_up = [&] {
        const Camera& camera = game.camera_rig->camera;
        for (size_t i = 0; i < foes.size(); ++i)
            foes[i]->set_position(camera.global_position() +
                                  camera.ray_direction({180.0 + 170 * i, 200 + 50.0 * i}) * (120.0 + 50 * i));
    };
    for (int i = 0; i < 4; ++i) {
        foes.push_back(&game.pirates.add(game.pirates.pick_hull()));
        foes.back()->invulnerable = true;
    }
    line_up();
    for (Ship* foe : foes) game.ship_orders.lock(foe);
    in.gallery.run(8);
    // The first pirate and the player act on each other, so the marks of these effects show on the
    // target and on the own ship alike.
    for (Ship* each : {foes[0], &ship}) {
        Ship* from = each == &ship ? foes[0] : &ship;
        // The second part of the key tells the effects of one source apart: 0 for corrosion, 1 for
        // regeneration, 2 for electronic warfare.
        each->apply_corrosion(SourceKey(from->id(), 0), 5, 8, 30, {}, from);
        each->apply_regen(SourceKey(from->id(), 1), 5, 4, 30, from);
        for (const EwarEffect effect : {EwarEffect::WEB, EwarEffect::POINT, EwarEffect::PAINT, EwarEffect::DAMP})
            each->apply_ewar(effect, SourceKey(from->id(), 2), effect == EwarEffect::POINT ? 2 : 0.5, 30, from);
    }
    game.ship_orders.toggle_module(0);
    game.ship_orders.toggle_siege();
    // The pirates have moved during the eight seconds of locking, so they are lined up again just
    // before the picture.
    line_up();
    in.save(strf("flight_fight_%s", name), 0.4);
    in.hud().window<OverviewEditor>().open();
    in.save(strf("flight_filters_%s", name));
}

static void draw_flight(Gallery& gallery) {
    for (const auto& [width, height, name] : WINDOW_SIZES) {
        // The game is a temporary that ends with this statement, so it is gone before the next
        // line starts another.
        draw_belt(InGame(gallery, width, height), name);
        draw_fight(InGame(gallery, width, height), name);
    }
}

static const GalleryTopic FLIGHT{"flight", "what a pilot sees of a belt and of a fight", draw_flight};

} // namespace kt
