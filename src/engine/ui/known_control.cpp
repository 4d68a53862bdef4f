#include "engine/ui/known_control.h"

#include "engine/ui/button.h"

namespace kt {

KnownControl::KnownControl(const Control& control) : _id(control.id()) {
    if (const auto* button = control.as<Button>()) _text = button->text();
    for (const Control* up = &control; up && _card.empty(); up = up->above()) _card = up->name, _card_id = up->id();
}

KnownControl::Likeness KnownControl::likeness(const Control& control) const {
    const KnownControl other(control);
    const bool same_control = _id == other._id;
    if (same_control && !control.costs) return SAME; // a switch may read "on" and "off"
    const bool same_card = !_card.empty() && _card == other._card;
    if (_text != other._text) return same_card ? SAME_CARD : NONE;
    if (same_control && _card.empty()) return SAME;
    // A card that wasn't built anew may be a whole window, with many buttons of one text.
    return same_card && (same_control || _card_id != other._card_id) ? SAME : SAME_KIND;
}

} // namespace kt
