#include "game/daily/DailyRewardService.h"

#include "analytics/AnalyticsHelper.h"
#include "app/GlobalContext.h"
#include "config/GameConfigHandler.h"
#include "game/daily/DailyRewardDialog.h"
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

int DailyRewardService::GetGiftIndex(const PlayerTO& player) const {
    const DailyRewardPack* gift = DailyPacks::Find(packs.gifts, player.coreInfo->loginDays);
    for (size_t i = 0; i < packs.gifts.size(); ++i) {
        if (&packs.gifts[i] == gift) return static_cast<int>(i);
    }
    return -1;
}
const DailyRewardPack* DailyRewardService::GetGiftRewards(int giftIndex) const {
    const bool isKnown = giftIndex >= 0 && giftIndex < static_cast<int>(packs.gifts.size());
    return isKnown ? &packs.gifts[static_cast<size_t>(giftIndex)] : nullptr;
}

void DailyRewardService::OnLogin(GlobalContext& context, bool isNewDay, bool initialRewardSet) {
    InitRewards(initialRewardSet, *context.player);
    if (isNewDay) ShowDailyRewardDialog(context, true);
}

// They count up when the player collects what the server has added.
void DailyRewardService::ShowBalancesWithoutTodaysRewards(GlobalContext& context) const {
    const PlayerTO& player = *context.player;
    CurrencyList rewards;
    for (const DailyRewardPack* pack :
         {GetDayDailyRewards(GetDayRewardNumber(player)), GetGiftRewards(GetGiftIndex(player))}) {
        if (!pack) continue;
        const CurrencyList given =
            context.Config().GetRewardKeyCurrencyAmounts(pack->rewardKeys, player.coreInfo->landProgress->landNumber);
        rewards = PlayerCurrencyService::CombineCurrencyLists(rewards, given);
    }
    if (rewards.empty()) return;
    context.analyticsHelper->LogGainCurrency("DailyLogin", rewards);
    MainDialog* main = context.rootUI->GetMainDialog();
    for (const CurrencyAmount& reward : rewards) {
        const CurrencyTemplate* known = context.Config().GetCurrencyById(reward.currencyTemplateId);
        if (main && known) main->AddCurrency(known->currencyType, -reward.amount);
    }
}

void DailyRewardService::ShowDailyRewardDialog(GlobalContext& context, bool startup) {
    if (startup) ShowBalancesWithoutTodaysRewards(context);
    const auto open = [&context, startup](const Action& whenOver) {
        auto* dialog = context.rootUI->Open<DailyRewardDialog>(startup);
        if (dialog) dialog->onRewardAnimationEnd = dialog->onCloseWithoutReward = whenOver;
    };
    context.dialogQueue->AddPopupToQueue({&context, open});
}
