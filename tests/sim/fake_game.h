/*
 * Stands in for the game around the simulation, so that tests can fly ships without it. Tests
 * build ships and rocks in a small scene tree, set the public fields that describe the player's
 * situation and step time by frames; ships call back through the SimHost methods, which answer
 * from those fields and record what was asked for. CombatNotes listens at the static
 * Ship::combat_log in the same way and turns reports into lines and counts. That pointer is shared
 * by all ships, so both types clear it when they go.
 */
#pragma once

#include <map>

#include "engine/base/clock.h"
#include "engine/scene/tree.h"
#include "sim/asteroid.h"
#include "sim/host.h"
#include "sim/nearest.h"
#include "sim/ship.h"

namespace kt {

// A game without a game: a world to fly in, a cargo hold, and a record of what the simulation asked for.
class FakeGame : public SimHost {
public:
    // A fixed seed makes the dice fall alike in each run, so tests of chances give repeatable
    // results.
    FakeGame() { dice().seed(1); }
    // This body runs before the tree is destroyed, so ships that go down with it find no log to
    // report to.
    ~FakeGame() { Ship::combat_log = nullptr; }

    Tree tree;
    // Must stay below tree: members are initialised in the order of declaration, and this one adds
    // a node to it.
    Node3D& world = tree.root().add<Node3D>();

    // ---- the player's situation; change it freely
    Ref<Ship> player;
    bool docked = false, jumping = false;
    double security = -0.5;
    double hold_space = 1000; // m3
    std::map<WeaponType, std::pair<std::string, long long>> charges; // id and count
    std::vector<const Ship*> hostiles;
    std::vector<Ref<Ship>> npc_pilots, fleet_pilots;

    // ---- what the simulation did
    std::vector<std::string> messages;
    long long licence_xp = 0;
    std::map<std::string, long long, std::less<>> mined_by_npcs;
    std::vector<Ref<Ship>> launched_at;
    int recalls = 0;
    std::vector<bool> warps; // true for a start, false for an end

    // ---- making things and letting time pass
    Ship& ship(HullRef hull, ShipFaction side, const Fit& fit = {}, const Vec3& place = Vec3(0)) {
        auto& made = world.add<Ship>();
        made.setup(hull, side, fit);
        made.set_position(place);
        return made;
    }
    // Makes the new ship the one that player_ship() returns. An earlier player ship stays in the
    // world with its is_player set, so tests that need it gone call vanish() on it.
    Ship& player_in(HullRef hull, const Fit& fit = {}, const Vec3& place = Vec3(0)) {
        auto& made = world.add<Ship>();
        made.is_player = true;
        made.setup(hull, ShipFaction::PLAYER, fit);
        made.set_position(place);
        player = made;
        return made;
    }
    // Commanded by another ship; it thinks and flies like any.
    struct Drone : Ship {
        Ref<Ship> owner;
        Ship* controller() override { return owner; }
    };
    // The owner is set after setup(), so while that runs controller() still returns the owner's
    // initial empty reference.
    Drone& drone_of(Ship& owner) {
        auto& made = world.add<Drone>();
        made.setup("wren", owner.faction, {});
        made.kind = ObjectKind::DRONE;
        made.owner = owner;
        return made;
    }
    Asteroid& rock(const Vec3& place, long long amount = 1000, std::string_view ore = "Ferrite") {
        auto& made = world.add<Asteroid>();
        made.setup(ore, 10, 7, amount);
        made.set_position(place);
        return made;
    }
    void frame(double delta = 1.0 / 60) {
        tree.update(delta);
        tree.finish_frame();
    }
    void run(double seconds) {
        // Rounded to whole frames, so run(2.02) makes 121 of them, which is slightly less than
        // 2.02 seconds. Anything under half a frame makes none.
        for (int i = 0, count = static_cast<int>(std::lround(seconds * 60)); i < count; ++i) frame();
    }
    // Runs until something has happened; false when it didn't within the time.
    template <class Test> bool run_until(double seconds, const Test& test) {
        for (int i = 0, count = static_cast<int>(std::lround(seconds * 60)); i < count && !test(); ++i) frame();
        return test();
    }
    // The lock is there at once and the target active.
    static void lock(Ship& ship, SpaceObject& target) {
        ship.locked.emplace_back(target);
        ship.active_target = target;
    }
    // Guards back(), which must not be called on an empty vector.
    std::string last_message() const { return messages.empty() ? "" : messages.back(); }

    // ---- SimHost
    Ship* player_ship() const override { return player; }
    bool is_docked() const override { return docked; }
    bool busy() const override { return jumping; }
    double sys_sec() const override { return security; }
    // The list is rebuilt in one shared vector, so a further call overwrites what an earlier one
    // returned. The cast relies on the group "space" holding nothing but SpaceObjects.
    const std::vector<SpaceObject*>& space_objects() override {
        _objects.clear();
        for (Node* node : tree.group("space")) _objects.push_back(static_cast<SpaceObject*>(node));
        return _objects;
    }
    AmmoRef ammo_for(WeaponType type) override {
        // The lookup adds an entry with a count of 0 for a type that no test has set, which then
        // reads as no ammunition.
        const auto& [id, count] = charges[type];
        return count > 0 ? AmmoRef(id) : AmmoRef();
    }
    AmmoRef consume_ammo(WeaponType type) override {
        const AmmoRef charge = ammo_for(type);
        // With a count of 2, two calls take a charge and the third returns an empty reference and
        // leaves the count at 0.
        if (charge) --charges[type].second;
        return charge;
    }
    long long ammo_count(WeaponType type) override { return charges[type].second; }
    std::string ammo_ashore(WeaponType) const override { return ""; }
    double cargo_free() const override { return hold_space; }
    long long add_ore(std::string_view ore, long long units) override {
        const double volume = GameData::ORES[ore].volume;
        // The small margin keeps a unit that fits exactly: with 0.3 m3 free and 0.1 m3 a unit the
        // division gives a little under 3 and would be cut to 2. The caller learns from the result
        // how much was taken.
        const long long fits = std::min(units, static_cast<long long>(hold_space / volume + 1e-9));
        hold_space -= static_cast<double>(fits) * volume;
        return fits;
    }
    void earn_license(long long amount, std::string_view) override { licence_xp += amount; }
    void msg(std::string_view text, const Color&) override { messages.emplace_back(text); }
    void on_player_warp(bool started) override { warps.push_back(started); }
    Ship* nearest_npc_pilot(const Ship& from, double range) override { return _nearest(npc_pilots, from, range); }
    Ship* nearest_fleet_pilot(const Ship& from, double range) override { return _nearest(fleet_pilots, from, range); }
    bool is_hostile(const Ship& ship) const override { return std::ranges::find(hostiles, &ship) != hostiles.end(); }
    void on_mined(Ship&, std::string_view ore, long long units) override { mined_by_npcs[std::string(ore)] += units; }
    void npc_launch(Ship&, Ship& target) override { launched_at.emplace_back(target); }
    void npc_recall(Ship& owner) override {
        ++recalls;
        // Only the owner's list is emptied; drones made by drone_of() stay in the world.
        owner.drones_out.clear();
    }

private:
    static Ship* _nearest(const std::vector<Ref<Ship>>& ships, const Ship& from, double range) {
        // ok() comes first, so that a ship that is gone is never asked whether it warps.
        return nearest(from, range, ships, [](const Ship* ship) { return ok(ship) && !ship->is_warping(); });
    }
    std::vector<SpaceObject*> _objects;
};

// Writes down what ships report, one line each.
struct CombatNotes : CombatSink {
    CombatNotes() { Ship::combat_log = this; }
    ~CombatNotes() {
        // A sink that was installed later stays in place.
        if (Ship::combat_log == this) Ship::combat_log = nullptr;
    }
    std::vector<std::string> lines;
    int hits = 0, misses = 0, deaths = 0;
    double damage_done = 0;
    HitQuality last_hit;

    void add(std::string line) {
        // Tests fire thousands of shots, so the lines stop at 10000 while the counters go on.
        if (lines.size() < 10000) lines.push_back(std::move(line));
    }
    void hit(Ship* source, Ship& target, std::string_view weapon, const HitQuality& quality) override {
        ++hits;
        // A copy, so tests can look at the last hit after the call, for instance at the ramp it
        // was fired with.
        last_hit = quality;
        add(strf("hit %s > %s %s", source ? source->display_name : "nobody", target.display_name, weapon));
    }
    void damage(Ship& target, const Hit&, const LayerDamage& lost) override {
        damage_done += lost.total();
        add(strf("damage %s", target.display_name));
    }
    void miss(Ship& source, Ship& target, std::string_view, double, double, const MissInfo&) override {
        ++misses;
        add(strf("miss %s > %s", source.display_name, target.display_name));
    }
    void no_fire(Ship&, Ship& target, std::string_view, double, double, double) override {
        add(strf("no fire > %s", target.display_name));
    }
    void jam_failed(Ship& source, Ship&, std::string_view, double) override {
        add(strf("jam failed %s", source.display_name));
    }
    void ewar(Ship& target, EwarEffect effect, double, Ship*) override {
        add(strf("ewar %s %s", text_of(effect), target.display_name));
    }
    void died(Ship& ship, const Hit& hit) override {
        ++deaths;
        add(strf("died %s by %s", ship.display_name, hit.source ? hit.source->display_name : "nobody"));
    }
    void note(std::string_view text, std::string_view) override { add(std::string(text)); }
};

} // namespace kt
