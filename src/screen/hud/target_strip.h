#pragma once

#include <vector>

#include "engine/ui/panel.h"

namespace kt {

class Grid;
class Hud;
class SpaceObject;

// A card for each locked object and for each that is being locked. A row holds as many as fit between the panels at
// both sides.
class TargetStrip : public Panel {
public:
    explicit TargetStrip(Hud& hud);

    void refresh(); // every frame

protected:
    void ready() override;

private:
    std::vector<SpaceObject*> _targets() const;
    void _rebuild(const std::vector<SpaceObject*>& targets);
    double _room() const;
    double _card_width() const;
    void _fit();
    void _keep_status_line_below() const;

    Hud& _hud;
    Grid* _cards = nullptr;
    std::vector<uint64_t> _shown; // ids of the objects with a card
};

} // namespace kt
