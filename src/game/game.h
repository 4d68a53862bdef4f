#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "data/data.h"
#include "engine/base/random.h"
#include "engine/scene/task.h"
#include "game/account.h"
#include "game/core/events.h"
#include "game/core/message_colors.h"
#include "game/core/records.h"
#include "game/core/station_key.h"
#include "game/flight_orders.h"
#include "game/pilot.h"
#include "game/travel.h"
#include "sim/host.h"
#include "sim/refusal.h"
#include "sim/space_object.h"

namespace kt {

class Account;
class CameraRig;
class Capsuleers;
class Charges;
class Drones;
class FlightOrders;
class Flights;
class Industry;
class Industry;
class JumpDrive;
class Licenses;
class Missions;
class Fleet;
class Orders;
class OreMarket;
struct Pilot;
class Pirates;
class Poi;
class Raids;
class SaveFile;
class Ship;
class Ships;
class SiteManager;
class StarSystem;
class Stargate;
class Stock;
class Stores;
class Structures;
class Trade;
class Travel;
class Wreck;

// The root of a running game: the player's whole state, and every command they can give. Exactly one exists at a time.
// Each theme below names its file, which lies beside the rooms of `game/`. What the player may not do now, and why, stands
// in `refusals.h`.
class SpaceGame : public Node {
    struct Parts; // what the references to parts of the game stand for
    const std::unique_ptr<Parts> _parts;

public:
    SpaceGame();
    ~SpaceGame() override;
    static SpaceGame* instance; // null outside a running game

    GameEvents events;

    // ---- its parts, each in a header of its name
    Account& account;
    Charges& charges;
    FlightOrders& flight_orders;
    Industry& industry;
    Licenses& licenses;
    Pilot& pilot; // who is flown
    SaveFile& save_file;
    Ships& ships;
    Stores& stores;
    Structures& structures;
    OreMarket& ore_market;
    StarSystem& star_system;
    Trade& trade;
    Travel& travel;
    Pirates& pirates;

    // ---- the scene
    Ref<Ship> player;
    CameraRig* camera_rig = nullptr;
    SiteManager* sites = nullptr;
    Capsuleers* capsuleers = nullptr;
    Flights* flights = nullptr;
    Drones* drones = nullptr;
    Missions* missions = nullptr;
    Poi* poi = nullptr;
    Orders* orders = nullptr;
    Stock* stock = nullptr;
    Fleet* fleet = nullptr;
    Raids* raids = nullptr;
    JumpDrive* jump = nullptr;

    // ---- the player's state, as saved
    bool pilot_pending = false; // the pilot still has to be made

    // ---- the state of this run
    // Held while a jump, a raid's fade or the death sequence runs; it blocks commands.
    class BusyClaim {
    public:
        explicit BusyClaim(SpaceGame& game) : _game(game) { ++_game._busy; }
        ~BusyClaim() { --_game._busy; }
        BusyClaim(const BusyClaim&) = delete;

    private:
        SpaceGame& _game;
    };
    bool busy() const { return _busy > 0; }
    // Held while several changes make up one action, or while the state isn't whole. Until the last claim ends nothing
    // is saved and nobody hears of changed goods; then both happen once, if any of the changes asked for it.
    class ActionClaim {
    public:
        explicit ActionClaim(SpaceGame& game) : _game(game) { ++_game._actions; }
        ~ActionClaim() { _game._end_action(); }
        ActionClaim(const ActionClaim&) = delete;

    private:
        SpaceGame& _game;
    };

    // ---- start (game_start.cpp)
    bool played() const; // whether anything has happened since the game was new
    // The start of a new pilot. A game that was already played only stops waiting for its pilot: what is owned stays.
    void begin_as(std::string_view name, const PilotLook& look, std::string_view origin);
    void edit_pilot(std::string_view name, const PilotLook& look);
    void pilot_changed();

    // ---- the flown ship
    OwnedShip& flown() const; // there always is one; `player` is its body in space
    bool is_docked() const;
    bool can_command() const; // it is in space, and nothing runs that blocks orders

    // ---- changes
    void goods_changed(); // in a hold, a hangar or a drone bay
    void station_changed(); // what the docked player sees there; the game is saved
    void save(); // put off while an `ActionClaim` is held

    // ---- messages
    void msg(std::string_view text, const Color& color = MsgColor::NEUTRAL);
    // Tells the player why not. False, and without a word, when nothing stands in the way.
    bool refused(const Refusal& no);
    // Covers the view while something happens that nobody should see; `co_await` waits for its end.
    Tween cover(double opacity, double seconds);

protected:
    void ready() override;
    void update(double delta) override;

private:
    // What only the simulation asks here: the game itself asks its parts.

    bool _begin(); // false when it is a new game
    void _add_managers();
    void _new_game();
    void _apply_origin(std::string_view id);
    void _place_at_start();
    void _face_space();

    void _end_action();

    int _busy = 0;
    int _actions = 0; // claims held
    bool _refresh_due = false, _save_due = false; // asked for while a claim was held
};

} // namespace kt
