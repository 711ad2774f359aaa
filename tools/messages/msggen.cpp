// msggen SCHEMA_SET OUT_FOLDER
// From protoc's description of all .proto files: NAME.h and NAME.cpp for each, forward.h that declares every class,
// registry.cpp that lists them, commands.h that names commands and audit changes, and CLASS.fields.inc for the classes
// that are written by hand.
#include <google/protobuf/descriptor.h>
#include <google/protobuf/descriptor.pb.h>

#include <fstream>
#include <iostream>
#include <map>
#include <set>
#include <sstream>

#include "options.pb.h"

namespace pb = google::protobuf;
namespace schema = tallowbay::schema;
using pb::Descriptor;
using pb::EnumDescriptor;
using pb::FieldDescriptor;
using pb::FileDescriptor;
using std::string;

namespace {

[[noreturn]] void Fail(const string& what) {
    throw std::runtime_error(what);
}

constexpr int kEnvelope = 999998;  // from here on the numbers belong to the envelope of polymorphic messages

string Stem(const FileDescriptor* file) {
    return file->name().substr(0, file->name().rfind('.'));
}

string Replaced(string text, const string& from, const string& to) {
    for (size_t at = 0; (at = text.find(from, at)) != string::npos; at += to.size()) text.replace(at, from.size(), to);
    return text;
}
string Namespace(const FileDescriptor* file) {
    return Replaced(file->package(), ".", "::");
}
template <class T>
string Qualified(const T* type) {
    return "::" + Replaced(type->full_name(), ".", "::");
}

const FieldDescriptor* KeyOf(const FieldDescriptor* field) {
    const string name = field->options().GetExtension(schema::key);
    if (name.empty()) return nullptr;
    const FieldDescriptor* key = field->message_type()->FindFieldByName(name);
    if (!key) Fail(field->full_name() + ": " + field->message_type()->name() + " has no key field " + name);
    return key;
}

struct TypeNames {
    const char *cpp, *kind, *listKind;
    int wire;
};
TypeNames TypeOf(const FieldDescriptor* field) {
    switch (field->type()) {
        case FieldDescriptor::TYPE_BOOL:
            return {"bool", "Bool", "Bools", 0};
        case FieldDescriptor::TYPE_ENUM:
        case FieldDescriptor::TYPE_INT32:
            return {"int32_t", "Int32", "Int32s", 0};
        case FieldDescriptor::TYPE_UINT32:
            return {"uint32_t", "UInt32", "", 0};
        case FieldDescriptor::TYPE_SINT32:
            return {"int32_t", "SInt32", "", 0};
        case FieldDescriptor::TYPE_FIXED32:
            return {"uint32_t", "Fixed32", "", 5};
        case FieldDescriptor::TYPE_SFIXED32:
            return {"int32_t", "Fixed32", "", 5};
        case FieldDescriptor::TYPE_INT64:
            return {"int64_t", "Int64", "Int64s", 0};
        case FieldDescriptor::TYPE_UINT64:
            return {"uint64_t", "Int64", "", 0};
        case FieldDescriptor::TYPE_SINT64:
            return {"int64_t", "SInt64", "", 0};
        case FieldDescriptor::TYPE_FIXED64:
            return {"uint64_t", "Fixed64", "", 1};
        case FieldDescriptor::TYPE_SFIXED64:
            return {"int64_t", "Fixed64", "", 1};
        case FieldDescriptor::TYPE_FLOAT:
            return {"float", "Float", "", 5};
        case FieldDescriptor::TYPE_DOUBLE:
            return {"double", "Double", "", 1};
        case FieldDescriptor::TYPE_STRING:
            return {"protobuf::Str", "Text", "Texts", 2};
        case FieldDescriptor::TYPE_BYTES:
            return {"protobuf::Str", "Bytes", "Texts", 2};
        case FieldDescriptor::TYPE_MESSAGE:
            return {"", "Message", "Messages", 2};
        default:
            Fail(field->full_name() + ": this type is not supported");
    }
}
string ValueType(const FieldDescriptor* field) {
    if (field->message_type()) return Qualified(field->message_type());
    if (field->enum_type()) return Qualified(field->enum_type());
    return TypeOf(field).cpp;
}
int64_t DefaultOf(const FieldDescriptor* field) {
    if (field->is_repeated() || !field->has_default_value()) return 0;
    switch (field->cpp_type()) {
        case FieldDescriptor::CPPTYPE_INT32:
            return field->default_value_int32();
        case FieldDescriptor::CPPTYPE_INT64:
            return field->default_value_int64();
        case FieldDescriptor::CPPTYPE_BOOL:
            return field->default_value_bool();
        default:
            Fail(field->full_name() + ": a default of this type is not supported");
    }
}

template <class T>
string Comment(const T* element) {
    pb::SourceLocation place;
    if (!element->GetSourceLocation(&place)) return "";
    string text = place.trailing_comments.empty() ? place.leading_comments : place.trailing_comments;
    while (!text.empty() && text.back() == '\n') text.pop_back();
    return text.empty() ? "" : "  //" + Replaced(text, "\n", " ");
}

string Members(const Descriptor* type) {
    std::ostringstream out;
    for (int i = 0; i < type->field_count(); ++i) {
        const FieldDescriptor* field = type->field(i);
        string declared = ValueType(field), initial;
        if (const FieldDescriptor* key = KeyOf(field)) {
            declared = "protobuf::Table<" + ValueType(key) + ", " + declared + ">";
        } else if (field->message_type()) {
            declared = (field->is_repeated() ? "protobuf::MessageList<" : "protobuf::Shared<") + declared + ">";
        } else if (field->is_repeated()) {
            declared = "protobuf::List<" + declared + ">";
        } else if (declared != "protobuf::Str") {
            const int64_t value = DefaultOf(field);
            initial = value ? " = " + std::to_string(value) : "{}";
        }
        out << "    " << declared << " " << field->name() << initial << ";" << Comment(field) << "\n";
    }
    const string name = type->name();
    out << "\n    static const protobuf::ClassInfo Info;\n"
        << "    const protobuf::ClassInfo& GetClass() const override { return Info; }\n"
        << "    protobuf::Shared<" << name << "> Clone() const { return protobuf::Shared<" << name
        << ">(protobuf::AnyShared(CloneMessage())); }\n";
    return out.str();
}

string FieldTable(const Descriptor* type) {
    std::ostringstream out;
    const string& name = type->name();
    int last = 0;
    if (type->field_count()) out << "const FieldInfo " << name << "Fields[] = {\n";
    for (int i = 0; i < type->field_count(); ++i) {
        const FieldDescriptor* field = type->field(i);
        const TypeNames names = TypeOf(field);
        const FieldDescriptor* key = KeyOf(field);
        string kind = key ? (key->type() == FieldDescriptor::TYPE_STRING ? "TableByText" : "TableByNumber")
                      : field->is_repeated() ? names.listKind
                                             : names.kind;
        if (kind.empty()) Fail(field->full_name() + ": lists of this type are not supported");
        if (field->number() < kEnvelope) last = std::max(last, field->number());
        out << "    {" << (field->number() << 3 | (field->is_packed() ? 2 : names.wire)) << ", offsetof(" << name
            << ", " << field->name() << "), Kind::" << kind << ", " << (key ? key->index() : 0) << ", "
            << DefaultOf(field) << ", " << (field->is_packed() ? "true" : "false") << ", "
            << (field->message_type() ? "&" + Qualified(field->message_type()) + "::Info" : "nullptr") << ", "
            << (field->enum_type() ? "&" + Qualified(field->enum_type()) + "Names" : "nullptr") << ", \""
            << field->name() << "\"},\n";
    }
    if (type->field_count()) out << "};\n";
    if (type->field_count() > 255) Fail(name + ": more than 255 fields");
    std::vector<int> byNumber(static_cast<size_t>(last) + 1);
    for (int i = 0; i < type->field_count(); ++i) {
        const int number = type->field(i)->number();
        if (number < kEnvelope) byNumber[static_cast<size_t>(number)] = i + 1;
    }
    out << "const uint8_t " << name << "ByNumber[] = {";
    for (const int index : byNumber) out << index << ",";
    const auto& options = type->options();
    const string base = options.GetExtension(schema::base);
    const bool poly = options.GetExtension(schema::poly);
    out << "};\n"
        << "const ClassInfo " << name << "::Info = {\"" << name << "\", "
        << (type->field_count() ? name + "Fields" : "nullptr") << ", " << type->field_count() << ", " << name
        << "ByNumber, " << last + 1 << ", " << (poly ? "nullptr" : "[]() -> Message* { return new " + name + "; }")
        << ", " << (base.empty() ? "nullptr" : "&" + base + "::Info") << ", " << options.GetExtension(schema::type)
        << ", " << (poly ? "true" : "false") << "};\n\n";
    return out.str();
}

string EnumDefinition(const EnumDescriptor* type) {
    std::ostringstream out;
    out << "enum class " << type->name() << " : int32_t {" << Comment(type) << "\n";
    for (int i = 0; i < type->value_count(); ++i) {
        string member = type->value(i)->name();
        const string prefix = type->name() + "_";  // the notation wants them unique in their package
        if (member.rfind(prefix, 0) != 0) Fail(member + " needs the prefix " + prefix);
        member = member.substr(prefix.size());
        out << "    " << member << " = " << type->value(i)->number() << "," << Comment(type->value(i)) << "\n";
    }
    out << "};\n\n";
    return out.str();
}
string EnumTable(const EnumDescriptor* type) {
    std::ostringstream out;
    out << "constexpr EnumInfo::Value " << type->name() << "Values[] = {\n";
    for (int i = 0; i < type->value_count(); ++i) {
        out << "    {\"" << type->value(i)->name().substr(type->name().size() + 1) << "\", " << type->value(i)->number()
            << "},\n";
    }
    out << "};\nconst EnumInfo " << type->name() << "Names = {\"" << type->name() << "\", " << type->name()
        << "Values, " << type->value_count() << "};\n\n";
    return out.str();
}

// A file is written only when its text differs, so that nothing is compiled without need.
void Write(const string& path, const string& text) {
    std::ifstream old(path);
    if (old && (std::ostringstream() << old.rdbuf()).str() == text) return;
    std::ofstream file(path);
    file << text;
    if (!file.flush()) Fail("cannot write " + path);
}

class Generator {
public:
    explicit Generator(string folder) : folder(std::move(folder)) {}

    void AddFile(const FileDescriptor* file) {
        std::ostringstream header, source;
        std::set<string> includes;  // the source needs the whole classes, the header only those it builds on
        std::set<string> bases, handWritten;
        const string stem = Stem(file), space = Namespace(file);
        for (int i = 0; i < file->enum_type_count(); ++i) {
            header << EnumDefinition(file->enum_type(i));
            source << EnumTable(file->enum_type(i));
            const string& name = file->enum_type(i)->name();
            forward[space].insert("enum class " + name + " : int32_t;  // schema/" + stem + ".h");
            enums[name] = file->enum_type(i);
            names[space].insert("extern const protobuf::EnumInfo " + name +
                                "Names;\ninline const protobuf::EnumInfo& EnumOf(" + name + ") { return " + name +
                                "Names; }");
        }
        for (int i = 0; i < file->message_type_count(); ++i) {
            const Descriptor* type = file->message_type(i);
            const string code = type->options().GetExtension(schema::code);
            forward[space].insert("class " + type->name() + ";  // schema/" + stem + ".h");
            all.push_back(type);
            fileOf[type->name()] = stem;
            AddCommand(type);
            const string base = type->options().GetExtension(schema::base);
            if (!base.empty() && !fileOf.count(base)) Fail(type->full_name() + ": there is no " + base + " before it");
            if (!base.empty() && fileOf[base] != stem) bases.insert(fileOf[base]);
            if (code.empty()) {
                header << "class " << type->name() << " : public " << (base.empty() ? "protobuf::Message" : base)
                       << " {" << Comment(type) << "\npublic:\n"
                       << Members(type) << "};\n\n";
            } else {
                Write(folder + "/" + type->name() + ".fields.inc", Members(type));
                // In the place of the class: others here may build on it, or it on them.
                if (handWritten.insert(code).second) {
                    header << "}\n#include \"" << code << "\"\nnamespace " << space << " {\n\n";
                }
            }
            source << FieldTable(type);
            for (int k = 0; k < type->field_count(); ++k) {
                const FieldDescriptor* field = type->field(k);
                if (field->message_type()) includes.insert("schema/" + Stem(field->message_type()->file()) + ".h");
            }
        }
        std::ostringstream top;
        top << "// Generated from " << file->name() << ".\n#pragma once\n\n#include \"codec/Containers.h\"\n"
            << "#include \"codec/Descriptor.h\"\n#include \"schema/forward.h\"\n";
        for (const string& base : bases) top << "#include \"schema/" << base << ".h\"\n";
        top << "\nnamespace " << space << " {\n\n" << header.str() << "}  // namespace " << space << "\n";
        Write(folder + "/" + stem + ".h", top.str());

        std::ostringstream whole;
        whole << "// Generated from " << file->name() << ".\n#include \"schema/" << stem << ".h\"\n\n";
        for (const string& include : includes) whole << "#include \"" << include << "\"\n";
        whole << "\n#pragma GCC diagnostic ignored \"-Winvalid-offsetof\"\n\nnamespace " << space
              << " {\nusing namespace protobuf;\n\n"
              << source.str() << "}  // namespace " << space << "\n";
        Write(folder + "/" + stem + ".cpp", whole.str());
    }

    void Finish() {
        CheckNumbers();
        std::ostringstream out;
        out << "// Generated. Every message and enumeration, declared; game code uses the names without their "
               "namespace.\n"
            << "#pragma once\n\n#include <cstdint>\n\nnamespace protobuf {\nstruct EnumInfo;\n}\n";
        for (const auto& [space, declarations] : forward) {
            out << "\nnamespace " << space << " {\n";
            for (const string& declaration : declarations) out << declaration << "\n";
            for (const string& declaration : names[space]) out << declaration << "\n";
            out << "}  // namespace " << space << "\nusing namespace " << space << ";\n";
        }
        Write(folder + "/forward.h", out.str());

        std::ostringstream registry;
        std::set<string> headers;
        for (const Descriptor* type : all) headers.insert(Stem(type->file()));
        registry << "// Generated. All classes.\n#include \"codec/Codec.h\"\n#include \"codec/Registry.h\"\n";
        for (const string& header : headers) registry << "#include \"schema/" << header << ".h\"\n";
        registry << "\nnamespace protobuf {\n\nconst std::vector<const ClassInfo*>& AllClasses() {\n"
                 << "    static const std::vector<const ClassInfo*> all = {\n";
        for (const Descriptor* type : all) registry << "        &" << Qualified(type) << "::Info,\n";
        registry
            << "    };\n    return all;\n}\n\nvoid RegisterPolymorphicMessages() {\n"
            << "    for (const ClassInfo* type : AllClasses()) {\n"
            << "        if (type->base) PolymorphismRegistry::Register(*type);\n    }\n}\n\n}  // namespace protobuf\n";
        Write(folder + "/registry.cpp", registry.str());
        WriteCommands();
    }

private:
    struct Command {
        const Descriptor* message;
        string name, answer, kind;  // the answer's class: none for an audit
        const char* kinds;
    };
    // Stored messages tell by it which member of the family they are.
    void CheckNumbers() const {
        std::map<string, std::multimap<int, string>> families;
        for (const Descriptor* type : all) {
            const auto& options = type->options();
            const string base = options.GetExtension(schema::base);
            if (!base.empty()) families[base].insert({options.GetExtension(schema::type), type->name()});
        }
        for (const auto& [base, members] : families) {
            const auto sameNumber = [](const auto& one, const auto& next) { return one.first == next.first; };
            const auto twice = std::adjacent_find(members.begin(), members.end(), sameNumber);
            if (twice == members.end()) continue;
            Fail(twice->second + " and " + std::next(twice)->second + " both have number " +
                 std::to_string(twice->first) + "; the next free one is " +
                 std::to_string(members.rbegin()->first + 1));
        }
    }
    void AddCommand(const Descriptor* type) {
        const auto& options = type->options();
        const string request = options.GetExtension(schema::request), audit = options.GetExtension(schema::audit);
        string name = options.GetExtension(schema::command);
        if (!request.empty()) {
            if (type->name().rfind("Req", 0) != 0) Fail(type->name() + " is a request: it needs the prefix Req");
            if (name.empty()) name = request + "Command";
            commands.push_back({type, name, "Resp" + type->name().substr(3), request, "GameRequestType"});
        } else if (!audit.empty()) {
            if (name.empty()) name = type->name() + "Change";
            commands.push_back({type, name, "", audit, "GameAuditChangeType"});
        }
    }
    void WriteCommands() {
        std::ostringstream aliases, changes;
        std::set<string> headers;
        for (const Command& command : commands) {
            const string& message = command.message->name();
            const EnumDescriptor* kinds = enums[command.kinds];
            if (!kinds || !kinds->FindValueByName(kinds->name() + "_" + command.kind)) {
                Fail(message + ": there is no " + command.kinds + " " + command.kind);
            }
            headers.insert(Stem(kinds->file()));
            const bool isAudit = command.answer.empty();
            if (!isAudit && !fileOf.count(command.answer))
                Fail(message + ": its answer " + command.answer + " is missing");
            aliases << "using " << command.name << " = " << (isAudit ? "AuditChange<" : "GameServiceCommand<")
                    << message << (isAudit ? "" : ", " + command.answer) << ", " << command.kinds
                    << "::" << command.kind << ">;\n";
            if (isAudit) changes << (changes.tellp() ? ",\n    " : "\n    ") << command.name;
        }
        std::ostringstream out;
        out << "// Generated. Which messages belong together. Who uses a command includes net/BackEndServiceCommand.h "
               "and "
               "its messages,\n// who queues a change net/AuditChange.h and its audit.\n#pragma once\n\n";
        for (const string& header : headers) out << "#include \"schema/" << header << ".h\"\n";
        out << "\ntemplate <class Req, class Resp, GameRequestType Type>\nclass GameServiceCommand;\n"
            << "template <class Audit, GameAuditChangeType Type>\nclass AuditChange;\n\n"
            << aliases.str() << "\ntemplate <class... Change>\nstruct AuditChangeList {};\n"
            << "using AllAuditChanges = AuditChangeList<" << changes.str() << ">;\n";
        Write(folder + "/commands.h", out.str());
    }

    string folder;
    std::map<string, std::set<string>> forward, names;
    std::map<string, string> fileOf;  // class -> its file
    std::map<string, const EnumDescriptor*> enums;
    std::vector<const Descriptor*> all;
    std::vector<Command> commands;
};

void Run(const string& schemaFile, const string& folder) {
    pb::FileDescriptorSet files;
    std::ifstream in(schemaFile, std::ios::binary);
    if (!files.ParseFromIstream(&in)) Fail("cannot read " + schemaFile);
    pb::DescriptorPool pool(pb::DescriptorPool::generated_pool());
    Generator generator(folder);
    for (const auto& file : files.file()) {
        if (file.name().rfind("google/", 0) == 0 || file.name() == "options.proto") continue;
        const FileDescriptor* built = pool.BuildFile(file);
        if (!built) Fail("cannot understand " + file.name());
        generator.AddFile(built);
    }
    generator.Finish();
}

}  // namespace

int main(int argc, char** argv) {
    try {
        if (argc != 3) Fail("msggen SCHEMA_SET OUT_FOLDER");
        Run(argv[1], argv[2]);
        return 0;
    } catch (const std::exception& error) {
        std::cerr << "msggen: " << error.what() << "\n";
        return 1;
    }
}
