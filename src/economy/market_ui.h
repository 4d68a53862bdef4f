#pragma once

#include <string_view>

#include "engine/ui/box.h"
#include "engine/ui/text_field.h"

namespace kt {

class Hud;

// The market screen: what a region sells, what it pays, and what the player has of it.
class MarketUI : public Column {
public:
    // Until there is something in it, nobody offers it.
    static constexpr bool BUILT = false;
    MarketUI(Hud& hud, bool view_only) : _hud(hud), _view_only(view_only) {}

    TextField* search = nullptr;
    void refresh() {}
    void reset_filters() {}
    void show_category(std::string_view /* key */) {} // "all"
    void _refilter() {} // after a change of `search` by program

private:
    Hud& _hud;
    bool _view_only;
};

} // namespace kt
