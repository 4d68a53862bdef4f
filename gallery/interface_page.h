/*
 * Fills a root control with three columns of titled panels that show sample controls, and adds a
 * popup menu. The constructor does all the work: for each panel it calls _window, which builds the
 * frame and heading and returns the column beneath, and hands that column to the method that fills
 * it. The controls hang below the root; the page itself keeps just a few pointers into that tree,
 * so these are good only as long as the tree is. No sample is connected to an action here.
 */
#pragma once

#include "engine/render/camera.h"
#include "engine/render/image.h"
#include "engine/render/light.h"
#include "engine/render/model_node.h"
#include "engine/render/world_3d.h"
#include "engine/ui/box.h"
#include "engine/ui/button.h"
#include "engine/ui/check_box.h"
#include "engine/ui/color_rect.h"
#include "engine/ui/column_list.h"
#include "engine/ui/flow.h"
#include "engine/ui/grid.h"
#include "engine/ui/image_box.h"
#include "engine/ui/label.h"
#include "engine/ui/link_button.h"
#include "engine/ui/number_box.h"
#include "engine/ui/option_list.h"
#include "engine/ui/panel.h"
#include "engine/ui/popup_menu.h"
#include "engine/ui/progress_bar.h"
#include "engine/ui/rich_text.h"
#include "engine/ui/row_list.h"
#include "engine/ui/scroll.h"
#include "engine/ui/separator.h"
#include "engine/ui/slider.h"
#include "engine/ui/tab_bar.h"
#include "engine/ui/text_field.h"
#include "engine/ui/view_box.h"

namespace kt {

// Every kind of control in a window or two, as a picture for people and as a place for tests to walk about.
struct InterfacePage {
    Control& root;
    PopupMenu* menu = nullptr;
    // Set by _pictures to the view inside its ViewBox; the box holds it, not the page.
    View* inner = nullptr;
    Button* cut = nullptr; // its text doesn't fit, but stands in its tooltip

    explicit InterfacePage(Control& root) : root(root) {
        root.add<ColorRect>(Color(0.08, 0.1, 0.14)).fill_parent();
        auto& columns = root.add<Row>(10);
        columns.fill_parent(10);
        auto& left = columns.add<Column>(10);
        left.expand = true;
        _buttons(_window(left, "BUTTONS"));
        _values(_window(left, "VALUES"));
        auto& middle = columns.add<Column>(10);
        middle.expand = true;
        _texts(_window(middle, "TEXTS"));
        _pictures(_window(middle, "PICTURES"));
        auto& right = columns.add<Column>(10);
        right.expand = true;
        _lists(_window(right, "LISTS"));
        _tabs(_window(right, "TABS"));
        menu = &root.add<PopupMenu>();
        menu->add_separator("Mira Oseko (Wren)");
        menu->add_item("Approach", 0, icon());
        menu->add_item("Warp to 0 m", 1);
        menu->add_item("Dock", 2, nullptr, false);
        menu->add_separator();
        auto& more = menu->add_submenu("Warp to");
        // Gives "10 km" to "50 km". The ids 1 and 2 also stand in the outer menu, so an id tells
        // an entry only together with its menu.
        for (int i = 1; i <= 5; ++i) more.add_item(std::to_string(i * 10) + " km", i);
    }

    // Paints a dot within a ring on a clear ground. Each call makes a new texture, so callers
    // share nothing, and a loop that calls it makes one per round.
    static TextureRef icon() {
        Image image(32, 32);
        for (int y = 0; y < 32; ++y)
            for (int x = 0; x < 32; ++x) {
                const double far = std::hypot(x - 15.5, y - 15.5);
                // The first limit that fits sets the alpha: below 10 the dot, below 12 a faint
                // gap, below 15 the ring, else nothing. In column 15, row 4 is 11.5 away from the
                // middle and gets 0.35, row 2 is 13.5 away and gets 0.8, and row 0 at 15.5 is
                // clear.
                image.set_pixel(x, y, Color(1, 0.85, 0.4, far < 10 ? 1 : far < 12 ? 0.35 : far < 15 ? 0.8 : 0));
            }
        return std::make_shared<Texture>(std::move(image));
    }

private:
    static Column& _window(Control& parent, std::string_view title) {
        auto& panel = parent.add<Panel>();
        // The titles double as keys: VALUES, PICTURES and LISTS expand, which is one panel in each
        // column to take up the spare height. Renaming a panel in the constructor without a change
        // here can alter the layout.
        panel.expand = title != "BUTTONS" && title != "TEXTS" && title != "TABS";
        auto& body = panel.add<Column>(8);
        auto& head = body.add<Row>();
        head.add<Label>(title, 16, Color(0.45, 0.8, 0.95)).expand = true;
        head.add<Button>(" _ ").focus_mode = FocusMode::NONE;
        head.add<Button>(" X ").focus_mode = FocusMode::NONE;
        return body;
    }

    void _buttons(Column& body) {
        auto& states = body.add<Row>(6);
        for (const char* text : {"Dock", "Undock", "Repair"}) states.add<Button>(text);
        states.add<Button>("Disabled").set_disabled(true);
        auto& toggles = body.add<Row>(6);
        for (const char* text : {"High", "Mid", "Low"}) {
            auto& toggle = toggles.add<Button>(text);
            toggle.set_toggles(true);
            // Only "Mid" begins with an M, so just the middle one of the three starts switched on.
            toggle.set_on_quietly(text[0] == 'M');
            toggle.expand = true;
        }
        auto& icons = body.add<Row>(6);
        icons.add<Button>("Icon and text").set_icon(icon(), {16, 16});
        icons.add<Button>().set_icon(icon(), {16, 16});
        auto& tile = icons.add<Button>();
        tile.set_icon(icon());
        tile.set_icon_stretched(true);
        tile.set_custom_minimum({48, 48});
        icons.add<Button>("F1\nPulse laser").set_font_size(11);
        cut = &icons.add<Button>("A text that is cut at the edge of its button");
        // The label is read back from the button, so the tooltip begins with just the text that
        // gets cut.
        cut->set_tooltip(cut->text() + "\nIts tooltip holds all of it. It may have several lines, and wraps where it "
                                       "would get too wide to read.");
        cut->set_clip_text(true);
        cut->set_text_align(Align::BEGIN);
        cut->expand = true;
        auto& flat = body.add<Row>(6);
        flat.add<Button>("Flat").set_flat(true);
        flat.add<LinkButton>("A link to Kedar IV");
        body.add<Separator>();
        body.add<CheckBox>("Show wrecks", true);
        body.add<CheckBox>("Show asteroids");
        body.add<CheckBox>("Not now", true).set_disabled(true);
        auto& flow = body.add<Flow>(4, 4);
        for (const char* text :
             {"Frigate", "Destroyer", "Cruiser", "Battlecruiser", "Battleship", "Carrier", "Dreadnought"})
            flow.add<Button>(text).set_font_size(11);
        body.add<Separator>();
        // The cells are given row by row: twelve in four columns make a heading and two rows. A
        // further column needs one more text in each row.
        auto& grid = body.add<Grid>(4, 14, 4);
        for (const char* text :
             {"", "Shield", "Armor", "Hull", "EM", "0 %", "50 %", "33 %", "Thermal", "20 %", "35 %", "33 %"})
            grid.add<Label>(text).expand = true;
    }

    // Two icons side by side on a coloured ground. They cover x from 4 to 67 and y from 4 to 35,
    // which leaves 4 pixels on each side of the 72 by 40.
    static TextureRef _wide_picture() {
        Image image(72, 40, {0.15, 0.3, 0.4});
        image.blend(icon()->image(), 4, 4);
        image.blend(icon()->image(), 36, 4);
        return std::make_shared<Texture>(std::move(image));
    }

    // A picture at its own size, as large as it fits, stretched and as wide as its place; and an inner view.
    void _pictures(Column& body) {
        auto& row = body.add<Row>(6);
        for (const ImageFit fit : {ImageFit::CENTER, ImageFit::ASPECT, ImageFit::STRETCH, ImageFit::FIT_WIDTH}) {
            auto& well = row.add<Panel>();
            well.expand = true;
            // A least width of 0 lets the four wells share the row, and 60 is higher than the
            // picture's 40, so the ways to fit it can be told apart.
            well.add<ImageBox>(_wide_picture(), fit).set_custom_minimum({0, 60});
        }
        auto& box = body.add<ViewBox>();
        box.expand = true;
        inner = &box.inner();
        // Gives the camera, light and torus below a world apart from that of the view around it.
        inner->give_own_world();
        inner->transparent = true;
        inner->samples = 4;
        inner->add<Camera>().set_position({0, 0, 7});
        inner->add<Light>(Light::Kind::SUN, Color(1, 0.95, 0.85), 1.5).set_rotation_deg({-30, 40, 0});
        inner->add<ModelNode>(Mesh::torus(0.8, 1.6, 48, 16), lit_material({0.45, 0.6, 0.7}, 0.3, 0.4))
            .set_rotation_deg({50, 0, 20});
        auto& note = inner->root().add<Label>("An inner view with a world of its own", 11);
        note.set_anchors(0, 1, 1, 1);
        // Both vertical anchors lie on the lower edge, so the label has to grow upwards; growing
        // the other way it would leave the view.
        note.set_grow(Grow::END, Grow::BEGIN);
        note.set_text_align(Align::CENTER);
    }

    void _values(Column& body) {
        // The first round gives a usable pair with 0.25 and 250, the second a disabled one with
        // 0.7 and 700.
        for (const double value : {0.25, 0.7}) {
            auto& row = body.add<Row>(8);
            auto& slider = row.add<Slider>();
            slider.set_value(value);
            slider.expand = true;
            if (value > 0.5) slider.set_disabled(true);
            auto& number = row.add<NumberBox>(0, 1000, value < 0.5 ? 0.5 : 1);
            number.set_prefix("x ");
            number.set_value(value * 1000);
            if (value > 0.5) number.set_disabled(true);
        }
        // The element type is deduced from the first entry, which therefore names std::pair; bare
        // braces like the second's have no type of their own.
        for (const auto& [value, color] : {std::pair{1.0, Color(0.35, 0.65, 1)}, {0.62, Color(0.95, 0.6, 0.3)}}) {
            auto& bar = body.add<ProgressBar>();
            bar.set_custom_minimum({130, 5});
            bar.set_value(value);
            FlatStyle fill;
            fill.background = color;
            bar.set_look(StyleItem::FILL, fill);
        }
        body.add<OptionList>(std::vector<std::string>{"Sort: type", "Sort: name", "Sort: price"});
        auto& fields = body.add<Row>(8);
        for (const char* text : {"Blackfin Corsair", ""}) {
            auto& field = fields.add<TextField>(text);
            field.set_placeholder("Search...");
            field.set_clear_button(true);
            field.expand = true;
        }
    }

    void _texts(Column& body) {
        auto& wrapped = body.add<Label>("A wrapped text of two lines at most, which then ends in an ellipsis, however "
                                        "much there would still be to say about pulse lasers and their crystals.");
        wrapped.set_wrap(Wrap::WORDS);
        wrapped.set_max_lines(2);
        wrapped.set_overflow(Overflow::ELLIPSIS);
        auto& small = body.add<Label>("Sizes 11, 12 and 13: 1,234,567 CR · « » × ✕ ⚙ ● → › … ³", 11);
        small.set_overflow(Overflow::ELLIPSIS);
        body.add<Label>("Sizes 11, 12 and 13: 1,234,567 CR", 12);
        body.add<Label>("Sizes 11, 12 and 13: 1,234,567 CR", 13);
        auto& rich = body.add<RichText>("[b]Pulse laser[/b] [color=#ffd966]12,500 CR[/color] [url=x]show info[/url]\n"
                                        "[table=3][cell]Damage[/cell][cell]48[/cell][cell expand=1]em, thermal[/cell]"
                                        "[cell]Range[/cell][cell]15 km[/cell][cell]optimal[/cell][/table]\n"
                                        "[code]money 10m   adds credits\nheal        repairs the ship[/code]");
        rich.set_fits_content(true);
    }

    void _lists(Column& body) {
        auto& rows = body.add<RowList>();
        rows.set_custom_minimum({100, 96});
        for (int i = 1; i <= 12; ++i) rows.add_row("Pilot " + std::to_string(i));
        rows.select(rows.rows()[1].get());
        auto& tree = body.add<ColumnList>(3);
        tree.set_column(0, {.title = "Distance", .least = 78});
        // The first column asks for a least width; the other two share the rest 3 to 2 and clip,
        // which the long name below puts to use.
        tree.set_column(1, {.title = "Name", .expand = 3, .clips = true});
        tree.set_column(2, {.title = "Type", .expand = 2, .clips = true});
        tree.set_custom_minimum({0, 130});
        for (int i = 1; i <= 9; ++i) {
            ListRow& row = tree.add_row();
            row.set_text(0, std::to_string(i * 7) + " km");
            // Zero counts as false: rows 3, 6 and 9 become red frigates with the long name, the
            // others asteroids.
            row.set_text(1, i % 3 ? "Ferrite" : "Blackfin Corsair with a long name");
            row.set_text(2, i % 3 ? "Asteroid" : "Frigate");
            if (i % 3 == 0) row.set_color(Color(1, 0.32, 0.26));
            if (i == 2) tree.select(&row);
        }
        auto& scroll = body.add<Scroll>();
        // Sixteen rows with pictures 20 high need at least 320, so there is something to scroll
        // unless the panel gives more than that.
        scroll.set_custom_minimum({0, 70});
        scroll.follows_focus = true;
        scroll.set_style(Theme::standard_style(ControlKind::ROW_LIST, StyleItem::NORMAL));
        scroll.expand = true;
        auto& list = scroll.add<Column>(3);
        for (int i = 1; i <= 16; ++i) {
            auto& row = list.add<Row>(6);
            auto& image = row.add<ImageBox>(icon());
            image.set_custom_minimum({20, 20});
            row.add<Label>("Ferrite " + std::to_string(i)).expand = true;
            row.add<Button>("Buy");
        }
    }

    void _tabs(Column& body) {
        auto& bar = body.add<TabBar>();
        for (int i = 1; i <= 12; ++i) bar.add_tab("Overview tab " + std::to_string(i));
        // Tabs count from 0 but their titles from 1: "Overview tab 2" is current and "Overview tab
        // 3" disabled.
        bar.set_current(1);
        bar.set_tab_disabled(2, true);
    }
};

} // namespace kt
