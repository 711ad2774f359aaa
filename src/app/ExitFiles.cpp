#include "app/ExitFiles.h"

#include "app/DeviceRecords.h"
#include "engine/device/DeviceFiles.h"
#include "model/BundleInfoTO.h"
#include "schema/device_files.h"
#include "schema/progress.h"

namespace {
constexpr const char* kExitTimeFile = "exitTime.bytes";
constexpr const char* kBundleFile = "localBundleInfo.bytes";
}  // namespace

// Little-endian, as every device of players is.
void ExitFiles::SaveExitTime(int64_t nowMs) {
    const std::string bytes(reinterpret_cast<const char*>(&nowMs), sizeof nowMs);
    DeviceRecords::Write(kExitTimeFile, bytes, "Exit Time");
}
int64_t ExitFiles::ReadExitTime() {
    int64_t time = 0;
    const auto bytes = DeviceFiles::Read(DeviceRecords::PathOf(kExitTimeFile));
    if (bytes && bytes->size() >= sizeof time) std::memcpy(&time, bytes->data(), sizeof time);
    return time;
}

void ExitFiles::SaveLocalBundleInfoFile(const PlayerTO& player) {
    LocalBundleInfoFile file;
    file.playerId = player.playerId;
    for (const BundleInfoTO& offer : player.gameData->bundles) {
        LocalBundleInfo& info = file.localBundleInfos.Ensure(offer.iapId, &LocalBundleInfo::iapId);
        info.availableUntilTime = offer.availableUntilTime;
        info.lastShowUpTime = offer.lastShowUpTime;
    }
    DeviceRecords::Write(kBundleFile, file, "LocalBundleInfoFile Exit Time");
}

void ExitFiles::RestoreLocalBundleInfos(PlayerTO& player) {
    const auto file = DeviceRecords::ReadOf<LocalBundleInfoFile>(player.playerId, kBundleFile);
    if (!file) return;
    for (const LocalBundleInfo& info : file->localBundleInfos) {
        BundleInfoTO& offer = BundleInfoOf(*player.gameData, info.iapId);  // the server may not have heard of it
        offer.availableUntilTime = info.availableUntilTime;
        offer.lastShowUpTime = info.lastShowUpTime;
    }
}
