// A chest for sale. A press shows what it may hold and asks; then it is opened at once.
//
//     tile->Init(context, *chest, isLocked, {.onFailedWithNotEnoughCurrency = ...});
#pragma once

#include "config/CurrencyList.h"
#include "engine/core/Callback.h"
#include "engine/template/Fields.h"
#include "schema/chests.h"
#include "schema/request_types.h"
#include "shop/TribeMarketElement.h"

class CurrencyDisplay;
class GlobalContext;
class GUISheen;
class LockedGraphicChanger;
class ShopElementExtraRewards;
class SpriteOverrider;

class ChestShopElement final : public Component, public ITribeMarketElement {
    UI_COMPONENT(ChestShopElement, Component)
public:
    struct Handlers {
        Action onBuyChest = {}, onFailedWithNotEnoughCurrency = {}, onFailedLocked = {};
        ChestLocation location = ChestLocation::Default;
    };
    void Init(GlobalContext& context, const ChestTemplate& chest, bool locked, Handlers whenDone);
    void SetCustomLockedText(const std::string& text);
    void SetMarketLimitText(const std::string& text) override;
    void SetAsLockedDueToMarketLimit() override;

protected:
    void OnEnabled() override { BeginShineAnimation(); }

private:
    void BeginShineAnimation();
    Routine ShineNowAndThen();
    void SetLocked(bool locked);
    void OnBuyButtonPressed();
    void OpenChest();

    Ref<Image> chestImage;
    Ref<SpriteOverrider> betterFrameOverrider;
    Ref<GUISheen> shine;
    Ref<CustomButton> buyButton;
    Ref<CurrencyDisplay> costCurrencyDisplay;
    Ref<LockedGraphicChanger> lockedGraphicChanger;
    Ref<Text> unlockLevelText;
    Optional<Text> tribeLimitText;
    Ref<ShopElementExtraRewards> extraRewards;
    float minShineAnimWait = 3, maxShineAnimWait = 10;  // seconds

    Ref<GlobalContext> globalContext;
    const ChestTemplate* chestTemplate = nullptr;  // of the configuration, which is kept
    CurrencyList price;
    Handlers handlers;
    bool isLocked = false;
    RoutineHandle shining;
};
