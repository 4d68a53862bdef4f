#pragma once

#include <functional>

#include "windows/compare_entry.h"
#include "windows/comparison.h"
#include "windows/info_window.h"

namespace kt {

// A page of SHOW INFO that nobody sees: it has no controls, and keeps what is written as a list of rows.
class InfoCapture : public InfoWindow {
public:
    explicit InfoCapture(Hud& hud);

    // What `show` would have shown; nothing opens.
    CompareEntry probe(const std::function<void()>& show);
    // Opens its page on any window.
    static void show(InfoWindow& page, const CompareEntry& entry);
    // The page of an entry. Without a title when there is none any more: the ship is sold, say.
    InfoSheet capture(const CompareEntry& entry);

    void show_item(std::string_view id) override;
    void _hull(std::string_view hull, const FlightEntry* owned, Ship* live) override;

    void _begin() override;
    void _section(std::string_view heading) override;
    void _text(std::string_view paragraph) override;
    void _t(int columns, std::initializer_list<std::string_view> heads) override;
    void _kv_cells(std::span<const std::string> cells) override;
    void _end() override {}
    void _open(std::string_view title, std::string_view subtitle, std::string_view icon) override;
    void _srow(std::string_view label, double base, double effective, std::string_view format, std::string_view ship,
               bool lower_is_better) override;
    void _srow_dist(std::string_view label, double base, double effective, std::string_view ship) override;
    void _row3n(std::string_view label, double base, double effective) override;

private:
    void _ore(const OreDef& ore, const Asteroid* rock) override;
    void _drone(const DroneDef& drone, const Ship* live) override;
    void _add_row(std::string_view label, std::string_view base, std::string_view effective = "");

    bool _probing = false;
    CompareEntry _found; // by the probe under way
    InfoSheet _sheet;
    std::string _heading; // of the section under way
    std::vector<std::string> _heads; // of the open table
    int _columns = 0;
    struct Numbers { // of the row that is written next
        std::optional<double> base, effective;
        std::optional<bool> lower_is_better;
    };
    Numbers _numbers;
};

} // namespace kt
