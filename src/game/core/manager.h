#pragma once

#include <memory>
#include <string>

#include "engine/base/json.h"
#include "engine/scene/node.h"

namespace kt {

class SpaceGame;

// One theme of the running game with its own record in the save file. The game makes each once, at its start.
//
// One more is made in `SpaceGame::_add_managers`, and its record is kept where `saved_managers` in save_file.cpp names it:
// the order of both lists matters.
class Manager : public Node {
public:
    explicit Manager(SpaceGame& game);
    ~Manager() override;

    // A manager without a record of its own hands back what it was given: a save that knows more than this version of the
    // game loses nothing.
    virtual Json to_save() const;
    virtual void from_save(const Json& saved); // accepts anything, null and damaged records included

    // The old system still stands. Who was made last hears it first: a raid sends the fleet back before that notes where
    // its ships are.
    virtual void on_leave_system() {}
    virtual void on_enter_system([[maybe_unused]] const std::string& system) {} // the new one is built

protected:
    SpaceGame& game;

private:
    std::unique_ptr<Json> _kept;
};

} // namespace kt
