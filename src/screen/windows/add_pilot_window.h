#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/files.h"
#include "screen/core/window.h"

namespace kt {

class FilePicker;
struct PilotCandidate;

// The ways in which a pilot can join the fleet, and the pilots that wait in files.
class AddPilotWindow : public Window {
public:
    explicit AddPilotWindow(Hud& hud);

    void refresh() override;

    void show_choices(); // the page with the ways
    void show_files(std::vector<Path> files); // one a frame is read and shown

protected:
    void update(double delta) override;

private:
    void _add_choice(std::string_view title, std::string_view text, std::function<void()> choose);
    void _make_pilot(); // on the screen where pilots get a face
    void _clone_pilot(); // the same, with the face and the ship of the flown one
    void _add_pilot(const PilotCandidate& candidate);
    std::string _label_of(const Path& file, const PilotCandidate& first) const;
    void _browse();

    Column& _page;
    FilePicker* _picker = nullptr;
    bool _lists_files = false;
    std::vector<Path> _files; // still to be read, the last first
    bool _only_one = false; // file to read
    bool _found = false; // pilots in any of them
};

} // namespace kt
