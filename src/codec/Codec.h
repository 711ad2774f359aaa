// Messages to bytes and back, and to JSON and back.
//
//     const std::string bytes = protobuf::MessageWriter::ToBytes(player);
//     const Shared<PlayerTO> copy = protobuf::MessageReader::Read<PlayerTO>(bytes);  // throws ParseError
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "codec/Containers.h"
#include "codec/Message.h"

namespace protobuf {

struct EnumInfo;

struct ParseError : std::runtime_error {  // names the way to the field: "GameConfig.lands.features: truncated"
    using std::runtime_error::runtime_error;
};

struct MessageWriter {
    static std::string ToBytes(const Message& message);
};

struct MessageReader {
    // Adds what the bytes hold to the message. After a failure it holds what was read before it.
    static void MergeFrom(Message& message, std::string_view bytes);
    // A failed read gives nothing.
    template <class T>
    static Shared<T> Read(std::string_view bytes) {
        Shared<T> message = Make<T>();
        MergeFrom(*message, bytes);
        return message;
    }
};

// Field names as in the schema, enumerations by name, bytes in base64, members of a family as {"@Class": {...}}.
std::string ToJson(const Message& message, bool indented = false);
void MergeFromJson(Message& message, std::string_view json);

// Makes a table anew from its elements, each under the key that it has now.
void RefreshTable(Message& message, std::string_view field);

std::string NameOf(const EnumInfo& names, int32_t number);  // one without a name: its decimal
std::optional<int32_t> NumberOf(const EnumInfo& names, std::string_view name);
template <class E>
std::string NameOf(E value) {
    return NameOf(EnumOf(value), static_cast<int32_t>(value));
}
template <class E>
std::optional<E> Parse(std::string_view name) {
    const auto number = NumberOf(EnumOf(E{}), name);
    return number ? std::optional(static_cast<E>(*number)) : std::nullopt;
}

// Polymorphic families. All members are registered before the first message is read; twice is harmless.
void RegisterPolymorphicMessages();
struct PolymorphismRegistry {
    static void Register(const ClassInfo& type);
    static const ClassInfo* Find(const ClassInfo& base, int32_t typeNumber);  // unknown: the placeholder
    static const ClassInfo* Find(const ClassInfo& base, std::string_view className);
};

// 32 bits over the UTF-16 units of a text; default names and icons of players depend on it.
int32_t TextHash(std::string_view utf8);

}  // namespace protobuf
