// Text at every size the game uses, and all that can be drawn on a control.

#include "engine/ui/rich_text.h"
#include "engine/ui/view.h"
#include "gallery/gallery.h"

namespace kt {

static void draw_sheet(Canvas& canvas) {
    const Color text(0.82, 0.9, 0.95), blue(0.5, 0.85, 1), red(1, 0.32, 0.26);
    canvas.rect({0, 0, 900, 420}, {0.05, 0.07, 0.1});
    double y = 24;
    for (const double size : {11, 12, 13, 14, 16, 20}) {
        canvas.text({16, y}, "Warp drive active: 1,234 m · « » × ✕ ⚙ ● → › … ³", size, text);
        canvas.text({520, y}, "SHIELD 87 %", size, blue, Align::BEGIN, -1, Font::bold());
        canvas.text({730, y}, "spawn 10", size, {0.7, 0.85, 0.7}, Align::BEGIN, -1, Font::mono());
        y += Font::regular().line_height(size) + 2;
    }
    y += 6;
    const Vec2 corner[] = {{20, y + 14}, {20, y}, {34, y}}, zigzag[] = {{50, y + 30}, {60, y}, {70, y + 30}, {80, y}};
    const Vec2 glow[] = {{380, y}, {440, y + 8}, {430, y + 40}, {372, y + 34}};
    const Color edge[] = {{1, 0.3, 0.2}, {1, 0.8, 0.3}, {0.3, 0.6, 1}, {1, 1, 1, 0}};
    canvas.polyline(corner, red, 1.5);
    canvas.polyline(zigzag, blue, 2);
    canvas.line({100, y}, {150, y + 30}, text);
    canvas.line({100, y + 30}, {150, y + 30}, text);
    canvas.dashed_line({100, y}, {150, y}, {1, 0.85, 0.4});
    canvas.disc({180, y + 18}, 14, red);
    canvas.circle({220, y + 18}, 14, 32, blue, 1.5);
    canvas.arc({260, y + 18}, 14, -PI / 2, PI, 40, blue, 4);
    canvas.frame({290, y + 4, 60, 26}, text);
    canvas.polygon(glow, edge);
    canvas.text_outline({470, y + 26}, "-1,250", 22, {0, 0, 0, 0.9}, 4);
    canvas.text({470, y + 26}, "-1,250", 22, {1, 0.75, 0.4});
}

static void draw_text(Gallery& gallery) {
    auto& sheet = gallery.app.view().root().add<Control>();
    sheet.set_size({900, 420});
    sheet.on_draw(draw_sheet);
    auto& page = sheet.add<RichText>(
        "[font_size=20][b]Aurelia[/b][/font_size]   [color=#7fe08a][b]0.9[/b][/color]\n"
        "Sold in [url=north][color=#6fc8ff]The Northern Reach[/color][/url], where nobody asks what is in the hold.\n"
        "[table=3][cell expand=3][color=#99adbd]Capacity[/color][/cell][cell]1,200[/cell][cell]1,450[/cell]"
        "[cell][color=#99adbd]Recharge time[/color][/cell][cell]120 s[/cell][cell]98.5 s[/cell][/table]");
    page.set_position({16, 250});
    page.set_size({420, 160});
    for (const double scale : {0.75, 1.0, 1.6}) {
        gallery.resize(static_cast<int>(900 * scale), static_cast<int>(420 * scale), scale);
        gallery.run(0.1);
        gallery.save("text_" + std::to_string(static_cast<int>(scale * 100)));
    }
    sheet.remove();
}

static const GalleryTopic TEXT{"text", "texts at every size, and the shapes of the canvas", draw_text};

} // namespace kt
