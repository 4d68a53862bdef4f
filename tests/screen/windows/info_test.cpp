/*
 * Opens info pages for items, ships, sites, systems and objects in space, and reads them back as
 * plain text. The page helper opens a page, the newest window is the last in the HUD's list, and
 * read() joins its labels and body into lines with tabs between cells, from which value_of() picks
 * one row. A check therefore applies to the page shown last. Other tests follow the windows
 * themselves: how many stay open, where links lead, and what happens when the subject of a page is
 * gone.
 */
#include "data/production.h"
#include "engine/ui/label.h"
#include "engine/ui/panel.h"
#include "engine/ui/rich_text.h"
#include "engine/ui/view.h"
#include "galaxy/routes.h"
#include "game/pilot.h"
#include "game/pirates.h"
#include "game/save_file.h"
#include "game/ships.h"
#include "game/sites/site_data.h"
#include "game/sites/site_manager.h"
#include "game/star_system.h"
#include "game/travel.h"
#include "screen/context_menu.h"
#include "screen/pad/gamepad.h"
#include "screen/windows/info_window.h"
#include "screen/windows/star_map.h"
#include "sim/asteroid.h"
#include "sim/wreck.h"
#include "tests/screen/screen_test.h"

namespace kt {

class InfoTest : public ScreenTest {
protected:
    InfoPage page() { return hud().info_page(); }
    // There must be a window open, since back() of an empty list is undefined.
    InfoWindow& shown() { return *hud().info_windows().back(); }
    void show(std::string_view id) { page().show_item(id); }

    // What a player reads in the window shown last: its labels, then the page, with tabs between cells.
    std::string read() {
        std::string text;
        _read(shown(), text);
        return text;
    }
    // What stands behind a label: one cell, or two with a tab between them.
    std::string value_of(std::string_view label) {
        // The label has to fill the first cell of a line: the line break before it and the tab
        // after it keep longer labels from matching. The very first line can't match, as no break
        // comes before it. Without such a row the result is "".
        const std::string text = read(), start = strf("\n%s\t", label);
        const size_t at = text.find(start);
        if (at == std::string::npos) return "";
        const size_t from = at + start.size();
        return text.substr(from, text.find('\n', from) - from);
    }

private:
    // Goes depth first, so the text follows the order of the controls. Hidden labels are left out.
    static void _read(const Control& control, std::string& text) {
        if (const auto* label = control.as<Label>(); label && label->visible()) text += label->text() + "\n";
        if (const auto* body = control.as<RichText>()) text += body->plain_text() + "\n";
        for (const Control* below : control.controls()) _read(*below, text);
    }
};

// A word by itself, not a part of another.
static bool has_word(std::string_view text, std::string_view word) {
    // At the start of the text, at - 1 wraps round to the largest size_t, which the size check
    // turns into "no letter". The cast is needed because isalpha() is undefined for negative
    // chars.
    const auto letter = [&](size_t at) {
        return at < text.size() && std::isalpha(static_cast<unsigned char>(text[at]));
    };
    for (size_t at = text.find(word); at != std::string::npos; at = text.find(word, at + 1))
        if (!letter(at - 1) && !letter(at + word.size())) return true;
    return false;
}

TEST_F(InfoTest, EveryPageReadsWell) {
    int pages = 0;
    const auto check = [&](std::string_view what) {
        const std::string text = read();
        // Marks that begin with a letter count only as whole words, since "finance" contains "nan"
        // and "info" contains "inf". The others are leftovers of formatting or markup and are
        // wrong wherever they stand.
        for (const std::string_view broken : {"nan", "inf", "%s", "%d", "%.0", "%.1", "%.2", "[", "-0 "})
            EXPECT_FALSE(std::isalpha(broken[0]) ? has_word(text, broken) : text.find(broken) != std::string::npos)
                << what << " shows '" << broken << "':\n"
                << text;
        // A page with little more than its title would pass the search above, so it needs some
        // length too.
        EXPECT_GT(text.size(), 60u) << what;
        // A frame passes only after each twentieth page, which spares a step for the rest.
        if (++pages % 20 == 0) step();
    };
    // The tables hold different row types, so this is generic and asks only for an id.
    const auto each_item = [&](const auto& rows) {
        for (const auto& row : rows) {
            show(row.id);
            EXPECT_THAT(read(), StartsWith(GameData::item_name(row.id) + "\n"));
            check(row.id);
        }
    };
    const auto all = [&] {
        each_item(GameData::MODULES);
        each_item(GameData::SHIPS);
        each_item(GameData::ORES);
        each_item(GameData::AMMO);
        each_item(GameData::DRONES);
        each_item(GameData::ITEMS);
        each_item(GameData::KITS);
        each_item(Production::blueprints());
        each_item(Production::MATERIALS);
        for (const SiteKind& kind : SiteData::SITES) {
            // Round brackets make as many copies of the name as the site kind has allies.
            const std::vector<std::string> allies(kind.allies, "covenant");
            page().show_site({.type = std::string(kind.id), .faction = "hive", .allies = allies, .scanned = true});
            check(kind.id);
        }
        for (const SystemDef& system : GameData::SYSTEMS) {
            page().show_system(system.id);
            check(system.id);
        }
    };
    all();
    page().show_active_ship();
    check("the flown ship");
    undock();
    game().pirates.add(GameData::faction_hulls("syndicate", "boss")[0]);
    game().star_system.world.add<Wreck>("Old wreck", 5, ItemCounts{{"Ferrite", 20}, {"pulse_laser_1", 1}});
    step();
    // Walks a copy of the list, because check() may step the game, and that may add or remove
    // objects.
    for (SpaceObject* object : std::vector(game().star_system.objects())) {
        page().show_object(*object);
        check(object->display_name);
    }
    // The second round has no flown ship to compare with, and the pages still have to read well.
    game().flown().type.clear();
    game().player->vanish();
    all();
    // The game is left without a ship type, a state that is not to be saved.
    game().save_file.off = true;
}

TEST_F(InfoTest, PagesTellWhatTheFlownShipMakesOfAThing) {
    // A tab in the value parts the base from what the flown ship makes of it: 28.0 damage becomes
    // 30.8, a tenth more, and 1,800 m of range becomes 2,520 m, 1.4 times as far. An empty first
    // cell leaves the tab in front, and an empty value means that the row is missing.
    const struct {
        std::string_view id, label, value;
    } cases[] = {
        {"pulse_laser_1", "Stat", "Base\tOn your Settler"},
        {"pulse_laser_1", "Damage per shot", "28.0\t30.8"},
        {"pulse_laser_1", "Optimal range", "1,800 m\t2,520 m"},
        {"stasis_web_2", "  Effective vs Capital", "\t-30%"},
        {"siege_1", "Fuel", "10 Siege Fuel Blocks per cycle, from your cargo hold"},
        {"siege_1", "Tier", "Tech I"},
        {"bomb_s_1", "Bomb speed", "1400 m/s\t1960 m/s"},
        {"remote_armor_xl_1", "Fits", "Capital hulls only"},
        {"canister_lingering", "Corrosion damage", "x1.12"},
        {"syn_dominator", "Preferred orbit", "25 km"}, // where it really circles
        {"slug_iron", "In your cargo", "0"},
        {"jump_fuel", "Used by", "Jump drives of capital hulls"},
        {"mule", "Attribute", "Base\tWith hull bonuses"},
        {"mule", "Weapon damage", ""}, // only a fit has it
    };
    for (const auto& [id, label, value] : cases) {
        show(id);
        EXPECT_EQ(value_of(label), value) << id << ", " << label;
    }
    game().flown().cargo_items["slug_iron"] = 1200;
    show("slug_iron");
    EXPECT_EQ(value_of("In your cargo"), "1,200  (loaded)");

    // Without a ship type there is nothing to compare with, so the second column goes and only the
    // base is left.
    game().flown().type.clear();
    show("pulse_laser_1");
    EXPECT_EQ(value_of("Damage per shot"), "28.0");
    EXPECT_THAT(read(), Not(HasSubstr("Your ")));
}

TEST_F(InfoTest, AnOwnedShipShowsItsFitAndItsPlace) {
    page().show_active_ship();
    EXPECT_EQ(value_of("Attribute"), "Base\tCurrent fit");
    EXPECT_EQ(value_of("Shield"), "400 / 400");

    // The first four places stay empty, so the plate is at index 4, past the high and mid slots.
    OwnedShip& parked = game().ships.add("wren", {"", "", "", "", "armor_plate_1"});
    // A name chosen by the player may look like markup; it has to appear letter for letter.
    game().ships.rename(parked.uid, "[b]Old [color=red]");
    page().show_owned_ship(parked.uid);
    EXPECT_THAT(read(), StartsWith("[b]Old [color=red] (Settler)\nFrigate · Frigates\n"));
    EXPECT_EQ(value_of("Attribute"), "Base\tWith hull bonuses");
    EXPECT_EQ(value_of("Status"), "");
    EXPECT_EQ(value_of("Where"), "at Meridian Trade Hub (Halcyon)");
    EXPECT_THAT(read(), HasSubstr("RESISTANCES (FITTED, HARDENERS RUNNING)"));

    const int hauler = game().ships.add("ferry_frigate").uid;
    EXPECT_TRUE(game().ships.load_bay(parked.uid, hauler));
    page().show_owned_ship(hauler);
    EXPECT_EQ(value_of("Carrying"), "1 / 3");
    // The carried ship's row is indented by three spaces, which belong to the label searched for.
    EXPECT_EQ(value_of("   [b]Old [color=red] (Settler)"), "1 module fitted");

    const size_t pages = hud().info_windows().size();
    page().show_owned_ship(12345);
    EXPECT_EQ(hud().info_windows().size(), pages) << "nobody owns that ship";
}

TEST_F(InfoTest, ASitePageTellsWhatIsKnown) {
    // The loot multiplier has to be 1, because the chance of 48% checked below is that of a plain
    // level 3 site.
    const auto level_3 = std::ranges::find_if(
        SiteData::SITES, [](const SiteKind& kind) { return kind.level == 3 && kind.hidden && kind.loot_mult == 1; });
    SiteRecord site{
        .uid = 7, .type = std::string(level_3->id), .faction = "syndicate", .hidden = true, .sig = "ABC-042"};
    // Results are kept under the site's uid, here 7. The strength is just below the 0.75 that
    // identifies a site, and it is cut rather than rounded: 0.749 shows as 74%.
    game().sites->results[7].strength = 0.749;
    page().show_site(site);
    EXPECT_THAT(read(), StartsWith("ABC-042\nUnidentified signature\n"));
    EXPECT_EQ(value_of("Signal strength"), "74%");
    EXPECT_EQ(value_of("Difficulty"), "");

    // Exactly 0.75 is enough, although the site isn't marked as scanned.
    game().sites->results[7].strength = 0.75;
    page().show_site(site);
    EXPECT_EQ(value_of("Signal strength"), "75%");
    EXPECT_EQ(value_of("Progress"), "not engaged");
    EXPECT_THAT(read(), HasSubstr("Tech II module chance 48%"));

    // With the results gone, the scanned mark alone has to keep the page open to the player.
    game().sites->results.clear();
    site.scanned = true;
    site.wave = 1;
    page().show_site(site);
    EXPECT_EQ(value_of("Progress"), strf("wave 1 of %d", level_3->waves.size()));
}

TEST_F(InfoTest, OnePageHasOneWindowAndEightAreEnough) {
    const std::string_view ids[] = {"Ferrite",       "mule",      "finch",        "slug_iron",
                                    "pulse_laser_1", "jump_fuel", "stasis_web_2", "navigation_relic",
                                    "siege_fuel"};
    // Nine pages are asked for, so the ninth closes the oldest, Ferrite. The relic, eighth to
    // open, then stands at index 6.
    for (const std::string_view id : ids) show(id), run_for(0.1);
    EXPECT_EQ(hud().info_windows().size(), 8u);
    InfoWindow& relic = *hud().info_windows()[6];
    show("navigation_relic");
    run_for(0.1);
    EXPECT_EQ(hud().info_windows().size(), 8u);
    // The same window is used again and moved to the end of the list, where shown() looks.
    EXPECT_EQ(&shown(), &relic);
    // A rectangle equals its overlap with the HUD only if it lies wholly inside it.
    for (const Ref<InfoWindow>& open : hud().info_windows())
        EXPECT_EQ(hud().own_rect().intersection(open->rect()), open->rect()) << open->page().title;
    hud().close_windows();
    run_for(0.1);
    EXPECT_TRUE(hud().info_windows().empty());
}

TEST_F(InfoTest, ARegionLinkLeadsToTheMapAndThere) {
    // Worked out from the pilot's present system, before the page is opened, to compare with the
    // menu's choice.
    const std::string nearest(Routes::nearest_in_region("reach", game().pilot.system)->id);
    show("pulse_laser_1");
    click(place_of("Syndicate Reach"));
    EXPECT_TRUE(hud().window<StarMap>().visible());
    // The map is put away before the link on the page is clicked again.
    hud().window<StarMap>().hide();

    click(place_of("Syndicate Reach"), MouseButton::RIGHT);
    EXPECT_TRUE(app().view().shows_text("Nearest station: " + nearest));
    choose("Set destination (");
    EXPECT_EQ(game().pilot.destination, nearest);
    // Choosing a destination must not set the ship moving.
    EXPECT_FALSE(game().travel.autopilot);
}

TEST_F(InfoTest, PadsReachTheRegionsThatSellAThing) {
    show("pulse_laser_1");
    run_for(0.1);
    EXPECT_FALSE(app().view().shows_text("Sold in:"));
    Gamepad::active = true;
    run_for(0.1);
    EXPECT_TRUE(app().view().shows_text("Sold in:"));
    // The flag is static and would outlive this test, so it has to be off again at the end.
    Gamepad::active = false;
    run_for(0.1);
    EXPECT_FALSE(app().view().shows_text("Sold in:"));
}

TEST_F(InfoTest, APageOutlivesItsSubject) {
    undock();
    Ship& pirate = game().pirates.add(GameData::faction_hulls("syndicate", "frigate")[0]);
    page().show_object(pirate);
    EXPECT_EQ(value_of("Attribute"), "Base\tCurrent fit");
    EXPECT_THAT(read(), HasSubstr("Distance: "));
    hud().menu->begin(pirate.display_name);
    // The entry holds a Ref, which turns false once the ship is gone, so running it late opens no
    // page instead of reaching a dead object.
    hud().menu->add_info([hud = &hud(), at = Ref<SpaceObject>(pirate)] {
        if (at) hud->info_page().show_object(*at);
    });
    pirate.vanish();
    run_for(0.2);
    // The entry is run after its ship has vanished, and the page opened before has to stay the
    // only one.
    hud().menu->run(0);
    run_for(0.2);
    EXPECT_EQ(hud().info_windows().size(), 1u);
    // The orphaned page still has to take a click and close like any other.
    click(shown().position() + Vec2(200, 300));
    shown().close();
    run_for(0.1);
    EXPECT_TRUE(hud().info_windows().empty());
}

} // namespace kt
