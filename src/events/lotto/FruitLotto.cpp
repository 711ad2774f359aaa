// How the fruit lotto opens, and shows the columns that it has paid.
#include "events/lotto/FruitLottoGameBoardDialog.h"
#include "events/lotto/LottoClaims.h"
#include "events/lotto/LottoOpening.h"
#include "game/board/MetaGameManager.h"

namespace {

constexpr const char* kFruitBoard = "FruitLottoDialog";

// The columns were claimed before, since showing them may take a while, or be cut off.
Routine ShowClaimedColumns(Ref<GlobalContext> context, Shared<FruitLottoTournamentMetaGameTemplate> event,
                           std::vector<std::pair<int32_t, Rewards>> claimed) {
    constexpr double kLookSeconds = 2;
    co_await MetaGameManager::UntilBoardMayOpen(context, kFruitBoard);
    if (!context->rootUI->GetDialog(kFruitBoard)) OpenLottoBoard<FruitLottoGameBoardDialog>(*context, *event, {});
    for (auto& [column, rewards] : claimed) {
        co_await Wait{kLookSeconds};
        co_await LottoClaims::ShowReward(context, kFruitBoard, column + 1, std::move(rewards));
    }
}

class FruitLotto final : public MetaGameUIOf<FruitLottoTournamentMetaGameTemplate> {
public:
    using MetaGameUIOf::MetaGameUIOf;

    void ShowMetaGameDialog(GlobalContext& context, const MetaGameOpening& opening) const override {
        OpenLotto<FruitLottoGameBoardDialog>(context, event, opening);
    }
    void UpdateProgress(GlobalContext& context) const override {
        std::vector<std::pair<int32_t, Rewards>> claimed;
        for (const MetaGameReward& column : event.columnRewards) {
            if (auto rewards = LottoClaims::Claim(context, event, column)) {
                claimed.emplace_back(column.level, std::move(*rewards));
            }
        }
        if (claimed.empty()) return;
        context.rootUI->StartRoutine(ShowClaimedColumns(&context, event.Clone(), std::move(claimed)));
    }
};

}  // namespace
META_GAME_UI(FruitLotto)
