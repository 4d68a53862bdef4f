#pragma once

#include <memory>
#include <string_view>

#include "engine/scene/node.h"
#include "engine/scene/ref.h"
#include "game/core/events.h"
#include "game/core/message_colors.h"
#include "game/core/person.h"

namespace kt {

class Account;
class CameraRig;
class Capsuleers;
class Charges;
class Drones;
class Fleet;
class Flights;
class Industry;
class JumpDrive;
class Licenses;
class Missions;
class OrderMarket;
class OrePrices;
class Pirates;
class Poi;
class Raids;
class SaveFile;
class Ship;
class ShipOrders;
class Ships;
class SiteManager;
class StarSystem;
class Stock;
class Stores;
class Structures;
class Trade;
class Travel;
struct OwnedShip;
struct Pilot;
struct Refusal;

// The root of a running game, and its table of contents: what it is made of stands in headers of the same names. Exactly
// one exists at a time.
class SpaceGame : public Node {
    struct Parts; // what the references below stand for
    const std::unique_ptr<Parts> _parts;

public:
    SpaceGame();
    ~SpaceGame() override;
    static SpaceGame* instance; // null outside a running game

    GameEvents events;

    // ---- the player: who is flown, and what is theirs
    Pilot& pilot;
    Ships& ships;
    Stores& stores;
    Account& account;
    Licenses& licenses;
    Charges& charges;
    Structures& structures;
    Industry& industry;

    // ---- what they do
    ShipOrders& ship_orders;
    Travel& travel;
    Trade& trade;

    // ---- where they are
    StarSystem& star_system;
    Pirates& pirates;
    OrePrices& ore_prices;

    SaveFile& save_file;

    // ---- what lives in the tree; null until the game starts
    CameraRig* camera_rig = nullptr;
    SiteManager* sites = nullptr;
    Capsuleers* capsuleers = nullptr;
    Flights* flights = nullptr;
    Drones* drones = nullptr;
    Missions* missions = nullptr;
    Poi* poi = nullptr;
    OrderMarket* order_market = nullptr;
    Stock* stock = nullptr;
    Fleet* fleet = nullptr;
    Raids* raids = nullptr;
    JumpDrive* jump = nullptr;

    // ---- the start
    bool pilot_pending = false; // the pilot still has to be made
    bool played() const; // whether anything has happened since the game was new
    // The start of a new pilot. A game that was already played only stops waiting for its pilot: what is owned stays.
    void begin_as(std::string_view name, const PilotLook& look, std::string_view origin);
    void edit_pilot(std::string_view name, const PilotLook& look);

    // ---- the flown ship
    Ref<Ship> player; // its body in space
    OwnedShip& flown() const; // its record: there always is one
    bool is_docked() const;
    bool can_command() const; // it is in space, and nothing runs that blocks orders

    // ---- claims
    // Held while a jump, a raid's fade or the player's death runs; it blocks commands.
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

    // ---- after a change: whoever shows it is told
    void goods_changed(); // in a hold, a hangar or a drone bay; the game is saved only while docked
    void save_goods(); // the same, and the game is saved in space, too
    void station_changed(); // what a docked player sees there; the game is saved
    void pilot_changed(); // another one flies, or they have another name or face; the game is saved
    void save(); // in the background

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
