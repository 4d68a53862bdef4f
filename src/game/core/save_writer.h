#pragma once

#include <atomic>
#include <mutex>
#include <optional>
#include <string>
#include <thread>

#include "engine/base/clock.h"
#include "game/core/characters.h"

namespace kt {

// Brings finished saves to the disk beside the game: a disk may take its time, and nobody should feel it. They are
// written one after the other, and one that still waits gives way to the next.
class SaveWriter {
public:
    struct Save {
        Path file;
        std::string text;
        CharacterEntry entry; // noted in the registry once the save is written
        Path whole; // where the file on the disk is copied before it is first replaced; "" for no copy
    };

    ~SaveWriter() { wait(); }
    void write(Save save);
    bool wait(); // until nothing is left to write; false when the last save failed
    bool failed() const { return _failed; } // the last one that was tried
    // Seconds of play since the last save; before the first one, since the start.
    double since_last() const { return Clock::game_seconds() - _last; }

private:
    void _run();

    double _last = Clock::game_seconds();
    std::mutex _mutex;
    std::optional<Save> _next;
    bool _running = false;
    std::thread _thread; // lives only while there is something to write
    std::atomic<bool> _failed = false;
};

} // namespace kt
