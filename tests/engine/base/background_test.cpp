/*
 * Checks that work given to in_background runs on other threads while an App lives, is finished
 * before the tables it uses are gone, and waits when there is no App. Jobs raise an atomic and
 * notify it, and the test's thread sleeps on that atomic until the expected value is reached.
 */
#include "engine/base/background.h"

#include <gtest/gtest.h>

#include <atomic>
#include <thread>

#include "engine/app.h"

using namespace kt;

TEST(Background, WorkIsDoneWhileTheGameGoesOn) {
    const App app({.mode = App::Mode::HEADLESS});
    std::atomic<int> done = 0;
    const auto game = std::this_thread::get_id();
    for (int i = 0; i < 100; ++i) {
        in_background([&] {
            // A job run on the game's own thread is not counted, and the loop below would then
            // wait without end.
            if (std::this_thread::get_id() != game) ++done;
            done.notify_one();
        });
    }
    // Each wait returns once the count differs from the one last seen, so several jobs ending at
    // once do no harm.
    for (int now = 0; now < 100; now = done) done.wait(now);
    EXPECT_EQ(done, 100);
}

// A function's table is gone before the threads are, if one of them was the first to ask for it.
TEST(BackgroundDeathTest, WorkUnderWayEndsWithTheAppAndItsTablesLater) {
    // Runs the statement in a freshly started process, as a plain fork goes badly with threads.
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    const auto quit_early = [] {
        static std::atomic<bool> begun = false;
        {
            const App app({.mode = App::Mode::HEADLESS});
            in_background([] {
                static struct Table {
                    ~Table() { exists = false; }
                    std::atomic<bool> exists = true;
                } table;
                // Set only after the table is built, so the main thread cannot leave before its
                // destructor is registered.
                begun = true;
                begun.notify_one();
                std::this_thread::sleep_for(std::chrono::milliseconds(100));
                if (!table.exists) std::_Exit(1);
            });
            begun.wait(false);
        }
        // Unlike _Exit in the job, this destroys the static objects, the table among them.
        std::exit(0);
    };
    EXPECT_EXIT(quit_early(), testing::ExitedWithCode(0), "");
}

TEST(Background, WorkWaitsWhileThereIsNoApp) {
    constexpr int ALL = 300;
    constexpr std::chrono::milliseconds MOMENT(1);
    std::atomic<int> done = 0;
    const auto ask = [&] {
        in_background([&] {
            std::this_thread::sleep_for(MOMENT);
            ++done;
            done.notify_one();
        });
    };
    {
        const App first({.mode = App::Mode::HEADLESS});
        for (int i = 1; i < ALL; ++i) ask();
    }
    // Read after the App has ended, when no job may still be counting. It may be less than 299, as
    // jobs not yet begun are kept.
    const int before = done;
    ask();
    std::this_thread::sleep_for(20 * MOMENT);
    EXPECT_EQ(done, before);
    // The next App takes up what was left and the job asked for in between, until all 300 are
    // done.
    const App next({.mode = App::Mode::HEADLESS});
    for (int now = done; now < ALL; now = done) done.wait(now);
}
