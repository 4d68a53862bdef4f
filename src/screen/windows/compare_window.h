#pragma once

#include <array>
#include <vector>

#include "screen/core/window.h"
#include "screen/windows/compare_entry.h"

namespace kt {

class Grid;
class Scroll;
struct InfoSheet;
struct WrittenPage;

// Items and hulls side by side, the better figure marked. What it shows it reads from the pages of SHOW INFO.
class CompareWindow : public Window {
public:
    explicit CompareWindow(Hud& hud);

    std::vector<CompareEntry> entries;
    void refresh() override; // leaves out what is gone

    bool has(const CompareEntry& entry) const;
    void put(const CompareEntry& entry);
    void take_out(const CompareEntry& entry);

    // Adds "Add to comparison" and the like to the open menu.
    void add_menu_items(const CompareEntry& subject);

protected:
    void update(double delta) override;

private:
    void _add_head(const CompareEntry& entry, const InfoSheet& page);
    void _add_table(const std::vector<InfoSheet>& pages);
    WrittenPage _page_of(const CompareEntry& entry) const; // without a title when there is none any more

    Label* _count;
    Label* _hint;
    Row* _heads;
    Control* _bar_length;
    Scroll* _table;
    Column* _labels;
    Grid* _values;
    std::array<Scroll*, 3> _aside; // heads, values and the bar below them, which move to the side as one
    double _across = 0; // how far they are scrolled to the right
    bool _all = false; // also rows that are the same everywhere
    bool _bonuses = true;
};

} // namespace kt
