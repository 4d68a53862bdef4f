#pragma once

#include <vector>

#include "engine/scene/node.h"
#include "screen/core/overview_tab.h"

namespace kt {

// The tabs of the overview, as the player has made them.
class OverviewFilters : public Node {
public:
    std::vector<OverviewTab> tabs; // never empty
    int current = 0; // the tab that the overview shows
    const OverviewTab& tab() const { return tabs[current]; }

    void apply(); // after every change of the above: it is saved, and all that show the tabs hear of it
    Signal<> changed;

    // These apply themselves, and the overview stays on its tab.
    void swap_tabs(int tab, int other);
    void remove_tab(int tab); // never the only one
    void reset();

protected:
    void ready() override;
};

} // namespace kt
