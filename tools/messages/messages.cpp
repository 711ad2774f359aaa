// messages list                       every field: CLASS NUMBER FIELD TYPE
// messages show CLASS FILE            a stored message as JSON
// messages make CLASS FILE.json OUT   and back
#include <fstream>
#include <iostream>
#include <map>

#include "../ReadFile.h"
#include "codec/Codec.h"
#include "codec/Registry.h"

using namespace protobuf;

namespace {

std::string TypeName(const FieldInfo& field) {
    static const std::map<Kind, std::string> names = {{Kind::Bool, "bool"},
                                                      {Kind::Int32, "int32"},
                                                      {Kind::UInt32, "uint32"},
                                                      {Kind::SInt32, "sint32"},
                                                      {Kind::Fixed32, "fixed32"},
                                                      {Kind::Int64, "int64"},
                                                      {Kind::SInt64, "sint64"},
                                                      {Kind::Fixed64, "fixed64"},
                                                      {Kind::Float, "float"},
                                                      {Kind::Double, "double"},
                                                      {Kind::Text, "string"},
                                                      {Kind::Bytes, "bytes"},
                                                      {Kind::Bools, "repeated bool"},
                                                      {Kind::Int32s, "repeated int32"},
                                                      {Kind::Int64s, "repeated int64"},
                                                      {Kind::Texts, "repeated string"}};
    const std::string element = field.names ? field.names->name : field.element ? field.element->name : "";
    switch (field.kind) {
        case Kind::Message:
            return element;
        case Kind::Messages:
            return "repeated " + element;
        case Kind::TableByText:
        case Kind::TableByNumber:
            return "table " + element + " by " + field.element->fields[field.keyIndex].name;
        default:
            break;
    }
    if (!field.names) return names.at(field.kind);
    return (field.kind == Kind::Int32s ? "repeated " : "") + element;
}

void List() {
    for (const ClassInfo* type : AllClasses()) {
        for (int i = 0; i < type->count; ++i) {
            const FieldInfo& field = type->fields[i];
            std::cout << type->name << " " << (field.tag >> 3) << " " << field.name << " " << TypeName(field) << "\n";
        }
    }
}

AnyShared Create(const std::string& className) {
    for (const ClassInfo* type : AllClasses()) {
        if (className == type->name && type->create) return AnyShared(type->create());
    }
    throw std::runtime_error("no message class " + className);
}

int Run(const std::vector<std::string>& words) {
    RegisterPolymorphicMessages();
    if (words.size() == 1 && words[0] == "list") {
        List();
    } else if (words.size() == 3 && words[0] == "show") {
        const AnyShared message = Create(words[1]);
        MessageReader::MergeFrom(*message.Get(), ReadFile(words[2]));
        std::cout << ToJson(*message.Get(), true) << "\n";
    } else if (words.size() == 4 && words[0] == "make") {
        const AnyShared message = Create(words[1]);
        MergeFromJson(*message.Get(), ReadFile(words[2]));
        std::ofstream out(words[3], std::ios::binary);
        out << MessageWriter::ToBytes(*message.Get());
        if (!out.flush()) throw std::runtime_error("cannot write " + words[3]);
    } else {
        std::cerr << "messages list | show CLASS FILE | make CLASS FILE.json OUT\n";
        return 2;
    }
    return 0;
}

}  // namespace

int main(int argc, char** argv) {
    try {
        return Run({argv + 1, argv + argc});
    } catch (const std::exception& error) {
        std::cerr << error.what() << "\n";
        return 1;
    }
}
