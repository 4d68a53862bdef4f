#pragma once

#include <string>
#include <string_view>

#include "engine/scene/node.h"

namespace kt {

class Button;
class Hud;
class Panel;
class RichText;
class SpaceGame;
class StarMapCanvas;
struct SystemDef;

// The galaxy map: where everything is, and the way there.
class StarMap : public Node {
public:
    explicit StarMap(Hud& hud);

    Panel* win;
    StarMapCanvas* canvas;
    RichText* info; // the line below the map

    void toggle();
    void show_system(std::string_view system);
    // The nearest system of the region with a station, else any of it.
    std::string nearest_in_region(std::string_view region) const;
    void refresh();
    void _set_dest(std::string_view system, bool engage = false); // the autopilot, too
    void tick() { refresh(); } // every 0.4 s while it is open

    static const SystemDef* search(std::string_view typed); // null when no system is called like that

private:
    void _build_row(Node& body);
    void _set_true_scale(bool on);
    void _find(const std::string& typed);
    void _menu(const SystemDef& system);
    void _jump_items(const SystemDef& system);
    void _update_info();
    std::string _info_text() const;

    Hud& _hud;
    SpaceGame& _game;
    Button* _view = nullptr;
    std::string _told; // what the line says
};

} // namespace kt
