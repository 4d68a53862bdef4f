#pragma once

#include <functional>
#include <string_view>

#include "engine/scene/node.h"

namespace kt {

class DevConsole;
class Hud;
class PopupMenu;

// The "Dev" submenu of context menus. Others add entries of their own through `DevSubject::build`.
class DevMenu : public Node {
public:
    void _item(PopupMenu& /* menu */, std::string_view /* text */, std::function<void()> /* run */,
               bool /* enabled */ = true) {}
    DevConsole* con = nullptr;
};

} // namespace kt
