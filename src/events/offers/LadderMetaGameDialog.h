// The ladder, three offers at a time. Who has bought out one opens the next above it, and after three the ladder goes
// on.
#pragma once

#include "events/screens/EventDialog.h"
#include "schema/events.h"
#include "schema/shop.h"
#include "ui/RootUI.h"

class CurrencyDisplay;
class PrizeRow;
class SpriteOverrider;

// One offer of the ladder.
class LadderMetaGameStageElement final : public Component {
    UI_COMPONENT(LadderMetaGameStageElement, Component)
public:
    void Init(GlobalContext& context, Shared<LadderMetaGameTemplate> event, size_t stage, Callback<size_t> whenPressed);
    // After a purchase, or one that came to nothing. The action runs when the player has seen that it is sold out.
    void Refresh(Action whenCompletionSeen = {});
    void ShowBusy();  // while a purchase is under way
    void FollowBalance();
    void EndSale();  // the event is over
    void Disappear();

    // Called by the animation clips
    void OnStageCompleted();
    void OnUnlockCompleted();
    void OnDisappeared();

private:
    void ShowPrice();
    void ShowPurchasesLeft();
    void ShowLook();
    bool CanPay() const;
    void RefreshPurchaseButton();
    void OfferGems();
    void OnPurchasePressed();

    Ref<Animator> animator;
    Ref<PrizeRow> prizes;
    Ref<CustomButton> purchaseButton;
    Ref<CurrencyDisplay> costDisplay;
    Ref<Image> bundleImage;  // behind what is offered now
    Ref<SpriteOverrider> iapSpriteOverrider;
    Ref<Text> priceText, availabilityText;
    Ref<Object> lockedLook, currentLook, completedLook, offerObject, busyObject;

    Ref<GlobalContext> globalContext;
    Shared<LadderMetaGameTemplate> ladder;
    size_t stageNumber = 0;
    Callback<size_t> onPurchased;
    Action onCompleteAnimationEnded;
    bool locked = false, completed = false, isOver = false;
};

class LadderMetaGameDialog final : public EventDialog, public ICurrencyChangeListener {
    UI_COMPONENT(LadderMetaGameDialog, EventDialog)
public:
    static constexpr const char* kTemplate = "UI/MetaGame/LadderMetaGameDialog";

    static constexpr size_t NumStagesToShow = 3;

    void Init(const LadderMetaGameTemplate& event, Action whenClosed);
    void PlayerCurrencyChanged(CurrencyType) override;

protected:
    void ShowInfo() override;
    void OnEventOver() override;

private:
    void InitStages();
    void PurchaseStage(size_t stage);
    void GoOn(size_t stage, Shared<BundleProductMatrix> content);  // from a step that was bought
    Routine SuccessfulPurchase_Routine(size_t stage, Shared<BundleProductMatrix> content);
    Routine GoToNextStages();
    LadderMetaGameStageElement* ElementOf(size_t stage) const;  // null: it is not on show

    Template<LadderMetaGameStageElement> stageElementTemplate;
    std::vector<Ref<Object>> stageParents;  // from the lowest on
    Ref<Object> completedObject;

    Shared<LadderMetaGameTemplate> ladder;
    std::map<size_t, Ref<LadderMetaGameStageElement>> ladderStageElements;
};
