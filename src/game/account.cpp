/*
 * Keeps the balance and its journal in step. `credits` can be set from outside, so `_journaled`
 * remembers the last balance that the journal accounts for, and each payment first journals the
 * difference. Parts of one sell order are drawn together into a single entry for each clock hour.
 */
#include "game/account.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "engine/base/clock.h"
#include "engine/base/math.h"
#include "engine/base/text.h"

namespace kt {

static constexpr long long MOST_CREDITS = 1'000'000'000'000'000; // more is damage
static constexpr long long HOUR = 3600; // seconds

Refusal Account::refusal(long long cost) const {
    if (credits < cost) return {"Not enough credits", Refusal::MONEY};
    return {};
}

void Account::receive(long long amount, std::string_view what) {
    // This must come before the change. With 5000 journaled, `credits` set to 6000 and 200
    // received, the journal gets +1000 and then +200.
    note_adjustment();
    credits += amount;
    _note(amount, what);
}

void Account::receive(long long amount, const Sale& sale) {
    note_adjustment();
    credits += amount;
    const auto text = [&](long long units) { return strf("Sell order filled: %s x %s", thousands(units), sale.item); };
    const long long hour = to_int64(Clock::unix_time()) / HOUR;
    const auto earlier = std::ranges::find_if(journal, [&, known = text(sale.before)](const Entry& each) {
        if (each.time / HOUR != hour) return false;
        // A loaded entry has no order number, so it is known by its text: after 10 units sold
        // earlier, the line that names 10 of this item.
        return each.order ? each.order == sale.order : each.what == known; // from a save
    });
    long long units = sale.units;
    if (earlier != journal.end()) {
        amount += earlier->amount;
        units += earlier->order ? earlier->units : sale.before;
        journal.erase(earlier);
    }
    _note(amount, text(units));
    // `_note` adds no entry for an amount of 0, and the last one would then be some other entry.
    if (amount > 0) journal.back().order = sale.order, journal.back().units = units;
}

void Account::note_adjustment() {
    if (credits != _journaled) _note(credits - _journaled, "Adjustment");
}

// `credits` must already hold the new balance, as it is stored in the entry.
void Account::_note(long long amount, std::string_view what) {
    _journaled = credits;
    if (amount == 0) return;
    journal.push_back({to_int64(Clock::unix_time()), amount, credits, std::string(what)});
    if (std::ssize(journal) > MOST_ENTRIES) journal.erase(journal.begin(), journal.end() - MOST_ENTRIES);
}

void Account::to_save(Json& save) const {
    save["credits"] = credits;
    Json& entries = save["wallet_log"] = Json::array();
    for (const Entry& entry : journal)
        entries.push_back({{"t", entry.time}, {"amt", entry.amount}, {"bal", entry.balance}, {"what", entry.what}});
}

void Account::from_save(const Json& save) {
    *this = Account(std::clamp(json_int64(save, "credits", 5000), -MOST_CREDITS, MOST_CREDITS));
    for (const Json& entry : json_list(save, "wallet_log"))
        if (entry.is_object())
            journal.push_back(
                {json_int64(entry, "t"), json_int64(entry, "amt"), json_int64(entry, "bal"), json_text(entry, "what")});
}

} // namespace kt
