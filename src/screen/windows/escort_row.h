#pragma once

#include <array>

#include "engine/ui/box.h"

namespace kt {

class Escort;
class Label;
class ProgressBar;
class SpaceGame;

// A line for a drone or a frigate: its picture, its name, what it does, and in space how much of it is left. A click
// selects it there.
class EscortRow : public Row {
public:
    static constexpr double BUTTON_WIDTH = 52; // of the one at the end of a line

    // Without an escort it waits aboard.
    EscortRow(SpaceGame& game, std::string_view item, std::string_view name, Escort* escort);

    Label& status;
    void refresh();

private:
    Column& _add_texts(std::string_view item, std::string_view name);

    Ref<Escort> _escort;
    std::array<ProgressBar*, 3> _bars{}; // of shield, armor and hull
};

} // namespace kt
