#pragma once

#include <cstdint>
#include <string>

namespace kt {

class Control;

// Knows a control again after its list was built anew: a button by its text, on a new card that bears the same `name`.
class KnownControl {
public:
    KnownControl() = default; // knows none
    explicit KnownControl(const Control& control);

    enum Likeness { NONE, SAME_KIND, SAME_CARD, SAME };
    Likeness likeness(const Control& control) const;
    bool is(const Control& control) const { return likeness(control) == SAME; }
    bool is(const Control* control) const { return control ? is(*control) : !_id; } // null where there is none

private:
    uint64_t _id = 0, _card_id = 0;
    std::string _text, _card;
};

} // namespace kt
