/*
 * Drives a scripted run from start to exit: the script of the derived class plays as a coroutine,
 * and the helpers here move the camera and write the results. Each write reports to one shared
 * failure flag, which becomes the exit code once the script has ended.
 */
#include "screen/dev/tour.h"

#include <cmath>
#include <cstdio>

#include "engine/app.h"
#include "engine/base/files.h"
#include "engine/base/text.h"
#include "engine/render/image.h"
#include "game/core/camera_rig.h"
#include "game/game.h"
#include "game/star_system.h"
#include "game/travel.h"
#include "screen/hud.h"

namespace kt {

Tour::Tour(Hud& hud) : hud(hud), g(*hud.game) { set_always_running(); }

Task Tour::_run() {
    co_await play();
    App::instance()->quit(_failed);
}

Task Tour::leave_station(double settling) {
    co_await seconds(1);
    g.travel.undock();
    co_await seconds(settling);
}

// ---- what it leaves

void Tour::shot(std::string_view name) {
    if (save(strf("shot_%s.png", name), App::instance()->capture())) std::puts(strf("SHOT %s", name).c_str());
}

bool Tour::save(const std::string& file, const Image& picture) {
    return _told(file, picture.save_png(user_file(file)));
}

bool Tour::save(const std::string& file, std::string_view content) {
    return _told(file, write_file(user_file(file), content));
}

bool Tour::_told(const std::string& file, bool saved) {
    if (!saved) std::puts(strf("%s could not be written", file).c_str());
    // Only ever set, so a later success can't hide an earlier failure.
    _failed |= !saved;
    return saved;
}

// ---- the camera

static double yaw_towards(const Vec3& way) { return std::atan2(way.x, way.z); }

void Tour::look_at(Node3D* object, double distance, double turn, double pitch) {
    if (!object) return;
    g.camera_rig->target = object;
    g.camera_rig->set_distance(distance);
    g.camera_rig->pitch = pitch;
    // Without a star the yaw stays as it was, and `turn` has no effect.
    if (g.star_system.star)
        g.camera_rig->yaw = yaw_towards(g.star_system.star->position() - object->global_position()) + turn;
}

void Tour::look_past(const Node3D* first, const Node3D* second, double turn, double pitch) {
    if (!first || !second) return;
    // The yaw is measured from the z axis towards x: a difference of (0, 0, 5) gives 0, one of (5,
    // 0, 0) a quarter turn.
    g.camera_rig->yaw = yaw_towards(first->global_position() - second->global_position()) + turn;
    g.camera_rig->pitch = pitch;
}

} // namespace kt
