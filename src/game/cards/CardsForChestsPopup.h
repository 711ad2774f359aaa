// The chests that spare cards can be traded for.
#pragma once

#include "app/RichTextFormatter.h"
#include "schema/chests.h"
#include "schema/currency.h"
#include "ui/RootUI.h"
#include "ui/UIPopup.h"

class CurrencyDisplay;
class LockedGraphicChanger;

// One of them: locked, too dear, to be had, or to wait for.
class CardsForChestsTradeOption final : public Component {
    UI_COMPONENT(CardsForChestsTradeOption, Component)
public:
    using Trade = Callback<const ChestTemplate&>;
    void Init(GlobalContext& context, const ChestTemplate& chest, Trade onTradePressed, Action onSkipped);
    void RefreshButtons();

protected:
    void OnLateFrame(float seconds) override;

private:
    void OnTradeClicked() { onTrade(*chestTemplate); }
    void OnSkipButtonPressed();
    void ShowInfo();
    void ShowWaiting(bool waits);

    Ref<Image> chestImage;
    Ref<Text> nameText, unlockText, timeText, starsText;
    Ref<Object> timeObject;
    Ref<CustomButton> skipButton, tradeButton, infoButton;
    Ref<CurrencyDisplay> skipCurrencyDisplay;
    Ref<LockedGraphicChanger> lockedGraphicChanger;

    Ref<GlobalContext> globalContext;
    const ChestTemplate* chestTemplate = nullptr;
    Trade onTrade;
    Action onSkip;
    bool countTimer = false;
};

class CardsForChestsPopup final : public UIPopup, public ICurrencyChangeListener {
    UI_COMPONENT(CardsForChestsPopup, UIPopup)
public:
    static constexpr const char* kTemplate = "UI/Card/CardsForChestsPopup";

    void Init(CardsForChestsTradeOption::Trade onTraded, Action onCooldownSkipped);
    void Refresh();  // cards have come or gone

    void PlayerCurrencyChanged(CurrencyType currencyType) override;

private:
    void OnTradeButtonPressed(const ChestTemplate& chest);
    void OnTraded(const ChestTemplate& chest);

    Ref<Text> starAmountText, descText;
    RichTextFormatter descriptionFormatter;
    std::vector<Ref<CardsForChestsTradeOption>> tradeOptions;

    CardsForChestsTradeOption::Trade onTrade;
};
