// A scratch card: its winning numbers appear, the player scratches the fields, and every number that wins shines. What
// it has won is the player's already.
#pragma once

#include "engine/motion/SpriteList.h"
#include "engine/sound/Sounds.h"
#include "engine/ui/Pointer.h"
#include "schema/event_games.h"
#include "schema/event_requests.h"
#include "ui/UIDialog.h"
#include "ui/rewards/UnseenRewards.h"
#include "ui/widgets/lists/ScrollItemManager.h"

class CurrencyDisplay;
class UIPositionAnimator;

class ScratchCardWinningNumber final : public Component {
    UI_COMPONENT(ScratchCardWinningNumber, Component)
public:
    void Init(int number);
    void Reveal();
    void ShowNumberMatched(Object& place);  // its star flies there, and stays

private:
    void FlyTo(Object& place);

    Ref<Text> numberText;
    Ref<Animator> animator;
    Ref<UIPositionAnimator> matchedIcon;
    Ref<SimpleAnimation> matchedIconRotator;  // from when it has arrived
    float timeBeforeMatchedIcon = 0;          // seconds

    bool isMatched = false;  // by a quick hand before it was revealed
};

// A field, scratched by a tap, or by a finger that rubs over several.
class ScratchCardCoinScratcher final : public Component, public HoverHandler {
    UI_COMPONENT(ScratchCardCoinScratcher, Component)
public:
    void Init(GlobalContext& context, const ScratchCardReward& reward, bool matches,
              Callback<ScratchCardCoinScratcher&> whenRevealed);
    void DisableInteraction();
    int Number() const { return number; }
    Object& PlaceOfStar() const { return *matchedIconTarget; }
    void OnRevealed() { onRevealed(*this); }  // called by the clip
    void OnPointerEnter(PointerEvent& event) override { Rub(event); }
    void OnPointerExit(PointerEvent& event) override { Rub(event); }

private:
    void Scratch();
    void Rub(const PointerEvent& event);

    Ref<CustomButton> button;
    Ref<Text> unmatchedNumber, matchedNumber;
    Ref<Object> plainField, matchedField, matchedIconTarget;
    Ref<Image> foil;
    SpriteList unscratchedSprites;  // one of them covers it; none: as the template has it
    Ref<CurrencyDisplay> rewardDisplay;
    Ref<Animator> animator;

    Callback<ScratchCardCoinScratcher&> onRevealed;
    int number = 0;
    bool isMatched = false;
};

class ScratchCardGameDialog final : public AnimatedDialog {
    UI_COMPONENT(ScratchCardGameDialog, AnimatedDialog)
public:
    static constexpr const char* kTemplate = "UI/MetaGame/ScratchCardGameDialog";

    void InitDependencies(GlobalContext& context) override;
    // The prizes are credited, and held back.
    void Init(const ScratchCardMetaGameTemplate& event, const RespPlayScratchCard& response,
              const HeldBack& prizes = {});
    void OnClosed() override;
    void ShowFinalResult();  // and the way to the next card; also when no card has come

private:
    void DealCard();
    void ShowCardsLeft();
    Routine RevealWinningNumbers();
    void OnFieldRevealed(ScratchCardCoinScratcher& field);
    bool IsFinished() const;
    Routine ShowPrizes();
    void ShowBonus(Action whenSeen);
    void OnPrizesSeen();
    void OnPlayClicked();
    void OnInfoButtonClicked();

    Ref<Object> winningNumberParent, coinScratcherParent;
    Sound music, openAudioClip, noMatchAudio, winAudio, perfectAudio;
    float timeBeforeRevealingWinningNumbers = 1, timeBetweenRevealingWinningNumbers = .5f;  // seconds
    Ref<Text> titleText, cardsRemainingText, resultText, bonusText;
    std::vector<Ref<Object>> playAgainObjects;  // the question, and what answers it
    Ref<Object> resultObject;
    Ref<CustomButton> infoButton, replayConfirmButton, replayConfirmButtonWithPurchase;
    Ref<CurrencyDisplay> purchaseCostCurrencyDisplay;

    ScrollItemManager<ScratchCardWinningNumber> numberViews;
    ScrollItemManager<ScratchCardCoinScratcher> fieldViews;
    Shared<ScratchCardMetaGameTemplate> scratchCards;
    Shared<RespPlayScratchCard> card;
    HeldBack heldBack;  // its prizes, until they are shown
    Promise unseen;
    RoutineHandle revealing;
    int scratched = 0, guessed = 0;
};
