/*
 * Shows a `WrittenPage`: its lines become one rich text, with title, icon and, for hulls, a
 * turning model around it. A window can be given page after page, so `show_page` also clears what
 * the last one left behind. Region links in the text answer to the mouse, while for a gamepad the
 * same regions become buttons in a bar below. `update` shows or hides that bar as the gamepad
 * comes and goes.
 */
#include "screen/windows/info_window.h"

#include "engine/base/counted.h"
#include "engine/base/text.h"
#include "engine/ui/box.h"
#include "engine/ui/button.h"
#include "engine/ui/check_box.h"
#include "engine/ui/flow.h"
#include "engine/ui/label.h"
#include "engine/ui/link_button.h"
#include "engine/ui/rich_text.h"
#include "galaxy/routes.h"
#include "game/game.h"
#include "game/pilot.h"
#include "screen/context_menu.h"
#include "screen/core/widgets.h"
#include "screen/hud.h"
#include "screen/keys/controls.h"
#include "screen/pad/gamepad.h"
#include "screen/windows/ship_preview_window.h"
#include "screen/windows/star_map.h"

namespace kt {

static void open_region(Hud& hud, std::string_view region);
// The default of `at` stands only here, as C++ does not allow the definition below to repeat it.
static void open_region_menu(Hud& hud, std::string_view region, std::optional<Vec2> at = {});

// `_subtitle` is added to `_names`, so `_names` must be declared before it in the class: members
// are initialized in the order of their declaration, not of this list.
InfoWindow::InfoWindow(Hud& hud)
    : Window(hud), _icon_slot(head.add<Row>()), _names(head.add<Column>(2)),
      _subtitle(add_label(_names, "", 12, C_DIM)), _text(body.add<RichText>()), _links_bar(body.add<Flow>(10)) {
    set_style(window_style(10));
    body.gap = 6;
    head.gap = 10;
    _names.expand = true;
    // It is moved by its face, and that is mostly these.
    _icon_slot.mouse = _names.mouse = MouseFilter::PASS;
    // The window's own title moves into the column of names, at index 0 and so above the subtitle
    // that is already there.
    _names.add_node(title.take(), 0);
    title.expand = false;
    title.set_font_size(17);
    title.set_overflow(Overflow::NONE);
    for (Label* label : {&title, &_subtitle}) label->set_wrap(Wrap::WORDS);

    _text.expand = true;
    _text.set_custom_minimum({300, 200});
    _text.set_look(SizeItem::GAP_Y, 2);
    // Takes the region's id out of a link's target: "sold:x" gives "x". A link without the prefix
    // gives an empty text, which the right click below treats as no region.
    const auto region_of = [](std::string_view link) {
        constexpr std::string_view PREFIX = InfoPage::LINK_PREFIX;
        return link.starts_with(PREFIX) ? link.substr(PREFIX.size()) : "";
    };
    // Written as `this->hud` because the plain name is the constructor's parameter, and `[=]`
    // would capture a copy of the whole `Hud`.
    _text.link_clicked.connect(this, [=, this](const std::string& link) { open_region(this->hud, region_of(link)); });
    _text.link_entered.connect(this, [=, this](const std::string& link) { _pointed_at = region_of(link); });
    _text.link_left.connect(this, [this](const std::string&) { _pointed_at.clear(); });
    _text.pointer_input.connect(this, [this](InputEvent& event) {
        if (event.kind != InputKind::MOUSE_BUTTON || event.is_wheel()) return;
        if (event.button != MouseButton::RIGHT || _pointed_at.empty()) return;
        // Press and release are both used up, but only the release opens the menu. The region is
        // copied first, since leaving the link clears `_pointed_at`.
        event.use();
        if (!event.pressed) open_region_menu(this->hud, std::string(_pointed_at)); // the menu covers the link
    });

    _links_bar.hide();
}

void InfoWindow::close() { hud.info_close(*this); }

// Beside a picture the buttons stay at the top.
void InfoWindow::ready() {
    for (Control* part : head.controls())
        if (part->as<Button>()) part->align = Align::BEGIN;
}

// Values stand beside their labels, at one place in all sections; several columns of figures stand at the right.
static void add_cell(std::string& text, int columns, int column, std::string_view value, bool dim) {
    // A table of two columns is a list of labels and values, whose first cells share a least
    // width. With another number of columns the first one expands and the rest align right.
    text += columns == 2 ? (column == 0 ? "[cell least=11]" : "[cell]")
                         : (column == 0 ? "[cell expand=3]" : "[cell right]");
    dim ? text += colored(value, PageColor::DIM) : text += value;
    text += "[/cell]";
}

// A table has no closing line of its own: it stays open over the rows that follow, and the next
// line of another kind, or the end, closes it. Rows before any table have 0 columns and write
// nothing.
static std::string markup_of(const std::vector<WrittenPage::Line>& lines) {
    using Kind = WrittenPage::Line::Kind;
    std::string text;
    int columns = 0; // of the open table
    for (const WrittenPage::Line& line : lines) {
        const std::vector<std::string>& cells = line.cells;
        if (line.kind == Kind::ROW) {
            // Runs over the columns, not the cells: a short row is filled up with empty cells and
            // a long one is cut, so later rows keep their places.
            for (int i = 0; i < columns; ++i)
                add_cell(text, columns, i, i < std::ssize(cells) ? std::string_view(cells[i]) : "", i == 0);
            continue;
        }
        if (columns) text += "[/table]";
        // Headings and paragraphs carry 0 columns, so this also records that no table is open.
        columns = line.columns;
        if (!text.empty()) text += line.kind == Kind::HEADING ? "\n\n" : "\n";
        if (line.kind == Kind::HEADING) text += colored(bold(to_upper(cells[0])), PageColor::HEAD);
        if (line.kind == Kind::PARAGRAPH) text += cells[0];
        if (line.kind != Kind::TABLE) continue;
        text += strf("[table=%d]", columns);
        // Heads are not filled up as rows are: a table needs either none or one for each column,
        // or the first row would slip into the head line.
        for (int i = 0; i < std::ssize(cells); ++i) add_cell(text, columns, i, cells[i], true);
    }
    return columns ? text + "[/table]" : text;
}

void InfoWindow::show_page(WrittenPage page) {
    // Stored before anything else, because the steps below and the buttons' handlers read from
    // `_page`.
    _page = std::move(page);
    title.set_text(_page.title);
    title.set_color(GameData::rarity_color(_page.icon, C_ACCENT));
    title.show(); // also on a phone, where others have theirs above them
    _subtitle.set_text(_page.subtitle);
    _subtitle.set_visible(!_page.subtitle.empty());
    _icon_slot.remove_children();
    // An icon id without a picture counts as none, and the slot is hidden so that it takes no
    // room.
    const bool pictured = !_page.icon.empty() && GameData::icon(_page.icon);
    if (pictured) add_item_icon(_icon_slot, _page.icon, 56);
    _icon_slot.set_visible(pictured);
    _text.set_text(markup_of(_page.lines));
    // Back to the top, or a new page would open where the last one was scrolled to.
    _text.bar().set_value(0);
    _pointed_at.clear();
    _show_hull();
    // The bar must be emptied before the call below, which builds buttons only in an empty bar.
    // Otherwise the regions of the last page would remain.
    _links_bar.remove_children();
    _sync_links_bar();
}

// The model view is built for the first page with a hull and then kept, hidden on pages without
// one.
void InfoWindow::_show_hull() {
    if (_preview) _preview->set_visible(!_page.hull.empty());
    if (_page.hull.empty()) return;
    if (!_preview) {
        _preview = &body.add<Column>(2);
        // Taking the text's index puts the preview above the text.
        _preview->move_to(_text.index());
        auto& stage = _preview->add<ShipPreviewWindow::View>(*this);
        stage.set_custom_minimum({260, 200});
        stage.expand = false;
        auto& bar = _preview->add<Row>(8);
        add_option(bar, "Auto-rotate", stage.turns, [] {}).set_font_size(11);
        _stage = &stage;
        // Reads the hull when pressed, so the button made once serves later pages too.
        add_button(bar, "Larger view", [this] { hud.window<ShipPreviewWindow>().show_hull(_page.hull); });
        Label& hint = add_label(bar, "", 10, C_DIM);
        Controls::instance->prompt_label(hint, "Drag: orbit · Wheel: zoom");
        hint.set_text_align(Align::END);
        hint.expand = true;
    }
    _stage->show_ship(_page.hull);
}

// ---- regions that sell a thing, as links to the star map

static void open_region(Hud& hud, std::string_view region) {
    if (const SystemDef* system = Routes::nearest_in_region(region, hud.game->pilot.system))
        hud.window<StarMap>().show_system(system->id);
}

static void open_region_menu(Hud& hud, std::string_view region, std::optional<Vec2> at) {
    const SpaceGame& game = *hud.game;
    const SystemDef* found = Routes::nearest_in_region(region, game.pilot.system);
    if (!found) return;
    const SystemDef& place = *found;
    // A copy, as the menu's entries run after this function has returned.
    const std::string system(place.id);
    hud.menu->begin(GameData::region_name(region));
    hud.menu->add_item(strf("Nearest station: %s (%.1f)%s", system, place.sec,
                            place.stations.empty() ? "" : strf(", %s", place.stations[0])),
                       {}, false);
    hud.menu->add_separator();
    hud.menu->add_item("Show on star map", [&hud, system] { hud.window<StarMap>().show_system(system); });
    // A route includes its start, so three systems make 2 jumps. An empty route gives -1 and the
    // menu offers no destination, which is why the size becomes an `int` before the subtraction.
    const int jumps = static_cast<int>(Routes::find(game.pilot.system, system).size()) - 1;
    if (system == game.pilot.system) {
        hud.menu->add_item("You are here", {}, false);
    } else if (jumps > 0) {
        hud.menu->add_item(strf("Set destination (%s)", counted(jumps, "jump")),
                           [&hud, system] { hud.window<StarMap>().set_destination(system); });
        hud.menu->add_item("Set destination and engage autopilot",
                           [&hud, system] { hud.window<StarMap>().set_destination(system, true); });
    }
    hud.menu->add_info([&hud, system] { hud.info_page().show_system(system); });
    hud.menu->popup(at);
}

void InfoWindow::update(double) { _sync_links_bar(); }

void InfoWindow::_sync_links_bar() {
    const bool wanted = Gamepad::active && !_page.links.empty();
    // Nothing to do if the bar already matches. The second half catches a visible bar that
    // `show_page` has just emptied for a new page.
    if (wanted == _links_bar.visible() && (!wanted || !_links_bar.controls().empty())) return;
    _links_bar.set_visible(wanted);
    // Hiding keeps the buttons, so when the gamepad returns to the same page they are shown again
    // without being rebuilt.
    if (!wanted || !_links_bar.controls().empty()) return;
    add_label(_links_bar, "Sold in:", 12, C_DIM);
    for (const std::string_view region : _page.links) {
        auto& link = _links_bar.add<LinkButton>(GameData::region_name(region));
        link.focus_mode = FocusMode::ALL;
        link.set_font_size(12);
        link.set_look(ColorItem::TEXT, Color::from_html(PageColor::LINK, C_TEXT));
        for (const ColorItem item : {ColorItem::TEXT_HOVER, ColorItem::TEXT_FOCUS})
            link.set_look(item, Color::from_html(PageColor::LINK_HOVER, C_TEXT));
        link.set_tooltip("A: nearest station on the star map   Y: route options");
        // `region` is captured as a view, so the text behind it has to outlive the button.
        link.pressed.connect(&link, [this, region] { open_region(hud, region); });
        // A gamepad does not point at a spot, so the menu opens at the middle of the button.
        on_right_click(link, [this, &link, region] { open_region_menu(hud, region, link.canvas_rect().center()); });
    }
}

} // namespace kt
