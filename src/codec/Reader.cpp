// Reading the wire format. Fields are told apart by their number alone; unknown ones are skipped and dropped.
#include "codec/Fields.h"
#include "codec/Wire.h"

namespace protobuf {
namespace {

struct Input {
    const uint8_t* at;
    const uint8_t* end;
    int depth;  // how much deeper it may go

    bool AtEnd() const { return at == end; }

    [[gnu::always_inline]] uint64_t Varint() {
        if (end - at >= 2) {  // nearly all numbers take one byte or two
            if (at[0] < 128) return *at++;
            if (at[1] < 128) {
                at += 2;
                return (at[-2] & 127u) | static_cast<unsigned>(at[-1]) << 7;
            }
        }
        return LongVarint();
    }
    [[gnu::noinline]] uint64_t LongVarint() {
        uint64_t value = 0;
        for (int shift = 0; shift < 70; shift += 7) {
            if (at == end) throw ParseError("truncated number");
            const uint8_t byte = *at++;
            value |= static_cast<uint64_t>(byte & 127) << shift;
            if (byte < 128) return value;
        }
        throw ParseError("over-long number");
    }
    std::string_view Raw(uint64_t length) {
        if (length > static_cast<uint64_t>(end - at)) throw ParseError("length beyond the end");
        const std::string_view bytes(reinterpret_cast<const char*>(at), length);
        at += length;
        return bytes;
    }
    std::string_view Block() { return Raw(Varint()); }
    Input Nested() {
        if (depth == 0) throw ParseError("nested too deeply");
        const std::string_view block = Block();
        const auto* start = reinterpret_cast<const uint8_t*>(block.data());
        return {start, start + block.size(), depth - 1};
    }
    template <class T>
    T Fixed() {
        T value;
        std::memcpy(&value, Raw(sizeof value).data(), sizeof value);
        return value;
    }
    uint32_t Tag() {
        const uint64_t tag = Varint();
        if (tag >> 3 == 0 || tag > UINT32_MAX) throw ParseError("no field number");
        return static_cast<uint32_t>(tag);
    }
    void Skip(uint32_t tag) {
        switch (tag & 7) {
            case kVarint:
                Varint();
                break;
            case kFixed64:
                Raw(8);
                break;
            case kLength:
                Block();
                break;
            case kFixed32:
                Raw(4);
                break;
            default:
                throw ParseError("unknown wire type");
        }
    }
    bool TakeTag(uint32_t tag) {  // the next one, if it is that
        const uint8_t* const start = at;
        if (!AtEnd() && Varint() == tag) return true;
        at = start;
        return false;
    }
};

void ReadFields(Message& message, const ClassInfo& type, Input in);

// The envelope of a family's member: its type number, its own fields as a block, and the base's fields beside them.
AnyShared ReadPolymorphic(const ClassInfo& base, Input in) {
    int32_t typeNumber = 0;
    Input body{in.at, in.at, in.depth};
    for (Input scan = in; !scan.AtEnd();) {
        const uint32_t tag = scan.Tag();
        if (tag >> 3 == kInheritanceType) {
            typeNumber = static_cast<int32_t>(scan.Varint());
        } else if (tag >> 3 == kInheritanceBytes) {
            body = scan.Nested();
        } else {
            scan.Skip(tag);
        }
    }
    const ClassInfo* type = PolymorphismRegistry::Find(base, typeNumber);
    if (!type) throw ParseError(std::string("no class for members of ") + base.name);
    AnyShared message(type->create());
    if (type->typeNumber == 0) {  // kept as it came, to be written back the same
        MemberAs<int32_t>(*message.Get(), type->fields[0]) = typeNumber;
        MemberAs<Str>(*message.Get(), type->fields[1]) =
            std::string_view(reinterpret_cast<const char*>(body.at), static_cast<size_t>(body.end - body.at));
    } else {
        ReadFields(*message.Get(), *type, body);
    }
    ReadFields(*message.Get(), base, in);
    return message;
}

struct FieldReader {
    Input& in;
    const FieldInfo& field;

    void One(bool& value) { value = in.Varint() != 0; }
    void One(uint8_t& value) { value = in.Varint() != 0; }
    void One(int32_t& value) {
        if (field.kind == Kind::Fixed32) {
            value = in.Fixed<int32_t>();
            return;
        }
        const uint32_t number = static_cast<uint32_t>(in.Varint());
        value = static_cast<int32_t>(field.kind == Kind::SInt32 ? number >> 1 ^ (0u - (number & 1)) : number);
    }
    void One(int64_t& value) {
        if (field.kind == Kind::Fixed64) {
            value = in.Fixed<int64_t>();
            return;
        }
        const uint64_t number = in.Varint();
        value = static_cast<int64_t>(field.kind == Kind::SInt64 ? number >> 1 ^ (0ull - (number & 1)) : number);
    }
    void One(float& value) { value = in.Fixed<float>(); }
    void One(double& value) { value = in.Fixed<double>(); }
    void One(Str& value) { value.Assign(in.Block()); }
    void One(AnyShared& value) {
        Input body = in.Nested();
        if (field.element->polymorphic) {
            value = ReadPolymorphic(*field.element, body);
            return;
        }
        if (!value) value = AnyShared(field.element->create());  // a second occurrence merges
        ReadFields(*value.Get(), *field.element, body);
    }

    template <class T>
    void Add(std::vector<T>& list) {
        AddRead(list, [this](T& element) { One(element); });
    }

    template <class T>
    void operator()(T& value) {
        One(value);
    }
    template <class T>
    void operator()(std::vector<T>& list) {
        if (field.packed) {
            Input block = in.Nested();
            for (FieldReader reader{block, field}; !block.AtEnd();) reader.Add(list);
            return;
        }
        do Add(list);
        while (in.TakeTag(field.tag));
    }
    template <class K>
    void operator()(AnyTable<K>& table) {
        do {
            AnyShared element;
            One(element);
            AddByKey(table, std::move(element), field);
        } while (in.TakeTag(field.tag));
    }
};

void ReadFields(Message& message, const ClassInfo& type, Input in) {
    const FieldInfo* current = nullptr;
    try {
        while (!in.AtEnd()) {
            current = nullptr;
            const uint32_t tag = in.Tag(), number = tag >> 3;
            const uint8_t index = number < type.numbers ? type.byNumber[number] : 0;
            if (index == 0) {
                in.Skip(tag);
                continue;
            }
            current = &type.fields[index - 1];
            // A family's base fields do not merge: what comes later replaces what came before.
            if (type.polymorphic) VisitMember(message, *current, [](auto& member) { member = {}; });
            VisitMember(message, *current, FieldReader{in, *current});
        }
    } catch (const ParseError& error) {
        const std::string place = current ? std::string(current->name) : std::string(type.name);
        throw ParseError(place + (std::strchr(error.what(), ':') ? "." : ": ") + error.what());
    }
}

}  // namespace

void MessageReader::MergeFrom(Message& message, std::string_view bytes) {
    const auto* start = reinterpret_cast<const uint8_t*>(bytes.data());
    const Input in{start, start + bytes.size(), kMaxDepth};
    const ClassInfo& type = message.GetClass();
    try {
        if (!type.base) return ReadFields(message, type, in);
        const AnyShared read = ReadPolymorphic(*type.base, in);
        if (&read.Get()->GetClass() != &type) throw ParseError(std::string("this is a ") + read.Get()->GetClass().name);
        message.MergeFrom(*read.Get());
    } catch (const ParseError& error) {
        throw ParseError(std::string(type.name) + "." + error.what());
    }
}

}  // namespace protobuf
