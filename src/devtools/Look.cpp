#include "devtools/Look.h"

#include "app/GlobalContext.h"
#include "engine/template/Templates.h"
#include "game/slot/SlotMachineTipsPopup.h"
#include "ui/RootUI.h"
#include "ui/UIPopup.h"

namespace {

// Screens that their opener fills: how to do it with sample data. Others open by themselves.
using Sample = void (*)(GlobalContext& context, const std::string& path);
const std::map<std::string, Sample> kSamples = {
    {"UI/MetaGame/SlotMachine/SlotMachineTips",
     [](GlobalContext& context, const std::string& path) {
         context.rootUI->ShowPopupImmediate<SlotMachineTipsPopup>(path)->Init();
     }},
};

}  // namespace

std::string TakeLook(GameRun& run, const std::string& templatePath, const std::string& pngFile) {
    const Object* prefab = Templates::Find(templatePath);
    if (!prefab) return "no template " + templatePath;
    if (!run.WaitFor("btnMockLogin")) return "the login dialog did not come";
    if (templatePath != "UI/LoginDialog") {
        if (const std::string wrong = run.Tap("btnMockLogin"); !wrong.empty()) return wrong;
        if (!run.WaitFor("MainDialog")) return "the main screen did not come";
        run.Advance(1);
        const auto sample = kSamples.find(templatePath);
        RootUI& rootUI = *run.Context().rootUI;
        if (sample != kSamples.end()) {
            sample->second(run.Context(), templatePath);
        } else if (prefab->Get<UIPopup>()) {
            rootUI.ShowPopupImmediate<UIPopup>(templatePath);
        } else if (prefab->Get<UIDialog>()) {
            rootUI.ShowDialogByDefault<UIDialog>(templatePath);
        } else {
            Instantiate(*prefab, &rootUI.DialogLayer());
        }
    }
    run.Advance(1.5);
    run.GetApp().SavePicture(pngFile);
    return {};
}
