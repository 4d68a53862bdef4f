#pragma once

#include <array>

#include "screen/core/window.h"

namespace kt {

class Button;
class CombatLog;
class RichText;
struct CombatLogEntry;

// The combat log as the player reads it, its newest line last.
class CombatLogWindow : public Window {
public:
    explicit CombatLogWindow(Hud& hud);
    void refresh() override; // writes it anew where standing lines have changed

private:
    enum class Filter : uint8_t { ALL, OUTGOING, INCOMING, MISSES };

    void _set_filter(Filter filter);
    bool _passes(const CombatLogEntry& entry) const;
    void _on_added(CombatLogEntry& entry);
    void _show(CombatLogEntry& entry);
    void _show_count();

    CombatLog& _log;
    std::array<Button*, 4> _filters;
    Label* _count;
    RichText* _view;
    Filter _filter = Filter::ALL;
    int _ticks = 0; // of damage over time that standing lines have taken in
    int _lines = 0; // in the view
};

} // namespace kt
