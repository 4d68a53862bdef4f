#pragma once

#include "engine/base/files.h"

namespace kt {

// Keeps a second copy of the program out of a folder for as long as it lives: each would write over what the other saved.
class FolderLock {
public:
    explicit FolderLock(const Path& folder);
    ~FolderLock();
    FolderLock(const FolderLock&) = delete;

    // False when another program has the folder. Where the disk knows no locks, everybody gets in.
    bool held() const { return _held; }

private:
    int _file;
    bool _held;
};

} // namespace kt
