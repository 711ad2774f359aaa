// Reads what people write. A mistake is reported with its file and the entry that it is in.
#pragma once

#include <filesystem>
#include <nlohmann/json.hpp>

#include "codec/Descriptor.h"

namespace fs = std::filesystem;
using Json = nlohmann::ordered_json;

std::vector<fs::path> Sorted(const fs::path& folder);  // without what editors leave there
Json ReadJson(const fs::path& file);                   // "//" begins a remark

int64_t Whole(const Json& number);  // throws for 3.5, which would be cut, and for what is no number

// Adds what is written to a message, as MergeFromJson does. A list of messages may also be an object: the names are the
// elements' keys or first fields, and a plain value is the second one. So these are two amounts, and one:
//
//     "rewards": {"Spins": 10, "Energy": 20},  "cost": {"Premium": 30}
void Fill(protobuf::Message& message, const Json& written);

template <class Work>
void At(const std::string& place, Work&& work) {
    try {
        work();
    } catch (const std::exception& error) {
        throw std::runtime_error(place + ": " + error.what());
    }
}

template <class Work>
void ForEach(const Json& entries, Work&& work) {  // work(name, entry)
    for (const auto& [name, entry] : entries.items()) At(name, [&] { work(name, entry); });
}
