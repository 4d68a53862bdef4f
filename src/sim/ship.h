#pragma once

#include <array>
#include <initializer_list>
#include <string>
#include <string_view>
#include <vector>

#include "data/data.h"
#include "engine/base/text.h"
#include "sim/refusal.h"
#include "sim/ship_state.h"
#include "sim/sinks.h"
#include "sim/space_object.h"

namespace kt {

class SimHost;

// One ship in space, whoever flies it. It belongs under the world node, in whose frame it moves. Who flies it writes the
// steering fields, locks targets and switches modules; its update does the rest.
//
// Sources by theme: ship_stats, ship_steering, ship_locks, ship_modules, ship_module_work, ship_hits, ship_mining,
// ship_repairs, ship_ewar, ship_damage, ship_pirate.
class Ship : public SpaceObject {
public:
    Ship();
    ~Ship() override;

    static constexpr double MIN_WARP = 1500; // the shortest warp
    static constexpr double CORRODE_TICK = 0.25; // seconds between two ticks of what acts over time
    static constexpr int IMPACT_GAP = 90; // milliseconds between two drawn hits

    // Null while nobody listens. A listener enters itself, and clears the pointer when it goes.
    inline static CombatSink* combat_log = nullptr;
    inline static DamageSink* dps_meter = nullptr;
    inline static NumberSink* combat_fx = nullptr;

    // ---- what it is
    std::string ship_id = "wren";
    const HullDef* stats; // never null; a boss flies a changed copy of its own
    ShipFaction faction = ShipFaction::PLAYER;
    bool is_player = false; // the player flies this ship
    int bounty = 0; // credits, from the row of its hull
    Ref<Node3D> model;
    struct Engine {
        Ref<Node3D> node;
        bool plume; // it comes from a model file, and speed stretches it
    };
    std::vector<Engine> engines;

    // ---- steering
    Vec3 velocity{0}; // units a second
    Nav nav = Nav::STOP;
    Ref<SpaceObject> nav_target;
    double nav_range = 50; // radius of an orbit or distance kept, from surface to surface
    Vec3 free_dir = FORWARD; // unit length
    double speed_fraction = 1; // the throttle, 0 to 1; aligning to warp ignores it
    Ref<SpaceObject> warp_target;
    double warp_land = 0; // distance from the target's surface at which the warp ends
    Vec3 warp_from{0}, warp_to{0};
    double warp_t = 0; // progress, 0 to 1
    double warp_dur = 1; // seconds that the whole warp takes
    double tailwind = 1; // factor on the top speed that comes from where the ship is

    // ---- condition
    double max_shield = 1, max_armor = 1, max_hull = 1, max_cap = 1;
    double shield = 1, armor = 1, hull = 1, cap = 1; // the killing hit may take the hull below 0
    bool dead = false;
    bool invulnerable = false;
    double warp_stab = 0; // warp points that the ship withstands
    // The fit's passive factors. What the ship does itself follows a change at once; its modules' stats were worked out by
    // the last refit. The next one undoes the change.
    PassiveBonuses bonus;
    std::vector<EwarEntry> ewar; // clearing the list frees the ship
    std::vector<CorrosionStack> corrosion;
    std::vector<RegenStack> regen;
    // Who last harmed a ship that isn't on the player's side.
    Ref<Ship> aggressor;
    // Who last harmed the player's own ship.
    Ref<Ship> last_attacker;

    // ---- modules and locks
    std::vector<ModuleState> modules; // one a slot, in fit order
    std::vector<Ref<SpaceObject>> locked; // the oldest lock first
    std::vector<PendingLock> locking; // locks under way, the oldest first
    Ref<SpaceObject> active_target; // modules that are switched on now aim at it

    // ---- pirates, and whoever has drones that the player doesn't order
    Ref<SpaceObject> ai_anchor; // an idle pirate circles it
    double ai_timer = 0; // seconds to its next thought
    bool drone_hater = false; // a drone that hits the ship becomes its target
    std::vector<std::string> npc_drone_bay; // one id for each drone
    std::vector<Ref<Ship>> drones_out;

    Signal<Ship&, Ship*> died; // with the killer, which is null when there is none or it is gone

    Ship* as_ship() override { return this; }

    // ---- stats (ship_stats.cpp)
    // May be called before or after the ship joins the world. Pirates trim their fit to the system they are in.
    void setup(HullRef hull, ShipFaction faction, const Fit& fit);
    void set_fit(const Fit& fit); // all modules stop; the shares of hit points and capacitor stay
    const FitRows& fit_rows() const { return _fit; }
    std::string type_label() const override;
    virtual Ship* controller() { return this; } // whoever commands it: the owner of a drone, null when that one is gone
    const Ship* controller() const { return const_cast<Ship*>(this)->controller(); }

    double hull_bonus(Bonus key) const { return GameData::hull_mult(stats, key); }
    // A module's stat as this ship flies now: with hull, fit, running modules and electronic warfare.
    virtual double module_stat(ModuleRef module, Stat stat) const;
    // The same, with the charge that the player fires next.
    double loaded_stat(const ModuleState& module, Stat stat) const;
    double tcomp_mult(Stat key) const; // the factor of all running tracking computers
    DpsPair weapon_dps(ModuleRef module, AmmoRef charge = {}) const;
    double module_ramp(int slot) const; // 0 for a slot that isn't there
    virtual const ResistTable& resists() const;
    double weapon_reach() const; // range of the longest weapon that needs a target; 0 without one
    double fight_range() const; // reach of the shortest weapon; 60 without any
    virtual double lock_range() const;
    virtual double max_speed() const;
    const ModuleState* siege_module() const; // null outside siege
    bool in_siege() const { return siege_module(); }
    double siege_left() const; // seconds until the cycle ends
    double drone_range() const; // from this ship to what its drones are sent at

    // ---- the frame and steering (ship_steering.cpp)
    void update(double delta) override;
    // The player's ship while docked or in a jump: nobody sees it, locks it or harms it.
    bool out_of_play() const;
    Refusal warp_refusal(const SpaceObject& object) const;
    bool command_warp(SpaceObject& object, double land = 0); // false when refused
    bool is_warping() const { return nav == Nav::WARPING; } // false while the ship still aligns
    Vec3 warp_dest_point() const;
    void stop(); // no effect in warp
    void abort_warp(); // the ship leaves the warp at once and stands still

    // ---- locks (ship_locks.cpp)
    Refusal start_lock(SpaceObject* object); // nothing speaks against an object that is locked already
    // The same without a text, for ships that fly themselves. It may begin `spare` locks more than the hull holds.
    bool try_lock(SpaceObject& object, int spare = 0);
    void unlock(const SpaceObject* object); // the modules aimed at the object stop
    void free_lock(); // the oldest one that the ship doesn't aim at ends, to make room for another
    void unlock_all();
    bool is_locked(const SpaceObject* object) const;
    bool is_locking(const SpaceObject* object) const;
    double lock_time_for(const SpaceObject& object) const; // seconds that a lock takes now

    // ---- modules (ship_modules.cpp)
    bool has_module(ModuleKinds kinds) const; // one of these kinds, switched on or not
    Refusal toggle_module(int slot); // why it can't be switched on
    bool switch_on(ModuleState& module); // the same checks without their texts, for ships that fly themselves
    void switch_off(ModuleState& module); // the module loses its target, too

    // ---- repairs (ship_repairs.cpp)
    void make_whole(); // all hit points, and the capacitor
    void apply_regen(const SourceKey& key, double per_stack, int max_stacks, double duration, Ship* source);
    int regen_stacks() const;
    // Aims the remote repairers of a ship that flies itself at whoever needs them most.
    void ai_remote_reps(const std::vector<Ship*>& friends);

    // ---- electronic warfare (ship_ewar.cpp)
    void apply_ewar(EwarEffect effect, const SourceKey& key, double strength, double duration, Ship* source);
    bool has_ewar(EwarEffect effect) const;
    double ewar_mult(EwarEffect effect) const; // the share of the stat that is left, 0 to 1
    double paint_mult() const; // 1 or more
    double warp_jam() const; // warp points on the ship
    bool warp_blocked() const;
    double ewar_total(EwarEffect effect) const; // the strength that windows show
    std::vector<std::string> ewar_sources(std::initializer_list<EwarEffect> effects) const; // names of ships, each once
    std::vector<EwarSummary> ewar_list() const;

    // ---- damage (ship_damage.cpp)
    virtual void take_damage(const Hit& hit);
    void apply_corrosion(const SourceKey& key, double per_stack, int max_stacks, double duration,
                         const DamageProfile& profile, Ship* source);
    // Of the launcher that has built the most; with a source, only its launchers count.
    int corrosion_stacks(const Ship* source = nullptr) const;
    double corrosion_dps(const Ship* source = nullptr) const;

    virtual void die(Ship* killer);
    void remove_quietly(); // without an explosion or a word to anyone

    // ---- for what its modules launch
    Ship* target_of(const ModuleState& module) const; // null when it can't be reached any more
    SimHost* players_host() const; // null for every ship but the player's
    // Tells the player, when this is their ship. The text is formatted as `strf` does.
    template <class... Args> void notify(std::string_view text, const Args&... args) const {
        if (players_host()) _say(strf(text, args...));
    }
    static Vec3 scatter(); // a point in the cube from -1 to 1, for what is only seen

protected:
    void _set_model(std::unique_ptr<Node3D> made); // the old model goes
    virtual void _refit(); // works out maxima and stats from hull and fit
    virtual void _finish_mining(ModuleState& module);
    virtual void _fly_as_pirate(double delta);
    void _update_nav(double delta);
    void _tick_ewar(double delta);
    void _regenerate_shield(double delta);
    void _stop_modules(ModuleKinds kinds);
    void _update_engines();
    // How well a turret hits from here.
    struct Aim {
        double range_factor, tracking_factor;
        MissInfo facts;
        double chance() const { return range_factor * tracking_factor; }
    };
    Aim _aim(const Ship& target, double optimal, double falloff, double tracking) const;

private:
    static constexpr size_t FIRST_FLOWN = static_cast<size_t>(Stat::CYCLE);
    // The stats of a fitted module with hull and passives, worked out at each refit.
    struct Flown {
        const ModuleDef* row;
        std::array<double, static_cast<size_t>(Stat::SHIELD) - FIRST_FLOWN> stats;
    };

    double _flown_stat(const ModuleDef& module, Stat stat) const;
    void _trim_pirate_fit(Fit& fit);

    void _update_siege_fx();
    Vec3 _wanted_velocity(double top_speed) const;
    bool _is_past_landing() const; // no further from its target than a warp would end
    void _start_warp();
    void _fly_warp(double delta);
    void _leave_warp(const Vec3& speed);
    void _place(const Vec3& position, const Vec3& heading, double delta);

    bool _may_lock(SpaceObject* object, Refusal* why, int spare = 0) const;
    void _update_locks(double delta);
    void _choose_active_target();

    void _switch_on(ModuleState& module);
    bool _may_switch_on(const ModuleState& module, Refusal* why) const; // `why` may be null
    bool _may_aim(const ModuleState& module, Refusal* why) const;
    bool _may_run(const ModuleState& module, Refusal* why) const;
    void _say(std::string_view text) const;
    static std::string_view _charge_words(WeaponType type); // "rail slugs"
    void _update_modules(double delta);
    void _update_beam(ModuleState& module);
    void _kill_beam(ModuleState& module);
    void _kill_beams();
    static void _cool(ModuleState& module); // the ramp is lost
    bool _end_cycle(ModuleState& module);
    bool _start_cycle(ModuleState& module);
    bool _siege_cycle(ModuleState& module);
    void _micro_jump(ModuleState& module);

    bool _shoot(ModuleState& module);
    void _fire_turret(ModuleState& module, Ship& target, AmmoRef charge, const Aim& aim);
    double _ramp_up(ModuleState& module, const Ship& target);
    bool _start_mining(const ModuleState& module);
    bool _remote_repair(ModuleState& module);
    void _tick_regen(double delta);

    bool _start_ewar(ModuleState& module);
    void _scram_shutdown();
    void _note_jammed();

    Ship* _choose_victim(double reach) const;
    void _fight(Ship& victim);
    void _aim_at(Ship& victim);
    void _idle();

    void _show_impact(const Hit& hit, const LayerDamage& lost);
    void _tick_corrosion(double delta);

    FitRows _fit;
    std::vector<Flown> _flown;
    double _speed_base = 0, _cap_regen_rate = 0, _lock_base = 0;
    mutable double _drone_range = -1; // below 0: not worked out since the last refit
    ModuleKinds _fitted;
    mutable ResistTable _res;
    mutable uint64_t _res_key = 0; // the hardeners that ran when `_res` was worked out, one bit each
    mutable bool _res_stale = true;

    bool _in_warp = false; // `nav` may be changed by anyone
    double _jam_note = 0; // seconds until the pilot is told again that the warp is disrupted
    double _eng_k = -1; // how bright the engines glow now
    int64_t _fx_next = 0; // the moment from which the next hit may be drawn
    Ref<Node3D> _siege_fx;
};

} // namespace kt
