#pragma once

namespace kt {

// The layout for phones, which runs the game in an inner view.
class PhoneShell {
public:
    static bool wanted() { return false; } // whether the game runs in it
};

} // namespace kt
