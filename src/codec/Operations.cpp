// Copying, comparing, merging and hashing, and what belongs to no message: enumeration names, families.
#include <map>

#include "codec/Fields.h"

namespace protobuf {
namespace {

AnyShared Copied(const AnyShared& message) {
    return message ? AnyShared(message.Get()->CloneMessage()) : AnyShared();
}

// Moves a field's value from one message to another of the class: deep into a fresh one, or merging and sharing.
struct Transfer {
    const Message& from;
    const FieldInfo& field;
    bool deep;

    template <class T>
    void operator()(T& to) {
        to = MemberAs<T>(from, field);
    }
    void operator()(AnyShared& to) {
        const AnyShared& other = MemberAs<AnyShared>(from, field);
        if (!other) return;
        if (deep || field.element->polymorphic) {
            to = Copied(other);
        } else {
            if (!to) to = AnyShared(field.element->create());
            to.Get()->MergeFrom(*other.Get());
        }
    }
    template <class T, class A>
    void operator()(std::vector<T, A>& to) {
        const auto& other = MemberAs<std::vector<T, A>>(from, field);
        to.insert(to.end(), other.begin(), other.end());
    }
    void operator()(AnyMessageList::Elements& to) {
        const auto& other = MemberAs<AnyMessageList>(from, field).elements;
        to.reserve(to.size() + other.size());
        for (const AnyShared& element : other) to.push_back(deep ? Copied(element) : element);
    }
    template <class K>
    void operator()(AnyTable<K>& to) {
        const AnyTable<K>& other = MemberAs<AnyTable<K>>(from, field);
        if (other.empty()) return;
        if (deep) return to.Store().CopyFrom(other.Store(), Copied);
        for (const auto& entry : other.Entries()) to.Store().Put(entry.key, entry.value, true);
    }
};

bool Same(const AnyShared& a, const AnyShared& b) {
    return a == b || (a && b && a.Get()->Equals(*b.Get()));
}

struct Compare {
    const Message& other;
    const FieldInfo& field;

    template <class T>
    bool operator()(const T& value) {
        return value == MemberAs<T>(other, field);
    }
    bool operator()(const AnyShared& value) { return Same(value, MemberAs<AnyShared>(other, field)); }
    bool operator()(const AnyMessageList::Elements& list) {
        const auto& others = MemberAs<AnyMessageList>(other, field).elements;
        return std::equal(list.begin(), list.end(), others.begin(), others.end(), Same);
    }
    template <class K>
    bool operator()(const AnyTable<K>& table) {  // in any order
        const AnyTable<K>& others = MemberAs<AnyTable<K>>(other, field);
        return table.size() == others.size() &&
               std::all_of(table.Entries().begin(), table.Entries().end(), [&](const auto& entry) {
                   const AnyShared* found = others.Store().Find(entry.key);
                   return found && Same(entry.value, *found);
               });
    }
};

struct Hash {
    const FieldInfo& field;

    static uint32_t Of(int64_t value) { return static_cast<uint32_t>(value) ^ static_cast<uint32_t>(value >> 32); }
    static uint32_t Of(double value) {
        int64_t bits;
        std::memcpy(&bits, &value, sizeof bits);
        return Of(bits);
    }
    static uint32_t Of(const Str& text) { return text.empty() ? 0 : static_cast<uint32_t>(TextHash(text)); }
    static uint32_t Of(const AnyShared& message) {
        return message ? static_cast<uint32_t>(message.Get()->GetHashCode()) : 0;
    }

    template <class T>
    uint32_t operator()(const T& value) {
        if constexpr (std::is_arithmetic_v<T>) {
            if (value == static_cast<T>(field.defaultValue)) return 0;
            if constexpr (std::is_floating_point_v<T>) {
                return Of(static_cast<double>(value));
            } else if constexpr (sizeof(T) < 8) {
                return static_cast<uint32_t>(value);
            } else {
                return Of(static_cast<int64_t>(value));
            }
        } else {
            return Of(value);
        }
    }
    // Lists and tables do not count, so that a message used as a key is still found after they have changed.
    template <class T, class A>
    uint32_t operator()(const std::vector<T, A>&) {
        return 0;
    }
    template <class K>
    uint32_t operator()(const AnyTable<K>&) {
        return 0;
    }
};

std::map<std::pair<const ClassInfo*, int32_t>, const ClassInfo*>& Families() {
    static std::map<std::pair<const ClassInfo*, int32_t>, const ClassInfo*> members;
    return members;
}

}  // namespace

void AnyMessageList::clear() {
    elements.clear();
}
void AnyMessageList::Erase(size_t index) {
    elements.erase(elements.begin() + static_cast<ptrdiff_t>(index));
}

const Message& NewDefault(const ClassInfo& type) {
    return *type.create();
}
void ThrowMissing(const ClassInfo* type) {
    throw MissingMessage(std::string("there is no ") + (type ? type->name : "message"));
}

Shared<Message> Message::CloneMessage() const {
    const ClassInfo& type = GetClass();
    AnyShared copy(type.create());
    ForEachField(type, [&](const FieldInfo& field) { VisitMember(*copy.Get(), field, Transfer{*this, field, true}); });
    return Shared<Message>(std::move(copy));
}

void Message::MergeFrom(const Message& other) {
    ForEachField(GetClass(), [&](const FieldInfo& field) { VisitMember(*this, field, Transfer{other, field, false}); });
}

bool Message::Equals(const Message& other) const {
    if (this == &other) return true;
    if (&GetClass() != &other.GetClass()) return false;
    bool same = true;
    ForEachField(GetClass(), [&](const FieldInfo& field) {
        same = same && VisitMember(*this, field, Compare{other, field});
    });
    return same;
}

int32_t Message::GetHashCode() const {
    uint32_t hash = 1;
    ForEachField(GetClass(), [&](const FieldInfo& field) { hash ^= VisitMember(*this, field, Hash{field}); });
    return static_cast<int32_t>(hash);
}

void RefreshTable(Message& message, std::string_view name) {
    ForEachField(message.GetClass(), [&](const FieldInfo& field) {
        if (name != field.name) return;
        VisitMember(message, field, [&](auto& member) {
            if constexpr (requires { member.Store(); }) {
                auto old = std::exchange(member, {});
                for (const auto& entry : old.Entries()) {
                    const FieldInfo& keyField = field.element->fields[field.keyIndex];
                    VisitMember(*entry.value.Get(), keyField, [&](const auto& key) {
                        using K = std::remove_cvref_t<decltype(entry.key)>;
                        if constexpr (std::is_constructible_v<K, decltype(key)> && !std::is_same_v<K, bool>) {
                            member.Store().Put(K(key), entry.value, true);
                        }
                    });
                }
            }
        });
    });
}

std::string NameOf(const EnumInfo& names, int32_t number) {
    for (int i = 0; i < names.count; ++i) {
        if (names.values[i].number == number) return names.values[i].name;
    }
    return std::to_string(number);
}
std::optional<int32_t> NumberOf(const EnumInfo& names, std::string_view name) {
    for (int i = 0; i < names.count; ++i) {
        if (name == names.values[i].name) return names.values[i].number;
    }
    return std::nullopt;
}

void PolymorphismRegistry::Register(const ClassInfo& type) {
    Families()[{type.base, type.typeNumber}] = &type;
}
const ClassInfo* PolymorphismRegistry::Find(const ClassInfo& base, int32_t typeNumber) {
    auto found = Families().find({&base, typeNumber});
    if (found == Families().end()) found = Families().find({&base, 0});
    return found == Families().end() ? nullptr : found->second;
}
const ClassInfo* PolymorphismRegistry::Find(const ClassInfo& base, std::string_view className) {
    for (const auto& [id, type] : Families()) {
        if (id.first == &base && className == type->name) return type;
    }
    return nullptr;
}

int32_t TextHash(std::string_view utf8) {
    uint32_t even = 5381, odd = 5381;
    bool isEven = true;
    const auto add = [&](uint32_t unit) {
        uint32_t& hash = isEven ? even : odd;
        hash = hash * 33 ^ unit;
        isEven = !isEven;
    };
    for (size_t i = 0; i < utf8.size();) {
        const auto byte = [&](size_t at) { return at < utf8.size() ? static_cast<uint8_t>(utf8[at]) & 63u : 0u; };
        const uint8_t first = static_cast<uint8_t>(utf8[i]);
        uint32_t code = first;
        size_t length = 1;
        if (first >= 0xF0) {
            code = (first & 7u) << 18 | byte(i + 1) << 12 | byte(i + 2) << 6 | byte(i + 3);
            length = 4;
        } else if (first >= 0xE0) {
            code = (first & 15u) << 12 | byte(i + 1) << 6 | byte(i + 2);
            length = 3;
        } else if (first >= 0xC0) {
            code = (first & 31u) << 6 | byte(i + 1);
            length = 2;
        }
        if (code == 0) break;
        i += length;
        if (code >= 0x10000) {
            add(0xD800 + ((code - 0x10000) >> 10));
            add(0xDC00 + ((code - 0x10000) & 0x3FF));
        } else {
            add(code);
        }
    }
    return static_cast<int32_t>(even + odd * 1566083941u);
}

}  // namespace protobuf
