#include "Source.h"

#include <charconv>
#include <fstream>
#include <set>

#include "codec/Codec.h"

using namespace protobuf;

namespace {

const FieldInfo& FieldOf(const ClassInfo& type, const std::string& name) {
    for (const ClassInfo* current = &type; current; current = current->base) {
        for (int i = 0; i < current->count; ++i) {
            if (current->fields[i].name == name) return current->fields[i];
        }
    }
    throw std::runtime_error(std::string(type.name) + " has no field " + name);
}

Json InFull(const ClassInfo& type, const Json& written);
Json InFull(const FieldInfo& field, const Json& written);

Json Element(const FieldInfo& list, const std::string& name, const Json& value) {
    const ClassInfo& type = *list.element;
    const FieldInfo& key = type.fields[list.keyIndex];
    Json keyValue = name;
    if (key.kind != Kind::Text && !key.names) {
        int64_t number = 0;
        const char* end = name.data() + name.size();
        if (std::from_chars(name.data(), end, number).ptr != end)
            throw std::runtime_error("\"" + name + "\" should be a number: the " + key.name + " of a " + type.name);
        keyValue = number;
    }
    if (!value.is_object()) {
        const FieldInfo& second = type.fields[list.keyIndex == 0 ? 1 : 0];
        return {{key.name, keyValue}, {second.name, InFull(second, value)}};
    }
    Json element = InFull(type, value);
    (type.polymorphic ? element.front() : element)[key.name] = keyValue;
    return element;
}

// {"Premium": 30} is an amount unless the message has a field of that name.
Json OneInFull(const FieldInfo& field, const Json& written) {
    const ClassInfo& type = *field.element;
    const bool isPair = written.is_object() && written.size() == 1 && !written.front().is_object() &&
                        type.fields[0].kind <= Kind::Text &&  // not of a Schedule, which begins with a list
                        std::none_of(type.fields, type.fields + type.count,
                                     [&](const FieldInfo& known) { return known.name == written.begin().key(); });
    return isPair ? Element(field, written.begin().key(), written.front()) : InFull(type, written);
}

void Need(bool fits, const std::string& what) {
    if (!fits) throw std::runtime_error("should be " + what);
}

void NeedNumber(const Json& written, bool whole) {
    Need(written.is_number(), "a number");
    Need(!whole || written.is_number_integer(), "a whole number, not " + written.dump());
}

Json InFull(const FieldInfo& field, const Json& written) {
    switch (field.kind) {
        case Kind::Message:
            return OneInFull(field, written);
        case Kind::Messages:
        case Kind::TableByText:
        case Kind::TableByNumber: {
            Need(written.is_structured(), "a list");
            Json all = Json::array();
            ForEach(written, [&](const std::string& name, const Json& value) {
                all.push_back(written.is_object() ? Element(field, name, value) : OneInFull(field, value));
            });
            return all;
        }
        case Kind::Bool:
            Need(written.is_boolean(), "true or false");
            return written;
        case Kind::Text:
            Need(written.is_string(), "a text");
            return written;
        case Kind::Bools:
        case Kind::Int32s:
        case Kind::Int64s:
        case Kind::Texts:
            Need(written.is_array(), "a list, [...]");
            if (!field.names && (field.kind == Kind::Int32s || field.kind == Kind::Int64s)) {
                for (const Json& number : written) NeedNumber(number, true);
            }
            return written;
        case Kind::Bytes:
            return written;
        default:
            if (field.names && written.is_string()) {
                const std::string name = written;
                Need(NumberOf(*field.names, name).has_value(), "a " + std::string(field.names->name) + ", not " + name);
            } else {
                NeedNumber(written, field.kind != Kind::Float && field.kind != Kind::Double);
            }
            return written;
    }
}

Json InFull(const ClassInfo& type, const Json& written) {
    if (!written.is_object()) throw std::runtime_error(std::string("should be a ") + type.name + ", {...}");
    if (type.polymorphic) {
        const std::string member = written.empty() ? "" : written.begin().key();
        const ClassInfo* found = member.starts_with('@') ? PolymorphismRegistry::Find(type, member.substr(1)) : nullptr;
        if (!found)
            throw std::runtime_error("begins with the kind of " + std::string(type.name) + ", {\"@...\": {...}}");
        return {{member, InFull(*found, written.front())}};
    }
    Json full = Json::object();
    ForEach(written,
            [&](const std::string& name, const Json& value) { full[name] = InFull(FieldOf(type, name), value); });
    return full;
}

}  // namespace

std::vector<fs::path> Sorted(const fs::path& folder) {
    std::vector<fs::path> files;
    for (const auto& entry : fs::directory_iterator(folder)) {
        const std::string name = entry.path().filename().string();
        if (!name.starts_with('.') && !name.starts_with('#') && !name.ends_with('~')) files.push_back(entry.path());
    }
    std::sort(files.begin(), files.end());
    return files;
}

// What was done wrong, where the parser says only what it did not expect.
static std::string Explain(const std::string& said) {
    const auto has = [&](std::string_view words) { return said.find(words) != said.npos; };
    const size_t line = said.find("line ");
    const std::string place = line == said.npos ? "" : said.substr(line, said.find(':', line) + 2 - line);
    if (has("unexpected end of input")) return place + "a bracket is not closed, or the file is empty";
    if (has("U+000A (LF) must be escaped")) return place + "a quotation mark is missing in the line above";
    if (has("invalid literal") && (has("\xE2") || has("''")))
        return place + "write straight double quotation marks, \"";
    if (has("literal; expected '}'") || has("literal; expected ']'")) return place + "a comma is missing before this";
    if (has("unexpected '}'") || has("unexpected ']'")) return place + "a comma too many before this bracket";
    return said;
}

Json ReadJson(const fs::path& path) {
    if (path.extension() != ".json") throw std::runtime_error(path.string() + " is no .json file: rename or remove it");
    std::ifstream file(path, std::ios::binary);
    if (!file) throw std::runtime_error("cannot read " + path.string());
    std::vector<std::set<std::string>> names;  // of the objects around: the last of two would win unseen
    const auto hear = [&](int, Json::parse_event_t event, const Json& name) {
        if (event == Json::parse_event_t::object_start) names.emplace_back();
        if (event == Json::parse_event_t::object_end) names.pop_back();
        if (event == Json::parse_event_t::key && !names.back().insert(name.get<std::string>()).second) {
            throw std::runtime_error(path.string() + ": " + name.get<std::string>() + " stands there twice");
        }
        return true;
    };
    try {
        return Json::parse(file, hear, true, true);
    } catch (const Json::exception& error) {
        throw std::runtime_error(path.string() + ": " + Explain(error.what()));
    }
}

int64_t Whole(const Json& number) {
    NeedNumber(number, true);
    return number.get<int64_t>();
}

void Fill(Message& message, const Json& written) {
    try {
        MergeFromJson(message, InFull(message.GetClass(), written).dump());
    } catch (const ParseError& error) {
        const std::string text = error.what();  // its line is that of the text made above
        throw std::runtime_error(text.substr(0, text.rfind(" (line")) + " in " + written.dump().substr(0, 100));
    }
}
