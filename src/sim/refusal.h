#pragma once

#include <string>

namespace kt {

// Says no. The text is only made for those who want to read it: pirates ask often and never do.
template <class Text> bool refuse(std::string* why, const Text& text) {
    if (why) *why = text();
    return false;
}

} // namespace kt
