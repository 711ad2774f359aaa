// The second lesson: what a customer wanted is there, and is handed over.
#include "analytics/AnalyticsHelper.h"
#include "config/GameConfig.h"
#include "engine/ui/Button.h"
#include "game/board/MergePage.h"
#include "game/quests/QuestManager.h"
#include "game/quests/QuestView.h"
#include "schema/config.h"
#include "tutorial/UITutorialStage.h"

namespace {

class FirstQuestTutorialStage final : public UITutorialStage {
public:
    using UITutorialStage::UITutorialStage;
    Routine RunTutorial() override;
};

Routine FirstQuestTutorialStage::RunTutorial() {
    globalContext.analyticsHelper->LogTutorialStep(initialStage, "First Quest");
    const std::string questId = globalContext.Config().root->newPlayerConfig->initialQuestIds[0].str();
    QuestManager& quests = BoardPage().GetQuestManager();
    while (const Ref<QuestView> quest = quests.GetQuestViewByID(questId)) {
        speaker = quest->Quest().questGiverSpriteName.str();
        if (quest->IsComplete() && co_await GoTo(MainDialogPageType::Merge)) {
            if (quest) co_await Press(&quest->completeQuestButton(), "Tutorial_Quest_1", quest->object);
        } else {
            LetPlay();  // the board has what it takes
            co_await NextFrame{};
        }
        while (quests.questAnimationInProgress()) co_await NextFrame{};
    }
}

}  // namespace
MAIN_TUTORIAL(1, FirstQuestTutorialStage)
