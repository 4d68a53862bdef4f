/*
 * Builds the context menu and runs what is chosen in it. A menu starts with menu_begin(), gets its
 * entries and ends with menu_popup(). An entry's id is its index in context_actions, which the
 * main menu and its submenus share, so on_context() can serve them all.
 */
#include "engine/ui/dialog.h"
#include "engine/ui/popup_menu.h"
#include "engine/ui/view.h"
#include "game/game.h"
#include "screen/dev/dev_console.h"
#include "screen/hud.h"
#include "screen/keys/controls.h"

namespace kt {

// Entries that open a submenu run nothing: their ids lie beyond those of all actions.
static constexpr int SUBMENU_ID = 1'000'000;

// Also drops the subject of the last menu, so a caller sets dev_subject after this call, not
// before.
void Hud::menu_begin(std::string_view title) {
    context_menu->clear_items();
    context_actions.clear();
    context_title = title;
    dev_subject = {};
    if (!title.empty()) context_menu->add_separator(std::string(title));
}

// Does nothing at the top or after another separator, the title included, so callers needn't check
// whether a group came out empty.
void Hud::menu_separator() {
    const int count = context_menu->item_count();
    if (count > 0 && !context_menu->is_separator(count - 1)) context_menu->add_separator();
}

void Hud::menu_item(std::string_view text, std::function<void()> run, bool enabled) {
    menu_submenu_item(*context_menu, text, std::move(run), enabled);
}

PopupMenu& Hud::menu_submenu(std::string_view label, PopupMenu* under) {
    PopupMenu& above = under ? *under : *context_menu;
    PopupMenu& submenu = above.add_submenu(std::string(label), SUBMENU_ID + above.item_count());
    submenu.chosen.connect(this, [this](int id) { on_context(id); });
    return submenu;
}

// The id is the list's size before the function is added, so nothing may come between the two. An
// entry with an empty function must be disabled, since on_context() calls it unchecked.
void Hud::menu_submenu_item(PopupMenu& menu, std::string_view text, std::function<void()> run, bool enabled) {
    Controls::instance->menu_item(menu, text, static_cast<int>(context_actions.size()));
    if (!enabled) menu.set_item_enabled(menu.item_count() - 1, false);
    context_actions.push_back(std::move(run));
}

void Hud::menu_popup(std::optional<Vec2> at) {
    // The console may add entries too, so it comes before the test for an empty menu.
    console->add_context_menu(*this, context_title, dev_subject);
    if (context_actions.empty()) return;
    // A group at the end may have stayed empty; only a separator without text goes.
    if (const int last = context_menu->item_count() - 1;
        context_menu->is_separator(last) && context_menu->item_text(last).empty())
        context_menu->remove_item(last);
    Vec2 place = at.value_or(view()->pointer());
    if (!at && place.x < 0) { // a pad has a focus instead, and a finger may rest on a phone's bar, below all of this
        if (const Control* focus = view()->focused())
            place = focus->canvas_rect().center();
        else if (on_phone)
            place.y = size().y;
    }
    context_menu->open(place);
}

void Hud::on_context(int id) {
    if (id < 0 || id >= static_cast<int>(context_actions.size())) return;
    // A copy, because menu_begin() clears context_actions and would destroy the function while it
    // runs.
    const auto run = context_actions[id]; // which may begin the next menu
    run();
}

void Hud::ask_text(std::string_view title, std::string_view text, std::function<void(const std::string&)> done) {
    auto& dialog = add<Dialog>(title);
    auto& field = dialog.body().add<TextField>(text);
    dialog.confirm_with(field);
    dialog.confirmed.connect(&dialog, [&field, done = std::move(done)] { done(field.text()); });
    dialog.open({280, 0});
    field.selects_on_focus = true;
    field.grab_focus();
}

} // namespace kt
