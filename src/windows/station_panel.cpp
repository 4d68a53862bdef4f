/*
 * Shows a docked player the station and its services. The constructor lays out the head and one
 * tile per entry of `SERVICES`, with no texts that depend on the station; `refresh` writes those,
 * and does nothing in space. Whether a service is offered, and what its tile opens, is looked up
 * by name in the rows of the window bar, so the panel holds no list of its own of what a station
 * has. `ready` creates the shipyard and the repair window, and has to run before the first refresh
 * while docked.
 */
#include "windows/station_panel.h"

#include "core/game.h"
#include "economy/station_interior.h"
#include "engine/base/counted.h"
#include "engine/base/text.h"
#include "engine/ui/box.h"
#include "engine/ui/button.h"
#include "engine/ui/grid.h"
#include "engine/ui/label.h"
#include "hud/figures.h"
#include "hud/hud.h"
#include "hud/widgets.h"
#include "hud/window_bar.h"
#include "input/controls.h"
#include "input/phone_shell.h"
#include "windows/repair_window.h"
#include "windows/shipyard.h"

namespace kt {

// Each opens the row of its name in the window bar.
static constexpr struct {
    // Has to equal the name of the bar's row letter for letter, or the tile stays disabled.
    std::string_view name;
    Color color;
} SERVICES[] = {{"Market", {0.45, 0.8, 1}},   {"Shipyard", {0.55, 0.95, 0.6}},    {"Fitting", {1, 0.8, 0.4}},
                {"Repair", {1, 0.55, 0.45}},  {"Inventory", {0.75, 0.75, 1}},     {"Industry", {1, 0.65, 0.3}},
                {"Missions", {0.85, 0.6, 1}}, {"Market orders", {0.5, 0.9, 0.85}}};

// A button with a name, a line about what is behind it, and a strip in its own colour.
class StationTile : public Button {
public:
    StationTile(std::string_view name, const Color& color) {
        _container = true;
        focus_mode = FocusMode::ALL;
        cursor = Cursor::HAND;
        set_custom_minimum({150, 54});
        // The texts cover most of the tile, so they let the pointer through to the button beneath.
        _lines.mouse = MouseFilter::IGNORE;
        _label(_lines, to_upper(name), 13, color);
        _about = &_label(_lines, "", 11, C_DIM);
        _about->set_overflow(Overflow::ELLIPSIS);
        // The strip is as high as the tile less 4 at either end: 46 for a tile of 54. Opacity is
        // asked for at each drawing, so the strip fades together with the texts.
        on_draw([this, color](Canvas& canvas) {
            canvas.rect({2, 4, 3, size().y - 8}, color.with_alpha(opacity_now()));
        });
    }

    // The order matters: the opacity depends on whether the button is disabled, so that is set
    // first.
    void offer(std::string_view about, bool open) {
        _about->set_text(about);
        set_disabled(!open);
        _lines.set_opacity(opacity_now());
    }

protected:
    Vec2 content_minimum() const override { return _lines.minimum_size() + PADDING.sum(); }
    void arrange() override { fill_with_children(PADDING); }

private:
    static inline const Sides PADDING{10, 7, 6, 7};
    double opacity_now() const { return disabled() ? 0.45 : 1; }

    Column& _lines = add<Column>(2);
    Label* _about;
};

StationPanel::StationPanel(Hud& hud) : _hud(hud) {
    hide();
    set_anchors(0.5, 0.5, 0.5, 0.5);
    set_offsets(-330, -90, 330, 90);
    const bool upright = PhoneShell::wanted();
    if (!upright) set_custom_minimum({660, 0});
    set_style(_window_style());
    // The offsets give a height of 180. When the contents need more, the panel grows to both sides
    // and stays centred.
    set_grow(Grow::BOTH, Grow::BOTH);
    auto& body = add<Column>(6);
    _build_head(body.add<Box>(upright, 6), upright);
    // The eight tiles make four rows of two on an upright phone, else two rows of four.
    auto& grid = body.add<Grid>(upright ? 2 : 4, 6, 6);
    for (const auto& [name, color] : SERVICES) {
        auto& tile = grid.add<StationTile>(name, color);
        tile.expand = true;
        tile.pressed.connect(this, [this, name] { _open(name); });
        _tiles.push_back(&tile);
    }
}

void StationPanel::_build_head(Box& head, bool upright) {
    SpaceGame& game = *_hud.game;
    auto& names = head.add<Column>(0);
    names.expand = true;
    _title = &_label(names, "", 18, Color(1, 1, 1));
    _place = &_label(names, "", 12, C_DIM);
    auto& buttons = head.add<Row>(6);
    // Without a text until the first refresh, which names what the button would do. The action
    // itself is chosen at the moment of the press.
    _board = &_button(buttons, "", [&game] { game.aboard ? game.leave_ship() : game.board_active(); });
    Button& walk = _button(buttons, "  Walk station  ", [&game] { game.interior->walk_button(); });
    walk.set_tooltip("Walk around the station interior; use its terminals for these services");
    Controls::instance->prompt_button(walk, "walk_toggle");
    _button(buttons, "   UNDOCK   ", [&game] { game.undock(); }).set_font_size(15);
    Button& minimize = _button(buttons, " _ ", [this] { _hud.winbar->minimize(this); });
    minimize.set_tooltip("Minimize to the window bar (left)");
    // On an upright phone the buttons share the width of the row, except the one to minimize,
    // which stays small.
    for (Control* button : buttons.controls()) {
        button->align = Align::CENTER;
        button->expand = upright && button != &minimize;
    }
}

void StationPanel::ready() {
    _hud._make_draggable(*this, "station");
    shipyard = &add<Shipyard>(_hud);
    repair = &add<RepairWindow>(_hud);
}

void StationPanel::refresh() {
    if (!_hud.game->docked) return;
    _refresh_head();
    shipyard->refresh();
    repair->refresh();
    _refresh_tiles();
}

// Exactly 0.5 is still high-sec, 0.3 is low-sec, and 0 is null-sec like everything below it.
static std::string_view security_band(double security) {
    return security >= 0.5 ? "high-sec" : security > 0 ? "low-sec" : "null-sec";
}

void StationPanel::_refresh_head() {
    const SpaceGame& game = *_hud.game;
    const std::string_view region = GameData::region_name(GameData::system_region(game.current_system));
    _title->set_text(strf("%s  ·  %s", game.docked_station_name, game.current_system));
    _title->set_tooltip(std::string(region));
    const double security = game.sys_sec();
    _place->set_text(strf("%s  ·  security %.1f  ·  %s", region, security, security_band(security)));

    // There may be no flown ship; the tooltips then speak of a plain "ship".
    const ShipInstance* ship = game.flown();
    const std::string label = ship ? SpaceGame::ship_label(*ship) : "ship";
    _board->set_text(game.aboard ? "  Leave ship  " : "  Board ship  ");
    _board->set_tooltip(game.aboard ? strf("Step out of your %s onto the dock", label)
                                    : strf("You're on foot. Board your %s (undocking boards it too)", label));
}

void StationPanel::_refresh_tiles() {
    const SpaceGame& game = *_hud.game;
    // Fetched once and searched for each tile.
    const std::vector<WindowBarEntry> rows = _hud.winbar->_entries();
    const auto offered = [&](std::string_view name) {
        return std::ranges::find(rows, name, &WindowBarEntry::name) != rows.end();
    };
    const ShipInstance* ship = game.flown();
    const long long damage = game.repair_cost();
    // In the order of `SERVICES`, as texts and tiles are matched by index alone. The assertion
    // below catches a missing text, but not two that changed places.
    const std::string about[] = {
        game.at_structure() ? "What you have here" : "Buy, sell, compare",
        counted(game.ships_here().size(), "ship") + " here",
        ship ? SpaceGame::ship_label(*ship) : "",
        damage > 0 ? strf("%s to repair", credits(damage)) : "Ship is sound",
        strf("%d / %d m3 in cargo", to_int64(game.cargo_used()), to_int64(game.cargo_capacity())),
        counted(game.industry_jobs.size(), "job") + " running",
        offered("Missions") ? "Agents" : "No agents here",
        "Order book",
    };
    static_assert(std::size(about) == std::size(SERVICES));
    // The constructor made one tile per service, so the index fits all three lists.
    for (size_t i = 0; i < _tiles.size(); ++i) _tiles[i]->offer(about[i], offered(SERVICES[i].name));
}

// Looks the row up again, since the bar may have changed after the last refresh. A row that has
// nothing to call ends in the same message as a missing one.
void StationPanel::_open(std::string_view service) {
    const std::vector<WindowBarEntry> rows = _hud.winbar->_entries();
    const auto row = std::ranges::find(rows, service, &WindowBarEntry::name);
    if (row != rows.end() && row->open) return row->open();
    _hud.msg(strf("%s is not available here", service), MsgColor::WARNING);
}

} // namespace kt
