#pragma once

#include "engine/ui/box.h"

namespace kt {

class Hud;
class Label;

// A large line across the screen with a smaller one below it: countdowns, and what a boss is about to do.
class RaidBanner : public Column {
public:
    explicit RaidBanner(const Hud& hud); // it stays below the raid's frame, and beside the HUD's panels

    // For so many seconds of real time, or until it is hidden. Asking again for what it shows costs nothing.
    void show(std::string_view text, std::string_view sub, const Color& color, double seconds);
    void hide();

    Label& line;
    Label& sub_line;

protected:
    void update(double delta) override;

private:
    void _find_place();

    const Hud& _hud;
    double _until = 0; // 0 without an end
    // It stands below the player's ship until the raid ends, or it would jump as the frame grows and shrinks.
    bool _below = false;
};

} // namespace kt
