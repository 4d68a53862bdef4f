#pragma once

#include <span>
#include <vector>

namespace kt {

class ColumnList;
class Control;
class TabBar;
enum class Direction;

// Where the focus of a pad can stop in a window, and where it begins.

std::vector<Control*> pad_stops(Control& below); // each before those in it
// The most useful of them: on the open page if there is one.
Control* first_stop(Control& window, std::span<Control* const> stops);
// Where the focus may come by itself: neither to a text field, nor to a button that closes the window, undocks or costs.
bool is_useful(const Control& stop);

TabBar* find_tabs(Control& below); // the one that stands highest in a window; null without any
int next_tab(const TabBar& bar, int step); // passes by disabled ones; wraps

// Whether a list has no use for a move that way: the focus may leave it.
bool lets_out(const ColumnList& list, Direction way);

} // namespace kt
