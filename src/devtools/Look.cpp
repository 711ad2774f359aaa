#include "devtools/Look.h"

#include "app/GlobalContext.h"
#include "devtools/Flaws.h"
#include "engine/device/Device.h"
#include "engine/template/Templates.h"
#include "engine/ui/Animator.h"
#include "game/slot/SlotMachineTipsPopup.h"
#include "ui/ConfirmationPopup.h"
#include "ui/RootUI.h"
#include "ui/ScreenTransitionDialog.h"
#include "ui/SimpleDialog.h"
#include "ui/UIPopup.h"
#include "ui/effects/SpecialIcon.h"

namespace {

// Screens that their opener fills: how to do it with sample data. Others open by themselves.
using Sample = void (*)(GlobalContext& context, const std::string& path);
const std::map<std::string, Sample> kSamples = {
    {"UI/MetaGame/SlotMachine/SlotMachineTips",
     [](GlobalContext& context, const std::string& path) {
         context.rootUI->ShowPopupImmediate<SlotMachineTipsPopup>(path)->Init();
     }},
    {"UI/AnimatedIcons/SpecialIconAnimator",
     [](GlobalContext& context, const std::string& path) {
         Instantiate<SpecialIconAnimator>(*Templates::Find(path), &context.rootUI->DialogLayer())
             ->ShowAnimatedIconForTime(*Templates::Find("UI/AnimatedIcons/Shield"), 2);
     }},
    {"UI/ConfirmationPopup",
     [](GlobalContext& context, const std::string&) {
         context.rootUI->ShowConfirmationPopup()->Init("Sail away and leave the tribe for good?", {}, {});
     }},
    {"UI/ConfirmationWithImagePopup",
     [](GlobalContext& context, const std::string& path) {
         auto* popup = context.rootUI->ShowPopupImmediate<ConfirmationWithImagePopup>(path);
         popup->SetImage("CommonUI", "gem");
         popup->InitOneButton("You need more gems for a golden spin.", "OK", {});
     }},
    {"UI/ConfirmationWithImageDescriptionPopup",
     [](GlobalContext& context, const std::string& path) {
         auto* popup = context.rootUI->ShowPopupImmediate<ConfirmationWithImageDescriptionPopup>(path);
         popup->SetImage("CommonUI", "egg_hint");
         popup->SetDescription("It shows which eggs are empty, for this round.");
         popup->Init("Use a lamp now?", {}, {});
     }},
    {"UI/SpecialConfirmationPopup",
     [](GlobalContext& context, const std::string& path) {
         context.rootUI->ShowPopupImmediate<SpecialConfirmationPopup>(path)->Init(
             "Do you want to leave the Night Owls?", "You can join 3 tribes a day.", "Leave", "Not now", "Leave", {},
             {});
     }},
    {"Samples/Gallery/Message",
     [](GlobalContext& context, const std::string& path) {
         context.rootUI->ShowDialogByDefault<SimpleDialog>(path)->Init("Land ahoy!",
                                                                       "The lighthouse shows the way to what is new.");
     }},
    {"UI/ScreenTransitionDialog",
     [](GlobalContext& context, const std::string&) { context.rootUI->ShowScreenTransition()->Init({}, {}); }},
};

}  // namespace

std::string OpenScreen(GameRun& run, const std::string& templatePath) {
    const Object* prefab = Templates::Find(templatePath);
    if (!prefab) return templatePath + " is not there or has mistakes";
    const auto isShown = [&](const char* field) { return run.Find(field) != nullptr; };
    if (!isShown("MainDialog")) {
        if (!run.WaitFor("btnMockLogin")) return "the login dialog did not come";
        if (templatePath == "UI/LoginDialog") return {};
        if (const std::string wrong = run.Tap("btnMockLogin"); !wrong.empty()) return wrong;
        if (!run.WaitFor("MainDialog")) return "the main screen did not come";
        run.Advance(1);
    }
    RootUI& rootUI = *run.Context().rootUI;
    if (const auto sample = kSamples.find(templatePath); sample != kSamples.end()) {
        sample->second(run.Context(), templatePath);
    } else if (prefab->Get<PopUpDialog>()) {
        rootUI.ShowPopupImmediateWithPopupDialog<UIPopup>("Samples/Warrant", templatePath);
    } else if (prefab->Get<UIPopup>()) {
        rootUI.ShowPopupImmediate<UIPopup>(templatePath);
    } else if (prefab->Get<UIDialog>()) {
        rootUI.ShowDialogByDefault<UIDialog>(templatePath);
    } else {
        Instantiate(*prefab, &rootUI.DialogLayer());
    }
    return {};
}

std::string TakeLook(GameRun& run, const std::string& templatePath, const std::string& pngFile) {
    if (const std::string wrong = OpenScreen(run, templatePath); !wrong.empty()) return wrong;
    run.Advance(1.5);
    run.GetApp().SavePicture(pngFile);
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
