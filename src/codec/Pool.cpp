#include "codec/Pool.h"

#include <bit>
#include <mutex>

#include "codec/Message.h"

#ifndef __SANITIZE_ADDRESS__  // which must see every block

namespace protobuf {
namespace {

// Small blocks are of every sixteenth size; of the larger ones, for long lists, each is twice as large as the one
// before.
constexpr size_t kStep = 16, kSmall = 1024, kLargest = 1 << 20, kSlab = 64 * 1024;
constexpr size_t kSmallSizes = kSmall / kStep + 1, kSizes = kSmallSizes + std::bit_width((kLargest - 1) / kSmall);

constexpr size_t IndexOf(size_t size) {
    return size <= kSmall ? (size + kStep - 1) / kStep : kSmallSizes - 1 + std::bit_width((size - 1) / kSmall);
}
constexpr size_t SizeOf(size_t index) {
    return index < kSmallSizes ? std::max<size_t>(index, 1) * kStep : kSmall << (index - kSmallSizes + 1);
}
static_assert(SizeOf(IndexOf(kSmall + 1)) == 2 * kSmall && SizeOf(IndexOf(kLargest)) == kLargest &&
              IndexOf(kLargest) == kSizes - 1);
constexpr size_t ChainOf(size_t index) {  // how many free ones a thread keeps, up to twice as many
    return index < kSmallSizes ? 512 : 4;
}

struct Block {
    Block* next;
    Block* nextChain;  // of the first block of a chain that was given away
};
struct Blocks {
    Block *free = nullptr, *full = nullptr;  // a chain in use and perhaps a whole one
    size_t count = 0;                        // in the first
};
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
    const size_t size = SizeOf(index);
    const size_t slabSize = std::max(size, kSlab);
    char* const slab = static_cast<char*>(::operator new(slabSize));
    for (size_t at = slabSize / size * size; at > 0; at -= size)
        pool.free = new (slab + at - size) Block{pool.free, nullptr};
}

}  // namespace

int64_t LiveMessages() {
    return live;
}

static inline void* Take(size_t size) {
    if (size > kLargest) return ::operator new(size);
    const size_t index = IndexOf(size);
    Blocks& pool = pools[index];
    if (!pool.free) Refill(index);
    if (pool.count) --pool.count;
    Block* const taken = pool.free;
    pool.free = taken->next;
    __builtin_prefetch(reinterpret_cast<char*>(pool.free) + 64, 1);
    __builtin_prefetch(pool.free, 1);  // most come from a memory that is no longer in the cache
    return taken;
}
void* TakeBlock(size_t size) {
    return Take(size);
}

void FreeBlock(void* memory, size_t size) {
    if (size > kLargest) return ::operator delete(memory);
    const size_t index = IndexOf(size);
    Blocks& pool = pools[index];
    if (!pool.free) {
        GiveAtThreadEnd();
    } else if (pool.count == ChainOf(index)) {
        Give(index, std::exchange(pool.full, std::exchange(pool.free, nullptr)));
        pool.count = 0;
    }
    pool.free = new (memory) Block{pool.free, nullptr};
    ++pool.count;
}

void* Message::operator new(size_t size) {
    ++live;
    return Take(size);
}
void Message::operator delete(void* memory, size_t size) {
    --live;
    FreeBlock(memory, size);
}

}  // namespace protobuf

#else

void* protobuf::TakeBlock(size_t size) {
    return ::operator new(size);
}
void protobuf::FreeBlock(void* block, size_t) {
    ::operator delete(block);
}
int64_t protobuf::LiveMessages() {
    return 0;
}

#endif
