#pragma once

#include "screen/core/window.h"
#include "screen/windows/info_page.h"

namespace kt {

class Flow;
class HullStage;
class RichText;

// Shows one page of SHOW INFO. There is a window for each page that is open, see `Hud::show_page`.
class InfoWindow : public Window {
public:
    explicit InfoWindow(Hud& hud);

    void show_page(WrittenPage page);
    const WrittenPage& page() const { return _page; }
    void close() override; // for good

protected:
    void ready() override;
    void update(double delta) override;

private:
    void _show_hull();
    void _sync_links_bar();

    WrittenPage _page;
    std::string _pointed_at; // the region whose link is under the pointer

    Row& _icon_slot;
    Column& _names;
    Label& _subtitle;
    RichText& _text;
    Column* _preview = nullptr; // since the first hull
    HullStage* _stage = nullptr; // in it
    Flow& _links_bar; // for pads, which can't point at the links in the text
};

} // namespace kt
