#include "engine/base/files.h"

#include <SDL_filesystem.h>
#include <SDL_stdinc.h>
#include <algorithm>
#include <cstdio>
#include <memory>

namespace kt {

namespace {

namespace fs = std::filesystem;

Path& chosen_user_folder() {
    static Path folder;
    return folder;
}

Path& chosen_asset_folder() {
    static Path folder;
    return folder;
}

// The text SDL hands out, freed.
Path sdl_path(char* text) {
    Path path = text ? Path(text) : Path();
    SDL_free(text);
    return path;
}

bool write_plain(const Path& file, std::string_view content) {
    std::FILE* out = std::fopen(file.c_str(), "wb");
    if (!out) return false;
    const bool written = std::fwrite(content.data(), 1, content.size(), out) == content.size();
    return std::fclose(out) == 0 && written;
}

} // namespace

const Path& user_folder() {
    Path& folder = chosen_user_folder();
    if (folder.empty()) {
        folder = sdl_path(SDL_GetPrefPath("", "kestrune"));
        if (folder.empty()) set_user_folder("kestrune-data"); // without a home folder: where the game was started
    }
    return folder;
}

void set_user_folder(const Path& folder) {
    std::error_code error;
    fs::create_directories(folder, error);
    chosen_user_folder() = folder;
}

Path user_file(std::string_view name) { return user_folder() / name; }

Path asset_file(std::string_view name) {
    static const Path program = sdl_path(SDL_GetBasePath());
    for (const Path& root : {chosen_asset_folder(), program, program / "../share/kestrune", Path(SOURCE_FOLDER)}) {
        Path file = root / name;
        if (!root.empty() && file_exists(file)) return file;
    }
    return {};
}

void set_asset_folder(const Path& folder) { chosen_asset_folder() = folder; }

std::optional<std::string> read_file(const Path& file) {
    std::FILE* in = std::fopen(file.c_str(), "rb");
    if (!in) return std::nullopt;
    std::string content;
    char part[16384];
    for (size_t count; (count = std::fread(part, 1, sizeof part, in)) > 0;) content.append(part, count);
    const bool complete = !std::ferror(in);
    std::fclose(in);
    return complete ? std::optional(std::move(content)) : std::nullopt;
}

bool write_file(const Path& file, std::string_view content) {
    std::error_code error;
    if (file.has_parent_path()) fs::create_directories(file.parent_path(), error);
    Path temporary = file;
    temporary += ".tmp";
    if (!write_plain(temporary, content)) {
        fs::remove(temporary, error);
        return false;
    }
    fs::rename(temporary, file, error);
    if (!error) return true;

    // A file that can't be replaced may still take a new content. Until that is sure, the temporary file stays.
    const auto old = read_file(file);
    if (!write_plain(file, content) || read_file(file) != content) {
        if (old) write_plain(file, *old);
        return false;
    }
    fs::remove(temporary, error);
    return true;
}

bool copy_file(const Path& from, const Path& to) {
    const auto content = read_file(from);
    return content && write_file(to, *content);
}

bool remove_file(const Path& file) {
    std::error_code error;
    fs::remove(file, error);
    return !error;
}

bool file_exists(const Path& file) {
    std::error_code error;
    return fs::is_regular_file(file, error);
}

std::vector<std::string> list_files(const Path& folder, std::string_view ending) {
    std::vector<std::string> names;
    std::error_code error;
    for (fs::directory_iterator entry(folder, error), end; !error && entry != end; entry.increment(error)) {
        std::string name = entry->path().filename().string();
        if (name.ends_with(ending) && file_exists(entry->path())) names.push_back(std::move(name));
    }
    std::sort(names.begin(), names.end());
    return names;
}

} // namespace kt
