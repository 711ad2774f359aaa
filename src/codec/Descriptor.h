// What the generated code says about each class; the runtime works from these tables alone.
#pragma once

#include <cstddef>
#include <cstdint>

#include "codec/Containers.h"

namespace protobuf {

enum class Kind : uint8_t {
    Bool,
    Int32,
    UInt32,
    SInt32,
    Fixed32,
    Int64,
    SInt64,
    Fixed64,
    Float,
    Double,
    Text,
    Bytes,
    Message,
    Bools,
    Int32s,
    Int64s,
    Texts,
    Messages,
    TableByText,
    TableByNumber
};

struct EnumInfo {
    struct Value {
        const char* name;
        int32_t number;
    };
    const char* name;
    const Value* values;
    int count;
};

struct FieldInfo {
    uint32_t tag;  // number and wire type
    uint16_t offset;
    Kind kind;
    uint8_t keyIndex;  // tables: which field of the element is the key
    int32_t defaultValue;
    bool packed;               // lists of numbers: one block without tags; nothing that the game sends is
    const ClassInfo* element;  // of messages, lists and tables of them
    const EnumInfo* names;
    const char* name;
};

struct ClassInfo {
    const char* name;  // without its namespace
    const FieldInfo* fields;
    uint16_t count;
    const uint8_t* byNumber;  // field number -> index + 1; 0: unknown
    uint16_t numbers;
    Message* (*create)();   // null: abstract
    const ClassInfo* base;  // of a member of a polymorphic family
    int32_t typeNumber;     // 0: the family's placeholder for unknown numbers
    bool polymorphic;       // it is the base of a family
};

}  // namespace protobuf
