#include "tutorial/TriggeredTutorialLauncher.h"

#include <map>

#include "app/LocalisationRepository.h"
#include "model/PlayerService.h"
#include "schema/land_progress.h"
#include "tutorial/TriggeredTutorialStage.h"
#include "ui/Assured.h"
#include "ui/DialogQueue.h"
#include "ui/FeatureUnlockedDialog.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"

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

int32_t UnlockedFeatureTriggeredTutorialStage::LandNumber() const {
    return std::as_const(*globalContext.player).coreInfo->landProgress->landNumber;
}
bool UnlockedFeatureTriggeredTutorialStage::ShouldLaunch() const {
    return LandNumber() == featureUnlockLevel();
}
bool UnlockedFeatureTriggeredTutorialStage::IsCompleted() const {
    return LandNumber() > featureUnlockLevel() || TriggeredTutorialStage::IsCompleted();
}
Routine UnlockedFeatureTriggeredTutorialStage::RunTutorial() {
    auto* dialog = globalContext.rootUI->ShowDialogByDefault<FeatureUnlockedDialog>(dialogPath());
    if (!dialog) co_return;
    const LocalisationRepository& texts = *globalContext.localisation;
    dialog->Init(texts.GetTranslation("Standard_NewFeatureUnlocked"), texts.GetTranslation(messageKey1()));
    Answer<bool> seen;
    const Action tell = Assured(Unowned([seen] { seen(true); }));
    dialog->Closed.Add(Unowned([tell](const std::string&) { tell(); }));
    co_await seen;
}

// ---- Whose turn it is

TriggeredTutorialLauncher::TriggeredTutorialLauncher(GlobalContext& context) : globalContext(context) {}
TriggeredTutorialLauncher::~TriggeredTutorialLauncher() = default;

void TriggeredTutorialLauncher::GameOpened() {
    running.Stop();
    tutorialStages.clear();
    for (const auto& [place, make] : Catalogue()) tutorialStages.push_back(make(globalContext));
    NextStage(TutorialTriggerSources::GameOpened);
}

void TriggeredTutorialLauncher::NextStage(int32_t triggerSource) {
    if (running.Running()) return;
    std::erase_if(tutorialStages, [](const auto& stage) { return stage->IsCompleted(); });
    for (const auto& stage : tutorialStages) {
        if ((triggerSource & ~stage->ShouldLaunchSources()) != 0 || !stage->ShouldLaunch()) continue;
        running = StartRoutine(RunTutorial(stage.get(), triggerSource));
        return;
    }
}

bool TriggeredTutorialLauncher::IsMainDialogBusy() const {
    const RootUI& rootUI = *globalContext.rootUI;
    const MainDialog* main = rootUI.GetMainDialog();
    const MainDialogPage* page = main ? main->GetCurrentPage() : nullptr;
    return !page || !page->CanChangePage() || globalContext.dialogQueue->hasQueuedPopups() || !rootUI.IsMainDialogTop();
}

Routine TriggeredTutorialLauncher::RunTutorial(TriggeredTutorialStage* stage, int32_t triggerSource) {
    do co_await NextFrame{};
    while (IsMainDialogBusy());
    co_await stage->RunTutorial();
    PlayerService::CompleteTutorialFlag(*globalContext.player->gameData, stage->tutorialFlag(),
                                        *globalContext.gameRpcService);
    running = {};
    NextStage(triggerSource);
}
