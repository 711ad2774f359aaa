#include "game/daily/DailyRewardService.h"

#include "analytics/AnalyticsHelper.h"
#include "app/GlobalContext.h"
#include "config/GameConfigHandler.h"
#include "model/PlayerCurrencyService.h"
#include "schema/land_progress.h"
#include "ui/DialogQueue.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"

void DailyRewardService::InitRewards(bool initialRewardSet, const PlayerTO& player) {
    if (!packs.days.empty()) return;
    packs = DailyPacks::Of(*player.coreInfo, *gameConfigHandler.Config().root->dailyLoginConfig, initialRewardSet);
}

const DailyRewardPack* DailyRewardService::GetDayDailyRewards(int day) const {
    const bool isKnown = day >= 1 && day <= static_cast<int>(packs.days.size());
    return isKnown ? &packs.days[static_cast<size_t>(day) - 1] : nullptr;
}
const DailyRewardPack* DailyRewardService::GetGiftRewards(const PlayerTO& player) const {
    return DailyPacks::Find(packs.gifts, player.coreInfo->loginDays);
}

void DailyRewardService::OnLogin(GlobalContext& context, bool isNewDay, bool initialRewardSet) {
    InitRewards(initialRewardSet, *context.player);
    if (isNewDay) ShowDailyRewardDialog(context);
}

// Chests of the day wait among those that the player may open.
void DailyRewardService::ShowDailyRewardDialog(GlobalContext& context) {
    const PlayerTO& player = *context.player;
    CurrencyList rewards;
    for (const DailyRewardPack* pack : {GetDayDailyRewards(GetDayRewardNumber(player)), GetGiftRewards(player)}) {
        if (!pack) continue;
        const CurrencyList given =
            context.Config().GetRewardKeyCurrencyAmounts(pack->rewardKeys, player.coreInfo->landProgress->landNumber);
        rewards = PlayerCurrencyService::CombineCurrencyLists(rewards, given);
    }
    if (rewards.empty()) return;
    context.analyticsHelper->LogGainCurrency("DailyLogin", rewards);
    context.dialogQueue->AddPopupToQueue({&context, [&context, rewards](Action whenClosed) {
                                              MainDialog* main = context.rootUI->GetMainDialog();
                                              main ? main->AddCurrencyWithRewardAnimation(rewards, whenClosed)
                                                   : whenClosed();
                                          }});
}
