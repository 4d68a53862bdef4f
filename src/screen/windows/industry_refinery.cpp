/*
 * Fills the refinery and materials tabs. _refinery() shows the ore at hand through _ore_rows()
 * while docked, or a hint in space, and then a table of yields by facility; _materials() lists
 * stocks and where they come from. Quotes, refusals and the refining itself come from
 * game.industry, so the rows only display and pass on an ore id. Both tabs add to the _page that
 * _fill() has emptied and count on the _type it has set.
 */
#include "data/data.h"
#include "data/production.h"
#include "engine/base/text.h"
#include "engine/ui/box.h"
#include "engine/ui/button.h"
#include "game/core/figures.h"
#include "game/game.h"
#include "game/industry.h"
#include "game/stores.h"
#include "screen/core/widgets.h"
#include "screen/windows/goods_row.h"
#include "screen/windows/industry_window.h"

// The refinery, and what comes out of it.
namespace kt {

void IndustryWindow::_refinery() {
    // _ore_rows() looks up the facility by _type, so it is called only when there is one.
    if (_type.empty()) {
        add_header(_page, "\nREFINERY");
        add_row(_page,
                strf("Dock to refine ore. Every %d units of ore make up to %d units of its material; how much you keep "
                     "depends on where you refine.",
                     Production::REFINE_BATCH, Production::REFINE_YIELD),
                C_DIM);
    } else {
        _ore_rows();
    }
    add_header(_page, strf("\nYIELD PER %d ORE", Production::REFINE_BATCH));
    for (const MaterialDef& material : Production::MATERIALS) {
        std::vector<std::string> yields;
        for (const std::string_view id : {"citadel", "outpost", "station"}) {
            const FacilityDef& kind = Production::facility(id);
            // The full yield scaled by the facility's share: with a share of 0.5, half of
            // REFINE_YIELD is shown. One decimal keeps facilities apart that whole units would
            // make look alike.
            yields.push_back(strf("%s %.1f", kind.name, Production::REFINE_YIELD * kind.refine));
        }
        const GoodsText text{.name = strf("%s  →  %s", material.ore, material.name), .note = joined(yields, "  ·  ")};
        _page.add<GoodsRow>(text, material.id, 24);
    }
}

void IndustryWindow::_ore_rows() {
    const FacilityDef& here = Production::facility(_type);
    // Rounded before the conversion, since a share such as 0.29 times 100 comes out just under 29
    // as a double and would be cut to 28.
    const auto percent = [](double share) { return to_int64(std::round(100 * share)); };
    add_header(_page, strf("\nREFINERY  ·  %d%% efficiency here%s", percent(here.refine),
                           here.refine_fee > 0 ? strf("  ·  %d%% refining fee", percent(here.refine_fee)) : ""));
    add_row(
        _page,
        strf("Ore is taken from your cargo hold and hangar in batches of %d; anything left over stays put. Materials "
             "go to your hangar.",
             Production::REFINE_BATCH),
        C_DIM);
    const ItemCounts ores = game.industry.ore_on_hand();
    if (ores.empty()) add_row(_page, "No ore in your cargo hold or hangar. Mine some in an asteroid belt.", C_DIM);
    bool any = false;
    for (const auto& [ore, units] : ores) {
        // Quoted for the whole stack, so the row shows what one press of its button yields and
        // costs; the fee is left out where it is zero.
        const RefineQuote quote = game.industry.refine_quote(ore, units);
        const std::string material = GameData::item_name(Production::material_of_ore(ore));
        const GoodsText text{.name = ore,
                             .note = "x" + thousands(units),
                             .figures = {strf("→  %s %s%s", thousands(quote.made), material,
                                              quote.fee > 0 ? strf("  ·  fee %s", credits(quote.fee)) : "")},
                             .color = GameData::ORES[ore].color.lightened(0.35)};
        auto& row = _page.add<GoodsRow>(text, ore, 32);
        // `ores` ends with this call while the button lives on, so the handler captures the id by
        // value.
        Button& button = add_costly_button(
            row, "Refine", [this, id = ore] { game.industry.refine(id); }, 100);
        button.align = Align::CENTER;
        const Refusal refusal = game.industry.refine_refusal(ore);
        set_refusal(button, refusal);
        // One ore that can be refined is enough for the common button below; with no ore, or with
        // every row refused, it is left out.
        any |= !refusal;
    }
    if (any) add_costly_button(_page.add<Row>(), "Refine all ore", [this] { game.industry.refine_all(); });
}

void IndustryWindow::_materials() {
    // Both lists share this row. It passes no extra entry to _info_menu(), so the menu offers only
    // the information page.
    const auto row = [this](std::string_view id, const std::string& source) {
        const GoodsText text{
            .name = GameData::item_name(id), .note = "x" + thousands(game.stores.on_hand(id)), .figures = {source}};
        _info_menu(_page.add<GoodsRow>(text, id, 32), id);
    };
    add_header(_page, "\nREFINED MATERIALS  (cargo hold + hangar)");
    add_row(_page, MATERIALS_FROM, C_DIM);
    for (const MaterialDef& material : Production::MATERIALS)
        row(material.id, strf("refined from %s  ·  %d CR each", material.ore, material.price));
    add_header(_page, "\nSALVAGE COMPONENTS  (needed by tier II modules and bigger hulls)");
    // Matched to Production::COMPONENTS by position: SOURCES[i] tells where COMPONENTS[i] is
    // found. The loop runs over COMPONENTS, so a component that is added or moved there needs the
    // same change here.
    static constexpr std::string_view SOURCES[] = {"every pirate wreck and site cache", "combat site caches",
                                                   "caches in scanned-down signatures"};
    for (size_t i = 0; i < std::size(Production::COMPONENTS); ++i)
        row(Production::COMPONENTS[i], strf("from %s", SOURCES[i]));
}

} // namespace kt
