// The first lesson: what lies on the beach becomes a kitchen, and the kitchen brings what the first customer wants.
#include "analytics/AnalyticsHelper.h"
#include "config/GameConfig.h"
#include "model/board/MergeItemService.h"
#include "schema/board.h"
#include "schema/config.h"
#include "schema/quests.h"
#include "tutorial/UITutorialStage.h"

namespace {

class MergeTutorialStage final : public UITutorialStage {
public:
    using UITutorialStage::UITutorialStage;

    Routine RunTutorial() override {
        const InitPlayerConfig& start = *globalContext.Config().root->newPlayerConfig;
        const TutorialMergeGridMove &firstMove = start.tutorialMergeMoves[0],
                                    &lastMove = start.tutorialMergeMoves[start.tutorialMergeMoves.size() - 1];
        const QuestTemplate* quest = globalContext.Config().GetQuestById(start.initialQuestIds[0]);
        const std::string kitchen = NextLevelOf(lastMove.endPositionItemId),
                          wanted = quest->itemLevelsRequired[0].str();

        globalContext.analyticsHelper->LogTutorialStep(initialStage, "Start Tutorial");
        if (!co_await GoTo(MainDialogPageType::Merge)) co_return;
        const Item first = globalContext.mergeItemService->GetMergeItem(*firstMove.fromPosition);
        const bool isUntouched = first && first->groupIdAndLevel() == firstMove.fromPositionItemId;
        if (isUntouched) co_await Talk("Tutorial_Merge_1", "Tutorial_Merge_2", "Tutorial_Merge_3");
        if (!co_await Obtain(kitchen, "Tutorial_Merge_3")) co_return;
        const Item generator = FindItem(kitchen);
        if (!MergeItemService::HasGeneratorBeenUsed(*generator)) co_await Generate(generator, "Tutorial_Generator_1");
        co_await Obtain(wanted, "Tutorial_Merge_3");
    }

private:
    std::string NextLevelOf(const protobuf::Str& itemId) const {
        const ItemLevelTemplate* level = globalContext.Config().GetMergeItemLevelById(itemId);
        return std::string(level->GetID()) + "-" + std::to_string(level->GetLevel() + 1);
    }
};

}  // namespace
MAIN_TUTORIAL(0, MergeTutorialStage)
