#include "game/daily/DailyRewardService.h"

#include "analytics/AnalyticsHelper.h"
#include "app/GlobalContext.h"
#include "config/GameConfigHandler.h"
#include "engine/device/Preferences.h"
#include "game/daily/DailyRewardDialog.h"
#include "model/PlayerCurrencyService.h"
#include "schema/config.h"
#include "ui/DialogQueue.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"
#include "ui/main/MenuEntry.h"

void DailyRewardService::InitRewards(bool initialRewardSet, const PlayerTO& player) {
    if (!packs.days.empty()) return;
    packs = DailyPacks::Of(*player.coreInfo, *gameConfigHandler.Config().root->dailyLoginConfig, initialRewardSet);
}

const DailyRewardPack* DailyRewardService::GetDayDailyRewards(int day) const {
    return packs.OfDay(day);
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

// ---- What the player has yet to see of today's rewards: all of them, or only the gift that comes last

static constexpr const char* kUnseen = "dailyRewardUnseen";

static std::string All(const PlayerTO& player) {
    return player.playerId + "/" + std::to_string(player.coreInfo->loginDays);
}
static std::string GiftOnly(const PlayerTO& player) {
    return All(player) + "/gift";
}

void DailyRewardService::NoteGiven(const PlayerTO& player) {
    Preferences::SetString(kUnseen, All(player));
}
void DailyRewardService::OnLogin(GlobalContext& context, bool isNewDay, bool initialRewardSet) {
    const PlayerTO& player = *context.player;
    packs = {};  // the first week may be over since the last login
    InitRewards(initialRewardSet, player);
    const CurrencyList given = PlayerCurrencyService::CombineCurrencyLists(OfToday(context), GiftOfToday(context));
    if (isNewDay && !given.empty()) context.analyticsHelper->LogGainCurrency("DailyLogin", given);
    const std::string unseen = Preferences::GetString(kUnseen);
    if (unseen == All(player)) ShowDailyRewardDialog(context, true);
    if (unseen == GiftOnly(player)) ShowGift(context);
}
void DailyRewardService::NoteCollected(const PlayerTO& player) const {
    if (GetGiftIndex(player) < 0) {
        NoteAllSeen();
    } else {
        Preferences::SetString(kUnseen, GiftOnly(player));
    }
}
void DailyRewardService::NoteAllSeen() {
    Preferences::Delete(kUnseen);
}

void DailyRewardService::ShowGift(GlobalContext& context) const {
    const HeldBack gift(*context.playerCurrencyService, GiftOfToday(context));
    const auto open = [&context, gift](const Action& whenOver) {
        DailyRewardDialog::ShowGift(context, gift, whenOver);
    };
    context.dialogQueue->AddPopupToQueue({context.rootUI->GetMainDialog(), open});  // the next login shows it anew
}

CurrencyList DailyRewardService::CurrenciesOf(const DailyRewardPack* pack, const GlobalContext& context) {
    if (!pack) return {};
    return context.Config().GetRewardKeyCurrencyAmounts(pack->rewardKeys, context.LandNumber());
}
CurrencyList DailyRewardService::OfToday(const GlobalContext& context) const {
    return CurrenciesOf(GetDayDailyRewards(GetDayRewardNumber(*context.player)), context);
}
CurrencyList DailyRewardService::GiftOfToday(const GlobalContext& context) const {
    return CurrenciesOf(GetGiftRewards(GetGiftIndex(*context.player)), context);
}

void DailyRewardService::ShowDailyRewardDialog(GlobalContext& context, bool startup) {
    HeldBack ofDay, gift;  // the server has added them; they count when the player collects them
    if (startup) {
        ofDay = HeldBack(*context.playerCurrencyService, OfToday(context));
        gift = HeldBack(*context.playerCurrencyService, GiftOfToday(context));
    }
    const auto open = [&context, startup, ofDay, gift](const Action& whenOver) {
        auto* dialog = context.rootUI->Open<DailyRewardDialog>(startup);
        if (!dialog) return;
        dialog->onRewardAnimationEnd = dialog->onCloseWithoutReward = whenOver;
        dialog->rewardOfDay = ofDay;
        dialog->gift = gift;
    };
    context.dialogQueue->AddPopupToQueue({context.rootUI->GetMainDialog(), open});  // the next login shows it anew
}

MENU_ENTRY(dailyRewardButton,
           {.label = "DailyLogin_Title",
            .unlockLand = [](const RootConfig& root) -> int32_t {
                return root.dailyLoginConfig->levelThatDailyLoginUnlock;
            },
            .lockedMessage = "MainMenu_DailyRewardLocked",
            .open = [](GlobalContext& context) { context.dailyRewardService->ShowDailyRewardDialog(context, false); }})
