// The banker's office: ten boxes, what may be in them, and his offers.
#pragma once

#include "events/screens/EventDialog.h"
#include "schema/event_games.h"
#include "schema/progress.h"
#include "shop/InGameProductPurchasePopup.h"
#include "ui/RootUI.h"
#include "ui/rewards/UnseenRewards.h"

class CurrencyDisplay;

class DealOrNoDealBox final : public Component {
    UI_COMPONENT(DealOrNoDealBox, Component)
public:
    Event<> onPicked;

    void ShowShut(int32_t number);
    void ShowOpen(GlobalContext& context, const CurrencyList& content, bool isGone);
    void SetSelectable(bool on, bool isLookedInto = false);
    void PlayOpen(bool isWelcome) const;     // isWelcome: no large prize is gone with it
    void Shake() const;                      // until it is opened or shut again
    void ShowSize(const std::string& text);  // until it is opened
    void ShowNote(const std::string& text);  // for a moment

protected:
    void OnCreated() override;

private:
    Ref<Animator> animator;
    Ref<CustomButton> button;
    Ref<Object> shutObject, lampObject, crossObject;
    Ref<Text> boxNumber, sizeMark, rewardSizeText;
    Ref<CurrencyDisplay> prize;
};

// A prize that may still be in a box, or is gone.
class DealOrNoDealScore final : public Component {
    UI_COMPONENT(DealOrNoDealScore, Component)
public:
    void Show(GlobalContext& context, const CurrencyList& content, bool isGone);

private:
    Ref<Object> presentObject, crossObject;
    Ref<CurrencyDisplay> prize;
};

// A lamp for who has none to look into a box with.
class BoxLampPurchasePopup final : public InGameProductPurchasePopup {
    UI_COMPONENT(BoxLampPurchasePopup, InGameProductPurchasePopup)
public:
    static constexpr const char* kTemplate = "UI/MetaGame/BoxLampPurchasePopup";

protected:
    std::string GetDescription() const override { return Translate("DealOrNoDeal_Tip_4"); }
};

class DealOrNoDealMetaGameDialog final : public EventDialog, public ICurrencyChangeListener {
    UI_COMPONENT(DealOrNoDealMetaGameDialog, EventDialog)
public:
    static constexpr const char* kTemplate = "UI/MetaGame/DealOrNoDealMetaGameDialog";

    void Init(const DealOrNoDealMetaGameTemplate& event, Action whenClosed);
    void PlayerCurrencyChanged(CurrencyType) override;

protected:
    void OnEventOver() override { Invite(false); }

private:
    void ShowGame();
    void Invite(bool canPlay);  // to a new game
    void OnResumeClicked();
    void GoOn();
    // Whether the answer to the last move is still due, even if its screen has given up: another move would take back
    // an offer on its way.
    bool AwaitsLastMove();
    void RefreshCurrencies();
    void SetBoxesSelectable(bool on);
    void Say(const std::string& words, const CurrencyList& offer = {});

    void OnPlayClicked();
    void OnBoxClicked(int32_t box);
    Routine PickBox(int32_t box);
    void ShowOffer(int32_t openedLevel, const CurrencyList& offer);
    void OnDeal();
    void OnNoDeal();
    Routine TakeOffer();
    Routine OpenKeptBox();
    struct Winnings {
        Rewards rewards;
        Promise unseen;  // shows the rewards if this screen cannot
    };
    static Winnings Receive(GlobalContext& context, const DealOrNoDealMetaGameTemplate& event,
                            const CurrencyList& winnings);
    Routine EndGame(int32_t keptLevel, std::shared_ptr<Winnings> won, bool hasKeptBox);
    void ShowKeptBox(int32_t level);

    void OnScanClicked();
    void CheckBox(int32_t box);
    void OfferLamp(int32_t box);
    Routine LookInto(int32_t box, bool watchedAd);
    void ShowLooks();
    std::string NameOf(RewardSize size) const;

    std::vector<Ref<DealOrNoDealBox>> boxes;
    std::vector<Ref<DealOrNoDealScore>> scores;
    Ref<DealOrNoDealBox> keptBox;
    Ref<Object> keptArea, offerArea, bubble, offerButtons, endButtons, banker, host, instructionsTitle;
    Ref<Text> instructionsContent, bankerText, offerText, boxAmountText, ticketsAmount;
    Ref<Animator> office;
    Ref<CurrencyDisplay> ticketDisplay, premiumDisplay;
    Ref<Image> playButtonCurrencyIcon, playAgainIcon;
    Ref<CustomButton> playButton, resumeButton, dealButton, noDealButton, scanButton, playAgainButton;

    Shared<DealOrNoDealMetaGameTemplate> deal;
    CurrencyList offered;
    std::optional<size_t> shownRounds;
    int32_t openingBox = 0;  // 0: none
    bool isScanning = false;
    bool hasVideoLook = false;  // a video was watched for a look that no answer has used up yet
};
