#pragma once

#include <string>
#include <string_view>

#include "data/item_counts.h"
#include "engine/scene/node.h"
#include "game/fitting/fit_plan.h"

namespace kt {

class Button;
class Column;
class Dialog;
class FittingWindow;
class Hud;
class Label;
class Row;
class Scroll;
class SpaceGame;

// Proposes a whole fit for the hull on the fitting screen, and says what it costs, before anything changes.
class AutofitDialog : public Node {
public:
    AutofitDialog(FittingWindow& window, Hud& hud);

    void open();

private:
    void _build_dialog();
    void _refresh();
    void _list_plan();
    void _row(const Color& color, std::string_view label, std::string_view id, std::string_view status,
              const Color& status_color);
    std::string _summary() const;

    FittingWindow& _window;
    Hud& _hud;
    SpaceGame& _game;
    bool _tech2 = false; // it may buy Tech II
    bool _owned_only = false; // it buys nothing
    FitPlan _plan; // as shown
    ItemCounts _sold_out; // what would be better, had the station enough of it
    Ref<Dialog> _dialog;
    Label* _header;
    Row* _options;
    Scroll* _list;
    Column* _body; // what it scrolls
    Label* _footer;
    Button* _fit_owned;
};

} // namespace kt
