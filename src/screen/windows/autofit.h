#pragma once

#include <string>
#include <string_view>

#include "engine/base/ordered_map.h"
#include "engine/scene/node.h"
#include "game/fitting/fit_plan.h"

namespace kt {

class Button;
class Column;
class Dialog;
class FittingWindow;
class Label;
class SpaceGame;

// The fit planner: proposes a whole fit for the hull on the fitting screen, says what it costs, and carries it out.
class Autofit : public Node {
public:
    Autofit(FittingWindow& window, SpaceGame& game);

    bool tech2 = false; // it may buy Tech II
    bool owned_only = false; // it buys nothing

    void open(); // asks the player
    bool market_ok() const; // whether it may buy at all
    FitPlan make_plan() const;
    std::string apply_refusal(const FitPlan& plan, bool buy) const;
    // Without `buy` the slots of what is missing stay empty, and so does a slot whose module is gone by now.
    void apply(const FitPlan& plan, bool buy);

private:
    FitSupplies _supplies() const;
    void _buy(const FitPlan& plan);
    int _fit_modules(const FitPlan& plan, bool buy); // returns how many modules are fitted
    void _reload_drones(const FitPlan& plan, bool buy);

    // ---- the dialog
    void _build_dialog();
    void _refresh();
    void _keep_to_stock();
    void _list_plan();
    void _row(const Color& color, std::string_view label, std::string_view id, std::string_view status,
              const Color& status_color);
    std::string _summary() const;

    FittingWindow& _window;
    SpaceGame& _game;
    FitPlan _plan; // as shown
    ItemCounts _missing; // what it lacks, because the station is out of it
    Ref<Dialog> _dialog;
    Label* _header;
    Column* _body;
    Label* _footer;
    Button* _fit_owned;
};

} // namespace kt
