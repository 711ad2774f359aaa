#include "engine/core/Ref.h"

#include <stdexcept>
#include <vector>

namespace {
struct Slots {
    std::vector<uint32_t> generations{0};  // slot 0 belongs to nobody
    std::vector<uint32_t> free;
};
Slots& slots() {
    static Slots& all = *new Slots;  // never destroyed: static objects may hold references
    return all;
}
uint32_t nobody = 0;
}  // namespace

uint32_t* Tracked::generations = &nobody;

Tracked::Tracked() {
    Slots& all = slots();
    if (all.free.empty()) {
        slot = static_cast<uint32_t>(all.generations.size());
        all.generations.push_back(2);
        generations = all.generations.data();
    } else {
        slot = all.free.back();
        all.free.pop_back();
    }
    generation = all.generations[slot];
}

Tracked::~Tracked() {
    Slots& all = slots();
    all.generations[slot] = generation + 2;
    all.free.push_back(slot);
}

void ThrowEmptyRef() {
    throw std::logic_error("used a reference whose object is gone or was never set");
}
