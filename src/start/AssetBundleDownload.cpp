#include "start/AssetBundleDownload.h"

#include "analytics/AnalyticsHelper.h"
#include "app/AssetBundles.h"
#include "app/CoroutineRepository.h"
#include "app/GlobalContext.h"
#include "app/LocalPlayerDataStore.h"
#include "app/LocalisationRepository.h"
#include "config/GameConfigHandler.h"
#include "engine/device/DeviceFiles.h"
#include "engine/device/Log.h"
#include "engine/device/System.h"
#include "engine/device/Time.h"
#include "engine/resources/AssetBundle.h"
#include "ui/ConfirmationPopup.h"
#include "ui/LoginDialogBase.h"
#include "ui/RootUI.h"

namespace {

constexpr int kAttempts = 3;

using Bundles = std::vector<AssetBundleHandler>;

struct Update {
    GlobalContext& context;
    Ref<LoginDialogBase> dialog;  // shows how far it is
    Bundles left;
    bool isDiskFull = false;

    void Complain(const std::string& what) const {
        Log::Write(Log::Warning, what);
        context.LogOnLoggly("AssetBundle", what);
    }
};

std::string Megabytes(double bytes) {  // "4.20", or "4,20"
    return CultureInfo::Current().Format(bytes / 1'000'000, "N2");
}

double SizeOf(const Bundles& bundles) {
    double bytes = 0;
    for (const AssetBundleHandler& bundle : bundles) bytes += static_cast<double>(bundle.bundleSize);
    return bytes;
}

// A bundle counts as here once its version is noted, which comes last. Meanwhile the next one is downloaded.
Routine StoreBundle(std::shared_ptr<Update> update, AssetBundleHandler bundle, std::string bytes) {
    Log::Write(Log::Info, "Download complete for bundle: " + bundle.id +
                              ". Size: " + Megabytes(static_cast<double>(bytes.size())) + "MB. Will write to disk.");
    Answer<AssetBundle::Checked> answer;
    AssetBundle::Check(std::move(bytes), answer);
    AssetBundle::Checked& checked = co_await answer;
    if (!checked.mistake.empty()) {
        update->Complain("The download of " + bundle.id + " is no bundle: " + checked.mistake);
        co_return;
    }
    const std::string& path = bundle.GetAssetBundlesPath();
    Log::Write(Log::Info, "Writing " + bundle.id + " to " + path);
    Answer<std::optional<DeviceError>> written;
    try {
        DeviceFiles::CreateFolder(path.substr(0, path.rfind('/')));
        DeviceFiles::WriteSoon({{path, std::move(checked.bytes)}}, written);
    } catch (const DeviceError& error) {
        written(error);
    }
    if (const std::optional<DeviceError>& mistake = co_await written) {
        update->isDiskFull |= mistake->isDiskFull;
        Log::Write(Log::Warning, "Found exceptions from Async Write task for Asset Bundle Write.");
        update->Complain(std::string("Exception when trying to write a downloaded asset bundle to disk: ") +
                         mistake->what());
        co_return;
    }
    LocalPlayerDataStore& device = *update->context.localPlayerDataStore;
    device.UpdateBundleVersion(bundle.id, bundle.latestVersion);
    device.SaveFile();
    Log::Write(Log::Info, "File write for bundle " + bundle.id + " complete. " + std::to_string(update->left.size()) +
                              " bundles left.");
    std::erase_if(update->left, [&](const AssetBundleHandler& one) { return one.id == bundle.id; });
}

// One attempt for each bundle that is still missing.
Routine DownloadAssetBundles_Routine(std::shared_ptr<Update> shared) {
    Update& update = *shared;
    if (update.dialog) update.dialog->UpdateLoadingLabel("DownloadConfig_Message");
    const Bundles bundles = update.left;
    RoutineHandle write;
    const double totalBytes = SizeOf(bundles);
    double downloadedBytes = 0;
    float downloaded = 0;
    for (const AssetBundleHandler& bundle : bundles) {
        HttpRequest request = bundle.MakeWebRequest();
        Log::Write(Log::Info, "Download started for bundle: " + bundle.id);
        request.Send();
        float lastPart = -1;
        double lastUpdated = Time::Seconds();
        while (!request.IsDone() && Time::Seconds() - lastUpdated <= AssetBundleDownload::downloadTimeout) {
            const float part = request.Progress();
            if (std::exchange(lastPart, part) != part) lastUpdated = Time::Seconds();
            const float progress = (downloaded + part) / static_cast<float>(bundles.size());
            if (update.dialog) update.dialog->UpdateLoadingProgress(progress);
            if (update.dialog && totalBytes > 0) {
                const double bytes = downloadedBytes + part * static_cast<double>(bundle.bundleSize);
                update.dialog->UploadLoadingText(update.context.localisation->GetFormattedTranslation(
                    "Login_AssetBundleDownloadFormat", std::lround(progress * 100), Megabytes(bytes),
                    Megabytes(totalBytes)));
            }
            co_await NextFrame{};
        }
        if (!request.IsDone()) {
            update.Complain("Download timed out for bundle " + bundle.id + " , v" +
                            std::to_string(bundle.latestVersion) + ".");
        } else if (request.Result() != HttpResult::Success) {
            update.Complain(request.Error() + " : " + std::to_string(request.Status()));
        } else {
            ++downloaded;
            downloadedBytes += static_cast<double>(bundle.bundleSize);
            co_await write;  // a slow disk must not fill the memory with bundles
            write = update.context.coroutineRepository->StartRoutine(StoreBundle(shared, bundle, request.TakeBody()));
        }
    }
    co_await write;
    if (update.dialog) update.dialog->UpdateLoadingLabel("Standard_Loading");
}

void TellFailure(const Update& update) {
    const LocalisationRepository& texts = *update.context.localisation;
    update.Complain(
        "Failed to download all asset bundles. User must restart application and try again. Bundles left: " +
        std::to_string(update.left.size()) + ". CfgVersion: " + update.context.gameConfigHandler->GetVersion().version);
    std::string told = texts.GetTranslation("Login_AssetBundleDownloadFailed");
    if (update.isDiskFull) {
        told = texts.GetFormattedTranslation("Login_AssetBundleDownloadDiskFull", Megabytes(SizeOf(update.left)));
        update.Complain("Asset bundle download failed as user had no free space.");
    }
    update.context.rootUI->OpenLasting<ConfirmationPopup>(told, texts.GetTranslation("OK_ReloadGame"),
                                                          Action::Unowned([] { System::Quit(); }));
}

}  // namespace

Routine AssetBundleDownload::UpdateAssetBundles_Routine(Ref<GlobalContext> context) {
    Log::Write(Log::Info, "Starting Asset Bundle Update Routine. Using Config Version: " +
                              context->gameConfigHandler->GetVersion().version);
    const auto shared = std::make_shared<Update>(
        Update{*context, context->rootUI->GetDialog<LoginDialogBase>(LoginDialogBase::DialogID),
               AssetBundleHelper::FindBundlesToUpdate(*context)});
    const Update& update = *shared;
    Log::Write(Log::Info, "Bundles that need updating: " + std::to_string(update.left.size()));
    if (update.left.empty()) co_return;
    AnalyticsHelper::LogAssetBundleLoadingStart(*context);
    int attemptsLeft = kAttempts;
    for (; !update.left.empty() && attemptsLeft > 0; --attemptsLeft) {
        Log::Write(Log::Info, "Start to download Asset Bundles (" + std::to_string(update.left.size()) +
                                  "), attempts left: " + std::to_string(attemptsLeft));
        co_await DownloadAssetBundles_Routine(shared);
    }
    if (update.left.empty()) {
        AnalyticsHelper::LogAssetBundleLoadingComplete(*context, attemptsLeft);
        co_return;
    }
    TellFailure(update);
    while (true) co_await Wait{60};
}
