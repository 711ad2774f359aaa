// The bunnies' garden: each round the player taps burrows until both bunnies are out, or the fox is. What the rounds
// have brought can be banked after each.
#pragma once

#include "engine/draw/Font.h"
#include "events/boxes/EasterBunnyGame.h"
#include "events/screens/EventDialog.h"
#include "ui/RootUI.h"

class CurrencyDisplay;
class LoseDialog;
class MessageDisplayer;
class MetaGameMarkerProgressBar;
class PrizeRow;

class EasterBunnyPickElement final : public Component {
    UI_COMPONENT(EasterBunnyPickElement, Component)
public:
    enum class Guest : uint8_t { Nobody, PinkBunny, BlueBunny, Fox };

    void Init(Action whenTapped);
    void ShowResult(Guest guest);
    void Cheer();  // when somebody is out
    void HideCharacter();
    void SetSelectable(bool canBeTapped);

private:
    void OnClick();

    Ref<CustomButton> button;
    Ref<Object> light, openHole, emptyHole, pinkBunny, blueBunny, fox;
    Ref<Animator> animator;

    Action onClick;
    bool isSomebodyOut = false;
};

class EasterBunnyMetaGameDialog final : public EventDialog, public ICurrencyChangeListener {
    UI_COMPONENT(EasterBunnyMetaGameDialog, EventDialog)
public:
    static constexpr const char* kTemplate = "UI/MetaGame/EasterBunnyMetaGameDialog";

    void Init(const EasterBunnyMetaGameTemplate& event, Action whenClosed);
    void PlayerCurrencyChanged(CurrencyType) override {
        if (!isBusy) Refresh();  // a won round's point would tell before the burrows do
    }
    void Close() override;

protected:
    void OnEventOver() override;

private:
    using Guest = EasterBunnyPickElement::Guest;

    void ShowGuests();
    void Refresh();
    void ShowRounds();
    void ShowPrizeOfRound(int round, Vec2 place);

    void StartGame();
    void OnStartAnswered(EasterBunnyGame::WhyNot whyNot);
    void StartRound();
    Routine HideGuests();
    void OnRoundDecided(EasterBunnyGame::Round round, EasterBunnyGame::WhyNot whyNot);
    Routine OpenBurrows();
    void OnBurrowTapped(size_t burrow);
    void LeaveRound();
    Routine EndRound(bool isWon, Ref<Object> lastBurrow);
    void GoOn();  // after a round
    void EndGameIfOver();
    void ShowLoss();
    void GiveUp();
    void Bank();

    std::vector<Ref<EasterBunnyPickElement>> burrows;
    Ref<MetaGameMarkerProgressBar> rounds;  // and what each of them brings
    Ref<PrizeRow> roundPrizes;
    Ref<Object> roundsObject, ticketsObject, winningsObject, newGameObject, waitingObject;
    Ref<Text> roundText, instructionsText;
    Ref<CurrencyDisplay> ticketDisplay, premiumDisplay;
    Ref<PrizeRow> winnings;
    Ref<Image> playButtonImage;
    Ref<CustomButton> playButton, startRoundButton, bankButton;
    Ref<MessageDisplayer> messageDisplayer;  // how a round begins and ends
    StyleRef winTextMaterial, loseTextMaterial;

    Shared<EasterBunnyMetaGameTemplate> event;
    std::optional<EasterBunnyGame> game;
    RoutineHandle hiding;
    std::vector<Guest> toCome;  // the last one first
    Ref<LoseDialog> question;
    bool isBusy = false;  // with a request, or a round
};
