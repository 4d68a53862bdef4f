/*
 * Shows a card for each object that the player's ship has locked or is locking. Each refresh
 * collects the targets, rebuilds the cards if the ids or their order differ from _shown, lets the
 * cards update themselves and fits the number of columns to the room. Last it moves the status
 * line below the strip, which needs the size settled before.
 */
#include "screen/hud/target_strip.h"

#include <algorithm>

#include "engine/ui/box.h"
#include "engine/ui/grid.h"
#include "engine/ui/label.h"
#include "game/game.h"
#include "screen/core/places.h"
#include "screen/core/widgets.h"
#include "screen/hud.h"
#include "screen/hud/raid_frame.h"
#include "screen/hud/target_card.h"
#include "screen/window_layout.h"
#include "sim/ship.h"

namespace kt {

static constexpr double TOP = 10, GAP = 8; // distances to the screen, and between cards
static constexpr double GRIP = 10;
static constexpr double CARD = 150, LOW_CARD = 174, NARROW_CARD = 142; // widths
static constexpr double STATUS_TOP = 150; // of the status line, while the strip is no higher

TargetStrip::TargetStrip(Hud& hud) : Panel(framed({0.03, 0.05, 0.07, 0.35}, {0.35, 0.6, 0.7, 0.25}, 4)), _hud(hud) {
    hide();
    set_anchors(0.5, 0, 0.5, 0);
    set_offsets(0, TOP, 0, TOP);
    set_grow(Grow::BOTH, Grow::END);
}

void TargetStrip::ready() {
    auto& row = add<Row>(6);
    row.mouse = MouseFilter::PASS;
    auto& grip = row.add<Control>();
    grip.mouse = MouseFilter::IGNORE;
    grip.set_custom_minimum({GRIP, 0});
    grip.on_draw([&grip](Canvas& canvas) {
        // The four dots lie at -9, -3, 3 and 9 from the middle, so they stay centered at any
        // height.
        for (int dot = 0; dot < 4; ++dot)
            canvas.disc({GRIP / 2, grip.size().y / 2 - 9 + 6 * dot}, 1.5, {0.5, 0.75, 0.85, 0.8});
    });
    _cards = &row.add<Grid>(1, GAP, GAP);
    _cards->mouse = MouseFilter::PASS;
    _hud.places->make_draggable(*this, "targets");
    // Rebuilding with no targets empties _shown. The next refresh then finds a difference and
    // builds the cards in the new size.
    _hud.resized.connect(this, [this] { _rebuild({}); }); // cards are lower on a low screen
}

std::vector<SpaceObject*> TargetStrip::_targets() const {
    std::vector<SpaceObject*> targets;
    const SpaceGame& game = *_hud.game;
    if (game.is_docked() || !ok(game.player)) return targets;
    // Locked objects come first, pending ones after them. A finished lock can therefore change the
    // order, which also leads to a rebuild.
    for (const Ref<SpaceObject>& object : game.player->locked)
        if (ok(object)) targets.push_back(object);
    for (const PendingLock& lock : game.player->locking)
        if (ok(lock.object)) targets.push_back(lock.object);
    return targets;
}

void TargetStrip::refresh() {
    const std::vector<SpaceObject*> targets = _targets();
    // Ids are kept rather than pointers, so this comparison never touches an object that is gone.
    if (!std::ranges::equal(targets, _shown, {}, &SpaceObject::id)) _rebuild(targets);
    if (!targets.empty()) {
        // The cast holds because _rebuild puts nothing but TargetCards into the grid.
        for (Control* card : _cards->controls()) static_cast<TargetCard*>(card)->refresh(*_hud.game->player);
        _fit();
    }
    _keep_status_line_below();
}

void TargetStrip::_rebuild(const std::vector<SpaceObject*>& targets) {
    _shown.clear();
    _cards->remove_children();
    // Measured after the old cards are removed, since _card_width counts the strip's minimum size
    // as what surrounds them.
    const double width = _card_width();
    for (SpaceObject* object : targets) {
        _shown.push_back(object->id());
        _cards->add<TargetCard>(_hud, *object, width);
    }
    set_visible(!targets.empty());
}

// The width between the panels at both sides, or up to the edge of the screen once the player has moved the strip.
double TargetStrip::_room() const {
    if (_hud.places->placed("targets")) return _hud.size().x - position().x;
    return _hud.window_layout->free_width(rect().bottom());
}

// Low ones are wide, but rather a little narrower than one below the other.
double TargetStrip::_card_width() const {
    if (!_hud.window_layout->is_low()) return CARD;
    // Half of what two cards side by side can share. At 150 both fit if narrow, so they get 142.
    // At 180 the full 174 fits, and at 120 two would not fit anyway, so the card is 174 as well.
    const double half = (_room() - minimum_size().x - GAP) / 2;
    return half < LOW_CARD && half >= NARROW_CARD ? NARROW_CARD : LOW_CARD;
}

void TargetStrip::_fit() {
    // Needs at least one card, which refresh makes sure of.
    const double card = _cards->controls().front()->minimum_size().x + GAP;
    const double around = minimum_size().x - _cards->minimum_size().x;
    // The last card has no gap after it, hence the added GAP. With 476 free and cards of 150, (476
    // + 8) / 158 is about 3.06, so three fit. However little room there is, one column stays.
    const int most = std::max(1, to_int((_room() - around + GAP) / card));
    _cards->columns = std::min(most, static_cast<int>(_shown.size()));
    if (size() != minimum_size()) shrink();
}

void TargetStrip::_keep_status_line_below() const {
    if (_hud.on_phone) return; // the strip stands at the bottom there
    double top = STATUS_TOP;
    // A strip that the player has moved no longer pushes the line down. One ending at 180 puts it
    // at 188, while one ending at 100 leaves it at STATUS_TOP.
    if (visible() && !_hud.places->placed("targets")) top = std::max(top, rect().bottom() + GAP);
    if (const RaidFrame& raid = *_hud.raid_frame; raid.visible()) top = std::max(top, raid.rect().bottom() + GAP);
    WindowLayout::move_top(*_hud.status_label, top);
}

} // namespace kt
