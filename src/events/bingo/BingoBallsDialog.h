// The card of numbered balls. Balls that the player has found strike numbers when the card opens; full lines pay.
#pragma once

#include "events/bingo/BingoGameBoardDialog.h"
#include "schema/forward/friends.h"
#include "ui/RootUI.h"

class PrizeRow;

class BingoBallsBoardSlot final : public Component {
    UI_COMPONENT(BingoBallsBoardSlot, Component)
public:
    void InitSlot(const GlobalContext& context, const BingoTournamentVersion2MetaGameTemplate& event, int32_t ballNum,
                  bool partOfCompletedLines);
    void PlayStrike() const;

private:
    Ref<Image> bingoBallImage;
    Ref<Text> ballNumberText;
    Ref<Object> struckObject, lineObject;
    Ref<SimpleAnimation> strikeAnimation;
};

// How many lines have paid, and what the next one brings.
class BingoLines final : public Component {
    UI_COMPONENT(BingoLines, Component)
public:
    bool Show(GlobalContext& context, const BingoTournamentVersion2MetaGameTemplate& event);  // false: there is no next

private:
    Ref<Text> linesCompleteText;
    Ref<Object> nextPrizeObject, completedText;
    Ref<PrizeRow> nextPrize;
};

class BingoV2GameBoardDialog final : public BingoDialog, public ICurrencyChangeListener {
    UI_COMPONENT(BingoV2GameBoardDialog, BingoDialog)
public:
    static constexpr const char* kTemplate = "UI/MetaGame/BingoV2GameBoardDialog";

    void Init(const BingoTournamentVersion2MetaGameTemplate& event, Action whenClosed);
    void PlayerCurrencyChanged(CurrencyType) override;

private:
    void DisplayBingoBoard();
    void ShowLines();
    Routine StrikeNumbers();
    void OnCalled() override { ShowLines(); }
    void OnEventOver() override { ShowLines(); }
    std::string PrizesLeft(const LeaderBoardTO& board) const override;

    std::vector<Ref<BingoBallsBoardSlot>> bingoBallsSlots;  // the free place is none of them
    Ref<Object> cardObject, waitingObject, remainingPrizeParent;
    Ref<BingoLines> lines;

    Shared<BingoTournamentVersion2MetaGameTemplate> bingo;
};
