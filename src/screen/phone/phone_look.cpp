/*
 * Gives the phone's controls their common look: a theme for buttons and labels, and helpers for
 * panels and for buttons that call a function. Styles are values here, built or copied, changed
 * and then handed over.
 */
#include "screen/phone/phone_look.h"

#include "engine/ui/button.h"
#include "engine/ui/panel.h"

namespace kt {

static FlatStyle face(const Color& background, const Color& border) {
    FlatStyle style;
    style.background = background;
    style.border_color = border;
    style.border = 1;
    style.radius = 8;
    style.margin = 4;
    return style;
}

Theme phone_theme() {
    constexpr ControlKind BUTTON = ControlKind::BUTTON;
    const FlatStyle normal = face({0.09, 0.12, 0.16}, PHONE_LINE);
    Theme theme;
    theme.set(BUTTON, SizeItem::FONT, 15);
    theme.set(ControlKind::LABEL, SizeItem::FONT, 15);
    theme.set(BUTTON, StyleItem::NORMAL, normal);
    theme.set(BUTTON, StyleItem::HOVER, normal); // a finger doesn't hover
    theme.set(BUTTON, StyleItem::PRESSED, face({0.2, 0.32, 0.42}, PHONE_LINE));
    theme.set(BUTTON, StyleItem::DISABLED, face({0.06, 0.075, 0.1}, PHONE_LINE.with_alpha(0.4)));
    theme.set(BUTTON, StyleItem::FOCUS, {});
    theme.set(BUTTON, ColorItem::TEXT_DISABLED, {0.45, 0.48, 0.52});
    return theme;
}

void make_dense(Panel& panel) {
    // Works on a copy of the present style, so border and margin stay as they are and only the
    // background's opacity changes.
    FlatStyle style = panel.look(StyleItem::NORMAL);
    style.background.a = 0.985;
    panel.set_style(style);
}

FlatStyle phone_panel(const Color& background, double margin) {
    FlatStyle style;
    style.background = background;
    style.border_color = PHONE_LINE;
    style.border = {0, 1, 0, 0};
    style.margin = margin;
    return style;
}

Button& phone_button(Node& parent, std::string_view text, std::function<void()> press, const Vec2& least) {
    auto& button = parent.add<Button>(text);
    // As the text is clipped, a long label needn't widen the button. It also grows with its row,
    // unless the caller turns `expand` off as the bar's status row does.
    button.set_custom_minimum(least);
    button.set_clip_text(true);
    button.focus_mode = FocusMode::NONE; // or keys would no longer reach the game
    button.expand = true;
    button.pressed.connect(&button, std::move(press));
    return button;
}

} // namespace kt
