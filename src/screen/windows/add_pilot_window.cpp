/*
 * Lets a pilot join the fleet in three ways: designed anew, cloned from the flown one, or read
 * from a file. The page holds either the choices, which refresh() builds, or the pilots in files,
 * which show_files() starts and update() fills in file by file. _lists_files says which of the two
 * it is, and keeps refresh() off the page while files are listed. A new pilot and a clone pass
 * through the pilot screen and join once it hands back a person with a name, whereas a pilot from
 * a file joins straight from the row.
 */
#include "screen/windows/add_pilot_window.h"

#include "data/data.h"
#include "engine/base/counted.h"
#include "engine/base/text.h"
#include "engine/ui/box.h"
#include "engine/ui/button.h"
#include "engine/ui/file_picker.h"
#include "engine/ui/label.h"
#include "engine/ui/panel.h"
#include "engine/ui/scroll.h"
#include "engine/ui/text_field.h"
#include "game/core/characters.h"
#include "game/core/figures.h"
#include "game/core/pilot_creator.h"
#include "game/fitting/slots.h"
#include "game/fleet/fleet.h"
#include "game/fleet/pilot_files.h"
#include "game/game.h"
#include "game/pilot.h"
#include "game/save_file.h"
#include "screen/core/portrait.h"
#include "screen/core/widgets.h"
#include "screen/first_screens.h"
#include "screen/hud.h"
#include "screen/windows/pilot_screen.h"

namespace kt {

AddPilotWindow::AddPilotWindow(Hud& hud) : Window(hud), _page(add_scroll_area(body, {480, 200}).add<Column>(10)) {}

// ---- the ways in

void AddPilotWindow::_add_choice(std::string_view title, std::string_view text, std::function<void()> choose) {
    auto& card = _page.add<Panel>(framed({0.05, 0.07, 0.09, 0.9}, {0.35, 0.6, 0.7, 0.25}, 10));
    auto& line = card.add<Row>(12);
    auto& texts = line.add<Column>(4);
    // The texts take the spare width, which keeps the button at the right edge of the card.
    texts.expand = true;
    add_label(texts, title, 15, C_ACCENT);
    add_label(texts, text, 13).set_wrap(Wrap::WORDS);
    add_button(line, " Choose ", std::move(choose), 90).align = Align::CENTER;
}

void AddPilotWindow::show_choices() {
    // Dropping the files that are still to be read stops update(). The flag has to be down too,
    // since refresh() leaves the page alone while it is up.
    _files.clear();
    _lists_files = false;
    renew();
}

void AddPilotWindow::refresh() {
    if (_lists_files) return;
    Fleet& fleet = *game.fleet;
    const long long price = copy_cost(fleet.active_ship_spec());
    const std::string berth =
        game.is_docked() ? "here at " + game.pilot.station : "at your home station, " + game.pilot.home_station;
    // The texts below are made from these values, so the page is rebuilt when one of them differs,
    // for instance after docking at another station.
    if (!changed(berth, game.pilot.who.name, game.flown().type, price)) return;
    _page.remove_children();
    const std::string free_ship = GameData::item_name("wren");
    add_label(_page, strf("How should the new pilot join your fleet? They start docked %s.", berth), 13, C_DIM)
        .set_wrap(Wrap::WORDS);
    _add_choice(
        "New pilot",
        strf("Design a new face, name and background in the character creator. Flies a free starter %s.", free_ship),
        [this, &fleet] { close(), _make_pilot(); });
    _add_choice("Clone yourself",
                strf("Same face and background as %s under a new name (change it in the creator). Flies a copy of your "
                     "%s with its fitting and drones for %s, or a free %s if the wallet can't cover it.",
                     fleet.name_of(game.pilot.id), GameData::item_name(game.flown().type), credits(price), free_ship),
                [this, &fleet] { close(), _clone_pilot(); });
    _add_choice("Load from a save",
                strf("Bring in a pilot from a save file or an exported pilot file (retired pilots are exported "
                     "automatically). They keep their face and name; a copy of their ship costs its list price, or "
                     "they fly a free %s.",
                     free_ship),
                [this] { show_files(PilotFiles::known()); });
}

void AddPilotWindow::_make_pilot() {
    Fleet& fleet = *game.fleet;
    // Asked before the creator opens, so that nobody designs a face for a fleet that can't take
    // the pilot.
    if (game.refused(fleet.join_refusal())) return;
    open_pilot_screen(hud, false, [&fleet](const Person& made) {
        if (!made.name.empty()) fleet.add_pilot(made);
    });
}

void AddPilotWindow::_clone_pilot() {
    Fleet& fleet = *game.fleet;
    if (game.refused(fleet.join_refusal())) return;
    // The ship is captured by value while the creator opens, so the clone gets it as it was then,
    // whatever happens to the flown one in the meantime.
    PilotScreen& screen = open_pilot_screen(hud, false, [&fleet, ship = fleet.active_ship_spec()](const Person& made) {
        if (!made.name.empty()) fleet.add_with_ship(made, ship, "Clone");
    });
    screen.look = game.pilot.who.look;
    // An origin that the creator doesn't know is not passed on; the screen then keeps the one it
    // opened with.
    if (PilotCreator::origin(game.pilot.who.origin)) screen.origin_id = game.pilot.who.origin;
    screen.name_edit->set_text(fleet.next_clone());
    screen.refresh();
}

// ---- pilots in files

void AddPilotWindow::show_files(std::vector<Path> files) {
    _lists_files = true;
    // Noted here because update() shortens the list, and at its end has to know which message
    // fits.
    _only_one = files.size() == 1;
    _found = false;
    // Turned round because update() takes files from the back: a, b, c is stored as c, b, a, and a
    // is still read first.
    _files.assign(files.rbegin(), files.rend());
    _page.remove_children();
    auto& top = _page.add<Row>(8);
    add_button(top, " < Back ", [this] { show_choices(); });
    add_button(top, " Browse for a file... ", [this] {
        _browse();
    }).set_tooltip("Pick any Kestrune save or exported pilot file (.json)");
    // update() returns at once on an empty list, so this case has to be told here.
    if (_files.empty()) add_label(_page, "No saves or pilot files found.", 13, C_DIM);
}

void AddPilotWindow::update(double) {
    if (_files.empty()) return;
    // The path leaves the list before the file is read, so one without pilots isn't tried again on
    // the next frame.
    const Path file = std::move(_files.back());
    _files.pop_back();
    if (const std::vector<PilotCandidate> pilots = PilotFiles::read(file); !pilots.empty()) {
        _found = true;
        add_header(_page, to_upper(_label_of(file, pilots.front())));
        for (const PilotCandidate& pilot : pilots) _add_pilot(pilot);
    }
    // Said once, after the last file, and only if none of them held a pilot.
    if (_files.empty() && !_found)
        add_label(_page, _only_one ? "No pilots found in that file." : "No saves or pilot files found.", 13, C_DIM);
}

std::string AddPilotWindow::_label_of(const Path& file, const PilotCandidate& first) const {
    // The path of the current save is compared first; a file of neither kind goes by its name
    // without the extension, "old.json" as "old".
    if (file == Characters::save_path(game.save_file.character)) return "Your current save";
    if (file.parent_path() == PilotFiles::folder()) return "Pilot file: " + first.pilot.name;
    return file.stem().string();
}

void AddPilotWindow::_add_pilot(const PilotCandidate& candidate) {
    Fleet& fleet = *game.fleet;
    const ShipRecord& ship = candidate.ship;
    auto& line = _page.add<Row>(10);
    line.add<Portrait>(candidate.pilot.look, 48);
    auto& texts = line.add<Column>(2);
    texts.expand = true;
    texts.align = Align::CENTER;
    add_label(texts, candidate.pilot.name, 14, {1, 1, 1});
    add_label(texts,
              ship.type.empty() ? strf("No ship on file: flies a free %s", GameData::item_name("wren"))
                                : strf("%s, %s  ·  copy %s", GameData::item_name(ship.type),
                                       counted(fitted_count(ship.fitting), "module"), credits(copy_cost(ship))),
              12, C_DIM)
        .set_overflow(Overflow::ELLIPSIS);
    // A pilot who is already in the fleet is still listed, but without a button to add them twice.
    if (fleet.in_fleet(candidate.pilot)) {
        add_label(line, " in your fleet ", 12, Fleet::C_FLEET);
        return;
    }
    // The candidate is captured by value, because the list it comes from is gone when update()
    // returns.
    Button& add = add_button(
        line, " Add ", [this, &fleet, candidate] { close(), fleet.import_pilot(candidate.pilot, candidate.ship); }, 70);
    add.align = Align::CENTER;
    set_refusal(add, fleet.join_refusal());
}

void AddPilotWindow::_browse() {
    // Made at the first use and kept, so the signal is connected once and a picked file isn't
    // shown twice.
    if (!_picker) {
        _picker = &hud.add<FilePicker>("Load a pilot from a save", ".json");
        _picker->picked.connect(this, [this](const Path& file) { show_files({file}); });
    }
    // With an error code the check doesn't throw; a folder that is missing or can't be read counts
    // as none, and the picker opens in the user folder.
    std::error_code error;
    const bool exported = std::filesystem::is_directory(PilotFiles::folder(), error);
    _picker->open_in(exported ? PilotFiles::folder() : user_folder());
}

} // namespace kt
