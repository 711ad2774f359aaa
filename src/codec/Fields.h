// For the runtime's own files: how each kind of field is stored. This is the only place that knows.
#pragma once

#include "codec/Codec.h"
#include "codec/Descriptor.h"

namespace protobuf {

template <class T, class M>
auto& MemberAs(M& message, const FieldInfo& field) {
    using Byte = std::conditional_t<std::is_const_v<M>, const char, char>;
    using Member = std::conditional_t<std::is_const_v<M>, const T, T>;
    return *reinterpret_cast<Member*>(reinterpret_cast<Byte*>(&message) + field.offset);
}

// Calls `call` with the field's member. Enumerations are handled as the numbers they are.
template <class M, class Call>
[[gnu::always_inline]] inline auto VisitMember(M& message, const FieldInfo& field, Call&& call) {
    switch (field.kind) {
        case Kind::Bool:
            return call(MemberAs<bool>(message, field));
        case Kind::Int32:
        case Kind::UInt32:
        case Kind::SInt32:
        case Kind::Fixed32:
            return call(MemberAs<int32_t>(message, field));
        case Kind::Int64:
        case Kind::SInt64:
        case Kind::Fixed64:
            return call(MemberAs<int64_t>(message, field));
        case Kind::Float:
            return call(MemberAs<float>(message, field));
        case Kind::Double:
            return call(MemberAs<double>(message, field));
        case Kind::Text:
        case Kind::Bytes:
            return call(MemberAs<Str>(message, field));
        case Kind::Message:
            return call(MemberAs<AnyShared>(message, field));
        case Kind::Bools:
            return call(MemberAs<List<bool>>(message, field));
        case Kind::Int32s:
            return call(MemberAs<List<int32_t>>(message, field));
        case Kind::Int64s:
            return call(MemberAs<List<int64_t>>(message, field));
        case Kind::Texts:
            return call(MemberAs<List<Str>>(message, field));
        case Kind::Messages:
            return call(MemberAs<AnyMessageList>(message, field).elements);
        case Kind::TableByText:
            return call(MemberAs<AnyTable<Str>>(message, field));
        case Kind::TableByNumber:
            break;
    }
    return call(MemberAs<AnyTable<int64_t>>(message, field));
}

// All fields of a message: the base's follow those of its own class.
template <class Call>
void ForEachField(const ClassInfo& type, Call&& call) {
    for (const ClassInfo* current = &type; current; current = current->base) {
        for (int i = 0; i < current->count; ++i) call(current->fields[i]);
    }
}

// Adds an element under its key field.
template <class K>
void AddByKey(AnyTable<K>& table, const AnyShared& element, const FieldInfo& field) {
    const ClassInfo& type = *field.element;
    const FieldInfo& keyField = type.fields[field.keyIndex];
    if constexpr (std::is_same_v<K, Str>) {
        const Str& key = MemberAs<Str>(*element.Get(), keyField);
        if (key.IsNull()) throw ParseError(std::string("an element without its key ") + keyField.name);
        if (table.Store().Put(key, element, false)) return;
        throw ParseError('"' + key.str() + "\" is there already");
    } else {
        const int64_t key = keyField.kind == Kind::Int64 ? MemberAs<int64_t>(*element.Get(), keyField)
                                                         : MemberAs<int32_t>(*element.Get(), keyField);
        if (!table.Store().Put(key, element, false)) throw ParseError(std::to_string(key) + " is there already");
    }
}

// Adds an element to a list and has it read. A failed read leaves no half element behind.
template <class T, class A, class Read>
void AddRead(std::vector<T, A>& list, Read&& read) {
    T& element = list.emplace_back();
    try {
        read(element);
    } catch (...) {
        list.pop_back();
        throw;
    }
}

}  // namespace protobuf
