#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/node.h"

namespace kt {

class Column;
class Hud;
class Label;
class Panel;
class ProgressBar;
class Row;
class Scroll;
class SpaceGame;
class TabBar;
struct BlueprintDef;

// INDUSTRY: running jobs, blueprints, refining and materials, as the place where the player is docked allows them.
// Sources: industry_ui, industry_blueprints, industry_refinery.
class IndustryUI : public Node {
public:
    explicit IndustryUI(Hud& hud);

    Panel* win;
    void open(std::string_view view = ""); // without one it closes an open window
    void tick(); // every 0.4 s: fills the window again when something changed, and moves the bars of the jobs

private:
    // What the window shows. Jobs that only go on change nothing here.
    struct Seen {
        int view = -1;
        long long credits = 0;
        std::string place; // "" in space
        size_t jobs = 0;
        uint64_t goods = 0; // their fingerprint
        bool operator==(const Seen&) const = default;
    };
    struct JobBar {
        Ref<ProgressBar> bar;
        Ref<Label> left;
        long long uid;
    };

    SpaceGame& _game() const;
    Seen _now() const;
    void _fill();
    void _facility();
    void _jobs();
    void _move_bars();
    void _info_menu(Row& row, std::string_view id, std::function<void()> first = {}); // entries before "Show Info"

    void _blueprints();
    void _owned_row(const BlueprintDef& bp, long long running);
    std::string _mats_text(std::string_view bp, long long runs) const;
    void _shop();
    void _shop_row(const BlueprintDef& bp);

    void _refinery();
    void _ore_rows();
    void _materials();

    Hud& _hud;
    TabBar* _views;
    Scroll* _scroll;
    Column* _page;
    Seen _seen;
    std::string _type; // of the facility here; "" in space
    std::map<std::string, long long, std::less<>> _runs; // chosen for each blueprint
    std::vector<JobBar> _bars;
};

} // namespace kt
