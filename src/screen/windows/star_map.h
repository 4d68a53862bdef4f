#pragma once

#include <string>
#include <string_view>

#include "screen/core/window.h"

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
    void refresh() override;
    void set_destination(std::string_view system, bool engage = false); // the autopilot, too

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
