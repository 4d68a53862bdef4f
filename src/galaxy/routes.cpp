/*
 * Answers questions about routes from breadth-first searches, one from each system, all made at
 * the first question and kept. Each search records the jumps to every system, the step before it
 * and the order of discovery; `find`, `jumps` and `outward` each read one of these or two. Systems
 * are handled by their row number, so the table must not change once the searches exist.
 */
#include "galaxy/routes.h"

#include <algorithm>
#include <cstdint>

#include "data/data.h"

namespace kt {

namespace {

// What one search from a system finds. Systems are numbered as in their table.
struct Search {
    static constexpr int16_t NONE = -1;
    std::vector<int16_t> jumps; // to each system
    std::vector<int16_t> previous; // the system before it on the route
    std::vector<const SystemDef*> order;
};

Search search(int from) {
    const auto& systems = GameData::SYSTEMS.rows();
    const std::vector<int16_t> none(systems.size(), Search::NONE);
    Search found{none, none, {}};
    found.order.reserve(systems.size()); // the search walks this list while it grows
    found.jumps[from] = 0;
    found.order.push_back(&systems[from]);
    // `order` is also the queue. Systems enter it by rising number of jumps, so the first way
    // found to a system is a shortest one.
    for (size_t i = 0; i < found.order.size(); ++i) {
        const int at = static_cast<int>(found.order[i] - systems.data());
        for (const std::string_view link : found.order[i]->links) {
            const int next = GameData::SYSTEMS.index_of(link);
            // Skips links to unknown systems and systems already met; the start has 0 jumps and so
            // is never entered again.
            if (next < 0 || found.jumps[next] >= 0) continue;
            found.jumps[next] = static_cast<int16_t>(found.jumps[at] + 1);
            found.previous[next] = static_cast<int16_t>(at);
            found.order.push_back(&systems[next]);
        }
    }
    return found;
}

const Search* searched(std::string_view from) {
    static const auto ALL = [] {
        std::vector<Search> all;
        for (int i = 0; i < GameData::SYSTEMS.size(); ++i) all.push_back(search(i));
        return all;
    }();
    const int number = GameData::SYSTEMS.index_of(from);
    return number < 0 ? nullptr : &ALL[number];
}

} // namespace

std::vector<std::string_view> Routes::find(std::string_view from, std::string_view to) {
    const Search* found = searched(from);
    int at = GameData::SYSTEMS.index_of(to);
    if (!found || at < 0 || found->jumps[at] < 0) return {};
    // Two jumps make three places, filled from the end: `to`, the one between, `from`. The start's
    // `previous` is NONE, but the loop ends before that is used as an index.
    std::vector<std::string_view> route(found->jumps[at] + 1);
    for (auto place = route.rbegin(); place != route.rend(); ++place) {
        *place = GameData::SYSTEMS.rows()[at].id;
        at = found->previous[at];
    }
    return route;
}

int Routes::jumps(std::string_view from, std::string_view to) {
    const Search* found = searched(from);
    const int target = GameData::SYSTEMS.index_of(to);
    return found && target >= 0 ? found->jumps[target] : -1;
}

std::span<const SystemDef* const> Routes::outward(std::string_view from) {
    const Search* found = searched(from);
    return found ? std::span<const SystemDef* const>(found->order) : std::span<const SystemDef* const>();
}

// `outward` goes by rising distance, so the first match with a station is the nearest such one,
// and may be `from` itself. Without any station the nearest system of the region is taken.
const SystemDef* Routes::nearest_in_region(std::string_view region, std::string_view from) {
    const SystemDef* any = nullptr;
    for (const SystemDef* system : outward(from)) {
        if (system->region != region) continue;
        if (!system->stations.empty()) return system;
        if (!any) any = system;
    }
    if (any) return any;
    // Reached when no way leads into the region or `from` is unknown; the first row of the region
    // then serves.
    const auto first = std::ranges::find(GameData::SYSTEMS, region, &SystemDef::region);
    return first == GameData::SYSTEMS.end() ? nullptr : &*first;
}

} // namespace kt
