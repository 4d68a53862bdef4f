/*
 * Puts a command console over the upper part of the screen, with a log, a command line and, from
 * the first opening on, the cheat menu. input() picks out the keys that toggle the panel, complete
 * a word or recall a line, and lets the rest go on to the text field. A submitted line goes into
 * the history and then to the console, whose `printed` signal brings text back into the log.
 * Opening and closing both go through toggle().
 */
#include "screen/dev/console_window.h"

#include <algorithm>

#include "engine/base/text.h"
#include "engine/scene/actions.h"
#include "engine/ui/box.h"
#include "engine/ui/button.h"
#include "engine/ui/panel.h"
#include "engine/ui/rich_text.h"
#include "engine/ui/scroll.h"
#include "engine/ui/text_field.h"
#include "engine/ui/view.h"
#include "game/game.h"
#include "screen/core/widgets.h"
#include "screen/dev/catalogue.h"
#include "screen/dev/cheat_menu.h"
#include "screen/dev/dev_console.h"
#include "screen/hud.h"

namespace kt {

static constexpr double HEIGHT = 0.6; // share of the screen
static constexpr size_t MOST_CHOICES = 60;

ConsoleWindow::ConsoleWindow(DevConsole& console, Hud& hud) : _console(console) {
    mouse = MouseFilter::IGNORE;
    fill_parent();
    set_layer(LAYER);
    set_theme(Theme::with_font_sizes());
    set_always_running();
    listen(InputStage::TOOLS);

    // Between the zoom buttons and the cockpit, and below all windows.
    opener = &add_button(hud, "DEV", [this] { toggle(); });
    opener->move_to(1);
    opener->set_font_size(12);
    opener->set_tooltip("Dev cheat menu (` or F12)");
    opener->set_anchors(0, 1, 0, 1);
    opener->set_offsets(61, -34, 61, -10);
    opener->set_grow(Grow::END, Grow::BEGIN);

    FlatStyle face = framed({0.02, 0.035, 0.055}, {0.35, 0.62, 0.78}, 10);
    face.border = {0, 0, 0, 2};
    face.radius = 0;
    _panel = &add<Panel>(face);
    _panel->set_anchors(0, 0, 1, HEIGHT);
    _panel->hide();
    // A press beside everything leaves the command line as it is.
    _panel->pointer_input.connect(this, [this](InputEvent& event) {
        if (event.is_press(MouseButton::LEFT)) take_keys();
    });
    _content = &_panel->add<Row>(12);
    // Only the log's column is built now; toggle() adds the cheat menu to the same row later, so
    // it stands after the log.
    _build_log(*_content);
}

void ConsoleWindow::_build_log(Row& row) {
    auto& column = row.add<Column>(6);
    column.expand = true;
    _log = &column.add<RichText>();
    _log->expand = true;
    _log->follows_end = true;
    _log->set_selectable(true);
    _console.printed.connect(this, [this](std::string_view text) { _log->append(strf("[code]%s[/code]\n", text)); });

    _line = &column.add<TextField>();
    _line->set_look(SizeItem::FONT, 14);
    _line->set_placeholder("command  (help for the list, Tab completes, Esc closes)");
    _line->keeps_keys = true;
    // Passes a copy, because _submit() empties the field before it reads the line, and `text` may
    // be the field's own string.
    _line->submitted.connect(this, [this](const std::string& text) { _submit(std::string(text)); });
}

void ConsoleWindow::toggle() {
    if (is_open()) {
        _panel->set_floating(false);
        return _panel->hide();
    }
    // Built at the first opening and then kept, so what was chosen in its lists is still there
    // next time.
    if (!_cheats) {
        auto& scroll = _content->add<Scroll>();
        scroll.set_custom_minimum({CheatMenu::WIDTH, 0});
        _cheats = &scroll.add<CheatMenu>(_console);
    }
    // An open menu has to go first, or the next check would take it for a question and open the
    // panel as a modal popup on top of it.
    if (Control* popup = view()->top_popup(); popup && popup->kind() == ControlKind::MENU) popup->hide();
    // Over a question that the game asks, it can only be used as one more.
    if (view()->top_popup()) view()->open_popup(*_panel, Popup::MODAL);
    _panel->show();
    _line->set_text("");
    take_keys();
}

bool ConsoleWindow::is_open() const { return _panel->visible(); }
void ConsoleWindow::take_keys() { _line->grab_focus(); }
void ConsoleWindow::clear() { _log->clear(); }

// ---- keys

// Beside the 1 stands a "0" on Hungarian keyboards and a "ё" on Russian ones. Whoever types gets it, in the console only
// the digit: no command has such a letter.
bool ConsoleWindow::_is_typed(const InputEvent& event) const {
    // `physical` is the place on the keyboard and `key` what the layout makes of it, so a
    // difference between the two means that this place bears another sign.
    if (event.physical != Key::GRAVE) return false;
    const bool digit = event.key != Key::GRAVE;
    if (is_open()) return digit && !event.repeat; // while it is held, it may be the press that has opened it
    // Letters differ between upper and lower case and a sign such as "`" does not, so in a text
    // field of the game a letter is typed while "`" still opens the console.
    return view()->typing() && (digit || to_upper(event.text) != to_lower(event.text));
}

void ConsoleWindow::input(InputEvent& event, InputStage) {
    const bool leaves = Actions::matches(event, "ui_cancel"); // Escape, or a pad's button
    if (!event.pressed || (event.kind != InputKind::KEY && !leaves)) return;
    // Checked before any popup, so these keys work over one too. A held key is used up without
    // toggling again, or the panel would flicker.
    if (!_is_typed(event) && std::ranges::any_of(KEYS, [&](Key key) { return event.is_key(key); })) {
        if (!event.repeat) toggle();
        return event.use();
    }
    const Control* popup = view()->top_popup();
    // The panel is itself the top popup when it was opened over a question, and must then still
    // get its keys.
    if (!is_open() || (popup && popup != _panel)) return; // an open list has its keys first
    if (leaves) {
        toggle();
        return event.use();
    }
    const bool types = !event.ctrl && event.physical < Key::CTRL;
    // Typing while the log has the focus moves on to the command line within the same press, so
    // Tab already completes there. With Ctrl held the log keeps the focus.
    if (_log->has_focus() && types) take_keys();
    // Elsewhere, as in a number box of the cheat menu, Tab and the arrows are left to the control
    // that has the focus.
    if (!_line->has_focus()) return;
    if (event.is_key(Key::TAB))
        _complete();
    else if (event.is_key(Key::UP))
        _recall(-1);
    else if (event.is_key(Key::DOWN))
        _recall(1);
    else
        return;
    event.use();
}

void ConsoleWindow::_submit(std::string_view typed) {
    _line->set_text("");
    const std::string line = trimmed(typed);
    if (line.empty()) return;
    _history.add(line);
    _console.menu_run(line);
}

void ConsoleWindow::_recall(int step) {
    // With no history the typed text stays. Otherwise it is replaced, and a step behind the newest
    // line empties the field.
    if (!_history.empty()) _line->set_text(_history.step(step));
}

void ConsoleWindow::_complete() {
    const std::string& line = _line->text();
    std::vector<std::string_view> words;
    // Without a blank the first word is still being typed, so commands and aliases are offered;
    // after "give " it is the catalogue's words.
    if (line.find(' ') == std::string::npos) {
        for (const auto& [name, command] : _console.commands) words.push_back(name);
        for (const auto& alias : DevConsole::ALIASES) words.push_back(alias.name);
    } else {
        words = catalogue_words();
    }
    const auto [whole, choices] = completed(line, std::move(words));
    if (!choices.empty()) {
        // Of 200 choices the first 60 in sorted order are printed, but `whole` was worked out from
        // all of them.
        const size_t shown = std::min(choices.size(), MOST_CHOICES);
        const std::vector<std::string> list(choices.begin(), choices.begin() + static_cast<std::ptrdiff_t>(shown));
        _console.print(strf("[color=%s]%s[/color]", DevConsole::C_DIM, joined(list, "  ")));
    }
    // Comes last because `line` refers to the field's own text, which changes here.
    _line->set_text(whole);
}

} // namespace kt
