#include "game/people/capsuleers.h"

namespace kt {

static std::vector<PilotCorp> corps() {
    return {{"KIT", "Kittiwake Lines"},         {"OAK", "Old Oak Salvage"},
            {"NYX", "Nyx Cartographers"},       {"BUN", "Bunker Nine"},
            {"RUM", "Rum Row Freight"},         {"SOL", "Solstice Mining Guild"},
            {"FOX", "Foxglove Charter"},        {"AXE", "Axeheart Reclaimers"},
            {"TEA", "Far Tea Company"},         {"VOW", "The Seventh Vow"},
            {"ICE", "Icebreaker Union"},        {"JAB", "Jabberwock Security"},
            {"ELM", "Elmsworth and Daughters"}, {"ZEN", "Zenith Pathfinders"},
            {"COG", "Cogwheel Combine"},        {"MUD", "Mudlark Prospecting"},
            {"HEX", "Hexagon Ventures"},        {"PAX", "Pax Mercatoria"}};
}
const Table<PilotCorp> Capsuleers::CORPS(corps);

} // namespace kt
