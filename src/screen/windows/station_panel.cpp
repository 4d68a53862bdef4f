/*
 * Fills a window with a headline, a row of ways out and a grid of service tiles. The constructor
 * builds the controls once, with blank texts; refresh() later writes the station's name, the board
 * button and a line on each tile. The tiles stand in the order of SERVICES, and _refresh_tiles()
 * pairs its texts with them by index. A press goes to _open(), which looks the window up by the
 * service's name, the same lookup that decides whether the tile is enabled.
 */
#include "screen/windows/station_panel.h"

#include "engine/base/counted.h"
#include "engine/base/text.h"
#include "engine/ui/box.h"
#include "engine/ui/button.h"
#include "engine/ui/grid.h"
#include "engine/ui/label.h"
#include "game/core/figures.h"
#include "game/game.h"
#include "game/industry.h"
#include "game/missions/missions.h"
#include "game/pilot.h"
#include "game/ships.h"
#include "game/star_system.h"
#include "game/stores.h"
#include "game/trade.h"
#include "game/travel.h"
#include "screen/core/widgets.h"
#include "screen/hud.h"
#include "screen/keys/controls.h"
#include "screen/station/station_interior.h"
#include "screen/window_list.h"

namespace kt {

// Each opens the window that the bar lists by its name.
static constexpr struct {
    // Serves as the tile's heading and as the key for listed_window(), so a changed spelling also
    // changes which window is found.
    std::string_view name;
    Color color;
    bool closes = false; // by a second press
} SERVICES[] = {{"Market", {0.45, 0.8, 1}},   {"Shipyard", {0.55, 0.95, 0.6}},      {"Fitting", {1, 0.8, 0.4}},
                {"Repair", {1, 0.55, 0.45}},  {"Inventory", {0.75, 0.75, 1}, true}, {"Industry", {1, 0.65, 0.3}, true},
                {"Missions", {0.85, 0.6, 1}}, {"Market orders", {0.5, 0.9, 0.85}}};

// A button with a name, a line about what is behind it, and a strip in its own colour.
class StationTile : public Button {
public:
    // The labels ignore the mouse so that a press on the text still lands on the tile. The strip
    // is painted in a callback that asks for the opacity at each drawing, so it dims along with
    // the text.
    StationTile(std::string_view name, const Color& color) {
        _container = true;
        focus_mode = FocusMode::NONE;
        cursor = Cursor::HAND;
        set_custom_minimum({150, 54});
        _lines.mouse = MouseFilter::IGNORE;
        add_label(_lines, to_upper(name), 13, color);
        _about = &add_label(_lines, "", 11, C_DIM);
        _about->set_overflow(Overflow::ELLIPSIS);
        on_draw([this, color](Canvas& canvas) {
            canvas.rect({2, 4, 3, size().y - 8}, color.with_alpha(opacity_now()));
        });
    }

    // Sets the line under the name and greys the tile out when the service isn't open. The
    // disabled state has to change before the opacity is set, because opacity_now() reads it.
    void offer(std::string_view about, bool open) {
        _about->set_text(about);
        set_disabled(!open);
        _lines.set_opacity(opacity_now());
    }

protected:
    // Whatever the labels need plus the padding: 10 + 6 units across and 7 + 7 down if Sides runs
    // left, top, right, bottom, and arrange() keeps the same margins.
    Vec2 content_minimum() const override { return _lines.minimum_size() + PADDING.sum(); }
    void arrange() override { fill_with_children(PADDING); }

private:
    static inline const Sides PADDING{10, 7, 6, 7};
    double opacity_now() const { return disabled() ? 0.45 : 1; }

    Column& _lines = add<Column>(2);
    Label* _about;
};

StationPanel::StationPanel(Hud& hud) : Window(hud) {
    if (!on_phone) set_custom_minimum({660, 0});
    set_grow(Grow::BOTH, Grow::BOTH);
    head.hide(); // it has a larger one of its own
    body.gap = 6;
    _build_head(body.add<Box>(on_phone, 6));
    auto& grid = body.add<Grid>(on_phone ? 2 : 4, 6, 6);
    // The name views a string literal and may be kept by the callback for the life of the tile.
    // Tiles are stored in table order, which _refresh_tiles() relies on.
    for (const auto& [name, color, closes] : SERVICES) {
        auto& tile = grid.add<StationTile>(name, color);
        tile.expand = true;
        tile.pressed.connect(this, [this, name, closes] { _open(name, closes); });
        _tiles.push_back(&tile);
    }
}

void StationPanel::_build_head(Box& head) {
    auto& names = head.add<Column>(0);
    names.expand = true;
    _station = &add_label(names, "", 18, Color(1, 1, 1));
    _place = &add_label(names, "", 12, C_DIM);
    auto& buttons = head.add<Row>(6);
    // The button starts without a label, as its wording depends on whether the pilot is aboard;
    // _refresh_head() fills it in. The callback checks that state again when pressed.
    _board = &add_button(buttons, "", [this] { game.ships.aboard ? game.ships.leave() : game.ships.board_flown(); });
    Button& walk = add_button(buttons, "  Walk station  ", [this] { hud.interior->walk_button(); });
    walk.set_tooltip("Walk around the station interior; use its terminals for these services");
    Controls::instance->prompt_button(walk, "walk_toggle");
    add_button(buttons, "   UNDOCK   ", [this] { game.travel.undock(); }).set_font_size(15);
    Button& to_bar = add_button(buttons, " _ ", [this] { minimize(); });
    to_bar.set_tooltip("Minimize to the window bar (left)");
    // Runs after the four buttons are in the row. On a phone they stretch to share its width,
    // except the minimize button, which keeps its small size.
    for (Control* button : buttons.controls()) {
        button->align = Align::CENTER;
        button->expand = on_phone && button != &to_bar;
    }
}

// Returns early unless changed() reports a difference in these figures: cargo used, number of
// jobs, number of ships, repair cost. Head and tiles are then rewritten together.
void StationPanel::refresh() {
    // Whatever is done at the station renews it, too.
    if (!changed(game.stores.hold_used(), game.industry.jobs.size(), game.ships.count(), game.trade.repair_cost()))
        return;
    _refresh_head();
    _refresh_tiles();
}

static std::string_view security_band(double security) {
    return security >= 0.5 ? "high-sec" : security > 0 ? "low-sec" : "null-sec";
}

void StationPanel::_refresh_head() {
    const std::string_view region = GameData::region_name(GameData::system_region(game.pilot.system));
    _station->set_text(strf("%s  ·  %s", game.pilot.station, game.pilot.system));
    _station->set_tooltip(std::string(region));
    const double security = game.star_system.security();
    _place->set_text(strf("%s  ·  security %.1f  ·  %s", region, security, security_band(security)));

    const std::string label = Ships::label(game.flown());
    _board->set_text(game.ships.aboard ? "  Leave ship  " : "  Board ship  ");
    _board->set_tooltip(game.ships.aboard ? strf("Step out of your %s onto the dock", label)
                                          : strf("You're on foot. Board your %s (undocking boards it too)", label));
}

void StationPanel::_refresh_tiles() {
    // A service counts as offered when the window list has a row for it at this moment.
    const auto offered = [&](std::string_view name) { return listed_window(hud, name) != nullptr; };
    const long long damage = game.trade.repair_cost();
    // One text for each entry of SERVICES, in the same order. The static_assert below compares the
    // counts but not the order, so a service that moves in the table must have its text moved here
    // too.
    const std::string about[] = {
        game.trade.at_structure() ? "What you have here" : "Buy, sell, compare",
        counted(game.ships.here().size(), "ship") + " here",
        Ships::label(game.flown()),
        damage > 0 ? strf("%s to repair", credits(damage)) : "Ship is sound",
        strf("%s / %s m3 in cargo", thousands(to_int64(game.stores.hold_used())),
             thousands(to_int64(game.stores.hold_size()))),
        counted(game.industry.jobs.size(), "job") + " running",
        game.missions->offers_refusal() ? "No agents here" : "Agents",
        "Order book",
    };
    static_assert(std::size(about) == std::size(SERVICES));
    for (size_t i = 0; i < _tiles.size(); ++i) _tiles[i]->offer(about[i], offered(SERVICES[i].name));
}

void StationPanel::_open(std::string_view service, bool closes) {
    // Looked up again at the press, since the list may have changed after the last refresh;
    // without a row the player gets a warning instead of a window.
    const WindowRow* row = listed_window(hud, service);
    if (!row) return game.msg(strf("%s is not available here", service), MsgColor::WARNING);
    // Services flagged with closes toggle, so a second press shuts them. The others are just
    // opened, and a second press leaves them open.
    closes ? hud.toggle_window(*row) : hud.window(*row).open();
}

} // namespace kt
