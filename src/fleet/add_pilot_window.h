#pragma once

#include "engine/base/files.h"
#include "engine/scene/node.h"

namespace kt {

class Column;
class FilePicker;
class Panel;
class SpaceGame;
struct PilotCandidate;

// The ADD PILOT window: the ways in which a pilot can join, and the pilots that wait in files.
class AddPilotWindow : public Node {
public:
    explicit AddPilotWindow(SpaceGame& game);

    Panel* win;
    void open();
    void show_files(std::vector<Path> files); // one a frame is read and shown

protected:
    void update(double delta) override;

private:
    void _show_choices();
    void _add_choice(std::string_view title, std::string_view text, std::function<void()> choose);
    void _add_pilot(const PilotCandidate& candidate);
    std::string _label_of(const Path& file, const PilotCandidate& first) const;
    void _browse();

    SpaceGame& _game;
    Column* _page;
    FilePicker* _picker = nullptr;
    std::vector<Path> _files; // still to be read, the last first
    bool _only_one = false; // file to read
    bool _found = false; // pilots in any of them
};

} // namespace kt
