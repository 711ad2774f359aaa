#include "events/lotto/FruitLotto.h"

#include "events/base/MetaGameManager.h"
#include "events/lotto/FruitLottoGameBoardDialog.h"
#include "events/lotto/LottoClaims.h"
#include "events/lotto/LottoOpening.h"
#include "schema/config.h"
#include "schema/currency.h"

META_GAME(FruitLotto)

MetaButtonProgressValues FruitLotto::GetButtonProgressValue(const PlayerTO& player, const MetaGameProgress&) const {
    int64_t owned = 0, wanted = 0;
    for (const MetaGameReward& column : event.columnRewards) {
        for (const CurrencyAmount& fruit : column.cost) {
            // Too much of one fruit helps no other.
            owned += std::min<int64_t>(Balance(player, fruit.currencyTemplateId), fruit.amount);
            wanted += fruit.amount;
        }
    }
    return {.progress = static_cast<int32_t>(owned), .maxProgress = static_cast<float>(wanted)};
}

bool FruitLotto::CanCallBingo(const PlayerCoreTO& core, const MetaGameProgress& progress) const {
    return !HasCalledBingo(progress) &&
           AmountOf(core.currencies, event.associatedCurrency) >= event.currencyAmountRequiredToCallBingo;
}

bool FruitLotto::IsComplete(const PlayerTO& player) const {
    const MetaGameProgress* progress = player.coreInfo->metaGameProgress.Find(event.id);
    return progress && HasCalledBingo(*progress) && std::ranges::all_of(event.columnRewards, [&](const auto& column) {
               return LottoClaims::IsClaimed(column, *progress);
           });
}

EventPrizes FruitLotto::TakeWhatIsLeft(MetaGameProgress& progress, const PlayerCoreTO& core,
                                       const GameConfig& config) const {
    EventPrizes left = LottoClaims::TakeReached(event.columnRewards, progress, core, config);
    if (!CanCallBingo(core, progress) || event.tournamentRewards.empty()) return left;
    progress.lastClaimedLevel = 1;
    left.Add({config.GetRewardKeyCurrencyAmounts(event.tournamentRewards[0].rewardKeys,
                                                 MetaGameService::GetRewardLandNumber(event.id, core))});
    return left;
}

void FruitLotto::ShowMetaGameDialog(GlobalContext& context, const MetaGameOpening& opening) const {
    OpenLotto<FruitLottoGameBoardDialog>(context, event, opening);
}

// ---- Columns that are full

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

}  // namespace

void FruitLotto::UpdateProgress(GlobalContext& context) const {
    std::vector<std::pair<int32_t, Rewards>> claimed;
    for (const MetaGameReward& column : event.columnRewards) {
        if (auto rewards = LottoClaims::Claim(context, event, column)) {
            claimed.emplace_back(column.level, std::move(*rewards));
        }
    }
    if (claimed.empty()) return;
    context.rootUI->StartRoutine(ShowClaimedColumns(&context, event.Clone(), std::move(claimed)));
}
