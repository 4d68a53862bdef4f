/*
 * Lists one folder at a time in a dialog and reports the file that was chosen. `_show_folder`
 * fills the rows and `_entries` side by side, and the value of a row is its index there. Double
 * use of the list and the OK button meet in `_activate`, which enters a folder or closes with a
 * file.
 */
#include "engine/ui/file_picker.h"

#include <algorithm>

#include "engine/base/text.h"

namespace kt {

FilePicker::FilePicker(std::string_view title, std::string ending) : Dialog(title), _ending(std::move(ending)) {
    frees_itself = false;
    body().expand = true;
    _where = &body().add<Label>();
    _where->set_overflow(Overflow::ELLIPSIS);
    _list = &body().add<RowList>();
    _list->expand = true;
    _list->set_custom_minimum({0, 200});
    _list->row_selected.connect(this, [this](ListRow&) { ok_button().set_disabled(false); });
    _list->row_activated.connect(this, [this](ListRow& row) { _activate(row); });
    ok_button().set_text("Open");
}

void FilePicker::open_in(const Path& folder, const Vec2& least) {
    std::error_code error;
    // A relative path may have no parent to go up to, so it is made absolute first.
    const Path whole = std::filesystem::absolute(folder, error);
    _show_folder(error ? folder : whole);
    open(least);
    // Has to follow `open`, which gives the focus to a button.
    _list->grab_focus();
}

void FilePicker::_show_folder(const Path& folder) {
    std::vector<Path> folders, files;
    std::error_code error;
    // With error codes instead of exceptions, a folder that can't be read gives no entries.
    for (std::filesystem::directory_iterator at(folder, error), end; !error && at != end; at.increment(error)) {
        const std::string name = at->path().filename().string();
        // An error of its own, so that one entry of unknown type doesn't end the loop.
        std::error_code unknown;
        if (name.starts_with('.')) continue;
        if (at->is_directory(unknown))
            folders.push_back(at->path());
        else if (name.ends_with(_ending))
            files.push_back(at->path());
    }
    const auto before = [](const Path& a, const Path& b) {
        return natural_compare(a.filename().string(), b.filename().string()) < 0;
    };
    std::ranges::sort(folders, before);
    std::ranges::sort(files, before);

    _where->set_text(folder.string());
    _entries.clear();
    _list->clear();
    _list->bar().set_value(0);
    const auto add = [this](const Path& entry, std::string_view name) {
        // The size before the push is the index of the new entry: 0 for the first row.
        _list->add_row(name).value = static_cast<int64_t>(_entries.size());
        _entries.push_back(entry);
    };
    // A root has no relative part, so it gets no way up.
    if (folder.has_relative_path()) add(folder.parent_path(), "..");
    for (const Path& entry : folders) add(entry, valid_utf8(entry.filename().string()) + "/");
    for (const Path& entry : files) add(entry, valid_utf8(entry.filename().string()));
    ok_button().set_disabled(true);
}

void FilePicker::_activate(const ListRow& row) {
    // A copy, because `_show_folder` clears `_entries` while it still needs the path.
    const Path entry = _entries[static_cast<size_t>(row.value)];
    std::error_code error;
    if (std::filesystem::is_directory(entry, error)) return _show_folder(entry);
    confirmed();
    close();
    // Told after closing, so a listener may open the picker again.
    picked(entry);
}

void FilePicker::confirm() {
    if (const ListRow* row = _list->selected()) _activate(*row);
}

} // namespace kt
