/*
 * Loads the icon of each item that isn't a blueprint and checks that it is square, not blank, and
 * not the same picture as one from another file.
 */
#include <gmock/gmock.h>

#include <map>

#include "data/data.h"
#include "engine/app.h"
#include "engine/render/image.h"

namespace kt {

TEST(Icons, EverythingThatCanBeHeldHasAPictureOfItsOwn) {
    const App app({.mode = App::Mode::HEADLESS});
    GameData::prepare_icons(); // while they are being asked for
    std::map<std::string, std::string> owners;
    for (const std::string_view id : GameData::item_ids()) {
        if (GameData::item_kind(id) == "blueprint") continue; // shows its product
        const auto icon = GameData::icon(id);
        ASSERT_TRUE(icon) << id;
        EXPECT_EQ(icon->width(), icon->height()) << id;
        const auto bytes = icon->image().bytes();
        EXPECT_TRUE(std::ranges::any_of(bytes, std::identity())) << id << " is an empty picture";
        const std::string file = GameData::icon_file(id);
        // The pixels themselves are the key, so equal pictures meet even under different file
        // names. The first file stays the owner, and items that share one file are let through.
        const auto [owner, is_new] = owners.try_emplace(std::string(bytes.begin(), bytes.end()), file);
        EXPECT_TRUE(is_new || owner->second == file) << id << " looks like " << owner->second;
    }
}

} // namespace kt
