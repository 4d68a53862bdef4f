/*
 * Keeps an id beside each entry of an option list, so that callers read and select by id instead
 * of by position.
 */
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/ui/option_list.h"

namespace kt {

// A list whose entries stand for ids.
class IdList : public OptionList {
public:
    IdList() {
        focus_mode = FocusMode::NONE;
        set_clip_text(true);
    }

    void add(std::string_view label, std::string_view id) {
        // Headings take up places in the list but not in _ids, so the gap is filled first: after
        // one entry and one heading the next entry has place 2, and _ids grows from 1 to 2 before
        // its id is appended.
        _ids.resize(static_cast<size_t>(add_entry(std::string(label))));
        _ids.emplace_back(id);
    }
    void add_heading(std::string_view title) { menu().add_separator(std::string(title)); }
    void clear() {
        clear_entries();
        _ids.clear();
    }

    std::string id() const { return selected() < 0 ? "" : _ids[static_cast<size_t>(selected())]; }
    void select_id(std::string_view id) {
        // The filler that stands for a heading could equal the id, so separators are passed over.
        // An unknown id leaves the selection as it was.
        for (size_t i = 0; i < _ids.size(); ++i)
            if (_ids[i] == id && !menu().is_separator(static_cast<int>(i))) return select(static_cast<int>(i));
    }

private:
    std::vector<std::string> _ids; // by the place of the entry; headings have none
};

} // namespace kt
