// Writing the wire format, from the last byte to the first, so that every length is known when its turn comes.
#include "codec/Fields.h"
#include "codec/Wire.h"

namespace protobuf {
namespace {

class Output {
public:
    Output() : buffer(std::exchange(spare, {})) {
        if (buffer.empty()) buffer.resize(4096);
        at = buffer.size();
    }
    ~Output() { spare = std::move(buffer); }  // the next message needs no growing

    size_t Size() const { return buffer.size() - at; }
    std::string_view Bytes() const { return {buffer.data() + at, Size()}; }

    void Raw(const void* bytes, size_t length) {
        if (length == 0) return;
        Need(length);
        at -= length;
        std::memcpy(&buffer[at], bytes, length);
    }
    void Varint(uint64_t value) {
        Need(10);
        if (value < 128) {
            buffer[--at] = static_cast<char>(value);
            return;
        }
        at -= static_cast<size_t>((63 - __builtin_clzll(value)) / 7 + 1);
        size_t byte = at;
        for (; value >= 128; value >>= 7) buffer[byte++] = static_cast<char>(value | 128);
        buffer[byte] = static_cast<char>(value);
    }

private:
    void Need(size_t length) {
        if (at < length) Grow(length);
    }
    [[gnu::noinline]] void Grow(size_t length) {
        const size_t used = Size();
        std::vector<char> larger((buffer.size() + length) * 2);
        std::memcpy(larger.data() + larger.size() - used, buffer.data() + at, used);
        buffer = std::move(larger);
        at = buffer.size() - used;
    }

    static thread_local std::vector<char> spare;
    std::vector<char> buffer;
    size_t at;
};
thread_local std::vector<char> Output::spare;

void WriteFields(Output& out, const Message& message, const ClassInfo& type);

void WritePolymorphic(Output& out, const Message& message, const ClassInfo& base) {
    WriteFields(out, message, base);
    const ClassInfo& type = message.GetClass();
    const size_t before = out.Size();
    int32_t typeNumber = type.typeNumber;
    if (typeNumber != 0) {
        WriteFields(out, message, type);
    } else {
        typeNumber = MemberAs<int32_t>(message, type.fields[0]);
        const Str& body = MemberAs<Str>(message, type.fields[1]);
        out.Raw(body.c_str(), body.size());
    }
    out.Varint(out.Size() - before);
    out.Varint(kInheritanceBytes << 3 | kLength);
    out.Varint(static_cast<uint64_t>(static_cast<int64_t>(typeNumber)));
    out.Varint(kInheritanceType << 3 | kVarint);
}

struct FieldWriter {
    Output& out;
    const FieldInfo& field;

    void Value(bool value) { out.Varint(value); }
    void Value(uint8_t value) { out.Varint(value != 0); }
    void Value(int32_t value) {
        const uint32_t number = static_cast<uint32_t>(value);
        switch (field.kind) {
            case Kind::SInt32:
                return out.Varint(number << 1 ^ (value < 0 ? UINT32_MAX : 0));
            case Kind::UInt32:
                return out.Varint(number);
            case Kind::Fixed32:
                return out.Raw(&value, sizeof value);
            default:
                return out.Varint(static_cast<uint64_t>(static_cast<int64_t>(value)));  // below 0: ten bytes
        }
    }
    void Value(int64_t value) {
        const uint64_t number = static_cast<uint64_t>(value);
        if (field.kind == Kind::Fixed64) return out.Raw(&value, sizeof value);
        out.Varint(field.kind == Kind::SInt64 ? number << 1 ^ (value < 0 ? UINT64_MAX : 0) : number);
    }
    void Value(float value) { out.Raw(&value, sizeof value); }
    void Value(double value) { out.Raw(&value, sizeof value); }
    void Value(const Str& value) {
        out.Raw(value.c_str(), value.size());
        out.Varint(value.size());
    }
    void Value(const AnyShared& value) {
        if (!value) throw std::invalid_argument(std::string("an empty element in ") + field.name);
        const size_t before = out.Size();
        if (field.element->polymorphic) {
            WritePolymorphic(out, *value.Get(), *field.element);
        } else {
            WriteFields(out, *value.Get(), *field.element);
        }
        out.Varint(out.Size() - before);
    }
    template <class T>
    void Tagged(const T& value) {
        Value(value);
        out.Varint(field.tag);
    }

    template <class T>
    void operator()(const T& value) {
        if (value != static_cast<T>(field.defaultValue)) Tagged(value);
    }
    void operator()(const Str& value) {
        if (!value.IsNull()) Tagged(value);
    }
    void operator()(const AnyShared& value) {
        if (value) Tagged(value);
    }
    template <class T>
    void operator()(const std::vector<T>& list) {
        if (!field.packed) {
            for (size_t i = list.size(); i-- > 0;) Tagged(list[i]);
        } else if (!list.empty()) {
            const size_t before = out.Size();
            for (size_t i = list.size(); i-- > 0;) Value(list[i]);
            out.Varint(out.Size() - before);
            out.Varint(field.tag);
        }
    }
    template <class K>
    void operator()(const AnyTable<K>& table) {
        const auto& entries = table.Entries();
        for (size_t i = entries.size(); i-- > 0;) Tagged(entries[i].value);
    }
};

void WriteFields(Output& out, const Message& message, const ClassInfo& type) {
    for (int i = type.count; i-- > 0;) VisitMember(message, type.fields[i], FieldWriter{out, type.fields[i]});
}

void WriteWhole(Output& out, const Message& message) {
    const ClassInfo& type = message.GetClass();
    if (type.base) {
        WritePolymorphic(out, message, *type.base);
    } else {
        WriteFields(out, message, type);
    }
}

}  // namespace

std::string MessageWriter::ToBytes(const Message& message) {
    Output out;
    WriteWhole(out, message);
    return std::string(out.Bytes());
}

size_t Message::CalculateSize() const {
    Output out;
    WriteWhole(out, *this);
    return out.Size();
}

}  // namespace protobuf
