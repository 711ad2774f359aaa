#include "devtools/Look.h"

#include <cctype>

#include "app/EnvBuildConfig.h"
#include "app/GlobalContext.h"
#include "app/SecureStorage.h"
#include "codec/Codec.h"
#include "devtools/Flaws.h"
#include "devtools/LookSamples.h"
#include "engine/device/Log.h"
#include "engine/template/Templates.h"
#include "engine/ui/Animator.h"
#include "ui/MainDialog.h"
#include "ui/UIPopup.h"

namespace {

std::multimap<std::string, LookSample>& Samples() {
    static std::multimap<std::string, LookSample> all;
    return all;
}

// "UI/Pages/ShopPage" is the page of the type Shop.
std::optional<MainDialogPageType> PageTypeOf(const std::string& path) {
    constexpr std::string_view start = "UI/Pages/", end = "Page";
    if (!path.starts_with(start) || !path.ends_with(end)) return std::nullopt;
    return protobuf::Parse<MainDialogPageType>(path.substr(start.size(), path.size() - start.size() - end.size()));
}

std::string Meant(const std::string& path) {
    const auto isSame = [](unsigned char a, unsigned char b) { return std::tolower(a) == std::tolower(b); };
    for (const std::string& known : Templates::Paths()) {
        if (known != path && std::ranges::equal(known, path, isSame)) return "; there is " + known;
    }
    return {};
}

}  // namespace

bool RegisterLookSample(const std::string& path, LookSample open) {
    Samples().emplace(path, open);
    return true;
}

std::string PassLogin(GameRun& run) {
    constexpr double kPatienceSeconds = 60, kReadingSeconds = 1;
    const GlobalContext& context = run.Context();
    if (!context.buildConfig->hasChosenServer) {
        if (!run.WaitFor("btnMockLogin")) return "the login dialog did not come";
        return run.Tap("btnMockLogin");
    }
    if (context.secureStorage->HasAccount()) return {};
    for (const char* button : {"btnGuestLogin", "guestButton"}) {
        if (!run.WaitFor(button, kPatienceSeconds)) return std::string(button) + " did not come";
        run.Advance(kReadingSeconds);
        if (std::string wrong = run.Tap(button); !wrong.empty()) return wrong;
    }
    return {};
}

std::string OpenScreen(GameRun& run, const std::string& templatePath) {
    const auto sample = Samples().find(templatePath);
    if (Samples().count(templatePath) > 1) return "two LOOK_SAMPLEs are for " + templatePath;
    const Object* prefab = Templates::Find(templatePath);
    if (!prefab) return templatePath + " is not there or has mistakes" + Meant(templatePath);
    const auto isShown = [&](const char* field) { return run.Find(field) != nullptr; };
    if (!isShown("MainDialog")) {
        if (templatePath == "UI/LoginDialog") return run.WaitFor("buttonsParent") ? "" : "it did not come";
        if (const std::string wrong = PassLogin(run); !wrong.empty()) return wrong;
        if (!run.WaitFor("MainDialog")) return "the main screen did not come";
        run.Advance(1);
        run.Context().rootUI->CloseDialog("WorldMapDialog");  // the game begins on it
    }
    if (run.beforeTap) run.beforeTap("open " + templatePath);
    RootUI& rootUI = *run.Context().rootUI;
    if (sample != Samples().end()) {
        sample->second(run.Context(), templatePath);
    } else if (const auto page = PageTypeOf(templatePath)) {
        rootUI.GetMainDialog()->SetPageImmediate(*page);
    } else if (prefab->Get<PopUpDialog>()) {
        rootUI.GetOrOpenPopupDialog(templatePath)->OpenPopupImmediate(*Templates::Find("Samples/Warrant"));
    } else if (prefab->Get<UIPopup>()) {
        rootUI.OpenFrom<UIPopup>(templatePath);
    } else if (prefab->Get<UIDialog>()) {
        rootUI.OpenFrom<UIDialog>(templatePath);
    } else {
        Instantiate(*prefab, &rootUI.DialogLayer());
    }
    return {};
}

std::string TakeLook(GameRun& run, const std::string& templatePath, const std::string& pngFile) {
    if (const std::string wrong = OpenScreen(run, templatePath); !wrong.empty()) return wrong;
    run.Advance(1.5);
    run.SavePicture(pngFile);
    Object& shown = *run.Context().rootUI->DialogLayer().Children().back();
    for (const std::string& flaw : FindFlaws(shown)) Log::Write(Log::Warning, flaw);
    std::vector<Animator*> animators;
    shown.CollectInChildren(animators, true);
    for (const Animator* animator : animators) {
        for (const std::string& trigger : animator->TriggersWithoutClip()) {
            Log::Write(Log::Warning, animator->object->name + " shows no clip for the trigger " + trigger);
        }
    }
    return {};
}
