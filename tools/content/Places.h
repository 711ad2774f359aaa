// Where somebody has to look to mend a mistake: file and line. Some rows of the configuration are written as they are,
// others are made of what a subject of economy/ says.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "Source.h"
#include "codec/Fields.h"
#include "schema/config.h"

struct Place {
    std::string file;  // "economy/pets.json"
    int line = 0;      // 0: nobody knows

    std::string ToString() const { return file + (line ? ":" + std::to_string(line) : ""); }
    auto operator<=>(const Place&) const = default;
};

class Places {
public:
    explicit Places(const fs::path& content) : content(content) {}

    // Notes that all rows that are new since the last call are written in these files, or made of them.
    void AddRows(const GameConfig& config, const std::vector<fs::path>& files);
    void AddSetting(const std::string& name, const fs::path& file);  // of the root

    // The first file that names the entry, or what it is made of; if none does, the first of all.
    std::string WhereIs(std::string_view entry, const std::vector<fs::path>& files);
    // The place of a row; the entry "all" stands for the whole table. What is said of it may quote what another file
    // says.
    Place OfRow(std::string_view table, std::string_view entry, const std::string& said);
    Place In(const std::string& file, std::string_view entry, const std::string& said);
    // "economy/pets.json: turtle: wrong" with the line of what it names
    std::string WithLine(const std::string& mistake);

private:
    const std::string& TextOf(const std::string& file);
    std::vector<std::string> Files() const;

    fs::path content;
    std::map<std::string, std::string> texts;                // of files that were asked for
    std::map<std::string, std::string, std::less<>> fileOf;  // by "table/row"
};

template <class Call>
void ForEachTable(const GameConfig& config, Call&& call) {  // call(field, table)
    protobuf::ForEachField(config.GetClass(), [&](const protobuf::FieldInfo& field) {
        if (field.kind == protobuf::Kind::TableByText) {
            call(field, protobuf::MemberAs<protobuf::AnyTable<protobuf::Str>>(config, field));
        } else if (field.kind == protobuf::Kind::TableByNumber) {
            call(field, protobuf::MemberAs<protobuf::AnyTable<int64_t>>(config, field));
        }
    });
}
inline std::string KeyText(const protobuf::Str& key) {
    return key.str();
}
inline std::string KeyText(int64_t key) {
    return std::to_string(key);
}
