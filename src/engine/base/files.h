#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Files of the player and files that come with the game. Nothing here throws.
namespace kt {

using Path = std::filesystem::path;

// The folder for saves, settings and pictures, made on first use. It follows the platform's conventions; tests and
// scripts redirect it through the environment or `set_user_folder`.
const Path& user_folder();
void set_user_folder(const Path& folder);
Path user_file(std::string_view name);

// Where "assets/icons/coin.png" or the like lies: beside the program, in the source folder or where the game is
// installed. Missing files are normal; the path is then empty.
Path asset_file(std::string_view name);
// A folder that is searched before all others: tests bring assets of their own.
void set_asset_folder(const Path& folder);

std::optional<std::string> read_file(const Path& file);
// Writes the whole file or leaves the old one as it was: a temporary file, named like it with ".tmp" at the end, is
// renamed over it, and copied where it can't be renamed. False when it failed.
bool write_file(const Path& file, std::string_view content);
// The same for what must outlive a power cut. It waits for the disk, up to some 50 ms: do it in the background. The
// file that was there before stays as a backup under the name `before`.
bool write_file_for_good(const Path& file, std::string_view content, const Path& before = {});
// Writes a small file in the background: a power cut loses the last change at most. For whoever reads, writes or
// removes the file here it is written at once.
void write_file_soon(const Path& file, std::string content);
void finish_files(); // waits until all files are on the disk
bool remove_file(const Path& file); // true when it is gone, also when it never was
bool file_exists(const Path& file);
bool may_read(const Path& file); // false when the player lacks the right to read a file that is there
// `file` itself and what `write_file` may have left beside it when it was interrupted or failed, the newest first.
std::vector<Path> with_leftovers(const Path& file);
// Names, sorted, of the folder's files that end in `ending`.
std::vector<std::string> list_files(const Path& folder, std::string_view ending = "");

} // namespace kt
