// The album: all card sets with how far the player is, and the ways to more cards.
#pragma once

#include "engine/core/Callback.h"
#include "engine/core/Routine.h"
#include "engine/template/Fields.h"
#include "schema/chests.h"
#include "schema/forward/currency_types.h"
#include "ui/RootUI.h"
#include "ui/UIDialog.h"

class AutoScroller;
class CardsForChestsPopup;
class CountBadge;
class SliderController;
class TextBubble;

// A set in the album. A click opens its page.
class CardSetUI final : public Component {
    UI_COMPONENT(CardSetUI, Component)
public:
    void Init(GlobalContext& context, const CardSetTemplate& set, Callback<CardSetUI&> whenClicked);
    void RefreshProgress();
    void OpenCardSet();
    bool isLocked() const;

private:
    std::vector<std::string> NewCards() const;

    Ref<Text> cardSetName, lockedText;
    Ref<Object> greenCompletionTick;
    Ref<CustomButton> cardSetButton;
    Ref<SliderController> progressSliderController;
    Ref<Image> cardSetImage;
    Ref<CountBadge> notification;

    Ref<GlobalContext> globalContext;
    const CardSetTemplate* cardSetTemplate = nullptr;
    Callback<CardSetUI&> onClick;
};

class CollectionDialog final : public AnimatedDialog, public ICurrencyChangeListener {
    UI_COMPONENT(CollectionDialog, AnimatedDialog)
public:
    static constexpr const char* kTemplate = "UI/Card/CollectionDialog";

    void Close() override;
    void PlayerCurrencyChanged(CurrencyType currencyType) override;

    void Init();  // once; a second call changes nothing

    void RefreshCardSetUIs();
    void RefreshTradeNotification();
    CardSetUI* GetFirstUnlockedCardSet() const { return FirstCardSet(false); }  // null: there is none
    CardSetUI* GetFirstLockedCardSet() const { return FirstCardSet(true); }

    void OpenShopPopupWithChestSection();
    void OpenCardsForChestsPopup();

private:
    Routine ShowCardSets();
    Routine RefreshOnceCounted();
    void OnCardSetClicked(CardSetUI& cardSet);
    void OpenInfo();
    CardSetUI* FirstCardSet(bool locked) const;
    void OpenTradedChest(const ChestTemplate& chest);

    Ref<CountBadge> notificationObj;
    Ref<Object> waitingIndicator, cardSetParent;
    Template<CardSetUI> cardSetTemplate;
    Ref<AutoScroller> autoScroller;
    Ref<TextBubble> infoTextBubble;

    Ref<CardsForChestsPopup> tradesPopup;  // while it is open
    bool isInitialising = false;
    RoutineHandle counting;
    std::vector<Ref<CardSetUI>> cardSets;  // in the order of the album
};
