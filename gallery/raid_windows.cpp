// What a player sees of a raid besides space: its window, the frame at the top, and the banner.

#include "engine/base/text.h"
#include "gallery/in_game.h"
#include "game/raids/raid_boss.h"
#include "game/ship_orders.h"
#include "screen/pad/gamepad.h"
#include "screen/pad/screen_fit.h"
#include "screen/windows/raids_window.h"
#include "tests/game/raids/begin_raids.h"

namespace kt {

namespace {

// As crowded as it gets: seven bosses and helpers, and two teams.
class Crowd : public Fight {
public:
    int teams_needed() const override { return 2; }
    std::vector<BossBar> bars() const override {
        std::vector<BossBar> rows = Fight::bars();
        // These five exist as bars only, with no ships behind them. Their shares rise from 0.2 to
        // 1.0, and with the two twins they make seven rows.
        for (int i = 1; i <= 5; ++i)
            rows.push_back({strf("Repair drone %d", i), 0.2 * i, {1.0, 0.95, 0.7}, {1.0, 0.9, 0.5}});
        return rows;
    }

protected:
    void setup() override {
        name = "The Eclipse Twins, Freebooter Galleons";
        phase = "Shield link: 80% less damage. Pull them apart! You are on Vesper.";
        for (const char* twin : {"Morrow, Eclipse Galleon", "Vesper, Eclipse Galleon"})
            spawn_boss({}, {.name = twin, .hp = 1e6, .accent = {0.8, 0.6, 1.0}}, nullptr, spot);
        // Needs the loop above to have filled the list, since front() and back() of an empty one
        // are not allowed. The twins are told apart by their order of spawning.
        bosses.back()->dmg_mult = 0;
        bosses.front()->set_hp_frac(0.62);
    }
};

void enter(const InGame& in, std::string_view raid) {
    Raids& raids = *in.game().raids;
    raids.enter(std::string(raid));
    // Steps of 0.1, at most 50 of them, until the raid is active and the game is no longer busy.
    // If that doesn't happen within 5, the code goes on without an error.
    for (int i = 0; i < 50 && (raids.active != raid || in.game().busy()); ++i) in.gallery.run(0.1);
    in.gallery.run(0.5);
}

void lock_all(const InGame& in) {
    for (Ship* enemy : in.game().raids->enemies()) in.game().ship_orders.lock(enemy);
    // Locking takes time, so the game runs on before anybody takes a picture.
    in.gallery.run(12);
}

void draw_windows(const InGame& in, std::string_view size) {
    const auto save = [&](std::string_view what, double seconds = 0.7) {
        in.save(strf("raid_%s_%s", what, size), seconds);
    };
    Raids& raids = *in.game().raids;
    auto& window = in.hud().window<RaidsWindow>();
    in.hud().close_windows();
    window.open();
    save("window_docked");
    begin_raids(in.game());
    in.game().player->invulnerable = true;
    // Progress is written straight into the raids, replacing what was there, so the window has
    // clears and a best time to show.
    raids.cleared = {{"brood", 3}};
    raids.best = {{"brood", 247}};
    save("window_in_space");

    enter(in, "brood");
    save("window_in_a_raid");
    window.close();
    save("countdown");
    raids.skip_countdown();
    in.gallery.run(1);
    save("fight");
    // The first raid is left and given time to end before the next one is entered.
    raids.leave();
    in.gallery.run(2);

    // Each raid now counts one clear, and the 3 of the brood set above is overwritten.
    for (const RaidDef& raid : RaidData::RAIDS) raids.cleared[std::string(raid.id)] = 1;
    enter(in, "hollow_sun");
    save("countdown_full_group");
    raids.skip_countdown();
    in.gallery.run(0.5);
    // The old fight cleans up while it still exists. Only then does the Crowd take its place, and
    // it is started once the raids own it.
    raids.fight->cleanup();
    raids.fight = std::make_unique<Crowd>();
    raids.fight->start(raids);
    // This is the fifth member, so the group must have at least five here. Without shield and
    // armor its row differs from the others.
    raids.members()[4]->armor = raids.members()[4]->shield = 0;
    save("two_teams");
    lock_all(in);
    // Raised after the long run in lock_all() and pictured 0.3 later, while the banner is still
    // fresh.
    raids.fight->warn("TORPEDO LOCK on Capsuleer", "Fly away from the others before it bursts!");
    save("locked_targets", 0.3);
    window.open();
    save("window_teams");
}

void draw_raid_windows(Gallery& gallery) {
    // The temporary game lives until draw_windows() returns, so each size has a game of its own
    // that ends before the next begins.
    for (const auto& [width, height, name] : WINDOW_SIZES) draw_windows(InGame(gallery, width, height), name);
    const InGame in(gallery, 1280, 800, true);
    // Comes after the loop, so the larger text doesn't reach the pictures of the plain window
    // sizes.
    Gamepad::instance->fit->set_text_scale(1.3);
    draw_windows(in, "handheld");
}

const GalleryTopic RAID_WINDOWS{"raid_windows", "the RAIDS window, the raid frame and the banner", draw_raid_windows};

} // namespace

} // namespace kt
