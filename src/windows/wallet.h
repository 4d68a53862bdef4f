#pragma once

#include <span>
#include <string>

#include "engine/scene/node.h"

namespace kt {

class Hud;
class Panel;
class RichText;
struct WalletEntry;

// The player's credits, and where they came from and went.
class Wallet : public Node {
public:
    explicit Wallet(Hud& hud);

    Panel* win;
    void toggle();
    void tick(); // fills it anew when the credits or the journal have changed

    // The whole page as markup; `now` in Unix seconds.
    static std::string text(long long balance, std::span<const WalletEntry> journal, long long now);

private:
    Hud& _hud;
    RichText* _text;
    long long _credits = 0;
    size_t _entries = 0;
    bool _stale = true;
};

} // namespace kt
