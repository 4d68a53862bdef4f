#pragma once

#include "game/sites/site_manager.h"
#include "screen/core/window.h"

namespace kt {

class Button;
class ColumnList;
class ListRow;
class ProbeMap;
class ProgressBar;

// The window in which hidden sites are scanned down: a map to place the probes on, and a list of what they hear.
class ProbeScanner : public Window {
public:
    explicit ProbeScanner(Hud& hud);
    void refresh() override;

    ProbeMap* map = nullptr;
    ColumnList* list = nullptr;

protected:
    void update(double delta) override;

private:
    using Site = SiteManager::Site;

    void _build_side(Column& side);
    void _add_list(Column& side);
    void _add_probe_buttons(Column& side);
    void _add_analysis(Column& side);
    void _fill_list();
    void _fill_row(ListRow& row, const SiteManager::ScanRow& found);
    void _update_status();
    Site _selected() const; // null without one in this system
    bool _may_warp(const Site& site) const;
    void _warp_to(const SiteRecord& site);
    void _center_on_signal();
    void _activate();
    void _menu();

    SiteManager* _sites;
    Label* _status = nullptr;
    Label* _range = nullptr;
    Button* _launch = nullptr;
    Button* _center = nullptr;
    Button* _analyze = nullptr;
    Button* _warp = nullptr;
    ProgressBar* _progress = nullptr;
    bool _filling = false; // selections made now aren't the player's
};

} // namespace kt
