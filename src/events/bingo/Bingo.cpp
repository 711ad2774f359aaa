#include "events/bingo/Bingo.h"

#include "analytics/AnalyticsHelper.h"
#include "app/GlobalContext.h"
#include "app/ServerTime.h"
#include "events/bingo/BingoBallsDialog.h"
#include "events/bingo/BingoGameBoardDialog.h"
#include "events/tournament/TournamentOf.h"
#include "model/events/BingoRules.h"
#include "net/AuditChange.h"
#include "net/AuditedCurrencies.h"
#include "net/Enact.h"
#include "schema/event_audits.h"
#include "schema/progress.h"
#include "ui/RootUI.h"

namespace {

template <class T, class Dialog>
class BingoOf final : public TournamentOf<T> {
public:
    using TournamentOf<T>::TournamentOf;

    // A player without points reads how to get one.
    void ShowMetaGameDialog(GlobalContext& context, const MetaGameOpening& opening) const override {
        const bool hasPoints =
            context.playerCurrencyService->HasEnoughCurrency(*context.player->coreInfo, event.associatedCurrency, 1);
        if (opening.openingOnLaunch || !hasPoints) return ShowTournamentPopup(context, event, opening);
        context.rootUI->Open<Dialog>(event, opening.onClosed);
    }
    std::string_view GetDispenseTokenSpriteName(const GameConfig&) const override { return event.tokenIcon; }

protected:
    using TournamentOf<T>::event;
};
using Bingo = BingoOf<BingoTournamentMetaGameTemplate, BingoGameBoardDialog>;
using BingoWithBalls = BingoOf<BingoTournamentVersion2MetaGameTemplate, BingoV2GameBoardDialog>;

}  // namespace
META_GAME_UI(Bingo)
META_GAME_UI(BingoWithBalls)

CurrencyList ClaimBingoLines(GlobalContext& context, const BingoTournamentVersion2MetaGameTemplate& event) {
    PlayerCoreTO& core = *context.player->coreInfo;
    const GameConfig& config = context.Config();
    const int64_t now = context.serverTime->NowMs();
    const MetaGameProgress& progress = MetaGameService::GetMetaGameProgress(*context.player, event, config, now);
    const int32_t lines = BingoWithBallsRules::GetNumberOfCompletedLinesInBingoGame(progress);
    const int32_t land = MetaGameService::GetRewardLandNumber(event.id, core);
    const AuditedCurrencies currencies(core.currencies);
    const auto change = std::make_shared<ClaimMetaGameRewardsAuditChange>();
    CurrencyList won;
    for (int32_t line = progress.lastClaimedLevel + 1; line <= lines; ++line) {
        const MetaGameReward* next = event.rewards.Find(line);
        if (!next) break;
        won = PlayerCurrencyService::CombineCurrencyLists(won,
                                                          config.GetRewardKeyCurrencyAmounts(next->rewardkeys, land));
        change->audit.rewardLevelsToClaim.push_back(line);
    }
    if (change->audit.rewardLevelsToClaim.empty()) return {};
    context.playerCurrencyService->TopUpCurrency(core, won);
    change->audit.metaGameId = event.id;
    Enact(context, change, currencies);
    context.analyticsHelper->LogGainCurrency("MetaGame", won, event.id);
    return won;
}
