/*
 * Photographs the industry window at both window sizes, from a shop with no blueprint bought to a
 * workshop in use. It fills the account and the hangar first, then unlocks blueprints and starts
 * jobs through the game's industry, and the window shows that state tab by tab. The shop has to be
 * drawn before the unlocking, since nothing takes the blueprints back within one game.
 */
#include "game/industry.h"
#include "data/production.h"
#include "engine/base/text.h"
#include "gallery/in_game.h"
#include "game/account.h"
#include "game/stores.h"
#include "screen/windows/industry_window.h"

namespace kt {

// The shop before the first blueprint, and every view while jobs run.
static void draw_industry(Gallery& gallery) {
    for (const auto& [width, height, name] : WINDOW_SIZES) {
        const InGame in(gallery, width, height);
        SpaceGame& game = in.game();
        game.account.credits = 40'000'000;
        // Ores and materials are set for everything in the data, so a new one gets a stock here
        // without a change to this code.
        for (const OreDef& ore : GameData::ORES) game.stores.hangar()[std::string(ore.id)] = 12'345;
        for (const MaterialDef& material : Production::MATERIALS) game.stores.hangar()[std::string(material.id)] = 2000;
        game.stores.hangar()["salvaged_alloy"] = 4;
        auto& window = in.hud().window<IndustryWindow>();
        window.show_tab(IndustryWindow::BLUEPRINTS);
        in.save(strf("industry_shop_%s", name));
        // Four blueprints are unlocked but only two get a job, so the tabs show both used and idle
        // ones.
        for (const std::string_view bp : {"bp_miner_1", "bp_pulse_laser_1", "bp_finch", "bp_slug_iron"})
            game.industry.unlock(bp);
        game.industry.start_job("bp_miner_1", 3);
        game.industry.start_job("bp_slug_iron", 1);
        // Nine seconds pass so that the jobs are seen part of the way rather than at their start.
        gallery.run(9);
        const std::pair<IndustryWindow::Tab, const char*> tabs[] = {{IndustryWindow::JOBS, "jobs"},
                                                                    {IndustryWindow::BLUEPRINTS, "blueprints"},
                                                                    {IndustryWindow::REFINERY, "refinery"},
                                                                    {IndustryWindow::MATERIALS, "materials"}};
        // Each title goes into the file's name, so it must differ from "shop", which the first
        // picture has taken.
        for (const auto& [tab, title] : tabs) {
            window.show_tab(tab);
            in.save(strf("industry_%s_%s", title, name));
        }
    }
}

static const GalleryTopic INDUSTRY{"industry", "jobs, blueprints, refining and materials", draw_industry};

} // namespace kt
