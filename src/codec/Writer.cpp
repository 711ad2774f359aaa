// Writing the wire format, from the last byte to the first, so that every length is known when its turn comes.
#include "codec/Fields.h"
#include "codec/Wire.h"

namespace protobuf {
namespace {

// Where the bytes go. The place of the last byte written travels as a value, so that it stays in a register.
class Output {
public:
    Output() : buffer(std::exchange(spare, {})) {
        if (buffer.empty()) buffer.resize(4096);
    }
    ~Output() { spare = std::move(buffer); }  // the next message needs no growing

    char* End() { return buffer.data() + buffer.size(); }
    size_t Size(const char* at) { return static_cast<size_t>(End() - at); }

    [[gnu::always_inline]] char* Raw(char* at, const char* bytes, size_t length) {
        at = Room(at, length) - length;
        if (length > 16) {
            std::memcpy(at, bytes, length);
        } else if (length >= 8) {  // most texts are short: two overlapping moves
            std::memcpy(at, bytes, 8);
            std::memcpy(at + length - 8, bytes + length - 8, 8);
        } else {
            for (size_t i = 0; i < length; ++i) at[i] = bytes[i];
        }
        return at;
    }
    [[gnu::always_inline]] char* Varint(char* at, uint64_t value) {
        at = Room(at, 10);
        if (value >= 128 * 128) return LongVarint(at, value);
        // Both bytes are written, and the first counts when it is needed: a branch would often be guessed wrong.
        const int more = value >= 128;
        at[-1] = static_cast<char>(value >> (7 * more));
        at[-2] = static_cast<char>(value | 128);
        return at - 1 - more;
    }

private:
    char* Room(char* at, size_t length) {
        return static_cast<size_t>(at - buffer.data()) >= length ? at : Grow(at, length);
    }
    [[gnu::noinline]] static char* LongVarint(char* at, uint64_t value) {
        at -= (63 - __builtin_clzll(value)) / 7 + 1;
        char* byte = at;
        for (; value >= 128; value >>= 7) *byte++ = static_cast<char>(value | 128);
        *byte = static_cast<char>(value);
        return at;
    }
    [[gnu::noinline]] char* Grow(const char* at, size_t length) {
        const size_t used = Size(at);
        std::vector<char> larger((buffer.size() + length) * 2);
        std::memcpy(larger.data() + larger.size() - used, at, used);
        buffer = std::move(larger);
        return End() - used;
    }

    static thread_local std::vector<char> spare;
    std::vector<char> buffer;
};
thread_local std::vector<char> Output::spare;

char* WriteFields(Output& out, char* at, const Message& message, const ClassInfo& type);

char* WritePolymorphic(Output& out, char* at, const Message& message, const ClassInfo& base) {
    at = WriteFields(out, at, message, base);
    const ClassInfo& type = message.GetClass();
    const size_t before = out.Size(at);
    int32_t typeNumber = type.typeNumber;
    if (typeNumber != 0) {
        at = WriteFields(out, at, message, type);
    } else {
        typeNumber = MemberAs<int32_t>(message, type.fields[0]);
        const Str& body = MemberAs<Str>(message, type.fields[1]);
        at = out.Raw(at, body.c_str(), body.size());
    }
    at = out.Varint(at, out.Size(at) - before);
    at = out.Varint(at, kInheritanceBytes << 3 | kLength);
    at = out.Varint(at, static_cast<uint64_t>(static_cast<int64_t>(typeNumber)));
    return out.Varint(at, kInheritanceType << 3 | kVarint);
}

struct FieldWriter {
    Output& out;
    char* at;
    const FieldInfo& field;

    template <class T>
    char* Fixed(T value) {
        char bytes[sizeof value];
        std::memcpy(bytes, &value, sizeof value);
        return out.Raw(at, bytes, sizeof value);
    }
    char* Value(bool value) { return out.Varint(at, value); }
    char* Value(uint8_t value) { return out.Varint(at, value != 0); }
    char* Value(int32_t value) {
        const uint32_t number = static_cast<uint32_t>(value);
        switch (field.kind) {
            case Kind::SInt32:
                return out.Varint(at, number << 1 ^ (value < 0 ? UINT32_MAX : 0));
            case Kind::UInt32:
                return out.Varint(at, number);
            case Kind::Fixed32:
                return Fixed(value);
            default:
                return out.Varint(at, static_cast<uint64_t>(static_cast<int64_t>(value)));  // below 0: ten bytes
        }
    }
    char* Value(int64_t value) {
        const uint64_t number = static_cast<uint64_t>(value);
        if (field.kind == Kind::Fixed64) return Fixed(value);
        return out.Varint(at, field.kind == Kind::SInt64 ? number << 1 ^ (value < 0 ? UINT64_MAX : 0) : number);
    }
    char* Value(float value) { return Fixed(value); }
    char* Value(double value) { return Fixed(value); }
    char* Value(const Str& value) {
        const size_t length = value.size();
        return out.Varint(out.Raw(at, value.c_str(), length), length);
    }
    char* Value(const AnyShared& value) {
        if (!value) throw std::invalid_argument(std::string("an empty element in ") + field.name);
        const size_t before = out.Size(at);
        char* const start = field.element->polymorphic ? WritePolymorphic(out, at, *value.Get(), *field.element)
                                                       : WriteFields(out, at, *value.Get(), *field.element);
        return out.Varint(start, out.Size(start) - before);
    }
    template <class T>
    char* Tagged(const T& value) {
        return out.Varint(Value(value), field.tag);
    }

    template <class T>
    char* operator()(const T& value) {
        return value != static_cast<T>(field.defaultValue) ? Tagged(value) : at;
    }
    char* operator()(const Str& value) { return value.IsNull() ? at : Tagged(value); }
    char* operator()(const AnyShared& value) { return value ? Tagged(value) : at; }
    template <class T, class A>
    char* operator()(const std::vector<T, A>& list) {
        const size_t before = out.Size(at);
        for (size_t i = list.size(); i-- > 0;) at = field.packed ? Value(list[i]) : Tagged(list[i]);
        if (field.packed && !list.empty()) at = out.Varint(out.Varint(at, out.Size(at) - before), field.tag);
        return at;
    }
    template <class K>
    char* operator()(const AnyTable<K>& table) {
        const auto& entries = table.Entries();
        for (size_t i = entries.size(); i-- > 0;) {
            if (i >= 2) Fetch(entries[i - 2].value);
            at = Tagged(entries[i].value);
        }
        return at;
    }
    // Large tables lie beyond the caches: asking for an element early saves a tenth of the time.
    static void Fetch(const AnyShared& element) {
        const char* const start = reinterpret_cast<const char*>(element.Get());
        for (int line = 0; line < 4; ++line) __builtin_prefetch(start + line * 64);
    }
};

char* WriteFields(Output& out, char* at, const Message& message, const ClassInfo& type) {
    for (const FieldInfo* field = type.fields + type.count; field != type.fields;) {
        --field;
        at = VisitMember(message, *field, FieldWriter{out, at, *field});
    }
    return at;
}

std::string_view WriteWhole(Output& out, const Message& message) {
    const ClassInfo& type = message.GetClass();
    const char* at =
        type.base ? WritePolymorphic(out, out.End(), message, *type.base) : WriteFields(out, out.End(), message, type);
    return {at, out.Size(at)};
}

}  // namespace

std::string MessageWriter::ToBytes(const Message& message) {
    Output out;
    return std::string(WriteWhole(out, message));
}

size_t Message::CalculateSize() const {
    Output out;
    return WriteWhole(out, *this).size();
}

}  // namespace protobuf
