#pragma once

#include <gmock/gmock.h>
#include <optional>

#include "engine/app.h"
#include "engine/base/clock.h"
#include "engine/base/text.h"
#include "engine/scene/actions.h"
#include "engine/scene/tree.h"
#include "game/core/characters.h"
#include "game/game.h"
#include "game/people/capsuleers.h"
#include "game/ship_orders.h"
#include "game/star_system.h"
#include "game/travel.h"
#include "tests/engine/base/temp_folder.h"
#include "tests/game/fly.h"

namespace kt {

using testing::EndsWith;
using testing::HasSubstr;
using testing::StartsWith;

constexpr double minutes(double count) { return count * 60; }

// What stands around a tested game: nothing, for one that nobody looks at.
struct Around {
    void (*start)(App& app) = [](App& app) { app.tree().change_scene([] { return std::make_unique<SpaceGame>(); }); };
    void (*begin)(SpaceGame& game) = [](SpaceGame&) {}; // past what asks who plays
};

// A game in a user folder of its own, as it is on a first start: docked in Halcyon in a new ship. Its date and its dice
// are always the same, and time passes only through the words below.
class GameTest : public testing::Test {
protected:
    explicit GameTest(const Around& around = {}) : _around(around) {
        Clock::take_over(1.8e9);
        start();
    }
    ~GameTest() override {
        close();
        Clock::release();
    }

    // ---- the program
    SpaceGame& game() { return *SpaceGame::instance; }
    Ship& ship() { return *game().player; }
    App& app() { return *_app; }

    // Ends the program as a closed window does: nothing more is saved.
    void close() {
        if (_app) Characters::show_at_start(game()); // forgets a switch, as the next program would
        _app.reset();
        Actions::reset();
    }
    bool strangers = false; // other pilots live in this galaxy
    bool begins = true; // past what asks who plays
    void start(std::vector<std::string> arguments = {}) {
        _messages.clear();
        _app.emplace(App::Options{.mode = App::Mode::HEADLESS, .arguments = std::move(arguments)});
        _app->tree().node_entered.connect(&_app->services(), [this](Node& node) {
            if (auto* game = node.as<SpaceGame>())
                game->events.said.connect(
                    game, [this](std::string_view text, const Color&) { _messages.emplace_back(text); });
        });
        _around.start(*_app);
        step(); // at whose end the game starts
        if (begins) _around.begin(game());
        if (!strangers) game().capsuleers->clear();
        step();
    }
    void restart() {
        close();
        start();
    }

    // ---- time
    virtual double next_frame() { return 1.0 / 30; } // as long as on a slow phone: hours pass quickly
    void run_for(double seconds, std::optional<double> frame = {}) {
        while (seconds > 0) seconds -= step(frame);
    }
    // Until `done` says so; false when that takes longer than `most`.
    template <class Done> bool run_until(Done done, double most = minutes(5)) {
        while (most > 0 && !done()) most -= step();
        return done();
    }
    // Returns the seconds that it lasted.
    double step(std::optional<double> given = {}) {
        const double frame = given ? *given : next_frame();
        Clock::advance(frame);
        _app->step(frame);
        return frame;
    }

    // ---- what the player was told
    const std::vector<std::string>& messages() const { return _messages; } // since the start of the program
    std::string last_message() const { return _messages.empty() ? "" : _messages.back(); }
    // Whether any message began like that; with `forget_messages` before it, any since then.
    bool was_told(std::string_view beginning) const {
        return std::ranges::any_of(_messages, [&](const auto& text) { return text.starts_with(beginning); });
    }
    void forget_messages() { _messages.clear(); }

    // ---- space; what is there by its kind's word or by its class: "asteroid", <Stargate>
    template <class Thing = SpaceObject> Thing& nearest(std::string_view kind = "") {
        const SpaceObject* own = game().player;
        Thing* found = nullptr;
        for (const auto& child : game().star_system.world.children()) // with those made in this frame
            if (auto* object = child->as<Thing>();
                ok(object) && (kind.empty() || text_of(object->kind) == kind) && object != own &&
                (!found || ship().surface_distance_to(*object) < ship().surface_distance_to(*found)))
                found = object;
        if (!found) throw std::runtime_error(strf("no %s here", kind.empty() ? "such thing" : kind));
        return *found;
    }
    void undock() {
        game().travel.undock();
        step();
    }
    // Warps and approaches like a player, and waits until the ship is there.
    void fly_to(SpaceObject& object) {
        const auto near = [&] { return ship().surface_distance_to(object) < 20; };
        if (ship().surface_distance_to(object) > Ship::MIN_WARP) {
            game().ship_orders.warp(&object);
            run_until([&] { return ship().nav == Nav::STOP; });
        }
        game().ship_orders.approach(&object);
        EXPECT_TRUE(run_until(near)) << "never reached " << object.display_name;
    }
    // At once, at rest and this far from its surface.
    void put_near(SpaceObject& object, double distance) {
        ship().abort_warp();
        ship().stop();
        ship().velocity = Vec3(0);
        ship().set_position(object.position() + Vec3(object.radius + ship().radius + distance, 0, 0));
    }
    bool lock(SpaceObject& object) {
        game().ship_orders.lock(&object);
        return run_until([&] { return ship().is_locked(&object); }, 20);
    }
    // In space there at once, wherever in its old system the ship was.
    void visit(const std::string& system) {
        if (game().is_docked()) undock();
        game().star_system.enter(system);
        step();
    }
    // Docked at the nearest station, as if it had flown there.
    void dock() {
        game().travel.dock(nearest("station"));
        step();
    }
    // In a new ship of that hull, undamaged, where the last one was.
    void fly(std::string_view hull, const Fit& fit = {}) { kt::fly(game(), hull, fit); }

private:
    Around _around;
    TempFolder _folder;
    std::optional<App> _app;
    std::vector<std::string> _messages;
};

} // namespace kt
