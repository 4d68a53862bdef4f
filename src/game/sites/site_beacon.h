#pragma once

#include <memory>

#include "game/sites/site_record.h"
#include "sim/space_object.h"

namespace kt {

// Marks a combat site in space.
class SiteBeacon : public SpaceObject {
public:
    explicit SiteBeacon(std::shared_ptr<SiteRecord> site);

    std::shared_ptr<SiteRecord> site;
    std::string type_label() const override;

    // A mast among rocks, coloured by what waits there. Missions mark their fights with one, too.
    static std::unique_ptr<Node3D> model(bool hidden, uint32_t seed, bool danger = false);
};

} // namespace kt
