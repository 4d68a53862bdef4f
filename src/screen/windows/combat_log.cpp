/*
 * Turns combat reports into a bounded list of entries, oldest first, and signals each addition.
 * Ship::combat_log points at the live object, and _way() filters out fights in which the player's
 * side has no part. A direct shot comes as hit() and then damage() in the same frame: the first
 * leaves weapon and quality in _shot, the second takes them. Damage entries keep their numbers and
 * get their text from write_damage() on demand, because later ticks may still add to them; the
 * other reports are written as text at once. _clock measures the merge spans, while the date of an
 * entry comes from Unix time.
 */
#include "screen/windows/combat_log.h"

#include "engine/base/clock.h"
#include "engine/base/counted.h"
#include "engine/base/text.h"
#include "game/game.h"
#include "screen/core/damage_split.h"
#include "sim/ship.h"

namespace kt {

// Both spans count from the last change of a line, not from its start, so a steady series stays
// one line however long it lasts.
static constexpr double DOT_MERGE = 1.5, NO_FIRE_MERGE = 3; // seconds
static constexpr int MERGE_WITHIN = 7; // of the newest entries

static constexpr Color C_OUT{1.0, 0.72, 0.4}, C_IN{1.0, 0.45, 0.4}, C_MISS{0.62, 0.7, 0.78}, C_KILL{1.0, 0.85, 0.4},
    C_EWAR{0.75, 0.6, 1.0}, C_INFO{0.45, 0.8, 0.95};

CombatLog::CombatLog(Hud& hud) : ScreenPart(hud) {
    Ship::combat_log = this;
    set_updating();
}

CombatLog::~CombatLog() {
    // Another log may have registered itself since; its pointer must survive the end of this one.
    if (Ship::combat_log == this) Ship::combat_log = nullptr;
}

// Advances by frame time, so merge spans follow the deltas given here and not the Unix time shown
// to the reader.
void CombatLog::update(double delta) { _clock += delta; }

// ---- who and what

static std::string amount(double value) {
    // Small amounts keep one decimal, so that weak ticks do not all read alike: 4.26 gives "4.3",
    // 12.6 gives "13".
    return std::abs(value) < 10 ? strf("%.1f", value) : strf("%d", std::round(value));
}

// Takes a fraction, not a percentage: 0.456 gives "46%".
static std::string percent(double share) { return strf("%d%%", std::round(share * 100)); }

// The ships that the player flies or commands, and all who fly with them.
bool CombatLog::_ours(const Ship* ship) const { return ship && ship->faction == ShipFaction::PLAYER; }

// The target is asked first, so a hit by one friendly ship on another counts as INCOMING.
// Structures count as the player's side even without a source ship. A null source against a
// stranger gives NEITHER, which callers take as the sign to log nothing.
CombatLogEntry::Way CombatLog::_way(const Ship* source, const Ship& target, bool by_structure) const {
    if (_ours(&target)) return Way::INCOMING;
    return by_structure || _ours(source) ? Way::OUTGOING : Way::NEITHER;
}

std::string CombatLog::_name_of(const Ship* ship) const {
    if (!ship) return "Unknown";
    if (ship == game.player) return "You";
    return ship->controller() == game.player ? "Your " + ship->display_name : ship->display_name;
}

// A drone names itself as its weapon: once is enough.
static std::string weapon_text(const Ship* source, std::string_view weapon) {
    // The separator is part of the result, so callers put it straight before the next word and an
    // empty weapon leaves no stray dot.
    return weapon.empty() || (source && weapon == source->display_name) ? "" : strf("%s · ", weapon);
}

// Entries hold ids instead of pointers, so they can be matched later without touching a ship that
// may be gone.
static uint64_t id_of(const Ship* ship) { return ship ? ship->id() : 0; }

// ---- damage

void CombatLog::hit(Ship* source, Ship& target, std::string_view weapon, const HitQuality& quality) {
    // Emptied before the check, so that a shot between strangers cannot leave an earlier one
    // waiting for the next damage report.
    _shot = {};
    if (_way(source, target) == Way::NEITHER) return;
    _shot = {id_of(source), target.id(), weapon_text(source, weapon), quality, Clock::frame()};
}

// Builds the entry in three steps: find the weapon, work out types and resists, then either merge
// a tick into a standing line or add a new one. The text stays empty until a reader calls
// write_damage().
void CombatLog::damage(Ship& target, const Hit& hit, const LayerDamage& lost) {
    const Ship* source = hit.source;
    const Way way = _way(source, target, hit.by_structure);
    if (way == Way::NEITHER) return;
    CombatLogEntry entry{.way = way, .color = way == Way::OUTGOING ? C_OUT : C_IN, .lost = lost, .at = _clock};
    entry.source = id_of(source);
    entry.target = target.id();
    // Taken out whether it matches or not, so one shot describes at most one damage report.
    // Source, target and frame must all agree; otherwise the damage has another cause and is named
    // by the branches below.
    const Shot shot = std::exchange(_shot, {});
    if (shot.target == entry.target && shot.source == entry.source && shot.frame == Clock::frame()) {
        entry.weapon = shot.weapon;
        entry.quality = shot.quality;
    } else if (!source) {
        // Damage without a source ends here even if it comes over time. Its over_time stays false,
        // so such ticks are not merged.
        entry.weapon = hit.by_structure ? "Point defense · " : "Environment · ";
    } else if (hit.over_time) {
        entry.weapon = "Corrosion · ";
        entry.over_time = true;
    }

    const DamageSplit split = damage_split(target, lost, hit.profile);
    entry.types = split.taken;
    // What the resists held back: 100 raw with 70 taken leaves 30.
    entry.resisted = split.raw.sum() - split.taken.sum();
    if (entry.over_time) {
        entry.stacks = target.corrosion_stacks(source);
        // Names are filled in further down, since a merged tick goes into a line that has them
        // already.
        if (_merge(entry)) return;
        entry.stacks = 0; // told with the second tick
    }
    entry.source_name = hit.by_structure ? "Your structure" : _name_of(source);
    entry.target_name = _name_of(&target);
    _add(std::move(entry));
}

// Into the line of the last ticks of the same ship on the same target.
bool CombatLog::_merge(const CombatLogEntry& tick) {
    const int newest = static_cast<int>(entries.size()) - 1;
    // Looks at up to seven entries, from the newest backwards: with 500 entries, the indices 499
    // to 493. With an empty list newest is -1 and the loop does not run.
    for (int i = newest; i >= 0 && i > newest - MERGE_WITHIN; --i) {
        CombatLogEntry& entry = entries[static_cast<size_t>(i)];
        if (!entry.over_time || entry.target != tick.target || entry.source != tick.source ||
            _clock - entry.at > DOT_MERGE)
            continue;
        // Moves the merge span along: ticks at 0, 1 and 2 seconds share a line although the last
        // comes 2 seconds after the first. The date stays that of the first tick.
        entry.at = _clock;
        ++entry.ticks;
        // Stacks are a present state and get replaced, while damage, types and resisted amounts
        // are summed.
        entry.stacks = tick.stacks;
        entry.lost.shield += tick.lost.shield;
        entry.lost.armor += tick.lost.armor;
        entry.lost.hull += tick.lost.hull;
        for (const DamageType type : GameData::DMG_TYPES) entry.types[type] += tick.types[type];
        entry.resisted += tick.resisted;
        entry.text.clear(); // written again when somebody reads it
        ticked(entry);
        return true;
    }
    return false;
}

// Collects the remarks in brackets behind the damage. A crit hides the remark on the roll, and
// rolls from 0.88 to 1.12 get none: 0.8 is "glancing", 1.0 says nothing. Values that a hit does
// not have are skipped.
static std::string tags_of(const CombatLogEntry& entry) {
    const HitQuality& quality = entry.quality;
    std::vector<std::string> tags;
    if (quality.crit)
        tags.emplace_back("WRECKING x3");
    else if (quality.roll && *quality.roll < 0.88)
        tags.emplace_back("glancing");
    else if (quality.roll && *quality.roll > 1.12)
        tags.emplace_back("strong");
    if (quality.ramp > 0) tags.push_back("ramp +" + percent(quality.ramp));
    if (quality.sig && *quality.sig < 0.999) tags.push_back(strf("signature x%.2f", *quality.sig));
    if (entry.over_time) tags.push_back(counted(entry.ticks, "tick"));
    if (entry.over_time && entry.stacks > 0) tags.push_back(counted(entry.stacks, "stack"));
    if (entry.lost.total() <= 0) tags.emplace_back("no damage");
    return tags.empty() ? "" : strf(" (%s)", joined(tags, ", "));
}

// Writes both lines from the numbers alone, so it can be called again after a merge. Shield 120
// and armor 8.5 lost give "shield 120 · armor 8.5" as the first part of the detail.
void CombatLog::write_damage(CombatLogEntry& entry) {
    entry.text = strf("%s  %s > %s · %s%s dmg%s", entry.way == Way::OUTGOING ? "HIT" : "HIT TAKEN", entry.source_name,
                      entry.target_name, entry.weapon, amount(entry.lost.total()), tags_of(entry));
    std::vector<std::string> layers, types, parts;
    const auto layer = [&](std::string_view name, double lost) {
        if (lost > 0) layers.push_back(strf("%s %s", name, amount(lost)));
    };
    layer("shield", entry.lost.shield);
    layer("armor", entry.lost.armor);
    layer("hull", entry.lost.hull);
    for (const DamageType type : GameData::DMG_TYPES)
        if (entry.types[type] > 0) types.push_back(strf("%s %s", GameData::DMG_SHORT[type], amount(entry.types[type])));
    // Empty groups are left out before joining, so no separator stands without text on both sides.
    if (!layers.empty()) parts.push_back(joined(layers, " · "));
    if (!types.empty()) parts.push_back(joined(types, " "));
    // A smaller amount, such as 0.04, would read as "resisted 0.0".
    if (entry.resisted > 0.05) parts.push_back("resisted " + amount(entry.resisted));
    if (entry.quality.ammo) parts.emplace_back(entry.quality.ammo->name);
    if (entry.quality.chance) parts.push_back("hit chance " + percent(*entry.quality.chance));
    entry.detail = joined(parts, "  |  ");
}

// ---- what else happens

void CombatLog::miss(Ship& source, Ship& target, std::string_view weapon, double range_factor, double tracking_factor,
                     const MissInfo& info) {
    const Way way = _way(&source, target);
    if (way == Way::NEITHER) return;
    // A factor from here upwards is not blamed. With range 0.97 and tracking 0.98 the reason stays
    // "unlucky roll", at a hit chance of 95%.
    static constexpr double GOOD = 0.95;
    const bool far = range_factor < GOOD, fast = tracking_factor < GOOD;
    const std::string range = strf("%s (optimal %s + falloff %s)", GameData::fmt_dist(info.distance),
                                   GameData::fmt_dist(info.optimal), GameData::fmt_dist(info.falloff));
    // The tracking shown already includes the target's paint, so it can be compared directly with
    // the angular speed.
    const std::string tracking = strf("angular %.3f rad/s vs tracking %.3f", info.angular, info.tracking * info.paint);
    std::string_view reason = "unlucky roll";
    std::string detail = strf("range %s · %s", range, tracking);
    if (far && fast) {
        // The smaller factor is named first, as it cost more. Range 0.4 and tracking 0.7 give "out
        // of range and tracking" with a hit chance of 28%, their product.
        reason = range_factor < tracking_factor ? "out of range and tracking" : "tracking and out of range";
        detail = strf("range %s at %s · %s, %s", percent(range_factor), range, tracking, percent(tracking_factor));
    } else if (far) {
        reason = "beyond optimal range";
        detail = strf("%s, range factor %s", range, percent(range_factor));
    } else if (fast) {
        reason = "tracking too low";
        detail = strf("%s, tracking factor %s", tracking, percent(tracking_factor));
    }
    std::vector<std::string> modifiers;
    // The multiplier is what remains of the tracking: 0.6 reads "60% left".
    if (source.has_ewar(EwarEffect::TDISRUPT))
        modifiers.push_back(
            strf("shooter tracking disrupted (%s left)", percent(source.ewar_mult(EwarEffect::TDISRUPT))));
    if (info.paint > 1) modifiers.push_back(strf("target painted (x%.2f)", info.paint));
    if (!modifiers.empty()) detail += " · " + joined(modifiers, ", ");
    _add({.way = way,
          .miss = true,
          .color = C_MISS,
          .text = strf("MISS  %s > %s · %s%s (hit chance %s)", _name_of(&source), _name_of(&target),
                       weapon_text(&source, weapon), reason, percent(range_factor * tracking_factor)),
          .detail = std::move(detail)});
}

// Logs refusals of the ship the player flies, not those of escorts or enemies.
void CombatLog::no_fire(Ship& source, Ship& target, std::string_view weapon, double distance, double optimal,
                        double falloff) {
    if (&source != game.player) return;
    // The same refusal again and again is one line.
    if (!entries.empty()) {
        CombatLogEntry& last = entries.back();
        // Lines from miss() and jam_failed() leave their target at 0, so they are not taken for a
        // standing refusal. Moving the time along keeps refusals at 0, 2 and 4 seconds in one
        // line.
        if (last.target == target.id() && last.miss && _clock - last.at < NO_FIRE_MERGE) {
            last.at = _clock;
            return;
        }
    }
    CombatLogEntry entry{.way = Way::OUTGOING, .miss = true, .color = C_MISS, .target = target.id(), .at = _clock};
    entry.text = strf("NO SHOT  %s > %s · %s · target out of range", _name_of(&source), _name_of(&target), weapon);
    // The reach is worked out here from the same two values that are shown: optimal 10 km and
    // falloff 5 km give 20 km.
    entry.detail =
        strf("%s, max reach %s (optimal %s + 2 x falloff %s)", GameData::fmt_dist(distance),
             GameData::fmt_dist(optimal + 2 * falloff), GameData::fmt_dist(optimal), GameData::fmt_dist(falloff));
    _add(std::move(entry));
}

// Marked as a miss, so a failed jam shows up under the window's Misses filter as well as under its
// direction.
void CombatLog::jam_failed(Ship& source, Ship& target, std::string_view module, double chance) {
    const Way way = _way(&source, target);
    if (way == Way::NEITHER) return;
    _add({.way = way,
          .miss = true,
          .color = C_MISS,
          .text = strf("MISS  %s > %s · %s · ECM failed to jam (jam chance %s)", _name_of(&source), _name_of(&target),
                       module, percent(chance)),
          .detail = "jam chance falls with target hull size"});
}

// Incoming effects share the color of incoming damage, so that whatever strikes the player's side
// looks alike.
void CombatLog::ewar(Ship& target, EwarEffect effect, double strength, Ship* source) {
    const Way way = _way(source, target);
    if (way == Way::NEITHER) return;
    _add({.way = way,
          .color = way == Way::OUTGOING ? C_EWAR : C_IN,
          .text = strf("EWAR  %s > %s · %s", _name_of(source), _name_of(&target), GameData::EWAR_EFFECTS[effect].name),
          .detail = GameData::ewar_effect_text(effect, strength)});
}

// The way decides the wording: a loss on the player's side is told from the victim's view, with
// "were" when the victim reads "You", anything else as a kill.
void CombatLog::died(Ship& ship, const Hit& hit) {
    const Way way = _way(hit.source, ship, hit.by_structure);
    if (way == Way::NEITHER) return;
    const std::string by = hit.source ? _name_of(hit.source) : "unknown causes", name = _name_of(&ship);
    if (way == Way::INCOMING)
        _add({.way = way,
              .color = C_IN,
              .text = strf("DESTROYED  %s %s destroyed by %s", name, &ship == game.player ? "were" : "was", by)});
    else
        _add({.way = way, .color = C_KILL, .text = strf("KILL  %s destroyed %s", by, name)});
}

// The way stays NEITHER, so notes pass the window's All filter but not those for a direction.
void CombatLog::note(std::string_view text, std::string_view detail) {
    _add({.color = C_INFO, .text = std::string(text), .detail = std::string(detail)});
}

// ---- the list

void CombatLog::_add(CombatLogEntry entry) {
    // Stamped here for all kinds of entry, so callers need not set it.
    entry.date = Clock::unix_time();
    entries.push_back(std::move(entry));
    // The oldest entry goes before the signal, so listeners see at most MOST entries. They get the
    // stored entry itself and may write its text in place.
    if (entries.size() > MOST) entries.pop_front();
    added(entries.back());
}

// Sends no signal: whoever shows the entries must redraw after calling this.
void CombatLog::clear() {
    entries.clear();
    _shot = {};
}

} // namespace kt
