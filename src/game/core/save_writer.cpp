/*
 * Hands saves to a thread through `_next`, where a newer one replaces one still waiting. `_mutex`
 * guards `_next` and `_running`; the disk work happens outside it, so `write` isn't held up by a
 * slow disk.
 */
#include "game/core/save_writer.h"

#include <utility>

namespace kt {

void SaveWriter::write(Save save) {
    _last = Clock::game_seconds();
    {
        const std::lock_guard lock(_mutex);
        _next = std::move(save);
        if (std::exchange(_running, true)) return;
    }
    wait(); // the last thread has nothing left to do, but may not quite have ended
    _thread = std::thread([this] { _run(); });
}

bool SaveWriter::wait() {
    if (_thread.joinable()) _thread.join();
    return !_failed;
}

static bool bring_to_disk(const SaveWriter::Save& save) {
    // An existing copy is left alone, so it keeps the earliest content.
    if (!save.whole.empty() && file_exists(save.file) && !file_exists(save.whole)) {
        const auto content = read_file(save.file);
        if (!content || !write_file_for_good(save.whole, *content)) return false;
    }
    if (!write_file_for_good(save.file, save.text, Characters::path_before(save.file))) return false;
    Characters::note_save(save.entry);
    return true;
}

void SaveWriter::_run() {
    while (true) {
        Save save;
        {
            const std::lock_guard lock(_mutex);
            // Cleared under the same lock that finds nothing waiting, so no save slips in between
            // unseen.
            _running = _next.has_value();
            if (!_running) return;
            save = std::move(*_next);
            _next.reset();
        }
        _failed = !bring_to_disk(save);
    }
}

} // namespace kt
