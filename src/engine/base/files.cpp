#include "engine/base/files.h"

#include <SDL_filesystem.h>
#include <SDL_stdinc.h>
#include <algorithm>
#include <cerrno>
#include <condition_variable>
#include <csignal>
#include <cstdio>
#include <fcntl.h>
#include <mutex>
#include <thread>
#include <unistd.h>
#include <utility>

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

Path with_ending(Path file, std::string_view ending) { return file += ending; }

std::optional<std::string> read_plain(const Path& file) {
    std::FILE* in = std::fopen(file.c_str(), "rb");
    if (!in) return std::nullopt;
    std::string content;
    char part[16384];
    for (size_t count; (count = std::fread(part, 1, sizeof part, in)) > 0;) content.append(part, count);
    const bool complete = !std::ferror(in);
    std::fclose(in);
    return complete ? std::optional(std::move(content)) : std::nullopt;
}

// Into the file itself, whatever it held. With `sync` the content is on the disk afterwards, not only on its way.
bool write_plain(const Path& file, std::string_view content, bool sync) {
    // A file that would grow beyond the system's limit is a failed write, not the end of the program.
    static const auto ignored [[maybe_unused]] = std::signal(SIGXFSZ, SIG_IGN);
    const int out = ::open(file.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0666);
    if (out < 0) return false;
    bool good = true;
    while (good && !content.empty()) {
        const ssize_t count = ::write(out, content.data(), content.size());
        if (count > 0)
            content.remove_prefix(count);
        else
            good = count < 0 && errno == EINTR;
    }
    if (good && sync) good = ::fdatasync(out) == 0 || errno == EINVAL; // some file systems have nothing to wait for
    return ::close(out) == 0 && good;
}

// A file's new name outlives a power cut only once its folder is on the disk too.
void sync_folder(const Path& folder) {
    const int handle = ::open(folder.empty() ? "." : folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (handle < 0) return;
    ::fsync(handle);
    ::close(handle);
}

// Gives what a file holds a second name. A link costs nothing, but some disks have none.
void keep_as(const Path& before, const Path& file) {
    std::error_code error;
    fs::remove(before, error);
    fs::create_hard_link(file, before, error);
    if (!error) return;
    if (const auto content = read_plain(file)) write_plain(before, *content, true);
}

bool write(const Path& file, std::string_view content, bool sync, const Path& before) {
    std::error_code error;
    if (file.has_parent_path()) fs::create_directories(file.parent_path(), error);
    // What an earlier write left behind may be the only good copy. It goes when something has taken the file's place.
    const Path first = with_ending(file, ".tmp"), second = with_ending(file, ".tmp2");
    const Path& temporary = file_exists(first) ? second : first;
    const auto clean_up = [&] {
        if (sync) sync_folder(file.parent_path());
        fs::remove(first, error);
        fs::remove(second, error);
        return true;
    };
    if (!write_plain(temporary, content, sync)) {
        fs::remove(temporary, error);
        return false;
    }
    if (!before.empty() && file_exists(file)) keep_as(before, file);
    fs::rename(temporary, file, error);
    if (!error) return clean_up();

    // A file that can't be replaced may still take a new content.
    const auto old = read_plain(file);
    if (old && !before.empty()) { // a link would change with the file
        fs::remove(before, error);
        write_plain(before, *old, sync);
    }
    if (write_plain(file, content, sync) && read_plain(file) == content) return clean_up();
    if (old) write_plain(file, *old, sync);
    return false;
}

// Files on their way to the disk. A thread writes them one after the other and lives only while there are any.
class FileQueue {
public:
    ~FileQueue() {
        if (_thread.joinable()) _thread.join();
    }

    void add(const Path& file, std::string content) {
        const std::lock_guard lock(_mutex);
        if (const auto waiting = _find(file); waiting != _files.end())
            waiting->content = std::move(content);
        else
            _files.push_back({file, std::move(content)});
        if (std::exchange(_writing, true)) return;
        if (_thread.joinable()) _thread.join(); // it has nothing left to do, but may not quite have ended
        _thread = std::thread([this] { _write(); });
    }

    std::optional<std::string> content_of(const Path& file) {
        const std::lock_guard lock(_mutex);
        const auto waiting = _find(file);
        return waiting == _files.end() ? std::nullopt : std::optional(waiting->content);
    }

    void finish(const Path& file) {
        std::unique_lock lock(_mutex);
        _written.wait(lock, [&] { return _find(file) == _files.end(); });
    }

    void finish() {
        std::unique_lock lock(_mutex);
        _written.wait(lock, [this] { return !_writing; });
    }

private:
    struct File {
        Path path;
        std::string content;
    };

    std::vector<File>::iterator _find(const Path& file) { return std::ranges::find(_files, file, &File::path); }

    void _write() {
        std::unique_lock lock(_mutex);
        while (!_files.empty()) {
            const File next = _files.front();
            lock.unlock();
            write(next.path, next.content, true, {});
            lock.lock();
            if (_files.front().content == next.content) _files.erase(_files.begin()); // else it has changed meanwhile
            _written.notify_all();
        }
        _writing = false;
        _written.notify_all();
    }

    std::mutex _mutex;
    std::condition_variable _written;
    std::vector<File> _files; // the first is being written
    bool _writing = false;
    std::thread _thread;
};

FileQueue& queue() {
    static FileQueue made;
    return made;
}

} // namespace

const Path& user_folder() {
    Path& folder = chosen_user_folder();
    if (folder.empty()) {
        folder = sdl_path(SDL_GetPrefPath("", PROGRAM_NAME));
        if (folder.empty()) set_user_folder(PROGRAM_NAME "-data"); // without a home folder: where the game was started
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
    for (const Path& root : {chosen_asset_folder(), program, program / "../share/" PROGRAM_NAME, Path(SOURCE_FOLDER)}) {
        Path file = root / name;
        if (!root.empty() && file_exists(file)) return file;
    }
    return {};
}

void set_asset_folder(const Path& folder) { chosen_asset_folder() = folder; }

std::optional<std::string> read_file(const Path& file) {
    auto waiting = queue().content_of(file);
    return waiting ? waiting : read_plain(file);
}

bool write_file(const Path& file, std::string_view content) {
    queue().finish(file);
    return write(file, content, false, {});
}

bool write_file_for_good(const Path& file, std::string_view content, const Path& before) {
    queue().finish(file);
    return write(file, content, true, before);
}

void write_file_soon(const Path& file, std::string content) { queue().add(file, std::move(content)); }
void finish_files() { queue().finish(); }

bool remove_file(const Path& file) {
    queue().finish(file);
    std::error_code error;
    fs::remove(file, error);
    return !error;
}

bool file_exists(const Path& file) {
    std::error_code error;
    return queue().content_of(file) || fs::is_regular_file(file, error); // in this order: it may be written meanwhile
}

bool may_read(const Path& file) { return !file_exists(file) || ::access(file.c_str(), R_OK) == 0; }

std::vector<Path> with_leftovers(const Path& file) {
    return {file, with_ending(file, ".tmp2"), with_ending(file, ".tmp")};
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
