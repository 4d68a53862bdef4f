#pragma once

#include <vector>

#include "engine/ui/panel.h"
#include "game/people/capsuleer_pilot.h"

namespace kt {

class Hud;
class Label;
class ListRow;
class RowList;

// LOCAL: who is in this star system, the player first.
class LocalList : public Panel {
public:
    explicit LocalList(Hud& hud);

    void refresh(bool force = false); // unforced only when somebody came, went, docked or turned hostile

protected:
    void update(double delta) override;

private:
    struct Shown {
        int id;
        CapsuleerState state;
        bool hostile;
        bool operator==(const Shown&) const = default;
    };
    void _add_row(const CapsuleerPilot& pilot, bool hostile);
    void _on_click(const ListRow& row, const Vec2& at, bool menu);
    void _menu(const CapsuleerPilot& pilot, const Vec2& at);

    Hud& _hud;
    Label* _title;
    RowList* _list;
    std::vector<Shown> _shown;
    double _refresh_in = 0; // seconds
};

} // namespace kt
