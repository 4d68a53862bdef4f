/*
 * Checks the key placeholder that module_key gives each slot index: empty slots still get one,
 * while indexes 5 and 6 read "passive".
 */
#include "screen/module_menus.h"

#include "tests/game/game_test.h"

namespace kt {

TEST_F(GameTest, ASlotIsCalledByItsKey) {
    fly("wren", {"pulse_laser_1", "", "", "", "armor_hardener_em_1", "cargo_expander_1"});
    const char* names[] = {"{@high_1}", "{@high_2}", "{@mid_1}", "{@mid_2}", "{@low_1}", "passive", "passive"};
    for (int slot = 0; slot < std::ssize(names); ++slot) EXPECT_EQ(module_key(game(), slot), names[slot]) << slot;
}

} // namespace kt
