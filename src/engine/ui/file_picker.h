#pragma once

#include "engine/base/files.h"
#include "engine/ui/dialog.h"
#include "engine/ui/row_list.h"

namespace kt {

// Lets the player choose one existing file. It doesn't free itself, so that it can be opened again.
class FilePicker : public Dialog {
public:
    FilePicker(std::string_view title, std::string ending); // an ending like ".json"; without one it shows every file

    void open_in(const Path& folder, const Vec2& least = {820, 520});
    Signal<const Path&> picked;

protected:
    void confirm() override;

private:
    void _show_folder(const Path& folder);
    void _activate(const ListRow& row);

    std::string _ending;
    std::vector<Path> _entries; // in the order of the rows
    Label* _where;
    RowList* _list;
};

} // namespace kt
