#include "game/people/capsuleers.h"

#include <algorithm>

#include "engine/base/json_record.h"
#include "engine/base/text.h"
#include "game/core/pilot_creator.h"
#include "game/core/pilot_names.h"
#include "game/game.h"
#include "game/ore_prices.h"
#include "game/people/capsuleer_ship.h"
#include "game/pilot.h"
#include "sim/space_object.h"

namespace kt {

static constexpr std::pair<std::string_view, int> HUBS[] = {
    {"Halcyon", 6}, {"Kessel", 4}, {"Thessaly", 4}, {"Cinder", 3}, {"Lyre", 2}, {"Orison", 2}, {"Rook's Rest", 2}};

Capsuleers::Capsuleers(SpaceGame& game) : Manager(game) { set_updating(); }

// ---- a new roster

static const std::vector<const SystemDef*>& station_systems() {
    static const std::vector<const SystemDef*> FOUND = [] {
        std::vector<const SystemDef*> found;
        for (const SystemDef& system : GameData::SYSTEMS)
            if (!system.stations.empty()) found.push_back(&system);
        return found;
    }();
    return FOUND;
}

static PilotRole draw_role(SecurityBand band, Random& random) {
    double weights[] = {0.3, 0.17, 0.28, 0.1, 0.15}, sum = 0;
    double& hunters = weights[static_cast<int>(PilotRole::HUNTER)];
    if (band == SecurityBand::HIGH) hunters = 0;
    if (band == SecurityBand::LAWLESS) hunters = 0.2;
    for (const double weight : weights) sum += weight;
    double rest = random.real() * sum;
    for (size_t i = 0; i < std::size(weights); ++i)
        if ((rest -= weights[i]) <= 0) return static_cast<PilotRole>(i);
    return PilotRole::RATTER;
}

std::string Capsuleers::_new_name(Random& random) const {
    while (true) {
        const std::string_view first = random.pick(PilotNames::FIRST);
        std::string name = strf("%s %s", first, random.pick(PilotNames::LAST));
        if (std::ranges::none_of(pilots, [&](const auto& other) { return other->name == name; })) return name;
    }
}

// Every number drawn here belongs to the game: the same people live in every new galaxy.
void Capsuleers::generate() {
    Random random(90210);
    std::map<SecurityBand, std::vector<const SystemDef*>> homes;
    for (const SystemDef* system : station_systems()) {
        const auto* hub = std::ranges::find(HUBS, system->id, [](const auto& entry) { return entry.first; });
        auto& list = homes[security_band(*system)];
        list.insert(list.end(), hub == std::end(HUBS) ? 1 : static_cast<size_t>(hub->second), system);
    }
    for (int id = 1; id <= COUNT; ++id) {
        auto pilot = std::make_unique<CapsuleerPilot>();
        pilot->id = id;
        pilot->name = _new_name(random);
        const double where = random.real();
        SecurityBand band = where < 0.55   ? SecurityBand::HIGH
                            : where < 0.85 ? SecurityBand::LOW
                                           : SecurityBand::LAWLESS;
        if (homes[band].empty()) band = SecurityBand::HIGH;
        pilot->home = pilot->system = random.pick(homes[band]);
        pilot->role = draw_role(band, random);
        const double luck = random.real();
        pilot->tier = std::min(3, static_cast<int>(luck * random.real() * 4) + (band != SecurityBand::HIGH));
        pilot->corp = &random.pick(CORPS.rows());
        pilot->t = random.range(2, 200);
        pilot->wallet = to_int64(random.range(0.5, 3) * static_cast<double>(CapsuleerPilot::TIER_VALUES[pilot->tier]));
        pilot->refit(random);
        pilots.push_back(std::move(pilot));
    }
    // Nobody finds them all at home.
    for (int round = 0; round < 240; ++round) {
        for (const auto& pilot : pilots) pass_time(*pilot, 2, false);
        game.ore_prices.relax(2);
    }
    initialized = true;
}

void Capsuleers::clear() {
    for (CapsuleerPilot* pilot : std::vector(_live)) despawn(*pilot);
    pilots.clear();
    game.ore_prices = {};
}

// ---- who is where

CapsuleerPilot* Capsuleers::find_pilot(int id) const {
    const auto found = std::ranges::lower_bound(pilots, id, {}, [](const auto& pilot) { return pilot->id; });
    return found != pilots.end() && (*found)->id == id ? found->get() : nullptr;
}

CapsuleerPilot* Capsuleers::pilot_of(const SpaceObject& object) const {
    const auto* ship = object.as<CapsuleerShip>();
    return ship ? find_pilot(ship->pilot_id) : nullptr;
}

std::vector<CapsuleerPilot*> Capsuleers::in_system(std::string_view system) const {
    std::vector<CapsuleerPilot*> found;
    for (const auto& pilot : pilots)
        if (pilot->state != CapsuleerState::DEAD && pilot->system->id == system) found.push_back(pilot.get());
    return found;
}

std::map<std::string, int, std::less<>> Capsuleers::counts_by_system() const {
    std::map<std::string, int, std::less<>> counts;
    for (const auto& pilot : pilots)
        if (pilot->state != CapsuleerState::DEAD) ++counts[std::string(pilot->system->id)];
    return counts;
}

std::string Capsuleers::trader_name(Random& random) const {
    if (pilots.empty()) return "";
    const CapsuleerPilot& pilot = *random.pick(pilots);
    return strf("[%s] %s", pilot.corp->id, pilot.name);
}

// ---- the save file

Json Capsuleers::to_save() const {
    Json list = Json::array();
    for (const auto& pilot : pilots) {
        Json route = Json::array();
        for (const SystemDef* system : pilot->route) route.push_back(system->id);
        list.push_back(json_record(
            "id", pilot->id, "name", pilot->name, "corp", pilot->corp->id, "role", text_of(pilot->role), "tier",
            pilot->tier, "home", pilot->home->id, "system", pilot->system->id, "state", text_of(pilot->state), "route",
            std::move(route), "next", text_of(pilot->next), "ore", pilot->ore ? pilot->ore->id : "", "wallet",
            pilot->wallet, "kills", pilot->kills, "losses", pilot->losses, "ship", pilot->ship->id, "t",
            std::round(pilot->t * 10) / 10, "cargo", to_int64(pilot->cargo)));
    }
    return {{"v", 1}, {"pilots", std::move(list)}, {"market", game.ore_prices.to_save()}};
}

void Capsuleers::from_save(const Json& saved) {
    clear();
    const Json& list = json_at(saved, "pilots");
    for (const Json& entry : json_list(saved, "pilots"))
        if (entry.is_object()) pilots.push_back(_pilot_from_save(entry));
    // Two of one id would share a ship.
    std::set<int> taken;
    int next = 1;
    for (const auto& pilot : pilots)
        if (pilot->id < 1 || !taken.insert(pilot->id).second) pilot->id = 0;
    for (const auto& pilot : pilots) {
        if (pilot->id) continue;
        while (taken.contains(next)) ++next;
        taken.insert(pilot->id = next);
    }
    std::ranges::sort(pilots, {}, [](const auto& pilot) { return pilot->id; });

    if (list.is_array()) game.ore_prices.from_save(json_at(saved, "market"));
    if (pilots.empty()) generate();
    initialized = true;
}

// Whatever is wrong with the record, somebody comes out of it.
std::unique_ptr<CapsuleerPilot> Capsuleers::_pilot_from_save(const Json& saved) const {
    static constexpr double LONGEST = 900; // seconds that any state lasts
    static constexpr long long RICHEST = 1'000'000'000'000'000;
    auto pilot = std::make_unique<CapsuleerPilot>();
    pilot->id = std::clamp(json_int(saved, "id"), 0, 1'000'000);
    pilot->name = PilotCreator::clean_name(json_text(saved, "name"));
    if (pilot->name.empty()) pilot->name = _new_name(dice());
    pilot->corp = CORPS.find(json_text(saved, "corp"));
    if (!pilot->corp) pilot->corp = &dice().pick(CORPS.rows());
    pilot->role = from_text<PilotRole>(json_text(saved, "role"));
    if (pilot->role == PilotRole::NONE) pilot->role = PilotRole::RATTER;
    pilot->tier = std::clamp(json_int(saved, "tier"), 0, 3);
    pilot->home = GameData::SYSTEMS.find(json_text(saved, "home"));
    if (!pilot->home || pilot->home->stations.empty()) pilot->home = station_systems().front();
    pilot->state = from_text<CapsuleerState>(json_text(saved, "state"));
    pilot->system = GameData::SYSTEMS.find(json_text(saved, "system"));
    if (!pilot->system) pilot->system = pilot->home, pilot->state = CapsuleerState::DOCKED;
    for (const Json& id : json_list(saved, "route"))
        if (const SystemDef* system = GameData::SYSTEMS.find(as_text(id))) pilot->route.push_back(system);
    pilot->next = from_text<PilotPlan>(json_text(saved, "next"));
    pilot->t = std::clamp(json_real(saved, "t", 10), 0.0, LONGEST);
    pilot->ore = GameData::ORES.find(json_text(saved, "ore"));
    pilot->wallet = std::clamp(json_int64(saved, "wallet"), 0LL, RICHEST);
    pilot->kills = std::max(0, json_int(saved, "kills"));
    pilot->losses = std::max(0, json_int(saved, "losses"));
    const bool lost =
        pilot->state == CapsuleerState::NONE || (pilot->state == CapsuleerState::TRAVEL && pilot->route.empty());
    if (lost) pilot->state = pilot->system->stations.empty() ? CapsuleerState::WORK : CapsuleerState::DOCKED;

    pilot->ship = GameData::SHIPS.find(json_text(saved, "ship"));
    if (pilot->ship && !pilot->ship->npc)
        pilot->equip();
    else
        pilot->refit(dice());
    pilot->cargo = std::clamp(json_real(saved, "cargo"), 0.0, pilot->hold);
    return pilot;
}

} // namespace kt
