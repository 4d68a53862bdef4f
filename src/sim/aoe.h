#pragma once

#include "sim/ship.h"

namespace kt {

// Area weapons: shockwaves around the firing ship, and bombs that burst at their target. What is seen of them stands in
// blast_fx.cpp.
class Aoe {
public:
    static constexpr double SAFE_SEC = 0.45; // below it the player's blasts also hit neutral pilots
    static constexpr ByEnum<ModuleSize, double> BOMB_SIZE{{1.0, 1.5, 2.2, 3.4}}; // drawn scale

    // One shot at the start of a cycle; false when it didn't go off.
    static bool fire(Ship& ship, ModuleState& module);
    // Whether a blast by that side may hit the victim. The shooter may be gone.
    static bool can_hit(Ship* shooter, ShipFaction faction, Ship& victim);

    struct Blast {
        Ref<Ship> shooter;
        ShipFaction faction = ShipFaction::PIRATE; // the shooter's side when it fired
        Vec3 center{0};
        double center_radius = 0; // radius of the hull from which the blast spreads
        double radius = 0; // reach from that hull to a ship's surface
        double damage = 0;
        const ModuleDef* module = nullptr;
        Ref<Ship> primary; // the target, hit whatever its side
        DamageProfile profile;
    };
    static int blast(const Blast& blast); // returns how many ships it hit

    // Expanding rings and a flash. Nothing without a parent.
    static void shockwave_fx(Node* parent, const Vec3& position, double radius, const Color& color,
                             double duration = 0.6);
    static void burst_fx(Node* parent, const Vec3& position, double radius, const Color& color);

private:
    static bool _launch_bomb(Ship& ship, const ModuleState& module);
};

// A bomb in flight. It follows its target and always reaches it within its life; once that is gone, it bursts where it
// was last seen.
class Bomb : public Node3D {
public:
    Bomb();

    Aoe::Blast charge; // what it does when it bursts; its centre is filled in then
    Vec3 aim{0};
    double speed = 100; // units a second
    double life = 6; // seconds until it bursts wherever it is
    Color color{1.0, 0.45, 0.2};
    double size = 1.5; // drawn scale
    bool done = false;

    void update(double delta) override;

protected:
    void ready() override;

private:
    void _detonate();
};

} // namespace kt
