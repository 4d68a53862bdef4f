/*
 * Builds a row with an icon, a name and a status line, and for an actual escort adds three health
 * bars and selection by click. The constructor fills the row once, and later calls of refresh
 * bring order and bars up to date.
 */
#include "screen/windows/escort_row.h"

#include "engine/ui/drag_threshold.h"
#include "engine/ui/label.h"
#include "engine/ui/progress_bar.h"
#include "game/fleet/escort.h"
#include "game/game.h"
#include "game/pilot.h"
#include "game/ship_orders.h"
#include "screen/core/widgets.h"

namespace kt {

// In the order in which refresh fills the bars: shield, armor, hull.
static constexpr Color LAYERS[] = {{0.35, 0.65, 1.0}, {0.85, 0.6, 0.3}, {0.8, 0.8, 0.8}};

Column& EscortRow::_add_texts(std::string_view item, std::string_view name) {
    add_item_icon(*this, item, 26);
    auto& texts = add<Column>(0);
    texts.expand = true;
    texts.align = Align::CENTER;
    // The texts let the pointer through, so that a click on them reaches the row's own handler.
    texts.mouse = MouseFilter::IGNORE;
    add_label(texts, name, 11, {0.85, 0.95, 0.9}).set_overflow(Overflow::ELLIPSIS);
    return texts;
}

EscortRow::EscortRow(SpaceGame& game, std::string_view item, std::string_view name, Escort* escort)
    : Row(6), status(add_label(_add_texts(item, name), "", 10, C_DIM)), _escort(escort) {
    set_tooltip(std::string(name));
    status.set_overflow(Overflow::ELLIPSIS);
    if (!escort) return;
    auto& bars = add<Column>(2);
    bars.align = Align::CENTER;
    bars.mouse = MouseFilter::IGNORE;
    for (size_t i = 0; i < _bars.size(); ++i) _bars[i] = &add_bar(bars, LAYERS[i], 56, 4);
    pointer_input.connect(this, [this, &game](InputEvent& event) {
        if (!is_click(event, MouseButton::LEFT)) return;
        event.use();
        game.ship_orders.select(_escort);
    });
    refresh();
}

void EscortRow::refresh() {
    // Leaves the last shown values in place once the escort is no longer valid. Without an escort
    // no bars were made, so this has to come before they are used.
    if (!ok(_escort)) return;
    status.set_text(_escort->order_label());
    const ShipShares left = ShipShares::of(*_escort);
    _bars[0]->set_value(left.shield);
    _bars[1]->set_value(left.armor);
    _bars[2]->set_value(left.hull);
}

} // namespace kt
