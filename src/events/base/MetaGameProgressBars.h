// How far the player is in the next level of an event, and what it pays: bars for the event's own screens.
//
//     levelBar->InitDependencies(*globalContext);
//     levelBar->Init(event, currencyId, MetaGame::Of(event)->GetAllRewards());
//
// Samples/Gallery/Events has them all.
#pragma once

#include "engine/draw/Sprite.h"
#include "engine/template/Fields.h"
#include "model/MetaGame.h"
#include "ui/ContextUser.h"

class CurrencyDisplay;
class SliderController;
class TimerSlider;

// Paid with a currency, or with the points that gather in the event's record.
class MetaGameProgressiveProgressBar : public Component, public ContextUser {
    UI_COMPONENT(MetaGameProgressiveProgressBar, Component)
public:
    void InitWithCurrency(const MetaGameTemplate& event, const MetaGame::Levels& rewards, std::string_view currencyId);
    void InitProgressiveRewards(const MetaGameTemplate& event, const MetaGame::Levels& rewards,
                                const Sprite& rewardSprite);

private:
    void ShowLevel(const MetaGameTemplate& event, const MetaGame::Levels& rewards, int32_t level, int64_t amount,
                   int64_t cost);

    Ref<Image> metaGameIconImage;
    Ref<Text> stageText;
    Ref<SliderController> progressSlider;
    Optional<CurrencyDisplay> rewardCurrencyDisplay;
    Optional<Image> rewardImage;  // in its place where points pay
};

// With more for who is early.
class MetaGameProgressBar final : public MetaGameProgressiveProgressBar {
    UI_COMPONENT(MetaGameProgressBar, MetaGameProgressiveProgressBar)
public:
    void Init(const MetaGameTemplate& event, std::string_view currencyId, const MetaGame::Levels& rewards);

protected:
    void OnFrame(float seconds) override;

private:
    Ref<Animator> animator;  // its flag ShowAdditionalRewards: there is more
    Ref<TimerSlider> additionalRewardTimerSlider;
    Ref<Text> additionalRewardBonusText;

    int64_t bonusEndMs = 0;
};
