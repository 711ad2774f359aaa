#include "codec/Containers.h"

namespace protobuf {

template <class K>
AnyShared* TableStore<K>::Find(Key key, size_t hash) {
    if (index.empty()) return nullptr;
    for (size_t slot = SlotOf(hash); index[slot]; slot = (slot + 1) & (index.size() - 1)) {
        Entry& entry = entries[index[slot] - 1];
        if (entry.hash == hash && Key(entry.key) == key) return &entry.value;
    }
    return nullptr;
}

template <class K>
bool TableStore<K>::Put(const K& key, AnyShared value, bool replace) {
    const size_t hash = std::hash<Key>()(Key(key));
    if (AnyShared* old = Find(Key(key), hash)) {
        if (replace) *old = std::move(value);
        return false;
    }
    entries.push_back({key, std::move(value), hash});
    if (entries.size() * 2 > index.size()) {
        Rebuild();
    } else {
        Link(entries.size() - 1);
    }
    return true;
}

template <class K>
bool TableStore<K>::Erase(Key key) {
    for (size_t i = 0; i < entries.size(); ++i) {
        if (Key(entries[i].key) != key) continue;
        entries.erase(entries.begin() + static_cast<ptrdiff_t>(i));
        Rebuild();
        return true;
    }
    return false;
}

template <class K>
void TableStore<K>::Clear() {
    entries.clear();
    index.clear();
}

template <class K>
void TableStore<K>::Link(size_t entry) {
    size_t slot = SlotOf(entries[entry].hash);
    while (index[slot]) slot = (slot + 1) & (index.size() - 1);
    index[slot] = static_cast<uint32_t>(entry + 1);
}

template <class K>
void TableStore<K>::Rebuild() {
    size_t size = 8;
    while (size < entries.size() * 3) size *= 2;
    index.assign(size, 0);
    for (size_t i = 0; i < entries.size(); ++i) Link(i);
}

template class TableStore<Str>;
template class TableStore<int64_t>;

}  // namespace protobuf
