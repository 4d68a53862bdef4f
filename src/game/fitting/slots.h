#pragma once

#include <string>
#include <string_view>

#include "data/rows.h"
#include "sim/refusal.h"

// What fits where. A fit has one entry for each slot of its hull, "" for an empty one.
namespace kt {

bool slot_takes(std::string_view hull, int slot, std::string_view module);
int fitted_count(const Fit& fit);
int free_slot(std::string_view hull, const Fit& fit, std::string_view module); // the first; -1 when there is none

// Why the hull can't have that module.
Refusal hull_refusal(std::string_view hull, std::string_view module);
// The same for one more of them in this fit.
Refusal slot_refusal(std::string_view hull, const Fit& fit, std::string_view module);

} // namespace kt
