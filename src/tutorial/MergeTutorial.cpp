// The first lesson: what lies on the beach becomes a kitchen, and the kitchen brings what the first customer wants.
#include "analytics/AnalyticsHelper.h"
#include "config/GameConfig.h"
#include "game/board/items/MergeItemService.h"
#include "schema/board.h"
#include "schema/config.h"
#include "schema/quests.h"
#include "tutorial/UITutorialStage.h"

namespace {

class MergeTutorialStage final : public UITutorialStage {
public:
    using UITutorialStage::UITutorialStage;

    Routine RunTutorial() override {
        const Shared<const InitPlayerConfig> start = globalContext.Config().root->newPlayerConfig;
        const auto& moves = start->tutorialMergeMoves;
        const QuestTemplate* quest =
            start->initialQuestIds.empty() ? nullptr : globalContext.Config().GetQuestById(start->initialQuestIds[0]);
        if (!quest || moves.empty()) co_return;  // there is nothing to teach
        const std::string kitchen = NextLevelOf(moves[moves.size() - 1].endPositionItemId),
                          wanted = quest->itemLevelsRequired[0].str();

        globalContext.analyticsHelper->LogTutorialStep(initialStage, "Start Tutorial");
        if (!co_await GoTo(MainDialogPageType::Merge)) co_return;
        if (At(*moves[0].fromPosition, moves[0].fromPositionItemId))
            co_await Talk("Tutorial_Merge_1", "Tutorial_Merge_2", "Tutorial_Merge_3");
        for (const TutorialMergeGridMove& move : moves) {
            const Item item = At(*move.fromPosition, move.fromPositionItemId),
                       twin = At(*move.endPosition, move.endPositionItemId);
            if (item && twin) co_await Merge(item, twin, "Tutorial_Merge_3");
        }
        if (!co_await Obtain(kitchen, "Tutorial_Merge_3")) co_return;  // players drop things elsewhere
        const Item generator = FindItem(kitchen);
        if (!MergeItemService::HasGeneratorBeenUsed(*generator)) co_await Generate(generator, "Tutorial_Generator_1");
        co_await Obtain(wanted, "Tutorial_Merge_3");
    }

private:
    Item At(const Position& place, const protobuf::Str& itemId) const {  // none: something else lies there
        const Item item = globalContext.mergeItemService->GetMergeItem(place);
        return item && item->groupIdAndLevel() == itemId ? item : Item();
    }
    std::string NextLevelOf(const protobuf::Str& itemId) const {
        const ItemLevelTemplate* level = globalContext.Config().GetMergeItemLevelById(itemId);
        return std::string(level->GetID()) + "-" + std::to_string(level->GetLevel() + 1);
    }
};

}  // namespace
MAIN_TUTORIAL(0, MergeTutorialStage)
