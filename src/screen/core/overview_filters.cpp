/*
 * Keeps the overview's tabs and the shown one in step with a settings file. `ready` loads them;
 * every edit here ends in `apply`, which saves first and then signals the change.
 */
#include "screen/core/overview_filters.h"

#include <nlohmann/json.hpp>

#include "engine/base/settings.h"

namespace kt {

static constexpr std::string_view FILE_NAME = "overview_filters.cfg", SECTION = "overview";
static constexpr int VERSION = 1;

void OverviewFilters::ready() {
    const Settings settings(FILE_NAME);
    tabs = OverviewTab::from_save(settings.get(SECTION, "tabs"));
    // `from_save` falls back to the defaults, so the upper bound is at least 0.
    current = std::clamp(to_int(settings.real(SECTION, "current", 0)), 0, static_cast<int>(tabs.size()) - 1);
}

void OverviewFilters::apply() {
    Settings settings(FILE_NAME);
    settings.set(SECTION, "version", VERSION);
    settings.set(SECTION, "tabs", OverviewTab::to_save(tabs));
    settings.set(SECTION, "current", current);
    settings.save();
    changed();
}

void OverviewFilters::swap_tabs(int tab, int other) {
    std::swap(tabs[tab], tabs[other]);
    if (current == tab)
        current = other;
    else if (current == other)
        current = tab;
    apply();
}

void OverviewFilters::remove_tab(int tab) {
    tabs.erase(tabs.begin() + tab);
    // With tab 2 shown, removing tab 0 makes it 1. Removing the shown tab shows its right
    // neighbour, or the left one if it was last.
    if (current > tab || current >= static_cast<int>(tabs.size())) current = std::max(0, current - 1);
    apply();
}

void OverviewFilters::reset() {
    tabs = OverviewTab::defaults();
    current = 0;
    apply();
}

} // namespace kt
