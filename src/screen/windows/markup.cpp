/*
 * Wraps text in bold or colour tags without escaping it; a colour given as text gets its "#" here.
 */
#include "screen/windows/markup.h"

#include "engine/base/text.h"

namespace kt {

std::string bold(std::string_view text) { return strf("[b]%s[/b]", text); }

std::string colored(std::string_view text, std::string_view color) {
    return strf("[color=#%s]%s[/color]", color, text);
}

std::string colored(std::string_view text, const Color& color) {
    return strf("[color=%s]%s[/color]", color.html(), text);
}

} // namespace kt
