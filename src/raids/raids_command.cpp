/*
 * Registers the console's "raid" command. Each of its words is a small function that gets all the
 * arguments, its own name first, and a map finds the one to run. The functions work straight on
 * the raids' progress and the running fight, and call `refresh` where they changed the progress.
 */
#include "core/game.h"
#include "devtools/dev_console.h"
#include "engine/base/text.h"
#include "raids/raid_data.h"
#include "raids/raids.h"

// The console's "raid".
namespace kt {

static constexpr std::string_view USAGE = "raid <list|unlock|reset|start <id>|skip|win|next>";

void Raids::_add_command() {
    DevConsole& console = *game.dev_console;
    const auto list = [this, &console](auto) {
        for (const RaidDef& raid : RaidData::RAIDS) {
            const std::string locked = locked_reason(raid.id);
            // `find` rather than `[]`, so that listing doesn't add raids to `cleared`.
            console._print(strf("%s: %s · cleared %d · %s", raid.id, raid.name,
                                cleared.contains(raid.id) ? cleared.find(raid.id)->second : 0,
                                locked.empty() ? "open" : locked));
        }
    };
    const auto unlock = [this, &console](auto) {
        // Raids cleared more than once keep their count; only 0 becomes 1. The finale itself,
        // "hollow_sun", is left out.
        for (const RaidDef& raid : RaidData::RAIDS)
            if (raid.id != "hollow_sun") cleared[std::string(raid.id)] = std::max(1, cleared[std::string(raid.id)]);
        refresh();
        console._ok("The three raids count as cleared: the finale is open");
    };
    const auto reset = [this, &console](auto) {
        cleared.clear();
        best.clear();
        refresh();
        console._ok("Raid progress cleared");
    };
    const auto start = [this, &console](DevConsole::Args args) {
        const std::string id = args.size() > 1 ? args[1] : "";
        // A missing id is empty and ends here too, with the ids to choose from.
        if (!RaidData::RAIDS.has(id)) {
            std::vector<std::string> ids;
            for (const RaidDef& raid : RaidData::RAIDS) ids.emplace_back(raid.id);
            return console._err(strf("raid start <%s>", joined(ids, "|")));
        }
        // Gives the reason against it, empty when the raid may be entered.
        if (const std::string why = can_enter(id); !why.empty()) return console._err(why);
        console._ok(strf("Entering %s", RaidData::RAIDS[id].name));
        enter(id);
    };
    const auto skip = [this, &console](auto) {
        if (!fight) return console._err("No raid fight running");
        fight->dev_skip();
        console._ok(strf("Skipped ahead in %s", fight->title()));
    };
    const auto win = [this, &console](auto) {
        if (!fight) return console._err("No raid fight running");
        fight->dev_win();
        console._ok(strf("%s defeated", fight->title()));
    };
    const auto next = [this, &console](auto) {
        // Only the intro and the intermission can be skipped; at other times the word does nothing
        // and prints nothing.
        if (state != RaidState::INTRO && state != RaidState::INTERMISSION) return;
        skip_countdown();
        console._ok("Next fight starting");
    };
    const std::map<std::string, std::function<void(DevConsole::Args)>, std::less<>> words{
        {"list", list}, {"unlock", unlock}, {"reset", reset}, {"start", start},
        {"skip", skip}, {"win", win},       {"next", next}};
    // Takes `words` by value, as the map is gone once `_add_command` returns. The functions in it
    // hold on to `this` and the console, so both have to outlive the command.
    console._cmd(
        "raid",
        [words, &console](DevConsole::Args args) {
            // "raid" alone lists.
            const auto word = words.find(args.empty() ? "list" : args[0]);
            if (word == words.end()) return console._err(USAGE);
            word->second(args);
        },
        USAGE,
        "Raids: list progress, mark every raid cleared (unlock the finale), reset progress, start one here, kill the "
        "current boss phase, win the fight, skip the intermission");
}

} // namespace kt
