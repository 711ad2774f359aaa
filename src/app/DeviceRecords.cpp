#include "app/DeviceRecords.h"

#include "app/GameLogger.h"
#include "engine/device/DeviceFiles.h"

std::string DeviceRecords::PathOf(const std::string& fileName) {
    return DeviceFiles::Folder() + "/" + fileName;
}

bool DeviceRecords::ReadInto(protobuf::Message& record, const std::string& fileName) {
    const auto bytes = DeviceFiles::Read(PathOf(fileName));
    if (!bytes) return false;
    try {
        protobuf::MessageReader::MergeFrom(record, *bytes);
        return true;
    } catch (const protobuf::ParseError& error) {
        GameLogger::Warn(fileName + " is damaged and counts as missing:", error.what());
        DeviceFiles::SetAside(PathOf(fileName));
        return false;
    }
}

static void TellFailure(const char* name, const DeviceError& error) {
    GameLogger::Error(GameLogger::ExitError, std::string("Failed To Save ") + name + ": " + error.what());
}

void DeviceRecords::Write(const std::string& fileName, const std::string& bytes, const char* name) {
    try {
        DeviceFiles::Write(PathOf(fileName), bytes);
    } catch (const DeviceError& error) {
        TellFailure(name, error);
    }
}
void DeviceRecords::Write(const std::string& fileName, const protobuf::Message& record, const char* name) {
    Write(fileName, protobuf::MessageWriter::ToBytes(record), name);
}
void DeviceRecords::WriteSoon(const std::string& fileName, const protobuf::Message& record) {
    const auto written = [](const std::optional<DeviceError>& error) {
        if (error) GameLogger::Error(GameLogger::GeneralError, error->what());
    };
    DeviceFiles::WriteSoon({{PathOf(fileName), protobuf::MessageWriter::ToBytes(record)}}, Unowned(written));
}
