/*
 * Lets the player give a pilot a face, a name and an origin, for a new character, an edit of the
 * current pilot, or a caller that passes `_done` and gets the result. `ready` builds the widgets
 * and then calls `refresh`, which shows what `look`, `origin_id` and the name field hold; the
 * controls change one of these and call `refresh` again. Nothing reaches the game or the caller
 * before `_confirm`. `_confirm` and `_cancel` both end in `close`, which acts once. `refresh` uses
 * pointers set by the `_build_` methods, so it must not run before `ready`.
 */
#include "screen/windows/pilot_screen.h"

#include "data/data.h"
#include "engine/app.h"
#include "engine/base/clock.h"
#include "engine/base/text.h"
#include "engine/ui/box.h"
#include "engine/ui/button.h"
#include "engine/ui/center.h"
#include "engine/ui/color_rect.h"
#include "engine/ui/label.h"
#include "engine/ui/panel.h"
#include "engine/ui/rich_text.h"
#include "engine/ui/scroll.h"
#include "engine/ui/separator.h"
#include "engine/ui/text_field.h"
#include "engine/ui/view.h"
#include "game/core/characters.h"
#include "game/core/figures.h"
#include "game/core/pilot_creator.h"
#include "game/game.h"
#include "game/pilot.h"
#include "screen/core/portrait.h"
#include "screen/core/widgets.h"
#include "screen/first_screens.h"
#include "screen/hud.h"
#include "screen/keys/controls.h"
#include "screen/windows/markup.h"

namespace kt {

static constexpr double COLUMN_WIDTH = 400, STORY_HEIGHT = 130, FACE_SIZE = 220;
static constexpr double PHONE_FONT = 19, PHONE_BUTTON = 50, PHONE_LARGE_BUTTON = 64;

// `look` is declared before `_hud` and `_game` and so is initialised first; that is why it reads
// the parameter `hud` and not the members.
PilotScreen::PilotScreen(Hud& hud, bool editing, Done done)
    : look(editing ? hud.game->pilot.who.look : PilotCreator::random_look(visual_dice())), _hud(hud), _game(*hud.game),
      _editing(editing), _phone(hud.on_phone), _done(std::move(done)) {
    name = "PilotCreator";
    fill_parent();
    set_always_running();
}

void PilotScreen::ready() {
    auto& dim = add<ColorRect>(Color(0.01, 0.015, 0.03, _editing ? 0.6 : 0.9));
    dim.fill_parent();
    if (_phone) {
        set_look(SizeItem::FONT, PHONE_FONT);
        set_look(SizeItem::NORMAL_FONT, PHONE_FONT - 2);
    }
    // A phone scrolls the panel, and keeps the buttons in reach below it.
    auto& center = add<Center>();
    center.fill_parent(8);
    // The panel goes straight into the center, or on a phone into a scroll area inside `footer`.
    // `footer` stays null elsewhere, and that decides further down where the buttons go.
    Node* place = &center;
    Column* footer = nullptr;
    if (_phone) {
        footer = &center.add<Column>(6);
        footer->expand = true;
        place = &add_scroll_area(*footer);
    }
    auto& panel = place->add<Panel>(window_style(14));
    auto& body = panel.add<Column>(10);
    add_label(body, _editing ? "EDIT PILOT" : "NEW CAPSULEER", 22, C_ACCENT);
    if (!_editing) {
        Label& how = add_label(body, "", 13, C_DIM);
        how.set_wrap(Wrap::WORDS);
        const std::string_view where = _phone ? " More > Pilot & wallet shows it." : "";
        Controls::instance->prompt_label(how,
                                         strf("Choose a name, a face and where you come from. Name and look can be "
                                              "changed later by clicking your portrait.%s",
                                              where));
    }
    // Column and Row are different types, so one branch is cast to Node&, to which the other can
    // then convert.
    Node& halves = _phone ? static_cast<Node&>(body.add<Column>(18)) : body.add<Row>(18);
    _build_face(halves.add<Column>(4));
    auto& right = halves.add<Column>(8);
    if (!_phone) right.set_custom_minimum({COLUMN_WIDTH, 0});
    _build_name(right);
    if (!_editing) _build_origins(right);
    if (!_phone) right.add<Spacer>();
    _build_buttons(footer ? *footer : right);
    // This has to follow all the `_build_` calls, since it writes to the portrait, the option
    // labels, the warning, the main button and the story.
    refresh();
    view()->open_popup(*this, Popup::MODAL);
    if (!_phone) name_edit->grab_focus();
}

Button& PilotScreen::_small_button(Node& parent, std::string_view text, std::function<void()> press) {
    Button& button = add_button(parent, text, std::move(press), _phone ? PHONE_LARGE_BUTTON : 0);
    button.focus_mode = FocusMode::ALL;
    if (_phone) button.set_custom_minimum({PHONE_LARGE_BUTTON, PHONE_BUTTON});
    return button;
}

// Row i belongs to `look[i]`, `PilotCreator::FEATURES[i]` and `_options[i]`, so the three must
// keep the same order and length. The arrows capture `i` by value because they are pressed long
// after the loop is over.
void PilotScreen::_build_face(Column& column) {
    _portrait = &column.add<Portrait>(look, FACE_SIZE);
    for (size_t i = 0; i < look.size(); ++i) {
        auto& row = column.add<Row>(_phone ? 8 : 4);
        Label& label = add_label(row, PilotCreator::FEATURES[i].label, 13, C_DIM);
        label.set_custom_minimum({92, 0});
        label.expand = _phone;
        _small_button(row, " < ", [this, i] { _cycle(i, -1); });
        _options[i] = &add_label(row, "");
        _options[i]->set_text_align(Align::CENTER);
        // A minimum width keeps the arrows from shifting as options of different length come up.
        _options[i]->set_custom_minimum({_phone ? 180.0 : 86.0, 0});
        _small_button(row, " > ", [this, i] { _cycle(i, 1); });
    }
    _small_button(column, "Randomize look", [this] {
        look = PilotCreator::random_look(visual_dice());
        refresh();
    });
}

void PilotScreen::_build_name(Column& column) {
    add_label(column, "PILOT NAME", 13, C_GOLD);
    auto& row = column.add<Row>(_phone ? 8 : 4);
    name_edit = &row.add<TextField>(_editing ? _game.pilot.who.name : PilotCreator::random_name());
    name_edit->set_max_length(PilotCreator::NAME_MOST);
    name_edit->set_placeholder("Your name");
    name_edit->expand = true;
    // `ready` focuses the field off a phone, so the suggested name is selected and typing replaces
    // it.
    name_edit->selects_on_focus = true;
    if (_phone) name_edit->set_custom_minimum({0, PHONE_BUTTON});
    name_edit->changed.connect(this, [this](const std::string&) { refresh(); });
    // Submitting the text does not pass through the main button, so `_confirm` checks the name
    // itself.
    name_edit->submitted.connect(this, [this](const std::string&) { _confirm(); });
    _small_button(row, "Random", [this] {
        name_edit->set_text(PilotCreator::random_name());
        refresh();
    });
}

// Adds one button for each entry of `PilotCreator::ORIGINS`, in that order; `refresh` relies on
// `_origins[i]` standing for `ORIGINS[i]`.
void PilotScreen::_build_origins(Column& column) {
    add_label(column, "ORIGIN", 13, C_GOLD);
    for (const Origin& origin : PilotCreator::ORIGINS) {
        Button& button = _small_button(column, strf("%s  ·  %s", origin.name, GameData::region_name(origin.region)),
                                       [this, &origin] {
                                           // `origin` refers to the entry in the static list, not
                                           // to a local copy, so it is still valid when the button
                                           // is pressed.
                                           origin_id = origin.id;
                                           refresh();
                                       });
        button.set_toggles(true);
        button.set_text_align(Align::BEGIN);
        _origins.push_back(&button);
    }
    _story = &column.add<RichText>();
    _story->set_fits_content(true);
    _story->set_custom_minimum({0, STORY_HEIGHT});
}

void PilotScreen::_build_buttons(Column& column) {
    _warning = &add_label(column, "", 13, C_HOSTILE);
    auto& row = column.add<Row>(8);
    if (!_phone) row.pack = Align::END;
    // Three cases follow from this. A new character gets "Quit" and perhaps "Switch character...",
    // an edit gets "Switch character..." and "Cancel", and a caller with `_done` gets only
    // "Cancel"; the main button comes last in each.
    const bool is_new = !_editing && !_done;
    const auto leaving = [&](std::string_view text, std::function<void()> press) {
        _small_button(row, text, std::move(press)).costs = true; // the face that was made
    };
    if (is_new) leaving("Quit", [] { App::instance()->ask_to_close(); });
    if (!_done && (_editing || Characters::load_reg().list.size() > 1))
        leaving("Switch character...", [this] {
            if (_editing) _cancel();
            open_character_select(_hud);
        });
    if (!is_new) leaving("Cancel", [this] { _cancel(); });
    _begin = &_small_button(row, _editing ? "  Save  " : "  Begin  ", [this] { _confirm(); });
    _begin->set_font_size(_phone ? 24 : 18);
    if (!_phone) return;
    // Replaces the minimum of 64 by 50 from `_small_button` with 0 by 64, so that the buttons
    // share the row's width whatever their number.
    for (Control* button : row.controls()) {
        button->expand = true;
        button->set_custom_minimum({0, PHONE_LARGE_BUTTON});
    }
}

// ---- what it shows

void PilotScreen::_cycle(size_t feature, int way) {
    const int options = static_cast<int>(PilotCreator::FEATURES[feature].options.size());
    // Adding `options` keeps the sum from going below zero, as % would keep the sign. With 5
    // options, a step back from 0 gives (0 - 1 + 5) % 5 = 4, and a step on from 4 gives 10 % 5 =
    // 0.
    look[feature] = (look[feature] + way + options) % options;
    refresh();
}

void PilotScreen::refresh() {
    _portrait->set_pilot(look);
    for (size_t i = 0; i < look.size(); ++i) {
        const auto& options = PilotCreator::FEATURES[i].options;
        // The remainder keeps the index inside the list even for a value beyond it: 7 with 5
        // options shows option 2. `look` itself is not changed.
        _options[i]->set_text(options[static_cast<size_t>(look[i]) % options.size()]);
    }
    // The same test as in `_confirm`, on the cleaned name, so the button is enabled just when the
    // name would be accepted.
    const bool named = char_count(PilotCreator::clean_name(name_edit->text())) >= PilotCreator::NAME_LEAST;
    _warning->set_text(named ? "" : strf("Enter a name (2 to %d characters)", PilotCreator::NAME_MOST));
    _begin->set_disabled(!named);
    // An edit never calls `_build_origins`, so `_origins` is empty and `_story` is null from here
    // on.
    if (_editing) return;
    for (size_t i = 0; i < _origins.size(); ++i) _origins[i]->set_on_quietly(PilotCreator::ORIGINS[i].id == origin_id);
    _story->set_text(_origin_text());
}

std::string PilotScreen::_origin_text() const {
    // Only a character's own pilot gets what comes with an origin.
    if (_done) return "Where they grew up. As one of your fleet they share your wallet, hangar and ships.";
    // An id that is not in the list describes the first origin instead.
    const Origin* found = PilotCreator::origin(origin_id);
    const Origin& origin = found ? *found : PilotCreator::ORIGINS.front();
    // A copy, to which the origin's items are added. An item in both becomes one entry: 2 from the
    // base and 3 from the origin are listed as "5x".
    ItemCounts kit = PilotCreator::BASE_HANGAR;
    for (const auto& [id, count] : origin.items) kit[id] += count;
    std::vector<std::string> goods;
    for (const auto& [id, count] : kit)
        goods.push_back((count > 1 ? strf("%dx ", count) : "") + GameData::item_name(id));
    const double security = GameData::SYSTEMS[origin.system].sec;
    const auto dim = [](std::string_view text) { return colored(text, C_DIM); };
    return strf("%s\n\n%s %s, %s %s\n%s %s\n%s %s\n%s +%.1f standing in %s", origin.desc, dim("Home:"), origin.station,
                origin.system, colored(strf("%.1f", security), GameData::sec_color(security)), dim("Wallet:"),
                credits(origin.credits), dim("Hangar:"), joined(goods, ", "), dim("Agents:"),
                PilotCreator::ORIGIN_STANDING, GameData::region_name(origin.region));
}

// ---- how it ends

void PilotScreen::_confirm() {
    const std::string named = PilotCreator::clean_name(name_edit->text());
    // `_closed` matters because the screen is freed later, not at once, and a second submit could
    // still arrive in between.
    if (_closed || char_count(named) < PilotCreator::NAME_LEAST) return;
    if (_done) {
        // Here the screen closes before the caller hears of it, so `finished` is raised ahead of
        // `_done`.
        const Person made{named, look, origin_id, to_int64(Clock::unix_time())};
        close();
        return _done(made);
    }
    if (_editing)
        _game.edit_pilot(named, look);
    else
        _game.begin_as(named, look, origin_id);
    // Closing after the game has taken the pilot means that whoever listens to `finished` finds
    // the new name and look in place.
    close();
}

void PilotScreen::_cancel() {
    if (_closed) return;
    close();
    // An empty name tells the caller that no pilot was made; `_confirm` holds back names that are
    // too short.
    if (_done) _done({.name = ""});
}

void PilotScreen::close() {
    // The first call sets the flag and goes on, and any later one returns here, so `finished` is
    // raised once. It is raised before the release, while listeners can still read this screen.
    if (std::exchange(_closed, true)) return;
    hide();
    finished();
    free_later();
}

// A new character always gets a pilot.
void PilotScreen::control_input(InputEvent& event) {
    // For a new character the event is left unused, in line with the missing "Cancel" button.
    if (event.kind != InputKind::ACTION || event.text != "ui_cancel" || !(_editing || _done)) return;
    event.use();
    _cancel();
}

} // namespace kt
