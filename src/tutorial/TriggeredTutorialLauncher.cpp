#include "tutorial/TriggeredTutorialLauncher.h"

#include <map>

#include "app/LocalisationRepository.h"
#include "game/board/MergePage.h"
#include "game/board/view/MergeGrid.h"
#include "game/quests/QuestManager.h"
#include "model/PlayerService.h"
#include "tutorial/MainTutorialLauncher.h"
#include "tutorial/TriggeredTutorialStage.h"
#include "tutorial/TutorialProgress.h"
#include "tutorial/TutorialUIDialog.h"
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

std::vector<std::string> TriggeredTutorialStage::AllFlags(GlobalContext& context) {
    std::vector<std::string> flags;
    for (const auto& [place, make] : Catalogue()) flags.push_back(make(context)->tutorialFlag());
    return flags;
}

bool TriggeredTutorialStage::IsCompleted() const {
    return PlayerService::HasCompletedTutorialFlag(*globalContext.player->gameData, tutorialFlag());
}
void TriggeredTutorialStage::CompleteTutorialStage() {
    TutorialProgress::CompleteTutorialFlag(*globalContext.player->gameData, tutorialFlag(),
                                           *globalContext.gameRpcService);
}

int32_t UnlockedFeatureTriggeredTutorialStage::LandNumber() const {
    return globalContext.LandNumber();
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
    lessons.clear();
    for (const auto& [place, make] : Catalogue()) {
        if (place != TriggeredTutorialStage::kOnlyWhenAskedFor) lessons.push_back({make(globalContext)});
    }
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

void TriggeredTutorialLauncher::LandLeft() {
    for (Lesson& lesson : lessons) {
        if (lesson.stage->ShouldLaunchSources() & TutorialTriggerSources::LandCompleted) lesson.calledBy = 0;
    }
}

void TriggeredTutorialLauncher::NextStage(int32_t triggerSource) {
    MainDialog* main = globalContext.rootUI->GetMainDialog();
    if (!main || MainTutorialLauncher::IsRunning(globalContext)) return;
    Call(triggerSource, nullptr);
    // Lessons end with the main screen, as what they show does.
    if (!running.Running()) running = main->StartLastingRoutine(TeachOneAfterTheOther());
}

void TriggeredTutorialLauncher::Call(int32_t triggerSource, const TriggeredTutorialStage* justEnded) {
    for (Lesson& lesson : lessons) {
        const bool isMeant = (triggerSource & ~lesson.stage->ShouldLaunchSources()) == 0;
        if (isMeant && lesson.stage.get() != justEnded) lesson.calledBy = triggerSource;
    }
}

TriggeredTutorialLauncher::Lesson* TriggeredTutorialLauncher::FindNext() {
    std::erase_if(lessons, [](const Lesson& lesson) { return lesson.stage->IsCompleted(); });
    const MainDialogPageType shown = globalContext.rootUI->GetMainDialog()->CurrentPageType();
    for (Lesson& lesson : lessons) {
        if (lesson.calledBy == 0) continue;
        const MainDialogPageType page = lesson.stage->Page();
        if (!lesson.stage->ShouldLaunch()) {
            lesson.calledBy = 0;
        } else if (page == MainDialogPageType::None || page == shown) {
            return &lesson;
        }
    }
    return nullptr;
}

Routine TriggeredTutorialLauncher::TeachOneAfterTheOther() {
    constexpr double kSecondsBetween = 0.2;  // a lesson may wait long for its page
    const auto isCalled = [](const Lesson& lesson) { return lesson.calledBy != 0; };
    while (std::any_of(lessons.begin(), lessons.end(), isCalled)) {
        co_await Wait{kSecondsBetween};
        Lesson* next = TutorialSteps::MayLessonBegin(globalContext) ? FindNext() : nullptr;
        if (!next) continue;
        const int32_t triggerSource = std::exchange(next->calledBy, 0);
        TriggeredTutorialStage* stage = next->stage.get();
        co_await Teach(*stage);
        Call(triggerSource, stage);
    }
    running = {};
}

Routine TriggeredTutorialLauncher::Teach(TriggeredTutorialStage& stage) {
    co_await stage.RunTutorial();
    TutorialUIDialog::HideAll(globalContext);
    stage.CompleteTutorialStage();
}

// ---- For developers

void TriggeredTutorialLauncher::TeachNow(std::string_view flag) {
    for (const auto& [place, make] : Catalogue()) {
        std::unique_ptr<TriggeredTutorialStage> stage = make(globalContext);
        if (stage->tutorialFlag() != flag) continue;
        running.Stop();
        TutorialUIDialog::HideAll(globalContext);
        running = globalContext.rootUI->GetMainDialog()->StartLastingRoutine(TeachFirst(std::move(stage)));
    }
}
Routine TriggeredTutorialLauncher::TeachFirst(std::unique_ptr<TriggeredTutorialStage> stage) {
    while (!TutorialSteps::MayLessonBegin(globalContext)) co_await NextFrame{};
    if (stage->Page() != MainDialogPageType::None)
        globalContext.rootUI->GetMainDialog()->SetPageImmediate(stage->Page());
    co_await Teach(*stage);
    co_await TeachOneAfterTheOther();
}
