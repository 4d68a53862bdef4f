#pragma once

#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "data/rows.h"
#include "engine/ui/box.h"

namespace kt {

class Hud;

// The lines of hulls from frigate to capital ship, with what each step costs. It shows one page as it is now: whoever
// shows it makes another one when something has changed.
class ShipTree : public Column {
public:
    ShipTree();

    // `region`: whose stations sell; "" sells nothing.
    void build(Hud& hud, std::string_view region); // as wide as the device asks for
    void build(Hud& hud, std::string_view region, bool on_phone);
    static inline std::string selected; // the line that is shown

    using Page = std::vector<std::string_view>; // lines that are shown together
    static std::vector<Page> pages();
    static Page page_of(std::string_view line);
    // For each row how far down it stands. A hull's first child goes on beside it, the others branch off below.
    static std::vector<int> lanes(std::span<const ShipTreeRow> rows);

private:
    void _add_picker();
    void _add_heads();
    void _add_line(const ShipLineDef& line); // a column for each size
    void _add_sizes(const ShipLineDef& line); // the sizes below each other, for a phone
    void _add_license(Node& parent, const ShipLineDef& line, int column);
    void _add_hull(Node& parent, const ShipLineDef& line, const HullDef& hull);

    bool _on_phone = false;
    Hud* _hud = nullptr;
    std::string _region;
};

} // namespace kt
