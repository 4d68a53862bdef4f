/*
 * Builds the "Dev" submenu from what a context menu is about, section by section: item or hull,
 * stock, system, entries of others, object, point in space, and last what applies anywhere. Most
 * work goes to the console as a command line, which also shows it in the log; the rest acts on the
 * game directly. Functions of entries are kept in one list in the Hud's menu, so a Hud must have
 * been set by `add_dev_submenu` before any entry is added. Whatever allowed an entry is tested
 * again when it runs, where it may have changed.
 */
#include "screen/dev/dev_menu.h"

#include "data/production.h"
#include "engine/base/text.h"
#include "engine/ui/dialog.h"
#include "engine/ui/number_box.h"
#include "engine/ui/popup_menu.h"
#include "engine/ui/rich_text.h"
#include "game/game.h"
#include "game/industry.h"
#include "game/pilot.h"
#include "game/trade.h"
#include "game/trade/stock.h"
#include "screen/context_menu.h"
#include "screen/dev/catalogue.h"
#include "screen/dev/console_window.h"
#include "screen/dev/dev_console.h"
#include "screen/dev/item_picker.h"
#include "screen/hud.h"
#include "sim/ship.h"

namespace kt {

DevMenu::DevMenu(DevConsole& console) : console(&console), game(*SpaceGame::instance) {
    name = "DevMenu";
    // It covers its whole parent, so it has to let the mouse through or it would block what lies
    // below.
    mouse = MouseFilter::IGNORE;
    fill_parent();
    set_layer(ConsoleWindow::LAYER);
    set_theme(Theme::with_font_sizes());
    set_always_running();
    picker = &add<ItemPicker>(*this);
}

// ---- building blocks

void DevMenu::add_entry(PopupMenu& menu, std::string_view text, std::function<void()> run, bool enabled) {
    // The item's id is the index its function is about to get, so the size must be read before the
    // push: with 7 functions in the list the id is 7. Submenus share this list, so ids go on
    // counting across them.
    menu.add_item(std::string(text), static_cast<int>(_hud->menu->actions.size()), nullptr, enabled);
    _hud->menu->actions.push_back(std::move(run));
}

void DevMenu::_run(PopupMenu& menu, std::string_view text, std::string line, bool enabled) {
    add_entry(
        menu, text, [this, line = std::move(line)] { console->menu_run(line); }, enabled);
}

void DevMenu::_done(std::string_view text) { console->print_ok(RichText::escape(text)); }

void DevMenu::_add_entries(PopupMenu& menu, Entries entries) {
    // Up to 24 entries stay in one menu; 45 become submenus of 20, 20 and 5, each titled by the
    // start of its first and last names. An empty list makes the chunk 0, but then the loop never
    // begins.
    const size_t count = entries.size(), chunk = count > MAX_FLAT ? CHUNK : count;
    for (size_t from = 0; from < count; from += chunk) {
        const size_t end = std::min(from + chunk, count);
        PopupMenu* part = &menu;
        if (count > MAX_FLAT) {
            const auto short_name = [&](size_t at) { return first_chars(entries[at].first, 14); };
            part = &_hud->menu->add_submenu(strf("%s  -  %s", short_name(from), short_name(end - 1)), &menu);
        }
        for (size_t i = from; i < end; ++i) add_entry(*part, entries[i].first, std::move(entries[i].second));
    }
}

static void end_section(PopupMenu& menu) {
    // Called after each section, also after those that added nothing: a line is drawn only below
    // an entry, so there is never one at the top or two in a row.
    const int count = menu.item_count();
    if (count > 0 && !menu.is_separator(count - 1)) menu.add_separator();
}

void DevMenu::ask(std::string_view question, long long count, std::function<void(long long)> then) {
    auto& dialog = add<Dialog>(question);
    auto& number = dialog.body().add<NumberBox>(1, 1e9);
    number.set_value(static_cast<double>(count));
    dialog.confirm_with(number.field());
    dialog.ok_button().set_text("Spawn");
    // The number box is part of the dialog, so the reference to it holds for as long as the dialog
    // can be confirmed.
    dialog.confirmed.connect(&dialog, [&number, then = std::move(then)] { then(to_int64(number.value())); });
    dialog.open({320, 0});
    number.field().grab_focus();
}

// ---- the submenu

// A menu that says nothing else is about what its title names.
static DevSubject known_from(std::string_view title, const DevSubject& given) {
    // Anything the caller has named wins, and the title isn't looked at.
    if (given.object || given.pos || given.build || !given.item.empty() || !given.system.empty()) return given;
    DevSubject subject;
    subject.item = id_for_title(title);
    // An item of that name goes first. Otherwise what precedes " (" may be a system, so a title
    // like "Name (0.5)" is tried as "Name"; a title without a bracket is tried whole.
    if (const std::string_view system = title.substr(0, title.find(" ("));
        subject.item.empty() && GameData::SYSTEMS.has(system))
        subject.system = system;
    return subject;
}

void DevMenu::add_dev_submenu(Hud& hud, std::string_view title, const DevSubject& given) {
    const DevSubject subject = known_from(title, given);
    _hud = &hud;
    hud.menu->add_separator();
    PopupMenu& menu = hud.menu->add_submenu("Dev");
    // A hull is also an item, so it gets its own entries instead of the ones for spawning items,
    // but shares those for stock.
    if (const HullDef* hull = GameData::SHIPS.find(subject.item))
        _add_hull(menu, *hull);
    else if (!subject.item.empty())
        _add_item(menu, subject.item);
    if (!subject.item.empty()) _add_stock(menu, subject.item);
    end_section(menu);
    if (!subject.system.empty()) _add_system(menu, subject.system);
    end_section(menu);
    if (subject.build) subject.build(menu, *this);
    end_section(menu);
    SpaceObject* object = subject.object;
    if (ok(object)) _add_object(menu, *object);
    end_section(menu);
    if (subject.pos && game.can_command()) _add_point(menu, ok(object) ? object : nullptr, *subject.pos);
    end_section(menu);
    _add_general(menu);
}

void DevMenu::_add_item(PopupMenu& menu, const std::string& id) {
    const std::string name = GameData::item_name(id);
    // A blueprint is owned or not, so it gets a single entry to unlock it, disabled once it is
    // owned, and no counts.
    if (Production::is_blueprint(id)) {
        const bool open = game.industry.owns(id);
        return _run(menu, open ? "Blueprint unlocked" : "Unlock " + name, "bp " + id, !open);
    }
    for (const int count : {1, 10, 100}) _run(menu, strf("Spawn %d  %s", count, name), strf("give %s %d", id, count));
    add_entry(menu, "Spawn N...", [this, id, name] {
        ask(strf("Spawn how many %s?", name), 1000,
            [this, id](long long count) { console->menu_run(strf("give %s %d", id, count)); });
    });
}

void DevMenu::_add_hull(PopupMenu& menu, const HullDef& hull) {
    if (!hull.npc) {
        _run(menu, strf("Add %s to ship hangar", hull.name), strf("ship %s", hull.id));
        _run(menu, "Add and board", strf("ship %s board", hull.id), game.is_docked());
    }
    // What follows puts ships around the player's own, which has to be in space for that.
    if (!game.can_command()) return;
    for (const int count : {1, 3})
        add_entry(menu, strf("Spawn %d hostile %s near you", count, hull.name), [this, &hull, count] {
            const std::string_view pool[] = {hull.id};
            // The distance starts from the hull of the player's ship, and `spawn_at` adds the
            // radius of the new one: with radii of 50 and 40 that makes 690 to 1,290.
            if (game.can_command())
                console->spawn_at(pool, count, game.player->position(), game.player->radius + 600, 600);
        });
}

// The shelf of the station where the player is docked.
void DevMenu::_add_stock(PopupMenu& menu, const std::string& id) {
    if (!Stock::limited(id) || !_at_market()) return;
    const std::string name = GameData::item_name(id);
    // A level below zero is shown as 0.
    const long long left = std::max(game.stock->left(id), 0LL);
    const long long full = Stock::capacity(game.pilot.station, id);
    add_entry(menu, strf("Refill stock: %s (%s / %s)", name, thousands(left), thousands(full)), [this, id, name] {
        if (!_at_market()) return;
        game.stock->refill(id);
        _done(strf("%s restocked", name));
    });
    add_entry(menu, strf("Empty stock: %s", name), [this, id, name] {
        if (!_at_market()) return;
        game.stock->set_level(id, 0);
        _done(strf("%s out of stock here", name));
    });
}

bool DevMenu::_at_market() const { return game.is_docked() && !game.trade.at_structure(); }

void DevMenu::_add_system(PopupMenu& menu, const std::string& system) {
    // Within the current system the teleport is still offered to a docked player, for whom it is a
    // way out into space.
    const bool elsewhere = system != game.pilot.system || game.is_docked();
    const std::string line = "goto " + system;
    _run(menu, "Teleport to " + system, line, elsewhere);
    // The same teleport once more, directly in the context menu, so that it can be reached without
    // opening the submenu. This item carries its function itself and takes no index in the list.
    _hud->menu->add_item(
        "Dev: Teleport to " + system, [this, line] { console->menu_run(line); }, elsewhere);
}

void DevMenu::_add_general(PopupMenu& menu) {
    if (_at_market())
        add_entry(menu, "Refill all stock at this station", [this] {
            if (!_at_market()) return;
            game.stock->refill();
            _done("Station fully restocked");
        });
    PopupMenu& credits = _hud->menu->add_submenu("Credits", &menu);
    for (const std::string_view amount : {"1m", "10m", "100m", "1b"})
        _run(credits, "+" + to_upper(amount), strf("money %s", amount));
    if (game.can_command()) {
        _run(menu, "Kill hostiles within 50 km", "killall 50");
        _run(menu, "Kill all hostiles", "killall");
    }
    _run(menu, "Repair my ship", "repair");
    // The state is read when the menu is built and the line says plainly "on" or "off", so picking
    // it never flips a mode that was changed in the meantime.
    const std::string_view other = console->god ? "off" : "on";
    _run(menu, strf("God mode: turn %s", other), strf("god %s", other));
    _run(menu, "Reveal signatures", "reveal");
    if (!game.can_command()) add_entry(menu, "Spawn item (search)...", [this] { picker->open_items(); });
    add_entry(
        menu, "Open dev console",
        [this] {
            // `toggle` would close a console that was opened after the menu was built.
            if (!console->is_open()) console->toggle();
        },
        !console->is_open());
}

} // namespace kt
