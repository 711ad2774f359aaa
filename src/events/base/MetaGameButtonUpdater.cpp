#include "events/base/MetaGameButtonUpdater.h"

#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "app/ServerTime.h"
#include "engine/motion/SimpleAnimation.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "events/base/EventRun.h"
#include "events/base/MetaGameProgressIcon.h"
#include "events/base/MetaGameUI.h"
#include "model/MetaGameService.h"
#include "model/PlayerCurrencyService.h"
#include "schema/config.h"
#include "ui/UIService.h"
#include "ui/widgets/displays/CountBadge.h"
#include "ui/widgets/displays/TimeDisplays.h"
#include "ui/widgets/looks/GraphicChanger.h"

UI_TEMPLATE(MetaGameButtonUpdater, metaGameButton, background, metaGameIconImage, endTimeDisplay, simpleAnimation,
            metaGameProgressIcon, additionalRewardGraphicChanger, additionalRewardSlider, additionalRewardBonusText)
UI_TEMPLATE(NotificationMetaGameButtonUpdater, notificationObject)

void MetaGameButtonUpdater::Init(GlobalContext& context, const MetaGameTemplate& event) {
    globalContext = &context;
    eventId = event.id;
    const int64_t nowMs = context.serverTime->NowMs();
    startTimeMs = MetaGameService::GetStartTime(*context.player, context.Config(), event, nowMs);
    metaGameButton->SetAction<&MetaGameButtonUpdater::Open>(this);
    context.uiService->SetMetaGameIcon(event, *metaGameIconImage);
    constexpr std::string_view kRing = "event_bar_";  // "event_bar_red": then the disc is red, too
    if (const std::string ring = event.progressBarColor.str(); ring.starts_with(kRing)) {
        context.uiService->SetSpriteImage("MainScreen", "event_" + ring.substr(kRing.size()), *background);
    }
    endTimeDisplay->SetEndTimeFormatText({});
    endTimeDisplay->SetTimeEndedString(context.localisation->GetTranslation("Standard_Ended"));
    endTimeDisplay->Init(MetaGameService::GetEndTime(*context.player, context.Config(), event, nowMs), context);
    if (additionalRewardSlider) additionalRewardSlider.get()->InitDependencies(context);
    if (metaGameProgressIcon) metaGameProgressIcon.get()->Init(context, event);
    ShowBonus();
}

const MetaGameTemplate* MetaGameButtonUpdater::EventTemplate() const {
    return globalContext->Config().GetMetaGameById(eventId);
}
Vec2 MetaGameButtonUpdater::GetButtonPosition() const {
    return metaGameIconImage->object->WorldRect().Center();
}

void MetaGameButtonUpdater::Open() {
    const MetaGameTemplate* event = EventTemplate();
    if (!event) return;
    OpenEvent(*globalContext, *event, {.onClosed = Action::To<&MetaGameButtonUpdater::UpdateProgressBar>(this)});
    OnDialogOpened();
}

// Refreshes what changes without a gain: time, and currencies that no token brings.
void MetaGameButtonUpdater::OnFrame(float seconds) {
    constexpr float kInterval = .5f;
    if (!globalContext || (sinceRefresh += seconds) < kInterval) return;
    sinceRefresh = 0;
    if (bonusEndMs != 0 && bonusEndMs <= globalContext->serverTime->NowMs()) ShowBonus();
    const MetaGameTemplate* event = EventTemplate();
    if (event && event->usesMetaGameButtonProgress && !event->onlyUpdateMetaButtonProgressWithSlotProgress &&
        !event->useTokenDispenser) {
        UpdateProgressBar();
    }
}

// ---- Progress

void MetaGameButtonUpdater::UpdateProgressBar() {
    if (metaGameProgressIcon) metaGameProgressIcon.get()->AddAllPoints({});
}
void MetaGameButtonUpdater::SetPace(float fillSeconds, double pulseSeconds) {
    if (metaGameProgressIcon) metaGameProgressIcon.get()->SetPace(fillSeconds, pulseSeconds);
}

double MetaGameButtonUpdater::PlayInitialPulseAnimation() {
    SimpleAnimation* pulse = simpleAnimation.get();
    if (!pulse || !pulse->IsActiveAndEnabled()) return 0;
    pulse->Play();
    const SimpleAnimationState* clip = pulse->GetDefaultClip();
    return clip ? clip->SpeedAdjustedLength() : 0;
}

// ---- More for a level that is reached soon after the last one

void MetaGameButtonUpdater::LevelIncreased() {
    ShowBonus();
}
void MetaGameButtonUpdater::ShowBonus() {
    const MetaGameTemplate* event = EventTemplate();
    if (!event || !additionalRewardGraphicChanger) return;
    const PlayerTO& player = *globalContext->player;
    const GameConfig& config = globalContext->Config();
    const int64_t nowMs = globalContext->serverTime->NowMs();
    const MetaGame::Levels levels = MetaGame::Of(*event)->GetAllRewards();
    const MetaGameReward* next = levels.Find(MetaGameService::GetProgressLevel(*player.coreInfo, eventId));
    const bool canHaveBonus = next && next->additionalRewardsPercentage > 0;
    bonusEndMs = canHaveBonus
                     ? std::min(MetaGameService::GetAdditionalRewardEndTime(*event, *next, player, config, nowMs),
                                MetaGameService::GetEndTime(player, config, *event, nowMs))
                     : 0;
    const bool hasBonus = nowMs < bonusEndMs;
    if (!hasBonus) bonusEndMs = 0;
    additionalRewardGraphicChanger.get()->SetActive(hasBonus);
    if (!hasBonus) return;
    if (additionalRewardSlider) {
        additionalRewardSlider.get()->Reset(
            MetaGameService::GetAdditionalRewardStartTime(*event, player, config, nowMs), bonusEndMs);
    }
    if (additionalRewardBonusText) {
        additionalRewardBonusText.get()->SetText(globalContext->localisation->GetFormattedTranslation(
            "MetaGame_BonusRewardsFormat", next->additionalRewardsPercentage));
    }
}

// ---- With a number

void NotificationMetaGameButtonUpdater::Init(GlobalContext& context, const MetaGameTemplate& event) {
    MetaGameButtonUpdater::Init(context, event);
    ShowNumber();
}
void NotificationMetaGameButtonUpdater::UpdateProgressBar() {
    MetaGameButtonUpdater::UpdateProgressBar();
    ShowNumber();
}
void NotificationMetaGameButtonUpdater::ShowNumber() {
    notificationObject->SetCount(static_cast<int>(std::min<int64_t>(NotificationNumber(), 9999)));
}
bool NotificationMetaGameButtonUpdater::HasNotifications() const {
    return notificationObject->Count() > 0;
}

int64_t NotificationMetaGameButtonUpdater::NotificationNumber() const {
    const MetaGameTemplate* event = EventTemplate();
    const auto behaviour = event ? MetaGame::Of(*event) : nullptr;
    return behaviour ? AmountOf(globalContext->player->coreInfo->currencies, behaviour->GetAssociatedCurrencyID()) : 0;
}
