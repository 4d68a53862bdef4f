/*
 * Builds badges as small framed panels with one label; the EWAR kind only turns its summary into a
 * code, a colour and a tooltip for the plain kind.
 */
#include "screen/hud/effect_badges.h"

#include "data/data.h"
#include "engine/base/text.h"
#include "engine/ui/panel.h"
#include "screen/core/widgets.h"
#include "sim/ship_state.h"

namespace kt {

static constexpr double TEXT_SIZE = 10;

Panel& add_text_badge(Node& parent, std::string_view text, const Color& color, std::string tooltip) {
    // One colour gives all shades: darkened behind, itself as the frame, lightened for the text.
    FlatStyle style = framed(color.darkened(0.75).with_alpha(0.9), color, 0);
    style.margin = {3, 0, 3, 0};
    auto& badge = parent.add<Panel>(style);
    badge.mouse = MouseFilter::PASS;
    badge.align = Align::CENTER;
    badge.set_tooltip(std::move(tooltip));
    add_label(badge, text, TEXT_SIZE, color.lightened(0.3));
    return badge;
}

Panel& add_ewar_badge(Node& parent, const EwarSummary& row) {
    const EwarEffectDef& effect = GameData::EWAR_EFFECTS[row.effect];
    std::string tooltip = strf("%s: %s", effect.name, GameData::ewar_effect_text(row.effect, row.total));
    // Without known sources the "by" line is left out.
    if (!row.sources.empty()) tooltip += "\nby " + joined(row.sources, ", ");
    return add_text_badge(parent, effect.code, effect.color, std::move(tooltip));
}

} // namespace kt
