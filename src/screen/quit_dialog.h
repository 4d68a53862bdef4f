#pragma once

namespace kt {

class Hud;

// Ends the program, after a question where the player would lose something. A second request ends it without an answer.
void ask_to_quit(Hud& hud);

} // namespace kt
