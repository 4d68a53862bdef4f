#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/ordered_map.h"
#include "engine/scene/signal.h"
#include "engine/scene/task.h"
#include "game/core/manager.h"
#include "game/pilot.h"
#include "game/raids/raid_calls.h"
#include "game/raids/raid_fights.h"
#include "sim/refusal.h"

namespace kt {

class FleetShip;
class Wingman;

enum class RaidState : uint8_t { NONE, INTRO, FIGHT, INTERMISSION, WON };

// Raids: a group of ships leaves for an arena far from everything, beats its bosses one after the other, and comes back.
// The player brings fleet pilots, and hires wingmen for the places that are left. At most one raid runs at a time.
//
// Sources by theme: raids (the run), raids_travel (entry and exit), raids_group (who flies in it, and against whom),
// raids_progress (what is open, hiring, the save).
class Raids : public Manager {
public:
    explicit Raids(SpaceGame& game);
    ~Raids() override;
    using Manager::game;

    static constexpr Vec3 ARENA_ORIGIN{0, 0, -650000};
    static constexpr double ARENA_LEAVE = 40000; // from the centre; who flies further has left
    static constexpr double SPEED_BUFF = 3.5;
    static constexpr double INTRO = 10, INTERMISSION = 20; // seconds before the first fight, and between two
    static constexpr Color C_RAID{1.0, 0.62, 0.25};

    // ---- progress (raids_progress.cpp); raids by id
    template <class T> using ByName = std::map<std::string, T, std::less<>>;
    ByName<int> cleared; // how often
    ByName<double> best; // seconds of the fastest clear
    ByName<int> hire; // wingmen that the player asked for; without an entry the group is filled
    bool auto_self = false; // the flown ship follows the calls, too
    ByName<int> teams; // by `member_key`, chosen by hand; 0 leaves it to the raid

    bool is_cleared(std::string_view raid) const;
    Refusal open_refusal(std::string_view raid) const; // which raids have to be cleared before
    std::vector<Ship*> group_here() const; // who would come along, the player's ship first
    int hire_count(std::string_view raid) const;
    long long hire_cost(std::string_view raid) const;
    void set_hire(std::string_view raid, int count); // held to what there is room for
    Refusal enter_refusal(std::string_view raid) const;
    void follow_calls(bool on); // sets `auto_self`
    Json to_save() const override;
    void from_save(const Json& saved) override;

    // ---- entry and exit (raids_travel.cpp)
    Task enter(std::string raid);
    Task leave(std::string announcement = "");
    Vec3 entry_pos() const;
    Vec3 around_entry(int place, double nearest) const; // a spiral in which members arrive, and wait
    void on_leave_system() override;

    // ---- the run (raids.cpp)
    std::string active; // the running raid; "" without one
    RaidState state = RaidState::NONE;
    Ref<Node3D> arena; // its scenery
    ArenaData arena_data;
    Vec3 center = ARENA_ORIGIN; // scenery and ships there have their places in the system's own frame
    std::unique_ptr<Fight> fight; // null between fights
    int fight_i = -1; // its place among the raid's fights
    double wait = 0; // seconds of the countdown that are left
    std::vector<Ref<Wingman>> allies; // hired, in this order
    std::vector<Ref<FleetShip>> alts_in; // ships of the fleet's pilots
    Ref<SpaceObject> exit_portal; // once it is won

    const RaidDef& raid() const; // the running one
    std::string_view next_fight() const; // its id; "" after the last
    std::string countdown() const; // "The Black Vault in 7s"
    void skip_countdown() { wait = 0.01; }
    static std::string fmt_time(double seconds); // "4:07"

    // ---- the group (raids_group.cpp)
    std::vector<Ship*> members() const; // who lives: the player's ship, the fleet's, the hired
    bool is_member(const SpaceObject* object) const;
    std::string member_key(const Ship& ship) const; // "you", "alt:3", "ally:0"
    std::string member_name(const Ship& ship) const;
    int team_of(const Ship& ship, int among) const; // from 1
    int auto_team(const Ship& ship, int among) const; // where it would be without a choice by hand
    int chosen_team(const Ship& ship) const; // by hand; 0 for none
    void choose_team(const Ship& ship, int team); // 0 leaves it to the raid
    void on_ally_died(const Wingman& ally);
    void steer(Ship& ship, const RaidPost& post) { _calls.steer(ship, post); }
    bool is_enemy(const SpaceObject* object) const; // a pirate or an awake boss
    std::vector<Ship*> enemies() const; // in the arena
    Ship* nearest_enemy(const Vec3& from, double range) const; // `range` ends at its surface

    Signal<> changed; // progress, hiring or the group; during a raid several times a second

    // ---- what it calls out across the screen
    struct Banner {
        std::string_view text, sub;
        Color color;
        double seconds; // 0: until it is hidden
    };
    void show_banner(std::string_view text, std::string_view sub = "", const Color& color = C_RAID,
                     double seconds = 0) {
        banner_shown({text, sub, color, seconds});
    }
    void hide_banner() { banner_hidden(); }
    Signal<const Banner&> banner_shown;
    Signal<> banner_hidden;

protected:
    void ready() override;
    void update(double delta) override;

private:
    void _begin(const RaidDef& raid, const std::vector<Ref<Ship>>& group, int hired);
    void _hire_wingmen(int count, int first_place);
    void _light_arena();
    void _place(Ship& ship, const Vec3& at);
    void _take_along(FleetShip& ship);
    void _cleanup();
    void _send_fleet_back();
    void _clear_arena();
    void _fail(std::string_view reason);
    void _on_switched(int from, int to);

    void _count_down(double delta);
    void _next_fight();
    void _fight_done();
    void _win(const std::string& beaten);

    int _chosen_team(const Ship& ship, int among) const; // 0, too, for one that isn't there
    int _team(const Ship& ship, int chosen, int among) const; // where it would be with that choice

    RaidCalls _calls{*this};
    double _refresh_in = 0; // seconds
    double _began = 0; // when the run did, in real seconds
    Ref<SpaceObject> _old_star; // whose place the arena's star has taken
    Color _old_sun;
};

} // namespace kt
