#include "Source.h"

#include <algorithm>
#include <charconv>
#include <limits>
#include <set>
#include <sstream>

#include "../ReadFile.h"
#include "codec/Codec.h"
#include "codec/Registry.h"
#include "engine/core/Nearest.h"

using namespace protobuf;

int LineOf(const std::string& text, size_t at) {
    return 1 + static_cast<int>(std::count(text.begin(), text.begin() + static_cast<std::ptrdiff_t>(at), '\n'));
}

namespace {

Json InFull(const ClassInfo& type, const Json& written);
Json InFull(const FieldInfo& field, const Json& written);

void Need(bool fits, const std::string& what) {
    if (!fits) throw std::runtime_error("should be " + what);
}

void NeedNumber(const Json& written, bool whole) {
    Need(written.is_number(), "a number, not " + written.dump());
    Need(!whole || written.is_number_integer(), "a whole number, not " + written.dump());
}
void NeedName(const EnumInfo& names, const std::string& name) {
    if (NumberOf(names, name)) return;
    std::vector<std::string> known;
    for (int i = 0; i < names.count; ++i) known.emplace_back(names.values[i].name);
    throw std::runtime_error("should be a " + std::string(names.name) + ", not " + name + Nearest(name, known));
}

Json Element(const FieldInfo& list, const std::string& name, const Json& value) {
    const ClassInfo& type = *list.element;
    const FieldInfo& key = type.fields[list.keyIndex];
    Json keyValue = name;
    if (key.names) NeedName(*key.names, name);
    if (key.kind != Kind::Text && !key.names)
        At(std::string(key.name) + " of a " + type.name, [&] { keyValue = WholeIn(name); });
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

Json InFull(const FieldInfo& field, const Json& written) {
    switch (field.kind) {
        case Kind::Message:
            return OneInFull(field, written);
        case Kind::Messages:
        case Kind::TableByText:
        case Kind::TableByNumber: {
            Need(written.is_structured(), "a list, not " + written.dump());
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
                NeedName(*field.names, written);
                return written;
            }
            NeedNumber(written, field.kind != Kind::Float && field.kind != Kind::Double);
            if (field.kind < Kind::Int64) {
                constexpr int64_t kMost = std::numeric_limits<int32_t>::max();
                Need(written.get<int64_t>() <= kMost, "a number up to " + std::to_string(kMost));
            }
            return written;
    }
}

Json InFull(const ClassInfo& type, const Json& written) {
    if (!written.is_object()) throw std::runtime_error(std::string("should be a ") + type.name + ", {...}");
    if (type.polymorphic) {
        const ClassInfo& kind = KindOf(type, written);
        return {{"@" + std::string(kind.name), InFull(kind, written.front())}};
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

// ---- Mistakes in the notation: the line shows most of it

namespace {

constexpr std::pair<std::string_view, std::string_view> kMeanings[] = {
    {"ill-formed UTF-8", "the file is not saved as UTF-8: let your editor do so"},
    {"(LF) must be escaped", "a quotation mark is missing in this line"},
    {"must be escaped", "write \\t for a tab in a text, \\n for a new line"},
    {"after backslash", "write \\\\ for a backslash, \\\" for a quotation mark in a text"},
    {"expected end of input", "a bracket too many, here or further up"},
    {"unexpected '}'; expected ']'", "a ] is missing before this"},
    {"unexpected ']'; expected '}'", "a } is missing before this"},
    {"unexpected '}'", "a comma too many before this bracket"},
    {"unexpected ']'", "a comma too many before this bracket"},
    {"; expected ':'", "a colon is missing, or a quotation mark before it"},
    {"; expected string literal", "a name in straight quotation marks should follow; a number has a point, 0.5"},
    {"; expected '}'", "a comma is missing before this, or it is no value"},
    {"; expected ']'", "a comma is missing before this, or it is no value"},
    {"comment", "a remark begins with //"},
    {"", "should be a number, true, false or a text in straight quotation marks, \"text\""},
};

// The line of the bracket that is not closed: as lines are indented, what closes one stands no further left.
int UnclosedLine(const std::string& text) {
    struct Open {
        int line;
        size_t indent;
    };
    std::vector<Open> open;
    int line = 0;
    std::istringstream lines(text);
    for (std::string row; std::getline(lines, row);) {
        ++line;
        const size_t indent = row.find_first_not_of(" \t");
        bool inText = false;
        for (size_t at = 0; at < row.size(); ++at) {
            const char c = row[at];
            if (inText && c == '\\') ++at;
            if (c == '"') inText = !inText;
            if (inText) continue;
            if (row.compare(at, 2, "//") == 0) break;
            if (c == '{' || c == '[') open.push_back({line, indent});
            if ((c != '}' && c != ']') || open.empty()) continue;
            if (at == indent && indent < open.back().indent) return open.back().line;
            open.pop_back();
        }
    }
    return open.empty() ? line : open.back().line;
}

// "pets.json:6: what is wrong", and the line up to there.
std::string Explain(const fs::path& path, const std::string& text, const Json::parse_error& error) {
    const std::string said = error.what();
    if (text.find_first_not_of(" \t\r\n") == text.npos) return path.string() + ": the file is empty";
    if (said.find("unexpected end of input") != said.npos)
        return path.string() + ":" + std::to_string(UnclosedLine(text)) + ": a bracket of this line is not closed";
    const auto meaning =
        std::ranges::find_if(kMeanings, [&](const auto& known) { return said.find(known.first) != said.npos; });
    constexpr size_t kShown = 70;
    const size_t end = std::min(error.byte, text.size()), line = text.rfind('\n', end - std::min<size_t>(end, 2)) + 1;
    std::string_view before = std::string_view(text).substr(line, end - line);
    before.remove_prefix(before.size() - std::min(before.size(), kShown));
    before.remove_prefix(std::min(before.find_first_not_of(" \t"), before.size()));
    return path.string() + ":" + std::to_string(LineOf(text, line)) + ": " + std::string(meaning->second) + "\n    " +
           std::string(before.substr(0, before.find('\n'))) + " <-- here";
}

}  // namespace

std::string Said(const std::exception& error) {
    const std::string said = error.what();
    const auto* json = dynamic_cast<const Json::exception*>(&error);
    if (!json) return said;
    const size_t begin = said.find('\''), end = said.rfind('\'');
    if (begin < end) return "lacks " + said.substr(begin + 1, end - begin - 1);          // key '...' not found
    if (said.find("array index") != said.npos) return "needs more in one of its lists";  // which ends before that
    const size_t expected = said.find("type must be "), found = said.find(", but is ");
    if (found == said.npos) return said.substr(said.find("] ") + 2);
    const auto inWords = [](const std::string& type) { return type == "string" ? "text" : type; };
    return "should be a " + inWords(said.substr(expected + 13, found - expected - 13)) + ", not a " +
           inWords(said.substr(found + 9));
}

Json ReadJson(const fs::path& path) {
    if (path.extension() != ".json") throw std::runtime_error(path.string() + " is no .json file: rename or remove it");
    if (!fs::exists(path)) {
        std::vector<std::string> others;
        for (const fs::path& other : Sorted(path.parent_path())) others.push_back(other.filename().string());
        throw std::runtime_error(path.string() + " is missing" + Nearest(path.filename().string(), others));
    }
    const std::string text = ReadFile(path);
    std::vector<std::set<std::string>> names;  // in the objects around: of two alike the last would win unseen
    const auto hear = [&](int, Json::parse_event_t event, const Json& name) {
        if (event == Json::parse_event_t::object_start) names.emplace_back();
        if (event == Json::parse_event_t::object_end) names.pop_back();
        if (event == Json::parse_event_t::key && !names.back().insert(name.get<std::string>()).second) {
            throw std::runtime_error(path.string() + ": " + name.get<std::string>() + " stands there twice");
        }
        return true;
    };
    try {
        return Json::parse(text, hear, true, true);
    } catch (const Json::parse_error& error) {
        throw std::runtime_error(Explain(path, text, error));
    }
}

int64_t Whole(const Json& number) {
    NeedNumber(number, true);
    return number.get<int64_t>();
}

int AboveZero(const Json& number) {
    Need(Whole(number) > 0, "above 0");
    return number;
}

int WholeIn(std::string_view text) {
    int number = 0;
    const char* end = text.data() + text.size();
    const auto read = std::from_chars(text.data(), end, number);
    Need(read.ptr == end && read.ec == std::errc(), "a whole number, not \"" + std::string(text) + "\"");
    return number;
}

void NeedOnly(const Json& written, std::initializer_list<std::string> known) {
    for (const auto& [name, value] : written.items()) {
        if (std::ranges::find(known, name) != known.end()) continue;
        throw std::runtime_error(name + " is read by nobody" + Nearest(name, known));
    }
}

const FieldInfo& FieldOf(const ClassInfo& type, const std::string& name) {
    std::vector<std::string> known;
    for (const ClassInfo* current = &type; current; current = current->base) {
        for (int i = 0; i < current->count; ++i) {
            if (current->fields[i].name == name) return current->fields[i];
            known.emplace_back(current->fields[i].name);
        }
    }
    throw std::runtime_error(std::string(type.name) + " has no field " + name + Nearest(name, known));
}

const ClassInfo& KindOf(const ClassInfo& family, const Json& written) {
    std::string name = written.is_object() && !written.empty() ? written.begin().key() : "";
    std::vector<std::string> known;
    for (const ClassInfo* type : AllClasses()) {
        if (type->base != &family) continue;
        known.push_back("@" + std::string(type->name));
        if (known.back() == name) return *type;
    }
    throw std::runtime_error("should begin with the kind of " + std::string(family.name) + ", {\"@...\": {...}}" +
                             Nearest(name, known));
}

static void Merge(Message& message, const Json& full) {
    try {
        MergeFromJson(message, full.dump());
    } catch (const ParseError& error) {
        const std::string text = error.what();  // its line is that of the text made above
        throw std::runtime_error(text.substr(0, text.rfind(" (line")) + " in " + full.dump().substr(0, 100));
    }
}

void Fill(Message& message, const Json& written) {
    Merge(message, InFull(message.GetClass(), written));
}

void FillEntry(Message& message, const std::string& list, const std::string& name, const Json& entry) {
    Merge(message, {{list, Json::array({Element(FieldOf(message.GetClass(), list), name, entry)})}});
}
