#include "codec/Containers.h"

namespace protobuf {
namespace {

constexpr size_t kFew = 8;  // are found without an index

size_t HashOf(int64_t key) {
    return static_cast<size_t>(key);
}
size_t HashOf(std::string_view key) {
    if (key.size() < 8 || key.size() > 16) return std::hash<std::string_view>()(key);
    uint64_t first, last;  // most keys: mixed here, without a call
    std::memcpy(&first, key.data(), 8);
    std::memcpy(&last, key.data() + key.size() - 8, 8);
    const uint64_t mixed = (first ^ key.size()) * 0x9E3779B97F4A7C15u + last;
    return (mixed ^ mixed >> 29) * 0xBF58476D1CE4E5B9u;
}

}  // namespace

template <class K>
uint32_t TableStore<K>::NumberOf(Key key, size_t hash) const {
    if (index.empty()) {
        for (size_t i = 0; entries && i < entries->size(); ++i) {
            if ((*entries)[i].hash == hash && Key((*entries)[i].key) == key) return static_cast<uint32_t>(i + 1);
        }
        return 0;
    }
    for (size_t slot = SlotOf(hash); index[slot]; slot = (slot + 1) & (index.size() - 1)) {
        const Entry& entry = (*entries)[index[slot] - 1];
        if (entry.hash == hash && Key(entry.key) == key) return index[slot];
    }
    return 0;
}

template <class K>
const AnyShared* TableStore<K>::Find(Key key) const {
    const uint32_t number = NumberOf(key, HashOf(key));
    return number ? &(*entries)[number - 1].value : nullptr;
}

template <class K>
auto TableStore<K>::ToChange() -> PooledVector<Entry>& {
    if (!entries) {
        entries = NewEntries();
    } else if (entries.use_count() > 1) {
        entries = std::allocate_shared<PooledVector<Entry>>(FromPool<Entry>(), *entries);
    }
    return *entries;
}

template <class K>
bool TableStore<K>::Put(const K& key, AnyShared value, bool replace) {
    const size_t hash = HashOf(Key(key));
    if (const uint32_t number = NumberOf(Key(key), hash)) {
        if (replace) ToChange()[number - 1].value = std::move(value);
        return false;
    }
    ToChange().push_back({key, std::move(value), hash});
    if (entries->size() > kFew && entries->size() * 2 > index.size()) {
        Rebuild(entries->size());
    } else if (!index.empty()) {
        Link(entries->size() - 1);
    }
    return true;
}

template <class K>
void TableStore<K>::Reserve(size_t count) {
    ToChange().reserve(count);
    Rebuild(count);
}

template <class K>
bool TableStore<K>::Erase(Key key) {
    const uint32_t number = NumberOf(key, HashOf(key));
    if (!number) return false;
    PooledVector<Entry>& all = ToChange();
    all.erase(all.begin() + (number - 1));
    Rebuild(all.size());
    return true;
}

template <class K>
void TableStore<K>::Clear() {
    entries.reset();
    index.clear();
}

template <class K>
void TableStore<K>::Link(size_t entry) {
    size_t slot = SlotOf((*entries)[entry].hash);
    while (index[slot]) slot = (slot + 1) & (index.size() - 1);
    index[slot] = static_cast<uint32_t>(entry + 1);
}

template <class K>
void TableStore<K>::Rebuild(size_t count) {
    index.clear();
    if (count <= kFew) return;
    size_t size = 8;
    while (size < count * 3) size *= 2;
    index.assign(size, 0);
    for (size_t i = 0; i < entries->size(); ++i) Link(i);
}

template class TableStore<Str>;
template class TableStore<int64_t>;

}  // namespace protobuf
