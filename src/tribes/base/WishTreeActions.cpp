#include "tribes/base/WishTreeActions.h"

#include "analytics/AnalyticsHelper.h"
#include "app/GlobalContext.h"
#include "app/ServerTime.h"
#include "config/GameConfig.h"
#include "engine/core/Contains.h"
#include "model/Days.h"
#include "model/PlayerHelper.h"
#include "model/PlayerService.h"
#include "net/AuditChange.h"
#include "net/AuditedCurrencies.h"
#include "net/Enact.h"
#include "schema/config.h"
#include "schema/land_progress.h"
#include "schema/tribe.h"
#include "schema/tribe_audits.h"

Shared<TribeTO> WishTreeActions::OwnTribe(const GlobalContext& context) {
    const PlayerTO& player = context.Player();
    if (!PlayerHelper::IsPlayerInTribe(*player.coreInfo, context.Config())) return {};
    return player.tribeInfos.Get(player.coreInfo->playerTribeInfo->tribeId);
}

std::vector<WishTreeLevel> WishTreeActions::LevelsOf(const GlobalContext& context, const TribeTO& tribe) {
    return WishTree::LevelsOf(context.Player(), tribe, context.Config());
}

ClaimedWishes WishTreeActions::ClaimAll(GlobalContext& context) {
    const Shared<const TribeTO> tribe = OwnTribe(context);
    if (!tribe) return {};
    std::vector<int32_t> regular, additional;
    for (const WishTreeLevel& level : LevelsOf(context, *tribe)) {
        regular.push_back(level.regular->level);
        additional.push_back(level.additional->level);
    }
    return Claim(context, regular, additional);
}
ClaimedWishes WishTreeActions::Claim(GlobalContext& context, const std::vector<int32_t>& regularLevels,
                                     const std::vector<int32_t>& additionalLevels) {
    const Shared<TribeTO> tribe = OwnTribe(context);
    if (!tribe) return {};
    PlayerCoreTO& core = *context.player->coreInfo;
    const auto change = std::make_shared<TribeClaimWishTreeRewardAuditChange>();
    const AuditedCurrencies currencies(core.currencies);
    ClaimedWishes claimed;
    const auto take = [&](const WishTreeReward& reward, protobuf::List<int32_t>& told) {
        told.insert(told.begin(), reward.level);
        const int32_t land = std::as_const(core).landProgress->landNumber;
        for (const CurrencyAmount& amount : context.Config().GetRewardKeyCurrencyAmounts(reward.rewardKeys, land)) {
            claimed.currencies.Add(amount.Clone());
        }
        for (const protobuf::Str& chest : reward.chestIds) {
            claimed.chestIds.emplace_back(chest);
            change->audit.chestsGained.push_back(chest);
        }
    };
    std::vector<WishTreeLevel> levels = LevelsOf(context, *tribe);
    std::ranges::reverse(levels);  // the best gifts are shown first
    for (const WishTreeLevel& level : levels) {
        if (level.regularState == TreeRewardState::Open && Contains(regularLevels, level.regular->level)) {
            take(*level.regular, change->audit.regularRewardLevels);
        }
    }
    for (const WishTreeLevel& level : levels) {
        if (level.additionalState == TreeRewardState::Open && Contains(additionalLevels, level.additional->level)) {
            take(*level.additional, change->audit.additionalRewardLevels);
        }
    }
    if (claimed.currencies.empty() && claimed.chestIds.empty()) return claimed;
    context.playerCurrencyService->TopUpCurrency(core, claimed.currencies);
    change->audit.tribeId = tribe->tribeId;
    // Gifts of a tree that is over are dated to its last moment: otherwise those of the next tree would count as
    // claimed.
    change->audit.time =
        std::min(context.serverTime->NowMs(), EndOfWishTree(*std::as_const(tribe), context.Config()) - 1);
    Enact(context, change, currencies);
    context.analyticsHelper->LogTribeWishTreeClaim(tribe->tribeId, change->audit.regularRewardLevels,
                                                   change->audit.additionalRewardLevels);
    return claimed;
}
