/*
 * Checks how files are written, replaced, listed and removed, how a folder is locked and how
 * settings come back, with much weight on disks that fail. A TempFolder at the start of each test
 * gives user_file a folder of its own. FailingDisk and FullDisk spoil writes only as long as they
 * live, so the inner blocks decide which writes fail. Files written soon may still be pending, so
 * finish_files comes before a look at the folder itself.
 */
#include "engine/base/files.h"

#include <gmock/gmock.h>
#include <sys/resource.h>

#include "engine/base/folder_lock.h"
#include "engine/base/settings.h"
#include "tests/engine/base/failing_disk.h"
#include "tests/engine/base/temp_folder.h"
#include <nlohmann/json.hpp>

using namespace kt;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// As long as it lives, no file can grow beyond so many bytes: the nearest thing to a full disk.
class FullDisk {
public:
    // Lowers only the soft limit and keeps the hard one, so the destructor may raise it again
    // without special rights. The limit holds for the whole process.
    explicit FullDisk(rlim_t bytes) {
        getrlimit(RLIMIT_FSIZE, &_before);
        const rlimit limit{bytes, _before.rlim_max};
        setrlimit(RLIMIT_FSIZE, &limit);
    }
    ~FullDisk() { setrlimit(RLIMIT_FSIZE, &_before); }

private:
    rlimit _before{};
};

} // namespace

TEST(Files, AreWrittenWithTheirFolders) {
    const TempFolder temp;
    const Path file = user_file("pilots/one.json");
    // The length of 4 keeps the zero byte and what follows, where a plain literal would end after
    // the "a".
    const std::string content("a\0b\n", 4);
    EXPECT_TRUE(write_file(file, content));
    EXPECT_EQ(read_file(file), content);
    EXPECT_TRUE(write_file(user_file("pilots/two.json"), ""));
    EXPECT_TRUE(write_file(user_file("pilots/notes.txt"), ""));
    EXPECT_THAT(list_files(temp.path / "pilots", ".json"), ElementsAre("one.json", "two.json"));
    EXPECT_TRUE(remove_file(file));
    // Removing a file that is already gone counts as success.
    EXPECT_TRUE(remove_file(file));
    EXPECT_EQ(read_file(file), std::nullopt);
    EXPECT_THAT(list_files(temp.path / "nowhere"), IsEmpty());
}

TEST(Files, AFullDiskLeavesTheOldFile) {
    const TempFolder temp;
    const Path file = user_file("save.json");
    ASSERT_TRUE(write_file(file, "old"));
    {
        // The limit lets the first 1000 of 100000 bytes through, so the write breaks off midway.
        // Neither a damaged file nor a partial copy may remain.
        const FullDisk disk(1000);
        EXPECT_FALSE(write_file(file, std::string(100000, 'x')));
    }
    EXPECT_EQ(read_file(file), "old");
    EXPECT_THAT(list_files(temp.path), ElementsAre("save.json"));
    EXPECT_TRUE(write_file(file, "new"));
}

TEST(Files, AFailureLeavesTheOldFile) {
    const TempFolder temp;
    const Path file = user_file("save.json");
    ASSERT_TRUE(write_file(file, "old"));
    // Each of these calls fails from its first use on. A failing rename is left to the next test,
    // because there the write still succeeds another way.
    for (const auto call : {FailingDisk::WRITE, FailingDisk::SYNC, FailingDisk::CLOSE}) {
        const FailingDisk disk(call);
        EXPECT_FALSE(write_file_for_good(file, "new")) << call;
        EXPECT_EQ(read_file(file), "old");
        EXPECT_THAT(list_files(temp.path), ElementsAre("save.json"));
    }
}

TEST(Files, WhatCannotBeReplacedIsOverwritten) {
    const TempFolder temp;
    const Path file = user_file("save.json"), before = user_file("save.json.before");
    ASSERT_TRUE(write_file(file, "old"));
    // Without rename the content has to be written straight over the old file, and the old content
    // must still reach its copy.
    const FailingDisk disk(FailingDisk::RENAME);
    EXPECT_TRUE(write_file_for_good(file, "new", before));
    EXPECT_EQ(read_file(file), "new");
    EXPECT_EQ(read_file(before), "old");
    EXPECT_THAT(list_files(temp.path), ElementsAre("save.json", "save.json.before"));
}

TEST(Files, TheLastGoodCopyIsNeverDeleted) {
    const TempFolder temp;
    const Path file = user_file("save.json");
    ASSERT_TRUE(write_file(file, "old"));
    {
        // One write succeeds and the second fails. The first brings "new" into a copy beside the
        // file, the rename is refused, and writing over the file itself then fails and leaves it
        // empty.
        const FailingDisk no_rename(FailingDisk::RENAME), full(FailingDisk::WRITE, 1);
        EXPECT_FALSE(write_file(file, "new"));
    }
    EXPECT_EQ(read_file(file), "") << "neither the new content nor the old one could be written";
    {
        // Now the copy is the only one with content, so another failed write must leave it alone.
        const FailingDisk full(FailingDisk::WRITE);
        EXPECT_FALSE(write_file(file, "newer"));
    }
    EXPECT_EQ(read_file(with_leftovers(file).back()), "new");
    // Once a write succeeds, the copy is no longer needed and disappears.
    EXPECT_TRUE(write_file(file, "newest"));
    EXPECT_THAT(list_files(temp.path), ElementsAre("save.json"));
}

TEST(Files, TheOneBeforeIsKept) {
    const TempFolder temp;
    const Path file = user_file("save.json"), before = user_file("save.json.before");
    // The first round has no older file to keep and must succeed as well. After the third, the
    // file holds "3" and its copy "2".
    for (const char* content : {"1", "2", "3"}) EXPECT_TRUE(write_file_for_good(file, content, before));
    EXPECT_EQ(read_file(file), "3");
    EXPECT_EQ(read_file(before), "2");
}

TEST(Files, WhatIsWrittenSoonReadsAsWritten) {
    const TempFolder temp;
    const Path file = user_file("keys.cfg");
    for (int i = 0; i < 100; ++i) {
        write_file_soon(file, std::to_string(i));
        // Reading must give the new content even if it has not reached the disk yet.
        EXPECT_EQ(read_file(file), std::to_string(i));
        EXPECT_TRUE(file_exists(file));
    }
    finish_files();
    EXPECT_EQ(read_file(file), "99");
    write_file_soon(file, "older");
    // A direct write overtakes the pending one, which must not land later and bring "older" back.
    // The same goes for removing a file below.
    EXPECT_TRUE(write_file(file, "newer"));
    finish_files();
    EXPECT_EQ(read_file(file), "newer");
    write_file_soon(file, "gone");
    EXPECT_TRUE(remove_file(file));
    finish_files();
    EXPECT_THAT(list_files(temp.path), IsEmpty());
}

TEST(FolderLock, LetsOneProgramIn) {
    const TempFolder temp;
    {
        const FolderLock first(temp.path);
        EXPECT_TRUE(first.held());
        // A second lock is refused even within the same program, and the end of the block frees
        // the folder again.
        EXPECT_FALSE(FolderLock(temp.path).held());
    }
    EXPECT_TRUE(FolderLock(temp.path).held());
    EXPECT_TRUE(FolderLock(temp.path / "nowhere").held()) << "without locks the game still starts";
}

TEST(Files, AFolderInTheWayIsAFailure) {
    const TempFolder temp;
    // Writing a file inside makes save.json a folder, which can be neither replaced nor read as a
    // file.
    ASSERT_TRUE(write_file(user_file("save.json/inside"), "x"));
    EXPECT_FALSE(write_file(user_file("save.json"), "y"));
    EXPECT_EQ(read_file(user_file("save.json")), std::nullopt);
    EXPECT_EQ(asset_file("assets/no such file"), Path());
}

TEST(Settings, ComeBackFromTheirFile) {
    const TempFolder temp;
    Settings settings("hud.cfg");
    EXPECT_FALSE(settings.loaded());
    settings.set("map", "true_scale", true);
    settings.set("map", "zoom", 1.25);
    // The equals sign in the name and the line break and broken byte in the text could upset a
    // format made of lines. The other entries must still come back.
    settings.set("keys", "fire = now", Json{{"text", "two\nlines \xFF"}});
    settings.set("gone", "x", 1);
    settings.clear("gone");
    settings.save();
    EXPECT_EQ(read_file(user_file("hud.cfg")).value().substr(0, 36), "[map]\ntrue_scale=true\nzoom=1.25\n\n[ke");

    const Settings again("hud.cfg");
    EXPECT_TRUE(again.loaded());
    EXPECT_TRUE(again.flag("map", "true_scale", false));
    EXPECT_EQ(again.real("map", "zoom", 1), 1.25);
    // A flag is not taken for a number, so the fallback of 7 is returned.
    EXPECT_EQ(again.real("map", "true_scale", 7), 7);
    EXPECT_TRUE(again.get("gone", "x").is_null());
}

TEST(Settings, APowerCutLosesTheLastChangeAtMost) {
    const TempFolder temp;
    Settings settings("keys.cfg");
    settings.set("bind", "dock", "D");
    settings.save();
    finish_files();
    {
        const FailingDisk disk(FailingDisk::SYNC);
        settings.set("bind", "dock", "X");
        settings.save();
        // Called inside the block, so the pending save is carried out while the sync still fails.
        finish_files();
    }
    EXPECT_EQ(as_text(Settings("keys.cfg").get("bind", "dock")), "D") << "replaced only by what is on the disk";
}

TEST(Settings, SkipWhatTheyCannotRead) {
    const TempFolder temp;
    // An entry before any section belongs to the empty one. Spaces and carriage returns are cut
    // off, the unclosed "[half" leaves the section at map, and a line is split at its first equals
    // sign, so last becomes "x=y".
    write_file(user_file("hud.cfg"), "early=1\n; note\n[map]\r\nzoom = 2 \r\nbad={\nno value\n[half\n=\nlast=\"x=y\"");
    const Settings settings("hud.cfg");
    EXPECT_EQ(settings.real("", "early", 0), 1);
    EXPECT_EQ(settings.real("map", "zoom", 0), 2);
    EXPECT_TRUE(settings.get("map", "bad").is_null());
    EXPECT_EQ(as_text(settings.get("map", "last")), "x=y");
}
