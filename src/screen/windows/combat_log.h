#pragma once

#include <deque>
#include <string>
#include <string_view>

#include "data/rows.h"
#include "engine/scene/signal.h"
#include "screen/core/screen_part.h"
#include "sim/sinks.h"

namespace kt {

// What a line of the combat log tells, kept as numbers where they may still change.
struct CombatLogEntry {
    enum Way : uint8_t { NEITHER, OUTGOING, INCOMING }; // who acts: the player's side, or somebody on it
    Way way = NEITHER;
    bool miss = false; // also for shots not fired and jams that failed
    Color color;
    std::string text, detail; // "" without a second line
    double date = 0; // Unix seconds

    // Damage; the text is written from these.
    uint64_t source = 0, target = 0; // ids of the ships, 0 for none
    std::string source_name, target_name;
    std::string weapon; // with its separator, or ""
    HitQuality quality;
    LayerDamage lost;
    ByDamage types; // after resists
    double resisted = 0;
    bool over_time = false;
    int ticks = 1, stacks = 0;
    double at = 0; // seconds on the log's clock, of its last change
};

// Every shot and its effect, as text: who hit whom with what, and why the others missed.
class CombatLog : public ScreenPart, public CombatSink {
public:
    explicit CombatLog(Hud& hud);
    ~CombatLog() override;

    static constexpr int MOST = 500;
    std::deque<CombatLogEntry> entries; // oldest first
    static void write_damage(CombatLogEntry& entry); // its text and detail
    void clear();

    Signal<CombatLogEntry&> added;
    Signal<const CombatLogEntry&> ticked; // damage over time went on, in an entry that had been added

    void hit(Ship* source, Ship& target, std::string_view weapon, const HitQuality& quality) override;
    void damage(Ship& target, const Hit& hit, const LayerDamage& lost) override;
    void miss(Ship& source, Ship& target, std::string_view weapon, double range_factor, double tracking_factor,
              const MissInfo& info) override;
    void no_fire(Ship& source, Ship& target, std::string_view weapon, double distance, double optimal,
                 double falloff) override;
    void jam_failed(Ship& source, Ship& target, std::string_view module, double chance) override;
    void ewar(Ship& target, EwarEffect effect, double strength, Ship* source) override;
    void died(Ship& ship, const Hit& hit) override;
    void note(std::string_view text, std::string_view detail = "") override;

protected:
    void update(double delta) override;

private:
    using Way = CombatLogEntry::Way;
    // A shot whose damage is reported next.
    struct Shot {
        uint64_t source = 0, target = 0;
        std::string weapon;
        HitQuality quality;
        int64_t frame = -1;
    };

    bool _ours(const Ship* ship) const;
    Way _way(const Ship* source, const Ship& target, bool by_structure = false) const;
    std::string _name_of(const Ship* ship) const;
    bool _merge(const CombatLogEntry& tick);
    void _add(CombatLogEntry entry);

    Shot _shot;
    double _clock = 0; // seconds
};

} // namespace kt
