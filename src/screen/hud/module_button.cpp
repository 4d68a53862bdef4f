/*
 * Runs and paints one button of the HUD's module bar. The constructor fixes the icon, stripe color
 * and charge type and connects clicks, the menu and key changes; it reads the player's ship
 * unchecked, so that ship and the slots must exist by then. Afterwards `refresh` gathers the live
 * state of the slots into a `Face` and asks for a redraw only if it differs from the last one.
 * Drawing works from that stored `Face` and never reads the ship, so whatever is to appear has to
 * pass through `_read`.
 */
#include "screen/hud/module_button.h"

#include <cmath>

#include "data/module_kinds.h"
#include "engine/base/text.h"
#include "game/charges.h"
#include "game/core/weapon_groups.h"
#include "game/game.h"
#include "game/ship_orders.h"
#include "screen/core/widgets.h"
#include "screen/hud.h"
#include "screen/module_menus.h"
#include "screen/windows/group_panel.h"
#include "sim/ship.h"

namespace kt {

static constexpr double KEY_HEIGHT = 12, CAPTION = 10;
static constexpr Color RUNNING{0.4, 1.0, 0.5}, BLACK{0, 0, 0};

// Whole thousands, rounded down: 1999 gives "1k".
std::string short_count(long long count) { return count < 1000 ? std::to_string(count) : strf("%dk", count / 1000); }

// By what it does.
static Color module_color(const ModuleDef& module) {
    if (module.kind == ModuleKind::EWAR) return GameData::EWAR_EFFECTS[module.effect].color;
    // A hardener with any armor resistance takes the armor color, even if it helps shields too.
    if (module.kind == ModuleKind::HARDENER)
        return GameData::LAYER_COLORS[module.resist.armor.sum() > 0 ? Layer::ARMOR : Layer::SHIELD];
    return MODULE_KINDS[module.kind].color;
}

ModuleButton::ModuleButton(Hud& hud, std::vector<int> slots, int group, std::string key)
    : _hud(hud), _slots(std::move(slots)), _group(group), _key(std::move(key)) {
    focus_mode = FocusMode::NONE;
    set_font_size(CAPTION);
    set_clip_text(true);
    const ModuleDef* module = _hud.game->player->modules[_slots.front()].row;
    // An empty slot leaves here as a disabled "-" with no click, menu or key connected.
    set_disabled(!module);
    if (!module) {
        set_text("-");
        return;
    }
    // Charge type, color and icon are set only here, so another module in the slot needs a new
    // button.
    _charge = GameData::weapon_ammo_type(*module);
    // Groups count from 1, as 0 means none, hence the step down to index the colors.
    _color = group           ? GroupPanel::COLORS[group - 1]
             : _hud.on_phone ? GameData::SLOT_COLORS[GameData::module_slot(*module)]
                             : module_color(*module).with_alpha(0.6);
    if (const TextureRef icon = GameData::icon(module->id)) {
        set_icon(icon);
        set_icon_stretched(true);
    } else {
        set_text("\n" + std::string(module->short_name));
    }
    pressed.connect(this, [this] {
        SpaceGame& game = *_hud.game;
        _group ? WeaponGroups::fire(game, _group) : game.ship_orders.toggle_module(_slots.front());
    });
    on_right_click(*this, [this] { _group ? open_group_menu(_hud, _group) : open_module_menu(_hud, _slots.front()); });
    // The key isn't part of `Face`, so `refresh` wouldn't notice a new binding. This marks the
    // cached sign as old and asks for the redraw itself.
    Controls::instance->changed.connect(this, [this] {
        _key_stale = true;
        redraw();
    });
}

// ---- what it shows

void ModuleButton::_read_module(Face& face, const ModuleState& module) const {
    const Ship& ship = *_hud.game->player;
    if (module.kind == ModuleKind::SIEGE && module.started) {
        // Rounded up, so 0.2 s left still reads 1; a timer below zero reads 0.
        face.seconds = static_cast<int>(std::ceil(std::max(module.timer, 0.0)));
        face.stopping = module.stopping;
    }
    // The floor of 0.01 keeps the division below from hitting zero.
    const double cycle = std::max(ship.module_stat(module.row, Stat::CYCLE), 0.01);
    // The width less the margins on both sides, 3 each at a desk and 4 each on a phone. They must
    // match the x at which the draw methods start the bar.
    const double track = size().x - (_hud.on_phone ? 8 : 6);
    // The timer counts down, so the bar grows: 2.5 s left of 10 on a track of 40 gives 30 pixels.
    // Whole pixels keep `Face` equal between small steps, which saves redraws.
    face.cycle = std::round(track * clamp01(1 - module.timer / cycle));
}

ModuleButton::Face ModuleButton::_read() const {
    Face face;
    SpaceGame& game = *_hud.game;
    // The ship may be gone or have fewer slots than when the button was built. Only the last slot
    // is compared, which covers the others as long as they are in ascending order. The `Face`
    // returned is unfitted, so just the plain button is drawn.
    if (!ok(game.player) || _slots.back() >= static_cast<int>(game.player->modules.size())) return face;
    const Ship& ship = *game.player;
    const ModuleDef* module = ship.modules[_slots.front()].row;
    if (!module) return face;
    face.fitted = true;
    if (_charge != WeaponType::NONE) face.charges = game.charges.left(_charge);
    size_t active = 0;
    const ModuleState* first_active = nullptr;
    double ramp = 0;
    for (const int slot : _slots) {
        const ModuleState& state = ship.modules[slot];
        ramp = std::max(ramp, state.ramp);
        // Counts all active modules but keeps only the first, whose timer stands for the rest.
        if (state.active && active++ == 0) first_active = &state;
    }
    // Full strength if all slots run, faint if only some do: 2 of 3 give 0.45.
    if (active > 0) face.running = active == _slots.size() ? 1 : 0.45;
    // At a desk a group shows neither cycle nor siege seconds; on a phone it shows those of its
    // first active module.
    if (first_active && (!_group || _hud.on_phone)) _read_module(face, *first_active);
    if (_hud.on_phone) return face; // the rest isn't shown there
    if (module->ramp_max > 0 && ramp > 0) {
        // The highest ramp among the slots, as a percentage: 0.456 gives 46. The small tolerance
        // below lets a ramp that falls just short of its maximum by rounding count as full.
        face.ramp = static_cast<int>(std::lround(ramp * 100));
        face.full_ramp = !_group && ramp >= ship.module_stat(module, Stat::RAMP_MAX) - 0.001;
    }
    if (!_group) face.group = WeaponGroups::group_of(game, _slots.front());
    return face;
}

void ModuleButton::refresh() {
    const Face face = _read();
    if (face == _face) return;
    _face = face;
    redraw();
}

// ---- drawing: `at` of a text is the left end of its baseline

// Icons may be white there.
static void draw_on_plate(Canvas& canvas, const Vec2& at, std::string_view text, double size, const Color& color) {
    // Text is placed by its baseline, so the plate starts one font size above it and reaches 2
    // pixels below.
    canvas.rect({at.x - 2, at.y - size, Font::regular().width(text, size) + 4, size + 2}, BLACK.with_alpha(0.85));
    canvas.text(at, text, size, color);
}

// As small as it can be read: the icon below it tells more. Gives its right end.
double ModuleButton::_draw_key(Canvas& canvas, const Vec2& at) {
    // Looks the key up once after each change of the controls, not at each drawing. Either the
    // text or the picture is kept: a text wider than the button is dropped for a picture.
    if (std::exchange(_key_stale, false)) {
        _key_text = Controls::instance->key_signs(_key);
        if (Font::regular().width(_key_text, CAPTION) > size().x - 2 * at.x) _key_text.clear(); // a picture can shrink
        _key_picture = _key_text.empty() ? Controls::instance->glyph(_key, KEY_HEIGHT) : KeyPicture();
    }
    if (!_key_text.empty()) {
        const double width = Font::regular().width(_key_text, CAPTION);
        canvas.rect({at.x - 1, at.y - 1, width + 4, KEY_HEIGHT}, BLACK.with_alpha(0.7));
        canvas.text({at.x + 1, at.y + CAPTION - 1}, _key_text, CAPTION, C_TEXT);
        return at.x + width + 3;
    }
    if (!_key_picture) return at.x;
    // Only ever shrinks: on a button 48 wide, at x 3, a picture of 60 is scaled by 42 / 60 = 0.7,
    // while one of 30 keeps its size.
    const double scale = std::min(1.0, (size().x - at.x - 3) / _key_picture.size.x);
    canvas.texture(_key_picture.image, {at.x, at.y, _key_picture.size.x * scale, _key_picture.size.y * scale});
    return at.x + _key_picture.size.x * scale;
}

static Color charges_color(long long left) { return left == 0 ? Color(1, 0.4, 0.35) : Color(0.85, 0.95, 1); }

void ModuleButton::draw(Canvas& canvas) {
    // The base button goes first, so that the marks lie on top of its icon.
    Button::draw(canvas);
    if (!_face.fitted) return;
    _hud.on_phone ? _draw_on_phone(canvas) : _draw_at_desk(canvas);
}

void ModuleButton::_draw_at_desk(Canvas& canvas) {
    const auto [width, height] = std::pair(size().x, size().y);
    canvas.rect({2, 2, width - 4, _group ? 3.0 : 2.0}, _color);
    const double key_end = _draw_key(canvas, {3, _group ? 6.0 : 5.0});

    if (_group) {
        const std::string count = strf("x%d", _slots.size());
        const double wide = Font::regular().width(count, 11);
        const double right = width - wide - 6;
        // The count sits at the top right if the key ends before it, else at the left under the
        // key, at y 19.
        const Vec2 at = key_end <= right ? Vec2(right, 5) : Vec2(3, 7 + KEY_HEIGHT); // below the buttons of a pad
        canvas.rect({at.x, at.y, wide + 4, 13}, _color);
        canvas.text(at + Vec2(2, 10.5), count, 11, BLACK);
    } else if (_face.group) { // until the bar gathers the group
        canvas.rect({width - 14, 3, 11, 13}, GroupPanel::COLORS[_face.group - 1]);
        canvas.text({width - 11.5, 14}, strf("%d", _face.group), 11, BLACK);
    }
    if (_face.charges >= 0) {
        const std::string count = short_count(_face.charges);
        const double left = width - 4 - Font::regular().width(count, CAPTION);
        draw_on_plate(canvas, {left, height - 8}, count, CAPTION, charges_color(_face.charges));
    }
    // Shares its baseline with the charges, but starts from the left while they end at the right.
    if (_face.ramp > 0)
        draw_on_plate(canvas, {4, height - 8}, strf("+%d%%", _face.ramp), CAPTION,
                      _face.full_ramp ? Color(1, 0.95, 0.8) : Color(1, 0.6, 0.2));
    if (_face.seconds >= 0) // between the key and the fuel
        draw_on_plate(canvas, {4, 31}, strf("%d", _face.seconds), 14,
                      _face.stopping ? Color(1, 0.45, 0.35) : Color(1, 0.75, 0.35));
    if (_face.running > 0) canvas.frame(own_rect(), RUNNING.with_alpha(_face.running), 2);
    if (_face.cycle > 0) canvas.rect({3, height - 6, _face.cycle, 3}, RUNNING);
}

// Draws no key, ramp or group number; `_read` returns before it fills in the last two on a phone.
void ModuleButton::_draw_on_phone(Canvas& canvas) const {
    const auto [width, height] = std::pair(size().x, size().y);
    canvas.rect({3, 2, width - 6, 3}, _color);
    if (_group) {
        const std::string count = strf("x%d", _slots.size());
        const double wide = Font::regular().width(count, 14);
        canvas.rect({width - wide - 9, 6, wide + 6, 17}, _color);
        canvas.text({width - wide - 6, 19}, count, 14, BLACK);
    }
    if (_face.charges >= 0) {
        const std::string count = short_count(_face.charges);
        canvas.text_outline({5, height - 7}, count, 12, BLACK.with_alpha(0.8), 3);
        canvas.text({5, height - 7}, count, 12, charges_color(_face.charges));
    }
    // Any value above 0 gives the full frame here, so a partly running group looks like one that
    // runs whole.
    if (_face.running > 0) canvas.frame({1, 1, width - 2, height - 2}, RUNNING, 3);
    if (_face.cycle > 0) canvas.rect({4, height - 5, _face.cycle, 3}, RUNNING);
}

} // namespace kt
