#pragma once

#include <dlfcn.h>
#include <link.h>

// The driver leaves with its window and takes along what it never freed, which then looks like leaks of ours.
inline void keep_drivers() {
    dl_iterate_phdr(
        [](dl_phdr_info* library, size_t, void*) {
            dlopen(library->dlpi_name, RTLD_LAZY | RTLD_NOLOAD | RTLD_NODELETE);
            return 0;
        },
        nullptr);
}
