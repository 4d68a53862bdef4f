#include "engine/base/files.h"
#include "tests/game/game_test.h"

namespace kt {

using testing::ContainsRegex;
using testing::Not;

// Every text between quotes in the sources of a folder; one that goes on in the next line is one text.
static std::vector<std::string> texts_in(std::string_view folder) {
    std::vector<std::string> found;
    const Path sources = asset_file("README.md").parent_path() / folder;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(sources)) {
        const Path& file = entry.path();
        if (file.extension() != ".cpp" || file.stem() == "controls_actions" || file.stem() == "keyboard") continue;
        const std::string code = *read_file(file);
        size_t behind = 0; // the last text
        for (size_t at = code.find('"'); at != code.npos; at = code.find('"', at)) {
            size_t end = at + 1;
            while (end < code.size() && code[end] != '"' && code[end] != '\n') end += code[end] == '\\' ? 2 : 1;
            if (end < code.size() && code[end] == '"') {
                if (behind == 0 || code.find_first_not_of(" \n", behind) != at) found.emplace_back();
                found.back().append(code, at + 1, end - at - 1);
                behind = end + 1;
            }
            at = end + 1;
        }
    }
    return found;
}

// Players change their keys: a text names them as "{@fleet}", and never as "F9".
TEST(Texts, NameNoKeyThatThePlayerCanChange) {
    static constexpr const char* KEY =
        R"(\bF([1-9]|1[01])\b|Ctrl\+[0-9]|\([A-Z]\)|\b([Pp]ress|with) [A-Z]\b|\bkeys? [0-9])";
    const std::vector<std::string> texts = texts_in("src");
    EXPECT_GT(texts.size(), 10'000u);
    for (const std::string& text : texts) EXPECT_THAT(text, Not(ContainsRegex(KEY)));
}

// A phone has no keys and a pad only some. What the game says is a whole sentence without them.
TEST(Texts, NeedNoKeyToMakeSense) {
    static constexpr const char* NEEDED = R"((^|[.:;,] )\{@[^}]*\} [a-z]|\b([Pp]ress|with|by|and|or|to|use) \{@)";
    for (const char* folder : {"src/data", "src/sim", "src/game"})
        for (const std::string& text : texts_in(folder)) EXPECT_THAT(text, Not(ContainsRegex(NEEDED)));
}

} // namespace kt
