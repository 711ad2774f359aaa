// A game is lost, but can go on: for a video or a price the player keeps its prizes, or leaves them for a new game or
// for good.
//
//     rootUI->OpenFrom<LoseDialog>(GameConfigConstants::PickOrBankLoseDialogPath, LostGame{...});
#pragma once

#include <functional>

#include "engine/template/Fields.h"
#include "events/screens/PlayButton.h"
#include "model/MetaGame.h"
#include "ui/UIDialog.h"

class PrizeRow;

struct LostGame {
    std::string message;   // what has happened
    EventPrizes winnings;  // of its rounds so far
    Shared<CurrencyAmount> priceToContinue;
    bool isVideoOffered = false;  // in place of the price
    std::string hint = {};        // what is near, to tell players who are about to leave
    GamePrice priceOfNewGame;
    std::function<bool(bool byVideo)> goOn;  // false: the player cannot pay
    Action onContinued, onNewGame, onGivenUp;
};
void ShowPriceToContinue(GlobalContext& context, const LostGame& game, CustomButton& button, Image& icon);

class LoseDialog final : public AnimatedDialog {
    UI_COMPONENT(LoseDialog, AnimatedDialog)
public:
    std::string GetDialogID() const override { return object->name; }
    void Init(LostGame lost);
    void Withdraw();  // nothing is left to choose: the event has ended, and pays the winnings
    void OnClosed() override;

private:
    void OfferPrice();
    void OnContinueClicked();
    void ContinueGame(bool byVideo);
    void OnNewGameClicked();
    void Leave(const std::string& label, const Action& choice);
    void Choose(const Action& choice);

    Ref<Text> messageText;
    Ref<Object> rewardsArea;
    Ref<PrizeRow> rewards;
    Ref<CustomButton> continueButton, newGameButton, giveUpButton;
    Ref<Image> costImage, newGameImage;

    LostGame game;
    Action chosen;
};
