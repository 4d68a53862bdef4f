/*
 * Turns a finished page into what the player sees, and leads from the regions named in it to the
 * star map. A page is first gathered as plain data in `_page`; `_open` completes it, and the
 * window that the HUD names for it puts it into the controls that `setup` made. Text links and the
 * pad's buttons end in the same two functions, one that shows the nearest system of a region and
 * one that opens a menu about it. `setup` has to come before any page is shown, since showing
 * writes through the control pointers.
 */
#include "windows/info_window.h"

#include "core/game.h"
#include "data/industry.h"
#include "engine/base/counted.h"
#include "engine/base/text.h"
#include "engine/ui/box.h"
#include "engine/ui/button.h"
#include "engine/ui/check_box.h"
#include "engine/ui/flow.h"
#include "engine/ui/label.h"
#include "engine/ui/link_button.h"
#include "engine/ui/rich_text.h"
#include "hud/hud.h"
#include "hud/widgets.h"
#include "input/controls.h"
#include "input/gamepad.h"
#include "windows/ship_preview_window.h"
#include "windows/star_map.h"

namespace kt {

static void open_region(Hud& hud, std::string_view region);
static void open_region_menu(Hud& hud, std::string_view region, std::optional<Vec2> at = {});

void InfoWindow::setup(Hud& hud) {
    static constexpr double TITLE_SIZE = 17, SUBTITLE_SIZE = 12;
    _hud = &hud;
    hide();
    set_anchors(0.5, 0.5, 0.5, 0.5);
    set_offsets(-250, -290, 250, 220);
    set_style(_window_style(10));

    auto& column = add<Column>(6);
    auto& head = column.add<Row>(10);
    _icon_slot = &head.add<Row>();
    auto& names = head.add<Column>(2);
    names.expand = true;
    // It is moved by its face, and that is mostly these.
    _icon_slot->mouse = names.mouse = MouseFilter::PASS;
    _title = &_label(names, "", TITLE_SIZE, kt::C_ACCENT);
    _subtitle = &_label(names, "", SUBTITLE_SIZE, kt::C_DIM);
    for (Label* label : {_title, _subtitle}) label->set_wrap(Wrap::WORDS);
    _button(head, " X ", [this] { _hud->info_close(*this); }).align = Align::BEGIN;

    _body = &column.add<RichText>();
    _body->expand = true;
    _body->set_custom_minimum({300, 200});
    _body->set_look(SizeItem::GAP_Y, 2);
    // Turns "sold:abc" into "abc" and a link without the prefix into "". The empty result means
    // that no region is meant, and both the click and the right click then do nothing.
    const auto region_of = [](std::string_view link) {
        return link.starts_with(LINK_PREFIX) ? link.substr(LINK_PREFIX.size()) : "";
    };
    _body->link_clicked.connect(this, [=, this](const std::string& link) { open_region(*_hud, region_of(link)); });
    _body->link_entered.connect(this, [=, this](const std::string& link) { _pointed_at = region_of(link); });
    _body->link_left.connect(this, [this](const std::string&) { _pointed_at.clear(); });
    // A press of any button brings the window to the front. Over a region link both halves of a
    // right click are used up here, but the menu waits for the release. The region is copied for
    // the call, because the menu appearing over the link can clear `_pointed_at` meanwhile.
    _body->pointer_input.connect(this, [this](InputEvent& event) {
        if (event.kind != InputKind::MOUSE_BUTTON || event.is_wheel()) return;
        if (event.pressed) raise();
        if (event.button != MouseButton::RIGHT || _pointed_at.empty()) return;
        event.use();
        if (!event.pressed) open_region_menu(*_hud, std::string(_pointed_at)); // the menu covers the link
    });

    _links_bar = &column.add<Flow>(10);
    _links_bar->hide();
    set_updating();
}

// The table is ended first, so that its closing part is in the text before anyone shows it. The
// key joins the three parts, as in "Mule|Hauler|mule". If the HUD names another window, this one
// leaves its own controls alone, and the clamping goes to the window that was named.
void InfoWindow::_open(std::string_view title, std::string_view subtitle, std::string_view icon) {
    _end();
    _page.title = title;
    _page.subtitle = subtitle;
    _page.icon = icon;
    info_key = strf("%s|%s|%s", title, subtitle, icon);
    InfoWindow& shown = _hud->info_shown(*this);
    if (&shown == this) _show_page();
    shown._clamp_later();
}

// The page is moved, not copied, so the other window has to begin a new one before it writes
// again.
void InfoWindow::take_contents(InfoWindow& other) {
    _page = std::move(other._page);
    _show_page();
}

void InfoWindow::_show_page() {
    _title->set_text(_page.title);
    _title->set_color(GameData::rarity_color(_page.icon, kt::C_ACCENT));
    _subtitle->set_text(_page.subtitle);
    _subtitle->set_visible(!_page.subtitle.empty());
    _icon_slot->remove_children();
    // An icon name without a picture counts as no icon, so the slot is hidden and leaves no gap
    // before the title.
    const bool pictured = !_page.icon.empty() && GameData::icon(_page.icon);
    if (pictured) item_icon(*_icon_slot, _page.icon, 56);
    _icon_slot->set_visible(pictured);
    _body->set_text(_page.text);
    // Otherwise a new page would open as far down as the last one was scrolled. The region under
    // the pointer belonged to the old text, so it is forgotten as well.
    _body->bar().set_value(0);
    _pointed_at.clear();
    _show_hull();
    // Emptying the bar is what makes the sync below fill it for this page: it adds buttons only to
    // an empty bar.
    _links_bar->remove_children();
    _sync_links_bar();
}

// The preview is made for the first page with a hull and then kept, hidden on pages without one.
// Its button reads the hull from `_page` when pressed, so it needs no new connection when the page
// changes.
void InfoWindow::_show_hull() {
    if (_preview) _preview->set_visible(!_page.hull.empty());
    if (_page.hull.empty()) return;
    if (!_preview) {
        _preview = &_body->parent()->add<Column>(2);
        // Taking the text's index puts the preview above it; it was added at the end of the
        // column.
        _preview->move_to(_body->index());
        auto& stage = _preview->add<ShipPreviewWindow::View>(*this);
        stage.set_custom_minimum({260, 200});
        stage.expand = false;
        auto& bar = _preview->add<Row>(8);
        _option(bar, "Auto-rotate", stage.turns, [] {}).set_font_size(11);
        _stage = &stage;
        _button(bar, "Larger view", [this] { _hud->ship_preview().show_hull(_page.hull); });
        Label& hint = _label(bar, "", 10, kt::C_DIM);
        Controls::instance->prompt_label(hint, "Drag: orbit · Wheel: zoom");
        hint.set_text_align(Align::END);
        hint.expand = true;
    }
    _stage->show_ship(_page.hull);
}

void InfoWindow::_clamp_later() {
    call_later([this] { Hud::_clamp_on_screen(*this); });
}

// The first match wins, so the order of the tests decides for an id that is in more than one
// table. An id that nobody knows still gets a page. There it is escaped in the paragraph, which is
// read as markup, but not in the title, which is plain.
void InfoWindow::show_item(std::string_view id) {
    if (const ModuleRef module = id) return _module(*module);
    if (GameData::SHIPS.has(id)) return _hull(id);
    if (const OreDef* ore = GameData::ORES.find(id)) return _ore(*ore);
    if (const AmmoRef charge = id) return _ammo(*charge);
    if (const DroneRef drone = id) return _drone(*drone);
    if (const LootItemDef* item = GameData::ITEMS.find(id)) return _loot(*item);
    if (const KitDef* kit = GameData::KITS.find(id)) return _kit(*kit);
    if (Industry::is_blueprint(id)) return _blueprint(id);
    if (Industry::is_material(id)) return _material(id);
    _begin();
    _text(strf("No information on file for '%s'.", RichText::escape(id)));
    _open(id);
}

// ---- regions that sell a thing, as links to the star map

static void open_region(Hud& hud, std::string_view region) {
    if (region.empty()) return;
    if (const std::string system = hud.window<StarMap>().nearest_in_region(region); !system.empty())
        hud.window<StarMap>().show_system(system);
}

// `at` is given for a pad, where the menu belongs at the focused button; a right click with the
// mouse leaves it empty. A region without any system opens no menu.
static void open_region_menu(Hud& hud, std::string_view region, std::optional<Vec2> at) {
    const std::string system = hud.window<StarMap>().nearest_in_region(region);
    if (system.empty()) return;
    const SystemDef& place = GameData::SYSTEMS[system];
    const SpaceGame& game = *hud.game;
    hud._menu_begin(GameData::region_name(region));
    hud._menu_item(strf("Nearest station: %s (%.1f)%s", system, place.sec,
                        place.stations.empty() ? "" : strf(", %s", place.stations[0])),
                   {}, false);
    hud._menu_sep();
    // The entries run after this function has returned, so each holds its own copy of the system's
    // name.
    hud._menu_item("Show on star map", [&hud, system] { hud.window<StarMap>().show_system(system); });
    // A route counts its systems, so four of them make three jumps. An empty route gives -1, and
    // then no entry for a destination is added.
    const int jumps = static_cast<int>(game.find_route(game.current_system, system).size()) - 1;
    if (system == game.current_system) {
        hud._menu_item("You are here", {}, false);
    } else if (jumps > 0) {
        hud._menu_item(strf("Set destination (%s)", counted(jumps, "jump")),
                       [&hud, system] { hud.window<StarMap>()._set_dest(system); });
        hud._menu_item("Set destination and engage autopilot",
                       [&hud, system] { hud.window<StarMap>()._set_dest(system, true); });
    }
    hud._menu_info([&hud, system] { hud.info_panel().show_system(system); });
    hud._menu_popup(at);
}

// Asked again on each update, because a pad can come into use or be put away while the same page
// stays open.
void InfoWindow::update(double) {
    if (visible()) _sync_links_bar();
}

void InfoWindow::_sync_links_bar() {
    const bool wanted = Gamepad::active && !_page.links.empty();
    // Done if the bar is hidden and not wanted, or shown and filled. After a change of page it can
    // be shown but empty, which passes this test and gets it filled.
    if (wanted == _links_bar->visible() && (!wanted || !_links_bar->controls().empty())) return;
    _links_bar->set_visible(wanted);
    // Buttons from before are still right for this page, so a pad that comes back finds them as
    // they were.
    if (!wanted || !_links_bar->controls().empty()) return;
    _label(*_links_bar, "Sold in:", 12, kt::C_DIM);
    // The buttons keep views of the region ids, not copies, so the ids have to outlive the page.
    for (const std::string_view region : _page.links) {
        auto& link = _links_bar->add<LinkButton>(GameData::region_name(region));
        link.focus_mode = FocusMode::ALL;
        link.set_font_size(12);
        link.set_look(ColorItem::TEXT, Color::from_html(C_LINK, C_TEXT));
        // Focus looks like hovering, as a pad has no pointer to show which link is meant.
        for (const ColorItem item : {ColorItem::TEXT_HOVER, ColorItem::TEXT_FOCUS})
            link.set_look(item, Color::from_html(C_LINK_HOVER, C_TEXT));
        link.set_tooltip("A: nearest station on the star map   Y: route options");
        link.pressed.connect(&link, [this, region] { open_region(*_hud, region); });
        _on_right_click(link, [this, &link, region] { open_region_menu(*_hud, region, link.canvas_rect().center()); });
    }
}

} // namespace kt
