#pragma once

#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "data/rows.h"
#include "engine/base/text.h"

namespace kt {

class SpaceGame;

// What a row of the market is about. Stations sell all up to KIT and only buy all up to LOOT; the rest the player has.
enum class ListingKind : uint8_t { SHIP, MODULE, DRONE, AMMO, BP, KIT, ORE, MATERIAL, LOOT, OWN_ORE, OWN_ITEM, NONE };
template <> struct Words<ListingKind> {
    static constexpr std::string_view LIST[] = {"ship", "module",   "drone", "ammo",    "bp",      "kit",
                                                "ore",  "material", "loot",  "own_ore", "own_item"};
};

// Only a station trades. At one of the player's own structures the market lists what lies there.
enum class MarketPlace { VIEW, STRUCTURE, STATION };

struct MarketEntry {
    ListingKind kind = ListingKind::NONE;
    std::string id, name;
    long long price = 0; // credits; of all that the player has, where it is theirs
    FixedList<int, 7> categories; // by their places in the list
    std::string words; // what a search looks through; written by the first one

    bool sold() const { return kind <= ListingKind::KIT; }
    bool owned() const { return kind >= ListingKind::OWN_ORE; }
};

// A node of the category tree. Its key begins with those of all above it: "module/high/weapon".
struct MarketCategory {
    std::string key, label;
    int above = -1; // the place of its parent; below 0 at the top
    int count = 0; // of entries that pass the filter
};

// What the player is looking for. Choices count from 0, which leaves everything in.
struct MarketFilter {
    std::string search;
    int least = 0, most = 0; // among the price steps
    int tech = 0, size = 0, sort = 0;
    bool fits = false; // the flown hull

    bool any() const; // whether it leaves anything out; the sort doesn't
};

// All that a market lists, and in which categories.
class MarketList {
public:
    static constexpr std::string_view SORTS[] = {"Default order", "Name", "Price: low to high", "Price: high to low"};
    static constexpr std::string_view TECHS[] = {"Any tech", "Tech I", "Tech II", "Regional speciality"};
    static constexpr long long PRICE_STEPS[] = {0,         1'000,      10'000,      100'000,
                                                1'000'000, 10'000'000, 100'000'000, 1'000'000'000};

    void collect(const SpaceGame& game, MarketPlace place);
    // Counts anew what passes in each category, and returns what passes in this one. The entries stay until the next
    // `collect`.
    std::vector<const MarketEntry*> filter(const SpaceGame& game, const MarketFilter& by, std::string_view category);

    MarketPlace place() const { return _place; }
    std::string_view region() const { return _region; }
    const std::vector<MarketCategory>& categories() const { return _categories; } // parents come first
    int find(std::string_view key) const; // below 0 when there is none
    std::string path(std::string_view key) const; // "Modules › High slots"; "" when there is none
    std::string signature() const; // another one when the tree is another

private:
    // market_collect.cpp
    int _category(int above, std::string_view part, std::string_view label);
    void _add(ListingKind kind, std::string_view id, std::string_view name, long long price,
              const FixedList<int, 7>& categories);
    void _collect_own(const SpaceGame& game);
    void _collect_market(std::string_view region, MarketPlace place); // which stays the same there
    void _collect_hulls();
    void _collect_modules();
    void _collect_drones_and_charges();
    void _collect_blueprints_and_kits();
    void _collect_goods();
    void _drop_single_children(std::string_view prefix, std::vector<bool>& dropped) const;
    void _tidy();

    MarketPlace _place = MarketPlace::VIEW;
    std::string_view _region;
    std::vector<MarketEntry> _own, _market;
    std::vector<MarketCategory> _categories;
    int _all = 0; // the place of "all"
    std::unordered_map<std::string, int, TextHash, std::equal_to<>> _places; // of categories, by key
};

} // namespace kt
