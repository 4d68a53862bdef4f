/*
 * Turns a button into a chooser: its text is the selected entry, and the entries themselves live
 * in a popup menu that it owns as a child. Pressing opens the menu below the button; a choice
 * comes back through the menu's signal, is selected and then reported. Selecting from code reports
 * nothing.
 */
#include "engine/ui/option_list.h"

#include <cmath>

namespace kt {

static constexpr double ARROW_ROOM = 16;

OptionList::OptionList() : _menu(&add<PopupMenu>()) {
    shown_changed.connect(this, [this](bool on) {
        if (!on) _menu->close(); // or it would be open again when its window comes back
    });
    set_text_align(Align::BEGIN);
    room_at_end = ARROW_ROOM;
    _menu->chosen.connect(this, [this](int index) {
        // Selected first, so that whoever hears the signal already reads the new entry.
        select(index);
        chosen(index);
    });
}

OptionList::OptionList(const std::vector<std::string>& entries, int selected) : OptionList() {
    for (const auto& entry : entries) add_entry(entry);
    select(selected);
}

int OptionList::add_entry(std::string text, std::string tooltip) {
    const int index = entry_count();
    // The id is the index, which lets the menu's signal go straight to select.
    _menu->add_item(std::move(text), index);
    _menu->set_item_tooltip(index, std::move(tooltip));
    minimum_changed();
    if (_selected < 0) select(index);
    return index;
}

void OptionList::set_entry(int index, std::string text) {
    _menu->set_item_text(index, std::move(text));
    minimum_changed();
    if (index == _selected) select(index);
}

void OptionList::clear_entries() {
    _menu->clear_items();
    select(-1);
}

void OptionList::select(int index) {
    // An index outside the list selects nothing and empties the text.
    _selected = index >= 0 && index < entry_count() ? index : -1;
    set_text(_selected >= 0 ? entry(_selected) : "");
}

Vec2 OptionList::content_minimum() const {
    Vec2 least = Button::content_minimum();
    if (clips_text()) return least;
    const double size = look(SizeItem::FONT);
    double widest = 0;
    // Measured over all entries, so the width doesn't change with the selection.
    for (int i = 0; i < entry_count(); ++i) widest = std::max(widest, Font::regular().width(entry(i), size));
    least.x = std::ceil(widest) + look(StyleItem::NORMAL).margin.sum().x + ARROW_ROOM;
    return least;
}

void OptionList::draw(Canvas& canvas) {
    Button::draw(canvas);
    const double x = std::round(rect().w - ARROW_ROOM / 2 - 3), y = std::round(rect().h / 2);
    const Vec2 arrow[] = {{x - 4, y - 2}, {x + 4, y - 2}, {x, y + 3}};
    canvas.polygon(arrow, text_color());
}

void OptionList::press() {
    pressed();
    if (entry_count() == 0) return;
    // Asked before the menu opens and may take the focus itself.
    const bool by_key = has_focus();
    const Rect place = canvas_rect();
    _menu->set_custom_minimum({place.w, 0});
    _menu->open({place.x, place.bottom() + 1});
    if (by_key) _menu->focus_item(std::max(_selected, 0));
}

} // namespace kt
