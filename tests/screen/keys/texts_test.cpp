#include <regex>

#include "engine/base/files.h"
#include "tests/game/game_test.h"

namespace kt {

struct WrittenText {
    std::string file, text;
};

// Every text between quotes in the sources of a folder; one that goes on in the next line is one text.
static std::vector<WrittenText> texts_in(std::string_view folder) {
    static const std::regex SPLIT(R"("\s*\n\s*")"), TEXT(R"re("((?:[^"\\\n]|\\.)*)")re");
    std::vector<WrittenText> found;
    const Path sources = asset_file("README.md").parent_path() / folder;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(sources)) {
        if (entry.path().extension() != ".cpp") continue;
        const std::string code = std::regex_replace(*read_file(entry.path()), SPLIT, "");
        for (std::sregex_iterator at(code.begin(), code.end(), TEXT), end; at != end; ++at)
            found.push_back({entry.path().filename().string(), (*at)[1]});
    }
    return found;
}

// Players change their keys: a text names them as "{@fleet}", and never as "F9".
TEST(Texts, NameNoKeyThatThePlayerCanChange) {
    static const std::regex KEY(R"(\bF([1-9]|1[01])\b|Ctrl\+\d|\([A-Z]\)|\b([Pp]ress|with) [A-Z]\b|\bkeys? \d)");
    for (const auto& [file, text] : texts_in("src")) {
        if (file == "controls_actions.cpp" || file == "keyboard.cpp") continue;
        EXPECT_FALSE(std::regex_search(text, KEY)) << file << ": " << text;
    }
}

// A phone has no keys and a pad only some. What the game says is a whole sentence without them.
TEST(Texts, NeedNoKeyToMakeSense) {
    static const std::regex NEEDED(R"((^|[.:;,] )\{@[^}]*\} [a-z]|\b([Pp]ress|with|by|and|or|to|use) \{@)");
    for (const char* folder : {"src/data", "src/sim", "src/game"})
        for (const auto& [file, text] : texts_in(folder))
            EXPECT_FALSE(std::regex_search(text, NEEDED)) << file << ": " << text;
}

} // namespace kt
