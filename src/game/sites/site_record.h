#pragma once

#include <string>
#include <vector>

#include "engine/base/math.h"

namespace kt {

// A combat site of a star system, as it is saved.
struct SiteRecord {
    int uid = 0;
    std::string type; // a kind of `SiteData`
    std::string faction; // who is at home there
    std::vector<std::string> allies;
    bool hidden = false; // a signature
    bool scanned = false; // and it has been found
    int wave = 0; // waves beaten so far
    std::string sig; // by which probes call a signature: "ABC-042"
    Vec3 pos{0};
};

// What the last analysis found on a signature. Points lie in the plane of the system.
struct ScanResult {
    double strength = 0; // 0 to 1; only a full signal leads there
    Vec2 est{0}; // where it may be
    double unc = 0; // radius within which it is
};

} // namespace kt
