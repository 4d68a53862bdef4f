/*
 * Turns typed lines into calls of registered commands and gives those commands the helpers they
 * share: colored answers, amounts, hull pools and spawned ships. The first word of a line, lowered
 * and freed of aliases, picks the command, and the rest become its arguments. Answers pass through
 * one function that sends markup to the log and bare text to standard output. The window and the
 * menu are made on entering the scene, so nothing may toggle the console or ask whether it is open
 * before that.
 */
#include "screen/dev/dev_console.h"

#include <cmath>
#include <cstdio>
#include <limits>
#include <nlohmann/json.hpp>

#include "engine/base/settings.h"
#include "engine/base/text.h"
#include "engine/ui/rich_text.h"
#include "game/game.h"
#include "game/pirates.h"
#include "game/save_file.h"
#include "screen/dev/console_window.h"
#include "screen/dev/dev_menu.h"
#include "screen/dev/typed_words.h"
#include "sim/ship.h"

namespace kt {

DevConsole::DevConsole(Hud& hud) : ScreenPart(hud) {
    _dev_mode = Settings("dev.cfg").flag("dev", "dev_mode", false);
    _register();
    set_updating();
}

void DevConsole::ready() {
    window = &add<ConsoleWindow>(*this, hud);
    dev_menu = &add<DevMenu>(*this);
    // For whoever opens it: the terminal of a player gets no greeting.
    printed(strf("[color=%s][b]Kestrune dev console[/b][/color]  type [b]help[/b] for commands", C_HEAD));
}

void DevConsole::toggle() { window->toggle(); }
bool DevConsole::is_open() const { return window->is_open(); }

void DevConsole::set_dev_mode(bool on) {
    _dev_mode = on;
    Settings file("dev.cfg");
    file.set("dev", "dev_mode", on);
    file.save();
}

// Others may make the ship invulnerable, too: it is made vulnerable only once, when this ends.
void DevConsole::update(double) {
    // God mode writes the flag again at each update, so a ship the player changes into gets it
    // too. `_was_god` allows one more write, of false, after the mode goes off.
    if (game.player && (god || _was_god)) game.player->invulnerable = god;
    _was_god = god;
}

// ---- the registry

std::string_view DevConsole::resolved(std::string_view name) {
    const auto alias = std::ranges::find(ALIASES, name, &Alias::name);
    return alias == std::end(ALIASES) ? name : alias->command;
}

void DevConsole::add_command(std::string_view name, std::function<void(Args)> run, std::string_view usage,
                             std::string_view description) {
    // The name must come in lower case: `run` lowers what was typed before it searches here, so a
    // name with a capital would never be found.
    commands[std::string(name)] = {std::move(run), std::string(usage), std::string(description)};
}

void DevConsole::run(std::string_view line) {
    std::vector<std::string> words = split(line, " ");
    // Repeated spaces would otherwise become empty arguments. A line of nothing but spaces ends
    // here without an answer.
    std::erase(words, "");
    if (words.empty()) return;
    // A name without an alias comes back as a view of the lowered word, which lives only until
    // this statement ends, hence the copy.
    const std::string name(resolved(to_lower(words.front())));
    const auto found = commands.find(name);
    if (found == commands.end())
        return print_error(strf("Unknown command '%s'. Type help for the list.", RichText::escape(name)));
    game.save_file.update(); // whoever is changed is played, also while the game still asks for a character
    const auto command = found->second.run; // which may replace itself
    // The arguments are a view into `words`, so a command that needs them after it returns must
    // copy them.
    command(Args(words).subspan(1));
}

void DevConsole::menu_run(std::string_view line) {
    // Escaped, so that brackets in the line show up as typed instead of acting as markup.
    print(strf("[color=%s]> %s[/color]", C_DIM, RichText::escape(line)));
    run(line);
}

// ---- answers

static std::string without_tags(std::string_view markup) {
    std::string text;
    for (size_t at = 0; at < markup.size(); ++at) {
        if (markup[at] != '[') {
            text += markup[at];
            continue;
        }
        // Whatever stands between brackets goes, except that "[lb]" is an escaped bracket:
        // "[b]x[/b] [lb]1]" becomes "x [1]". After a bracket that is never closed, the rest of the
        // text is dropped.
        const size_t end = markup.find(']', at);
        const std::string_view tag = markup.substr(at, end - at + 1);
        if (tag == "[lb]") text += '[';
        if (end == std::string_view::npos) break;
        at = end;
    }
    return text;
}

void DevConsole::print(std::string_view line) {
    printed(line);
    std::puts(without_tags(line).c_str());
}

void DevConsole::print_ok(std::string_view line) { print(strf("[color=%s]%s[/color]", C_OK, line)); }
void DevConsole::print_error(std::string_view line) { print(strf("[color=%s]%s[/color]", C_ERR, line)); }

// ---- what commands share

long long DevConsole::parse_amount(std::string_view typed) {
    constexpr double MOST = 1e15; // sums of two stay whole numbers
    std::string text = to_lower(typed);
    std::erase_if(text, [](char c) { return c == ',' || c == '_'; });
    double factor = 1;
    if (!text.empty()) {
        const char unit = text.back();
        // One letter at the end scales the number: "1,500k" loses its comma and its k, and 1500
        // times 1000 is 1,500,000.
        factor = unit == 'k' ? 1e3 : unit == 'm' ? 1e6 : unit == 'b' ? 1e9 : 1;
        if (factor > 1) text.pop_back();
    }
    double amount = std::clamp(typed_number(text).value_or(0) * factor, -MOST, MOST);
    // 8.2 million is a whole number, though not quite as a product of doubles.
    constexpr double ERROR = 4 * std::numeric_limits<double>::epsilon();
    // The tolerance grows with the amount: about 7e-9 at 8.2 million, so that a real fraction such
    // as 1.5 stays one.
    if (const double whole = std::round(amount); std::abs(amount - whole) <= std::abs(amount) * ERROR) amount = whole;
    return to_int64(amount);
}

std::vector<std::string_view> DevConsole::faction_pool(std::string_view faction, std::string_view tier) {
    if (!tier.empty()) return GameData::faction_hulls(faction, tier);
    std::vector<std::string_view> pool;
    for (const std::string_view each : TIERS)
        if (each != "boss")
            for (const std::string_view hull : GameData::faction_hulls(faction, each)) pool.push_back(hull);
    return pool;
}

std::vector<std::string> DevConsole::spawn_at(std::span<const std::string_view> pool, int count, const Vec3& center,
                                              double ring, double spread) {
    std::vector<std::string> names;
    for (; count > 0; --count) {
        Ship& ship = game.pirates.add(dice().pick(pool));
        const Vec3 way = dice().flat_direction(0.2);
        // The ship's own radius is added so that its hull, not its center, keeps the distance.
        // With a ring of 600, a spread of 600 and a radius of 50 the factor lies between 650 and
        // 1,250. With neither ring nor spread, all ships of a call share one point.
        if (ring > 0 || spread > 0)
            ship.set_position(center + way * (ring + ship.radius + dice().range(0, spread)));
        else
            ship.set_position(center);
        names.push_back(ship.display_name);
    }
    return names;
}

} // namespace kt
