/*
 * Shows what affects the player's ship in two framed boxes, one for siege mode and one strip of
 * badges for hostile effects. Each update picks the ship, or null when there is none or it is
 * docked, and hands it to both, which hide on null. The siege text is written anew each time,
 * while the strip is rebuilt only when its effects differ from those in `_shown`. Changes of size,
 * and of place while it has a height, make the window layout fit the HUD again.
 */
#include "screen/hud/self_effects.h"

#include <cmath>

#include "engine/base/counted.h"
#include "engine/base/text.h"
#include "engine/ui/label.h"
#include "engine/ui/panel.h"
#include "game/game.h"
#include "screen/core/widgets.h"
#include "screen/hud.h"
#include "screen/hud/effect_badges.h"
#include "screen/hud/ship_panel.h"
#include "screen/window_layout.h"
#include "sim/ship.h"

namespace kt {

static constexpr double GAP = 4, PADDING = 4, TEXT_SIZE = 10;

SelfEffects::SelfEffects(Hud& hud) : Column(GAP), _hud(hud) {
    mouse = MouseFilter::IGNORE;
    set_updating();
    resized.connect(this, [this] { _hud.window_layout->fit_hud(); }); // the feed makes room

    _siege = &add<Panel>(framed({0.12, 0.06, 0.02, 0.88}, {1.0, 0.55, 0.2, 0.9}, PADDING));
    _siege->mouse = MouseFilter::IGNORE;
    _siege->align = Align::CENTER;
    // Both boxes start hidden, which agrees with the empty `_shown`: a first update without
    // effects returns early and leaves the strip as it is.
    _siege->hide();
    _siege_text = &add_label(*_siege, "", 14, {1.0, 0.7, 0.35});

    _strip = &add<Panel>(framed({0.08, 0.03, 0.03, 0.85}, {1.0, 0.32, 0.26, 0.6}, PADDING));
    _strip->align = Align::CENTER;
    _strip->hide();
    _badges = &_strip->add<Row>(GAP);
}

void SelfEffects::update(double) {
    const SpaceGame& game = *_hud.game;
    const Ship* ship = ok(game.player) && !game.is_docked() ? game.player.get() : nullptr;
    _show_siege(ship);
    _show_effects(ship);
    if (!_hud.on_phone) _stand_above_ship_panel(); // a phone has no ship panel: `PhoneHud` places this
}

void SelfEffects::_stand_above_ship_panel() {
    const Rect panel = _hud.ship_panel->rect();
    // All four offsets meet in one point, GAP above the middle of the panel's top edge. The column
    // grows from it to both sides and upwards, so its foot stays put as boxes appear. A panel at x
    // 100, y 600 and 340 wide gives (270, 596).
    const Vec2 foot(panel.center().x, panel.y - GAP);
    const AnchorSpec spec{
        .anchors = 0, .offsets = {foot.x, foot.y, foot.x, foot.y}, .grow_x = Grow::BOTH, .grow_y = Grow::BEGIN};
    // This runs each update; without the check the layout would be fitted again every time.
    if (spec == anchor_spec()) return;
    set_anchor_spec(spec);
    if (size().y > 0) _hud.window_layout->fit_hud();
}

void SelfEffects::_show_effects(const Ship* ship) {
    Effects effects;
    if (ship) {
        for (const EwarEffect effect : GameData::EWAR_ORDER)
            if (ship->has_ewar(effect))
                effects.ewar.emplace_back(effect, static_cast<int>(std::lround(ship->ewar_total(effect) * 100)));
        effects.corrosion = ship->corrosion_stacks();
        // Counted only along with an effect, so the strip's visibility needn't ask for it.
        effects.warp_blocked = !effects.ewar.empty() && ship->warp_blocked();
    }
    if (effects == _shown) return;
    _shown = std::move(effects);
    _badges->remove_children();
    const bool any_ewar = !_shown.ewar.empty();
    _strip->set_visible(any_ewar || _shown.corrosion > 0);
    // Past this point `ship` isn't null, since without one the effects are empty and the strip is
    // hidden.
    if (!_strip->visible()) return;

    add_label(*_badges, any_ewar ? "EWAR ON YOU" : "ON YOU", TEXT_SIZE, C_HOSTILE)
        .set_custom_minimum({any_ewar ? 78.0 : 44.0, 0});
    if (_shown.corrosion > 0)
        add_text_badge(*_badges, strf("COR %d", _shown.corrosion), {0.75, 1.0, 0.2},
                       strf("Corrosion: %s eating %.0f damage/s (before your resists). Stacks run out a few seconds "
                            "after the last hit.",
                            counted(_shown.corrosion, "stack"), ship->corrosion_dps()));
    for (const EwarSummary& row : ship->ewar_list()) add_ewar_badge(*_badges, row);
    if (_shown.warp_blocked) add_label(*_badges, "Warp blocked", TEXT_SIZE, C_HOSTILE);
}

void SelfEffects::_show_siege(const Ship* ship) {
    const ModuleState* siege = ship ? ship->siege_module() : nullptr;
    _siege->set_visible(siege);
    if (!siege) return;
    // Rounded up, so that a last 0.2 s still reads 1s and not 0s.
    _siege_text->set_text(
        strf("SIEGE MODE  %ds%s", std::ceil(ship->siege_left()),
             siege->stopping ? "  · ending" : strf("  · x%.1f capital damage", siege->row->damage_mult)));
}

} // namespace kt
