#include "game/daily/DailyRewardDialog.h"

#include "analytics/AnalyticsHelper.h"
#include "app/LocalisationRepository.h"
#include "config/GameConfig.h"
#include "engine/core/Assured.h"
#include "engine/device/System.h"
#include "engine/motion/SimpleAnimation.h"
#include "engine/ui/Button.h"
#include "events/base/GenericMetaGameRewardDialog.h"
#include "events/base/MetaGameMarkerProgressBar.h"
#include "game/daily/DailyRewardDayPanel.h"
#include "game/daily/DailyRewardService.h"
#include "model/PlayerHelper.h"
#include "ui/DialogQueue.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"
#include "ui/currency/ChestDisplay.h"
#include "ui/currency/CurrencyDisplay.h"
#include "ui/effects/UIPositionAnimator.h"
#include "ui/rewards/ShowRewards.h"
#include "ui/widgets/displays/TextBubble.h"
#include "ui/widgets/displays/TimeDisplays.h"
#include "ui/widgets/lists/ScrollItemManager.h"

UI_TEMPLATE(DailyRewardDialog, dailyRewardPanels, day1To6PanelContainer, loginGiftProgressBar, currencyDisplays,
            chestDisplays, collectionToken, collectionTokenTarget, collectionTokenAnimation, tokenTargetAnimation,
            tokenMoveAudio, tokenCountedAudio, titleText, collectInfoTextBubble, endTimeDisplay, closeButton,
            claimButton)
UI_CALLS(DailyRewardDialog, ShowDayRewardPanels, OnInfoClicked)

namespace {

std::vector<std::string> ChestsOf(const DailyRewardPack& pack, bool areUnlocked) {
    if (!areUnlocked) return {};
    return {pack.rewardChests.begin(), pack.rewardChests.end()};
}

Routine ShowGift(Ref<GlobalContext> context, int giftIndex, HeldBack waiting, bool showChests) {
    constexpr int kPresents = 4;
    const DailyRewardPack* gift = context->dailyRewardService->GetGiftRewards(giftIndex);
    if (!gift) co_return;
    Rewards rewards;
    rewards.currencies = DailyRewardService::CurrenciesOf(gift, *context);
    rewards.gachaIds = ChestsOf(*gift, showChests);
    do {
        co_await NextFrame{};
    } while (context->rootUI->IsDialogOpen("RewardDialog"));  // amounts from a chest are still shown
    Answer<bool> isOpen;
    context->rootUI->Open<GenericMetaGameRewardDialog>(giftIndex % kPresents + 1, AssuredAnswer(isOpen));
    co_await isOpen;
    DailyRewardService::NoteAllSeen();
    rewards.heldBack = waiting;
    co_await UntilRewardsSeen(context, rewards);
}

// Goes on when the dialog is gone, but not over a new login, which shows the gift anew. The dialog has just shown the
// day's reward, so that flies to the balances at once.
Routine ShowTodaysRewards(Ref<GlobalContext> context, Rewards rewards, int giftIndex, HeldBack gift, bool showChests,
                          Action whenSeen) {
    co_await UntilRewardsSeen(context, rewards);
    co_await ShowGift(context, giftIndex, gift, showChests);
    whenSeen();
}

}  // namespace

void DailyRewardDialog::ShowGift(GlobalContext& context, HeldBack gift, Action whenSeen) {
    const PlayerTO& player = *context.player;
    MainDialog* main = context.rootUI->GetMainDialog();
    if (!main) return;
    main->StartLastingRoutine(
        ShowTodaysRewards(&context, {}, context.dailyRewardService->GetGiftIndex(player), std::move(gift),
                          PlayerHelper::AreChestsUnlocked(*player.coreInfo, context.Config()), std::move(whenSeen)));
}

// ---- What it shows

void DailyRewardDialog::Init(bool atStartup) {
    startup = atStartup;
    const PlayerTO& player = *globalContext->player;
    showChests = PlayerHelper::AreChestsUnlocked(*player.coreInfo, globalContext->Config());
    SetUpRewardProgressBar(player.coreInfo->loginDays - (startup ? 1 : 0));
    collectionToken->object->SetActive(false);
    InitDays(DailyRewardService::GetDayRewardNumber(player));
    const LocalisationRepository& texts = *globalContext->localisation;
    collectInfoTextBubble->SetText(texts.GetTranslation("DailyLogin_SuperRewardInfo"));
    endTimeDisplay->SetEndTimeFormatText(texts.GetTranslation("DailyLogin_RewardProgressReset"));
    endTimeDisplay->SetTimeEndedString(texts.GetTranslation("DailyLogin_NextLoginReward"));
    endTimeDisplay->Init(player.coreInfo->nextLoginTime, *globalContext);
    closeButton->object->SetActive(!today);
    claimButton->SetAction<&DailyRewardDialog::OnClaimClicked>(this);
    claimButton->object->Parent()->SetActive(bool(today));  // else the days take its place
    SizeDays();
    System::OnScreenChanged().Add<&DailyRewardDialog::SizeDays>(this);
}

// The taller the phone, the taller the days.
void DailyRewardDialog::SizeDays() {
    constexpr float kColumns = 3, kRows = 2;
    const Vec2 size = day1To6PanelContainer->object->Size();
    const float gap = day1To6PanelContainer->Gap();
    day1To6PanelContainer->SetCellSize({(size.x + gap) / kColumns - gap, size.y / kRows - gap});
}

void DailyRewardDialog::InitDays(int dayRewardNum) {
    const DailyRewardService::Packs& packs = globalContext->dailyRewardService->sortedDailyRewards();
    for (size_t i = 0; i < dailyRewardPanels.size(); ++i) {
        DailyRewardDayPanel& panel = *dailyRewardPanels[i];
        panel.object->SetActive(i < packs.size());
        if (i >= packs.size()) continue;
        const int day = static_cast<int>(i) + 1;
        const CurrencyList rewards = DailyRewardService::CurrenciesOf(&packs[i], *globalContext);
        const std::vector<std::string> chests = ChestsOf(packs[i], showChests);
        panel.InitDependencies(*globalContext);
        panel.Init(day, startup ? dayRewardNum : dayRewardNum + 1, rewards, chests);
        panel.Hide();
        if (!startup || day != dayRewardNum) continue;
        today = &panel;
        currencyToShow = rewards;
        chestsToOpen = chests;
        panel.SetClaimable();
        panel.onClicked.Add<&DailyRewardDialog::OnDayClicked>(this);
    }
}

void DailyRewardDialog::ShowDayRewardPanels() {
    for (size_t i = 0; i < dailyRewardPanels.size(); ++i) {
        dailyRewardPanels[i]->Appear(static_cast<float>(i) * TimeBetweenPanelsAppearing);
    }
}

// ---- Gifts for certain numbers of days

// Four at a time: once the last of them is reached, the next login shows those that follow.
void DailyRewardDialog::SetUpRewardProgressBar(int loginDay) {
    constexpr int kShown = 4;
    const DailyRewardService::Packs& gifts = globalContext->dailyRewardService->sortedGiftRewards();
    const int count = static_cast<int>(gifts.size());
    int reached = 0;
    while (reached < count && gifts[reached].dayIndex <= loginDay) ++reached;
    const auto dayOf = [&](int gift) { return gift < 0 ? 0 : int{gifts[gift].dayIndex}; };
    const int last = dayOf(reached - 1);
    const float amount =
        reached == count ? 1 : static_cast<float>(loginDay - last) / static_cast<float>(dayOf(reached) - last);
    if (loginGiftProgressBar->IsInitialized()) return loginGiftProgressBar->SetProgress(reached - firstGift, amount);
    firstGift = std::max(0, std::min(reached / kShown * kShown, count - kShown));
    std::vector<int> requirements;
    for (int gift = firstGift; gift < std::min(firstGift + kShown, count); ++gift) requirements.push_back(dayOf(gift));
    loginGiftProgressBar->Init(requirements, reached - firstGift, amount, true);
    loginGiftProgressBar->onRewardSpriteIconClicked.Add<&DailyRewardDialog::RewardSpriteClicked>(this);
}

void DailyRewardDialog::OnInfoClicked() {
    collectInfoTextBubble->ToggleTextBubble();
}
void DailyRewardDialog::RewardSpriteClicked(int marker, Vec2 /*position*/) {
    const DailyRewardPack* gift = globalContext->dailyRewardService->GetGiftRewards(firstGift + marker);
    if (!gift) return;
    ShowCurrencies(*globalContext, currencyDisplays, DailyRewardService::CurrenciesOf(gift, *globalContext),
                   {.showSingleAmount = true});
    ShowEach(chestDisplays, ChestsOf(*gift, showChests), [this](ChestDisplay& display, const std::string& chestId) {
        display.InitDependencies(*globalContext);
        display.Init(chestId, 1, false);
    });
}

// ---- Collecting

void DailyRewardDialog::OnClaimClicked() {
    if (today) today->OnClaimClicked();
}
void DailyRewardDialog::OnDayClicked() {
    hasCollected = true;
    globalContext->dailyRewardService->NoteCollected(*globalContext->player);
    claimButton->object->SetActive(false);
    DisableGridLayout();
    collectionToken->object->SetActive(true);
    collectionToken->SetPosition(today->object->WorldRect().Center());
    StartLastingRoutine(Collect());
}

// The day that is claimed is drawn above the others, which then must not change places.
void DailyRewardDialog::DisableGridLayout() {
    std::vector<std::pair<Vec2, Vec2>> places;
    for (const auto& panel : dailyRewardPanels) {
        places.emplace_back(panel->object->WorldPosition(), panel->object->Size());
    }
    for (size_t i = 0; i < places.size(); ++i) {
        Object& panel = *dailyRewardPanels[i]->object;
        if (panel.Parent() != day1To6PanelContainer->object) continue;
        panel.SetIgnoreLayout(true);
        panel.SetSize(places[i].second);
        panel.SetWorldPosition(places[i].first);
    }
}

Routine DailyRewardDialog::Collect() {
    constexpr double kSecondsToWatchTheBar = 1.25;
    collectionTokenAnimation->Play();
    const SimpleAnimationState* appear = collectionTokenAnimation->GetDefaultClip();
    if (appear) co_await Wait{appear->SpeedAdjustedLength()};
    Sounds::Play(tokenMoveAudio);
    collectionToken->AnimatePosition(collectionTokenTarget->WorldRect().Center());
    while (collectionToken->IsAnimating()) co_await NextFrame{};
    collectionTokenAnimation->Play(1);
    tokenTargetAnimation->Play();
    Sounds::Play(tokenCountedAudio);
    SetUpRewardProgressBar(globalContext->player->coreInfo->loginDays);
    co_await Wait{kSecondsToWatchTheBar};
    Close();
}

// ---- The end

void DailyRewardDialog::OnClosed() {
    if (!hasCollected) {
        rewardOfDay.LetGo();
        gift.LetGo();
        return onCloseWithoutReward();
    }
    for (const std::string& chest : chestsToOpen) globalContext->analyticsHelper->LogGainChest("DailyLogin", chest, 1);
    Rewards rewards;
    rewards.currencies = currencyToShow;
    rewards.heldBack = rewardOfDay;
    rewards.gachaIds = chestsToOpen;
    rewards.showRewardCard = false;
    const int giftIndex = globalContext->dailyRewardService->GetGiftIndex(*globalContext->player);
    if (giftIndex >= 0 || !chestsToOpen.empty()) globalContext->dialogQueue->DropInvitations();
    MainDialog* main = globalContext->rootUI->GetMainDialog();
    if (!main) return;
    main->StartLastingRoutine(
        ShowTodaysRewards(globalContext, rewards, giftIndex, gift, showChests, onRewardAnimationEnd));
}
