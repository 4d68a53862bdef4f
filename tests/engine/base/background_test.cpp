#include "engine/base/background.h"

#include <gtest/gtest.h>

#include <atomic>
#include <thread>

using namespace kt;

TEST(Background, WorkIsDoneWhileTheGameGoesOn) {
    std::atomic<int> done = 0;
    const auto game = std::this_thread::get_id();
    for (int i = 0; i < 100; ++i) {
        in_background([&] {
            if (std::this_thread::get_id() != game) ++done;
            done.notify_one();
        });
    }
    for (int now = 0; now < 100; now = done) done.wait(now);
    EXPECT_EQ(done, 100);
}
