#include "game/lands/LandViewMetaGameDisplayManager.h"

#include "app/LocalisationRepository.h"
#include "app/ServerTime.h"
#include "config/GameConfig.h"
#include "engine/core/Assured.h"
#include "engine/motion/SimpleAnimation.h"
#include "model/LandHelper.h"
#include "model/MetaGameService.h"
#include "schema/events.h"
#include "ui/RootUI.h"
#include "ui/UIService.h"
#include "ui/effects/SmallAnimators.h"
#include "ui/effects/UIPositionAnimator.h"
#include "ui/rewards/RewardDialog.h"

UI_TEMPLATE(LandViewMetaGameDisplayManager, crate, crateAnimation, metaGameIconParent, tokenTemplate,
            bonusAnimationTemplate, crateAnimOffset)

namespace {
constexpr int kShowCrate = 0, kHideCrate = 1, kHideAfterCompletion = 2;  // clips

auto BuildingEvents(const GlobalContext& context) {
    return MetaGameService::GetInProgressMetaGamesOfType<MoveLandIdleMetaGameTemplate>(
        *context.player, context.Config(), context.serverTime->NowMs());
}
}  // namespace

void LandViewMetaGameDisplayManager::Init(GlobalContext& context) {
    globalContext = &context;
    tokens = ObjectPool<IconPositionAnimator>([this] { return tokenTemplate.Instantiate(metaGameIconParent.get()); });
    crate->SetActive(false);
    crateAnimation->onAnimationEnd.Add<&LandViewMetaGameDisplayManager::OnCrateAnimationEnd>(this);
}

// ---- Items for building

const MoveLandIdleMetaGameTemplate* LandViewMetaGameDisplayManager::EventThatPaysItems() const {
    for (const auto* event : BuildingEvents(*globalContext)) {
        const bool isWon = MetaGame::Of(*event)->IsComplete(*globalContext->player);
        if (!event->itemRewardsForUpgradingBuilding.empty() && !isWon) return event;
    }
    return nullptr;
}

bool LandViewMetaGameDisplayManager::PlayMetaGameTokenAnimations(Vec2 from, bool landComplete,
                                                                 Action onAnimationComplete) {
    const MoveLandIdleMetaGameTemplate* event = EventThatPaysItems();
    if (!event) return false;
    onMetaGameIconAnimationEnd = std::move(onAnimationComplete);
    isPlayingCrateHide = false;
    ++metaGameIconTokensActive;
    crate->SetActive(true);
    crateAnimation->Play(kShowCrate);

    IconPositionAnimator* token = tokens.Get();
    const ItemLevelTemplate* item = globalContext->Config().GetMergeItemLevel(event->associatedMergeGroupId, 1);
    globalContext->uiService->SetMergeItemSprite(item, *token->image);
    token->uiPositionAnimator->SetPosition(from);
    const float canvasScale = object->Root().ToWorld().ScaleFactor();
    token->uiPositionAnimator->AnimatePosition(
        crate->WorldPosition() + crateAnimOffset * canvasScale,
        {this, [this, token, landComplete] { OnTokenArrived(*token, landComplete); }});
    return true;
}

void LandViewMetaGameDisplayManager::OnTokenArrived(IconPositionAnimator& token, bool landComplete) {
    token.object->SetActive(false);
    if (--metaGameIconTokensActive > 0) return;
    crateAnimation->Stop();
    isPlayingCrateHide = true;
    crateAnimation->Play(landComplete ? kHideAfterCompletion : kHideCrate);
}

void LandViewMetaGameDisplayManager::OnCrateAnimationEnd() {
    if (!std::exchange(isPlayingCrateHide, false)) return;
    crate->SetActive(false);
    std::exchange(onMetaGameIconAnimationEnd, {})();
}

// ---- More for the next land

void LandViewMetaGameDisplayManager::OnMovingToNextLand() {
    const auto events = LandHelper::EventsThatPayForLeaving(*globalContext->player, globalContext->Config(),
                                                            globalContext->serverTime->NowMs());
    activeEventName = events.empty() ? "" : globalContext->localisation->GetMetaGameName(events[0]->nameTextId);
}

void LandViewMetaGameDisplayManager::ShowLandMetaGameBonusAnimationIfNeeded() {
    const std::string name = std::exchange(activeEventName, {});
    auto* rewards = globalContext->rootUI->GetDialog<RewardDialog>();
    if (name.empty() || !rewards) return;
    if (auto* bonuses = dynamic_cast<BonusRewardDialog*>(rewards)) bonuses->SetBannerVisibility(false);
    landCompleteBonusAnimationPlaying = true;
    bonusAnimationTemplate.Instantiate(rewards->object)
        ->Init(name, Assured({this, [this] { landCompleteBonusAnimationPlaying = false; }}), true);
}
