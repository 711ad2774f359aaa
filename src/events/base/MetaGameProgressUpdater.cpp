#include "events/base/MetaGameProgressUpdater.h"

#include "app/GlobalContext.h"
#include "config/GameConfig.h"
#include "events/base/MetaGameButtonUpdater.h"
#include "events/base/MetaGameProgressDisplayManager.h"
#include "model/MetaGameService.h"
#include "shop/RewardRoutines.h"
#include "social/boards/LeaderboardService.h"
#include "ui/RootUI.h"

UI_TEMPLATE(MetaGameProgressUpdater)

void MetaGameProgressUpdater::Init(GlobalContext& context, MetaGameProgressDisplayManager& buttons) {
    globalContext = &context;
    displayManager = &buttons;
    metaGamesToUpdate.clear();
}
void MetaGameProgressUpdater::AddMetaGameToUpdate(const MetaGameTemplate& event) {
    metaGamesToUpdate.push_back(event.id.str());
}

bool MetaGameProgressUpdater::UpdateProgress(Action onLevelRewardClaimed, Action onAllRewardsClaimed) {
    std::vector<Claim> claims;
    for (const std::string& id : metaGamesToUpdate) {
        const MetaGameTemplate* event = globalContext->Config().GetMetaGameById(id);
        if (!event) continue;
        MetaGame::Of(*event)->UpdateProgress(*globalContext);
        ClaimedLevels claimed = ClaimMetaGameLevels(*globalContext, *event);
        if (!claimed.empty()) claims.push_back({id, std::move(claimed)});
        if (MetaGame::Of(*event)->AsTournament()) {
            globalContext->leaderboardService->RefreshTournamentLeaderboard(*event, false);
        }
    }
    if (claims.empty()) {
        onAllRewardsClaimed();
        return false;
    }
    StartLastingRoutine(ShowClaims(std::move(claims), std::move(onLevelRewardClaimed), std::move(onAllRewardsClaimed)));
    return true;
}

// The balances have all of it by now.
Routine MetaGameProgressUpdater::ShowClaims(std::vector<Claim> claims, Action onLevel, Action onAll) {
    for (const Claim& claim : claims) {
        for (const ClaimedLevel& level : claim.levels) {
            while (displayManager->isDispensingTokens() || globalContext->rootUI->IsDialogOpen("RewardDialog")) {
                co_await NextFrame{};
            }
            ShopHelper::EventRewards rewards{
                .currencies = level.rewards, .bonuses = level.bonuses, .heldBack = level.heldBack};
            if (const MetaGameButtonUpdater* button = displayManager->GetMetaGameButton(claim.eventId)) {
                rewards.metaGameButtonPosition = button->GetButtonPosition();
            }
            ++animatingCurrencyCount;
            co_await ShopHelper::ShowMetaGameRewards_Routine(globalContext->rootUI, std::move(rewards), {});
            --animatingCurrencyCount;
            onLevel();
        }
    }
    onAll();
}
