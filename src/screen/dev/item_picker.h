#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/ui/panel.h"

namespace kt {

class Button;
class DevMenu;
class IdList;
class Label;
class NumberBox;
class OptionList;
class RowList;
class TextField;

// What developers can pick from.
struct PickerRow {
    std::string label;
    std::string_view id;
};
std::vector<PickerRow> item_rows(std::string_view category = ""); // of `ITEM_CATS`; sorted by label
std::vector<PickerRow> hull_rows(bool only_pirates); // sorted by label
// Those that hold the typed text in their label or id.
std::vector<const PickerRow*> matching(const std::vector<PickerRow>& rows, std::string_view typed);

// A small window to search the catalogue: for items and hulls to own, or for hostile ships at a point in space.
class ItemPicker : public Panel {
public:
    explicit ItemPicker(DevMenu& menu);

    void open_items(std::string_view category = "");
    void open_hulls(const Vec3& at);

protected:
    void input(InputEvent& event, InputStage stage) override;

private:
    void _open(std::string_view title, std::string_view go);
    void _take_category();
    void _refill();
    void _step(int way);
    void _go();
    void _give(const std::string& id, long long count);

    DevMenu& _menu;
    bool _spawns = false; // ships in space, not goods
    Vec3 _at{0};
    std::vector<PickerRow> _rows; // of the category

    Label* _title;
    TextField* _search;
    IdList* _category;
    RowList* _list;
    NumberBox* _count;
    OptionList* _destination;
    Button* _go_button;
};

} // namespace kt
