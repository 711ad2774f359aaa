#include "tutorial/MainTutorialLauncher.h"

#include <map>

#include "app/FlagService.h"
#include "engine/template/Fields.h"
#include "model/PlayerHelper.h"
#include "model/PlayerService.h"
#include "net/AuditChange.h"
#include "net/Enact.h"
#include "schema/player.h"
#include "schema/player_audits.h"
#include "social/base/FriendsService.h"
#include "tutorial/TriggeredTutorialLauncher.h"
#include "tutorial/TutorialUIDialog.h"
#include "tutorial/UITutorialStage.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"

UI_TEMPLATE(MainTutorialLauncher)

// ---- The lessons

static auto& Stages() {
    static std::map<int32_t, UITutorialStage::Make> all;
    return all;
}
bool UITutorialStage::Register(int32_t initialStage, Make make) {
    return Stages().emplace(initialStage, make).second;
}

static void Complete(GlobalContext& context, int32_t completedStage) {
    const auto change = std::make_shared<CompleteTutorialStageAuditChange>();
    change->audit.tutorialStageId = completedStage;
    Enact(context, change);
    if (PlayerService::HasCompletedInitialTutorial(*context.player, context.Config()))
        context.friendsService->CheckLinkInviteProgress(*context.player);
}

void UITutorialStage::CompleteTutorialStage() {
    Complete(globalContext, initialStage + 1);
}

bool UITutorialStage::IsOnFirstLand() const {
    return !PlayerHelper::HasPlayerReachedLevel(*globalContext.player->coreInfo, 2);
}

// ---- Whose turn it is

// Players who have sailed on from the first land need no lessons.
bool MainTutorialLauncher::ShouldShowTutorial(const GlobalContext& context) {
    return !context.flagService->GetFlag(FlagService::Flag::SkipTutorial) &&
           !PlayerHelper::HasPlayerReachedLevel(*context.player->coreInfo, 2) &&
           !PlayerService::HasCompletedInitialTutorial(*context.player, context.Config());
}

void MainTutorialLauncher::MarkTutorialAsDone(GlobalContext& context) {
    constexpr int32_t TUTORIAL_COMPLETE_MARK = 999;  // all stages at once
    Complete(context, TUTORIAL_COMPLETE_MARK);
}

void MainTutorialLauncher::CompleteTutorial(GlobalContext& context) {
    const MainDialog* main = context.rootUI->GetMainDialog();
    if (auto* launcher = main ? main->object->Get<MainTutorialLauncher>() : nullptr) launcher->running.Stop();
    TutorialUIDialog::HideAll(context);
    if (UIDialog* talk = context.rootUI->GetDialog("TutorialMessageDialog")) talk->Close();
    MarkTutorialAsDone(context);
}

void MainTutorialLauncher::StartTutorialIfNeeded(GlobalContext& context) {
    const bool isSkipped = context.flagService->GetFlag(FlagService::Flag::SkipTutorial);
    if (!isSkipped && PlayerService::HasCompletedInitialTutorial(*context.player, context.Config())) return;
    if (!ShouldShowTutorial(context)) return MarkTutorialAsDone(context);
    MainDialog* main = context.rootUI->GetMainDialog();
    if (!main) return;
    auto* launcher = main->object->Get<MainTutorialLauncher>();
    if (!launcher) launcher = main->object->Add<MainTutorialLauncher>();
    launcher->running.Stop();
    launcher->running = launcher->StartLastingRoutine(launcher->RunTutorial(&context));
}

bool MainTutorialLauncher::IsRunning(const GlobalContext& context) {
    const MainDialog* main = context.rootUI->GetMainDialog();
    const auto* launcher = main ? main->object->Get<MainTutorialLauncher>() : nullptr;
    return launcher && launcher->running.Running();
}

Routine MainTutorialLauncher::RunTutorial(GlobalContext* context) {
    for (const auto& [initialStage, make] : Stages()) {
        if (context->player->gameData->completedTutorialStage != initialStage) continue;
        const std::unique_ptr<UITutorialStage> stage = make(*context, initialStage);
        do co_await NextFrame{};
        while (!TutorialSteps::MayLessonBegin(*context));
        if (!ShouldShowTutorial(*context)) {
            MarkTutorialAsDone(*context);
            break;
        }
        co_await stage->RunTutorial();
        stage->CompleteTutorialStage();
        TutorialUIDialog::HideAll(*context);
    }
    running = {};
    context->triggeredTutorialLauncher->NextStage(TutorialTriggerSources::GameOpened);  // the other lessons have waited
}
