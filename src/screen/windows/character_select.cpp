/*
 * Lists the characters as cards and lets the player play, create or delete one, or quit. ready()
 * builds the screen, and _rebuild() fills it from the registry, at the start and after a deletion.
 * _selected is the id that Play and Delete act on, and _select() keeps the cards in step with it.
 * _closed is set once the screen is left or another game is on its way; from then on neither Play
 * nor Escape does anything more. Choosing the character who is already in play just closes the
 * screen.
 */
#include "screen/windows/character_select.h"

#include "engine/app.h"
#include "engine/base/clock.h"
#include "engine/base/text.h"
#include "engine/ui/center.h"
#include "engine/ui/color_rect.h"
#include "engine/ui/dialog.h"
#include "engine/ui/panel.h"
#include "engine/ui/scroll.h"
#include "engine/ui/separator.h"
#include "engine/ui/view.h"
#include "game/core/characters.h"
#include "game/core/figures.h"
#include "game/game.h"
#include "game/save_file.h"
#include "screen/core/portrait.h"
#include "screen/core/widgets.h"
#include "screen/hud.h"

namespace kt {

CharacterSelect::CharacterSelect(Hud& hud)
    : _game(*hud.game), _phone(hud.on_phone), _selected(hud.game->save_file.character) {
    name = "CharacterSelect";
    fill_parent();
    set_always_running();
}

void CharacterSelect::ready() {
    add<ColorRect>(Color(0.01, 0.015, 0.03, 0.93)).fill_parent();
    if (_phone) set_look(SizeItem::FONT, 19);
    auto& place = add<Center>();
    place.fill_parent(8);
    auto& panel = place.add<Panel>(window_style(14));
    panel.expand = _phone;
    if (!_phone) panel.set_custom_minimum({620, 560});
    auto& body = panel.add<Column>(10);
    add_label(body, "SELECT CHARACTER", _phone ? 24 : 22, C_ACCENT);
    add_label(body, "Each character has its own ships, wallet, skills and standing.", 13, C_DIM).set_wrap(Wrap::WORDS);
    _list = &add_scroll_area(body).add<Column>(8);
    _build_buttons(body);
    // Comes after the buttons are built, because it switches Play and Delete on or off.
    _rebuild();
    view()->open_popup(*this, Popup::MODAL);
    if (!_phone) _play_button->grab_focus(); // Enter goes on where the player was
}

void CharacterSelect::_build_buttons(Column& body) {
    // On a phone the buttons are stacked with Play on top, otherwise they stand in a row with Play
    // at the right end. The cast gives both branches a common type.
    Node& row = _phone ? static_cast<Node&>(body.add<Column>(8)) : body.add<Row>(8);
    const auto button = [&](std::string_view text, std::function<void()> press) -> Button& {
        Button& made = add_button(row, text, std::move(press));
        made.focus_mode = FocusMode::ALL;
        if (_phone) made.set_custom_minimum({0, 60});
        return made;
    };
    const auto add_play = [&] {
        _play_button = &button("  Play  ", [this] { _play(); });
        _play_button->set_font_size(_phone ? 24 : 18);
    };
    if (_phone) add_play();
    // An empty id asks for a character that doesn't exist yet.
    button("New character", [this] { _switch_to(""); });
    _delete_button = &button("Delete", [this] { _ask_to_delete(); });
    _delete_button->set_look(ColorItem::TEXT, C_HOSTILE);
    _delete_button->costs = true;
    button("Quit", [] { App::instance()->ask_to_close(); }).costs = true;
    if (_phone) return;
    row.add<Spacer>();
    add_play();
}

// Each unit starts at two, so "1 days ago" can't come up: 119 seconds are "just now", 120 are 2
// min, 7200 are 2 h and 172800 are 2 days. A negative time, after the clock was set back, is "just
// now" too.
std::string CharacterSelect::ago(long long seconds) {
    if (seconds < 120) return "just now";
    if (seconds < 7200) return strf("%d min ago", seconds / 60);
    if (seconds < 172800) return strf("%d h ago", seconds / 3600);
    return strf("%d days ago", seconds / 86400);
}

// ---- the cards, who was played last on top

void CharacterSelect::_rebuild() {
    std::vector<CharacterEntry> list = Characters::load_reg().list;
    // The latest comes first, and characters with equal times keep their order from the registry.
    std::ranges::stable_sort(list, std::greater{}, &CharacterEntry::played);
    _list->remove_children();
    _cards.clear();
    for (const CharacterEntry& entry : list) _add_card(entry);
    const bool known = std::ranges::find(list, _selected, &CharacterEntry::id) != list.end();
    // The selection survives a rebuild if its character is still listed; otherwise the top card
    // takes over. With no cards at all it stays as it was, and Play is disabled.
    _select(known || list.empty() ? _selected : list.front().id);
    _play_button->set_disabled(list.empty());
    // The last character can't be deleted.
    _delete_button->set_disabled(list.size() <= 1);
}

void CharacterSelect::_add_card(const CharacterEntry& entry) {
    auto& button = _list->add<Button>();
    button.set_toggles(true);
    button.set_look(StyleItem::PRESSED, framed({0.1, 0.22, 0.28}, {0.6, 0.9, 1}, 5)); // dark enough for its small print
    button.set_custom_minimum({0, _phone ? 96.0 : 84.0});
    auto& row = button.add<Row>(12);
    // The row, the portrait and the texts lie on top of the button and let the mouse through, so
    // that a click on them presses the card.
    row.mouse = MouseFilter::IGNORE;
    row.fill_parent(9);
    row.add<Portrait>(entry.look, _phone ? 76 : 66).mouse = MouseFilter::IGNORE;
    auto& texts = row.add<Column>(2);
    texts.mouse = MouseFilter::IGNORE;
    texts.expand = true;
    texts.align = Align::CENTER;
    add_label(texts, entry.name, _phone ? 21 : 17, C_GOLD).set_overflow(Overflow::ELLIPSIS);
    std::string text = "Not created yet: pick a name and origin";
    if (!entry.is_new) {
        const long long since = to_int64(Clock::unix_time()) - entry.played;
        text = strf("%s  ·  %s\n%s%s", entry.ship, entry.where, credits(entry.credits),
                    entry.played > 0 ? "  ·  last played " + ago(since) : "");
    }
    add_label(texts, text, _phone ? 16 : 13, C_DIM).set_overflow(Overflow::ELLIPSIS);
    // The first press selects a card and a press on the selected one plays it. The id is captured
    // by value because the entry belongs to a list that ends with _rebuild().
    button.pressed.connect(this, [this, id = entry.id] {
        if (id == _selected) return _play();
        _select(id);
    });
    _cards.push_back({entry.id, &button});
}

void CharacterSelect::_select(const std::string& id) {
    _selected = id;
    // Sets every card, not just the new one, so that exactly the selected card stays pressed.
    for (const Card& card : _cards) card.button->set_on_quietly(card.id == id);
}

// ---- what comes of it

void CharacterSelect::_play() {
    if (_closed) return;
    if (_selected == _game.save_file.character) return _close();
    _switch_to(_selected);
}

// The next game begins at the end of the frame, and nothing that was pressed before then begins another.
void CharacterSelect::_switch_to(const std::string& id, bool save_current) {
    // _closed takes the result, so after a switch that failed the screen can still be used.
    if (!_closed) _closed = Characters::switch_to(_game, id, save_current);
}

void CharacterSelect::_ask_to_delete() {
    // The registry is read anew, and a selection that it no longer holds opens no dialog.
    CharacterRegistry registry = Characters::load_reg();
    const CharacterEntry* entry = Characters::find(registry, _selected);
    if (!entry) return;
    auto& dialog =
        add<Dialog>("Delete character",
                    strf("Delete %s for good?\nTheir ships, items and wallet can't be recovered.", entry->name));
    dialog.ok_button().set_text("Delete");
    dialog.ok_button().costs = true;
    dialog.starts_at_cancel = true; // a second press of the same key must not end a life
    // The id is fixed when the question is asked, so the answer applies to the character named in
    // it.
    dialog.confirmed.connect(this, [this, id = _selected] { _delete(id); });
    dialog.open();
}

void CharacterSelect::_delete(const std::string& id) {
    // If this fails, the selection and the cards stay as they are.
    if (!Characters::delete_(id))
        return _game.msg("The character could not be deleted. Is the disk full?", MsgColor::ERROR);
    // With nothing selected, _rebuild() picks the top card.
    _selected.clear();
    if (id == _game.save_file.character)
        _switch_to(Characters::active_id(), false);
    else
        _rebuild();
}

void CharacterSelect::_close() {
    // The exchange lets the steps below run only once, and not at all when a switch has already
    // begun.
    if (std::exchange(_closed, true)) return;
    hide();
    finished();
    free_later();
}

// Who opened the screen by mistake plays on.
void CharacterSelect::control_input(InputEvent& event) {
    if (event.kind != InputKind::ACTION || event.text != "ui_cancel") return;
    // The event is used up before the screen closes, so that the same press doesn't go on to
    // something else.
    event.use();
    _close();
}

} // namespace kt
