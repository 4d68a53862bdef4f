// Text at every size the game uses, all that can be drawn on a control, and the controls that show much text.

#include "engine/ui/box.h"
#include "engine/ui/column_list.h"
#include "engine/ui/label.h"
#include "engine/ui/rich_text.h"
#include "engine/ui/text_field.h"
#include "engine/ui/view.h"
#include "gallery/gallery.h"

namespace kt {

// The size on which everything here is laid out, in units before scaling. The columns in draw_text
// use the same coordinates as the painted shapes.
static constexpr Vec2 SHEET{900, 470};

static void draw_sheet(Canvas& canvas) {
    const Color text(0.82, 0.9, 0.95), blue(0.5, 0.85, 1), red(1, 0.32, 0.26), black(0, 0, 0, 0.85);
    canvas.rect({0, 0, SHEET.x, SHEET.y}, {0.05, 0.07, 0.1});
    // Moves down by the height of each line, and the shapes below start where the text ends. A
    // further size pushes them down towards the columns, which begin at a fixed 210.
    double y = 24;
    for (const double size : {11, 12, 13, 14, 16, 20}) {
        canvas.text({16, y}, "Warp drive active: 1,234 m · « » × ✕ ⚙ ● → › … ³", size, text);
        canvas.text({500, y}, "SHIELD 87 %", size, blue, Align::BEGIN, -1, Font::bold());
        canvas.text({690, y}, "spawn 10", size, {0.7, 0.85, 0.7}, Align::BEGIN, -1, Font::mono());
        y += Font::regular().line_height(size) + 2;
    }

    const Vec2 corner[] = {{20, y + 14}, {20, y}, {34, y}}, zigzag[] = {{50, y + 30}, {60, y}, {70, y + 30}, {80, y}};
    const Vec2 glow[] = {{380, y}, {440, y + 8}, {430, y + 40}, {372, y + 34}};
    // One color for each corner of the polygon above, so both lists need the same length. The last
    // is fully transparent, and the shape fades out towards its fourth corner.
    const Color edge[] = {{1, 0.3, 0.2}, {1, 0.8, 0.3}, {0.3, 0.6, 1}, {1, 1, 1, 0}};
    canvas.polyline(corner, red, 1.5);
    canvas.polyline(zigzag, blue, 2);
    canvas.line({100, y}, {150, y + 30}, text);
    canvas.line({100, y + 30}, {150, y + 30}, text);
    canvas.dashed_line({100, y}, {150, y}, {1, 0.85, 0.4});
    canvas.disc({180, y + 18}, 14, red);
    canvas.circle({220, y + 18}, 14, 32, blue, 1.5);
    // From -90 to 180 degrees, three quarters of a turn, so that a wrong start or direction shows
    // at once.
    canvas.arc({260, y + 18}, 14, -PI / 2, PI, 40, blue, 4);
    canvas.frame({290, y + 4, 60, 26}, text);
    canvas.polygon(glow, edge);

    canvas.rect({460, y - 4, 424, 44}, {0.55, 0.6, 0.62}); // letters must stay readable before a bright planet
    // The outline goes first, at the same place as the text, or it would cover the letters.
    canvas.text_outline({476, y + 26}, "-1,250", 22, black, 4);
    canvas.text({476, y + 26}, "-1,250", 22, {1, 0.75, 0.4});
    canvas.text_outline({570, y + 23}, "Pulse laser x2  Optimal 15 km", 13, black, 3);
    canvas.text({570, y + 23}, "Pulse laser x2  Optimal 15 km", 13, {0.6, 0.95, 1});
    // A dark copy one unit to the right and down, drawn first, serves as the shadow of the text
    // above it.
    canvas.text({781, y + 24}, "Warp active", 13, black);
    canvas.text({780, y + 23}, "Warp active", 13, {0.6, 0.88, 1});
}

static void draw_styles(Canvas& canvas) {
    // Cases that differ by side and corner: an even border with four unlike corners, a border on
    // one side with even corners, and a border on one side with two corners round. Mixed-up sides
    // or corners would show here.
    const struct {
        Sides border;
        Corners radius;
    } styles[] = {{3, {0, 8, 2, 14}}, {{0, 0, 0, 2}, 3}, {{0, 1, 0, 0}, {14, 14, 0, 0}}};
    double y = 16;
    for (const auto& [border, radius] : styles) {
        FlatStyle style{.background = {0.2, 0.32, 0.42, 0.8}, .border_color = {0.5, 0.85, 1}};
        style.border = border, style.radius = radius;
        canvas.style({820, y, 64, 34}, style);
        // 34 for the box and 8 for the gap, so the three start at 16, 58 and 100.
        y += 42;
    }
}

static void fill_left(Column& column) {
    auto& title = column.add<Label>("Aurelia, a name that is much too long for the title of a window of this size", 16);
    title.set_overflow(Overflow::ELLIPSIS);
    auto& lines =
        column.add<Label>("The station buys ore at three quarters of its price, and pays at once. Whoever has "
                          "more of it than a hold takes comes twice, or asks a hauler.");
    // The three settings work together: the text wraps at words, stops after two lines, and the
    // ellipsis shows that more was cut off.
    lines.set_wrap(Wrap::WORDS);
    lines.set_max_lines(2);
    lines.set_overflow(Overflow::ELLIPSIS);
    auto& page = column.add<RichText>();
    // Takes the height that the two labels leave in the column. The text is written to be longer
    // than that, so that the scroll bar appears.
    page.expand = true;
    page.set_selectable(true);
    page.append("[font_size=20][b]Aurelia[/b][/font_size]   [color=#7fe08a][b]0.9[/b][/color]\n"
                "Sold in [url=north][color=#6fc8ff]The Northern Reach[/color][/url], where nobody asks what is in the "
                "hold. Press ");
    page.append_image(std::make_shared<Texture>(Image(36, 36, {0.45, 0.8, 0.95})), 18);
    // The cells fill the table of three columns row by row: a name, a value and a changed value,
    // then the same for the next row.
    page.append(" to dock.\n\n[color=#73ccf2][b]CAPACITOR[/b][/color]\n"
                "[table=3][cell expand=3][color=#9aaebd]Capacity[/color][/cell][cell]1,200[/cell]"
                "[cell][color=#7fe08a]1,450[/color][/cell]"
                "[cell][color=#9aaebd]Recharge time[/color][/cell][cell]120 s[/cell][cell]98.5 s[/cell][/table]\n"
                "A text that is longer than its place gets a bar,\nwhich takes\nnothing\nfrom its lines.");
}

static void fill_right(Column& column) {
    auto& field = column.add<TextField>("Spotter Cruiser");
    field.grab_focus();
    // The caret is set at 0 and then taken to 7 with the selection held, which selects the 7
    // letters of "Spotter". The field has the focus so that caret and selection can be seen.
    field.set_caret(0);
    field.set_caret(7, true);
    auto& search = column.add<TextField>();
    // The field is left empty, since a placeholder gives way to text.
    search.set_placeholder("Search items...");

    auto& list = column.add<ColumnList>(3);
    list.expand = true;
    list.set_column(0, {.title = "Distance", .least = 78});
    // Beyond the 78 of the first column, the width is shared 3 to 2 with the third: of the 424
    // units of this column, about 208 and 138, leaving out any spacing.
    list.set_column(1, {.title = "Name", .expand = 3, .clips = true});
    list.set_column(2, {.title = "Type", .expand = 2, .clips = true});
    // The parent is a template parameter, so that a row can be added to the list or to another
    // row, as the two asteroids below are added to their belt.
    const auto add = [](auto& to, const char* distance, const char* name, const char* type) -> ListRow& {
        ListRow& row = to.add_row();
        row.set_text(0, distance), row.set_text(1, name), row.set_text(2, type);
        return row;
    };
    add(list, "1,250 m", "[T*] Blackfin Corsair of the outer belt", "Frigate").set_color(Color(1, 0.32, 0.26));
    list.select(&add(list, "14 km", "Ferrite", "Asteroid"));
    ListRow& belt = add(list, "230 km", "Kedar IV, belt 2", "Belt");
    add(belt, "231 km", "Lumenite", "Asteroid");
    add(belt, "238 km", "Voidglass", "Asteroid");
    add(list, "0.4 AU", "Kedar Station", "Station").set_color(Color(0.45, 0.8, 0.95));
}

static void draw_text(Gallery& gallery) {
    auto& sheet = gallery.app.view().root().add<Control>();
    sheet.set_size(SHEET);
    sheet.on_draw(draw_sheet);
    sheet.on_draw(draw_styles);
    auto& left = sheet.add<Column>(6);
    left.set_offsets(16, 210, 430, 454);
    fill_left(left);
    auto& right = sheet.add<Column>(6);
    right.set_offsets(460, 210, 884, 454);
    fill_right(right);
    for (const double scale : {0.75, 1.0, 1.6}) {
        // The picture grows with the scale, so the sheet fills it each time: 675 by 352, 900 by
        // 470 and 1440 by 752. The cast drops the half pixel of 352.5.
        gallery.resize(static_cast<int>(SHEET.x * scale), static_cast<int>(SHEET.y * scale), scale);
        gallery.run(0.1);
        gallery.save("text_" + std::to_string(static_cast<int>(scale * 100)));
    }
    // The sheet hangs on the root of the gallery's view, which other topics share, so it must not
    // stay behind.
    sheet.remove();
}

static const GalleryTopic TEXT{"text", "texts at every size, and the shapes of the canvas", draw_text};

} // namespace kt
