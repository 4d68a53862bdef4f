#pragma once

#include <vector>

#include "engine/ui/panel.h"

namespace kt {

class Column;
class Grid;
class Hud;
class Label;
class ProgressBar;
class Raids;
struct BossBar;

// The panel at the top of the screen while a raid runs: what the fight asks for now, the bosses' hit points, and how the
// group is. It makes room for the locked targets above and the panels at both sides.
class RaidFrame : public Panel {
public:
    explicit RaidFrame(Hud& hud);

    void refresh(); // several times a second while a raid runs; hidden outside of one
    Rect area_in_fight() const; // with room for what a fight adds: no window moves in the middle of one
    bool warns_at(const Rect& area) const; // whether the line about danger, which nothing may cover, is there

    double spare = 0; // height by which a phone's overview, which hangs above it, can still shrink
    bool crowded = false; // on a phone whose sheet leaves no room for more than one boss

protected:
    void update(double delta) override;

private:
    struct BossRow {
        Control* row;
        Label* name;
        ProgressBar* bar;
        Label* value;
    };
    struct MemberRow {
        Control* row;
        Label* name;
        ProgressBar* bar;
    };
    void _find_place();
    void _show_texts();
    void _show_bosses(std::vector<BossBar> bars);
    size_t _most_bosses(size_t count) const; // that are shown of so many
    void _show_group();
    bool _group_ends_above_ship() const; // also asked while it is hidden
    BossRow& _boss_row(size_t index);
    MemberRow& _member_row(size_t index);

    const Hud& _hud;
    const Raids& _raids;
    Label *_title, *_phase;
    Label* _danger; // the last thing above the player's ship, shown while a zone threatens it
    Column* _bosses; // the main one has a line of its own
    Grid *_others, *_group;
    Control* _above_group; // a line
    bool _narrow = false; // a small screen with large texts leaves no room for names
    double _room = 1e9; // from its top down to the player's ship, which has to stay in sight
    std::vector<BossRow> _boss_rows; // those that aren't needed are hidden
    std::vector<MemberRow> _member_rows;
};

} // namespace kt
