#pragma once

#include <functional>
#include <map>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/math.h"
#include "screen/core/screen_part.h"

namespace kt {

class ConsoleWindow;
class DevMenu;
class Hud;

// Runs command lines that cheat and look behind the scenes. Whatever a command has to say comes as lines of markup.
// Other parts of the game register commands of their own.
class DevConsole : public ScreenPart {
public:
    explicit DevConsole(Hud& hud);

    using Args = std::span<const std::string>; // what follows the command, as typed
    struct Command {
        std::function<void(Args)> run;
        std::string usage, description;
    };
    std::map<std::string, Command, std::less<>> commands; // by names in lower case

    struct Alias {
        std::string_view name, command;
    };
    static constexpr Alias ALIASES[] = {{"credits", "money"}, {"isk", "money"},  {"tp", "goto"},
                                        {"jump", "goto"},     {"item", "give"},  {"heal", "repair"},
                                        {"?", "help"},        {"cls", "clear"},  {"time", "timescale"},
                                        {"online", "anchor"}, {"scan", "reveal"}};
    static std::string_view resolved(std::string_view name); // the command that an alias stands for

    static constexpr std::string_view TIERS[] = {"frigate",       "destroyer",  "cruiser",
                                                 "battlecruiser", "battleship", "boss"}; // of pirate hulls
    static constexpr std::string_view C_OK = "#8fe39a", C_ERR = "#ff7a66", C_DIM = "#8899a0", C_HEAD = "#7fd0f0";

    bool god = false; // the player's ship takes no damage; never saved
    bool dev_mode() const { return _dev_mode; } // menus offer cheats
    void set_dev_mode(bool on); // for every later start, too

    void run(std::string_view line);
    void menu_run(std::string_view line); // and shows it in the log
    void add_command(std::string_view name, std::function<void(Args)> run, std::string_view usage,
                     std::string_view description); // replaces one of the same name

    ConsoleWindow* window = nullptr; // these two are made when it enters the scene
    DevMenu* dev_menu = nullptr;
    void toggle();
    bool is_open() const;

    Signal<std::string_view> printed; // each line of the log; answers also go to standard output, without markup
    void print(std::string_view line);
    void print_ok(std::string_view line);
    void print_error(std::string_view line);

    // "250k" is 250,000, "-1.5m" is -1,500,000; what is no number is 0.
    static long long parse_amount(std::string_view text);
    // The hulls of a faction; without a tier those of every tier but "boss".
    static std::vector<std::string_view> faction_pool(std::string_view faction, std::string_view tier = "");
    // Hostile ships around a point, their hulls drawn from `pool`, which isn't empty. They appear `ring` plus up to
    // `spread` away from it; with neither they are right there. Returns their names.
    std::vector<std::string> spawn_at(std::span<const std::string_view> pool, int count, const Vec3& center,
                                      double ring = 0, double spread = 0);

protected:
    void ready() override;
    void update(double delta) override;

private:
    void _register(); // dev_commands.cpp

    bool _dev_mode = false;
    bool _was_god = false;
};

} // namespace kt
