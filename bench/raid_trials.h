#pragma once

#include <span>

namespace kt {

// Plays raids from the first shot to the end, again and again, and prints how they went: a changed hull or module can
// make a boss unbeatable, and nobody would notice. `words` are how often, then groups ("cantor+2@bastion"; the marks stand in
// the source); without groups, all that are worth a look. "12+100" plays twelve times with dice that "100" hasn't seen.
int try_raids(std::span<char*> words);

} // namespace kt
