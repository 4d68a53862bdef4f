#pragma once

#include <string>
#include <vector>

#include "engine/ui/control.h"

namespace kt {

class Button;
class Column;
class Hud;
class SpaceGame;
struct CharacterEntry;

// The screen on which the player chooses who to play. Opened by `open_character_select`.
class CharacterSelect : public Control {
public:
    explicit CharacterSelect(Hud& hud);

    Signal<> finished;
    static std::string ago(long long seconds); // "5 min ago"

protected:
    void ready() override;
    void control_input(InputEvent& event) override;

private:
    struct Card {
        std::string id;
        Button* button;
    };

    void _build_buttons(Column& body);
    void _rebuild();
    void _add_card(const CharacterEntry& entry);
    void _select(const std::string& id);
    void _play();
    void _switch_to(const std::string& id, bool save_current = true); // "" for a new character
    void _ask_to_delete();
    void _delete(const std::string& id);
    void _close();

    SpaceGame& _game;
    bool _phone, _closed = false; // somebody has been chosen
    std::string _selected;
    Column* _list = nullptr;
    std::vector<Card> _cards;
    Button* _play_button = nullptr;
    Button* _delete_button = nullptr;
};

} // namespace kt
