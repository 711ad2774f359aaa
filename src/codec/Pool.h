// Memory for messages, their texts, lists and tables. They come and go by ten thousands of the same few sizes, side by
// side in memory: with the general allocator a document takes half as long again to read. Each thread has its own free
// blocks and gives what it has too many of to the others: a message may be read on one thread and end on another.
#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

namespace protobuf {

void* TakeBlock(size_t size);
void FreeBlock(void* block, size_t size);  // the size that it was taken with

template <class T>
struct FromPool {  // an allocator for containers
    using value_type = T;
    FromPool() = default;
    template <class U>
    FromPool(const FromPool<U>&) {}
    T* allocate(size_t count) { return static_cast<T*>(TakeBlock(count * sizeof(T))); }
    void deallocate(T* place, size_t count) { FreeBlock(place, count * sizeof(T)); }
    friend bool operator==(const FromPool&, const FromPool&) { return true; }
};

template <class T>
using PooledVector = std::vector<T, FromPool<T>>;

// For finding messages that are never freed.
int64_t LiveMessages();  // made on this thread, less those that ended on it; 0 where the sanitizer counts

}  // namespace protobuf
