/*
 * Lays out one raid as a card: level and name, state, description, bosses, reward and a row for
 * hiring and entering. The constructor builds the widgets once, and refresh() rewrites only the
 * state, the hiring text and the enter button. The number of hired wingmen lives in Raids and not
 * in the card, so the buttons and the right-click menu change it there, and the card shows the new
 * number with its next refresh().
 */
#include "screen/windows/raid_card.h"

#include "engine/base/counted.h"
#include "engine/base/text.h"
#include "engine/ui/box.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "game/core/figures.h"
#include "game/game.h"
#include "game/raids/raid_data.h"
#include "game/raids/raids.h"
#include "screen/context_menu.h"
#include "screen/core/widgets.h"
#include "screen/core/window_bar.h"
#include "screen/hud.h"
#include "screen/windows/raids_window.h"

namespace kt {

static constexpr double THUMB = 34; // least width of what is pressed several times
static constexpr Color PLAIN{0.78, 0.86, 0.92}, LOCKED{1.0, 0.45, 0.35}, CLEARED{0.6, 1.0, 0.6}, OPEN{1.0, 0.85, 0.5};

// Wraps and expands, so long texts grow downwards and take the width that the rest of a row
// leaves.
static Label& add_lines(Node& parent, std::string_view text, const Color& color) {
    Label& lines = add_label(parent, text, 12, color);
    lines.set_wrap(Wrap::WORDS);
    lines.expand = true;
    return lines;
}

RaidCard::RaidCard(Hud& hud, const RaidDef& raid)
    : Panel(framed({0.04, 0.055, 0.07, 0.9}, raid.color.with_alpha(0.45))), _hud(hud), _raids(*hud.game->raids),
      _raid(raid) {
    name = raid.id;
    pad_enters = true;
    auto& lines = add<Column>(4);
    _add_header(lines);
    _status = &add_label(lines, "", 12);
    _status->set_overflow(Overflow::ELLIPSIS);
    add_lines(lines, raid.desc, PLAIN);
    std::vector<std::string> bosses;
    for (const std::string_view fight : raid.fights) bosses.push_back(RaidData::fight_name(fight));
    add_lines(lines, "Bosses: " + joined(bosses, " → "), C_DIM);
    _add_reward(lines);
    _add_hiring(lines);
    on_right_click(*this, [this] { _open_menu(); });
    // The labels made above are still empty; this fills them, and it needs _status, _hiring,
    // _wingmen and _enter to be set.
    refresh();
}

void RaidCard::_add_header(Node& parent) {
    auto& line = parent.add<Row>(0);
    add_label(line, strf("L%d", _raid.level), 15, _raid.color);
    const bool hardest = _raid.level >= RaidData::MAX_LEVEL;
    Label& name = add_label(line, strf("  %s%s", _raid.name, hardest ? "  (MAX LEVEL)" : ""), 16, {1, 1, 1});
    name.expand = true;
    name.set_overflow(Overflow::ELLIPSIS);
    add_label(line, strf("%d-%d ships", _raid.min, _raid.size), 12, C_DIM);
}

void RaidCard::_add_reward(Node& parent) {
    auto& line = parent.add<Row>(6);
    add_lines(line,
              strf("Reward: %s, %d faction + %d officer modules, boss trophies", credits(_raid.reward),
                   _raid.faction_rares, _raid.officer_rares),
              C_GOLD);
    // The trophies stand as icons to the right of the text, which takes the remaining width.
    for (const std::string_view trophy : _raid.loot) add_item_icon(line, trophy, 28);
}

// _hiring holds everything that makes sense only before a raid, so that refresh() can hide it in
// one go.
void RaidCard::_add_hiring(Node& parent) {
    _hiring = &parent.add<Row>();
    _wingmen = &add_lines(*_hiring, "", C_TEXT);
    // Both buttons share this: the sign is the caption and more is what one press adds, -1 or 1.
    const auto step = [this](std::string_view sign, int more) {
        add_button(
            *_hiring, sign, [this, more] { _hire(more); }, THUMB);
    };
    step(" - ", -1);
    step(" + ", 1);
    _enter = &add_costly_button(*_hiring, "  Enter raid  ", [this] { _go(); });
}

// The sum is passed on without a bound: minus at 0 hired asks for -1, so the limits are up to
// set_hire().
void RaidCard::_hire(int more) { _raids.set_hire(_raid.id, _raids.hire_count(_raid.id) + more); }

// The window waits in the bar: whoever arrives wants to see where.
void RaidCard::_go() {
    _hud.window<RaidsWindow>().minimize();
    _raids.enter(std::string(_raid.id));
}

// ---- what changes

void RaidCard::_show_status() {
    // A lock is checked before a clear, so a raid that is both shows as locked.
    const Refusal locked = _raids.open_refusal(_raid.id);
    if (locked) {
        _status->set_text("LOCKED: " + locked.text);
        _status->set_color(LOCKED);
    } else if (_raids.is_cleared(_raid.id)) {
        // A cleared raid may lack a best time; then 0 is formatted instead of reading past the end
        // of the map.
        const auto best = _raids.best.find(_raid.id);
        _status->set_text(strf("Cleared x%d · best %s", _raids.cleared.find(_raid.id)->second,
                               Raids::fmt_time(best == _raids.best.end() ? 0 : best->second)));
        _status->set_color(CLEARED);
    } else {
        _status->set_text("Not cleared yet");
        _status->set_color(OPEN);
    }
}

void RaidCard::refresh() {
    _show_status();
    // While any raid runs, no card offers hiring or entering, and the rest would only fill hidden
    // widgets.
    _hiring->set_visible(_raids.active.empty());
    if (!_hiring->visible()) return;
    const int hired = _raids.hire_count(_raid.id);
    _wingmen->set_text(strf("Hire wingmen: %d  (%s each)", hired, credits(_raid.hire)));
    const Refusal refusal = _raids.enter_refusal(_raid.id);
    // With a refusal the button shows that reason; returning here keeps the empty refusal below
    // from replacing it.
    if (refusal) return set_refusal(*_enter, refusal);
    // Only the pilots who are here are capped at the raid's size, and the hired ones are added
    // after that: 3 pilots and 2 wingmen read as 5 ships.
    const int ships = std::min(static_cast<int>(_raids.group_here().size()), _raid.size) + hired;
    // Without wingmen there is nothing to pay, so the price is left out instead of showing 0.
    const std::string cost = hired > 0 ? strf(" (%s)", credits(_raids.hire_cost(_raid.id))) : "";
    set_refusal(*_enter, {}, strf("Start %s with %s%s", _raid.name, counted(ships, "ship"), cost));
}

// ---- its menu

void RaidCard::_open_menu() {
    _hud.menu->begin(_raid.name);
    // During a raid the menu is a single disabled line that names the raid under way, which may be
    // another than this card's.
    if (!_raids.active.empty()) {
        _hud.menu->add_item(strf("In a raid: %s", _raids.raid().name), {}, false);
        return _hud.menu->popup();
    }
    const Refusal refusal = _raids.enter_refusal(_raid.id);
    const int hired = _raids.hire_count(_raid.id);
    // A refusal stays visible as the text of the disabled entry, so the player learns why.
    _hud.menu->add_item(
        refusal ? "Can't enter: " + refusal.text : "Enter raid", [this] { _go(); }, !refusal);
    _hud.menu->add_item(strf("Hire one more wingman  (%s)", credits(_raid.hire)), [this] { _hire(1); });
    // Disabled at 0 hired, so unlike the minus button the menu doesn't ask for a negative number.
    _hud.menu->add_item(
        "Hire one fewer wingman", [this] { _hire(-1); }, hired > 0);
    _hud.menu->add_item(
        "No wingmen", [this] { _raids.set_hire(_raid.id, 0); }, hired > 0);
    _hud.menu->popup();
}

} // namespace kt
