// What the player has just received, over the whole screen. With cards, one for each reward, it stays until the player
// collects them; as an amount alone it flies past above everything and keeps no touch away. What comes while something
// is shown waits for its end, and each opener hears of its own.
//
//     rootUI->Open<RewardDialog>(rewards, RewardCallbacks{.onConfirmPressed = ..., .onAnimationFinished = ...});
//
// Balances are changed before. Most screens call MainDialog::AddCurrencyWithRewardAnimation, which does all of this.
#pragma once

#include <deque>

#include "engine/sound/Sounds.h"
#include "engine/template/Fields.h"
#include "model/PlayerCurrencyService.h"
#include "ui/UIDialog.h"
#include "ui/widgets/lists/ScrollItemManager.h"

class CurrencyDisplay;
class TransformAnimationPlayer;

class RewardDialogCard : public Component {
    UI_COMPONENT(RewardDialogCard, Component)
public:
    void InitCurrency(GlobalContext& context, const CurrencyAmount& currency);
    void InitShopPurchase(GlobalContext& context, const CurrencyAmount& currency, const std::string& shopSprite);
    void Appear();
    void ShowBonus(int64_t amountWithBonus);

private:
    Ref<Animator> animator;
    Ref<CurrencyDisplay> amountCurrencyDisplay;
    Optional<Image> shopItemImage;  // in place of the currency's icon

    Shared<CurrencyAmount> shown;
};

struct RewardCallbacks {
    Action onConfirmPressed = {};
    Action onAnimationFinished = {};  // once they have been seen, or the dialog has gone, however that came
};

struct AmountAlone {  // a bonus joins it; without one, less than minNumberToShow is not shown
    const CurrencyAmount& currency;
    Action whenShown = {};  // others may fly past before
    Action whenFinished = {};
    const CurrencyAmount* bonusCurrency = nullptr;
    int64_t minNumberToShow = 2;
    Object* source = nullptr;  // as high as this is; else in the middle
};

class RewardDialog : public GameUIDialog {
    UI_COMPONENT(RewardDialog, GameUIDialog)
public:
    static constexpr const char* kTemplate = "UI/RewardDialogs/RewardDialog";

    std::string GetDialogID() const override { return "RewardDialog"; }
    bool LeavesBalances() const override { return true; }
    void InitDependencies(GlobalContext& context) override;
    void OnClosed() override;

    void Init(const CurrencyAmount& currency, RewardCallbacks callbacks, const std::string& shopRewardSprite = {});
    void Init(const CurrencyList& currencies, RewardCallbacks callbacks);
    void Init(const AmountAlone& gained);
    bool HasCards() const { return !shows.empty() && shows.front().hasCards; }  // they stay until they are collected

    void OnCollectRewardEnd();
    void OnCombineTotalCurrency();  // the bonus joins the amount

protected:
    struct Queued {
        CurrencyList currencies = {};
        RewardCallbacks callbacks = {};
        std::string shopSprite = {};  // on the card
        bool hasCards = true;
        Shared<CurrencyAmount> bonus = {};  // joins an amount without cards
        Ref<Object> source = {};
        std::vector<CurrencyChange> changes = {};
        std::string title = {};
    };
    void Add(Queued show);
    virtual void Begin(const Queued& show);
    void SetButtonInteractable(bool interactable);
    void ShowInLargeLetters(const CurrencyAmount& single);  // for a reward that comes alone
    const ScrollItemManager<RewardDialogCard>& Cards() const { return rewardCurrencyCards; }

    float totalCurrencyAppearTime = 1;  // seconds, for all cards

private:
    void BeginNext();
    void BeginCards(const Queued& show);
    void BeginAmount(const Queued& show);
    void OnConfirmButtonPressed();
    void DrawWithParticles();
    Routine ShowCards();

    Ref<Animator> animator;
    Ref<CurrencyDisplay> animatedCurrencyTextDisplay, animatedBonusCurrencyTextDisplay;
    std::vector<Ref<RewardDialogCard>> rewardCurrencyCardList;
    Ref<CustomButton> confirmButton;
    Sound openAudioClip;

    ScrollItemManager<RewardDialogCard> rewardCurrencyCards;
    std::deque<Queued> shows;  // the first one is to be seen now
};

// Rewards that something multiplies: first the plain amounts, then each card turns to what it is with the bonus.
class BonusRewardDialog final : public RewardDialog {
    UI_COMPONENT(BonusRewardDialog, RewardDialog)
public:
    static constexpr const char* kTemplate = "UI/RewardDialogs/BonusRewardDialog";

    void Init(const std::vector<CurrencyChange>& bonusCurrencies, const std::string& title, RewardCallbacks callbacks);
    void SetBannerVisibility(bool visible) { bannerObject->SetActive(visible); }

protected:
    void Begin(const Queued& show) override;

private:
    Routine ShowBonuses(std::vector<CurrencyChange> bonusCurrencies);

    Ref<Object> bannerObject;
    Ref<Text> titleText;
    Ref<TransformAnimationPlayer> appearAnimationPlayer;
    float timeBeforeBonus = 0.6f, minTimeBeforeCloseAfterShowingCurrency = 0.6f;  // seconds
};
