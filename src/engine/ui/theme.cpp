/*
 * Keeps styles, colours and sizes in three vectors sorted by a number made of kind and item, and
 * fills one such theme with the built-in look. Setting a value goes through `_set`, which holds
 * the order and counts the version; reading goes through `_find`, a binary search that relies on
 * that order. `find` answers for the exact kind only, while the `standard_` functions try the
 * kind, then `ANY`, then an empty value. The built-in theme is made on first use and shared from
 * then on.
 */
#include "engine/ui/theme.h"

#include <algorithm>

#include "engine/ui/framed.h"

namespace kt {

namespace {

// The same items that `raise_font_sizes` picks out by their order in the enum. A new text size has
// to be listed here too, or it gets neither the default of 13 nor an entry in `with_font_sizes`.
constexpr SizeItem FONT_SIZES[] = {SizeItem::FONT, SizeItem::NORMAL_FONT, SizeItem::BOLD_FONT, SizeItem::MONO_FONT,
                                   SizeItem::TITLE_FONT};

// The kind fills the high byte and the item the low one, so entries sort by kind first. BUTTON is
// 8 and GAP is 5, which gives 8 * 256 + 5 = 2053. Both enums are a byte wide, so two pairs cannot
// share a key within one vector.
template <class Item> uint16_t key_of(ControlKind kind, Item item) {
    return static_cast<uint16_t>(static_cast<unsigned>(kind) << 8 | static_cast<unsigned>(item));
}

FlatStyle plain(const Color& background, double margin = 0, double radius = 0) {
    FlatStyle style;
    style.background = background;
    style.margin = margin;
    style.radius = radius;
    return style;
}

// The order of the blocks does not matter, since a kind's own entry beats the one under `ANY` at
// lookup and not by being set later. Items without any entry, such as LINE_GAP or SHADOW_X, come
// out of `standard_size` as 0.
Theme make_standard() {
    using K = ControlKind;
    using S = StyleItem;
    using C = ColorItem;
    using Z = SizeItem;
    Theme theme;
    const Color text(0.82, 0.9, 0.95), bright(0.85, 0.93, 0.97), white(0.95, 0.99, 1), dim(0.4, 0.45, 0.5);
    const Color line(0.35, 0.6, 0.7, 0.5), marked(0.25, 0.4, 0.48, 0.8), clear(0, 0, 0, 0);

    // What every kind has unless it says otherwise.
    for (const C item : {C::TEXT, C::TEXT_HOVER, C::TEXT_PRESSED, C::TEXT_FOCUS, C::TEXT_SELECTED, C::CARET})
        theme.set(K::ANY, item, text);
    theme.set(K::ANY, C::TEXT_DISABLED, dim);
    theme.set(K::ANY, C::PLACEHOLDER, dim);
    theme.set(K::ANY, C::TITLE, Color(0.45, 0.8, 0.95));
    theme.set(K::ANY, C::SHADOW, clear);
    theme.set(K::ANY, C::OUTLINE, clear);
    theme.set(K::ANY, C::LINE, line);
    // Kinds below set only what differs from 13: FONT is 12 for tab bars and tooltips, TITLE_FONT
    // is 12 for column lists and 15 for dialogs.
    for (const Z item : FONT_SIZES) theme.set(K::ANY, item, 13);
    theme.set(K::ANY, Z::GAP, 4);
    theme.set(K::ANY, Z::GAP_Y, 4);

    theme.set(K::PANEL, S::NORMAL, framed({0.03, 0.05, 0.07, 0.86}, line, 8));

    const FlatStyle normal = framed({0.1, 0.16, 0.2, 0.92}, {0.35, 0.6, 0.7, 0.45}, 5);
    const FlatStyle hover = framed({0.16, 0.28, 0.34, 0.95}, {0.5, 0.8, 0.9, 0.7}, 5);
    const FlatStyle pressed = framed({0.25, 0.45, 0.5, 1}, {0.6, 0.9, 1, 0.8}, 5);
    // Shared beyond the buttons: check boxes, sliders, typed fields and tab bars use it too, so a
    // change here shows in all of them.
    const FlatStyle disabled = framed({0.07, 0.09, 0.11, 0.7}, {0.2, 0.3, 0.35, 0.4}, 5);
    for (const K kind : {K::BUTTON, K::OPTION_LIST}) {
        theme.set(kind, S::NORMAL, normal);
        theme.set(kind, S::HOVER, hover);
        theme.set(kind, S::PRESSED, pressed);
        theme.set(kind, S::DISABLED, disabled);
        theme.set(kind, C::TEXT, bright);
        for (const C item : {C::TEXT_HOVER, C::TEXT_PRESSED, C::TEXT_FOCUS}) theme.set(kind, item, white);
    }
    theme.set(K::LINK, C::TEXT, Color(0.45, 0.8, 0.95));
    for (const C item : {C::TEXT_HOVER, C::TEXT_PRESSED, C::TEXT_FOCUS}) theme.set(K::LINK, item, white);

    // The box of the tick; its style goes on around the tick, not the text.
    theme.set(K::CHECK_BOX, S::NORMAL, framed({0.04, 0.07, 0.09, 0.95}, line, 0));
    theme.set(K::CHECK_BOX, S::HOVER, framed({0.1, 0.16, 0.2, 0.95}, {0.5, 0.8, 0.9, 0.7}, 0));
    theme.set(K::CHECK_BOX, S::DISABLED, disabled);
    theme.set(K::CHECK_BOX, S::FILL, plain({0.45, 0.8, 0.95, 1}, 0, 1));
    theme.set(K::CHECK_BOX, Z::GAP, 6);

    theme.set(K::SLIDER, S::NORMAL, framed({0.04, 0.07, 0.09, 0.95}, {0.35, 0.6, 0.7, 0.4}, 0));
    theme.set(K::SLIDER, S::FILL, plain({0.3, 0.52, 0.6, 1}, 0, 2));
    theme.set(K::SLIDER, S::GRIP, framed({0.55, 0.75, 0.83, 1}, {0.75, 0.93, 1, 0.9}, 0));
    theme.set(K::SLIDER, S::HOVER, framed({0.75, 0.92, 1, 1}, {0.9, 1, 1, 1}, 0));
    theme.set(K::SLIDER, S::DISABLED, disabled);
    theme.set(K::SLIDER, Z::THICKNESS, 5);

    const FlatStyle typed = framed({0.02, 0.035, 0.05, 0.95}, {0.35, 0.6, 0.7, 0.45}, 5);
    for (const K kind : {K::TEXT_FIELD, K::NUMBER_BOX}) {
        theme.set(kind, S::NORMAL, typed);
        theme.set(kind, S::FOCUS, framed(clear, {0.5, 0.8, 0.9, 0.9}, 5));
        theme.set(kind, S::DISABLED, disabled);
        theme.set(kind, S::SELECTED, plain(marked));
        theme.set(kind, C::CARET, white);
    }

    theme.set(K::PROGRESS_BAR, S::NORMAL, plain({0.1, 0.1, 0.12, 0.9}));
    theme.set(K::PROGRESS_BAR, S::FILL, plain({0.45, 0.8, 0.95, 1}));

    theme.set(K::SCROLL_BAR, S::NORMAL, plain({0.03, 0.05, 0.07, 0.5}, 0, 3));
    theme.set(K::SCROLL_BAR, S::GRIP, plain({0.35, 0.6, 0.7, 0.5}, 0, 3));
    theme.set(K::SCROLL_BAR, S::HOVER, plain({0.45, 0.72, 0.82, 0.75}, 0, 3));
    theme.set(K::SCROLL_BAR, S::PRESSED, plain({0.6, 0.9, 1, 0.85}, 0, 3));
    theme.set(K::SCROLL_BAR, Z::THICKNESS, 8);

    theme.set(K::TAB_BAR, S::NORMAL, framed({0.06, 0.09, 0.12, 0.85}, {0.3, 0.5, 0.6, 0.3}, 5));
    theme.set(K::TAB_BAR, S::SELECTED, framed({0.16, 0.28, 0.34, 0.95}, {0.5, 0.8, 0.9, 0.7}, 5));
    theme.set(K::TAB_BAR, S::HOVER, framed({0.1, 0.17, 0.21, 0.92}, {0.4, 0.65, 0.75, 0.5}, 5));
    theme.set(K::TAB_BAR, S::DISABLED, disabled);
    theme.set(K::TAB_BAR, C::TEXT, Color(0.6, 0.68, 0.74));
    theme.set(K::TAB_BAR, C::TEXT_SELECTED, white);
    theme.set(K::TAB_BAR, Z::FONT, 12);
    theme.set(K::TAB_BAR, Z::GAP, 2);

    const FlatStyle row = framed({0.07, 0.14, 0.18, 0.95}, {0.5, 0.8, 0.9, 0.8}, 2); // dark: rows may be red
    const FlatStyle row_hover = framed({0.25, 0.4, 0.48, 0.25}, clear, 2);
    const Color neutral(0.85, 0.9, 0.95);
    for (const K kind : {K::ROW_LIST, K::COLUMN_LIST}) {
        theme.set(kind, S::SELECTED, row);
        theme.set(kind, S::HOVER, row_hover);
        theme.set(kind, C::TEXT, neutral);
        // Needed although it equals TEXT: without it a selected row would take the slightly
        // different colour under `ANY`, and its text would change tint with the selection.
        theme.set(kind, C::TEXT_SELECTED, neutral);
        theme.set(kind, Z::GAP_Y, 3);
        theme.set(kind, Z::THICKNESS, 14);
    }
    theme.set(K::ROW_LIST, S::NORMAL, framed({0.02, 0.035, 0.05, 0.6}, {0.3, 0.5, 0.6, 0.3}, 4));
    theme.set(K::COLUMN_LIST, S::TITLE, framed({0.08, 0.13, 0.16, 1}, {0.3, 0.5, 0.6, 0.4}, 3));
    theme.set(K::COLUMN_LIST, C::TITLE, neutral);
    theme.set(K::COLUMN_LIST, Z::TITLE_FONT, 12);
    theme.set(K::COLUMN_LIST, Z::GAP, 6);

    theme.set(K::RICH_TEXT, S::SELECTED, plain(marked));
    theme.set(K::RICH_TEXT, Z::GAP, 14);
    theme.set(K::RICH_TEXT, Z::GAP_Y, 3);

    const Color ground(0.04, 0.065, 0.09);
    theme.set(K::MENU, S::NORMAL, framed(ground, {0.45, 0.72, 0.82, 0.7}, 5));
    theme.set(K::MENU, S::HOVER, plain({0.2, 0.35, 0.42, 0.95}, 0, 2));
    theme.set(K::MENU, C::TITLE, Color(0.6, 0.68, 0.74));
    theme.set(K::MENU, Z::GAP_Y, 5);
    theme.set(K::TOOLTIP, S::NORMAL, framed(ground, line, 6));
    theme.set(K::TOOLTIP, Z::FONT, 12);
    theme.set(K::DIALOG, S::NORMAL, framed(ground, {0.45, 0.72, 0.82, 0.7}, 12));
    theme.set(K::DIALOG, Z::TITLE_FONT, 15);
    theme.set(K::SEPARATOR, Z::THICKNESS, 1);
    return theme;
}

} // namespace

// The search stops at the first key that is not smaller, which may belong to another item, hence
// the second test. The pointer leads into the vector, so a later `set` that inserts an entry can
// leave it dangling.
template <class T> const T* Theme::_find(const std::vector<Entry<T>>& entries, uint16_t key) {
    const auto at = std::ranges::lower_bound(entries, key, {}, &Entry<T>::key);
    return at != entries.end() && at->key == key ? &at->value : nullptr;
}

// Setting the value that is there already leaves the version alone, so nobody measures again for
// nothing. A new entry goes in where the search stopped, which keeps the vector sorted for
// `_find`.
template <class T> void Theme::_set(std::vector<Entry<T>>& entries, uint16_t key, const T& value) {
    const auto at = std::ranges::lower_bound(entries, key, {}, &Entry<T>::key);
    if (at != entries.end() && at->key == key) {
        if (at->value == value) return;
        at->value = value;
    } else {
        entries.insert(at, {key, value});
    }
    ++_version;
}

const Theme& Theme::standard() {
    // Built by the first call and kept until the program ends, so references and pointers into it
    // stay good.
    static const Theme theme = make_standard();
    return theme;
}

// SLIDER has no GAP of its own and gets the 4 under `ANY`; CHECK_BOX has one and gets 6. Null only
// when both are missing.
template <class Item> static auto find_standard(ControlKind kind, Item item) {
    const auto* found = Theme::standard().find(kind, item);
    return found ? found : Theme::standard().find(ControlKind::ANY, item);
}

const FlatStyle& Theme::standard_style(ControlKind kind, StyleItem item) {
    // Static because the function returns a reference, which must outlive the call.
    static const FlatStyle none;
    const FlatStyle* found = find_standard(kind, item);
    return found ? *found : none;
}

const Color& Theme::standard_color(ControlKind kind, ColorItem item) {
    static const Color none(0, 0, 0, 0);
    const Color* found = find_standard(kind, item);
    return found ? *found : none;
}

double Theme::standard_size(ControlKind kind, SizeItem item) {
    const double* found = find_standard(kind, item);
    return found ? *found : 0;
}

// Writes the resolved size under each kind instead of one entry under `ANY`, because a parent's
// theme is asked for the kind of the control below it. TAB_BAR thus gets 12 for FONT and 13 for
// its other text sizes.
Theme Theme::with_font_sizes() {
    Theme theme;
    // Runs over the numbers of the enum, so CONTROL has to stay the first kind after `ANY` and
    // DIALOG the last; a kind added behind DIALOG would be left out.
    for (auto number = static_cast<int>(ControlKind::CONTROL); number <= static_cast<int>(ControlKind::DIALOG);
         ++number) {
        const auto kind = static_cast<ControlKind>(number);
        for (const SizeItem item : FONT_SIZES) theme.set(kind, item, standard_size(kind, item));
    }
    return theme;
}

void Theme::set(ControlKind kind, StyleItem item, const FlatStyle& style) { _set(_styles, key_of(kind, item), style); }
void Theme::set(ControlKind kind, ColorItem item, const Color& color) { _set(_colors, key_of(kind, item), color); }
void Theme::set(ControlKind kind, SizeItem item, double size) { _set(_sizes, key_of(kind, item), size); }

const FlatStyle* Theme::find(ControlKind kind, StyleItem item) const { return _find(_styles, key_of(kind, item)); }
const Color* Theme::find(ControlKind kind, ColorItem item) const { return _find(_colors, key_of(kind, item)); }
const double* Theme::find(ControlKind kind, SizeItem item) const { return _find(_sizes, key_of(kind, item)); }

// With `least` 13, an entry of 12 becomes 13 and one of 15 stays. Sizes are never lowered again,
// and items without an entry get none. Keys stay as they are, so the order holds, and the version
// rises once however many sizes changed.
bool Theme::raise_font_sizes(double least) {
    bool raised = false;
    for (auto& [key, size] : _sizes) {
        // The low byte of the key is the item. The comparison counts on all text sizes standing
        // before GAP in the enum.
        if (static_cast<SizeItem>(key & 0xFF) > SizeItem::TITLE_FONT || size >= least) continue;
        size = least;
        raised = true;
    }
    if (raised) ++_version;
    return raised;
}

} // namespace kt
