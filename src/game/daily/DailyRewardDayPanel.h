// A day of the week of daily rewards: what it brings, and whether that has been, is today's or is still to come.
#pragma once

#include "engine/core/Callback.h"
#include "engine/core/Routine.h"
#include "engine/template/Fields.h"
#include "model/PlayerCurrencyService.h"
#include "ui/ContextUser.h"

class ChestDisplay;
class CurrencyDisplay;
class GraphicChanger;
class SpriteOverrider;

class DailyRewardDayPanel final : public Component, public ContextUser {
    UI_COMPONENT(DailyRewardDayPanel, Component)
public:
    Event<> onClicked, onClaimAnimationEnd;

    // `loginDayInWeek` is today: banners shine up to that day, and the days before it have been claimed.
    void Init(int day, int loginDayInWeek, const CurrencyList& rewards, const std::vector<std::string>& chestIds);
    void SetClaimable();
    void OnClaimClicked();
    void OnClaimAnimationEnd();  // called by the clip
    void Hide();                 // until it appears
    void Appear(float delay);

private:
    void ShowClaimed(bool claimed);

    Ref<Animator> animator;
    Ref<Text> dayText;
    std::vector<Ref<CurrencyDisplay>> currencyDisplays;
    std::vector<Ref<ChestDisplay>> chestDisplays;
    Ref<SpriteOverrider> dayBannerOverrider;
    Ref<CustomButton> button;
    Ref<Group> bottomAreaGroup;
    Ref<GraphicChanger> claimedGraphicChanger;

    RoutineHandle appearing;
};
