#include "events/base/MetaGameProgressIcon.h"

#include "app/GlobalContext.h"
#include "engine/device/Time.h"
#include "engine/motion/SimpleAnimation.h"
#include "engine/ui/Widgets.h"
#include "events/base/EventRun.h"
#include "model/MetaGame.h"
#include "model/PlayerCurrencyService.h"
#include "schema/config.h"
#include "schema/currency.h"
#include "schema/progress.h"
#include "ui/UIService.h"

UI_TEMPLATE(MetaGameProgressIcon, progressImage, pulse)

void MetaGameProgressIcon::Init(GlobalContext& context, const MetaGameTemplate& event) {
    globalContext = &context;
    eventId = event.id;
    if (!event.progressBarColor.empty()) {
        context.uiService->SetSpriteImage("Shop", event.progressBarColor, *progressImage);
    }
    SyncProgress();
}

MetaGameProgressIcon::State MetaGameProgressIcon::Current() const {
    const MetaGameTemplate* event = globalContext->Config().GetMetaGameById(eventId);
    if (!event) return shown;
    const auto behaviour = MetaGame::Of(*event);
    PlayerTO& player = *globalContext->player;
    const MetaGameProgress& progress = ProgressOf(*globalContext, *event);
    const MetaButtonProgressValues values = behaviour->GetButtonProgressValue(player, progress);
    const int32_t level =
        values.overrideLastClaimedLevel >= 0 ? values.overrideLastClaimedLevel : progress.lastClaimedLevel;
    return {level, values.normalizedProgress(),
            AmountOf(player.coreInfo->currencies, behaviour->GetAssociatedCurrencyID()),
            event->usesMetaGameButtonProgress};
}

void MetaGameProgressIcon::SyncProgress() {
    running.counting.Stop();
    shown = Current();
    progressImage->SetFill(shown.part);
    for (const Action& action : std::exchange(running.whenShown, {})) action();
}
void MetaGameProgressIcon::OnDisabled() {
    if (running.counting.Running()) SyncProgress();
}

void MetaGameProgressIcon::AddAllPoints(Action whenShown) {
    if (whenShown) running.whenShown.push_back(std::move(whenShown));
    if (running.counting.Running()) return;
    const State now = Current();
    const bool grows = now.hasLevels ? now.level > shown.level || (now.level == shown.level && now.part > shown.part)
                                     : now.currency > shown.currency;
    if (!grows || !AcceptsRoutines()) return SyncProgress();
    running.counting = StartRoutine(now.hasLevels ? CountLevels() : CountCurrency());
}

Routine MetaGameProgressIcon::CountLevels() {
    for (State now = Current(); now.level > shown.level || now.part > shown.part; now = Current()) {
        const int32_t levels = now.level - shown.level;
        // The more levels are still to be filled, the faster it goes.
        co_await FillTo(levels > 0 ? 1 : now.part, fillSeconds / static_cast<float>(std::max(levels, 1)));
        if (levels <= 0) continue;
        ++shown.level;
        shown.part = 0;
    }
    running.counting = {};
    SyncProgress();
}
Routine MetaGameProgressIcon::FillTo(float part, float seconds) {
    const float from = shown.part;
    for (float way = 0; way < 1;) {
        co_await NextFrame{};
        way = std::min(way + Time::FramePart(std::max(seconds, .01f)), 1.f);
        progressImage->SetFill(from + (part - from) * way);
    }
    shown.part = part;
}

Routine MetaGameProgressIcon::CountCurrency() {
    constexpr int64_t kMostPulses = 20;
    const int64_t gained = Current().currency - shown.currency;
    for (int64_t i = 0; i < std::min(gained, kMostPulses); ++i) {
        PlayPulseAnimation();
        co_await Wait{pulseSeconds};
    }
    running.counting = {};
    SyncProgress();
}

void MetaGameProgressIcon::PlayPulseAnimation() {
    SimpleAnimation* animation = pulse.get();
    if (!animation || !animation->IsActiveAndEnabled()) return;
    animation->Stop();
    animation->Play();
}
