/*
 * Builds a zone of a fight from its spec and counts its time down until it frees itself.
 */
#include "raids/zone.h"

#include "raids/fight.h"
#include "sim/space_object.h"

namespace kt {

bool ZoneArea::contains(const Vec3&, double) const { return false; }
Vec3 ZoneArea::exit_point(const Vec3& point, double) const { return point; }

// A spec without a position puts the zone on the fight's spot, and one without a source uses the
// fight's main. `_t0` keeps the full time while `_t` runs down.
Zone::Zone(Fight& fight, ZoneShape shape, const ZoneSpec& spec)
    : hazard(spec.hazard), avoid(spec.avoid), pct(spec.pct), exclude(spec.exclude),
      _fight(fight), _area{shape, spec.at.value_or(fight.spot), spec.dir, spec.r, spec.r2, spec.half},
      _follow(spec.follow), _src(spec.src ? spec.src : fight.main), _col(spec.col), _t(spec.t), _t0(spec.t),
      _dps(spec.dps), _push(spec.push), _on_burst(spec.on_burst) {}

const ZoneArea& Zone::area() { return _area; }
void Zone::step(double delta) {
    _t -= delta;
    if (_t <= 0) free_later();
}

} // namespace kt
