#pragma once

#include "engine/ui/box.h"
#include "engine/ui/tab_bar.h"

namespace kt {

// Pages behind a bar of tabs.
class TabContainer : public Control {
public:
    TabContainer();

    Column& add_page(std::string title);
    TabBar& bar() const { return *_bar; }
    Control* page() const; // the one that is shown

    ControlKind kind() const override { return ControlKind::TAB_CONTAINER; }

protected:
    Vec2 content_minimum() const override;
    void arrange() override;
    void draw(Canvas& canvas) override;

private:
    void _show_page();

    TabBar* _bar;
    std::vector<Column*> _pages;
};

} // namespace kt
