/*
 * Saves the wallet window at each window size, first before any bookings of its own and then with
 * a filled journal.
 */
#include "screen/windows/wallet.h"
#include "engine/base/text.h"
#include "gallery/in_game.h"
#include "game/account.h"

namespace kt {

static void draw_wallet(Gallery& gallery) {
    for (const auto& [width, height, name] : WINDOW_SIZES) {
        const InGame in(gallery, width, height);
        in.hud().window<Wallet>().toggle();
        in.save(strf("wallet_empty_%s", name));
        // Sixty entries of varied width: receipts fall from 1,250,000 to 41,666 while repairs rise
        // from 0 to 1,073.
        for (int i = 0; i < 30; ++i) {
            in.game().account.receive(1'250'000 / (i + 1), "Ferrite x1,200 sold at Meridian Trade Hub");
            in.game().account.pay(37 * i, "Repairs");
        }
        in.save(strf("wallet_%s", name));
    }
}

static const GalleryTopic WALLET{"wallet", "the wallet and its journal", draw_wallet};

} // namespace kt
