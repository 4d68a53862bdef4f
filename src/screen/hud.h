#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/ui/control.h"

namespace kt {

class Brackets;
class ColorRect;
class ColumnList;
class CombatFX;
class CombatLog;
class ContextMenu;
class DevConsole;
class DPSMeter;
class Feed;
class InfoPage;
class InfoWindow;
class Label;
class LocalList;
class LocationPanel;
class Overview;
class OverviewFilters;
class Places;
class RaidBanner;
class RaidFrame;
class SelectedPanel;
class SelfEffects;
class ShipPanel;
class SpaceGame;
class SpaceObject;
class StationInterior;
class TacticalOverlay;
class TargetStrip;
class Task;
class Window;
class WindowBar;
class WindowLayout;
struct WindowRow;
struct WrittenPage;

// Who lies on whom in the HUD, from back to front. Whoever is raised comes to the front of its own layer. Menus and
// questions are popups and lie on all of these; a phone's sheets make way for them.
struct HudLayer {
    static constexpr int SPACE = -1, PANELS = 0, WINDOWS = 1, MESSAGES = 2, FADE = 3;
};

class Hud;
template <class Kind> std::unique_ptr<Window> make_window(Hud& hud); // in window.h

// Everything between space and the player's eyes: panels, windows, menus and messages, all of them its children. What
// the game tells its screen arrives in `_follow_game`.
class Hud : public Control {
public:
    explicit Hud(SpaceGame& game);
    ~Hud() override;
    static Hud* instance; // null outside a running game, and in one that nobody looks at

    SpaceGame* const game;
    const bool on_phone; // small, upright and in a thumb's reach; all that stands in it asks here

    // ---- panels that are always there
    Brackets* brackets = nullptr;
    CombatFX* combat_fx = nullptr;
    LocationPanel* location = nullptr;
    SelectedPanel* selection = nullptr;
    Overview* overview = nullptr;
    ColumnList* overview_list = nullptr; // its rows in order, each with its `object`
    OverviewFilters* overview_filters = nullptr;
    TargetStrip* target_strip = nullptr;
    ShipPanel* ship_panel = nullptr;
    SelfEffects* self_effects = nullptr;
    Feed* feed = nullptr;
    Label* status_label = nullptr; // "WARP DRIVE ACTIVE"
    ColorRect* fade_rect = nullptr; // the curtain before everything
    LocalList* local = nullptr;
    RaidFrame* raid_frame = nullptr;
    RaidBanner* raid_banner = nullptr;
    std::vector<Control*> hud_panels; // around the view; most are hidden from who walks through a station

    // ---- nodes that show the game, too, each behind the part of the game that it follows (whole_game.cpp)
    DevConsole* console = nullptr;
    TacticalOverlay* tactical = nullptr;
    DPSMeter* dps_meter = nullptr;
    CombatLog* combat_log = nullptr;
    StationInterior* interior = nullptr;

    // ---- windows (hud_windows.cpp): `hud.window<Wallet>().open()`
    WindowLayout* window_layout = nullptr; // gives them their places
    Places* places = nullptr; // where the player put them instead
    WindowBar* window_bar = nullptr;

    // Made when somebody first asks for it.
    template <class Kind> Kind& window() { return static_cast<Kind&>(_window_made_by(&make_window<Kind>)); }
    Window& window(const WindowRow& row); // of window_list.cpp
    // Null while nobody has asked for it.
    template <class Kind> Kind* made() const { return static_cast<Kind*>(_made(&make_window<Kind>)); }
    Window* made(const WindowRow& row) const;
    template <class Kind> Kind* opened() const { return static_cast<Kind*>(_opened(&make_window<Kind>)); } // or null
    void toggle_window(const WindowRow& row); // or the panel that this row switches on and off
    const std::vector<Window*>& windows() const { return _windows; } // all that were made
    std::vector<Window*> open_windows() const; // those that are shown, the frontmost first
    void refresh_windows(); // those that are open; done several times a second

    // ---- what a right click offers: object_menus.h, ship_menus.h and their like fill and open it
    ContextMenu* menu = nullptr;

    // ---- SHOW INFO (hud_info.cpp)
    InfoPage info_page(); // an empty page to write, which opens itself when it is done
    void show_page(WrittenPage page); // in the window that shows it already, or else in another one
    WrittenPage read_page(const std::function<void()>& write); // what `write` would have opened, if anything
    void info_close(InfoWindow& page);
    const std::vector<Ref<InfoWindow>>& info_windows() const { return _info_wins; } // the one shown last is the last

    // ---- the station and windows by name (hud_services.cpp)
    void open_service(std::string_view name); // by its name in the window bar; nothing where that doesn't list it
    // Its window, on docking and undocking. `StationInterior` takes it away again from who walks.
    void show_station(bool on);
    void refresh_station(); // its panel and open services, after every change there
    void refresh_inventory();
    void refresh_ship_trees();
    bool close_windows(); // whether any was open

    // ---- objects in space (hud_objects.cpp)
    Color obj_color(const SpaceObject& object);
    bool is_enemy(const SpaceObject& object);
    SpaceObject* pick(const Vec2& at); // what is drawn there

    // Black over everything, to this opacity; `co_await` waits for its end. The next fade ends this one.
    Tween fade(double alpha, double seconds);

protected:
    void ready() override;
    void update(double delta) override;

private:
    void _follow_game();

    InfoWindow& _add_info_window();
    Task _info_cascade(Ref<InfoWindow> window, Ref<InfoWindow> previous);

    using MakeWindow = std::unique_ptr<Window> (*)(Hud& hud);
    Window& _window_made_by(MakeWindow make);
    Window& _add_window(std::unique_ptr<Window> made, const WindowRow& row, const std::string& key);
    Window* _opened(MakeWindow make) const;
    Window* _made(MakeWindow make) const; // null while nobody has asked for it
    std::vector<Window*> _windows; // all that were made

    Tween _fade;
    std::vector<Ref<InfoWindow>> _info_wins;
    WrittenPage* _page_read = nullptr; // takes the next page, while somebody reads it
    double _refresh_in = 0; // seconds until the slow part of `update`
};

} // namespace kt
