/*
 * Takes pictures of the ship panel with the ship healthy, under fire and in a critical state.
 * play() leaves the station and places one pirate nearby, whose only part is to be the source of
 * the damage. Each step sets or shoots the player's ship into its state, waits a moment and lets
 * _gauge_shot() save the screen. The steps build on one another, so their order has to stay.
 */
#include <cstdio>

#include "engine/app.h"
#include "engine/base/text.h"
#include "engine/render/image.h"
#include "engine/ui/view.h"
#include "game/game.h"
#include "game/pirates.h"
#include "game/ship_orders.h"
#include "game/star_system.h"
#include "screen/dev/tour.h"
#include "screen/hud.h"
#include "screen/hud/ship_panel.h"
#include "sim/ship.h"

namespace kt {

class GaugeTour : public Tour {
public:
    using Tour::Tour;

protected:
    Task play() override {
        co_await leave_station(3);
        co_await _healthy();
        _pirate = g.pirates.add_guard(*g.star_system.belts.front());
        _pirate->setup("enforcer", ShipFaction::PIRATE, {});
        // Without updates the pirate does nothing by itself, so the only damage it deals is what
        // the steps below hand out in its name.
        _pirate->set_updating(false);
        _pirate->set_position(g.player->position() + Vec3(80, 0, -60));
        co_await _hit();
        co_await _critical();
    }

private:
    // The whole picture, and the cockpit cut out of it.
    void _gauge_shot(std::string_view name) {
        constexpr int AROUND = 12; // pixels
        const View& view = *hud.view();
        const Rect panel = hud.ship_panel->canvas_rect();
        // Rounds outwards, so that pixels covered in part are included: edges at 100.4 and 300.2
        // become 100 and 301, and with the margin 88 and 313.
        const Vec2 from = glm::floor(view.to_pixel(panel.position())) - Vec2(AROUND);
        const Vec2 to = glm::ceil(view.to_pixel(panel.position() + panel.size())) + Vec2(AROUND);
        const Image picture = App::instance()->capture();
        // The margin can reach beyond the screen, so the cut is limited to the picture.
        const int left = std::max(static_cast<int>(from.x), 0), top = std::max(static_cast<int>(from.y), 0);
        const int right = std::min(static_cast<int>(to.x), picture.width());
        const int bottom = std::min(static_cast<int>(to.y), picture.height());
        const Image crop = picture.cropped(left, top, right - left, bottom - top);
        const bool whole = save(strf("shot_%s.png", name), picture);
        // The crop is saved even if the whole picture could not be; the SHOT line appears only
        // when both were.
        if (save(strf("shot_%s_crop.png", name), crop) && whole) std::puts(strf("SHOT %s", name).c_str());
    }

    Task _healthy() {
        Ship& ship = *g.player;
        // Stays off for the rest of the tour. _hit() loops until the armor has dropped, which
        // would never happen to an invulnerable ship.
        ship.invulnerable = false;
        ship.shield = 0.62 * ship.max_shield;
        ship.armor = 0.9 * ship.max_armor;
        ship.cap = 0.7 * ship.max_cap;
        g.ship_orders.set_speed(0.6);
        co_await seconds(1.2);
        _gauge_shot("g1_healthy");
    }

    // As hard as it takes to break the shield and a part of the armor, whatever the ship resists.
    Task _hit() {
        // Armor starts at 90% from _healthy(). A blow that nothing resists breaks the shield and
        // takes 30% more, which leaves 60% and ends the loop; a resisted one leaves more and is
        // repeated.
        Ship& ship = *g.player;
        while (ship.armor > 0.65 * ship.max_armor) ship.take_damage({ship.shield + 0.3 * ship.max_armor, _pirate});
        co_await seconds(0.12);
        _gauge_shot("g2_hit");
        co_await seconds(1.5);
        _gauge_shot("g3_after_hit");
    }

    Task _critical() {
        Ship& ship = *g.player;
        // Written directly, so the shares are exact whatever the ship resists.
        ship.shield = 0;
        ship.armor = 0.05 * ship.max_armor;
        ship.hull = 0.3 * ship.max_hull;
        ship.cap = 0.15 * ship.max_cap;
        ship.take_damage({0.05 * ship.max_hull, _pirate});
        co_await seconds(0.6);
        _gauge_shot("g4_critical");
    }

    Ref<Ship> _pirate;
};

std::unique_ptr<Tour> gauge_tour(Hud& hud) { return std::make_unique<GaugeTour>(hud); }

} // namespace kt
