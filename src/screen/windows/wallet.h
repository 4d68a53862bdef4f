#pragma once

#include <span>
#include <string>

#include "screen/hud/window.h"

namespace kt {

class RichText;
struct WalletEntry;

// The player's credits, and where they came from and went.
class Wallet : public Window {
public:
    explicit Wallet(Hud& hud);

    void refresh() override;

    // The whole page as markup; `now` in Unix seconds.
    static std::string text(long long balance, std::span<const WalletEntry> journal, long long now);

private:
    RichText& _text;
};

} // namespace kt
