#include <benchmark/benchmark.h>
#include <cstdio>

#include "bench/late_game.h"
#include "bench/raid_trials.h"

// "--late-game FOLDER" leaves the save of a long game there, for runs of the game itself.
static int leave_late_game(const kt::Path& folder) {
    const kt::LateGame late;
    const kt::Path save = kt::user_file("kestrune_save.json");
    std::error_code error;
    std::filesystem::create_directories(folder, error);
    if (std::filesystem::copy_file(save, folder / save.filename(), error)) return 0;
    std::fprintf(stderr, "%s: %s\n", folder.c_str(), error.message().c_str());
    return 1;
}

// "--raids 100 sovereign" plays that fight a hundred times.
int main(int count, char** arguments) {
    if (count > 1 && std::string_view(arguments[1]) == "--raids")
        return kt::try_raids({arguments + 2, arguments + count});
    if (count == 3 && std::string_view(arguments[1]) == "--late-game") return leave_late_game(arguments[2]);
    benchmark::Initialize(&count, arguments);
    if (benchmark::ReportUnrecognizedArguments(count, arguments)) return 1;
    benchmark::RunSpecifiedBenchmarks();
    benchmark::Shutdown();
    return 0;
}
