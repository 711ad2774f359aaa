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

        if (!co_await TurnTo(MainDialogPageType::Merge)) co_return;
        globalContext.analyticsHelper->LogTutorialStep(initialStage, "Start Tutorial");
        const auto isPossible = [this](const TutorialMergeGridMove& move) {
            return At(*move.fromPosition, move.fromPositionItemId) && At(*move.endPosition, move.endPositionItemId);
        };
        if (isPossible(moves[0])) co_await Talk("Tutorial_Merge_1", "Tutorial_Merge_2", "Tutorial_Merge_3");
        for (const TutorialMergeGridMove& move : moves) {
            if (isPossible(move))
                co_await Merge(At(*move.fromPosition, move.fromPositionItemId),
                               At(*move.endPosition, move.endPositionItemId));
        }
        if (!co_await Obtain(kitchen, {})) co_return;  // players drop things elsewhere
        const Item generator = FindItem(kitchen);
        if (!MergeItemService::HasGeneratorBeenUsed(*generator)) co_await Generate(generator, "Tutorial_Generator_1");
        co_await Obtain(wanted, {});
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
