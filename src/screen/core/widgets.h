#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/ui/control.h"
#include "engine/ui/framed.h"
#include "sim/refusal.h"

// The builders of every window: each adds its control to `parent` as the last child and hands it back.
namespace kt {

class Button;
class CheckBox;
class Label;
class OptionList;
class ProgressBar;
class Row;
class Scroll;
class TabBar;

inline constexpr Color C_TEXT{0.82, 0.9, 0.95}; // what texts have anyway
inline constexpr Color C_HOSTILE{1.0, 0.32, 0.26}, C_NEUTRAL{0.85, 0.9, 0.95}, C_ACCENT{0.45, 0.8, 0.95},
    C_GOLD{1.0, 0.85, 0.4}, C_DIM{0.6, 0.68, 0.74};

FlatStyle window_style(double margin = 8); // solid: texts below would read through

Label& add_label(Node& parent, std::string_view text, double size = 13, const Color& color = C_TEXT);
// Keys never press it: a click leaves the focus where it was.
Button& add_button(Node& parent, std::string_view text, std::function<void()> press, double least_width = 0);
// The same holds for a list to choose from, for a box to tick and for tabs.
OptionList& add_choice(Node& parent, const std::vector<std::string>& entries, std::function<void(int)> chosen = {});
CheckBox& add_tick_box(Node& parent, std::string_view text, bool on, std::function<void(bool)> toggled);
// Ticked while `value` is true; the player changes it, and `changed` runs.
CheckBox& add_option(Node& parent, std::string_view text, bool& value, std::function<void()> changed);
TabBar& add_tab_bar(Node& parent, std::initializer_list<const char*> titles = {});
// A button that takes something from the player: see `Control::costs`.
Button& add_costly_button(Node& parent, std::string_view text, std::function<void()> press, double least_width = 0);
Label& add_header(Node& parent, std::string_view text); // of a section
// An item's icon, when one is named, and a text that wraps. Buttons go behind it.
Row& add_row(Node& parent, std::string_view text, const Color& color = C_TEXT, std::string_view icon = "",
             double icon_size = 32);
ProgressBar& add_bar(Node& parent, const Color& fill, double width = 130, double height = 5);
// Takes the room that is left, and scrolls the one control that goes into it.
Scroll& add_scroll_area(Node& parent, const Vec2& least = Vec2(0));

// Greys the button out, with the reason as its tooltip. Without one it can be pressed, and has a tip.
void set_refusal(Button& button, const Refusal& refusal, std::string_view tip = "");

// The picture of an item or hull in a frame of its rarity. It tells its name, and presses go through it.
class ItemIcon : public Control {
public:
    ItemIcon(std::string_view id, double size);

protected:
    void draw(Canvas& canvas) override;
    std::string tooltip_at(const Vec2& at) const override;

private:
    std::string _id;
};
ItemIcon& add_item_icon(Node& parent, std::string_view id, double size = 32);

// Runs when the right button is released over the control, and keeps that click from everything behind it.
void on_right_click(Control& on, std::function<void()> open);
// The same for a card on which a plain click means nothing: a tap opens its menu, too, and a pad's A looks for what the
// card is for.
void on_card_click(Control& card, std::function<void()> open);

} // namespace kt
