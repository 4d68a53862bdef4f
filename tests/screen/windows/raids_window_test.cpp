/*
 * Checks the window for raids, the frame with bosses and group, and the banner for warnings, all
 * on a running screen. The window's tests work by clicks and read back the state of the raids;
 * those of the frame enter a raid, mostly begin a small fight of their own and compare rectangles
 * at several screen sizes. Both the frame and the window follow changes with a delay, so the
 * helpers that read them let some time pass first. What must not be covered is the player's ship,
 * which flies in the middle of the screen.
 */
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "engine/ui/option_list.h"
#include "engine/ui/panel.h"
#include "engine/ui/popup_menu.h"
#include "engine/ui/scroll.h"
#include "engine/ui/view.h"
#include "game/account.h"
#include "game/pilot.h"
#include "game/raids/raid_boss.h"
#include "game/travel.h"
#include "screen/context_menu.h"
#include "screen/hud.h"
#include "screen/hud/feed.h"
#include "screen/hud/location_panel.h"
#include "screen/hud/overview.h"
#include "screen/hud/raid_banner.h"
#include "screen/hud/raid_frame.h"
#include "screen/hud/selected_panel.h"
#include "screen/hud/target_strip.h"
#include "screen/object_menus.h"
#include "screen/windows/inventory_window.h"
#include "screen/windows/raids_window.h"
#include "tests/engine/ui/find.h"
#include "tests/game/raids/raid_test.h"
#include "tests/screen/screen_test.h"

namespace kt {
namespace {

using testing::ElementsAre;

class RaidsWindowTest : public OnScreen<RaidTest> {
protected:
    RaidsWindow& window() { return hud().window<RaidsWindow>(); }
    // The panel in the window on which that stands.
    Control& card(std::string_view text) {
        // Climbs from the label to the nearest panel around it, so the innermost card is taken.
        for (Control* at = find_shown<Label>(window(), text); at; at = at->above())
            if (at->as<Panel>()) return *at;
        // The result is a reference and can't be null, so a missing text ends the test here and is
        // named.
        throw std::runtime_error(strf("'%s' isn't in the window", text));
    }
    // Several raids have buttons with the same words; searching inside one card picks the right
    // one.
    Button& button(std::string_view of_card, std::string_view text) { return *find_shown<Button>(card(of_card), text); }
    bool shows(std::string_view text) {
        // The window has to notice changes by itself, so it gets time for that before it is read.
        // The text may be just a part of a label's.
        run_for(0.6);
        return find_shown<Label>(window(), text);
    }
    std::vector<std::string> menu_of(Control& control) {
        click(control, MouseButton::RIGHT);
        std::vector<std::string> entries;
        PopupMenu& menu = *Hud::instance->menu;
        for (int i = 0; i < menu.item_count(); ++i) entries.push_back(menu.item_text(i));
        // The screen has one menu for all. It is closed after reading, so that the next click
        // doesn't land on it.
        menu.close();
        return entries;
    }
};

TEST_F(RaidsWindowTest, AnOpenWindowNoticesWhatChangedElsewhere) {
    raids().cleared = {{"brood", 2}, {"vault", 1}};
    // Shown as minutes and whole seconds: 247.6 s are 4 minutes and 7.6 s, cut to 4:07 and not
    // rounded up.
    raids().best = {{"brood", 247.6}};
    window().open();
    EXPECT_TRUE(shows("Cleared x2 · best 4:07") && shows("LOCKED: Clear Cathedral of the Choir first"));
    EXPECT_TRUE(button("Siege of the Sunforge  (MAX LEVEL)", "Enter raid").disabled());

    // Kept through all the cases below, so the open window must update this button and not put
    // another in its place.
    const Button& enter = button("Brood Crucible", "Enter raid");
    // The changes add up from case to case. Three wingmen at 250,000 cost 750,000, which 700,000
    // can't pay; without wingmen the same credits are enough. Docking then forbids the raid, and
    // undocking allows it again.
    const struct {
        std::function<void()> change;
        std::string tip;
    } cases[] = {
        {[] {}, "Start Brood Crucible with 4 ships (750,000 CR)"},
        {[&] { game().account.credits = 700'000; }, "Hiring 3 wingmen costs 750,000 CR"},
        {[&] { raids().hire["brood"] = 0; }, "Start Brood Crucible with 1 ship"},
        {[&] { game().travel.dock(nearest("station")); }, "Undock first: raids are entered from space"},
        {[&] { undock(); }, "Start Brood Crucible with 1 ship"},
    };
    for (const auto& [change, tip] : cases) {
        change();
        run_for(0.6);
        EXPECT_EQ(enter.tooltip(), tip);
        // The tip and the button have to agree: the button works exactly when its tip begins with
        // "Start".
        EXPECT_EQ(enter.disabled(), !tip.starts_with("Start"));
    }
}

TEST_F(RaidsWindowTest, WingmenAreHiredAndTheRaidIsEnteredByClicks) {
    window().open();
    EXPECT_TRUE(shows("Hire wingmen: 3  (250,000 CR each)"));
    click(button("Brood Crucible", "-"));
    click(button("Brood Crucible", "-"));
    // From 3 down to 1 and up again to 2, so both buttons are tried.
    click(button("Brood Crucible", "+"));
    EXPECT_TRUE(shows("Hire wingmen: 2  (250,000 CR each)"));
    EXPECT_THAT(menu_of(card("Brood Crucible")),
                ElementsAre("Brood Crucible", "Enter raid", "Hire one more wingman (250,000 CR)",
                            "Hire one fewer wingman", "No wingmen"));
    click(button("Brood Crucible", "Enter raid"));
    EXPECT_FALSE(window().visible()) << "it would hide where one arrives";
    ASSERT_TRUE(run_until([&] { return !game().busy() && raids().active == "brood"; }, 5));
    // Two hired wingmen and the player, who counts as a member too.
    EXPECT_EQ(raids().members().size(), 3);
}

TEST_F(RaidsWindowTest, DuringARaidItHasTheTeamsAndTheWayOut) {
    window().open();
    run_for(0.3);
    // Any card inside the list leads up to the control that scrolls it.
    Control* list = &card("Siege of the Sunforge");
    while (!list->as<Scroll>()) list = list->above();
    auto& scroll = *list->as<Scroll>();
    // Scrolled down and closed on purpose: opened during a raid, the window must return to the
    // top, where the teams are.
    scroll.set_scroll({0, 300});
    window().close();
    enter("brood");
    window().toggle();
    EXPECT_EQ(scroll.scroll().y, 0) << "they come first";
    EXPECT_TRUE(shows("IN RAID: Brood Crucible") && shows("Next: Brood Sovereign, Hive Mothership in"));
    EXPECT_FALSE(shows("Hire wingmen"));
    EXPECT_THAT(menu_of(card("Brood Crucible")), ElementsAre("Brood Crucible", "In a raid: Brood Crucible"));

    // The row around the name, so that the list of teams and the menu belong to this wingman and
    // not to another.
    Control& row = *find_shown<Label>(window(), "Maro")->above();
    auto& team = *find_shown<OptionList>(row, "Auto (1)");
    click(team);
    // The open list is looked up on the whole screen, not within the row.
    click(place_of("Team 3"));
    EXPECT_EQ(raids().teams["ally:0"], 3);
    EXPECT_EQ(team.text(), "Team 3");
    EXPECT_THAT(menu_of(*find_shown<Label>(row, "Maro")), testing::Contains("Orbit at 500 m"));

    begin_fight();
    EXPECT_TRUE(shows("Fighting Brood Sovereign, Hive Mothership (1/1)"));
    click(button("IN RAID", "Leave raid"));
    ASSERT_TRUE(run_until([&] { return !game().busy() && raids().active.empty(); }, 5));
    EXPECT_EQ(last_message(), "You abandon Brood Crucible.");
    EXPECT_TRUE(shows("Hire wingmen"));
    EXPECT_FALSE(shows("IN RAID"));
}

// ---- the frame

class Brawl : public Fight {
public:
    // Tests change it while the fight runs. Above 1, the frame puts a team number before each
    // name.
    int teams = 1;
    int teams_needed() const override { return teams; }
    std::vector<BossBar> bars() const override {
        // The base's bars come first, so the main boss stands above the pods.
        std::vector<BossBar> rows = Fight::bars();
        add_bars(rows, pods, {1, 1, 1}, {1, 0, 0});
        return rows;
    }
    std::vector<Ref<RaidBoss>> pods;
    // Added pods share one spot away from the first; the tests need their rows in the frame, not a
    // fight with them.
    void add_pod(const char* name) {
        pods.emplace_back(spawn_add({}, {.name = name}, nullptr, spot + Vec3(0, 300, 0)));
    }

protected:
    void setup() override {
        name = "A Brawl";
        phase = "Hit them.";
        // Deals no damage, so that the group stays whole however long a test waits.
        spawn_boss({}, {.name = "Bruiser"}, nullptr, spot).dmg_mult = 0;
        pods.emplace_back(spawn_add({}, {.name = "Pod"}, nullptr, spot + Vec3(300, 0, 0)));
        // Leaves 0.4% of its strength, all of it in the hull. The frame has to show this as 1%,
        // since 0% would look dead.
        pods.front()->set_hp_frac(0.004);
        pods.front()->hull = 0.004 * pods.front()->hp_total();
        pods.front()->armor = pods.front()->shield = 0;
    }
};

class RaidFrameTest : public OnScreen<RaidTest> {
protected:
    // What stands in it, from top to bottom.
    std::vector<std::string> lines() {
        // Gives the frame time to follow the last change before its labels are read.
        run_for(0.3);
        std::vector<std::string> found;
        _read(*hud().raid_frame, found);
        return found;
    }
    // The player's ship flies in the middle of the screen, and reaches so far around it.
    bool lies_on_ship(double reach = 30) {
        // The middle of the screen is widened by the reach on each side, so 30 stands for a square
        // of 60.
        const Vec2 middle = hud().size() / 2.0;
        return hud().raid_frame->rect().overlaps(Rect{middle.x, middle.y}.grown(reach));
    }

private:
    static void _read(const Control& below, std::vector<std::string>& found) {
        for (const Control* child : below.controls()) {
            // Skips a hidden control with all that is in it, so only labels in sight are listed,
            // in the order of the tree.
            if (!child->visible()) continue;
            if (const auto* label = child->as<Label>()) found.push_back(label->text());
            _read(*child, found);
        }
    }
};

TEST_F(RaidFrameTest, ItShowsBossesAndWhoIsLeftOfTheGroup) {
    EXPECT_FALSE(hud().raid_frame->visible());
    enter("brood");
    EXPECT_THAT(lines(), ElementsAre("Brood Crucible", StartsWith("Next: Brood Sovereign, Hive Mothership in"),
                                     "Capsuleer (you)", "Maro", "Isolde", "Tavik"));
    Brawl& fight = begin<Brawl>();
    EXPECT_THAT(lines(), ElementsAre("Brood Crucible  ·  A Brawl", "Hit them.", "Bruiser", "IMMUNE", "Pod", "1%",
                                     "Capsuleer (you)", "Maro", "Isolde", "Tavik"));
    // Teams are dealt out in turn among those alive. With Maro dead, the player gets 1, Isolde 2
    // and Tavik 1.
    fight.teams = 2;
    fight.vanish(*fight.pods.front());
    raids().members()[1]->die(nullptr);
    EXPECT_THAT(lines(), ElementsAre("Brood Crucible  ·  A Brawl", "Hit them.", "Bruiser", "IMMUNE",
                                     "1· Capsuleer (you)", "2· Isolde", "1· Tavik"));
    fight.zone(ZoneShape::SPHERE, {.at = ship().position(), .t = 5, .hazard = true});
    EXPECT_EQ(lines().back(), "Your ship is in a danger zone: fly out of it!");
    raids().leave();
    EXPECT_TRUE(run_until([&] { return !hud().raid_frame->visible(); }, 3));
}

TEST_F(RaidFrameTest, ItMakesRoomForPanelsAndLockedTargets) {
    const Hud& hud = *Hud::instance;
    enter("hollow_sun");
    Brawl& fight = begin<Brawl>();
    game().pilot.who.name = "Jarek Strand";
    for (const int width : {1280, 1920}) {
        app().view().set_pixel_size(width, 800);
        // Both cases at each width, as the strip of locked targets takes room that the frame
        // otherwise has.
        for (const bool locked : {false, true}) {
            ship().locked.clear();
            if (locked) ship().locked = {Ref<SpaceObject>(fight.main), Ref<SpaceObject>(fight.pods.front())};
            run_for(0.3);
            EXPECT_EQ(hud.target_strip->visible(), locked);
            EXPECT_TRUE(app().view().shows_text("Jarek Strand (you)")) << width;
            const Rect frame = hud.raid_frame->rect();
            EXPECT_FALSE(app().view().control_at(frame.position() + Vec2(20, 16))) << "space is clicked through it";
            for (const Control* other : std::initializer_list<Control*>{hud.location, hud.selection, hud.target_strip})
                EXPECT_FALSE(other->visible() && other->rect().overlaps(frame)) << width;
            // Taken before the messages and the banner arrive, to show that neither of them moves
            // the feed.
            const double foot = hud.feed->rect().bottom();
            for (int line = 0; line < 8; ++line) game().msg(strf("Vent %d opens", line));
            raids().show_banner("TORPEDO LOCK", "Fly away!");
            run_for(0.1);
            const Vec2 middle = hud.size() / 2.0;
            for (const Control* part : std::initializer_list<Control*>{hud.raid_frame, hud.raid_banner})
                EXPECT_FALSE(part->rect().contains(middle)) << "the player's ship is there";
            EXPECT_EQ(hud.feed->rect().bottom(), foot) << "messages don't jump";
            // A line that would lie on the banner may stay in the list if it is fully transparent.
            // The newest one must still be readable, as checked afterwards.
            for (const Control* line : hud.feed->controls())
                EXPECT_FALSE(line->tint().a > 0 && line->canvas_rect().overlaps(hud.raid_banner->canvas_rect()));
            EXPECT_GT(hud.feed->controls().back()->tint().a, 0);
        }
    }
    app().view().set_pixel_size(985, 615); // as large texts leave it
    run_for(0.3);
    EXPECT_FALSE(hud.raid_banner->rect().overlaps(hud.overview->rect()));
}

TEST_F(RaidFrameTest, NoMessageLiesOnAWarningOrTheShipWithLargeTexts) {
    const Hud& hud = *Hud::instance;
    enter("hollow_sun");
    begin<Brawl>();
    for (const auto& [width, height] : {std::pair(985, 615), std::pair(1051, 591), std::pair(985, 554)}) {
        app().view().set_pixel_size(width, height);
        raids().show_banner("STELLAR DISCHARGE",
                            "Hide behind a fortress moon, or the star burns your ship and all who stay beside it");
        game().msg("STELLAR DISCHARGE: Hide behind a fortress moon, or the star burns your ship");
        run_for(0.3);
        const Rect message = hud.feed->controls().back()->canvas_rect();
        EXPECT_FALSE(message.overlaps(hud.raid_banner->canvas_rect())) << height;
        // A square of 80 around the middle: at 985 x 615 it goes from 452.5 to 532.5 across and
        // from 267.5 to 347.5 down.
        const Rect ship = Rect{width / 2.0, height / 2.0, 0, 0}.grown(40);
        EXPECT_FALSE(message.overlaps(ship)) << height;
    }
}

TEST_F(RaidFrameTest, AfterAWonRaidMessagesStandBelowTheShipAgain) {
    app().view().set_pixel_size(985, 615);
    run_for(0.3);
    // The place without a raid, to which the feed has to return exactly once the banner is gone.
    const double foot = hud().feed->rect().bottom();
    enter("brood");
    win_raid();
    run_for(0.3);
    ASSERT_TRUE(hud().raid_banner->visible());
    EXPECT_LT(hud().feed->rect().bottom(), foot) << "it would lie on \"RAID CLEARED\"";
    run_until([&] { return !hud().raid_banner->visible(); }, 30);
    EXPECT_EQ(hud().feed->rect().bottom(), foot);
}

TEST_F(RaidFrameTest, EveryBossIsInSightWithLargeTexts) {
    app().view().set_pixel_size(985, 615);
    enter("hollow_sun");
    Brawl& fight = begin<Brawl>();
    // With the main boss and the first pod this makes five rows of bosses.
    for (const char* name : {"Barge", "Moon", "Drone"}) fight.add_pod(name);
    // Called for the time it lets pass; the names are searched for in the frame itself.
    lines();
    for (const char* name : {"Bruiser", "Pod", "Barge", "Moon", "Drone"})
        EXPECT_TRUE(find_shown<Label>(*hud().raid_frame, name)) << name;
    EXPECT_FALSE(hud().raid_frame->rect().overlaps(hud().overview->rect()));
    // At a height of 615 this is about 277, while the ship is at 307.5.
    EXPECT_LT(hud().raid_frame->rect().bottom(), 0.45 * hud().size().y) << "below it flies the ship";
}

TEST_F(RaidFrameTest, WhoHasToFlyOutSeesTheShip) {
    enter("hollow_sun");
    Brawl& fight = begin<Brawl>();
    for (const char* name : {"Barge", "Moon"}) fight.add_pod(name);
    // Locks the main boss and then all three pods, so that the strip of targets pushes against the
    // frame as well.
    ship().locked = {Ref<SpaceObject>(fight.main)};
    for (const Ref<RaidBoss>& pod : fight.pods) ship().locked.emplace_back(pod.get());
    fight.zone(ZoneShape::SPHERE, {.at = ship().position(), .t = 60, .hazard = true});
    for (const auto& [width, height] : {std::pair(1366, 768), std::pair(1280, 800), std::pair(985, 615)}) {
        app().view().set_pixel_size(width, height);
        EXPECT_THAT(lines().back(), AnyOf(HasSubstr("fly out of it!"), HasSubstr("fly away!"))) << width;
        // On the narrow screen it is enough that the frame keeps off the very middle.
        EXPECT_FALSE(lies_on_ship(width < 1000 ? 1 : 30)) << width;
    }
    app().view().set_pixel_size(1280, 720);
    while (ship().locked.size() < 8) fight.add_pod("Drone"), ship().locked.emplace_back(fight.pods.back().get());
    // With eight targets locked, the frame gives up the title, the pods and the group; the main
    // boss and the warning remain.
    EXPECT_THAT(lines(), ElementsAre("Bruiser", "IMMUNE", HasSubstr("fly out of it!")));
    EXPECT_FALSE(lies_on_ship()) << "below three rows of targets";
}

TEST_F(RaidFrameTest, NoWindowLiesOnTheLineAboutDanger) {
    enter("brood");
    Brawl& fight = begin<Brawl>();
    auto& window = hud().window<RaidsWindow>();
    window.open();
    const auto is_in_front = [&] { // of the window
        run_for(0.3);
        const auto& drawn = hud().controls();
        // Controls are drawn in the order of this list, so the later of the two lies on top.
        return std::ranges::find(drawn, hud().raid_frame) > std::ranges::find(drawn, &window);
    };
    EXPECT_FALSE(is_in_front());
    // Lasts for 1 s, so after the 2 s below the danger is over and the frame must go behind the
    // window again.
    fight.zone(ZoneShape::SPHERE, {.at = ship().position(), .t = 1, .hazard = true});
    EXPECT_TRUE(is_in_front());
    run_for(2);
    EXPECT_FALSE(is_in_front());
}

TEST_F(RaidFrameTest, OnlyALargeGroupMakesRoomForADanger) {
    app().view().set_pixel_size(1280, 800);
    for (const std::string raid : {"hollow_sun", "brood"}) {
        enter(raid);
        Brawl& fight = begin<Brawl>();
        fight.phase = "Fortress moons online: 3. Tank each from its far side.  You: team 1, Bastion I.";
        for (const char* name : {"Barge", "Moon"}) fight.add_pod(name);
        ship().locked = {Ref<SpaceObject>(fight.main)};
        fight.zone(ZoneShape::SPHERE, {.at = ship().position(), .t = 60, .hazard = true});
        EXPECT_THAT(lines().back(), HasSubstr("fly out of it!"));
        EXPECT_FALSE(lies_on_ship()) << raid;
        // The names of the group give way in the raid with many members; with few of them they
        // stay, even during a danger.
        EXPECT_EQ(find_shown<Label>(*hud().raid_frame, "Maro") != nullptr, raid == "brood");
        leave();
    }
}

TEST_F(RaidFrameTest, AMoonToHideBehindCanBeFlownTo) {
    enter("hollow_sun");
    SpaceObject& moon = *raids().arena_data.planets.front().obj;
    open_object_menu(hud(), &moon, Vec2(400, 100));
    EXPECT_TRUE(offers("Approach"));
    run_for(0.3);
    // The panel offers it without another click, so opening the menu must also have selected the
    // moon.
    EXPECT_TRUE(find_shown<Button>(*hud().selection, "Approach"));
    ASSERT_TRUE(ship().command_warp(moon));
    EXPECT_EQ(ship().warp_land, 0) << "only planets are kept away from";
}

TEST_F(RaidFrameTest, TheButtonsOfThePadAreNamedBesideIt) {
    app().view().set_pixel_size(985, 615);
    pad(PadButton::RIGHT);
    ASSERT_TRUE(shows(" actions · "));
    enter("vault");
    run_for(12); // the messages about it are gone
    const Rect frame = hud().raid_frame->canvas_rect();
    for (const auto& text : app().view().texts())
        EXPECT_FALSE(text.text == " lock" && frame.contains(text.at)) << "button names lie on it";
}

TEST_F(RaidFrameTest, ItStandsInOnePlaceFromItsFirstPictureOn) {
    const Control& frame = *hud().raid_frame;
    const auto stays = [&] {
        // The place is compared after each of 15 single steps, so even a shift that lasts for one
        // picture is noticed.
        const Vec2 place = frame.position();
        for (int i = 0; i < 15; ++i) {
            step();
            EXPECT_EQ(frame.position(), place);
        }
        EXPECT_LT(frame.rect().bottom(), 0.45 * hud().size().y) << "below it flies the ship";
    };
    // Entered directly, because the check has to begin with the first picture of the frame, while
    // the game is still busy with the arrival.
    raids().enter("hollow_sun"); // with a large group
    ASSERT_TRUE(run_until([&] { return frame.visible(); }, 10));
    stays();
    run_until([&] { return !game().busy(); }, 10);
    for (const auto& [width, height] : {std::pair(940, 700), std::pair(800, 1000)}) { // it has to lie on the overview
        app().view().set_pixel_size(width, height);
        run_for(0.5);
        stays();
    }
}

TEST_F(RaidFrameTest, WindowsThatAreOpenMakeRoomForIt) {
    app().view().set_pixel_size(1280, 800);
    auto& window = hud().window<RaidsWindow>();
    window.open();
    run_for(0.3);
    // Remembered from before the raid, as the window has to return to exactly this place and size.
    const Rect before = window.rect();
    enter("brood");
    run_for(0.3);
    EXPECT_FALSE(window.rect().overlaps(hud().raid_frame->rect()));
    // The line about the danger makes the frame higher, so a window that has already moved must
    // give way once more.
    begin<Brawl>().zone(ZoneShape::SPHERE, {.at = ship().position(), .t = 5, .hazard = true});
    run_for(0.3);
    EXPECT_FALSE(window.rect().overlaps(hud().raid_frame->rect())) << "it is higher now";
    leave();
    run_for(0.3);
    EXPECT_EQ(window.rect(), before) << "and have it back afterwards";
}

TEST_F(RaidFrameTest, TheHoldStaysBesideTheOverview) {
    auto& hold = hud().window<InventoryWindow>();
    for (const auto& [width, height] : {std::pair(1280, 800), std::pair(1366, 768)}) {
        app().view().set_pixel_size(width, height);
        hold.open();
        enter("brood");
        run_for(0.3);
        EXPECT_FALSE(hold.rect().overlaps(hud().overview->rect())) << width;
        // Leaving and closing lets the next size start with neither a raid nor an open hold.
        leave();
        hold.close();
    }
}

TEST_F(RaidFrameTest, AWarningMakesWayInThePictureInWhichItGrows) {
    app().view().set_pixel_size(985, 615);
    enter("brood");
    Brawl& fight = begin<Brawl>();
    run_for(0.5);
    raids().show_banner("TORPEDO LOCK", "Fly away!"); // there is just room for it above the ship
    run_for(0.5);
    const double before = hud().raid_frame->size().y;
    fight.zone(ZoneShape::SPHERE, {.at = ship().position(), .t = 5, .hazard = true});
    // Stops at the step in which the frame has grown. The check follows with no time between, so a
    // banner that moves one picture later fails.
    ASSERT_TRUE(run_until([&] { return hud().raid_frame->size().y > before; }, 1));
    EXPECT_FALSE(hud().raid_banner->rect().overlaps(hud().raid_frame->rect()));
}

// ---- the banner

TEST_F(RaidFrameTest, AWarningAppearsWhereItStays) {
    const RaidBanner& banner = *hud().raid_banner;
    app().view().set_pixel_size(985, 615);
    enter("brood");
    begin<Brawl>();
    for (const char* sub :
         {"", "Hide behind a fortress moon, or the star burns your ship and all who stay beside it"}) {
        // Hidden first and given time, so that the banner truly appears anew and doesn't merely
        // change its text.
        raids().hide_banner();
        run_for(0.3);
        raids().show_banner("STELLAR DISCHARGE", sub);
        // One step gives the first picture; its place must still hold after the layout has had
        // time to settle, for a short text and for a long one.
        step();
        const Rect first = banner.rect();
        run_for(0.3);
        EXPECT_EQ(banner.rect(), first) << sub;
    }
}

TEST_F(RaidFrameTest, ABannerStaysForItsTimeOrUntilItIsHidden) {
    const RaidBanner& banner = *hud().raid_banner;
    raids().show_banner("VENT", "", Raids::C_RAID, 2);
    run_for(1.5);
    // Replaces the first banner and starts its own 2 s. At 3 s the first would be long gone, yet
    // this one is in sight; it ends at 3.5 s, so at 3.6 s nothing is shown.
    raids().show_banner("TORPEDO LOCK", "Fly away!", Raids::C_RAID, 2);
    run_for(1.5);
    EXPECT_TRUE(app().view().shows_text("TORPEDO LOCK") && app().view().shows_text("Fly away!"));
    run_for(0.6);
    EXPECT_FALSE(banner.visible());

    // Without a time it stays until it is hidden, and hiding works at once, with no step in
    // between.
    raids().show_banner("STELLAR DISCHARGE IN 9");
    run_for(60);
    EXPECT_TRUE(banner.visible());
    raids().hide_banner();
    EXPECT_FALSE(banner.visible());
}

} // namespace
} // namespace kt
