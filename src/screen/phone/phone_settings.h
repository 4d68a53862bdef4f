#pragma once

#include <set>
#include <string>

namespace kt {

// What the player chose for the phone's layout, kept in the file "phone.cfg".
struct PhoneSettings {
    static constexpr double SMALLEST = 0.75, LARGEST = 3;
    using Names = std::set<std::string, std::less<>>;

    double scale = 1.5; // pixels that a unit of the game's own interface covers
    Names hidden{"info", "selected", "zoom"}; // panels of the HUD, by their keys
    Names grouped; // ships whose weapons are never grouped by themselves again

    // False when there is no file yet: then the scale suits a screen that many pixels wide.
    bool load(double screen_width);
    void save() const;

    static double scale_for(double screen_width);
};

} // namespace kt
