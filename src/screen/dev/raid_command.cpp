/*
 * Adds a command to the developer console that looks up its first argument in a table of words and
 * hands the whole argument list to the handler found there. The handlers work directly on the live
 * raid state. Those that edit the progress maps by hand call changed() afterwards, while entering
 * and ending fights goes through the methods of the raids and of the running fight. The command
 * keeps references to both the console and the raids, so both must outlive it.
 */
#include "screen/dev/raid_command.h"

#include "engine/base/text.h"
#include "game/game.h"
#include "game/raids/raid_data.h"
#include "game/raids/raids.h"
#include "screen/dev/dev_console.h"

namespace kt {

namespace {

constexpr std::string_view USAGE = "raid <list|unlock|reset|start <id>|skip|win|next>",
                           NO_FIGHT = "No raid fight running";

void list(Raids& raids, DevConsole& console, DevConsole::Args) {
    for (const RaidDef& raid : RaidData::RAIDS) {
        // A raid without an entry in the map counts as cleared 0 times; find() avoids adding one
        // just by listing.
        const auto cleared = raids.cleared.find(raid.id);
        const Refusal locked = raids.open_refusal(raid.id);
        console.print(strf("%s: %s · cleared %d · %s", raid.id, raid.name,
                           cleared == raids.cleared.end() ? 0 : cleared->second, locked ? locked.text : "open"));
    }
}

void unlock(Raids& raids, DevConsole& console, DevConsole::Args) {
    // Raids already cleared keep their count: one cleared 4 times stays at 4, one without a clear
    // becomes 1.
    for (const std::string_view id : RaidData::RAIDS["hollow_sun"].after)
        if (!raids.is_cleared(id)) raids.cleared[std::string(id)] = 1;
    raids.changed();
    console.print_ok("The three raids count as cleared: the finale is open");
}

void reset(Raids& raids, DevConsole& console, DevConsole::Args) {
    raids.cleared.clear();
    raids.best.clear();
    raids.changed();
    console.print_ok("Raid progress cleared");
}

void start(Raids& raids, DevConsole& console, DevConsole::Args args) {
    // args[0] is the word "start" itself, so the id is args[1]. A missing id and an unknown one
    // both give null and end in the list of valid ids.
    const RaidDef* raid = args.size() > 1 ? RaidData::RAIDS.find(args[1]) : nullptr;
    if (!raid) {
        std::vector<std::string> ids;
        for (const RaidDef& known : RaidData::RAIDS) ids.emplace_back(known.id);
        return console.print_error(strf("raid start <%s>", joined(ids, "|")));
    }
    if (const Refusal why = raids.enter_refusal(raid->id)) return console.print_error(why.text);
    console.print_ok(strf("Entering %s", raid->name));
    raids.enter(std::string(raid->id));
}

void skip(Raids& raids, DevConsole& console, DevConsole::Args) {
    if (!raids.fight) return console.print_error(NO_FIGHT);
    raids.fight->dev_skip();
    console.print_ok(strf("Skipped ahead in %s", raids.fight->title()));
}

void win(Raids& raids, DevConsole& console, DevConsole::Args) {
    if (!raids.fight) return console.print_error(NO_FIGHT);
    raids.fight->dev_win();
    console.print_ok(strf("%s defeated", raids.fight->title()));
}

void next(Raids& raids, DevConsole& console, DevConsole::Args) {
    if (raids.state != RaidState::INTRO && raids.state != RaidState::INTERMISSION) return;
    raids.skip_countdown();
    console.print_ok("Next fight starting");
}

struct Word {
    std::string_view name;
    void (*run)(Raids& raids, DevConsole& console, DevConsole::Args args);
};
// USAGE spells out the same words by hand, so a new one has to be added in both places.
constexpr Word WORDS[] = {{"list", list}, {"unlock", unlock}, {"reset", reset}, {"start", start},
                          {"skip", skip}, {"win", win},       {"next", next}};

} // namespace

void add_raid_command(DevConsole& console, Raids& raids) {
    console.add_command(
        "raid",
        [&console, &raids](DevConsole::Args args) {
            // Typing the command alone runs "list", which then gets an empty argument list.
            const auto word = std::ranges::find(WORDS, args.empty() ? "list" : args[0], &Word::name);
            if (word == std::end(WORDS)) return console.print_error(USAGE);
            word->run(raids, console, args);
        },
        USAGE,
        "Raids: list progress, mark every raid cleared (unlock the finale), reset progress, start one here, kill the "
        "current boss phase, win the fight, skip the intermission");
}

} // namespace kt
