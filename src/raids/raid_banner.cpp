/*
 * Gives the banner two labels of its own as it is built, ready for a line and a smaller one.
 */
#include "raids/raid_banner.h"

#include "engine/ui/label.h"

namespace kt {

RaidBanner::RaidBanner() : line(add<Label>()), sub_line(add<Label>()) {}
void RaidBanner::show(std::string_view, std::string_view, const Color&, double) {}
void RaidBanner::hide() {}
void RaidBanner::update(double) {}

} // namespace kt
