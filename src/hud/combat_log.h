#pragma once

#include <array>
#include <deque>
#include <string>
#include <string_view>

#include "core/manager.h"
#include "data/rows.h"
#include "sim/sinks.h"

namespace kt {

class Button;
class Label;
class Panel;
class RichText;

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
class CombatLog : public Manager, public CombatSink {
public:
    explicit CombatLog(SpaceGame& game);
    ~CombatLog() override;

    static constexpr int MOST = 500;
    enum class Filter : uint8_t { ALL, OUTGOING, INCOMING, MISSES };
    std::deque<CombatLogEntry> entries; // oldest first
    static void write_damage(CombatLogEntry& entry); // its text and detail

    Panel* win;
    void open();
    void toggle();
    void set_filter(Filter filter);
    void clear();

    void hit(Ship* source, Ship& target, std::string_view weapon, const HitQuality& quality) override;
    void damage(Ship& target, Ship* source, const LayerDamage& lost, const DamageProfile& profile, double raw) override;
    void miss(Ship& source, Ship& target, std::string_view weapon, double range_factor, double tracking_factor,
              const MissInfo& info) override;
    void no_fire(Ship& source, Ship& target, std::string_view weapon, double distance, double optimal,
                 double falloff) override;
    void jam_failed(Ship& source, Ship& target, std::string_view module, double chance) override;
    void ewar(Ship& target, EwarEffect effect, double strength, Ship* source) override;
    void died(Ship& ship, Ship* killer) override;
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

    void _build();
    bool _ours(const Ship* ship) const;
    Way _way(const Ship* source, const Ship& target) const;
    std::string _name_of(const Ship* ship) const;
    bool _merge(const CombatLogEntry& tick);
    void _add(CombatLogEntry entry);
    bool _passes(const CombatLogEntry& entry) const;
    void _show(CombatLogEntry& entry);
    void _rebuild(); // scrolls to the newest entry
    void _write(); // leaves the text where the player has scrolled it

    std::array<Button*, 4> _filters;
    Label* _count;
    RichText* _view;
    Filter _filter = Filter::ALL;
    Shot _shot;
    double _clock = 0; // seconds
    double _rebuild_in = 0; // seconds until the view may be written anew
    bool _stale = false; // an entry that is shown has changed
    int _lines = 0; // in the view
};

} // namespace kt
