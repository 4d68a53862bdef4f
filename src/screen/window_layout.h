#pragma once

#include <map>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "engine/ui/control.h"
#include "screen/core/placement.h"

namespace kt {

class Hud;
class Task;

// Gives windows a place when they open, and keeps the HUD's own panels clear of each other. What the player moved stays
// where it was put.
class WindowLayout : public Node {
public:
    explicit WindowLayout(Hud& hud);

    // How the panel is anchored now is its home. Windows are placed when they are shown.
    void track(Control& panel, const std::string& key);
    void fit_hud(); // after a change of the HUD's own panels
    void relayout_open(); // every open window, in the order of their opening
    void on_resize(); // of the screen
    void reset(); // every panel back to its home
    Rect area_of(std::string_view key) const; // without a size while it isn't shown
    Vec2 size_for(const Control& window, std::string_view key) const; // until the player resizes it
    // Puts the upper edge of an anchored panel that far from its anchor.
    static void move_top(Control& panel, double top);
    // How far down a panel may reach: to the HUD's panel below it, or nearly to the bottom of the screen.
    double floor_below(const Control& panel) const;
    // A handheld with larger texts: panels take no more room in a fight than they must, or they hide it.
    bool is_low() const;
    // What the panels at both sides leave of the screen's width around its middle, down to that height.
    double free_width(double down_to) const;

private:
    using Windows = std::vector<const Control*>;

    Rect _bar_area() const;
    Rect _cards_area() const; // of locked targets, or of the first to come, unless the player has moved their strip
    Surroundings _free_area(const Control& window) const; // without obstacles
    Surroundings _surroundings(const Control& panel, const Windows& ignored) const;
    void _place(Control& panel, const std::string& key, const Windows& ignored = {});
    bool _is_left_alone(std::string_view key) const;
    void _on_shown(Control& panel, const std::string& key, bool on);
    Task _place_again(Ref<Control> panel, std::string key, int opening);
    void _check_fit(Control& panel, const std::string& key);
    struct Opening {
        Ref<Control> panel;
        int number; // counts up; 0 for the station's panel, which was there before all others
        bool in_space; // it was opened there, and the ship hasn't docked since
    };
    const Opening* _opening_of(const Control& panel) const; // null for one that the player had placed
    // Opened at a station, and still open in space.
    bool _came_along(const Control& window) const;
    Windows _opened_after(int opening) const;
    Task _after_reset();
    void _drop_below_info(std::string_view key);
    void _fit_feed();
    void _fit_overview();

    Hud& _hud;
    std::map<std::string, AnchorSpec, std::less<>> _home;
    std::set<std::string, std::less<>> _panels; // fixed ones: obstacles that are never placed
    std::set<std::string, std::less<>> _was_minimized;
    std::vector<Opening> _opened;
    int _openings = 0;
    std::vector<Ref<Control>> _checks; // due at the end of this frame
    bool _busy = false; // sizes that change now are its own doing
    bool _fitting = false;
};

} // namespace kt
