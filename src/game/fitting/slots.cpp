/*
 * Matches modules to the slots of a hull. The layout from GameData and the fit run in parallel:
 * the same index means the same slot in both. The refusals put the same rules into words, and an
 * empty one means yes.
 */
#include "game/fitting/slots.h"

#include "data/data.h"
#include "engine/base/text.h"

namespace kt {

bool slot_takes(std::string_view hull, int slot, std::string_view module) {
    const std::vector<Slot> layout = GameData::slot_layout(hull);
    // The range is checked first, since layout[slot] relies on it.
    return slot >= 0 && slot < std::ssize(layout) && layout[slot] == GameData::module_slot(module) &&
           GameData::module_fits_hull(module, hull);
}

int fitted_count(const Fit& fit) {
    return static_cast<int>(std::ranges::count_if(fit, [](const std::string& id) { return !id.empty(); }));
}

int free_slot(std::string_view hull, const Fit& fit, std::string_view module) {
    const std::vector<Slot> layout = GameData::slot_layout(hull);
    // Stops at the shorter of the two lists, so a fit that doesn't match its layout is never read
    // past its end.
    for (size_t i = 0; i < std::min(layout.size(), fit.size()); ++i)
        if (fit[i].empty() && layout[i] == GameData::module_slot(module)) return static_cast<int>(i);
    return -1;
}

Refusal hull_refusal(std::string_view hull, std::string_view module) {
    if (GameData::module_fits_hull(module, hull)) return {};
    return strf("%s: %s", GameData::item_name(module), to_lower(GameData::fits_label(module)));
}

Refusal slot_refusal(std::string_view hull, const Fit& fit, std::string_view module) {
    // The hull is asked first: the player hears the reason that no free slot would mend.
    if (const Refusal no = hull_refusal(hull, module)) return no;
    if (free_slot(hull, fit, module) >= 0) return {};
    // Also reached when the hull has no slot of this type at all.
    const Slot type = GameData::module_slot(module);
    return strf("No free %s - unfit a %s module first", to_lower(GameData::SLOT_NAMES[type]), text_of(type));
}

} // namespace kt
