#pragma once

#include "game/raids/fight.h"
#include "sim/ship.h"

namespace kt {

struct WingmanLoadout;

// A wingman hired for one raid. Nobody steers it: it repairs its friends, flies where the raid's calls send it, and shoots
// whom they name. Nothing of the player's side harms it.
class Wingman : public Ship {
public:
    explicit Wingman(Raids& raids);

    RaidPost post; // the last call

    void setup_wingman(const WingmanLoadout& loadout, std::string_view given_name);
    const std::string& given_name() const { return _name; }
    bool is_healer() const;

    std::string type_label() const override;
    void update(double delta) override;
    void take_damage(const Hit& hit) override;
    void die(Ship* killer) override;

private:
    void _think();
    void _move(Ship* target);
    void _shoot(Ship* target);

    Raids& _raids;
    std::string _name;
    double _think_in; // seconds
};

} // namespace kt
