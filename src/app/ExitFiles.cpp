#include "app/ExitFiles.h"

#include "app/DeviceRecords.h"
#include "engine/device/DeviceFiles.h"
#include "model/BundleInfoTO.h"
#include "schema/device_files.h"
#include "schema/progress.h"

namespace {
constexpr const char* kExitTimeFile = "exitTime.bytes";
constexpr const char* kBundleFile = "localBundleInfo.bytes";
constexpr int kTimeBytes = 8;
}  // namespace

void ExitFiles::SaveExitTime(int64_t nowMs) {
    std::string bytes(kTimeBytes, '\0');
    for (int i = 0; i < kTimeBytes; ++i) bytes[static_cast<size_t>(i)] = static_cast<char>(nowMs >> (8 * i));
    DeviceRecords::Write(kExitTimeFile, bytes, "Exit Time");
}

int64_t ExitFiles::ReadExitTime() {
    const auto bytes = DeviceFiles::Read(DeviceRecords::PathOf(kExitTimeFile));
    if (!bytes || bytes->size() < kTimeBytes) return 0;
    uint64_t time = 0;
    for (int i = kTimeBytes - 1; i >= 0; --i) time = time << 8 | static_cast<uint8_t>((*bytes)[static_cast<size_t>(i)]);
    return static_cast<int64_t>(time);
}

void ExitFiles::SaveLocalBundleInfoFile(const PlayerTO& player) {
    LocalBundleInfoFile file;
    for (const BundleInfoTO& offer : player.gameData->bundles) {
        auto info = protobuf::Make<LocalBundleInfo>();
        info->iapId = offer.iapId;
        info->availableUntilTime = offer.availableUntilTime;
        info->lastShowUpTime = offer.lastShowUpTime;
        file.localBundleInfos.Put(offer.iapId, info);
    }
    DeviceRecords::Write(kBundleFile, file, "LocalBundleInfoFile Exit Time");
}

void ExitFiles::RestoreLocalBundleInfos(PlayerTO& player) {
    const Shared<LocalBundleInfoFile> file = DeviceRecords::Read<LocalBundleInfoFile>(kBundleFile);
    if (!file) return;
    for (const LocalBundleInfo& info : file->localBundleInfos) {
        BundleInfoTO& offer = BundleInfoOf(*player.gameData, info.iapId);  // the server may not have heard of it
        offer.availableUntilTime = info.availableUntilTime;
        offer.lastShowUpTime = info.lastShowUpTime;
    }
}
