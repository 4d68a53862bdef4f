/*
 * Lets ships reach the game through the `SimHost` interface, so that their code needs to know
 * nothing of `SpaceGame`. Calls come from the simulation and are answered from the game's current
 * state, which is held by reference and must outlive this object.
 */
#pragma once

#include "engine/scene/ref.h"
#include "sim/host.h"

namespace kt {

class Particles;
class SpaceGame;

// What ships want of the game, answered by its parts.
class SimLink : public SimHost {
public:
    explicit SimLink(SpaceGame& game) : _game(game) {}

    Ship* player_ship() const override;
    bool is_docked() const override;
    bool busy() const override;
    double sys_sec() const override;
    const std::vector<SpaceObject*>& space_objects() override;

    AmmoRef ammo_for(WeaponType type) override;
    AmmoRef consume_ammo(WeaponType type) override;
    long long ammo_count(WeaponType type) override;
    std::string ammo_ashore(WeaponType type) const override;

    double cargo_free() const override;
    long long add_ore(std::string_view ore, long long units) override;
    void earn_license(long long amount, std::string_view why) override;
    void msg(std::string_view text, const Color& color) override;
    void on_player_warp(bool started) override;

    Ship* nearest_npc_pilot(const Ship& from, double range) override;
    Ship* nearest_fleet_pilot(const Ship& from, double range) override;
    bool is_hostile(const Ship& ship) const override;
    void on_mined(Ship& ship, std::string_view ore, long long units) override;
    void npc_launch(Ship& owner, Ship& target) override;
    void npc_recall(Ship& owner) override;

private:
    SpaceGame& _game;
    // The tunnel itself belongs to the player's body, as a node of it. This only refers to it, so
    // that the next warp report can stop it.
    Ref<Particles> _warp_tunnel;
};

} // namespace kt
