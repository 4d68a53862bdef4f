#pragma once

#include <string>
#include <string_view>

#include "hud/window.h"

namespace kt {

class Button;
class RichText;
class StarMapCanvas;
struct SystemDef;

// The galaxy map: where everything is, and the way there.
class StarMap : public Window {
public:
    explicit StarMap(Hud& hud);

    StarMapCanvas* canvas;
    RichText* info; // the line below the map

    void show_system(std::string_view system);
    // The nearest system of the region with a station, else any of it.
    std::string nearest_in_region(std::string_view region) const;
    void refresh() override;
    void _set_dest(std::string_view system, bool engage = false); // the autopilot, too

    static const SystemDef* search(std::string_view typed); // null when no system is called like that

private:
    void _build_row();
    void _set_true_scale(bool on);
    void _find(const std::string& typed);
    void _menu(const SystemDef& system);
    void _jump_items(const SystemDef& system);
    void _update_info();
    std::string _info_text() const;

    Button* _view = nullptr;
    std::string _told; // what the line says
};

} // namespace kt
