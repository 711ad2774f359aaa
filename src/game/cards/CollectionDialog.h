// The album: all card sets with how far the player is, and the ways to more cards.
#pragma once

#include <map>

#include "engine/core/Callback.h"
#include "engine/template/Fields.h"
#include "schema/chests.h"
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
    struct Callbacks {
        Callback<CardSetUI&> onClick = {};
        Action onCardSetCompleted = {};
    };
    void Init(GlobalContext& context, const CardSetTemplate& set, Callbacks newCallbacks);
    void RefreshProgress();
    void OpenCardSet();
    bool isLocked() const;

private:
    std::vector<std::string> NewCards() const;

    Ref<Text> cardSetName;
    Ref<Object> lockedObject, greenCompletionTick;
    Ref<CustomButton> cardSetButton;
    Ref<SliderController> progressSliderController;
    Ref<Image> cardSetImage;
    Ref<CountBadge> notification;

    Ref<GlobalContext> globalContext;
    const CardSetTemplate* cardSetTemplate = nullptr;
    Callbacks callbacks;
};

class CollectionDialog final : public GameUIDialog {
    UI_COMPONENT(CollectionDialog, GameUIDialog)
public:
    static constexpr const char* kTemplate = "UI/Card/CollectionDialog";

    std::string GetDialogID() const override { return "CollectionDialog"; }
    void InitDependencies(GlobalContext& context) override;
    void Close() override;

    void Init();  // once; a second call changes nothing

    void RefreshCardSetUIs();
    void RefreshTradeNotification();
    CardSetUI* GetCardSetUI(const std::string& cardSetId) const;  // null: there is none
    CardSetUI* GetFirstUnlockedCardSet() const { return FirstCardSet(false); }
    CardSetUI* GetFirstLockedCardSet() const { return FirstCardSet(true); }

    void OpenShopPopupWithChestSection();
    void OpenCardsForChestsPopup();

private:
    Routine ShowCardSets();
    void OnCardSetClicked(CardSetUI& cardSet);
    void OpenInfo();
    CardSetUI* FirstCardSet(bool locked) const;
    void OpenTradedChest(const ChestTemplate& chest);

    Ref<Animator> animator;
    Ref<CustomButton> closeButton, shopShortcutButton, cardsForChestsButton, infoButton;
    Ref<CountBadge> notificationObj;
    Ref<Object> waitingIndicator, cardSetParent;
    Template<CardSetUI> cardSetTemplate;
    Ref<AutoScroller> autoScroller;
    Ref<TextBubble> infoTextBubble;

    Ref<GlobalContext> globalContext;
    Ref<CardsForChestsPopup> tradesPopup;  // while it is open
    bool isInitialising = false;
    std::vector<Ref<CardSetUI>> cardSets;  // in the order of the album
    std::map<std::string, Ref<CardSetUI>> cardSetUIs;
};
