// Memory for messages. They come and go by ten thousands of the same few sizes, side by side in memory: reading and
// copying a document takes a third less time than with the general allocator. Each thread has its own free blocks and
// gives what it has too many of to the others: a message may be read on one thread and end on another.
#include "codec/Pool.h"

#include <mutex>

#include "codec/Message.h"

#ifndef __SANITIZE_ADDRESS__  // which must see every block

namespace protobuf {
namespace {

constexpr size_t kStep = 16, kLargest = 1024, kSlab = 64 * 1024, kChain = 512;

struct Block {
    Block* next;
    Block* nextChain;  // of the first block of a chain that was given away
};
struct Blocks {
    Block *free = nullptr, *full = nullptr;  // a chain in use and perhaps a whole one
    size_t count = 0;                        // in the first
};
constexpr size_t kSizes = kLargest / kStep + 1;
constinit thread_local Blocks pools[kSizes];
constinit thread_local int64_t live = 0;

std::mutex mutex;
constinit Block* given[kSizes] = {};

void Give(size_t index, Block* chain) {
    if (!chain) return;
    const std::lock_guard lock(mutex);
    chain->nextChain = std::exchange(given[index], chain);
}
struct AtThreadEnd {
    ~AtThreadEnd() {
        for (size_t i = 0; i < kSizes; ++i) {
            Give(i, std::exchange(pools[i].free, nullptr));
            Give(i, std::exchange(pools[i].full, nullptr));
            pools[i].count = 0;
        }
    }
};

[[gnu::noinline]] void GiveAtThreadEnd() {
    static thread_local AtThreadEnd atEnd;
}

[[gnu::noinline]] void Refill(size_t index) {
    GiveAtThreadEnd();
    Blocks& pool = pools[index];
    pool.count = 0;  // only how many were added since: enough to know when there are too many
    if ((pool.free = std::exchange(pool.full, nullptr))) return;
    {
        const std::lock_guard lock(mutex);
        if (Block* chain = given[index]) {
            given[index] = chain->nextChain;
            pool.free = chain;
            return;
        }
    }
    const size_t size = std::max<size_t>(index, 1) * kStep;
    char* const slab = static_cast<char*>(::operator new(kSlab));
    for (size_t at = kSlab / size * size; at > 0; at -= size)
        pool.free = new (slab + at - size) Block{pool.free, nullptr};
}

}  // namespace

int64_t LiveMessages() {
    return live;
}

void* Message::operator new(size_t size) {
    ++live;
    if (size > kLargest) return ::operator new(size);
    const size_t index = (size + kStep - 1) / kStep;
    Blocks& pool = pools[index];
    if (!pool.free) Refill(index);
    if (pool.count) --pool.count;
    return std::exchange(pool.free, pool.free->next);
}

void Message::operator delete(void* memory, size_t size) {
    --live;
    if (size > kLargest) return ::operator delete(memory);
    const size_t index = (size + kStep - 1) / kStep;
    Blocks& pool = pools[index];
    if (!pool.free) {
        GiveAtThreadEnd();
    } else if (pool.count == kChain) {
        Give(index, std::exchange(pool.full, std::exchange(pool.free, nullptr)));
        pool.count = 0;
    }
    pool.free = new (memory) Block{pool.free, nullptr};
    ++pool.count;
}

}  // namespace protobuf

#else

int64_t protobuf::LiveMessages() {
    return 0;
}

#endif
