#include "tutorial/TriggeredTutorialLauncher.h"

#include <map>

#include "app/LocalisationRepository.h"
#include "engine/core/Assured.h"
#include "game/board/MergePage.h"
#include "game/board/view/MergeGrid.h"
#include "game/quests/QuestManager.h"
#include "model/PlayerService.h"
#include "schema/land_progress.h"
#include "tutorial/MainTutorialLauncher.h"
#include "tutorial/TriggeredTutorialStage.h"
#include "tutorial/TutorialUIDialog.h"
#include "ui/DialogQueue.h"
#include "ui/FeatureUnlockedDialog.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"
#include "ui/main/MainMenu.h"

// ---- The lessons

static auto& Catalogue() {
    static std::multimap<int, TriggeredTutorialStage::Make> all;
    return all;
}
bool TriggeredTutorialStage::Register(int place, Make make) {
    Catalogue().emplace(place, make);
    return true;
}

bool TriggeredTutorialStage::IsCompleted() const {
    return PlayerService::HasCompletedTutorialFlag(*globalContext.player->gameData, tutorialFlag());
}
void TriggeredTutorialStage::CompleteTutorialStage() {
    PlayerService::CompleteTutorialFlag(*globalContext.player->gameData, tutorialFlag(), *globalContext.gameRpcService);
}

int32_t UnlockedFeatureTriggeredTutorialStage::LandNumber() const {
    return std::as_const(*globalContext.player).coreInfo->landProgress->landNumber;
}
bool UnlockedFeatureTriggeredTutorialStage::ShouldLaunch() const {
    return LandNumber() == featureUnlockLevel() || (ComesLaterToo() && LandNumber() > featureUnlockLevel());
}
bool UnlockedFeatureTriggeredTutorialStage::IsCompleted() const {
    const bool isPast = LandNumber() > featureUnlockLevel() && !ComesLaterToo();
    return isPast || TriggeredTutorialStage::IsCompleted();
}
Routine UnlockedFeatureTriggeredTutorialStage::RunTutorial() {
    const LocalisationRepository& texts = *globalContext.localisation;
    auto* dialog = globalContext.rootUI->OpenFrom<FeatureUnlockedDialog>(
        dialogPath(), texts.GetTranslation("Standard_NewFeatureUnlocked"), texts.GetTranslation(messageKey1()));
    co_await UntilClosed(dialog);
}

// ---- Whose turn it is

TriggeredTutorialLauncher::TriggeredTutorialLauncher(GlobalContext& context) : globalContext(context) {}
TriggeredTutorialLauncher::~TriggeredTutorialLauncher() = default;

void TriggeredTutorialLauncher::GameOpened() {
    running.Stop();
    tutorialStages.clear();
    for (const auto& [place, make] : Catalogue()) tutorialStages.push_back(make(globalContext));
    ListenToBoard();
    NextStage(TutorialTriggerSources::GameOpened);
}

void TriggeredTutorialLauncher::ListenToBoard() {
    const MainDialog* main = globalContext.rootUI->GetMainDialog();
    const MergePage* page = main ? main->GetPage<MergePage>() : nullptr;
    if (!page) return;
    const auto tells = [this](auto& event, int32_t triggerSource) {
        event.RemoveAllOf(this);
        event.Add({this, [this, triggerSource](auto&&...) { NextStage(triggerSource); }});
    };
    MergeGrid& board = page->GetMergeGrid();
    QuestManager& quests = page->GetQuestManager();
    tells(board.onNewMergeItem, TutorialTriggerSources::NewMergeItem);
    tells(board.onNewCrateAddedToGrid, TutorialTriggerSources::NewCrateAdded);
    tells(board.onItemLevelUp, TutorialTriggerSources::MergeItemLevelUp);
    tells(quests.onNewQuestAdded, TutorialTriggerSources::QuestRecieved);
    tells(quests.onQuestCompleted, TutorialTriggerSources::QuestCompleted);
}

void TriggeredTutorialLauncher::NextStage(int32_t triggerSource) {
    StartNext(triggerSource, nullptr);
}
void TriggeredTutorialLauncher::StartNext(int32_t triggerSource, const TriggeredTutorialStage* justEnded) {
    if (running.Running() || MainTutorialLauncher::IsRunning(globalContext)) return;
    std::erase_if(tutorialStages, [](const auto& stage) { return stage->IsCompleted(); });
    for (const auto& stage : tutorialStages) {
        const bool isMeant = (triggerSource & ~stage->ShouldLaunchSources()) == 0 && stage.get() != justEnded;
        if (!isMeant || !stage->ShouldLaunch()) continue;
        running = StartRoutine(RunTutorial(stage.get(), triggerSource));
        return;
    }
}

Routine TriggeredTutorialLauncher::RunTutorial(TriggeredTutorialStage* stage, int32_t triggerSource) {
    do co_await NextFrame{};
    while (!TutorialSteps::MayLessonBegin(globalContext));
    globalContext.rootUI->GetMainDialog()->mainMenu().CloseMenu();
    co_await stage->RunTutorial();
    if (auto* overlay = globalContext.rootUI->GetDialog<TutorialUIDialog>("TutorialUIDialog")) overlay->HideAll();
    stage->CompleteTutorialStage();
    running = {};
    StartNext(triggerSource, stage);
}
