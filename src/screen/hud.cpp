/*
 * Builds the layers of the screen over the game and keeps them current in three ways. Game events
 * are passed on to the panel concerned as they happen, a few panels refresh on each update, and
 * the costlier ones share a slower countdown. Panels are created in drawing order, and some need
 * others to exist before them, so the order in ready() matters. A black rectangle on its own layer
 * serves the fades that the game asks for.
 */
#include "screen/hud.h"

#include <nlohmann/json.hpp>

#include "engine/scene/task.h"
#include "engine/ui/color_rect.h"
#include "engine/ui/label.h"
#include "engine/ui/view.h"
#include "game/game.h"
#include "screen/context_menu.h"
#include "screen/core/overview_filters.h"
#include "screen/core/places.h"
#include "screen/core/widgets.h"
#include "screen/core/window.h"
#include "screen/core/window_bar.h"
#include "screen/hud/brackets.h"
#include "screen/hud/combat_fx.h"
#include "screen/hud/feed.h"
#include "screen/hud/local_list.h"
#include "screen/hud/location_panel.h"
#include "screen/hud/module_bar.h"
#include "screen/hud/overview.h"
#include "screen/hud/raid_banner.h"
#include "screen/hud/raid_frame.h"
#include "screen/hud/selected_panel.h"
#include "screen/hud/self_effects.h"
#include "screen/hud/ship_panel.h"
#include "screen/hud/target_strip.h"
#include "screen/hud/zoom_buttons.h"
#include "screen/phone/phone_shell.h"
#include "screen/window_layout.h"
#include "screen/windows/probe_scanner.h"
#include "screen/windows/station_panel.h"
#include "sim/ship.h"

namespace kt {

static constexpr double REFRESH = 0.4; // seconds between the slow parts

Hud* Hud::instance = nullptr;

Hud::Hud(SpaceGame& game) : game(&game), on_phone(PhoneShell::wanted()) {
    instance = this;
    mouse = MouseFilter::IGNORE;
    fill_parent();
    set_layer(1);
    set_theme(Theme::with_font_sizes()); // for small screens, which raise them
    set_updating();
}

Hud::~Hud() {
    // Another Hud may have taken the place already; its pointer must survive the end of this one.
    if (instance == this) instance = nullptr;
}

// Within each layer from back to front.
void Hud::ready() {
    // Comes first because panels are registered with it further down.
    places = &add<Places>(*this);
    window_layout = &add<WindowLayout>(*this);
    brackets = &add<Brackets>(*this);
    combat_fx = &add<CombatFX>(*this);
    brackets->set_layer(HudLayer::SPACE);
    combat_fx->set_layer(HudLayer::SPACE);
    location = &add<LocationPanel>(*this);
    selection = &add<SelectedPanel>(*this);
    overview_filters = &add<OverviewFilters>();
    overview = &add<Overview>(*this);
    target_strip = &add<TargetStrip>(*this);
    ship_panel = &add<ShipPanel>(*this);
    self_effects = &add<SelfEffects>(*this);
    feed = &add<Feed>(*this);
    auto& zoom = add<ZoomButtons>(*this);
    hud_panels = {location, selection, overview, ship_panel, &zoom};
    // Asking for the window creates it, and doing so this early puts it behind windows made later.
    window<StationPanel>(); // behind what is open when the ship docks

    menu = &add<ContextMenu>(*this);
    window_bar = &add<WindowBar>(*this);
    status_label = &add_label(*this, "", 20, {0.6, 0.88, 1.0});
    status_label->set_text_align(Align::CENTER);
    status_label->set_look(ColorItem::OUTLINE, {0, 0, 0, 0.7}); // it may stand before a sun
    status_label->set_look(SizeItem::OUTLINE, 4);
    status_label->set_anchors(0.5, 0, 0.5, 0);
    status_label->set_offsets(-300, 150, 300, 150);
    fade_rect = &add<ColorRect>(Color(0, 0, 0, 0));
    fade_rect->mouse = MouseFilter::IGNORE;
    fade_rect->fill_parent();
    fade_rect->set_layer(HudLayer::FADE);

    local = &add<LocalList>(*this);
    // It is added late, so it would otherwise be drawn over the panels before it. The index right
    // after the combat effects puts it beneath them.
    local->move_to(combat_fx->index() + 1); // below all other panels
    places->make_draggable(*local, "local");
    hud_panels.push_back(local);
    raid_frame = &add<RaidFrame>(*this);
    raid_banner = &add<RaidBanner>(*this);

    // Only now, as the handlers use the panels made above.
    _follow_game();
    // A press anywhere inside a window, on whatever control, brings that window to the front. The
    // search ends at the first window that contains it.
    view()->pressed.connect(this, [this](const Control& control) {
        for (Window* window : open_windows())
            if (control.is_inside(*window)) return window->raise();
    });
    // Panels are placed at once, while the windows follow in a deferred call, after this handler
    // has returned.
    view()->size_changed.connect(this, [this] {
        places->put_all_in_place();
        call_later([this] { window_layout->on_resize(); });
    });
}

void Hud::_follow_game() {
    GameEvents& events = game->events;
    events.said.connect(this, [this](std::string_view text, const Color& color) { feed->say(text, color); });
    events.docked.connect(this, [this](bool docked) { show_station(docked); });
    events.station_changed.connect(this, [this] { refresh_station(); });
    events.goods_changed.connect(this, [this] { refresh_inventory(); });
    events.ship_changed.connect(this, [this] { ship_panel->modules->rebuild(); });
    events.pilot_changed.connect(this, [this] { location->show_pilot(); });
    events.probes_wanted.connect(this, [this] { window<ProbeScanner>().toggle(); });
    // The tween is handed back, so the game can follow the fade it asked for.
    events.cover = [this](double opacity, double seconds) { return fade(opacity, seconds); };
}

static std::string_view status_of(const SpaceGame& game) {
    // Comes before the player's ship is read: when the player can't command it, the line stays
    // empty.
    if (!game.can_command()) return "";
    if (game.player->nav == Nav::WARPING) return "WARP DRIVE ACTIVE";
    return game.player->nav == Nav::WARP_ALIGN ? "ALIGNING TO WARP" : "";
}

void Hud::update(double delta) {
    location->refresh();
    selection->refresh();
    target_strip->refresh();
    ship_panel->refresh();
    status_label->set_text(status_of(*game));
    window_bar->tick(delta);

    _refresh_in -= delta;
    if (_refresh_in > 0) return;
    // Set anew rather than added to, so a long stall leads to one refresh and not to several in a
    // row. At 60 updates a second the slow parts run about every 24th.
    _refresh_in = REFRESH;
    ship_panel->modules->follow_groups();
    overview->refresh();
    refresh_windows();
    feed->trim();
}

Tween Hud::fade(double alpha, double seconds) {
    // A fade still running would go on writing the same colour. The new one starts from the
    // opacity reached so far: stopped at 0.6 on the way to 1, it leads from 0.6 to the new value
    // without a jump.
    _fade.stop();
    _fade = tween();
    _fade.value(fade_rect->color().a, alpha, seconds,
                [this](double now) { fade_rect->set_color(Color(0, 0, 0, now)); });
    return _fade;
}

} // namespace kt
