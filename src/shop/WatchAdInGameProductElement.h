// A product that costs a video instead of money. After so many videos it is locked until the next one may come.
#pragma once

#include "engine/core/Callback.h"
#include "engine/template/Fields.h"
#include "schema/ads.h"
#include "ui/currency/HeldBack.h"

class GlobalContext;
class ShopElementExtraRewards;
class TimerSlider;

class WatchAdInGameProductElement final : public Component {
    UI_COMPONENT(WatchAdInGameProductElement, Component)
public:
    using Watched = Callback<const CurrencyAmount&, const AdsWatchingProduct&>;  // credited already

    void Init(GlobalContext& context, const AdsWatchingProduct& product, Watched whenWatched);
    void RefreshLockedState();

private:
    void WatchAdToBuy();
    void OnVideoClosed(bool isRewardDue);
    Routine TellOfReward(Shared<CurrencyAmount> earned, HeldBack prize);
    void ShowCurrency();
    Shared<CurrencyAmount> Reward() const;
    void ShowChest(std::string_view chestId);

    Ref<Image> productImage;
    Ref<Text> descriptionText, subtitleText;
    Ref<CustomButton> buyButton;
    Ref<TimerSlider> timerSlider;
    Optional<ShopElementExtraRewards> extraRewards;       // of chests
    Optional<Object> outstandingFrame, outstandingShine;  // of what is to catch the eye

    Ref<GlobalContext> globalContext;
    Shared<AdsWatchingProduct> watchAdProduct;  // a copy: the configuration may be replaced
    Watched onWatched;
};
