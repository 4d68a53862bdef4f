#pragma once

#include <memory>
#include <vector>

#include "engine/base/math.h"
#include "engine/ui/style.h"

namespace kt {

// clang-format off
enum class ControlKind : uint8_t {
    ANY, // in a control's own items: whatever it is
    CONTROL, PANEL, BOX, GRID, WRAP_ROW, SCROLL_AREA, LABEL, BUTTON, LINK, CHECK_BOX, OPTION_LIST, SLIDER,
    NUMBER_BOX, TEXT_FIELD, PROGRESS_BAR, TAB_BAR, ROW_LIST, COLUMN_LIST, RICH_TEXT, SCROLL_BAR, SEPARATOR, MENU,
    TOOLTIP, DIALOG
};

// NORMAL is the background of what has no states. SELECTED serves rows, tabs and marked text, FILL the part of a bar
// that counts, GRIP what is dragged.
enum class StyleItem : uint8_t { NORMAL, HOVER, PRESSED, DISABLED, FOCUS, SELECTED, TITLE, FILL, GRIP };

enum class ColorItem : uint8_t {
    TEXT, TEXT_HOVER, TEXT_PRESSED, TEXT_FOCUS, TEXT_DISABLED, TEXT_SELECTED, TITLE, PLACEHOLDER, CARET, SHADOW, OUTLINE,
    LINE // of separators, guides and ticks
};

// Up to TITLE_FONT the sizes of texts, which can be raised together.
enum class SizeItem : uint8_t {
    FONT, NORMAL_FONT, BOLD_FONT, MONO_FONT, TITLE_FONT,
    GAP,        // between neighbours, icon and text, rows; of grids and tables across
    GAP_Y,      // of grids and tables down
    LINE_GAP,   // added between the lines of a text
    SHADOW_X, SHADOW_Y, OUTLINE, // widths
    THICKNESS   // of bars, grips and marks that fold rows
};
// clang-format on

// How controls look: their styles, colours and sizes. A control takes each item from its own theme, where it stands
// under `ANY`; else from the nearest parent's theme that has it for its kind; else from `standard`.
class Theme {
public:
    // The built-in look: what no parent says. Items under `ANY` here hold for every kind.
    static const Theme& standard();
    // Every text size of the standard look, each for its own kind: set on a root, it lets `raise_font_sizes` reach all
    // that stands below.
    static Theme with_font_sizes();
    // An item of `standard` for a kind: its own or the one under `ANY`; without either it paints nothing or is 0.
    static const FlatStyle& standard_style(ControlKind kind, StyleItem item);
    static const Color& standard_color(ControlKind kind, ColorItem item);
    static double standard_size(ControlKind kind, SizeItem item);

    void set(ControlKind kind, StyleItem item, const FlatStyle& style);
    void set(ControlKind kind, ColorItem item, const Color& color);
    void set(ControlKind kind, SizeItem item, double size);
    void set(StyleItem item, const FlatStyle& style) { set(ControlKind::ANY, item, style); }
    void set(ColorItem item, const Color& color) { set(ControlKind::ANY, item, color); }
    void set(SizeItem item, double size) { set(ControlKind::ANY, item, size); }

    // Null where this theme has no such item.
    const FlatStyle* find(ControlKind kind, StyleItem item) const;
    const Color* find(ControlKind kind, ColorItem item) const;
    const double* find(ControlKind kind, SizeItem item) const;

    // Lifts every text size below `least` that has an entry here. True when one changed.
    bool raise_font_sizes(double least);

    // Rises with each change, so that whoever has measured with this theme knows to measure again.
    uint32_t version() const { return _version; }

private:
    template <class T> struct Entry {
        uint16_t key; // kind and item
        T value;
    };
    template <class T> static const T* _find(const std::vector<Entry<T>>& entries, uint16_t key);
    template <class T> void _set(std::vector<Entry<T>>& entries, uint16_t key, const T& value);

    std::vector<Entry<FlatStyle>> _styles; // sorted by key
    std::vector<Entry<Color>> _colors;
    std::vector<Entry<double>> _sizes;
    uint32_t _version = 0;
};

} // namespace kt
