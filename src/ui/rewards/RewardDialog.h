// What the player has just received, over the whole screen. With cards, one for each reward, it stays until the player
// collects them; as an amount alone it flies past above everything and keeps no touch away.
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

class Animator;
class CurrencyDisplay;
class CustomButton;
class Image;
class Text;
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
    Action onAnimationFinished = {};  // once the dialog has gone, however that came
};

struct AmountAlone {  // with a bonus, that joins it; less than minNumberToShow is not worth it
    const CurrencyAmount& currency;
    Action whenFinished = {};
    const CurrencyAmount* bonusCurrency = nullptr;
    int64_t minNumberToShow = 2;
};

class RewardDialog : public GameUIDialog {
    UI_COMPONENT(RewardDialog, GameUIDialog)
public:
    static constexpr const char* kTemplate = "UI/RewardDialogs/RewardDialog";

    std::string GetDialogID() const override { return "RewardDialog"; }
    void InitDependencies(GlobalContext& context) override;
    void OnClosed() override;

    void Init(const CurrencyAmount& currency, RewardCallbacks callbacks, const std::string& shopRewardSprite = {});
    void Init(const CurrencyList& currencies, RewardCallbacks callbacks);
    void Init(const AmountAlone& gained);  // one after the other, when several are shown on the same dialog

    void OnCollectRewardEnd();
    void OnCombineTotalCurrency();  // the bonus joins the amount

protected:
    void SetButtonInteractable(bool interactable);
    const ScrollItemManager<RewardDialogCard>& Cards() const { return rewardCurrencyCards; }

    Ref<GlobalContext> globalContext;
    float totalCurrencyAppearTime = 1;  // seconds, for all cards

private:
    void InitDialog(RewardCallbacks callbacks);
    void OnConfirmButtonPressed();
    void ShowCurrencyAmountTextOnly(const AmountAlone& gained);
    void DrawWithParticles();
    Routine ShowCards();

    Ref<Animator> animator;
    Ref<CurrencyDisplay> animatedCurrencyTextDisplay, animatedBonusCurrencyTextDisplay;
    std::vector<Ref<RewardDialogCard>> rewardCurrencyCardList;
    Ref<CustomButton> confirmButton;
    Sound openAudioClip;

    ScrollItemManager<RewardDialogCard> rewardCurrencyCards;
    Action onConfirmPressed;
    std::vector<Action> onAnimationFinished;  // each is kept, also when nobody closes the dialog
    std::deque<Shared<CurrencyAmount>> showRewardQueue;
    bool showingReward = false;
};

// Rewards that something multiplies: first the plain amounts, then each card turns to what it is with the bonus.
class BonusRewardDialog final : public RewardDialog {
    UI_COMPONENT(BonusRewardDialog, RewardDialog)
public:
    static constexpr const char* kTemplate = "UI/RewardDialogs/BonusRewardDialog";

    void Init(const std::vector<CurrencyChange>& bonusCurrencies, const std::string& title, RewardCallbacks callbacks);
    void SetBannerVisibility(bool visible) { bannerObject->SetActive(visible); }

private:
    Routine ShowBonuses(std::vector<CurrencyChange> bonusCurrencies);

    Ref<Object> bannerObject;
    Ref<Text> titleText;
    Ref<TransformAnimationPlayer> appearAnimationPlayer;
    float timeBeforeBonus = 0.6f, minTimeBeforeCloseAfterShowingCurrency = 0.6f;  // seconds
};
