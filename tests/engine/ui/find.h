#pragma once

#include "engine/base/text.h"
#include "engine/ui/control.h"

namespace kt {

// The first control of that kind below a node that is shown and begins with that text; null without one.
template <class T> T* find_shown(const Node& below, std::string_view text) {
    for (const auto& child : below.children()) {
        auto* found = child->template as<T>();
        if (found && found->shown() && trimmed(found->text()).starts_with(text)) return found;
        if ((found = find_shown<T>(*child, text))) return found;
    }
    return nullptr;
}

} // namespace kt
