#pragma once

#include <string>
#include <string_view>

namespace kt {

class Node;
class Panel;
struct Color;
struct EwarSummary;

// Small coloured signs for what acts on a ship. Each explains itself when it is pointed at.
Panel& add_text_badge(Node& parent, std::string_view text, const Color& color, std::string tooltip);
Panel& add_ewar_badge(Node& parent, const EwarSummary& row);

} // namespace kt
