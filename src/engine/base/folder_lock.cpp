#include "engine/base/folder_lock.h"

#include <cerrno>
#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

namespace kt {

// The file stays: a lock on one that is deleted would keep nobody out. The system lets go of it when the program ends,
// however it ends.
FolderLock::FolderLock(const Path& folder)
    : _file(::open((folder / "lock").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0666)) {
    _held = _file < 0 || ::flock(_file, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK;
}

FolderLock::~FolderLock() {
    if (_file >= 0) ::close(_file);
}

} // namespace kt
