/*
 * Compares items, hulls and ships side by side, one column for each entry. put() and take_out()
 * change the list, refresh() reads the info page of each entry into a sheet, and _add_table() lays
 * the compared sheets out. Heads, values and the scroll bar below are separate scroll views, which
 * update() keeps at the same horizontal position. Labels and values are separate too, so their
 * rows match just because both sides get the same number of cells and equal heights.
 */
#include "screen/windows/compare_window.h"

#include <algorithm>

#include "data/data.h"
#include "engine/base/counted.h"
#include "engine/base/text.h"
#include "engine/ui/box.h"
#include "engine/ui/button.h"
#include "engine/ui/check_box.h"
#include "engine/ui/grid.h"
#include "engine/ui/label.h"
#include "engine/ui/scroll.h"
#include "engine/ui/separator.h"
#include "engine/ui/text_layout.h"
#include "game/game.h"
#include "screen/context_menu.h"
#include "screen/core/widgets.h"
#include "screen/hud.h"
#include "screen/keys/controls.h"
#include "screen/windows/comparison.h"
#include "screen/windows/info_page.h"

namespace kt {

static constexpr double LABEL_WIDTH = 210, VALUE_WIDTH = 170, GAP = 8, LINE_GAP = 3, TEXT = 13, HEADING = 12;
static constexpr double BAR_ROOM = 30; // the heads can be scrolled as far as the values, which have a bar beside them
static constexpr Color BEST{0.5, 0.9, 0.55}, MISSING{0.45, 0.5, 0.55}, VALUE{0.85, 0.91, 0.96};

CompareWindow::CompareWindow(Hud& hud) : Window(hud) {
    auto& bar = body.add<Row>(10);
    _count = &add_label(bar, "", 12, C_DIM);
    _count->expand = true;
    const auto write = [this] { refresh(); };
    // The boxes are bound to _all and _bonuses, the two values that refresh() checks for a change.
    add_option(bar, "Show all stats", _all, write).set_tooltip("Also list stats that are the same on every entry");
    add_option(bar, "Bonused values", _bonuses, write)
        .set_tooltip("On: modules use your active ship's bonuses and hulls their hull bonuses / current fit (Show "
                     "Info's last column).\nOff: plain base values.");
    add_costly_button(bar, "Clear", [this] {
        entries.clear();
        renew();
    });
    _hint = &add_label(body, "", 13, C_DIM);
    Controls::instance->prompt_label(
        *_hint,
        "Right-click any item, module or ship (inventory, market, fitting, ship tree, shipyard, space) and pick "
        "\"Add to comparison\".");
    _hint->set_wrap(Wrap::WORDS);
    // Heads and labels stay in sight while the values between them are scrolled.
    const auto add_beside_labels = [&](ScrollMode across) {
        // An empty block as wide as the labels, so that heads and scroll bar start where the
        // values do.
        auto& row = body.add<Row>(GAP);
        row.add<Control>().set_custom_minimum({LABEL_WIDTH, 0});
        return &row.add<Scroll>(across, ScrollMode::OFF);
    };
    Scroll* heads_view = add_beside_labels(ScrollMode::NO_BAR);
    _heads = &heads_view->add<Row>(GAP);
    _table = &body.add<Scroll>();
    _table->expand = true;
    auto& table = _table->add<Row>(GAP);
    _labels = &table.add<Column>(LINE_GAP);
    _labels->set_custom_minimum({LABEL_WIDTH, 0});
    // Scrolls sideways without a bar of its own; up and down it moves with the labels inside
    // _table.
    auto& values_view = table.add<Scroll>(ScrollMode::NO_BAR, ScrollMode::OFF);
    _values = &values_view.add<Grid>(1, GAP, LINE_GAP);
    Scroll* scroll_bar = add_beside_labels(ScrollMode::AUTO);
    // Has no content: its width alone gives the scroll bar its range.
    _bar_length = &scroll_bar->add<Control>();
    // Heads come first and the bar last; refresh() relies on that order when it hides them.
    _aside = {heads_view, &values_view, scroll_bar};
    for (Scroll* view : _aside) view->expand = view->follows_focus = true;
}

// ---- what is compared

bool CompareWindow::has(const CompareEntry& entry) const { return std::ranges::find(entries, entry) != entries.end(); }

void CompareWindow::put(const CompareEntry& entry) {
    // Equality follows the subject's type, so two hull records with the same things aboard count
    // as one entry.
    if (entry == CompareEntry() || has(entry)) return;
    entries.push_back(entry);
    // The title is read for the message alone. An entry without one is announced as "?" and then
    // dropped by refresh().
    const std::string title = _page_of(entry).title;
    game.msg(strf("Added %s to comparison (%d)", title.empty() ? "?" : title, entries.size()));
    renew();
}

void CompareWindow::take_out(const CompareEntry& entry) {
    std::erase(entries, CompareEntry(entry)); // it may be the one in the list
    renew();
}

// Reads the same page that a click on the head opens, so the table draws on what Show Info tells.
WrittenPage CompareWindow::_page_of(const CompareEntry& entry) const {
    return hud.read_page([&] { hud.info_page().show_subject(entry); });
}

// Offers adding or removing, whichever applies, and opening the comparison as soon as it holds
// something. The actions keep their own copy of the subject, because they run after this call has
// returned.
void CompareWindow::add_menu_items(const CompareEntry& subject) {
    if (subject == CompareEntry()) return;
    if (has(subject))
        hud.menu->add_item("Remove from comparison", [this, subject] { take_out(subject); });
    else
        hud.menu->add_item("Add to comparison", [this, subject] { put(subject); });
    if (entries.empty()) return;
    hud.menu->add_item(strf("Open comparison (%d)", entries.size()), [this] {
        renew();
        open();
    });
}

void CompareWindow::update(double) {
    // The view that differs from the last common position is the one the player moved. With
    // _across at 0 and the bar dragged to 120, the heads and values are set to 120 too.
    const auto moved = std::ranges::find_if(_aside, [this](Scroll* view) { return view->scroll().x != _across; });
    if (moved == _aside.end()) return;
    _across = (*moved)->scroll().x;
    for (Scroll* view : _aside) view->set_scroll({_across, 0});
}

// ---- the table

void CompareWindow::refresh() {
    // Sees the two options but not the list, which is why code that changes the entries calls
    // renew() instead.
    if (!changed(_all, _bonuses)) return;
    std::vector<InfoSheet> pages;
    // The list is emptied and filled again with the entries that still have a page, such as ships
    // not yet sold. This keeps entries and pages in step: _add_table() pairs them by index.
    for (const CompareEntry& entry : std::exchange(entries, {})) {
        const WrittenPage page = _page_of(entry);
        if (page.title.empty()) continue;
        entries.push_back(entry);
        pages.push_back(sheet_of(page));
    }
    const size_t count = entries.size();
    _count->set_text(counted(std::ssize(entries), "item") + (count == 1 ? "  ·  add another to compare" : ""));
    _hint->set_visible(count < 2);
    for (Control* part : std::initializer_list<Control*>{_aside.front(), _table, _aside.back()})
        part->set_visible(count > 0);
    for (Control* part : std::initializer_list<Control*>{_heads, _labels, _values}) part->remove_children();
    if (count > 0) _add_table(pages);
}

// A missing value stays grey even if it is marked best.
static Color color_of(const ComparedLine::Value& value) {
    return value.text.empty() ? MISSING : value.best ? BEST : VALUE;
}

void CompareWindow::_add_table(const std::vector<InfoSheet>& pages) {
    for (size_t i = 0; i < pages.size(); ++i) _add_head(entries[i], pages[i]);
    // Must come before the width is taken below, so that the bar's range includes this room. Three
    // heads at their minimum of 170 give 3 x 170 + 30 + 3 x 8 = 564.
    _heads->add<Spacer>(BAR_ROOM);
    _bar_length->set_custom_minimum({_heads->minimum_size().x, 0});

    // The grid fills row by row, so each row needs exactly one cell for each page; one too few
    // would shift the values after it into wrong columns.
    _values->columns = static_cast<int>(pages.size());
    std::vector<std::pair<Label*, Label*>> lines; // a label and its first value
    const auto write = [&](std::string_view text, double size, const Color& color) {
        Label& label = add_label(*_labels, text, size, color);
        label.set_text_align(Align::BEGIN, Align::BEGIN);
        label.set_overflow(Overflow::ELLIPSIS);
        return &label;
    };
    const std::vector<ComparedLine> compared = compare(pages, _bonuses, _all);
    if (compared.empty()) write(_all ? "No stats" : "No differences", TEXT, C_DIM);
    // Null until the first line, so that a first section with an empty name still gets its
    // "GENERAL" heading. It points into compared, which must outlive the loop.
    const std::string* section = nullptr;
    for (const ComparedLine& line : compared) {
        if (!section || *section != line.section) {
            section = &line.section;
            write(section->empty() ? "GENERAL" : to_upper(*section), HEADING, C_ACCENT);
            // Empty cells of the heading's size hold the row open on the value side.
            for (size_t i = 0; i < pages.size(); ++i) add_label(*_values, "", HEADING);
        }
        Label* label = write(line.label, TEXT, C_DIM);
        // The label is cut off with an ellipsis when too long; the tooltip has it in full.
        label->set_tooltip(line.label);
        Label* first = nullptr;
        for (const ComparedLine::Value& value : line.values) {
            Label& cell = add_label(*_values, value.text.empty() ? "-" : value.text, TEXT, color_of(value));
            cell.set_wrap(Wrap::WORDS);
            cell.set_text_align(Align::BEGIN, Align::BEGIN);
            cell.set_custom_minimum({VALUE_WIDTH, 0});
            if (!first) first = &cell;
        }
        lines.emplace_back(label, first);
    }
    // Long values take several lines, and their label as much room.
    settle();
    // The height is known just after layout, when the wrapped cells have their final size. The
    // first cell stands for its row, so each line needs at least one value.
    for (const auto& [label, first] : lines) label->set_custom_minimum({0, first->size().y});
}

// In as many lines as it takes.
static void break_text(Button& button, double width) {
    std::vector<std::string> lines;
    for (const TextLine& line : break_lines(Font::regular(), button.text(), button.look(SizeItem::FONT), Wrap::WORDS,
                                            width - button.look(StyleItem::NORMAL).margin.sum().x))
        lines.emplace_back(line.of(button.text()));
    button.set_text(joined(lines, "\n"));
}

void CompareWindow::_add_head(const CompareEntry& entry, const InfoSheet& page) {
    auto& head = _heads->add<Column>(2);
    head.set_custom_minimum({VALUE_WIDTH, 0});
    auto& row = head.add<Row>(4);
    if (!page.icon.empty() && GameData::icon(page.icon)) add_item_icon(row, page.icon, 36);
    // Holds a copy of the entry, as the list may be rebuilt while this head's actions are still in
    // use.
    const auto show = [this, entry] { hud.info_page().show_subject(entry); };
    if (on_phone) row.add<Spacer>(); // the name stands below: an X for thumbs leaves it no room
    // On a phone the title goes below the row instead of into it, and has the full column width
    // for its broken lines.
    Button& title = add_button(on_phone ? static_cast<Node&>(head) : row, page.title, show);
    title.set_flat(true);
    title.set_text_align(Align::BEGIN);
    title.set_clip_text(true);
    if (on_phone) break_text(title, VALUE_WIDTH);
    title.set_look(ColorItem::TEXT, C_ACCENT);
    title.set_tooltip(strf("%s\n%s\nClick: Show Info · Right-click: Preview and more", page.title, page.subtitle));
    title.expand = !on_phone;
    // Takes the name from the page and not from the button, whose text may contain line breaks by
    // now.
    on_right_click(title, [this, name = page.title, show] {
        hud.menu->begin(name);
        hud.menu->add_info(show);
        hud.menu->popup();
    });
    add_costly_button(row, " X ", [this, entry] { take_out(entry); }).set_tooltip("Remove from comparison");
    Label& subtitle = add_label(head, page.subtitle, 11, C_DIM);
    subtitle.set_wrap(Wrap::WORDS);
}

} // namespace kt
