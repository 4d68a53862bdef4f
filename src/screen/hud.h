#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/json.h"
#include "engine/base/ordered_map.h"
#include "engine/ui/control.h"
#include "game/core/message_colors.h"

namespace kt {

class Brackets;
class Column;
class ColumnList;
class ColorRect;
class CombatFX;
class CombatLog;
class ContextMenu;
class DevConsole;
class DPSMeter;
class InfoPage;
class InfoWindow;
class Label;
class LocalList;
class LocationPanel;
class Overview;
class OverviewFilters;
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

// Where the player put a window. Without a size it is as large as it was made.
struct LayoutEntry {
    Vec2 at{0};
    std::optional<Vec2> size;
};

// Who lies on whom in the HUD, from back to front. Whoever is raised comes before its own layer and no other. Menus and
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

    // ---- panels that are always there, made in this order
    Brackets* brackets = nullptr;
    CombatFX* combat_fx = nullptr;
    LocationPanel* location = nullptr;
    SelectedPanel* selection = nullptr;
    Overview* overview = nullptr;
    ColumnList* overview_tree = nullptr; // its rows in order, each with its `object`
    OverviewFilters* overview_filters = nullptr;
    TargetStrip* target_strip = nullptr;
    ShipPanel* ship_panel = nullptr;
    SelfEffects* self_effects = nullptr;
    Column* feed = nullptr; // of messages, the newest line last
    Label* status_label = nullptr; // "WARP DRIVE ACTIVE"
    ColorRect* fade_rect = nullptr; // the curtain before everything
    LocalList* local = nullptr;
    std::vector<Control*> hud_panels; // that a walk through the station hides

    // ---- what else shows the game, made in `whole_game`
    DevConsole* console = nullptr;
    TacticalOverlay* tactical = nullptr;
    DPSMeter* dps_meter = nullptr;
    CombatLog* combat_log = nullptr;
    StationInterior* interior = nullptr;
    RaidFrame* raid_frame = nullptr;
    RaidBanner* raid_banner = nullptr;

    // ---- windows (hud_windows.cpp): `hud.window<Wallet>().open()`
    WindowLayout* window_layout = nullptr; // gives them their places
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

    // ---- what the player moves and resizes (hud_windows.cpp)
    // How the panel is anchored now is its home; a window is hidden now. Its place is remembered by the key.
    void make_draggable(Control& panel, std::string_view key);
    void forget_draggable(std::string_view key, const Control& panel); // unless the key is another's by now
    OrderedMap<std::string, Ref<Control>> draggables; // by key
    static void detach_anchors(Control& panel); // it stays where it is, measured from the top left corner
    static void clamp_on_screen(Control& panel);

    std::optional<LayoutEntry> placed(std::string_view key) const; // by the player
    void put_in_place(std::string_view key); // where the player has placed it, or as near as it fits
    void forget_place(std::string_view key);
    void reset_layout();
    bool layout_loaded() const { return _layout != nullptr; } // two frames after the start
    bool is_dragged(const Control& panel) const { return _grip.panel == &panel; }

    ContextMenu* menu = nullptr; // what a right click offers; ready ones are opened by *_menus.h

    // ---- SHOW INFO (hud_info.cpp)
    InfoPage info_page(); // an empty page to write, which opens itself when it is done
    void show_page(WrittenPage page); // in the window that shows it already, or else in another one
    WrittenPage read_page(const std::function<void()>& write); // what `write` would have opened, if anything
    void info_close(InfoWindow& page);
    const std::vector<Ref<InfoWindow>>& info_windows() const { return _info_wins; } // the one shown last is the last

    // ---- the station and windows by name (hud_services.cpp)
    void open_service(std::string_view name); // by its name in the window bar; nothing where that doesn't list it
    void show_station(bool on); // on docking and undocking
    void refresh_station(); // its panel and open services, after every change there
    void refresh_inventory();
    void refresh_ship_trees();
    bool close_windows(); // whether any was open

    // ---- objects in space (hud_objects.cpp)
    Color obj_color(const SpaceObject& object);
    bool is_enemy(const SpaceObject& object);
    SpaceObject* pick(const Vec2& at); // what is drawn there

    // ---- each frame (hud.cpp)
    // Black over everything, to this opacity; `co_await` waits for its end. The next fade ends this one.
    Tween fade(double alpha, double seconds);
    void refresh_overview(); // done several times a second
    // Texts that change all the time.
    void update_info();
    void update_selected();
    void update_targets();

protected:
    void ready() override;
    void update(double delta) override;

private:
    void _follow_game();

    // ---- messages (hud_feed.cpp)
    void _build_feed();
    // A line in the feed. It may hold "{@action}" and "{#glyph}" for pictures of keys; only then is the rest markup.
    void _show_message(std::string_view text, const Color& color);
    Control& _msg_rich(std::string_view text);
    void _wrap_long_lines();
    void _trim_feed();
    void _hide_old_lines(double delta);
    double _news_age = 0; // seconds since the newest line was said first, or refused something

    // The window that the player holds, by its face or by its edges: -1 left or top, 1 right or bottom.
    struct Grip {
        Ref<Control> panel;
        std::string key;
        int edge_x = 0, edge_y = 0;
        Vec2 at{0}; // where on the window it was taken
        bool moved = false;
        bool resizes() const { return edge_x || edge_y; }
    };
    void _on_panel_input(Control& panel, const std::string& key, InputEvent& event);
    void _let_go();
    void _store_place(const Control& panel, const std::string& key, bool sized);
    Task _load_layout();

    InfoWindow& _add_info_window();
    Task _info_cascade(Ref<InfoWindow> window, Ref<InfoWindow> previous);

    using MakeWindow = std::unique_ptr<Window> (*)(Hud& hud);
    Window& _window_made_by(MakeWindow make);
    Window& _add_window(std::unique_ptr<Window> made, const WindowRow& row, const std::string& key);
    Window* _opened(MakeWindow make) const;
    Window* _made(MakeWindow make) const; // null while nobody has asked for it
    std::vector<Window*> _windows; // all that were made

    Tween _fade;
    Grip _grip;
    std::unique_ptr<Json> _layout; // the file "ui_layout.json": also what this version can't use
    std::vector<Ref<InfoWindow>> _info_wins;
    WrittenPage* _page_read = nullptr; // takes the next page, while somebody reads it
    double _refresh_in = 0; // seconds until the slow part of `update`
};

} // namespace kt
