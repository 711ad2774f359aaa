#include "game/adpool/AdPoolPopup.h"

#include "analytics/AnalyticsHelper.h"
#include "config/GameConfig.h"
#include "engine/ui/Widgets.h"
#include "model/AdPool.h"
#include "model/CurrencyHelper.h"
#include "model/PlayerService.h"
#include "schema/config.h"
#include "schema/progress.h"
#include "shop/VideoRewardsService.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"
#include "ui/UIService.h"
#include "ui/widgets/displays/SliderController.h"
#include "ui/widgets/displays/TimeDisplays.h"
#include "ui/widgets/lists/ScrollItemManager.h"
#include "ui/widgets/looks/GraphicChanger.h"

UI_TEMPLATE(AdPoolItem, image, completeGraphicChanger, progressSlider)
UI_TEMPLATE(AdPoolPopup, endTimeDisplay, adPoolItems)
UI_CALLS(AdPoolPopup, ShowTips)
UI_TEMPLATE(AdPoolTipsPopup)

// ---- A treat

const CurrencyAdRewardMatrix* AdPoolItem::Payment() const {
    return AdPool::RewardOf(*globalContext->player, globalContext->Config(), id());
}
std::string AdPoolItem::GetLabelText() const {
    const CurrencyAdRewardMatrix* payment = Payment();
    return payment ? CurrencyHelper::FormatCurrencyAmount(payment->rewardAmount) : "";
}

Shared<CurrencyAmount> AdPoolItem::Gain() const {
    const CurrencyAdRewardMatrix* payment = Payment();
    return protobuf::Make<CurrencyAmount>(CurrencyHelper::CurrencyTemplateId((*item())->currencyType),
                                          payment ? payment->rewardAmount : 0);
}

void AdPoolItem::OnInit() {
    object->SetActive(Payment() != nullptr);
    const CurrencyAdReward& reward = **item();
    const UIService& pictures = *globalContext->uiService;
    const CurrencyTemplate* currency =
        globalContext->Config().currencies.Find(CurrencyHelper::CurrencyTemplateId(reward.currencyType));
    if (!reward.spriteName.empty()) {
        pictures.SetSpriteImage("Shop", reward.spriteName, *image);
    } else if (currency) {
        pictures.SetSpriteImage("CommonUI", currency->iconName, *image);
    }
}

void AdPoolItem::SetReadyForCollection(bool isReady) {
    constexpr float kAlphaOfNext = 0.6f;
    m_ReadyForCollection = isReady;
    completeGraphicChanger->SetActive(isReady);
    image->SetColor({1, 1, 1, isReady ? 1 : kAlphaOfNext});
    if (!isReady) ShowProgress();
}

// A treat that was earned while the pool was full comes with the next merge.
void AdPoolItem::ShowProgress() {
    const CurrencyAdRewardMatrix* payment = Payment();
    if (!payment) return;
    const PlayerGameDataTO& gameData = *globalContext->player->gameData;
    const int64_t points =
        gameData.dailyData->standardCurrencyEarnedToday - gameData.adsInfo->standardCurrencySpentOnAdsToday;
    object->SetActive(points < payment->requiredAmount);
    progressSlider->Init(static_cast<int>(points), payment->requiredAmount);
}

// ---- All of them

void AdPoolPopup::Init() {
    globalContext->videoRewardsService->onAdPoolChanged.Add<&AdPoolPopup::ShowPool>(this);  // at midnight
    ShowPool();
    for (const protobuf::Str& ready : globalContext->Player().gameData->adsInfo->adsInPool) {
        globalContext->analyticsHelper->LogAdIconShow(ready, "PrizePool");
    }
}
void AdPoolPopup::ShowTips() {
    globalContext->rootUI->OpenAbove<AdPoolTipsPopup>();
}

void AdPoolPopup::ShowPool() {
    const GameConfig& config = globalContext->Config();
    const PlayerTO& player = *globalContext->player;
    if (!PlayerService::ShouldShowAdPool(player, config)) return Close();
    endTimeDisplay->Init(globalContext->videoRewardsService->GetAdPoolEndTimeMS(), *globalContext);
    const PlayerAdvertPoolInfoTO& pool = *player.gameData->adsInfo;
    const auto& ids = RewardHelper::GetAdPoolIds(config, *player.gameData);
    const size_t ready = pool.adsInPool.size();
    const bool hasNext = static_cast<int32_t>(ready) < config.root->maxAdsInPool && !ids.empty();
    ScrollItemManager<AdPoolItem>(adPoolItems).GetScrollItems(static_cast<int>(ready) + hasNext);
    for (size_t i = 0; i < ready; ++i) ShowItem(*adPoolItems[i], pool.adsInPool[i], true);
    if (hasNext) {
        ShowItem(*adPoolItems[ready], ids[static_cast<size_t>(std::max(pool.currentAdPoolIndex, 0)) % ids.size()],
                 false);
    }
}

void AdPoolPopup::ShowItem(AdPoolItem& item, const protobuf::Str& adRewardId, bool isReady) {
    const CurrencyAdReward* reward = globalContext->Config().GetCurrencyAdRewardById(adRewardId);
    item.object->SetActive(reward != nullptr);
    if (!reward) return;
    item.InitDependencies(*globalContext);
    item.Init(reward->Clone(), AdPoolItem::OnClickWithElement::To<&AdPoolPopup::OnAdPoolItemClicked>(this));
    item.SetReadyForCollection(isReady);
}

void AdPoolPopup::OnAdPoolItemClicked(const std::string& adRewardId, UIListElement<Shared<CurrencyAdReward>>& element) {
    const Ref<AdPoolItem> item = dynamic_cast<AdPoolItem*>(&element);
    if (!item->readyForCollection()) return;
    const Callback<bool> watched(
        this, [this, item, gain = item->Gain()](bool isRewardDue) { OnWatched(isRewardDue, item, *gain); });
    globalContext->videoRewardsService->OnVideoRewardClicked(adRewardId, watched);
}

void AdPoolPopup::OnWatched(bool isRewardDue, Ref<AdPoolItem> item, const CurrencyAmount& gain) {
    MainDialog* main = globalContext->rootUI->GetMainDialog();
    if (isRewardDue && main) main->AddCurrencyShowParticles(gain, item->object);
    Close();
}
