// The picture of everything that can be held, at the sizes of slots, rows and windows.

#include "data/data.h"
#include "engine/base/text.h"
#include "engine/render/image.h"
#include "engine/ui/control.h"
#include "engine/ui/view.h"
#include "gallery/gallery.h"

namespace kt {

// From large to small, as draw_cell lays them out from left to right. With gaps of 6 the wells
// begin 4, 74 and 112 from the cell's left edge and end at 130.
static constexpr double SIZES[] = {64, 32, 18};
static constexpr Vec2 CELL{290, 72};
static constexpr int COLUMNS = 5;

static void draw_cell(Canvas& canvas, const Vec2& corner, std::string_view id) {
    double x = corner.x + 4;
    for (const double size : SIZES) {
        const Rect well{x, corner.y + 4, size, size};
        canvas.rect(well, {0.09, 0.12, 0.16});
        // An id without an icon leaves its wells empty, so a missing picture can be seen on the
        // sheet.
        if (const auto icon = GameData::icon(id)) canvas.texture(icon, well);
        x += size + 6;
    }
    // The text begins at 74, right of the large well, and at 52 lies below the second one, which
    // ends at 36.
    const Vec2 text{corner.x + 74, corner.y + 52};
    canvas.text(text, GameData::item_name(id), 11, {0.85, 0.9, 0.95});
    canvas.text(text + Vec2(0, 14), id, 10, {0.5, 0.58, 0.64});
}

static void draw_icons(Gallery& gallery) {
    // A list of pairs rather than a map keeps the kinds in the order in which they first appear
    // among the ids.
    std::vector<std::pair<std::string_view, std::vector<std::string_view>>> sheets; // by kind
    for (const std::string_view id : GameData::item_ids()) {
        const std::string_view kind = GameData::item_kind(id);
        auto found = std::ranges::find(sheets, kind, [](const auto& sheet) { return sheet.first; });
        // The iterator is taken from insert, as adding a sheet may move the others and make older
        // iterators useless.
        if (found == sheets.end()) found = sheets.insert(sheets.end(), {kind, {}});
        found->second.push_back(id);
    }
    for (const auto& [kind, ids] : sheets) {
        // Rounds up, so a last row that is partly filled still gets its height. With 11 ids this
        // gives 15 / 5 = 3 rows, and a picture of 1450 by 216.
        const int rows = (static_cast<int>(ids.size()) + COLUMNS - 1) / COLUMNS;
        gallery.resize(static_cast<int>(CELL.x) * COLUMNS, static_cast<int>(CELL.y) * rows);
        Control& root = gallery.app.view().root();
        root.remove_children();
        auto& sheet = root.add<Control>();
        sheet.fill_parent();
        sheet.on_draw([&ids](Canvas& canvas) {
            // The remainder gives the column and the quotient the row. The id with index 7 goes to
            // column 2 of row 1, so its corner is at (580, 72).
            for (size_t i = 0; i < ids.size(); ++i) draw_cell(canvas, Vec2(i % COLUMNS, i / COLUMNS) * CELL, ids[i]);
        });
        gallery.run(0);
        gallery.save(strf("icons_%s", kind));
    }
}

static const GalleryTopic ICONS("icons", "the picture of every item and hull, small and large", draw_icons);

} // namespace kt
