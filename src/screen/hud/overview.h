#pragma once

#include <string>
#include <vector>

#include "engine/ui/panel.h"
#include "screen/core/overview_tab.h"

namespace kt {

class ColumnList;
class Hud;
class Label;
class ListRow;
class OverviewFilters;
class TabBar;

// The list of what is in space around the player, in tabs that the player filters.
class Overview : public Panel {
public:
    explicit Overview(Hud& hud);

    static constexpr Color ROUTE{1.0, 0.9, 0.3}; // of the gate that leads on to the destination
    static constexpr size_t MOST_ROWS = 80;
    // Whether the player sees an object that is `distance` units away: small ones only within `StarSystem::GRID_RANGE`.
    static bool is_in_sight(const SpaceObject& object, double distance);

    void refresh(); // changes the rows in place

protected:
    void ready() override;

private:
    void _show_tabs();
    void _find(); // what the current tab lists
    void _show(ListRow& row, const OverviewEntry& entry, const SpaceObject* next_gate);
    void _on_activated(SpaceObject* object);

    Hud& _hud;
    OverviewFilters& _filters;
    TabBar* _tabs = nullptr;
    ColumnList* _list = nullptr;
    Label* _hint = nullptr;
    std::vector<OverviewEntry> _found;
    std::string _where; // the system and the raid of its rows, nothing in a station
    bool _warping = false; // at the last refresh
    bool _refreshing = false; // tabs and rows that are selected now aren't chosen by the player
};

} // namespace kt
