/*
 * Opens the menus for goods in the hangar and for modules on sale. The first hands over to the
 * inventory window's own menu; the second builds its entries here and checks for refusals both
 * when it opens and, for buying with fitting, again at the click.
 */
#include "screen/goods_menus.h"

#include "engine/base/text.h"
#include "game/core/figures.h"
#include "game/fitting/workbench.h"
#include "game/game.h"
#include "game/stores.h"
#include "game/trade.h"
#include "screen/context_menu.h"
#include "screen/hud.h"
#include "screen/windows/info_page.h"
#include "screen/windows/inventory_window.h"

namespace kt {

void open_hangar_menu(Hud& hud, std::string_view id) {
    const long long count = hud.game->stores.count(Store::HANGAR, id);
    if (count > 0) hud.window<InventoryWindow>().item_menu(Store::HANGAR, id, count, false);
}

void open_purchase_menu(Hud& hud, std::string_view id) {
    const ModuleDef* module = GameData::MODULES.find(id);
    if (!module) return;
    hud.menu->begin(module->name);
    hud.menu->subject.item = id;
    const Refusal refusal = hud.game->trade.buy_refusal(id);
    hud.menu->offer(strf("Buy  (%s)", credits(module->price)), refusal,
                    [&hud, module] { hud.game->trade.buy_module(module->id); });
    // A reason against buying is shown before one against fitting, as without the purchase there
    // is nothing to fit.
    hud.menu->offer("Buy and fit", refusal ? refusal : Workbench(*hud.game).put_in_refusal(id), [&hud, module] {
        if (hud.game->refused(hud.game->trade.buy_refusal(module->id))) return; // or a spare one would be fitted
        // Held to the end of the action, so it spans both the purchase and the fitting.
        const SpaceGame::ActionClaim claim(*hud.game);
        hud.game->trade.buy_module(module->id, true);
        Workbench(*hud.game).put_in(Store::HANGAR, std::string(module->id));
    });
    hud.menu->add_info([&hud, module] { hud.info_page().show_item(module->id); });
    hud.menu->popup();
}

} // namespace kt
