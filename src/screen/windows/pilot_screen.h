#pragma once

#include <array>
#include <functional>
#include <string>
#include <vector>

#include "engine/ui/control.h"
#include "game/core/person.h"

namespace kt {

class Button;
class Column;
class Hud;
class Label;
class Portrait;
class RichText;
class SpaceGame;
class TextField;

// The screen on which a pilot gets a face, a name and an origin. Opened by `open_pilot_screen`; whoever opens
// it for a pilot of their own may write `look`, `origin_id` and the name, and then calls `refresh`.
class PilotScreen : public Control {
public:
    using Done = std::function<void(const Person&)>;
    PilotScreen(Hud& hud, bool editing, Done done);

    PilotLook look;
    std::string origin_id = "core";
    TextField* name_edit;
    void refresh();
    void close();
    Signal<> finished; // when it closes, whatever came of it

protected:
    void ready() override;
    void control_input(InputEvent& event) override;

private:
    void _build_face(Column& column);
    void _build_name(Column& column);
    void _build_origins(Column& column);
    void _build_buttons(Column& column);
    Button& _small_button(Node& parent, std::string_view text, std::function<void()> press);
    void _cycle(size_t feature, int way);
    std::string _origin_text() const;
    void _confirm();
    void _cancel();

    Hud& _hud;
    SpaceGame& _game;
    bool _editing, _phone;
    Done _done; // none for the character's own pilot
    bool _closed = false;

    Portrait* _portrait = nullptr;
    std::array<Label*, std::tuple_size_v<PilotLook>> _options{};
    std::vector<Button*> _origins;
    RichText* _story = nullptr;
    Label* _warning = nullptr;
    Button* _begin = nullptr;
};

} // namespace kt
