#pragma once

#include <cstdint>
#include <string>

namespace kt {

class Control;

// Knows a control again after its list was built anew: a button by its text, on the card that bears the same `name`.
class KnownControl {
public:
    KnownControl() = default; // knows none
    explicit KnownControl(const Control& control);

    enum Likeness { NONE, SAME_KIND, SAME_CARD, SAME };
    Likeness likeness(const Control& control) const;
    bool is(const Control& control) const { return likeness(control) == SAME; }

private:
    uint64_t _id = 0;
    std::string _text, _card;
};

} // namespace kt
