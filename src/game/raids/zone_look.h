#pragma once

#include "engine/render/model_node.h"
#include "game/raids/zone.h"

namespace kt {

// How a zone is seen: a figure on the plane in which ships fly, and the faint skin of the room that it takes. What one
// should leave has arrows that run out of it, what one should fly to has arrows that run into it. It may be made on its own,
// where nothing is hurt.
class ZoneLook : public Node3D {
public:
    enum class Mood : uint8_t { BURSTS, LASTS, CALLS, SHELTERS };

    ZoneLook(const ZoneArea& area, Mood mood, const Color& color);

    void place(const ZoneArea& area); // its shape stays that with which it was made
    void set_age(double share); // how much of its time is over, 0 to 1
    void set_light(double energy); // 1 as a rule

private:
    void _measure();

    ZoneArea _area;
    ModelNode& _figure;
    ModelNode *_skin = nullptr, *_inner = nullptr; // only a band has an inner one
    ModelNode* _pillar = nullptr; // shows from afar where ships are called
};

} // namespace kt
