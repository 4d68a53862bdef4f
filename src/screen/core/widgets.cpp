/*
 * Builds the small controls that windows are put together from, so that sizes, colours and focus
 * behave alike everywhere. The builders add a control to the parent, set what differs from the
 * theme and return a reference for further changes. The richer ones rest on the plain ones:
 * headers and rows on `add_label`, costly buttons on `add_button`, options on `add_tick_box`. The
 * click helpers work on a control that exists already and listen to its pointer input.
 */
#include "screen/core/widgets.h"

#include "data/data.h"
#include "engine/base/text.h"
#include "engine/ui/box.h"
#include "engine/ui/button.h"
#include "engine/ui/check_box.h"
#include "engine/ui/drag_threshold.h"
#include "engine/ui/label.h"
#include "engine/ui/option_list.h"
#include "engine/ui/progress_bar.h"
#include "engine/ui/scroll.h"
#include "engine/ui/tab_bar.h"

namespace kt {

// TEXT_SIZE has to equal the default size of `add_label` in the header, or plain labels would get
// a size of their own and no longer follow the theme.
static constexpr double TEXT_SIZE = 13, HEADER_SIZE = 14, HEADER_GAP = 6, ROW_GAP = 8;

FlatStyle window_style(double margin) { return framed({0.03, 0.05, 0.07}, {0.35, 0.6, 0.7, 0.5}, margin); }

Label& add_label(Node& parent, std::string_view text, double size, const Color& color) {
    auto& label = parent.add<Label>(text);
    // What the theme says already isn't set again: a larger text size there reaches it.
    if (size != TEXT_SIZE) label.set_font_size(size);
    // Colours are compared by value: a caller who names C_TEXT gets the theme's colour as well.
    if (color != C_TEXT) label.set_color(color);
    return label;
}

Button& add_button(Node& parent, std::string_view text, std::function<void()> press, double least_width) {
    auto& button = parent.add<Button>(text);
    button.focus_mode = FocusMode::NONE;
    if (least_width > 0) button.set_custom_minimum({least_width, 0});
    button.pressed.connect(&button, std::move(press));
    return button;
}

Button& add_costly_button(Node& parent, std::string_view text, std::function<void()> press, double least_width) {
    Button& button = add_button(parent, text, std::move(press), least_width);
    button.costs = true;
    return button;
}

OptionList& add_choice(Node& parent, const std::vector<std::string>& entries, std::function<void(int)> chosen) {
    auto& list = parent.add<OptionList>(entries);
    list.focus_mode = FocusMode::NONE;
    // An empty function isn't connected, because calling one would throw.
    if (chosen) list.chosen.connect(&list, std::move(chosen));
    return list;
}

CheckBox& add_tick_box(Node& parent, std::string_view text, bool on, std::function<void(bool)> toggled) {
    auto& box = parent.add<CheckBox>(text, on);
    box.focus_mode = FocusMode::NONE;
    box.toggled.connect(&box, std::move(toggled));
    return box;
}

// The box keeps a reference to `value`, which therefore has to outlive it. The tick is read from
// it just once, here; a later change from elsewhere doesn't move it. `value` is written before
// `changed` runs, so that `changed` can read the new state.
CheckBox& add_option(Node& parent, std::string_view text, bool& value, std::function<void()> changed) {
    return add_tick_box(parent, text, value, [&value, changed = std::move(changed)](bool on) {
        value = on;
        changed();
    });
}

TabBar& add_tab_bar(Node& parent, std::initializer_list<const char*> titles) {
    auto& tabs = parent.add<TabBar>();
    tabs.focus_mode = FocusMode::NONE;
    for (const char* title : titles) tabs.add_tab(title);
    return tabs;
}

Label& add_header(Node& parent, std::string_view text) {
    Label& header = add_label(parent, text, HEADER_SIZE, C_ACCENT);
    header.set_look(SizeItem::LINE_GAP, HEADER_GAP);
    return header;
}

Row& add_row(Node& parent, std::string_view text, const Color& color, std::string_view icon, double icon_size) {
    auto& row = parent.add<Row>(ROW_GAP);
    if (!icon.empty()) add_item_icon(row, icon, icon_size);
    Label& label = add_label(row, text, TEXT_SIZE, color);
    label.set_wrap(Wrap::WORDS);
    // The text takes the spare width, which moves buttons added later to the end of the row.
    label.expand = true;
    return row;
}

ProgressBar& add_bar(Node& parent, const Color& fill, double width, double height) {
    auto& bar = parent.add<ProgressBar>();
    FlatStyle style;
    style.background = fill;
    bar.set_look(StyleItem::FILL, style);
    bar.set_custom_minimum({width, height});
    return bar;
}

Scroll& add_scroll_area(Node& parent, const Vec2& least) {
    auto& area = parent.add<Scroll>();
    area.expand = true;
    area.follows_focus = true;
    area.set_custom_minimum(least);
    return area;
}

// Sets both the state and the tooltip each time, so a later call with an empty refusal undoes an
// earlier one.
void set_refusal(Button& button, const Refusal& refusal, std::string_view tip) {
    button.set_disabled(static_cast<bool>(refusal));
    button.set_tooltip(refusal ? refusal.text : std::string(tip));
}

// ---- items

ItemIcon::ItemIcon(std::string_view id, double size) : _id(id) {
    mouse = MouseFilter::PASS;
    align = Align::CENTER;
    set_custom_minimum({size, size});
}

void ItemIcon::draw(Canvas& canvas) {
    static constexpr Color WELL{0.09, 0.12, 0.16};
    FlatStyle well;
    well.background = WELL;
    well.radius = 2;
    if (GameData::rarity(_id) != Rarity::NONE) {
        well.border = 2;
        well.border_color = GameData::rarity_color(_id);
    }
    canvas.style(own_rect(), well);
    // The picture keeps clear of the border: at a border of 2, an icon of 32 leaves it 28. Without
    // a picture the empty well remains.
    if (const TextureRef icon = GameData::icon(_id)) canvas.texture(icon, own_rect().grown(-well.border.left));
}

std::string ItemIcon::tooltip_at(const Vec2&) const {
    // A tooltip set by hand goes before the item's name and description.
    if (!tooltip().empty()) return tooltip();
    return strf("%s\n%s", GameData::item_name(_id), GameData::item_desc(_id));
}

ItemIcon& add_item_icon(Node& parent, std::string_view id, double size) { return parent.add<ItemIcon>(id, size); }

// Waits for the release and checks that it is still over the control, so a press can be taken back
// by moving away first.
void on_right_click(Control& on, std::function<void()> open) {
    on.pointer_input.connect(&on, [&on, open = std::move(open)](InputEvent& event) {
        if (event.button != MouseButton::RIGHT || event.kind != InputKind::MOUSE_BUTTON) return;
        event.use(); // also the press, or the release would go elsewhere
        if (event.pressed || !on.own_rect().contains(event.position)) return;
        const auto run = open; // the menu may take the control away
        run();
    });
}

void on_card_click(Control& card, std::function<void()> open) {
    card.pad_enters = true;
    // Captures a copy, because `open` is moved into `on_right_click` below and would be empty by
    // then if moved here.
    card.pointer_input.connect(&card, [open](InputEvent& event) {
        // Clicks of a mouse are left unused here and go on to others.
        if (!event.by_finger || !is_click(event, MouseButton::LEFT)) return;
        event.use();
        // Copied to the stack as in `on_right_click`: the handler and its capture may vanish with
        // the card while `run` is still going.
        const auto run = open;
        run();
    });
    on_right_click(card, std::move(open));
}

} // namespace kt
