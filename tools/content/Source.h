// Reads what people write. A mistake is reported with its file and the entry that it is in.
#pragma once

#include <filesystem>
#include <initializer_list>
#include <nlohmann/json.hpp>

#include "codec/Descriptor.h"

namespace fs = std::filesystem;
using Json = nlohmann::ordered_json;

std::vector<fs::path> Sorted(const fs::path& folder);  // without what editors leave there
Json ReadJson(const fs::path& file);                   // "//" begins a remark
int LineOf(const std::string& text, size_t at);        // from 1

// These throw for what is no number, or would be cut to one: 3.5, "74o".
int64_t Whole(const Json& number);
int AboveZero(const Json& number);
int WholeIn(std::string_view text);

// Throws for a name that is not among the known ones: one that nobody reads is a mistyped one.
void NeedOnly(const Json& written, std::initializer_list<std::string> known);

// What stands in the schema; throw for a name that is not there.
const protobuf::FieldInfo& FieldOf(const protobuf::ClassInfo& type, const std::string& name);
const protobuf::ClassInfo& KindOf(const protobuf::ClassInfo& family, const Json& written);  // {"@Kind": {...}}

std::string Said(const std::exception& error);  // also of the JSON library, in words for who writes the files

// Adds what is written to a message, as MergeFromJson does. A list of messages may also be an object: the names are the
// elements' keys or first fields, and a plain value is the second one. So these are two amounts, and one:
//
//     "rewards": {"Spins": 10, "Energy": 20},  "cost": {"Premium": 30}
void Fill(protobuf::Message& message, const Json& written);

// The same for one element of such a list, or row of a table.
void FillEntry(protobuf::Message& message, const std::string& list, const std::string& name, const Json& entry);

template <class Work>
void At(const std::string& place, Work&& work) {
    try {
        work();
    } catch (const std::exception& error) {
        throw std::runtime_error(place + ": " + Said(error));
    }
}

template <class Work>
void ForEach(const Json& entries, Work&& work) {  // work(name, entry)
    for (const auto& [name, entry] : entries.items()) At(name, [&] { work(name, entry); });
}
