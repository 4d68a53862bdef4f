#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/base/json.h"
#include "sim/refusal.h"

namespace kt {

// The player's credits, and a journal of where they came from and went.
class Account {
public:
    struct Entry {
        long long time = 0; // Unix seconds
        long long amount = 0; // below 0 when it was paid
        long long balance = 0; // afterwards
        std::string what;
        long long order = 0, units = 0; // of a sell order: its number, and what it sold for this; not saved
    };
    struct Sale { // a part of a sell order
        long long order; // its number
        std::string_view item;
        long long units, before; // that were sold now, and by the same order earlier
    };
    static constexpr int MOST_ENTRIES = 300; // older ones are forgotten
    static constexpr long long DAY = 86400; // seconds for which income and expenses are summed up

    explicit Account(long long credits = 5000) : credits(credits), _journaled(credits) {}

    long long credits; // whoever sets them directly makes an "Adjustment" in the journal
    std::vector<Entry> journal; // the latest at the end

    Refusal refusal(long long cost) const; // when there are fewer credits
    // `what` is the line in the journal: "Repairs".
    void pay(long long amount, std::string_view what) { receive(-amount, what); }
    void receive(long long amount, std::string_view what);
    // An order that is sold bit by bit has one entry an hour. It moves to the end as it grows: every balance in the journal
    // is the one that there was.
    void receive(long long amount, const Sale& sale);
    void note_adjustment(); // journals what `credits` were set to since the last entry

    void to_save(Json& save) const; // among the keys of the whole game
    void from_save(const Json& save);

private:
    void _note(long long amount, std::string_view what);

    long long _journaled; // the balance that the journal knows
};

} // namespace kt
