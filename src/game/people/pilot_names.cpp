#include "game/people/capsuleers.h"

namespace kt {

const std::array<std::string_view, 48> Capsuleers::FIRST{
    "Mira",   "Tobin", "Asha",  "Kellan", "Ilse",  "Ravi",   "Noor",  "Jarek", "Suli",  "Emre", "Dasha",  "Orin",
    "Petra",  "Kofi",  "Yara",  "Lucan",  "Wen",   "Tamsin", "Idris", "Halla", "Bram",  "Zuri", "Anselm", "Keiko",
    "Viktor", "Leila", "Otis",  "Sanna",  "Hugo",  "Amara",  "Dax",   "Ines",  "Rurik", "Thea", "Malik",  "Vesna",
    "Cato",   "Juno",  "Pavel", "Nia",    "Soren", "Esme",   "Tariq", "Greta", "Rafe",  "Lian", "Ugo",    "Brida"};

const std::array<std::string_view, 40> Capsuleers::LAST{
    "Oseko",   "Marlowe",  "Vance",   "Tallis",  "Okafor",  "Lindqvist", "Reyes",    "Harrow", "Zhang",  "Dvorak",
    "Pell",    "Ibarra",   "Quill",   "Sato",    "Brennan", "Kovac",     "Ferreira", "Holt",   "Yilmaz", "Strand",
    "Rahimi",  "Calloway", "Duval",   "Varga",   "Winter",  "Adeyemi",   "Thorne",   "Lund",   "Moreau", "Ishikawa",
    "Bellamy", "Grieg",    "Santoro", "Ashdown", "Kasprak", "Nwosu",     "Halloran", "Petrov", "Amadi",  "Wolfe"};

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
