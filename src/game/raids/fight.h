#pragma once

#include <algorithm>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "game/raids/raid_boss.h"
#include "game/raids/zone.h"

namespace kt {

class Raids;
class SpaceGame;

// What a fight wants of one member of the group.
struct RaidPost {
    std::optional<Vec3> pos; // where to fly
    Ref<SpaceObject> cover; // what shelters that place, if anything does
    Ref<Ship> target; // whom to shoot
    int prio = 0; // at 2 nothing is dodged on the way, and at 3 who comes late is lost
};

// A row of the raid frame.
struct BossBar {
    std::string name;
    double frac = 1; // the share of its hit points that is left
    Color col, bar; // what name and bar are drawn in
    bool immune = false;
};

// One boss encounter of a raid, from the first shot until its last boss is dead. This class has what all share: timers,
// targets, hits, zones, floors at which phases begin, and orders for the group. A fight overrides the hooks and is written
// with the toolkit.
//
// Hits are shares of the victim's own hit points before its resistances, so a fight is as hard in a frigate as in a
// battleship. Distances are from centre to centre unless they say otherwise.
class Fight {
public:
    Fight();
    virtual ~Fight();
    Fight(const Fight&) = delete;

    static constexpr double EFF = 0.5; // share of the group's damage that is thought to land
    static constexpr double SIGHT = 9000; // how far a boss reaches, as a rule
    static constexpr double GUNS = 0.03; // the share of a ship's hit points that a boss's guns take at a time
    static constexpr Color C_FIRE{1.0, 0.5, 0.15};
    static constexpr Color C_CHANCE{1.0, 0.85, 0.4}; // of warnings that are good news

    // ---- for the raid
    void start(Raids& raids);
    void tick(double delta);
    void cleanup(); // everything that it brought goes without a word
    RaidPost post_for(Ship& ship, int index); // `index` counts the members
    Zone* danger(const Ship& ship, double margin = 0) const; // what it has to fly out of; null where it is safe
    static constexpr double CLEARANCE = 40; // the margin for ships that follow the calls
    virtual bool is_cover(const SpaceObject*) const { return false; } // whether it shelters who is behind it
    bool done = false;

    std::string title() const { return name; }
    std::string phase_text() const { return phase; }
    virtual int teams_needed() const { return 1; }
    virtual std::vector<BossBar> bars() const;

    virtual void dev_skip(); // leads to the next phase
    void dev_win() { done = true; }

    // ---- for its ships
    double on_boss_hit(RaidBoss& boss, double amount); // returns how much of it the boss takes
    void on_boss_died(RaidBoss& boss);

    // ---- its state
    Raids* raids = nullptr;
    SpaceGame* game = nullptr;
    std::string name = "Raid Boss";
    std::string phase; // the line below the title
    double t = 0; // seconds since it began
    double enrage_at = 540;
    bool enraged = false;
    double pace = 1; // factor on every period; below 1 all comes sooner
    double dmg_scale = 1; // factor on every hit
    double gdps = 150; // what the group can do in a second, measured at the start
    Vec3 spot{0}; // where the bosses begin
    DamageProfile prof{.em = 0.5, .thermal = 0.5};
    Ref<RaidBoss> main; // the first boss
    std::vector<Ref<RaidBoss>> bosses; // the fight is won when they are dead
    std::vector<Ref<Ship>> adds; // whoever else came
    std::vector<Ref<Zone>> zones;
    std::vector<Ref<Node>> nodes; // whatever else has to go at the end
    struct Floor {
        double share; // what is left of the main boss then; no hit takes it further down at once
        std::function<void()> phase; // begins in the next frame
    };
    std::vector<Floor> floors; // the highest first

    // ---- the toolkit
    std::vector<Ship*> members() const;
    double group_dps() const;
    // As many hit points as the group needs that long for.
    double hp_for(double seconds) const { return gdps * seconds * EFF; }
    using Ships = std::vector<const Ship*>;
    Ship* nearest_member(const Vec3& from, double range = 1e12, const Ships& skip = {}) const;
    Ship* random_member(const Ships& skip = {}) const;
    Ship* random_member_near(const Vec3& from, double range) const;
    Vec3 centroid(const std::vector<Ship*>& ships) const; // the fight's spot without any
    Ship* fixate(const RaidBoss& boss, double range = SIGHT) const; // whom it attacks

    void hit(Ship* ship, double share, Ship* source = nullptr, const std::optional<DamageProfile>& profile = {});
    static void drain(Ship& ship, double share); // 1 would empty a full capacitor
    void shove(Ship& ship, const Vec3& direction, double distance, double seconds = 1.5);
    void beam(Node3D* from, Node3D* to, const Color& color, double width = 2, double life = 0.35);
    Ship* main_attack(RaidBoss* boss, std::string_view timer, double period, double share, const Color& color,
                      double range = SIGHT); // returns who was hit
    void chase(RaidBoss* boss, Ship* target, double keep_range); // it stops without a target

    // Whether it is time again. It is asked every frame while it matters: what was missed isn't made up for. The first time
    // comes after `first` seconds, or after a whole period. `owner` tells the timers of several ships apart.
    bool every(std::string_view timer, double period, double first = -1, const Node* owner = nullptr);
    void warn(std::string_view text, std::string_view sub = "", const Color& color = {1.0, 0.55, 0.25},
              double seconds = 4);

    RaidBoss& spawn_boss(HullRef hull, const BossSpec& spec, std::unique_ptr<Node3D> model, const Vec3& at);
    RaidBoss& spawn_add(HullRef hull, const BossSpec& spec, std::unique_ptr<Node3D> model, const Vec3& at);
    Ship& spawn_pirate(HullRef hull, const Vec3& at); // an ordinary one, that guards the main boss
    Zone& zone(ZoneShape shape, const ZoneSpec& spec);
    void vanish(Ship& ship); // neither dead nor a wreck
    static Vec3 on_circle(double angle, double r); // a level one around the origin
    // One row for each that lives.
    static void add_bars(std::vector<BossBar>& rows, const std::vector<Ref<RaidBoss>>& ships, const Color& name,
                         const Color& bar);

    static bool is_mender(const Ship& ship); // repairs the others: hired for it, or the player without a gun
    static bool alive(const Ship* ship) { return ok(ship) && !ship->dead; }
    template <class T> static std::vector<T*> live(const std::vector<Ref<T>>& list) {
        std::vector<T*> found;
        for (const Ref<T>& ship : list)
            if (alive(ship)) found.push_back(ship);
        return found;
    }
    template <class T> static void drop_dead(std::vector<Ref<T>>& list) {
        std::erase_if(list, [](const Ref<T>& ship) { return !alive(ship); });
    }

protected:
    virtual void setup() {} // name, bosses, floors
    virtual void update([[maybe_unused]] double delta) {} // what the bosses do
    virtual void plan([[maybe_unused]] RaidPost& post, [[maybe_unused]] Ship& ship, [[maybe_unused]] int index) {}
    virtual void boss_died([[maybe_unused]] RaidBoss& boss) {} // also an add
    virtual void extra_cleanup() {}

    // The members share these ships among themselves: each gets one to shoot. Without a live one the post stays as it is.
    static void share_out(RaidPost& post, const std::vector<Ref<RaidBoss>>& ships, int index);

private:
    RaidBoss& _spawn(HullRef hull, const BossSpec& spec, std::unique_ptr<Node3D> model, const Vec3& at);
    void _enrage();
    void _push_ships(double delta);
    void _turn_rings(double delta);
    std::optional<Vec3> _dodge(const Ship& ship) const;
    std::optional<Vec3> _beside_patient(const Ship& ship, int index) const;

    std::map<std::pair<std::string_view, uint64_t>, double> _timers; // when each is due, in fight time
    std::vector<std::function<void()>> _due; // phases that begin in the next frame
    struct Push {
        Ref<Ship> ship;
        Vec3 velocity;
        double left; // seconds
    };
    std::vector<Push> _pushes;
};

} // namespace kt
