/*
 * Plays through sites in a running game: waves that come when the player nears a beacon, the cache
 * they leave, probes that uncover hidden sites, and the loading of saved records. The site record
 * holds what lasts, such as the wave reached, live holds the hostiles present under the site's
 * uid, and beacon_of gives the object in space, if there is one. Beating a wave moves the record
 * on, and after the last one the site leaves the list. Waves advance as time passes, so run_for
 * follows a kill or an approach before its effect is checked.
 */
#include <nlohmann/json.hpp>

#include "game/death.h"
#include "game/pilot.h"
#include "game/sites/site_beacon.h"
#include "game/sites/site_data.h"
#include "game/sites/site_manager.h"
#include "game/star_system.h"
#include "game/stores.h"
#include "sim/wreck.h"
#include "tests/game/game_test.h"

namespace kt {

class SitesTest : public GameTest {
protected:
    SiteManager& sites() { return *game().sites; }
    // Asked anew each time, since the list belongs to the pilot's present system and loses sites
    // as they are cleared.
    std::vector<SiteManager::Site>& here() { return sites().site_list(game().pilot.system); }
    // Gives a copy of the handle, which stays readable after the site has left the list. The
    // current system must have a site of the wanted sort.
    SiteManager::Site first(bool hidden) {
        return *std::ranges::find_if(here(), [&](const auto& site) { return site->hidden == hidden; });
    }
    void beat_wave(int uid) {
        // Walks a copy, because the list in live may change as the ships die.
        for (const Ref<Ship>& pirate : std::vector(sites().live[uid])) pirate->take_damage({1e7, &ship()});
        run_for(0.6);
    }
};

TEST_F(SitesTest, WavesComeUntilACacheIsLeft) {
    undock();
    ship().invulnerable = true;
    const SiteManager::Site site = first(false);
    const SiteKind& kind = SiteData::SITES[site->type];
    SiteBeacon& beacon = *sites().beacon_of(*site);
    run_for(1);
    EXPECT_TRUE(sites().live.empty()) << "nobody waits for a player who isn't there";
    put_near(beacon, 500);
    run_for(0.6);
    EXPECT_TRUE(was_told("Entering " + SiteManager::site_name(*site)));
    // Starts at 1 because the approach already brought wave 0. The last wave is beaten after the
    // loop, as it ends in another message.
    for (size_t wave = 1; wave < kind.waves.size(); ++wave) {
        beat_wave(site->uid);
        EXPECT_EQ(last_message(), "Wave cleared. More hostiles inbound...");
        // Counting the 0.6 seconds in beat_wave, the next wave must not be there 3.6 seconds after
        // the kill but must be there after 5.6. Between waves the uid has no entry in live at all.
        run_for(3);
        EXPECT_FALSE(sites().live.contains(site->uid));
        run_for(2);
        ASSERT_TRUE(sites().live.contains(site->uid));
    }
    beat_wave(site->uid);
    EXPECT_THAT(last_message(), EndsWith("cleared! A loot cache has been left near the beacon."));
    // The site is off the list, but the handle still gives its name, by which the cache is found
    // below.
    EXPECT_EQ(std::ranges::find(here(), site), here().end());
    SpaceObject& cache = nearest("wreck");
    take_loot(game(),
              *game().star_system.find(SiteManager::site_name(*site) + " Cache", ObjectKind::WRECK)->as<Wreck>());
    EXPECT_GT(game().stores.count(Store::HOLD, "salvaged_alloy"), 0) << cache.display_name;
    run_for(91);
    EXPECT_FALSE(sites().beacon_of(*site));
}

TEST_F(SitesTest, AWaveLeftHalfBeatenComesBackWhole) {
    undock();
    ship().invulnerable = true;
    const SiteManager::Site site = first(false);
    put_near(*sites().beacon_of(*site), 500);
    run_for(0.6);
    beat_wave(site->uid);
    run_for(5);
    // Counted before one ship is shot, so the comparison at the end expects the dead one back as
    // well.
    const size_t full = sites().live[site->uid].size();
    sites().live[site->uid].front()->take_damage({1e7, &ship()});
    game().star_system.enter("Aster");
    game().star_system.enter("Halcyon");
    step();
    // Only whole waves are remembered: 1 means that the first is done, and the second starts over
    // at full strength.
    EXPECT_EQ(site->wave, 1);
    put_near(*sites().beacon_of(*site), 500);
    run_for(0.6);
    EXPECT_EQ(sites().live[site->uid].size(), full);
}

TEST_F(SitesTest, ProbesFindWhatHides) {
    undock();
    sites().analyze();
    EXPECT_THAT(last_message(), StartsWith("Fit a Core Probe Launcher"));
    fly("wren", {"probe_launcher_2", "", "", "", "scan_rig_1", "scan_rig_1"});
    sites().analyze();
    EXPECT_EQ(last_message(), "Launch probes first");
    sites().launch_probes();
    EXPECT_EQ(sites().probes.size(), 8u);

    const SiteManager::Site site = first(true);
    EXPECT_FALSE(sites().beacon_of(*site));
    EXPECT_FALSE(sites().signal_of(*site));
    // As a player would: centre on the strongest signal, pinpoint, shrink, analyze again.
    int analyses = 0;
    for (; !site->scanned && analyses < 20; ++analyses) {
        sites().analyze();
        run_for(2.6);
        const auto known = sites().results.find(site->uid);
        // Until there is a signal, the site's true place seen from above stands in for it, so the
        // loop doesn't hang on a lucky first guess.
        sites().arrange(sites().signal_of(*site).value_or(SiteManager::from_above(site->pos)), 0.5);
        // The range shrinks a step only while it is wider than the uncertainty of the result, or
        // when there is no result yet.
        if (known == sites().results.end() || sites().probes[0].range() > known->second.unc) sites().step_range(-1);
    }
    EXPECT_TRUE(site->scanned) << analyses;
    EXPECT_TRUE(sites().beacon_of(*site));
    EXPECT_TRUE(was_told("Signature " + site->sig + " scanned down"));

    // The restart rebuilds the records from the save, so the site has to be found again by its
    // uid.
    const int uid = site->uid;
    dock();
    restart();
    const auto kept = std::ranges::find(here(), uid, &SiteRecord::uid);
    ASSERT_NE(kept, here().end());
    EXPECT_TRUE(sites().beacon_of(**kept)) << "once found, it stays found";
}

TEST_F(SitesTest, ProbesHearMoreTogether) {
    fly("wren", {"probe_launcher_2"});
    // Gives the strength per probe for identical probes, so that only their number makes a
    // difference.
    const auto each = [&](size_t count) {
        sites().probes.assign(count, {});
        return sites().strength_for(Vec2(0), 0.01).strength / static_cast<double>(count);
    };
    // Four probes set the full share. One alone gives 0.35 of it, two give 0.6 each and so 1.2
    // together, and a fifth no longer raises the share of the others.
    const double whole = each(4), shares[] = {0.35, 0.6, 0.8, 1, 1};
    ASSERT_GT(whole, 0);
    for (size_t i = 0; i < std::size(shares); ++i) EXPECT_NEAR(each(i + 1), shares[i] * whole, 1e-9) << i + 1;
}

TEST_F(SitesTest, DamagedRecordsAreMendedOrDropped) {
    const Json damaged = Json::parse(R"({"next_uid": -4, "systems": {"Nowhere": [], "Halcyon": [
        {"type": "hideaway", "pos": [1, 2, 3]}, {"type": "hideaway", "pos": [60000, 0, 0], "wave": 99, "uid": 0},
        {"type": "no such", "pos": [1, 2, 3]}, {"type": "refuge", "pos": [1, null, 3]}, {"type": "refuge"}, 5,
        {"type": "refuge", "pos": [1e300, 0, 3]},
        {"type": "grand_armada", "pos": [90000, 0, 0], "uid": 7, "allies": ["hive", "nobody"], "hidden": true}]}})");
    undock();
    sites().from_save(damaged);
    // Both hideaways and the armada are kept. An unknown type, a null or absent position, a bare
    // number and a coordinate of 1e300 each cost only their own entry.
    ASSERT_EQ(here().size(), 3u);
    EXPECT_NE(here()[0]->uid, here()[1]->uid);
    // A grand armada names two allies, so the list must hold two, whatever the saved names were
    // worth. The saved hidden flag doesn't hold for this kind either.
    EXPECT_EQ(here()[2]->allies.size(), 2u);
    EXPECT_FALSE(here()[2]->hidden);
    game().star_system.enter("Halcyon");
    run_for(1);
    // Wave 99 lies past the last one, so that hideaway is cleared on arrival. Its record names no
    // faction, so either of the two names will do.
    EXPECT_TRUE(was_told("Freebooters Hideaway cleared!") || was_told("Syndicate Hideaway cleared!"))
        << "beaten before it was saved";
}

} // namespace kt
