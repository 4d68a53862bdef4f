/*
 * Two fixed lists from which `PilotCreator::random_name` draws one entry each, which gives 48 * 40
 * = 1920 different full names.
 */
#include "game/core/pilot_names.h"

namespace kt {

// The size is part of the type: a name too many doesn't compile, but one too few leaves an empty
// entry at the end that can be drawn. Change the number in the header together with the list.
const std::array<std::string_view, 48> PilotNames::FIRST{
    "Mira",   "Tobin", "Asha",  "Kellan", "Ilse",  "Ravi",   "Noor",  "Jarek", "Suli",  "Emre", "Dasha",  "Orin",
    "Petra",  "Kofi",  "Yara",  "Lucan",  "Wen",   "Tamsin", "Idris", "Halla", "Bram",  "Zuri", "Anselm", "Keiko",
    "Viktor", "Leila", "Otis",  "Sanna",  "Hugo",  "Amara",  "Dax",   "Ines",  "Rurik", "Thea", "Malik",  "Vesna",
    "Cato",   "Juno",  "Pavel", "Nia",    "Soren", "Esme",   "Tariq", "Greta", "Rafe",  "Lian", "Ugo",    "Brida"};

const std::array<std::string_view, 40> PilotNames::LAST{
    "Oseko",   "Marlowe",  "Vance",   "Tallis",  "Okafor",  "Lindqvist", "Reyes",    "Harrow", "Zhang",  "Dvorak",
    "Pell",    "Ibarra",   "Quill",   "Sato",    "Brennan", "Kovac",     "Ferreira", "Holt",   "Yilmaz", "Strand",
    "Rahimi",  "Calloway", "Duval",   "Varga",   "Winter",  "Adeyemi",   "Thorne",   "Lund",   "Moreau", "Ishikawa",
    "Bellamy", "Grieg",    "Santoro", "Ashdown", "Kasprak", "Nwosu",     "Halloran", "Petrov", "Amadi",  "Wolfe"};

} // namespace kt
