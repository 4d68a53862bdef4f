#pragma once

#include <vector>

#include "engine/ui/button.h"
#include "engine/ui/popup_menu.h"

namespace kt {

// Shows one entry of a list; pressed, it opens the list to choose another.
class OptionList : public Button {
public:
    OptionList();
    explicit OptionList(const std::vector<std::string>& entries, int selected = 0);

    int add_entry(std::string text, std::string tooltip = "");
    void set_entry(int index, std::string text);
    void clear_entries();
    int entry_count() const { return _menu->item_count(); }
    const std::string& entry(int index) const { return _menu->item_text(index); }

    int selected() const { return _selected; } // -1 for none
    void select(int index); // without a signal
    Signal<int> chosen; // by the player
    PopupMenu& menu() const { return *_menu; }

    ControlKind kind() const override { return ControlKind::OPTION_LIST; }

protected:
    Vec2 content_minimum() const override;
    void draw(Canvas& canvas) override;
    void press() override;

private:
    PopupMenu* _menu;
    int _selected = -1;
};

} // namespace kt
