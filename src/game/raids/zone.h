#pragma once

#include <functional>
#include <optional>

#include "engine/scene/node_3d.h"

namespace kt {

class Fight;
class Ship;
class SpaceObject;
class ZoneLook;

enum class ZoneShape : uint8_t { SPHERE, BAND, LINE, CONE };

// The room that a zone takes. `pad` widens it on all sides.
struct ZoneArea {
    ZoneShape shape = ZoneShape::SPHERE;
    Vec3 center{0}; // where a line or cone begins
    Vec3 dir = FORWARD; // unit length, of a line or cone
    double r = 150; // radius of a sphere; half the width of a line; inner radius of a band
    double r2 = 0; // length of a line or cone; outer radius of a band
    double half = 0.4; // half the angle of a cone, in radians

    bool contains(const Vec3& point, double pad) const;
    Vec3 exit_point(const Vec3& point, double pad) const; // the nearest place outside
};

// What a fight asks of a zone; everything that is left out has a use of its own.
struct ZoneSpec {
    std::optional<Vec3> at; // without it, the fight's spot
    SpaceObject* follow = nullptr; // the centre moves with it, and stays where it was last
    Vec3 dir = FORWARD; // any length
    double r = 150, r2 = 0, half = 0.4;
    double t = 4; // seconds
    // The share of a ship's hit points that the burst takes. At 0 it only marks a place, to which a ball calls ships.
    double pct = 0.3;
    double dps = 0; // the share that a hazard takes each second
    bool hazard = false; // it hurts as long as it lasts, and doesn't burst
    bool avoid = true; // members that follow the raid's calls fly out of it
    double push = 0; // how far the burst shoves its victims
    Color col{1.0, 0.5, 0.15};
    Ship* src = nullptr; // who is credited; without it, the fight's main boss
    Ship* exclude = nullptr; // neither hit nor sent away
    std::function<void()> on_burst = {};
};

// A dangerous place in a raid: a mark that bursts once its time is up, or a hazard that lasts. It hits only the raid's
// group, and its fight steps it: while that stands still, nobody is hurt.
class Zone : public Node3D {
public:
    Zone(Fight& fight, ZoneShape shape, const ZoneSpec& spec);

    const bool hazard, avoid;
    const double pct;
    Ref<Ship> exclude;

    const ZoneArea& area(); // where it is now
    void step(double delta); // it removes itself when its time is up

private:
    void _show();
    void _tick_hazard(double delta);
    void _burst();
    void _show_burst() const;
    std::vector<Ship*> _inside(); // members, each with its own radius

    Fight& _fight;
    ZoneArea _area;
    Ref<SpaceObject> _follow;
    Ref<Ship> _src;
    Color _col;
    double _t, _t0, _dps, _push;
    double _hurt_in = 0; // seconds until the hazard hurts again
    std::function<void()> _on_burst;
    ZoneLook& _look;
};

} // namespace kt
