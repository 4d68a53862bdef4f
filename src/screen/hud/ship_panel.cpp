#include "screen/hud/ship_panel.h"

#include "engine/ui/box.h"
#include "engine/ui/button.h"
#include "engine/ui/slider.h"
#include "game/game.h"
#include "game/ship_orders.h"
#include "game/travel.h"
#include "screen/core/places.h"
#include "screen/core/widgets.h"
#include "screen/hud.h"
#include "screen/hud/module_bar.h"
#include "screen/hud/ship_gauge.h"
#include "screen/keys/controls.h"
#include "screen/windows/station_panel.h"
#include "sim/ship.h"

namespace kt {

void ShipPanel::ready() {
    set_anchors(0.5, 1, 0.5, 1);
    set_offsets(-400, -150, 400, -10);
    set_grow(Grow::BOTH, Grow::BEGIN);
    auto& all = add<Row>(12);
    gauge = &all.add<ShipGauge>(_hud);
    gauge->align = Align::CENTER;
    auto& column = all.add<Column>(8);
    column.expand = true;
    _commands = &column;
    modules = &column.add<ModuleBar>(_hud);
    _add_speed_row(column);
    _hud.places->make_draggable(*this, "ship");
}

void ShipPanel::_add_speed_row(Node& parent) {
    auto& row = parent.add<Row>(8);
    Controls& keys = *Controls::instance;
    keys.prompt_button(add_button(row, "Stop", [this] { _hud.game->ship_orders.stop(); }), "stop");
    add_label(row, "Speed", 12, C_DIM);
    speed = &row.add<Slider>(0, 100, 1);
    speed->set_value(100);
    speed->focus_mode = FocusMode::NONE;
    speed->align = Align::CENTER;
    speed->expand = true;
    // A ship at rest keeps its throttle: whoever presses the slider where it stands wants to fly on.
    speed->chosen.connect(this, [this](double percent) { _hud.game->ship_orders.set_speed(percent / 100); });
    autopilot = &add_button(row, "Autopilot", [this] { _hud.game->travel.toggle_autopilot(); });
    keys.prompt_button(*autopilot, "autopilot");
}

void ShipPanel::refresh() {
    gauge->refresh();
    modules->refresh();
    const SpaceGame& game = *_hud.game;
    set_opacity(ok(game.player) ? 1 : 0); // no empty frame stays of a lost ship
    if (ok(game.player)) speed->set_value(game.player->speed_fraction * 100);
    // On small screens a station's panel lies on them. They are of no use there, and only the edges of letters would show.
    const auto* station = _hud.opened<StationPanel>();
    const bool covered = station && station->canvas_rect().overlaps(_commands->canvas_rect());
    _commands->set_opacity(covered ? 0 : 1);
    autopilot->set_text(game.travel.autopilot ? "Autopilot: ON" : "Autopilot");
}

} // namespace kt
