#pragma once

#include <span>
#include <string>

#include "game/account.h"
#include "screen/core/window.h"

namespace kt {

class RichText;

// The player's credits, and where they came from and went.
class Wallet : public Window {
public:
    explicit Wallet(Hud& hud);

    void refresh() override;

    // The whole page as markup; `now` in Unix seconds.
    static std::string text(long long balance, std::span<const Account::Entry> journal, long long now);

private:
    RichText& _text;
};

} // namespace kt
