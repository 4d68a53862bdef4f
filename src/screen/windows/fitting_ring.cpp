/*
 * Works out where the slots stand on their circle, and draws the ring, its slots and the modules
 * in them. SlotRing is plain geometry made from the size of the area; Wheel makes one whenever it
 * arranges or draws, so both agree. build() must be given the edited hull and its fit: it keeps
 * one FitSlot for each slot of the layout, in layout order, so that a FitSlot's index is also the
 * index into the fit. Clicks and drops are passed on to the window, which changes the fit; the
 * slots just show it.
 */
#include "screen/windows/fitting_ring.h"

#include <cmath>
#include <numbers>

#include "data/data.h"
#include "engine/base/text.h"
#include "screen/core/widgets.h"
#include "screen/windows/hull_stage.h"

namespace kt {

static constexpr double DEGREE = std::numbers::pi / 180;
static constexpr double THIRD = 120; // degrees

// ---- the geometry

SlotRing::SlotRing(const Vec2& area) : center(area / 2.0) {
    // For a side of 330: slot 40 (38.8 clamped up), radius 165 - 20 - 6 = 139, inner 139 - 20 - 10
    // = 109. The 6 is the margin between the slots and the edge of the area. Below a side of 172
    // the least radius of 60 takes over and that margin is lost.
    const double side = std::min(area.x, area.y);
    slot = std::clamp(side / 8.5, 40.0, 64.0);
    radius = std::max(60.0, side / 2 - slot / 2 - 6);
    inner = radius - slot / 2 - 10;
}

// The canvas has y pointing down, so -90 is the top and angles grow clockwise.
double SlotRing::angle(Slot type) { return type == Slot::HIGH ? -90 : type == Slot::MID ? 30 : 150; }

SlotRing::Span SlotRing::span(int slots) const {
    // Also keeps the division by slots - 1 below from meeting zero.
    if (slots <= 1) return {0, slot};
    const double gap = 6, least_gap = 5, smallest = 26;
    // Arc length over radius gives radians, and DEGREE turns them into degrees.
    const double wanted = (slot + gap) / radius / DEGREE;
    // One wanted step stays free in the third, half of it at each end. With radius 139 and slot 40
    // a step is 18.96 degrees: six slots still stand that far apart, seven close up to 101.04 / 6
    // = 16.84.
    const double step = std::min(wanted, (THIRD - wanted) / (slots - 1));
    // The size is the arc of one step less the least gap: seven slots at 16.84 degrees get 40.85 -
    // 5 = 35.85. It doesn't go below `smallest`, however many there are.
    return {step, std::max(smallest, std::min(slot, step * DEGREE * radius - least_gap))};
}

static Vec2 on_circle(const Vec2& center, double radius, double degrees) {
    return center + radius * Vec2(std::cos(degrees * DEGREE), std::sin(degrees * DEGREE));
}

Rect SlotRing::place(Slot type, int number, int slots) const {
    const auto [step, size] = span(slots);
    // Centres the row on its third: three slots with a step of 18.96 stand at -108.96, -90 and
    // -71.04 degrees at the top.
    const Vec2 middle = on_circle(center, radius, angle(type) + (number - (slots - 1) / 2.0) * step);
    return {middle.x - size / 2, middle.y - size / 2, size, size};
}

// ---- the ring

FittingWindow::Wheel::Wheel(FittingWindow& window) : _window(window) {
    _container = true;
    expand = true;
    set_custom_minimum(Vec2(window.on_phone ? 410 : 330));
    _stage = &add<HullStage>();
    _stage->spin = 0.22;
    _stage->look({0.75, 0.5, 1}, 0.95); // as large as the ring: a turning nose may pass the names of the slot types
    // Fitted modules are accepted here too, though drop_on_ring() does nothing with them: a drag
    // that nothing took would be unfitted when it ends.
    can_drop = [this](const Vec2&, Drag& drag) { return _window.can_fit_anywhere(drag); };
    drop = [this](const Vec2&, Drag& drag) { _window.drop_on_ring(drag); };
    on_right_click(*this, [this] { _window.ship_menu(); });
}

void FittingWindow::Wheel::build(const std::string& hull, const Fit& fit) {
    const std::vector<Slot> layout = GameData::slot_layout(hull);
    _stage->show_ship(hull);
    // With the same types in the same order the controls are kept and just get new modules;
    // otherwise they are all replaced.
    const bool same = std::ranges::equal(layout, _fit_slots, {}, {}, &FitSlot::type);
    if (!same) {
        // The list is emptied before the old slots are removed, so it holds none of them
        // meanwhile.
        for (FitSlot* slot : std::exchange(_fit_slots, {})) slot->remove();
        for (size_t i = 0; i < layout.size(); ++i)
            _fit_slots.push_back(&add<FitSlot>(_window, static_cast<int>(i), layout[i]));
    }
    for (size_t i = 0; i < _fit_slots.size(); ++i) _fit_slots[i]->set_module(i < fit.size() ? fit[i] : "");
    redraw();
}

void FittingWindow::Wheel::light_slots() {
    // FitSlot::draw() reads the window's drag_type, so a redraw is enough.
    for (FitSlot* slot : _fit_slots) slot->redraw();
}

int FittingWindow::Wheel::_count(Slot type) const {
    return static_cast<int>(std::ranges::count(_fit_slots, type, &FitSlot::type));
}

void FittingWindow::Wheel::arrange() {
    const SlotRing ring(size());
    place(*_stage, Rect(ring.center.x, ring.center.y, 0, 0).grown(ring.inner));
    // Running numbers for each type, indexed by the Slot value: the layout may hold just the three
    // real types.
    std::array<int, 3> placed{};
    for (FitSlot* slot : _fit_slots)
        place(*slot, ring.place(slot->type(), placed[static_cast<size_t>(slot->type())]++, _count(slot->type())));
}

void FittingWindow::Wheel::draw(Canvas& canvas) {
    const SlotRing ring(size());
    const auto arc = [&](double radius, double middle, double reach, const Color& color, double width) {
        canvas.arc(ring.center, radius, (middle - reach) * DEGREE, (middle + reach) * DEGREE, 48, color, width);
    };
    canvas.disc(ring.center, ring.inner, {0.03, 0.05, 0.08, 0.85});
    canvas.circle(ring.center, ring.inner, 96, {0.3, 0.45, 0.55, 0.5});
    canvas.circle(ring.center, ring.radius + ring.slot / 2 + 3, 96, {0.3, 0.45, 0.55, 0.25});
    for (const Slot type : GameData::SLOT_TYPES) {
        const Color& color = GameData::SLOT_COLORS[type];
        const double middle = SlotRing::angle(type);
        const int count = _count(type);
        // Reaches 56 of the 60 degrees on each side, which leaves 8 degrees between two bands.
        arc(ring.radius, middle, 56, color.with_alpha(0.12), ring.slot * 0.72);
        if (count > 0)
            arc(ring.inner + 4, middle, (count - 1) / 2.0 * ring.span(count).step + 7, color.with_alpha(0.75), 2);

        const std::string text = strf("%s  %d", to_upper(text_of(type)), count);
        const double font = look(SizeItem::NORMAL_FONT);
        const Vec2 half = Font::regular().measure(text, font) / 2.0;
        // Moves the lower two names towards the bottom: mid from 30 to 72 degrees, low from 150 to
        // 108.
        const double way = type == Slot::HIGH ? middle : std::lerp(middle, 90, 0.7); // hulls are wider than high
        // How far the text box reaches from its middle towards the rim. Taking it off the radius
        // keeps the whole name inside the disc.
        const double reach = glm::dot(half, glm::abs(on_circle({}, 1, way)));
        const Vec2 at = on_circle(ring.center, ring.inner - 9 - reach, way) - half;
        canvas.text({at.x, at.y + Font::regular().ascent(font)}, text, font, color.with_alpha(0.8));
    }
}

// ---- a slot

FittingWindow::FitSlot::FitSlot(FittingWindow& window, int index, Slot type)
    : _window(window), _index(index), _type(type) {
    can_drop = [this](const Vec2&, Drag& drag) { return _window.can_fit_here(_index, drag); };
    drop = [this](const Vec2&, Drag& drag) { _window.drop_on_slot(_index, drag); };
    name = strf("slot %d", index);
    on_card_click(*this, [this] { _window.slot_menu(_index); });
}

void FittingWindow::FitSlot::set_module(std::string_view id) {
    // build() calls this for every slot on each refresh; an unchanged one isn't drawn again.
    if (_id == id) return;
    _id = id;
    redraw();
}

void FittingWindow::FitSlot::draw(Canvas& canvas) {
    const Color& color = GameData::SLOT_COLORS[_type];
    const bool lit = _window.drag_type == _type;
    FlatStyle face;
    face.background = hovered() ? Color(0.14, 0.19, 0.25, 0.97) : Color(0.06, 0.08, 0.12, 0.95);
    face.border_color = lit ? color.lightened(0.35) : color.with_alpha(_id.empty() ? 0.4 : 1);
    face.border = lit || hovered() ? 2 : 1;
    face.radius = 0.42 * size().y; // nearly round: neighbours on a diagonal keep their distance
    canvas.style(own_rect(), face);
    if (!_id.empty()) return _draw_module(canvas);
    const double font = 0.32 * size().y;
    const double top = (size().y - Font::regular().line_height(font)) / 2;
    canvas.text({0, top + Font::regular().ascent(font)}, to_upper(text_of(_type)).substr(0, 1), font,
                color.with_alpha(0.28), Align::CENTER, size().x);
}

void FittingWindow::FitSlot::_draw_module(Canvas& canvas) const {
    // A negative growth leaves a margin on each side: 5.2 in a slot of 40.
    if (const TextureRef icon = GameData::icon(_id)) canvas.texture(icon, own_rect().grown(-0.13 * size().y));
    const std::string_view tier = GameData::tier(_id);
    if (tier.empty()) return;
    const double font = look(SizeItem::NORMAL_FONT);
    const Vec2 room = Font::regular().measure(tier, font);
    const Rect badge{(size().x - room.x) / 2 - 3, size().y - room.y, room.x + 6, room.y};
    canvas.rect(badge, {0, 0, 0, 0.7});
    canvas.text({badge.x + 3, badge.y + Font::regular().ascent(font)}, tier, font, GameData::rarity_color(_id, C_GOLD));
}

} // namespace kt
