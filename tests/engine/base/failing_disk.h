#pragma once

#include <atomic>
#include <cerrno>
#include <csignal>
#include <cstdio>
#include <fcntl.h>
#include <sys/syscall.h>
#include <unistd.h>

// No disk fails on demand, so the test does: the system's calls that bring files to the disk are defined here, and the
// whole test program uses these. Nothing waits for the disk, as no test survives a power cut.
class FailingDisk {
public:
    enum Call { WRITE, SYNC, CLOSE, RENAME, READ_ACCESS, CALLS };

    // As long as it lives, this call fails, after so many that still succeed.
    explicit FailingDisk(Call call, int after = 0) : _call(call) { _calls_left[call] = after + 1; }
    ~FailingDisk() { _calls_left[_call] = 0; }
    FailingDisk(const FailingDisk&) = delete;

    // Ends the program before the so many-th of all these calls from now on.
    static void kill_program_before(int call) { _calls_to_live = call; }

    static bool fails(Call call) {
        if (_calls_to_live > 0 && --_calls_to_live == 0) std::raise(SIGKILL);
        std::atomic<int>& left = _calls_left[call];
        if (left > 1)
            --left;
        else if (left == 1) {
            errno = call == READ_ACCESS ? EACCES : EIO;
            return true;
        }
        return false;
    }

private:
    Call _call;
    inline static std::atomic<int> _calls_left[CALLS]; // including the first that fails; 0: all succeed
    inline static std::atomic<int> _calls_to_live;
};

extern "C" {
[[gnu::used]] inline ssize_t write(int file, const void* data, size_t size) {
    return FailingDisk::fails(FailingDisk::WRITE) ? -1 : syscall(SYS_write, file, data, size);
}
[[gnu::used]] inline int fdatasync(int) { return FailingDisk::fails(FailingDisk::SYNC) ? -1 : 0; }
[[gnu::used]] inline int fsync(int) { return 0; }
[[gnu::used]] inline int close(int file) {
    const auto result = static_cast<int>(syscall(SYS_close, file));
    return FailingDisk::fails(FailingDisk::CLOSE) ? -1 : result;
}
[[gnu::used]] inline int rename(const char* from, const char* to) noexcept {
    return FailingDisk::fails(FailingDisk::RENAME) ? -1 : renameat(AT_FDCWD, from, AT_FDCWD, to);
}
[[gnu::used]] inline int access(const char* file, int mode) noexcept {
    return FailingDisk::fails(FailingDisk::READ_ACCESS) ? -1 : faccessat(AT_FDCWD, file, mode, 0);
}
}
