#include "engine/app.h"
#include "engine/render/image.h"
#include "game/core/camera_rig.h"
#include "game/game.h"
#include "game/star_system.h"
#include "screen/dev/tour.h"
#include "screen/hud.h"
#include "sim/ship.h"

namespace kt {

// All hulls that players can fly, in the order of the catalogue, five a row.
class ShipSheet : public Tour {
public:
    using Tour::Tour;

protected:
    Task play() override {
        co_await leave_station(0.5);
        hud.hide();
        g.player->set_visible(false);
        const Vec3 stage = g.player->position() + Vec3(0, 0, -3000);
        std::vector<const HullDef*> hulls;
        for (const HullDef& hull : GameData::SHIPS)
            if (!hull.npc) hulls.push_back(&hull);
        const int rows = (static_cast<int>(hulls.size()) + COLUMNS - 1) / COLUMNS;
        Image sheet(COLUMNS * WIDTH, std::max(rows * PITCH, 1000));
        for (int i = 0; i < static_cast<int>(hulls.size()); ++i) {
            auto& ship = g.star_system.world.add<Ship>();
            ship.setup(*hulls[static_cast<size_t>(i)], ShipFaction::PLAYER, {});
            ship.set_updating(false);
            ship.set_position(stage + Vec3(400 * i, 0, 0));
            const double length = hulls[static_cast<size_t>(i)]->model.len;
            look_at(&ship, 1.15 * std::max(length, 2 * ship.radius), 0.6, 0.35);
            co_await frames(2);
            sheet.blend(_middle(), i % COLUMNS * WIDTH, i / COLUMNS * PITCH);
            ship.remove_quietly();
        }
        save("ships_sheet.png", sheet);
    }

private:
    static constexpr int COLUMNS = 5, WIDTH = 320, HEIGHT = 216, PITCH = 250; // of a tile, in pixels

    // What the frame shows around its middle, as large as a tile. In a high window ships are larger, too.
    static Image _middle() {
        const Image frame = App::instance()->capture();
        const double zoom = std::max(frame.height() / 900.0, 1.0);
        const int width = static_cast<int>(800 * zoom), height = static_cast<int>(540 * zoom);
        return frame.cropped((frame.width() - width) / 2, (frame.height() - height) / 2, width, height)
            .resized(WIDTH, HEIGHT);
    }
};

std::unique_ptr<Tour> ship_sheet(Hud& hud) { return std::make_unique<ShipSheet>(hud); }

} // namespace kt
