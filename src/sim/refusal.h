#pragma once

#include <cstdint>
#include <string>
#include <utility>

namespace kt {

// Why something can't be done now. It is false when nothing stands in the way:
//     if (const Refusal no = repair_refusal(game)) return no;
struct Refusal {
    enum Kind : uint8_t { OTHER, MONEY, LICENSE }; // what is missing; the player reads the last two in red

    std::string text; // for the player; empty when it may go ahead
    Kind kind = OTHER;

    Refusal() = default;
    Refusal(std::string why, Kind lack = OTHER) : text(std::move(why)), kind(lack) {}
    Refusal(const char* why, Kind lack = OTHER) : text(why), kind(lack) {}
    explicit operator bool() const { return !text.empty(); }
};

// Says no. The text is only made for those who want to read it: pirates ask often and never do.
template <class Text> bool refuse(Refusal* why, const Text& text) {
    if (why) *why = text();
    return false;
}

} // namespace kt
