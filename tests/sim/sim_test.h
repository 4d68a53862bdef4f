/*
 * Gives each simulation test a new FakeGame of its own.
 */
#pragma once

#include <gmock/gmock.h>

#include "fake_game.h"

namespace kt {

struct SimTest : testing::Test {
    FakeGame game;
};

} // namespace kt
