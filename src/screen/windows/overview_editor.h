#pragma once

#include <vector>

#include "screen/core/window.h"

namespace kt {

class Button;
class CheckBox;
class NumberBox;
class OptionList;
class OverviewFilters;
class RowList;
class TextField;
struct OverviewTab;

// Where the player edits the tabs of the overview. Every change counts and is saved at once.
class OverviewEditor : public Window {
public:
    explicit OverviewEditor(Hud& hud);
    void refresh() override;

    void edit(int tab); // opens it with this tab, or with the overview's own for -1

private:
    void _build_list(Node& parent);
    void _build_editor(Node& parent);
    void _add_kinds(Node& column); // a box for each
    OverviewTab& _edited();
    void _select(int tab);
    void _add_tab();
    void _delete_tab();
    void _move_tab(int by);
    void _reset_tabs();

    static constexpr int NONE = -1; // until it opens, with the tab that the overview shows

    OverviewFilters& _filters;
    int _sel = NONE; // the tab being edited
    bool _filling = false; // what changes isn't the player's doing
    bool _reset_armed = false;

    RowList* _list = nullptr;
    TextField* _name = nullptr;
    std::vector<CheckBox*> _boxes; // by kind
    NumberBox* _range = nullptr;
    OptionList* _order = nullptr;
    Button* _delete = nullptr;
    Button* _reset = nullptr;
};

} // namespace kt
