// Small records that stay on this device, each whole in a file of its own, whatever the environment.
//
//     Shared<LocalStatTO> stats = DeviceRecords::Read<LocalStatTO>("localStat.bytes");
//     if (!stats) ...                               // the first start, or the file was damaged
//     DeviceRecords::Write("localStat.bytes", *stats, "LocalStat");
#pragma once

#include <string>

#include "codec/Codec.h"
#include "engine/core/Checksum.h"

namespace DeviceRecords {

std::string PathOf(const std::string& fileName);
bool ReadInto(protobuf::Message& record, const std::string& fileName);  // false: none, or damaged and set aside
// A failure is told in the log, by this name for what is lost, and the game goes on.
void Write(const std::string& fileName, const std::string& bytes, const char* name);
void Write(const std::string& fileName, const protobuf::Message& record, const char* name);
void WriteSoon(const std::string& fileName, const protobuf::Message& record);  // costs no frame; its path is the name

template <class T>
protobuf::Shared<T> Read(const std::string& fileName) {
    auto record = protobuf::Make<T>();
    return ReadInto(*record, fileName) ? record : nullptr;
}

// The same for a record that names its player. If somebody else has played last, their record waits in a file beside it
// until they come back.
template <class T>
protobuf::Shared<T> ReadOf(std::string_view playerId, const std::string& fileName) {
    protobuf::Shared<T> latest = Read<T>(fileName);
    if (!latest || latest->playerId.empty() || latest->playerId == playerId) return latest;
    const auto besideFor = [&fileName](std::string_view id) { return fileName + "." + Checksum(id); };
    Write(besideFor(latest->playerId), *latest, "what waits for another player");
    return Read<T>(besideFor(playerId));
}

}  // namespace DeviceRecords
