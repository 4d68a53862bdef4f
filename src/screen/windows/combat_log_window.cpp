/*
 * Shows the combat log as colored text with four filters and a count of events. New entries are
 * appended as the log signals them, while a change of filter or a tick merged into a standing line
 * makes refresh() write the whole view again. _lines counts the entries written since the view was
 * last emptied, and decides on line breaks and on when to start anew.
 */
#include "screen/windows/combat_log_window.h"

#include "engine/base/clock.h"
#include "engine/base/counted.h"
#include "engine/base/text.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "engine/ui/rich_text.h"
#include "engine/ui/separator.h"
#include "game/game.h"
#include "screen/core/widgets.h"
#include "screen/hud.h"
#include "screen/windows/combat_log.h"
#include "screen/windows/markup.h"

namespace kt {

// With 500 entries kept, the view may pass 650 written ones before it starts over, which spares a
// full rewrite for each entry dropped from a full log.
static constexpr int SPARE_LINES = 150; // of dropped entries, until the view is written anew
static constexpr double PHONE_FONT = 15;
static constexpr Color C_TIME{0.5, 0.58, 0.64}, C_DETAIL = C_DIM;

CombatLogWindow::CombatLogWindow(Hud& hud) : Window(hud), _log(*hud.combat_log) {
    auto& bar = body.add<Row>();
    static constexpr std::string_view NAMES[] = {" All ", " Outgoing ", " Incoming ", " Misses "};
    for (size_t i = 0; i < _filters.size(); ++i) {
        // The index doubles as the Filter value, so the names must stand in the order of that
        // enum.
        _filters[i] = &add_button(bar, NAMES[i], [this, i] { _set_filter(static_cast<Filter>(i)); });
        _filters[i]->set_toggles(true);
    }
    _filters[0]->set_on_quietly(true);
    bar.add<Spacer>();
    _count = &add_label(bar, "", 12, C_DETAIL);
    add_costly_button(bar, " Clear ", [this] {
        _log.clear();
        renew();
    });
    _view = &body.add<RichText>();
    _view->expand = true;
    _view->follows_end = true;
    _view->set_selectable(true);
    _view->set_custom_minimum({280, 160});
    if (on_phone) _view->set_look(SizeItem::NORMAL_FONT, PHONE_FONT);
    shown_changed.connect(this, [this](bool) { _view->scroll_to_end(); });
    _log.added.connect(this, [this](CombatLogEntry& entry) { _on_added(entry); });
    // Counts just the ticks in lines that the filter lets through; others would force a rewrite
    // that shows nothing new.
    _log.ticked.connect(this, [this](const CombatLogEntry& entry) { _ticks += _passes(entry); });
}

void CombatLogWindow::refresh() {
    // New entries change neither value, since _on_added() appends them by itself.
    if (!changed(static_cast<int>(_filter), _ticks)) return;
    _view->clear(); // whoever has scrolled back stays there
    _lines = 0;
    for (CombatLogEntry& entry : _log.entries)
        if (_passes(entry)) _show(entry);
    // _lines stays 0 beside this note, which tells _show() to remove it before the first real
    // line.
    if (_lines == 0)
        _view->append(colored(_filter == Filter::ALL ? "No events yet. Hits, misses and kills show up here."
                                                     : "No such events yet.",
                              C_DETAIL));
    _show_count();
}

void CombatLogWindow::_set_filter(Filter filter) {
    _filter = filter;
    for (size_t i = 0; i < _filters.size(); ++i) _filters[i]->set_on_quietly(i == static_cast<size_t>(filter));
    refresh();
    _view->scroll_to_end();
}

// Misses cut across both directions and include shots not fired and failed jams.
bool CombatLogWindow::_passes(const CombatLogEntry& entry) const {
    switch (_filter) {
    case Filter::ALL: return true;
    case Filter::OUTGOING: return entry.way == CombatLogEntry::OUTGOING;
    case Filter::INCOMING: return entry.way == CombatLogEntry::INCOMING;
    case Filter::MISSES: return entry.miss;
    }
    return false;
}

void CombatLogWindow::_on_added(CombatLogEntry& entry) {
    if (!visible()) return;
    // The new entry is in the log's list already, so writing anew includes it and it must not be
    // appended here as well.
    if (_lines > CombatLog::MOST + SPARE_LINES) return renew();
    if (_passes(entry)) _show(entry);
    _show_count();
}

// Names and reasons are never markup.
void CombatLogWindow::_show(CombatLogEntry& entry) {
    // Empty text marks damage that was not written yet or has taken in a tick since.
    if (entry.text.empty()) CombatLog::write_damage(entry);
    const Clock::LocalTime time = Clock::local_time(entry.date);
    if (_lines == 0) _view->clear(); // of the note that there are none
    // The break goes before a line instead of after it, so the view does not end in an empty one.
    std::string line = _lines++ > 0 ? "\n" : "";
    line += strf("%s  %s", colored(strf("%02d:%02d:%02d", time.hour, time.minute, time.second), C_TIME),
                 colored(RichText::escape(entry.text), entry.color));
    if (!entry.detail.empty())
        line += strf("\n        [font_size=%d]%s[/font_size]", _view->look(SizeItem::NORMAL_FONT) - 1,
                     colored(RichText::escape(entry.detail), C_DETAIL));
    _view->append(line);
}

// Counts what the log holds, whatever the filter hides.
void CombatLogWindow::_show_count() { _count->set_text(counted(std::ssize(_log.entries), "event") + " "); }

} // namespace kt
