#include "game/daily/DailyRewardService.h"

#include "analytics/AnalyticsHelper.h"
#include "app/GlobalContext.h"
#include "config/GameConfigHandler.h"
#include "game/daily/DailyRewardDialog.h"
#include "model/PlayerCurrencyService.h"
#include "schema/config.h"
#include "ui/DialogQueue.h"
#include "ui/RootUI.h"
#include "ui/main/MenuEntry.h"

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
    return isKnown ? &packs.gifts[giftIndex] : nullptr;
}

void DailyRewardService::OnLogin(GlobalContext& context, bool isNewDay, bool initialRewardSet) {
    InitRewards(initialRewardSet, *context.player);
    if (isNewDay) ShowDailyRewardDialog(context, true);
}

CurrencyList DailyRewardService::CurrenciesOf(const DailyRewardPack* pack, const GlobalContext& context) {
    if (!pack) return {};
    return context.Config().GetRewardKeyCurrencyAmounts(pack->rewardKeys, context.LandNumber());
}

void DailyRewardService::ShowDailyRewardDialog(GlobalContext& context, bool startup) {
    HeldBack ofDay, gift;  // the server has added them; they count when the player collects them
    if (startup) {
        const PlayerTO& player = *context.player;
        const CurrencyList day = CurrenciesOf(GetDayDailyRewards(GetDayRewardNumber(player)), context);
        const CurrencyList extra = CurrenciesOf(GetGiftRewards(GetGiftIndex(player)), context);
        ofDay = HeldBack(*context.playerCurrencyService, day);
        gift = HeldBack(*context.playerCurrencyService, extra);
        const CurrencyList rewards = PlayerCurrencyService::CombineCurrencyLists(day, extra);
        if (!rewards.empty()) context.analyticsHelper->LogGainCurrency("DailyLogin", rewards);
    }
    const auto open = [&context, startup, ofDay, gift](const Action& whenOver) {
        auto* dialog = context.rootUI->Open<DailyRewardDialog>(startup);
        if (!dialog) return;
        dialog->onRewardAnimationEnd = dialog->onCloseWithoutReward = whenOver;
        dialog->rewardOfDay = ofDay;
        dialog->gift = gift;
    };
    context.dialogQueue->AddPopupToQueue({&context, open});
}

MENU_ENTRY(dailyRewardButton,
           {.label = "DailyLogin_Title",
            .unlockLand = [](const RootConfig& root) -> int32_t {
                return root.dailyLoginConfig->levelThatDailyLoginUnlock;
            },
            .lockedMessage = "MainMenu_DailyRewardLocked",
            .open = [](GlobalContext& context) { context.dailyRewardService->ShowDailyRewardDialog(context, false); }})
