#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "screen/core/window.h"

namespace kt {

class ProgressBar;
class Scroll;
class TabBar;
struct BlueprintDef;

// INDUSTRY: running jobs, blueprints, refining and materials, as the place where the player is docked allows them.
// Sources: industry_window, industry_blueprints, industry_refinery.
class IndustryWindow : public Window {
public:
    explicit IndustryWindow(Hud& hud);
    void refresh() override;

    enum Tab { JOBS, BLUEPRINTS, REFINERY, MATERIALS };
    void show_tab(Tab tab); // opens the window there

private:
    struct JobBar {
        Ref<ProgressBar> bar;
        Ref<Label> left;
        long long uid;
    };

    void _fill();
    void _facility();
    void _jobs();
    void _move_bars();
    void _info_menu(Row& row, std::string_view id, std::function<void()> first = {}); // entries before "Show Info"

    void _blueprints();
    void _owned_row(const BlueprintDef& blueprint, long long running);
    std::string _needs_text(std::string_view blueprint, long long runs) const;
    void _shop();
    void _shop_row(const BlueprintDef& blueprint);

    static constexpr std::string_view MATERIALS_FROM =
        "Materials come from your ore in the Refinery, or from traders at NPC stations: buy theirs in Market orders.";

    void _refinery();
    void _ore_rows();
    void _materials();

    TabBar& _tabs;
    Scroll& _scroll;
    Column& _page;
    std::string _type; // of the facility here; "" in space
    std::map<std::string, long long, std::less<>> _runs; // chosen for each blueprint
    std::vector<JobBar> _bars;
};

} // namespace kt
