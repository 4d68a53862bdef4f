#pragma once

#include <functional>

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

    // With its top left corner there, moved inside the canvas.
    void open(const Vec2& canvas);
    void open_centered();
    void close();
    // For keys and pads: -1 picks the first that can be chosen.
    void focus_item(int index = -1);
    int focused_item() const { return _over; }
    Rect item_rect(int index) const; // in the menu
    Signal<int> chosen; // the id, after all levels have closed

    ControlKind kind() const override { return ControlKind::MENU; }

protected:
    Vec2 content_minimum() const override;
    void draw(Canvas& canvas) override;
    void control_input(InputEvent& event) override;
    bool uses_pointer() const override { return true; }
    std::string tooltip_at(const Vec2& at) const override;
    void on_hover(bool on) override;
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
    double _height_of(const Item& item) const;
    double _icon_room() const;
    int _item_at(const Vec2& at) const;
    void _point(int index);
    void _open_submenu();
    void _close_submenus();
    void _choose(int index);
    void _step(int way);
    void _changed();
    PopupMenu& _top();

    std::vector<Item> _items;
    PopupMenu* _parent_menu = nullptr;
    int _over = -1;
    int _open = -1; // whose submenu is shown
    double _scroll = 0; // of a menu longer than the canvas
    bool _pressed = false; // the press was made here
};

} // namespace kt
