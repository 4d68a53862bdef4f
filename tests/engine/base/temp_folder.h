#pragma once

#include <cstdlib>

#include "engine/base/files.h"

// A folder of its own for the player's files, gone after the test.
class TempFolder {
public:
    TempFolder() {
        std::string name = (std::filesystem::temp_directory_path() / "kestrune-XXXXXX").string();
        path = mkdtemp(name.data());
        kt::set_user_folder(path);
    }
    ~TempFolder() {
        kt::finish_files();
        std::filesystem::remove_all(path);
    }
    TempFolder(const TempFolder&) = delete;

    kt::Path path;
};
