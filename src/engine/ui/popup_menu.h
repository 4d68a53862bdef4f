#pragma once

#include <functional>
#include <string_view>

#include "engine/ui/control.h"

namespace kt {

// A list of things to choose from, above everything else. It stays editable while it is shown. A release that belongs
// to a press made before it opened chooses nothing.
class PopupMenu : public Control {
public:
    PopupMenu();

    void add_item(std::string text, int id, TextureRef icon = nullptr, bool enabled = true);
    void add_separator(std::string title = "");
    // Opened by pointing at the entry. It reports to its own `chosen`, and goes with `clear_items`.
    PopupMenu& add_submenu(std::string text, int id = -1);
    void clear_items(); // may run from inside `chosen`
    void remove_item(int index);
    void set_item_text(int index, std::string text);
    void set_item_enabled(int index, bool on);
    void set_item_tooltip(int index, std::string text);

    int item_count() const { return static_cast<int>(_items.size()); }
    bool is_separator(int index) const { return _items[index].separator; }
    bool is_item_enabled(int index) const { return _items[index].enabled; }
    const std::string& item_text(int index) const { return _items[index].text; }
    int item_id(int index) const { return _items[index].id; }
    PopupMenu* submenu(int index) const { return _items[index].submenu; }

    // Its top left corner goes there, or as near as the whole menu fits the canvas.
    void open(const Vec2& canvas);
    void open_centered();
    void close();
    // Takes the focus, so that keys and pads choose. -1 begins at the first item that can be chosen.
    void focus_item(int index = -1);
    int focused_item() const { return _over; }
    Rect item_rect(int index) const; // in the menu
    Signal<int> chosen; // the id, after all levels have closed
    Signal<std::string_view> refused; // the tooltip of a grey item that was pressed

    ControlKind kind() const override { return ControlKind::MENU; }

protected:
    Vec2 content_minimum() const override;
    void draw(Canvas& canvas) override;
    void control_input(InputEvent& event) override;
    bool uses_pointer() const override { return true; }
    std::string tooltip_at(const Vec2& at) const override;
    void on_hover(bool on) override;
    bool swipe(const Vec2& by) override;
    void on_size() override;

private:
    struct Item {
        std::string text;
        int id = 0;
        TextureRef icon;
        std::string tooltip;
        bool separator = false, enabled = true;
        PopupMenu* submenu = nullptr;
    };
    const std::vector<double>& _ends() const;
    int _first_at(double y) const;
    int _item_at(const Vec2& at) const;
    double _icon_room() const;
    void _point(int index);
    void _open_submenu();
    void _close_submenus();
    void _choose(int index);
    void _step(int way);
    bool _scroll_by(double way); // false when everything fits
    void _changed();
    PopupMenu& _top();

    std::vector<Item> _items;
    mutable std::vector<double> _item_ends; // below the top of the first; none after a change
    mutable double _line = 0; // the height that they were measured with
    PopupMenu* _parent_menu = nullptr;
    int _over = -1; // the item that is pointed at
    int _open = -1; // the item whose submenu is shown
    double _scroll = 0; // in a menu longer than the canvas
    bool _pressed = false; // the press was made here
};

} // namespace kt
