/*
 * Keeps a copy of the record given on loading and hands it back on saving; before that, an empty
 * object.
 */
#include "game/core/manager.h"

#include <nlohmann/json.hpp>

namespace kt {

Manager::Manager(SpaceGame& game) : game(game) {}
Manager::~Manager() = default;

Json Manager::to_save() const { return _kept ? *_kept : Json::object(); }
void Manager::from_save(const Json& saved) { _kept = std::make_unique<Json>(saved); }

} // namespace kt
