#pragma once

#include "game/fleet/fleet.h"
#include "game/fleet/fleet_ship.h"
#include "game/pilot.h"
#include "game/raids/wingman.h"
#include "game/sites/places.h"
#include "tests/game/game_test.h"
#include "tests/game/raids/begin_raids.h"
#include "tests/game/screen_frames.h"

namespace kt {

// Its boss does nothing, and the group does what the test says.
class CalmFight : public Fight {
public:
    RaidPost order; // for everybody

protected:
    void plan(RaidPost& post, Ship&, int) override {
        post.pos = order.pos;
        if (order.target) post.target = order.target;
    }
    void setup() override {
        name = "Calm";
        spawn_boss("hive_mother", {.name = name, .hp = 1e9, .resist = 0}, std::make_unique<Node3D>(), spot);
    }
};

// A pilot with a battleship and money, in space, for whom every raid is open.
class RaidTest : public GameTest {
protected:
    explicit RaidTest(const Around& around = {}) : GameTest(around) {
        begin_raids(game());
        step();
        forget_messages();
    }
    double next_frame() override { return _frames.next(); }
    Raids& raids() { return *game().raids; }

    // Into the arena, where the countdown to the first fight begins.
    void enter(const std::string& raid) {
        raids().enter(raid);
        EXPECT_TRUE(run_until([&] { return raids().active == raid && !game().busy(); }, 10)) << last_message();
    }
    void begin_fight() {
        raids().skip_countdown();
        EXPECT_TRUE(run_until([&] { return raids().fight != nullptr; }, 1));
    }
    // In place of the fight that would begin.
    template <class T> T& begin() {
        begin_fight();
        raids().fight->cleanup();
        raids().fight = std::make_unique<T>();
        raids().fight->start(raids());
        return fight<T>();
    }
    void enter_calm_fight() {
        enter("brood");
        begin<CalmFight>();
        step(); // from now on its boss can be seen
    }
    RaidPost& order() { return fight<CalmFight>().order; }
    RaidBoss& boss() { return *raids().fight->main; }
    void win_fight() {
        raids().fight->dev_win();
        step();
    }
    void win_raid() {
        while (raids().state != RaidState::WON) {
            begin<CalmFight>();
            win_fight();
        }
    }
    void leave() {
        raids().leave();
        EXPECT_TRUE(run_until([&] { return !game().busy(); }, 10));
    }

    // One of the player's pilots, in space this far from the player.
    int join(std::string_view name, double away = 200, std::string_view hull = "wren",
             const Fit& fit = {"pulse_laser_1"}) {
        const ShipRecord ship{.type = std::string(hull), .fitting = fit};
        const int id = game().fleet->add_pilot({.name = std::string(name)}, &ship)->id;
        game().fleet->undock(id);
        pilot(id).set_position(this->ship().position() + Vec3(away, 0, 0));
        return id;
    }
    FleetShip& pilot(int id) { return *game().fleet->ship_of(id); }
    Pilot& record(int id) { return *game().fleet->find(id); }
    template <class T> T& fight() { return dynamic_cast<T&>(*raids().fight); }
    static double points(const Ship& ship) { return ship.shield + ship.armor + ship.hull; }

private:
    ScreenFrames _frames;
};

} // namespace kt
