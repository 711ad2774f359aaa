// Repeated fields of messages.
#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "codec/Message.h"

namespace protobuf {

// Numbers, enumerations and texts. Flags take a byte each, so that every list gives references.
template <class T>
using List = std::vector<std::conditional_t<std::is_same_v<T, bool>, uint8_t, T>>;

template <class T>
class MessageIterator {
public:
    using difference_type = ptrdiff_t;
    using value_type = T;
    using reference = T&;
    using pointer = T*;
    using iterator_category = std::forward_iterator_tag;

    MessageIterator() = default;
    explicit MessageIterator(const AnyShared* element) : element(element) {}
    T& operator*() const { return static_cast<T&>(*element->Get()); }
    T* operator->() const { return &**this; }
    MessageIterator& operator++() {
        ++element;
        return *this;
    }
    MessageIterator operator++(int) { return MessageIterator(element++); }
    friend bool operator==(const MessageIterator&, const MessageIterator&) = default;

private:
    const AnyShared* element = nullptr;
};

class AnyMessageList {
public:
    size_t size() const { return elements.size(); }
    bool empty() const { return elements.empty(); }
    void clear();
    void Erase(size_t index);

    using Elements = PooledVector<AnyShared>;
    Elements elements;  // for the runtime
};

template <class T>
class MessageList : public AnyMessageList {
public:
    T& operator[](size_t i) { return static_cast<T&>(*elements[i].Get()); }
    const T& operator[](size_t i) const { return static_cast<const T&>(*elements[i].Get()); }
    Shared<T> At(size_t i) const { return Shared<T>(elements[i]); }
    T& Add(Shared<T> message = Make<T>()) {
        T& added = *message;  // throws when there is none, before it is in the list
        elements.push_back(std::move(message));
        return added;
    }
    auto begin() { return MessageIterator<T>(elements.data()); }
    auto end() { return MessageIterator<T>(elements.data() + elements.size()); }
    auto begin() const { return MessageIterator<const T>(elements.data()); }
    auto end() const { return MessageIterator<const T>(elements.data() + elements.size()); }
};

template <class K>
struct TableEntry {
    K key;
    AnyShared value;
    size_t hash;
};

// Goes over the elements that the table had when the loop began, so that the loop may change it.
template <class T, class K>
class TableIterator {
public:
    using Entries = PooledVector<TableEntry<K>>;
    using difference_type = ptrdiff_t;
    using value_type = T;
    using reference = T&;
    using pointer = T*;
    using iterator_category = std::forward_iterator_tag;

    TableIterator() = default;  // the end of every table
    explicit TableIterator(std::shared_ptr<const Entries> all)
        : entries(std::move(all)), entry(entries && !entries->empty() ? entries->data() : nullptr) {}
    T& operator*() const { return static_cast<T&>(*entry->value.Get()); }
    T* operator->() const { return &**this; }
    TableIterator& operator++() {
        if (++entry == entries->data() + entries->size()) entry = nullptr;
        return *this;
    }
    TableIterator operator++(int) {
        TableIterator before = *this;
        ++*this;
        return before;
    }
    friend bool operator==(const TableIterator& a, const TableIterator& b) { return a.entry == b.entry; }

private:
    std::shared_ptr<const Entries> entries;
    const TableEntry<K>* entry = nullptr;
};

// A table of messages by a key. It keeps the order of first insertion, also when an element is replaced.
template <class K>  // Str, or int64_t for numbers and enumerations
class TableStore {
public:
    using Key = std::conditional_t<std::is_same_v<K, Str>, std::string_view, int64_t>;
    using Entry = TableEntry<K>;

    const std::shared_ptr<PooledVector<Entry>>& Entries() const { return entries; }  // null: none yet
    const AnyShared* Find(Key key) const;
    bool Put(const K& key, AnyShared value, bool replace);  // false: there was one already
    bool Erase(Key key);
    void Clear();
    void Reserve(size_t count);  // for those that will be put in
    template <class Copied>
    void CopyFrom(const TableStore& other, Copied&& copied) {  // into an empty one
        if (!other.entries) return;
        entries = NewEntries();
        entries->reserve(other.entries->size());
        for (const Entry& entry : *other.entries) entries->push_back({entry.key, copied(entry.value), entry.hash});
        index = other.index;
    }

private:
    size_t SlotOf(size_t hash) const { return ((hash ^ hash >> 32) * 0x9E3779B1u) & (index.size() - 1); }
    uint32_t NumberOf(Key key, size_t hash) const;  // entry number + 1; 0: there is none
    static std::shared_ptr<PooledVector<Entry>> NewEntries() {
        return std::allocate_shared<PooledVector<Entry>>(FromPool<Entry>());
    }
    PooledVector<Entry>& ToChange();
    void Link(size_t entry);
    void Rebuild(size_t count);  // the index, with room for so many

    std::shared_ptr<PooledVector<Entry>> entries;  // shared with loops that go over them: a change then copies them
    PooledVector<uint32_t> index;                  // open addressing: entry number + 1; 0 is free
};
extern template class TableStore<Str>;
extern template class TableStore<int64_t>;

// A handle on a table: a copy of it names the same table.
template <class K>
class AnyTable {
public:
    AnyTable() = default;
    AnyTable(const AnyTable& other) : shared(&other.Store()) { ++shared->references; }
    AnyTable(AnyTable&& other) noexcept : shared(std::exchange(other.shared, nullptr)) {}
    AnyTable& operator=(AnyTable other) noexcept {
        std::swap(shared, other.shared);
        return *this;
    }
    ~AnyTable() {
        if (shared && --shared->references == 0) delete shared;
    }

    struct Counted : TableStore<K> {
        int references = 1;
        static void* operator new(size_t size) { return TakeBlock(size); }
        static void operator delete(void* block, size_t size) { FreeBlock(block, size); }
    };
    Counted& Store() const {
        if (!shared) shared = new Counted;
        return *shared;
    }
    const PooledVector<TableEntry<K>>& Entries() const {
        static const PooledVector<TableEntry<K>> none;
        return shared && shared->Entries() ? *shared->Entries() : none;
    }
    size_t size() const { return Entries().size(); }
    bool empty() const { return size() == 0; }

private:
    mutable Counted* shared = nullptr;
};

template <class K, class T>
class Table : public AnyTable<std::conditional_t<std::is_same_v<K, Str>, Str, int64_t>> {
    using StoredKey = std::conditional_t<std::is_same_v<K, Str>, Str, int64_t>;
    using Key = std::conditional_t<std::is_same_v<K, Str>, std::string_view, K>;
    static auto Stored(Key key) { return static_cast<typename TableStore<StoredKey>::Key>(key); }

public:
    T* Find(Key key) { return static_cast<T*>(FindAny(key)); }
    const T* Find(Key key) const { return static_cast<const T*>(FindAny(key)); }
    Shared<T> Get(Key key) const { return Shared<T>(AnyShared(FindAny(key))); }
    bool Contains(Key key) const { return FindAny(key) != nullptr; }
    void Put(Key key, Shared<T> element) { this->Store().Put(StoredKey(Stored(key)), std::move(element), true); }
    // Makes one when there is none, with the key in that field:  chests.Ensure(id, &RewardChestInfo::chestId)
    template <class Field>
    T& Ensure(Key key, Field T::*keyField) {
        if (T* known = Find(key)) return *known;
        Shared<T> added = Make<T>();
        (*added).*keyField = key;
        Put(key, added);
        return *added;
    }
    bool Erase(Key key) { return this->Store().Erase(Stored(key)); }
    void Clear() { this->Store().Clear(); }

    // A loop may change the table: it goes over what was there when it began.
    auto begin() { return Begin<T>(); }
    auto end() { return TableIterator<T, StoredKey>(); }
    auto begin() const { return Begin<const T>(); }
    auto end() const { return TableIterator<const T, StoredKey>(); }

private:
    template <class Element>
    auto Begin() const {
        return this->empty() ? TableIterator<Element, StoredKey>()
                             : TableIterator<Element, StoredKey>(this->Store().Entries());
    }
    Message* FindAny(Key key) const {
        const AnyShared* found = this->empty() ? nullptr : this->Store().Find(Stored(key));
        return found ? found->Get() : nullptr;
    }
};

}  // namespace protobuf
