#include "windows/info_window.h"

namespace kt {

void InfoWindow::setup(Hud& hud) {
    _hud = &hud;
    hide();
}

void InfoWindow::take_contents(InfoWindow&) {}
void InfoWindow::_clamp_later() {}
void InfoWindow::show_item(std::string_view) {}
void InfoWindow::show_owned_ship(int) {}
void InfoWindow::show_active_ship() {}
void InfoWindow::_hull(std::string_view, const FlightEntry*, Ship*) {}
void InfoWindow::show_object(SpaceObject&) {}
void InfoWindow::show_site(const SiteRecord&, SiteBeacon*) {}
void InfoWindow::show_system(std::string_view) {}
void InfoWindow::_begin() {}
void InfoWindow::_section(std::string_view) {}
void InfoWindow::_text(std::string_view) {}
void InfoWindow::_t(int, std::initializer_list<std::string_view>) {}
void InfoWindow::_kv(std::string_view, std::string_view) {}
void InfoWindow::_kv_cells(std::span<const std::string>) {}
void InfoWindow::_end() {}
void InfoWindow::_open(std::string_view, std::string_view, std::string_view) {}
std::string InfoWindow::_c(std::string_view text, std::string_view) { return std::string(text); }
std::string InfoWindow::_b(std::string_view text) { return std::string(text); }
void InfoWindow::_srow(std::string_view, double, double, std::string_view, std::string_view, bool) {}
void InfoWindow::_srow_dist(std::string_view, double, double, std::string_view) {}
void InfoWindow::_row3n(std::string_view, double, double) {}
std::string InfoWindow::_diff(std::string_view text, double, double, bool) { return std::string(text); }
std::string InfoWindow::_dmg_cells(const DamageProfile&) { return ""; }
std::string InfoWindow::_sold_in(const std::vector<std::string_view>&) { return ""; }
void InfoWindow::_location(const SpaceObject&) {}

} // namespace kt
