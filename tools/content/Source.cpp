#include "Source.h"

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
    if (key.kind != Kind::Text && !key.names) keyValue = std::stoll(name);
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
                        std::none_of(type.fields, type.fields + type.count,
                                     [&](const FieldInfo& known) { return known.name == written.begin().key(); });
    return isPair ? Element(field, written.begin().key(), written.front()) : InFull(type, written);
}

void Need(bool fits, const std::string& what) {
    if (!fits) throw std::runtime_error("should be " + what);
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
            return written;
        case Kind::Bytes:
            return written;
        default:
            if (field.names && written.is_string()) {
                const std::string name = written;
                Need(NumberOf(*field.names, name).has_value(), "a " + std::string(field.names->name) + ", not " + name);
            } else {
                Need(written.is_number(), "a number");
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
    for (const auto& entry : fs::directory_iterator(folder)) files.push_back(entry.path());
    std::sort(files.begin(), files.end());
    return files;
}

Json ReadJson(const fs::path& path) {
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
        throw std::runtime_error(path.string() + ": " + error.what());
    }
}

void Fill(Message& message, const Json& written) {
    try {
        MergeFromJson(message, InFull(message.GetClass(), written).dump());
    } catch (const ParseError& error) {
        const std::string text = error.what();  // its line is that of the text made above
        throw std::runtime_error(text.substr(0, text.rfind(" (line")) + " in " + written.dump().substr(0, 100));
    }
}
