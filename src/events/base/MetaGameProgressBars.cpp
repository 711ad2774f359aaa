#include "events/base/MetaGameProgressBars.h"

#include "app/GlobalContext.h"
#include "app/ServerTime.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Widgets.h"
#include "events/base/EventRun.h"
#include "model/MetaGameService.h"
#include "schema/config.h"
#include "ui/UIService.h"
#include "ui/currency/CurrencyDisplay.h"
#include "ui/widgets/displays/SliderController.h"
#include "ui/widgets/displays/TimeDisplays.h"

UI_TEMPLATE(MetaGameProgressiveProgressBar, metaGameIconImage, stageText, progressSlider, rewardCurrencyDisplay,
            rewardImage)
UI_TEMPLATE(MetaGameProgressBar, animator, additionalRewardTimerSlider, additionalRewardBonusText)
UI_TRIGGERS(MetaGameProgressBar, animator, {"ShowAdditionalRewards", {}}, {"!ShowAdditionalRewards", {}})

void MetaGameProgressiveProgressBar::ShowLevel(const MetaGameTemplate& event, const MetaGame::Levels& rewards,
                                               int32_t level, int64_t amount, int64_t cost) {
    const auto count = static_cast<int32_t>(rewards.size());
    globalContext->uiService->SetMetaGameIcon(event, *metaGameIconImage);
    stageText->SetText(Translate("MetaGame_Stage", std::min(level, count), count));
    progressSlider->DisplayTextWhenFull(Translate("MetaGame_Completed"));
    if (level > count) return progressSlider->InitFull();
    progressSlider->Init(static_cast<int>(std::min(amount, cost)), static_cast<int>(cost));
}

void MetaGameProgressiveProgressBar::InitWithCurrency(const MetaGameTemplate& event, const MetaGame::Levels& rewards,
                                                      std::string_view currencyId) {
    PlayerCoreTO& core = *globalContext->player->coreInfo;
    const auto behaviour = MetaGame::Of(event);
    const int32_t level = MetaGameService::GetProgressLevel(core, event.id);
    const MetaGameReward* next = rewards.Find(level);
    ShowLevel(event, rewards, level,
              behaviour->KeepsPoints()
                  ? MetaGameService::PointsTowardsNextLevel(core, *behaviour, level - 1)
                  : globalContext->playerCurrencyService->GetTotalAvailableCurrencyAmount(core, currencyId),
              next && !next->cost.empty() ? next->cost[0].amount : 1);
    const int32_t land = MetaGameService::GetRewardLandNumber(event.id, core);
    const CurrencyList pays =
        next ? globalContext->Config().GetRewardKeyCurrencyAmounts(next->rewardkeys, land) : CurrencyList();
    CurrencyDisplay* reward = rewardCurrencyDisplay.get();
    if (!reward) return;
    reward->InitDependencies(*globalContext);
    reward->object->SetActive(!pays.empty());
    if (!pays.empty()) reward->ShowCurrency(pays[0], {.iconPrefix = "metaGame_"});
}

void MetaGameProgressiveProgressBar::InitProgressiveRewards(const MetaGameTemplate& event,
                                                            const MetaGame::Levels& rewards,
                                                            const Sprite& rewardSprite) {
    const int32_t level = ProgressOf(*globalContext, event).lastClaimedLevel + 1;
    const MetaGameReward* next = rewards.Find(level);
    ShowLevel(event, rewards, level,
              MetaGameService::GetProgressiveAmount(*globalContext->player, event, globalContext->Config(),
                                                    globalContext->serverTime->NowMs()),
              next ? next->progressAmountCost : 1);
    if (rewardImage) rewardImage.get()->SetSprite(next ? rewardSprite : Sprite());
}

// ---- With more for who is early

void MetaGameProgressBar::Init(const MetaGameTemplate& event, std::string_view currencyId,
                               const MetaGame::Levels& rewards) {
    InitWithCurrency(event, rewards, currencyId);
    const PlayerTO& player = *globalContext->player;
    const GameConfig& config = globalContext->Config();
    const int64_t nowMs = globalContext->serverTime->NowMs();
    const MetaGameReward* next = rewards.Find(MetaGameService::GetProgressLevel(*player.coreInfo, event.id));
    const int32_t percentage = next ? int32_t{next->additionalRewardsPercentage} : 0;
    bonusEndMs = percentage > 0 ? MetaGameService::GetAdditionalRewardEndTime(event, *next, player, config, nowMs) : 0;
    additionalRewardTimerSlider->InitDependencies(*globalContext);
    additionalRewardTimerSlider->Reset(MetaGameService::GetAdditionalRewardStartTime(event, player, config, nowMs),
                                       bonusEndMs);
    additionalRewardBonusText->SetText(Translate("MetaGame_BonusRewardsFormat", percentage));
}
void MetaGameProgressBar::OnFrame(float) {
    animator->SetBool("ShowAdditionalRewards", globalContext && globalContext->serverTime->NowMs() < bonusEndMs);
}
