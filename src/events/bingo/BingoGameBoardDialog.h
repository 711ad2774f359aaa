// The card of pictures: how many marks each has and needs. Once it is full, bingo is called here.
#pragma once

#include "app/RichTextFormatter.h"
#include "events/bingo/BingoCall.h"
#include "events/screens/EventDialog.h"
#include "schema/event_requests.h"
#include "schema/forward/friends.h"
#include "schema/tournaments.h"

class GraphicChanger;
class SliderController;

class BingoBoardSlot final : public Component {
    UI_COMPONENT(BingoBoardSlot, Component)
public:
    void SetBlank();
    void SetFruit(const GlobalContext& context, std::string_view spritesheet, std::string_view sprite,
                  int32_t totalAmount, int32_t currentAmount);

private:
    Ref<Object> markedObject, blankObject;
    Ref<Image> fruitImage;
    Ref<Text> amountText;
    Ref<GraphicChanger> completionGraphicChanger;
};

// What both cards have in common: the call, and what follows it.
class BingoDialog : public EventDialog {
    UI_COMPONENT(BingoDialog, EventDialog)
protected:
    void ShowBingo(Shared<MetaGameTemplate> event, Action whenClosed);
    void ShowCallButton(bool canCall);
    void OnEventOver() override;
    virtual void OnCalled() = 0;
    virtual std::string PrizesLeft(const LeaderBoardTO& board) const = 0;

private:
    void CallBingo();
    Routine Call();
    void OnContinuePressed();
    void OnLeaderboardUpdated(const Shared<LeaderBoardTO>& board, int position, int tribePosition);

    Ref<Animator> bingoAnimator;
    Ref<CustomButton> callButton, continueButton;
    Ref<Object> callBusyObject, caption;
    Ref<Text> remainingPrize;

    Shared<MetaGameTemplate> called;
    BingoCall::Called granted;
    bool callsByItself = true;  // once
};

class BingoGameBoardDialog final : public BingoDialog {
    UI_COMPONENT(BingoGameBoardDialog, BingoDialog)
public:
    static constexpr const char* kTemplate = "UI/MetaGame/BingoGameBoardDialog";

    void Init(const BingoTournamentMetaGameTemplate& event, Action whenClosed);

private:
    void DisplayBingoBoard();
    void ShowProgress();
    void OnCalled() override { ShowProgress(); }
    std::string PrizesLeft(const LeaderBoardTO& board) const override;

    std::vector<Ref<BingoBoardSlot>> bingoSlots;
    Ref<SliderController> progressSlider;
    Ref<Object> completedText;  // in its place once the card is full
    RichTextFormatter remainingPrizeFormatter;

    Shared<BingoTournamentMetaGameTemplate> bingo;
};
