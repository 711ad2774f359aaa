// How much memory the program keeps for later.
#pragma once

#if __has_include(<malloc.h>)
#include <malloc.h>
#endif

namespace Memory {

// Gives the memory of freed pictures back to the system; else the heap keeps half a GB. A short run is faster without.
inline void KeepLittle() {
#ifdef M_MMAP_THRESHOLD
    mallopt(M_MMAP_THRESHOLD, 1 << 16);
    mallopt(M_ARENA_MAX, 2);  // else each thread that reads pictures has a heap of its own
#endif
}

}  // namespace Memory
