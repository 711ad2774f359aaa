// Reading the wire format. Fields are told apart by their number alone; unknown ones are skipped and dropped.
#include "codec/Fields.h"
#include "codec/Wire.h"

namespace protobuf {
namespace {

using Place = const uint8_t*;

// The bytes of one message. The place of the next byte travels as a value, so that it stays in a register.
struct Input {
    Place end;
    int depth;  // how much deeper it may go

    struct LongNumber {
        uint64_t value;
        Place at;
    };
    [[gnu::always_inline]] uint64_t Varint(Place& at) const {
        if (end - at >= 2) {  // nearly all numbers take one byte or two
            const unsigned first = at[0];
            if (first < 128) {
                ++at;
                return first;
            }
            const unsigned second = at[1];
            if (second < 128) {
                at += 2;
                return (first & 127u) | second << 7;
            }
        }
        const LongNumber number = LongVarint(at, end);
        at = number.at;
        return number.value;
    }
    [[gnu::noinline]] static LongNumber LongVarint(Place at, Place end) {
        uint64_t value = 0;
        for (int shift = 0; shift < 70; shift += 7) {
            if (at == end) throw ParseError("truncated number");
            const uint8_t byte = *at++;
            value |= static_cast<uint64_t>(byte & 127) << shift;
            if (byte < 128) return {value, at};
        }
        throw ParseError("over-long number");
    }
    [[gnu::always_inline]] std::string_view Raw(Place& at, uint64_t length) const {
        if (length > static_cast<uint64_t>(end - at)) throw ParseError("length beyond the end");
        const std::string_view bytes(reinterpret_cast<const char*>(at), length);
        at += length;
        return bytes;
    }
    [[gnu::always_inline]] std::string_view Block(Place& at) const { return Raw(at, Varint(at)); }
    [[gnu::always_inline]] Input Nested(Place& at) const {  // begins at `at` and ends at its end
        if (depth == 0) throw ParseError("nested too deeply");
        const uint64_t length = Varint(at);
        if (length > static_cast<uint64_t>(end - at)) throw ParseError("length beyond the end");
        return {at + length, depth - 1};
    }
    template <class T>
    T Fixed(Place& at) const {
        T value;
        std::memcpy(&value, Raw(at, sizeof value).data(), sizeof value);
        return value;
    }
    [[gnu::always_inline]] uint32_t Tag(Place& at) const {
        const uint64_t tag = Varint(at);
        if (tag >> 3 == 0 || tag > UINT32_MAX) throw ParseError("no field number");
        return static_cast<uint32_t>(tag);
    }
    Place Skip(Place at, uint32_t tag) const {
        switch (tag & 7) {
            case kVarint:
                Varint(at);
                return at;
            case kFixed64:
                return Raw(at, 8), at;
            case kLength:
                return Block(at), at;
            case kFixed32:
                return Raw(at, 4), at;
            default:
                throw ParseError("unknown wire type");
        }
    }
    [[gnu::always_inline]] bool TakeTag(Place& at, uint32_t tag) const {  // the next one, if it is that
        Place next = at;
        if (next == end || Varint(next) != tag) return false;
        at = next;
        return true;
    }
    // How many blocks with this tag lie side by side, from behind the first one's tag on. What is damaged is found
    // when it is read.
    size_t Count(Place at, uint32_t tag) const {
        size_t count = 1;
        for (; end - at >= 12; ++count) {
            const uint64_t length = Varint(at);
            if (length >= static_cast<uint64_t>(end - at)) break;
            at += length;
            if (end - at < 12 || Varint(at) != tag) break;
        }
        return count;
    }
};

Place ReadFields(Message& message, const ClassInfo& type, Place at, Input in);

// The envelope of a family's member: its type number, its own fields as a block, and the base's fields beside them.
AnyShared ReadPolymorphic(const ClassInfo& base, const Place start, const Input in) {
    int32_t typeNumber = 0;
    Place bodyStart = start;
    Input body{start, in.depth};
    for (Place at = start; at != in.end;) {
        const uint32_t tag = in.Tag(at);
        if (tag >> 3 == kInheritanceType) {
            typeNumber = static_cast<int32_t>(in.Varint(at));
        } else if (tag >> 3 == kInheritanceBytes) {
            body = in.Nested(at);
            bodyStart = std::exchange(at, body.end);
        } else {
            at = in.Skip(at, tag);
        }
    }
    const ClassInfo* type = PolymorphismRegistry::Find(base, typeNumber);
    if (!type) throw ParseError(std::string("no class for members of ") + base.name);
    AnyShared message(type->create());
    if (type->typeNumber == 0) {  // kept as it came, to be written back the same
        MemberAs<int32_t>(*message.Get(), type->fields[0]) = typeNumber;
        MemberAs<Str>(*message.Get(), type->fields[1]) =
            std::string_view(reinterpret_cast<const char*>(bodyStart), static_cast<size_t>(body.end - bodyStart));
    } else {
        ReadFields(*message.Get(), *type, bodyStart, body);
    }
    ReadFields(*message.Get(), base, start, in);
    return message;
}

// Reads one field from `at` on and returns the place behind it.
struct FieldReader {
    const Input& in;
    Place at;
    const FieldInfo& field;

    Place One(bool& value) { return value = in.Varint(at) != 0, at; }
    Place One(uint8_t& value) { return value = in.Varint(at) != 0, at; }
    Place One(int32_t& value) {
        if (field.kind == Kind::Fixed32) return value = in.Fixed<int32_t>(at), at;
        const uint32_t number = static_cast<uint32_t>(in.Varint(at));
        value = static_cast<int32_t>(field.kind == Kind::SInt32 ? number >> 1 ^ (0u - (number & 1)) : number);
        return at;
    }
    Place One(int64_t& value) {
        if (field.kind == Kind::Fixed64) return value = in.Fixed<int64_t>(at), at;
        const uint64_t number = in.Varint(at);
        value = static_cast<int64_t>(field.kind == Kind::SInt64 ? number >> 1 ^ (0ull - (number & 1)) : number);
        return at;
    }
    Place One(float& value) { return value = in.Fixed<float>(at), at; }
    Place One(double& value) { return value = in.Fixed<double>(at), at; }
    Place One(Str& value) { return value.Assign(in.Block(at)), at; }
    Place One(AnyShared& value) {
        const Input body = in.Nested(at);
        if (field.element->polymorphic) {
            value = ReadPolymorphic(*field.element, at, body);
            return body.end;
        }
        if (!value) value = AnyShared(field.element->create());  // a second occurrence merges
        return ReadFields(*value.Get(), *field.element, at, body);
    }

    template <class T>
    Place operator()(T& value) {
        return One(value);
    }
    template <class T, class A>
    Place operator()(std::vector<T, A>& list) {
        if (field.packed) {
            const Input block = in.Nested(at);
            for (FieldReader reader{block, at, field}; reader.at != block.end;) {
                AddRead(list, [&](T& element) { reader.at = reader.One(element); });
            }
            return block.end;
        }
        if constexpr (std::is_class_v<T>) {
            if (list.empty()) list.reserve(in.Count(at, field.tag));
        }
        do {
            AddRead(list, [this](T& element) { at = One(element); });
        } while (in.TakeTag(at, field.tag));
        return at;
    }
    template <class K>
    Place operator()(AnyTable<K>& table) {
        if (table.empty()) table.Store().Reserve(in.Count(at, field.tag));
        do {
            AnyShared element;
            at = One(element);
            AddByKey(table, element, field);
        } while (in.TakeTag(at, field.tag));
        return at;
    }
};

Place ReadFields(Message& message, const ClassInfo& type, Place at, const Input in) {
    const FieldInfo* current = nullptr;
    try {
        while (at != in.end) {
            current = nullptr;
            const uint32_t tag = in.Tag(at), number = tag >> 3;
            const uint8_t index = number < type.numbers ? type.byNumber[number] : 0;
            if (index == 0) {
                at = in.Skip(at, tag);
                continue;
            }
            current = &type.fields[index - 1];
            // A family's base fields do not merge: what comes later replaces what came before.
            if (type.polymorphic) VisitMember(message, *current, [](auto& member) { member = {}; });
            at = VisitMember(message, *current, FieldReader{in, at, *current});
        }
        return at;
    } catch (const ParseError& error) {
        const std::string place = current ? std::string(current->name) : std::string(type.name);
        throw ParseError(place + (std::strchr(error.what(), ':') ? "." : ": ") + error.what());
    }
}

}  // namespace

void MessageReader::MergeFrom(Message& message, std::string_view bytes) {
    const Place start = reinterpret_cast<Place>(bytes.data());
    const Input in{start + bytes.size(), kMaxDepth};
    const ClassInfo& type = message.GetClass();
    try {
        if (!type.base) {
            ReadFields(message, type, start, in);
            return;
        }
        const AnyShared read = ReadPolymorphic(*type.base, start, in);
        if (&read.Get()->GetClass() != &type) throw ParseError(std::string("this is a ") + read.Get()->GetClass().name);
        message.MergeFrom(*read.Get());
    } catch (const ParseError& error) {
        throw ParseError(std::string(type.name) + "." + error.what());
    }
}

}  // namespace protobuf
