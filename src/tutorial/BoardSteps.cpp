// Steps on the merge board. Items go where the player drops them: a step is shown again from there.
#include "app/GameLogger.h"
#include "config/GameConfig.h"
#include "game/board/MergePage.h"
#include "game/board/view/MergeGrid.h"
#include "game/board/view/MergeGridCell.h"
#include "game/board/view/MergeItemGenerator.h"
#include "game/quests/QuestManager.h"
#include "model/PlayerCurrencyService.h"
#include "model/PlayerService.h"
#include "schema/board.h"
#include "schema/config.h"
#include "tutorial/TutorialSteps.h"
#include "tutorial/TutorialUIDialog.h"

namespace {

constexpr int kFirstRow = 2, kLastRow = 6;  // the middle of the board, and where merges are praised above it

Ref<Object> ShownItem(const MergeGrid& board, const Shared<MergeItemTO>& item) {
    const auto* view = board.GetView(item);
    return view ? view->object : nullptr;
}

void LightUpBoard(Guide& guide, const MergeGrid& board, const std::vector<Shared<MergeItemTO>>& items) {
    const int width = board.Context().Config().root->mergeBoardConfig->width;
    const auto add = [&](const Position& place) {
        if (const MergeGridCell* cell = board.GetCell(place)) guide.area.push_back(cell->object);
    };
    add(Position(0, kFirstRow));  // all of its width, as the praise is wider than a cell
    add(Position(width - 1, kLastRow));
    for (const auto& item : items) add(*std::as_const(*item).position);
}

}  // namespace

struct TutorialSteps::OneUse final : Witness {
    explicit OneUse(MergeGridItemViewBase* view) : generator(dynamic_cast<MergeItemGenerator*>(view)) {
        if (generator) generator->enableAutoGeneration = false;
    }
    ~OneUse() override {
        if (generator) generator->enableAutoGeneration = true;
    }
    const Ref<MergeItemGenerator> generator;  // null: the item is no generator
};

Routine TutorialSteps::Merge(Item item, Item twin, std::string words) {
    const GameConfig& config = globalContext.Config();
    const int32_t level = item->level;
    while (item->level == level && twin->level == level) {
        const MergeGrid& board = Board();
        if (!item->CanMerge(*twin, config) && !twin->CanMerge(*item, config)) co_await GiveUp();
        Guide guide{.gesture = Guide::Drag, .targets = {ShownItem(board, item), ShownItem(board, twin)}};
        guide.carried = globalContext.mergeItemService->LevelOf(*item)->iconName;
        LightUpBoard(guide, board, {item, twin});
        auto dropped = std::make_unique<Witness>();
        Board().onMergeItemMoved.Add<&Witness::Note>(dropped.get());
        if (!co_await Ask(std::move(guide), words, std::move(dropped))) co_await GiveUp();
    }
}

Routine TutorialSteps::Generate(Item generator, std::string words, Item about) {
    if (!globalContext.mergeItemService->DoesGridHaveEmptySpaces()) {
        GameLogger::Warn("Cannot use generator in tutorial as there are no spaces in the merge grid.");
        co_await GiveUp();
    }
    MergeGrid& board = Board();
    if (board.selectedMergeItem() != board.GetView(generator))
        board.SelectMergeItem(generator);  // then one tap will do
    Guide guide{.gesture = Guide::Tap, .targets = {ShownItem(board, generator)}};
    if (about) guide.area.push_back(ShownItem(board, about));
    guide.isPossible = [this, generator] {
        return generator->generatorInfo && !std::as_const(*generator).generatorInfo->generatorOutputs.empty() &&
               globalContext.mergeItemService->DoesGridHaveEmptySpaces() &&
               globalContext.playerCurrencyService->DoesPlayerHaveAnyEnergy(*globalContext.player->coreInfo);
    };
    auto generated = std::make_unique<OneUse>(board.GetView(generator));
    board.onNewMergeItem.Add<&Witness::Note>(generated.get());
    if (!co_await Ask(std::move(guide), std::move(words), std::move(generated))) co_await GiveUp();
}

Routine TutorialSteps::DoubleTap(Item item, std::string words) {
    MergeGrid& board = Board();
    Guide guide{.gesture = Guide::DoubleTap, .targets = {ShownItem(board, item)}};
    auto tapped = std::make_unique<OneUse>(board.GetView(item));
    board.onItemDoubleClicked.Add<&Witness::Note>(tapped.get());
    return Ask(std::move(guide), std::move(words), std::move(tapped));
}

// ---- Until something is there

TutorialSteps::Item TutorialSteps::FindItem(std::string_view itemId, MergeItemStatus status) const {
    return globalContext.mergeItemService->FindItem([&](const MergeItemTO& item) {
        return item.mergeItemStatus == status && item.bubbleStartTime == 0 && item.groupIdAndLevel() == itemId;
    });
}

TutorialSteps::Item TutorialSteps::FindGenerator(std::string_view groupId) const {
    const auto brings = [wanted = std::string(groupId) + "-1"](const ItemWeight& weight) {
        return weight.groupIdAndLevel == wanted;
    };
    return globalContext.mergeItemService->FindItem([&](const MergeItemTO& item) {
        if (item.mergeItemStatus != MergeItemStatus::Open || !item.generatorInfo) return false;
        const auto* kind = globalContext.Config().GetMergeGeneratorTemplate(item.generatorInfo->generatorId);
        return kind && std::ranges::any_of(kind->itemWeights, brings);
    });
}

// The two highest items that merge on the way to the wanted level.
static std::pair<Shared<MergeItemTO>, Shared<MergeItemTO>> FindTwins(const GlobalContext& context,
                                                                     const ItemLevelTemplate& wanted) {
    const auto& items = context.player->gameData->mergeItems;
    std::pair<Shared<MergeItemTO>, Shared<MergeItemTO>> best;
    for (size_t i = 0; i < items.size(); ++i) {
        const MergeItemTO& item = std::as_const(items)[i];
        if (item.groupId != wanted.GetID() || item.level >= wanted.GetLevel() ||
            item.mergeItemStatus != MergeItemStatus::Open || (best.first && best.first->level >= item.level))
            continue;
        for (size_t j = 0; j < items.size(); ++j) {
            if (item.CanMerge(std::as_const(items)[j], context.Config())) best = {items.At(i), items.At(j)};
        }
    }
    return best;
}

bool TutorialSteps::HasAnyOf(std::string_view groupId) const {
    return !PlayerService::GetAllOpenMergeItemsInGroup(*globalContext.player->gameData, groupId).empty();
}

Routine TutorialSteps::Obtain(std::string itemId, std::string wordsToGenerate) {
    const ItemLevelTemplate* wanted = globalContext.Config().GetMergeItemLevelById(itemId);
    if (!wanted) co_await GiveUp();
    while (!FindItem(itemId)) {
        const auto [item, twin] = FindTwins(globalContext, *wanted);
        if (item && co_await Merge(item, twin)) continue;
        const Item generator = item ? Item() : FindGenerator(wanted->GetID());
        if (!generator || !co_await Generate(generator, std::exchange(wordsToGenerate, {}))) co_await GiveUp();
    }
}

Routine TutorialSteps::UntilBoardRests() {
    constexpr double kSeconds = 5;  // a server that does not answer holds nobody up
    const auto rests = [this] {
        return !BoardPage().GetQuestManager().questAnimationInProgress() && !Board().IsAnyCellBeingUncovered();
    };
    co_await Until(std::ref(rests), 0, kSeconds);
}
