/*
 * One tile of the inventory: a stack of items, or a ship if it has a uid. It draws itself from its
 * id and count and from the live game state, and reports the mouse to the window, which decides
 * what a click means. The window reuses a slot as long as shows() holds, passing new counts
 * through update_to and the selection through set_selected.
 */
#include "screen/windows/inventory_slot.h"

#include <cmath>

#include "data/production.h"
#include "engine/base/text.h"
#include "engine/ui/drag_threshold.h"
#include "engine/ui/text_layout.h"
#include "game/core/figures.h"
#include "game/game.h"
#include "game/pilot.h"
#include "game/ships.h"
#include "game/stores.h"
#include "screen/core/widgets.h"
#include "screen/windows/item_order.h"

namespace kt {

static constexpr double ICON = 70, MARGIN = 4, NAME_GAP = 3;
static constexpr double PHONE_WIDTH = 100; // for the larger names there
static constexpr int NAME_LINES = 2;

// The key is made of scope, id and uid, so two ships of one type differ by their uid, and the same
// item in hold and hangar differs by its scope. It reads the members and not the tile, whose id
// has been moved out by then; they have to be declared before it.
InventoryWindow::Slot::Slot(InventoryWindow& inv, Tile tile)
    : store(tile.store), id(std::move(tile.id)), uid(tile.uid), key(strf("%s:%s:%d", _scope(store), id, uid)),
      count(tile.count), _inv(inv), _carried(tile.carried) {
    name = key;
    mouse = MouseFilter::PASS; // drops and the wheel are for the pane
    if (_carried) set_tint({0.7, 0.85, 1.0});
}

// The count is left out on purpose: a changed amount alone must not make the window rebuild its
// slots.
bool InventoryWindow::Slot::shows(const Tile& tile) const {
    return id == tile.id && uid == tile.uid && store == tile.store && _carried == tile.carried;
}

void InventoryWindow::Slot::update_to(const Tile& tile) {
    // Ships are redrawn even if the count is the same, as their label and the ACTIVE badge can
    // change without it.
    if (count == tile.count && !uid) return;
    count = tile.count;
    redraw();
}

void InventoryWindow::Slot::set_selected(bool on) {
    if (on == _selected) return;
    _selected = on;
    redraw();
}

// ---- the look

static Color kind_color(std::string_view id) {
    const std::string_view kind = GameData::item_kind(id);
    if (kind == "ore") return GameData::ORES[id].color.lightened(0.3);
    if (kind == "module") return GameData::rarity_color(id, GameData::SLOT_COLORS[GameData::module_slot(id)]);
    if (kind == "ammo") return {0.95, 0.65, 0.4};
    if (kind == "drone") return {0.55, 1.0, 0.65};
    if (kind == "loot") return {1.0, 0.8, 0.4};
    if (kind == "kit") return {0.3, 1.0, 0.85};
    // A material takes the color of its ore, made lighter than the ore's own tile so the two can
    // be told apart.
    if (kind == "material") return GameData::ORES[Production::MATERIALS[id].ore].color.lightened(0.45);
    if (kind == "blueprint") return {0.45, 0.7, 1.0};
    return kind == "ship" ? C_ACCENT : C_DIM;
}

static Color tier_color(std::string_view id, std::string_view tier) {
    if (tier == "II") return {1.0, 0.8, 0.35};
    if (tier == "BP") return {0.5, 0.8, 1.0};
    return GameData::rarity_color(id, {1.0, 0.35, 0.3});
}

// "999", "15k", "2.5M"
static std::string count_on_tile(long long count) {
    // Thousands are cut and millions rounded to one digit: 15,999 gives "15k" and 2,460,000 gives
    // "2.5M". Below 10,000 the number is written out.
    if (count >= 1'000'000) return strf("%.1fM", static_cast<double>(count) / 1e6);
    return count >= 10'000 ? strf("%dk", count / 1000) : thousands(count);
}

Vec2 InventoryWindow::Slot::content_minimum() const {
    // Room for two lines is kept even under a short name, so that tiles in a row are equally high.
    // With lines of 14 that makes 8 + 70 + 3 + 28 = 109, unless HEIGHT is more.
    const double name = NAME_LINES * Font::regular().line_height(look(SizeItem::FONT));
    return {_inv.on_phone ? PHONE_WIDTH : WIDTH, std::max(HEIGHT, std::ceil(2 * MARGIN + ICON + NAME_GAP + name))};
}

void InventoryWindow::Slot::draw(Canvas& canvas) {
    const Color kind = kind_color(id);
    // The uid is tested first, so that a stack can't pass for the flown ship.
    const bool flown = uid && uid == _inv.game.pilot.ship;
    const bool stands_out = flown || GameData::rarity(id) != Rarity::NONE;
    FlatStyle face = framed({0.05, 0.075, 0.1, 0.95}, kind.with_alpha(stands_out ? 0.9 : 0.35));
    if (hovered()) face.background = {0.08, 0.12, 0.155, 0.95};
    // Replaces the whole face, so a selected tile looks the same with or without the pointer over
    // it.
    if (_selected) {
        face = framed({0.1, 0.16, 0.21}, {0.75, 0.95, 1.0});
        face.border = 2;
    }
    canvas.style(own_rect(), face);
    // Rounded to whole pixels to keep the icon sharp. On a phone a tile of 100 leaves (100 - 70) /
    // 2 = 15 on each side.
    const Rect box{std::round((size().x - ICON) / 2), MARGIN, ICON, ICON};
    _draw_icon(canvas, box, kind);
    _draw_badges(canvas, box);
    _draw_name(canvas, box.bottom() + NAME_GAP);
}

void InventoryWindow::Slot::_draw_icon(Canvas& canvas, const Rect& box, const Color& kind) const {
    FlatStyle well;
    well.background = {0.09, 0.12, 0.16};
    well.radius = 3;
    well.border = {0, 0, 0, 2};
    well.border_color = kind.with_alpha(0.25);
    canvas.style(box, well);
    if (const TextureRef icon = GameData::icon(id)) return canvas.texture(icon, box);
    static constexpr double UNKNOWN = 28;
    // Text is placed by its baseline. A third of the size below the center puts the sign about in
    // the middle.
    canvas.text({box.x, box.center().y + UNKNOWN / 3}, "?", UNKNOWN, kind, Align::CENTER, box.w);
}

// A short text on black. With `right` it ends at `at`, else it begins there.
static void draw_badge(Canvas& canvas, Vec2 at, std::string_view text, double size, const Color& color,
                       bool right = false) {
    static constexpr double SIDES = 3;
    const Font& font = Font::regular();
    // The width is needed before `at` can be moved. A text 20 wide makes a plate of 26, which
    // begins at 42 if it has to end at 68.
    const double width = std::ceil(font.width(text, size)) + 2 * SIDES;
    if (right) at.x -= width;
    FlatStyle plate;
    plate.background = {0, 0, 0, 0.85}; // icons have bright corners
    plate.radius = 2;
    canvas.style({at.x, at.y, width, font.line_height(size)}, plate);
    canvas.text({at.x + SIDES, at.y + font.ascent(size)}, text, size, color);
}

void InventoryWindow::Slot::_draw_badges(Canvas& canvas, const Rect& box) const {
    const double size = look(SizeItem::FONT), low = box.bottom() - Font::regular().line_height(size) - 2;
    if (const std::string_view tier = GameData::tier(id); !tier.empty())
        draw_badge(canvas, box.position() + 2.0, tier, size, tier_color(id, tier));
    if (uid && uid == _inv.game.pilot.ship) draw_badge(canvas, {box.x + 2, low}, "ACTIVE", size, {0.5, 1.0, 0.6});
    // A single item goes without a number, except for ore, where the amount is shown even if it is
    // 1.
    if (!uid && (count > 1 || GameData::ORES.has(id)))
        draw_badge(canvas, {box.right() - 2, low}, count_on_tile(count), size, {1, 1, 1}, true);
}

void InventoryWindow::Slot::_draw_name(Canvas& canvas, double top) const {
    const Font& font = Font::regular();
    const double size = look(SizeItem::FONT), width = this->size().x - 2 * MARGIN;
    const std::string name = _name();
    // The lines refer to parts of `name`, which therefore has to live as long as they are used.
    const auto lines = break_lines(font, name, size, Wrap::WORDS_OR_CUT, width);
    double y = top + font.ascent(size);
    for (size_t i = 0; i < lines.size() && i < NAME_LINES; ++i, y += font.line_height(size)) {
        // True for the second line if a third one exists, which isn't drawn. The ellipsis shows
        // that the name goes on.
        const bool more_follows = i + 1 == NAME_LINES && lines.size() > NAME_LINES;
        const std::string_view line = lines[i].of(name);
        canvas.text({MARGIN, y}, more_follows ? with_ellipsis(font, line, size, width, true) : std::string(line), size,
                    {0.85, 0.92, 0.97}, Align::CENTER, width);
    }
}

// Falls back to the name of the type if the ship can't be found any more.
std::string InventoryWindow::Slot::_name() const {
    const OwnedShip* ship = uid ? _inv.game.ships.find(uid) : nullptr;
    return ship ? Ships::label(*ship) : GameData::item_name(id);
}

std::string InventoryWindow::Slot::tooltip_at(const Vec2&) const {
    if (_carried) {
        const OwnedShip* ship = _inv.game.ships.find(uid);
        // `bay` holds the uid of the ship that carries this one. If either is gone, the name alone
        // is shown.
        const OwnedShip* hauler = ship ? _inv.game.ships.find(ship->bay) : nullptr;
        return hauler ? strf("%s - in the ship bay of %s. Right-click to unload.", _name(), Ships::label(*hauler))
                      : _name();
    }
    const std::string about = strf("%s\n%s", GameData::item_name(id), GameData::item_desc(id));
    if (uid) return about;
    const Stacks stack{{id, count}};
    // The volume is rounded up, so a stack of 0.2 m3 reads as 1 and not as 0.
    return strf("%s\n\nQuantity %s  ·  %s m3  ·  value %s", about, thousands(count), whole(std::ceil(volume_of(stack))),
                credits(value_of(_inv.game, stack)));
}

// ---- the mouse

void InventoryWindow::Slot::control_input(InputEvent& event) {
    const bool inside = own_rect().contains(event.position);
    if (is_click(event, MouseButton::LEFT)) _inv._press(*this, event);
    // A release outside the tile does nothing, so a press can be taken back by sliding off before
    // letting go.
    if (event.is_release(MouseButton::LEFT) && inside)
        _inv._release(*this);
    else if (event.is_release(MouseButton::RIGHT) && inside)
        _inv._right_click(*this);
    // Buttons end here, while the wheel goes on to the pane so that it can scroll.
    if (event.kind == InputKind::MOUSE_BUTTON && !event.is_wheel()) event.use();
}

// Ships can't be dragged; they are moved by their menu or a double click.
std::unique_ptr<Drag> InventoryWindow::Slot::start_drag(const Vec2&) { return uid ? nullptr : _inv._drag_from(*this); }

} // namespace kt
