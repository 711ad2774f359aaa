#include "start/AssetBundleDownload.h"

#include "analytics/AnalyticsHelper.h"
#include "app/AssetBundles.h"
#include "app/CoroutineRepository.h"
#include "app/GameLogger.h"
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

struct Update {
    Ref<GlobalContext> context;
    Ref<LoginDialogBase> dialog;  // shows how far it is
    std::vector<std::shared_ptr<const AssetBundleHandler>> left;
    int writing = 0;  // bundles that have come and are being checked and written
    bool isDiskFull = false;

    void Complain(const std::string& what) const {
        Log::Write(Log::Warning, what);
        if (context) context->LogOnLoggly("AssetBundle", what);
    }
};
using Shares = std::shared_ptr<Update>;
using Bundle = std::shared_ptr<const AssetBundleHandler>;

std::string Megabytes(double bytes) {  // "4.20", or "4,20"
    return TextArgument(bytes / 1'000'000).Text(CultureInfo::Current(), "N2");
}

int64_t SizeOf(const std::vector<Bundle>& bundles) {
    int64_t bytes = 0;
    for (const Bundle& bundle : bundles) bytes += bundle->bundleSize;
    return bytes;
}

class Writing {  // counts, however the routine ends
public:
    explicit Writing(Shares update) : update(std::move(update)) { ++this->update->writing; }
    Writing(const Writing&) = delete;
    ~Writing() { --update->writing; }

private:
    Shares update;
};

// A bundle counts as here once its version is noted, which comes last.
Routine Store(Shares update, Bundle bundle, std::string bytes) {
    const Writing counted(update);
    Answer<AssetBundle::Checked> answer;
    AssetBundle::Check(std::move(bytes), answer);
    AssetBundle::Checked& checked = co_await answer;
    if (!checked.mistake.empty()) {
        update->Complain("The download of " + bundle->id + " is no bundle: " + checked.mistake);
        co_return;
    }
    const std::string& path = bundle->GetAssetBundlesPath();
    std::optional<DeviceError> mistake;
    try {
        DeviceFiles::CreateFolder(path.substr(0, path.rfind('/')));
    } catch (const DeviceError& error) {
        mistake = error;
    }
    if (!mistake) {
        Answer<std::optional<DeviceError>> written;
        DeviceFiles::WriteInBackground(path, std::move(checked.bytes), written);
        mistake = co_await written;
    }
    if (mistake) {
        update->isDiskFull |= mistake->isDiskFull;
        update->Complain(std::string("Exception when trying to write a downloaded asset bundle to disk: ") +
                         mistake->what());
        co_return;
    }
    LocalPlayerDataStore& device = *update->context->localPlayerDataStore;
    device.UpdateBundleVersion(bundle->id, bundle->latestVersion);
    device.SaveFile();
    std::erase(update->left, bundle);
    Log::Write(Log::Info, "File write for bundle " + bundle->id + " complete. " + std::to_string(update->left.size()) +
                              " bundles left.");
}

// One attempt for each that is left.
Routine DownloadAssetBundles_Routine(Shares update) {
    GlobalContext& context = *update->context;
    if (update->dialog) update->dialog->UpdateLoadingLabel("DownloadConfig_Message");
    const std::vector<Bundle> bundles = update->left;
    const auto count = static_cast<float>(bundles.size());
    const int64_t totalBytes = SizeOf(bundles);
    int64_t downloadedBytes = 0;
    int bundlesDownloaded = 0;
    for (const Bundle& bundle : bundles) {
        HttpRequest request = bundle->MakeWebRequest();
        Log::Write(Log::Info, "Download started for bundle: " + bundle->id);
        request.Send();
        float lastProgress = -1;
        double lastUpdated = Time::Seconds();
        while (!request.IsDone()) {
            const float part = request.Progress();
            if (part != lastProgress) {
                lastProgress = part;
                lastUpdated = Time::Seconds();
            } else if (Time::Seconds() - lastUpdated > AssetBundleDownload::downloadTimeout) {
                break;
            }
            const float progress = (static_cast<float>(bundlesDownloaded) + part) / count;
            if (update->dialog) {
                update->dialog->UpdateLoadingProgress(progress);
                const double bytes = part * static_cast<double>(bundle->bundleSize);
                if (totalBytes > 0) {
                    update->dialog->UploadLoadingText(context.localisation->GetFormattedTranslation(
                        "Login_AssetBundleDownloadFormat", std::to_string(std::lround(progress * 100)),
                        Megabytes(bytes + static_cast<double>(downloadedBytes)),
                        Megabytes(static_cast<double>(totalBytes))));
                }
            }
            co_await NextFrame{};
        }
        if (!request.IsDone()) {
            update->Complain("Download timed out for bundle " + bundle->id + ", v" +
                             std::to_string(bundle->latestVersion) + ".");
        } else if (request.Result() != HttpResult::Success) {
            update->Complain(request.Error() + " : " + std::to_string(request.Status()));
        } else {
            ++bundlesDownloaded;
            downloadedBytes += bundle->bundleSize;
            context.coroutineRepository->StartRoutine(Store(update, bundle, request.TakeBody()));
        }
    }
    while (update->writing > 0) co_await NextFrame{};
    if (update->dialog) update->dialog->UpdateLoadingLabel("Standard_Loading");
}

void TellFailure(const Update& update) {
    GlobalContext& context = *update.context;
    const std::string message =
        "Failed to download all asset bundles. User must restart application and try again. Bundles left: " +
        std::to_string(update.left.size()) + ". CfgVersion: " + context.gameConfigHandler->GetVersion().version;
    update.Complain(message);
    const LocalisationRepository& texts = *context.localisation;
    std::string told = texts.GetTranslation("Login_AssetBundleDownloadFailed");
    if (update.isDiskFull) {
        const std::string missing = Megabytes(static_cast<double>(SizeOf(update.left)));
        told = texts.GetFormattedTranslation("Login_AssetBundleDownloadDiskFull", missing);
        update.Complain("Asset bundle download failed as user had no free space.");
    }
    context.rootUI->OpenLasting<ConfirmationPopup>(told, texts.GetTranslation("OK_ReloadGame"),
                                                   Action::Unowned([] { System::Quit(); }));
}

}  // namespace

Routine AssetBundleDownload::UpdateAssetBundles_Routine(Ref<GlobalContext> context) {
    const auto update = std::make_shared<Update>();
    update->context = context;
    update->dialog = context->rootUI->GetDialog<LoginDialogBase>(LoginDialogBase::DialogID);
    for (AssetBundleHandler& bundle : AssetBundleHelper::FindBundlesToUpdate(*context)) {
        update->left.push_back(std::make_shared<const AssetBundleHandler>(std::move(bundle)));
    }
    Log::Write(Log::Info, "Bundles that need updating: " + std::to_string(update->left.size()));
    if (update->left.empty()) co_return;
    AnalyticsHelper::LogAssetBundleLoadingStart(*context);
    int attemptsLeft = kAttempts;
    while (!update->left.empty() && attemptsLeft > 0) {
        Log::Write(Log::Info, "Start to download Asset Bundles (" + std::to_string(update->left.size()) +
                                  "), attempts left: " + std::to_string(attemptsLeft));
        co_await DownloadAssetBundles_Routine(update);
        --attemptsLeft;
    }
    if (update->left.empty()) {
        AnalyticsHelper::LogAssetBundleLoadingComplete(*context, attemptsLeft);
        co_return;
    }
    TellFailure(*update);
    while (true) co_await Wait{60};
}
