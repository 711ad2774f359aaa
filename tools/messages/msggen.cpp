// msggen SCHEMA_SET OUT_FOLDER
// From protoc's description of all .proto files: for each NAME.h, NAME.cpp and forward/NAME.h, which only declares;
// CLASS.fields.inc for the classes that are written by hand; registry.cpp, which lists all classes, and all_audits.h.
#include <google/protobuf/descriptor.h>
#include <google/protobuf/descriptor.pb.h>

#include <filesystem>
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
    out << "\n    ~" << name << "() override;\n"
        << "    static const protobuf::ClassInfo Info;\n"
        << "    const protobuf::ClassInfo& GetClass() const override { return Info; }\n"
        << "    protobuf::Shared<" << name << "> Clone() const;\n";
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
        << name << "::~" << name << "() = default;\n"
        << "Shared<" << name << "> " << name << "::Clone() const { return Shared<" << name
        << ">(AnyShared(CloneMessage())); }\n"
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
        << "Values, " << type->value_count() << "};\nconst EnumInfo& EnumOf(" << type->name() << ") { return "
        << type->name() << "Names; }\n\n";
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

// What forward/NAME.h declares: the classes of its own file, and from others just those that its fields name. So a new
// class elsewhere changes nothing here, and nobody is compiled anew who does not use it.
class Declarations {
public:
    explicit Declarations(const FileDescriptor* file) : file(file) {}

    void Add(const Descriptor* type) {
        const string place = type->file() == file ? "" : "  // schema/" + Stem(type->file()) + ".h";
        lines[Namespace(type->file())].insert("class " + type->name() + ";" + place);
    }
    void Add(const EnumDescriptor* type) {
        const string& name = type->name();
        lines[Namespace(type->file())].insert("enum class " + name + " : int32_t;\nextern const protobuf::EnumInfo " +
                                              name + "Names;\nconst protobuf::EnumInfo& EnumOf(" + name + ");");
    }
    void AddFieldsOf(const Descriptor* type) {
        for (int i = 0; i < type->field_count(); ++i) {
            if (const Descriptor* message = type->field(i)->message_type()) Add(message);
            if (const EnumDescriptor* names = type->field(i)->enum_type()) Add(names);
            const FieldDescriptor* key = KeyOf(type->field(i));
            if (key && key->enum_type()) Add(key->enum_type());
        }
    }
    string Text() const {
        std::ostringstream out;
        for (const auto& [space, declarations] : lines) {
            out << "\nnamespace " << space << " {\n";
            for (const string& declaration : declarations) out << declaration << "\n";
            out << "}\nusing namespace " << space << ";\n";
        }
        return out.str();
    }

private:
    const FileDescriptor* file;
    std::map<string, std::set<string>> lines;  // by namespace
};

class Generator {
public:
    Generator(string folder, const std::vector<const FileDescriptor*>& files) : folder(std::move(folder)) {
        for (const FileDescriptor* file : files) {
            for (int i = 0; i < file->enum_type_count(); ++i) enums[file->enum_type(i)->name()] = file->enum_type(i);
            for (int i = 0; i < file->message_type_count(); ++i) {
                messages[file->message_type(i)->name()] = file->message_type(i);
            }
        }
        for (const FileDescriptor* file : files) AddFile(file);
        CheckNumbers();
        WriteRegistry();
        WriteAllAudits();
    }

private:
    void AddFile(const FileDescriptor* file) {
        std::ostringstream header, source;
        std::set<string> includes;  // the source needs the whole classes, the header only those it builds on
        std::set<string> bases, handWritten;
        Declarations declared(file);
        std::map<string, string> commands;  // template -> what it makes of requests or audits here
        const string stem = Stem(file), space = Namespace(file);
        for (int i = 0; i < file->enum_type_count(); ++i) {
            header << EnumDefinition(file->enum_type(i));
            source << EnumTable(file->enum_type(i));
            declared.Add(file->enum_type(i));
        }
        for (int i = 0; i < file->message_type_count(); ++i) {
            const Descriptor* type = file->message_type(i);
            const string code = type->options().GetExtension(schema::code);
            declared.Add(type);
            declared.AddFieldsOf(type);
            all.push_back(type);
            fileOf[type->name()] = stem;
            AddCommand(type, declared, commands);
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
            << "#include \"codec/Descriptor.h\"\n#include \"schema/forward/" << stem << ".h\"\n";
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

        std::ostringstream forward;
        forward << "// Generated from " << file->name()
                << ": its classes and those of its fields, declared. Game code uses "
                << "the names without\n// their namespace.\n#pragma once\n\n#include <cstdint>\n\n"
                << "namespace protobuf {\nstruct EnumInfo;\n}\n"
                << declared.Text();
        for (const auto& [base, made] : commands) forward << "\n" << base << ";\n" << made;
        Write(folder + "/forward/" + stem + ".h", forward.str());
    }

    void WriteRegistry() {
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
    }
    // Members of a family need different numbers: stored messages tell by theirs which member they are.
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
    // The name of what brings a request or an audit to the server. Who uses it includes net/BackEndServiceCommand.h or
    // net/AuditChange.h, and its messages.
    void AddCommand(const Descriptor* type, Declarations& declared, std::map<string, string>& commands) {
        const auto& options = type->options();
        const string request = options.GetExtension(schema::request), audit = options.GetExtension(schema::audit);
        if (request.empty() && audit.empty()) return;
        const string& message = type->name();
        const string kinds = request.empty() ? "GameAuditChangeType" : "GameRequestType", kind = request + audit;
        const EnumDescriptor* names = enums[kinds];
        const auto* number = names ? names->FindValueByName(kinds + "_" + kind) : nullptr;
        if (!number) Fail(message + ": there is no " + kinds + " " + kind);
        declared.Add(names);
        string name = options.GetExtension(schema::command), base, arguments = message;
        if (request.empty()) {
            if (name.empty()) name = message + "Change";
            base = "template <class Audit, GameAuditChangeType Type>\nclass AuditChange";
            audits.emplace_back(Stem(type->file()), name);
        } else {
            if (message.rfind("Req", 0) != 0) Fail(message + " is a request: it needs the prefix Req");
            if (name.empty()) name = request + "Command";
            base = "template <class Req, class Resp, GameRequestType Type>\nclass GameServiceCommand";
            const string answer = "Resp" + message.substr(3);
            if (!messages.count(answer)) Fail(message + ": its answer " + answer + " is missing");
            declared.Add(messages[answer]);
            arguments += ", " + answer;
        }
        commands[base] += "using " + name + " = " + base.substr(base.rfind(' ') + 1) + "<" + arguments + ", " + kinds +
                          "{" + std::to_string(number->number()) + "}>;  // " + kind + "\n";
    }
    void WriteAllAudits() const {
        std::set<string> headers;
        string changes;
        for (const auto& [file, change] : audits) {
            headers.insert(file);
            changes += (changes.empty() ? "\n    " : ",\n    ") + change;
        }
        std::ostringstream out;
        out << "// Generated. For who must know every kind of audit.\n#pragma once\n\n";
        for (const string& header : headers) out << "#include \"schema/forward/" << header << ".h\"\n";
        out << "\ntemplate <class... Change>\nstruct AuditChangeList {};\nusing AllAuditChanges = AuditChangeList<"
            << changes << ">;\n";
        Write(folder + "/all_audits.h", out.str());
    }

    string folder;
    std::map<string, const EnumDescriptor*> enums;
    std::map<string, const Descriptor*> messages;
    std::map<string, string> fileOf;  // class -> its file, for those that have been written
    std::vector<const Descriptor*> all;
    std::vector<std::pair<string, string>> audits;  // the file and its change
};

void Run(const string& schemaFile, const string& folder) {
    pb::FileDescriptorSet files;
    std::ifstream in(schemaFile, std::ios::binary);
    if (!files.ParseFromIstream(&in)) Fail("cannot read " + schemaFile);
    pb::DescriptorPool pool(pb::DescriptorPool::generated_pool());
    std::vector<const FileDescriptor*> all;
    for (const auto& file : files.file()) {
        if (file.name().rfind("google/", 0) == 0 || file.name() == "options.proto") continue;
        const FileDescriptor* built = pool.BuildFile(file);
        if (!built) Fail("cannot understand " + file.name());
        all.push_back(built);
    }
    std::filesystem::create_directories(folder + "/forward");
    Generator(folder, all);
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
