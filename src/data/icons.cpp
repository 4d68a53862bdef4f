/*
 * Finds, draws and caches the icons of items. `prepare_icons` makes pictures on background threads
 * and leaves them in a store behind a mutex; `icon` takes them from there, or makes them itself
 * when they aren't ready, and keeps the finished textures. `picture` prefers an image file and
 * turns to `Production::make_icon` for the rest, which in turn calls `picture` for the product
 * shown on a blueprint.
 */
#include <map>
#include <mutex>
#include <unordered_map>

#include "data/data.h"
#include "data/production.h"
#include "engine/base/background.h"
#include "engine/base/text.h"
#include "engine/render/image.h"

namespace kt {

std::string GameData::icon_file(std::string_view id) {
    // A module without an icon of its own falls through to the id at the end.
    if (const ModuleDef* module = MODULES.find(id); module && !module->icon.empty()) return std::string(module->icon);
    if (ORES.has(id)) return "ore_" + to_lower(id);
    if (const HullDef* hull = SHIPS.find(id)) return "ship_" + std::string(hull->icon.empty() ? id : hull->icon);
    return std::string(id);
}

// Ids that no table holds live on in saved files, and become part of a path here.
static bool is_plain(std::string_view name) {
    // Dots and slashes fail, so a name can't lead to another folder. An empty name passes, which
    // is why `picture` tests for that separately.
    return std::ranges::all_of(name, [](char c) {
        return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || c == '_';
    });
}

// Reads only constant tables and files, so any thread may call it once the tables are built.
static Image picture(std::string_view id) {
    Image image;
    if (const std::string name = GameData::icon_file(id); !name.empty() && is_plain(name))
        if (const Path file = asset_file("assets/icons/" + name + ".png"); !file.empty()) image = Image::load(file);
    // Also reached when the file exists but gives an empty image.
    return image.empty() ? Production::make_icon(id) : image;
}

namespace {
// Pictures that wait until somebody asks for them. An empty one marks an icon that was asked for earlier.
struct Prepared {
    std::mutex mutex;
    std::unordered_map<std::string, Image> images;
};
} // namespace

static Prepared& prepared() {
    static Prepared made;
    return made;
}

void GameData::prepare_icons() {
    for (const std::string_view id : item_ids()) // all tables are built by now
        in_background([id] {
            // Made before the lock is taken, so that slow loading doesn't hold up other threads or
            // `icon`.
            Image image = picture(id);
            const std::lock_guard lock(prepared().mutex);
            // Doesn't replace an entry: if `icon` was faster, its empty marker stays and this
            // picture is dropped instead of lying unused.
            prepared().images.try_emplace(std::string(id), std::move(image));
        });
}

static Image take_prepared(std::string_view id) {
    const std::lock_guard lock(prepared().mutex);
    // The index adds an empty entry for an id not seen yet, and the exchange leaves one behind
    // otherwise. Either way the id is now marked as asked for.
    return std::exchange(prepared().images[std::string(id)], {});
}

std::shared_ptr<Texture> GameData::icon(std::string_view id) {
    // No lock guards this map, so `icon` has to be called from one thread.
    static std::map<std::string, std::shared_ptr<Texture>, std::less<>> known; // null where there is no picture
    if (const auto found = known.find(id); found != known.end()) return found->second;
    Image image = take_prepared(id);
    if (image.empty()) image = picture(id);
    std::shared_ptr<Texture> icon;
    if (!image.empty()) icon = std::make_shared<Texture>(std::move(image));
    // Null results are kept too, so a missing picture is searched for only once.
    return known.emplace(id, std::move(icon)).first->second;
}

// ---- drawn icons

static void fill(Image& image, int x, int y, int width, int height, const Color& color) {
    for (int row = y; row < y + height; ++row)
        for (int column = x; column < x + width; ++column) image.set_pixel(column, row, color);
}

static Image ingots(const Color& ore) {
    constexpr int WIDTH = 44, HEIGHT = 24, SLOPE = 8, FRONT = 36;
    const Color top = ore.lightened(0.35), front = ore.darkened(0.1), side = ore.darkened(0.4);
    Image icon(96, 96);
    // The third block overlaps the second by eight columns and must come after it, to cover its
    // side face.
    constexpr struct { int x, y; } PLACES[] = {{26, 26}, {8, 50}, {44, 50}};
    for (const auto& [x, y] : PLACES) {
        for (int row = 0; row < SLOPE; ++row) {
            // The top face widens downwards, from 28 pixels in the first row to 42 in the last,
            // which makes it look tilted.
            const int inset = SLOPE - row;
            fill(icon, x + inset, y + row, WIDTH - 2 * inset, 1, top);
        }
        for (int row = SLOPE; row < HEIGHT; ++row) {
            // Fades from 1 at the upper edge to 1 - 15 / 40 = 0.625 in the last row.
            const double shade = 1 - (row - SLOPE) / 40.0;
            fill(icon, x, y + row, FRONT, 1, front.darkened(1 - shade));
            fill(icon, x + FRONT, y + row, WIDTH - FRONT, 1, side.darkened(1 - shade));
        }
        fill(icon, x + SLOPE, y + 1, FRONT - SLOPE, 1, top.lightened(0.4));
    }
    return icon;
}

static Image blueprint(const Image& product) {
    constexpr int SIZE = 128, CELL = 16, FRAME = 3, PRODUCT = 100;
    const Color paper(0.09, 0.2, 0.4), line(0.2, 0.38, 0.62), frame(0.45, 0.7, 1.0);
    // Starts out in the frame colour; the paper then covers all but a border of three pixels.
    Image icon(SIZE, SIZE, frame);
    fill(icon, FRAME, FRAME, SIZE - 2 * FRAME, SIZE - 2 * FRAME, paper);
    for (int at = CELL; at < SIZE; at += CELL) {
        fill(icon, at, FRAME, 1, SIZE - 2 * FRAME, line);
        fill(icon, FRAME, at, SIZE - 2 * FRAME, 1, line);
    }
    constexpr int MARGIN = (SIZE - PRODUCT) / 2;
    // A product without a picture leaves the bare grid.
    if (!product.empty()) icon.blend(product.resized(PRODUCT, PRODUCT), MARGIN, MARGIN);
    return icon;
}

Image Production::make_icon(std::string_view id) {
    // The ingots take their colour from the ore, so each material's `ore` needs an entry in
    // `ORES`.
    if (const MaterialDef* material = MATERIALS.find(id)) return ingots(GameData::ORES[material->ore].color);
    if (is_blueprint(id)) return blueprint(picture(product_of(id)));
    return {};
}

} // namespace kt
