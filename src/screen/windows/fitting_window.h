#pragma once

#include <array>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "data/rows.h"
#include "game/fitting/workbench.h"
#include "game/stores.h"
#include "screen/core/window.h"

namespace kt {

class AutofitDialog;
class Button;
class Flow;
class Label;
class Panel;
class Scroll;
class StatList;
class TabBar;

// The fitting screen: what lies ready to be fitted, the slots on a ring around the hull, and what the fit makes of it.
// One hull is edited: the flown ship or, on a supercarrier, a frigate of its flight. In space everything can be seen and
// nothing changed.
//
// Sources by theme: fitting_window (the three columns), fitting_browser, fitting_ring, fitting_drags, fitting_menus,
// fitting_drones, fitting_flights. The figures come from `fit_sheet.h`.
class FittingWindow : public Window {
public:
    explicit FittingWindow(Hud& hud);
    void refresh() override;

    // ---- the edited hull (fitting_flights.cpp)
    bool editing_flight() const;
    void edit_flight(int slot); // the frigate there goes on the ring; -1 brings the carrier back
    Workbench bench() const; // on which it lies
    std::string cur_label() const; // "Settler #7"
    void autofit_open();

    // ---- modules in the player's hand (fitting_drags.cpp)
    void fit_from(Store from, std::string id, int slot = -1); // -1: the first free one; also a drone
    bool can_fit_here(int slot, Drag& drag) const;
    void drop_on_slot(int slot, Drag& drag);
    bool can_fit_anywhere(Drag& drag) const; // between the slots
    void drop_on_ring(Drag& drag);
    std::unique_ptr<Drag> drag_slot(int slot) const; // null for an empty one
    Slot drag_type = Slot::NONE; // of the module that is being dragged, wherever it comes from

    // ---- drones (fitting_drones.cpp)
    void load_drone(Store from, std::string id, long long count);
    void unload_drone(std::string id, long long count, Store to = Store::HANGAR);

    // ---- menus (fitting_menus.cpp)
    void slot_menu(int slot);
    void row_menu(Store store, const std::string& id);
    void ship_menu();
    void drone_menu(const std::string& id); // "": of the bay

    std::string slot_tooltip(int slot) const;

protected:
    void ready() override;

private:
    class DroneChip;
    class FitSlot;
    class ModRow;
    class StackTile;
    class Wheel;
    enum Filter { ALL, HIGH, MID, LOW, DRONES };
    // A stack in the browser: a module or a drone that could be fitted.
    struct Ware {
        std::string id;
        long long count;
        bool operator==(const Ware&) const = default;
    };

    // ---- the columns (fitting_window.cpp)
    void _build_browser(Node& parent);
    void _build_center(Node& parent);
    void _build_stats(Node& parent);
    void _fill_texts();

    // ---- the browser (fitting_browser.cpp)
    Store _source() const; // whose goods it lists
    static std::optional<Filter> _filter_of(std::string_view id);
    std::vector<Ware> _wares() const; // in the order of the list
    void _fill_browser();
    bool _takes_back(Drag& drag) const;
    void _take_back(Drag& drag);

    // ---- drones and flights
    void _build_drone_bay(Column& column);
    void _fill_drone_bay();
    bool _is_drone_drag(Drag& drag) const;
    void _drop_drone(Drag& drag);
    void _fill_flight_bar();
    void _load_menu(int slot);
    void _slot_flight_menu(int slot);
    void _show_info(); // of the edited hull

    void _drag_began(Drag& drag);
    void _drag_ended(Drag& drag, DragEnd end);

    int _flight_edit = -1; // the flight slot whose frigate is edited
    Filter _filter = ALL;
    AutofitDialog* _autofit = nullptr; // made on first use

    TabBar* _src_tabs;
    std::array<Button*, DRONES + 1> _filter_btns;
    Scroll* _browser;
    Column* _list;
    Store _listed = Store::NONE; // whose goods the rows are
    Label* _empty; // what the browser says without a row
    std::vector<ModRow*> _rows;
    Label* _hint;

    Label* _title;
    Label* _slots;
    Label* _bonuses;
    Flow* _flight_bar;
    Wheel* _wheel;
    Panel* _bay;
    Label* _bay_title;
    Flow* _chips;

    StatList* _stats;
    Column* _groups; // only the flown ship has weapon groups
};

} // namespace kt
