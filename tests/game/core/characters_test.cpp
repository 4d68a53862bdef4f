/*
 * Checks that several characters live side by side, each with a save file of its own and an entry
 * in a common registry. A test makes pilots, switches between them and then looks at the running
 * game, the registry or the files in the user folder. The first character is "main", later ones
 * get numbers, and an empty id asks for a new one. Several tests let the disk fail or damage the
 * registry, after which the saves themselves decide who exists.
 */
#include "game/core/characters.h"

#include "game/account.h"
#include "game/ore_prices.h"
#include "game/pilot.h"
#include "game/save_file.h"
#include "tests/engine/base/failing_disk.h"
#include "tests/game/game_test.h"

namespace kt {

using testing::Contains;
using testing::ElementsAre;
using testing::Not;

class CharactersTest : public GameTest {
protected:
    CharactersTest() { make_pilot("Ada"); }

    // The pending flag is cleared before the save, so the game counts as one with a pilot.
    // finish() follows so that the file is complete when a test reads or lists it.
    void make_pilot(const char* name) {
        game().pilot_pending = false;
        game().pilot.who.name = name;
        game().save();
        game().save_file.finish();
    }
    // The frames after the call let the switch take effect before a test looks at the game.
    void switch_to(const std::string& id, bool save_current = true) {
        Characters::switch_to(game(), id, save_current);
        step();
        step();
    }
    // Loads the registry anew at each call, so changes made to the files by a test show up here.
    static std::vector<std::string> ids() {
        std::vector<std::string> ids;
        for (const CharacterEntry& entry : Characters::load_reg().list) ids.push_back(entry.id);
        return ids;
    }
};

TEST_F(CharactersTest, EachHasASaveOfItsOwn) {
    game().account.credits = 10;
    const auto ore_price = [&] { return game().ore_prices.price("nowhere", "Ferrite"); };
    // The sale presses Ada's price below 1.5. The new character must still find 1.5, and Ada the
    // lower price when she returns.
    game().ore_prices.trade("nowhere", "Ferrite", -200000); // where no other pilot does
    switch_to("");
    EXPECT_EQ(game().save_file.character, "2");
    EXPECT_EQ(ore_price(), 1.5);
    EXPECT_TRUE(game().pilot_pending);
    EXPECT_EQ(game().account.credits, 5000);
    EXPECT_FALSE(Characters::show_at_start(game()));
    make_pilot("Bo");
    switch_to("main");
    EXPECT_EQ(game().pilot.who.name, "Ada");
    EXPECT_EQ(game().account.credits, 10);
    EXPECT_LT(ore_price(), 1.5);
    restart();
    EXPECT_EQ(game().save_file.character, "main") << "the last one";
    EXPECT_TRUE(Characters::show_at_start(game())) << "at a launch, not after a switch";

    CharacterRegistry registry = Characters::load_reg();
    const CharacterEntry& bo = *Characters::find(registry, "2");
    EXPECT_EQ(bo.name, "Bo");
    EXPECT_EQ(bo.where, "Meridian Trade Hub");
    EXPECT_EQ(bo.ship, "Settler");
    EXPECT_EQ(bo.played, 1800000000);
}

TEST_F(CharactersTest, ADeletedOneNeverComesBack) {
    switch_to("");
    make_pilot("Bo");
    // The path is taken while the character exists, as the test needs it after the deletion too.
    const Path save = Characters::save_path("2");
    Characters::delete_("2");
    game().save(); // a job that ends in the same frame
    EXPECT_FALSE(file_exists(save));
    switch_to("main", false);
    EXPECT_EQ(game().pilot.who.name, "Ada");
    EXPECT_FALSE(file_exists(save));
    EXPECT_THAT(ids(), ElementsAre("main"));
    // The prefix also catches any other file that was kept beside the save under the same name.
    EXPECT_THAT(list_files(user_folder()), Not(Contains(StartsWith("kestrune_save_2"))));
    switch_to("");
    EXPECT_EQ(game().save_file.character, "3") << "numbers aren't used twice";
}

TEST_F(CharactersTest, WhomTheDiskKeepsPlaysOn) {
    switch_to("");
    make_pilot("Bo");
    {
        const FailingDisk disk(FailingDisk::WRITE);
        EXPECT_FALSE(Characters::delete_("2"));
    }
    EXPECT_THAT(ids(), ElementsAre("main", "2"));
    game().account.credits = 77;
    game().save();
    restart();
    EXPECT_EQ(game().pilot.who.name, "Bo");
    EXPECT_EQ(game().account.credits, 77);

    EXPECT_TRUE(Characters::delete_("2"));
    // The deletion has succeeded, but nothing can be written from here on. The active id must
    // already lead to somebody who is left.
    const FailingDisk disk(FailingDisk::WRITE);
    switch_to(Characters::active_id(), false);
    EXPECT_EQ(game().pilot.who.name, "Ada") << "nobody plays on as a character who is gone";
}

TEST_F(CharactersTest, ASaveThatWasCopiedBackIsOnTheList) {
    // Only the save is copied and the registry stays untouched, so the entry for 7 has to come
    // from the file itself.
    write_file(Characters::save_path("7"), *read_file(Characters::save_path("main")));
    EXPECT_THAT(ids(), ElementsAre("main", "7"));
    switch_to("7");
    EXPECT_EQ(game().save_file.character, "7");
    EXPECT_EQ(game().pilot.who.name, "Ada");
}

TEST_F(CharactersTest, NobodyLeavesAGameThatCannotBeSaved) {
    game().account.credits = 77;
    {
        const FailingDisk disk(FailingDisk::WRITE);
        switch_to("");
    }
    EXPECT_EQ(game().save_file.character, "main");
    EXPECT_EQ(game().account.credits, 77);
    EXPECT_TRUE(was_told("You can't switch now: your game could not be saved. Is the disk full?"));
    EXPECT_THAT(ids(), ElementsAre("main"));
    // With the disk working again the same switch succeeds, and the 77 credits survive the way
    // there and back.
    switch_to("");
    switch_to("main");
    EXPECT_EQ(game().account.credits, 77);
}

TEST_F(CharactersTest, APlayedGameIsSavedEvenWithoutAPilot) {
    // No pilot has been made, yet the 70 credits count as progress: 5000 + 70 have to be there on
    // return.
    game().pilot_pending = true;
    game().account.receive(70, "Found");
    switch_to("");
    switch_to("main");
    EXPECT_EQ(game().account.credits, 5070);
}

TEST_F(CharactersTest, ALostRegistryIsRebuiltFromTheSaves) {
    switch_to("");
    make_pilot("Bo");
    // An id that is neither main nor a number stays off the list, although its file lies in the
    // folder.
    write_file(user_file("kestrune_save_x.json"), "{}");
    // The damage is a text that breaks off, a list where an object belongs, and entries with ids
    // that are a path, have leading zeros or aren't text.
    for (const char* damage : {"{", "[]", R"({"list": [{"id": "../../x"}, {"id": "007"}, 5]})"}) {
        write_file(user_file("characters.json"), damage);
        EXPECT_THAT(ids(), ElementsAre("main", "2")) << damage;
        EXPECT_EQ(Characters::active_id(), "main");
    }
    write_file(user_file("characters.json"), R"({"list": [{"id": 2}, {"id": "main"}]})");
    EXPECT_EQ(Characters::active_id(), "main") << "nobody was played last";

    remove_file(user_file("characters.json"));
    CharacterRegistry registry = Characters::load_reg();
    EXPECT_EQ(Characters::find(registry, "2")->name, "Bo");
    // The name can be read back from the save, while the time played is lost with the registry.
    EXPECT_EQ(Characters::find(registry, "2")->played, 0);
    switch_to("");
    EXPECT_EQ(game().save_file.character, "3") << "no save is taken over";
}

} // namespace kt
