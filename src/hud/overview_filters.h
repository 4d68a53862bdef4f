#pragma once

#include <vector>

#include "engine/scene/node.h"
#include "hud/overview_tab.h"

namespace kt {

class Button;
class CheckBox;
class Control;
class Hud;
class NumberBox;
class OptionList;
class RowList;
class TabBar;
class TextField;

// The tabs of the overview, and the window in which the player edits them. Every change counts and is saved at once.
class OverviewFilters : public Node {
public:
    explicit OverviewFilters(Hud& hud) : _hud(hud) {}

    std::vector<OverviewTab> tabs; // never empty
    int current = 0; // the tab that the overview shows
    const OverviewTab& tab() const { return tabs[current]; }

    void attach(TabBar& bar); // the overview's own, which is filled from then on

    Control* win = nullptr; // made when it is first opened
    void open(int tab = -1); // to edit this tab, or the current one
    void toggle();

protected:
    void ready() override;

private:
    OverviewTab& _edited() { return tabs[_sel]; }
    void _save() const;
    void _filter_changed();
    void _tabs_changed();
    void _fill_bar();

    // overview_editor.cpp
    void _build();
    void _build_list(Node& parent);
    void _build_editor(Node& parent);
    void _add_kinds(Node& column); // a box for each
    void _refresh_win();
    void _rename(std::string_view name);
    void _add_tab();
    void _delete_tab();
    void _move_tab(int by);
    void _reset_tabs();

    Hud& _hud;
    TabBar* _bar = nullptr;
    int _sel = 0; // the tab being edited
    bool _syncing = false; // the bar is being filled
    bool _loading = false; // the editor is being filled
    bool _reset_armed = false;

    RowList* _list = nullptr;
    TextField* _name = nullptr;
    std::vector<CheckBox*> _boxes; // by kind
    NumberBox* _range = nullptr;
    OptionList* _order = nullptr;
    Button* _reset = nullptr;
};

} // namespace kt
