#pragma once

#include <span>

namespace kt {

// Plays raids from the first shot to the end, again and again, and prints how they went: a changed hull or module can
// make a boss unbeatable, and nobody would notice. `words` are how often, then fights or raids by id; without ids, all.
// "hollow_sun:6" is played by six ships, and else by as many as there is room for.
int try_raids(std::span<char*> words);

} // namespace kt
