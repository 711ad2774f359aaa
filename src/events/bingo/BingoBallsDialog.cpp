#include "events/bingo/BingoBallsDialog.h"

#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "engine/motion/SimpleAnimation.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "events/base/EventRun.h"
#include "events/base/MetaGameButtonUpdater.h"
#include "events/bingo/Bingo.h"
#include "events/screens/PrizeRow.h"
#include "events/tournament/StandardTournamentMetaGamePopup.h"
#include "model/MetaGameService.h"
#include "model/events/BingoRules.h"
#include "schema/progress.h"
#include "ui/RootUI.h"
#include "ui/UIService.h"
#include "ui/rewards/UnseenRewards.h"

UI_TEMPLATE(BingoBallsBoardSlot, bingoBallImage, ballNumberText, struckObject, lineObject, strikeAnimation)
UI_TEMPLATE(BingoLines, linesCompleteText, nextPrizeObject, completedText, nextPrize)
UI_TEMPLATE(BingoV2GameBoardDialog, bingoBallsSlots, cardObject, waitingObject, remainingPrizeParent, lines)

// ---- On the main screen. Lines pay when the card is looked at.

namespace {
class BingoBallsMetaGameButton final : public NotificationMetaGameButtonUpdater {
    UI_COMPONENT(BingoBallsMetaGameButton, NotificationMetaGameButtonUpdater)
protected:
    int64_t NotificationNumber() const override {  // balls that have yet to strike a number, or a call of bingo
        const MetaGameTemplate* any = EventTemplate();
        const int32_t call = any && BingoCall::IsDue(*globalContext, *any) ? 1 : 0;
        const auto* event = dynamic_cast<const BingoTournamentVersion2MetaGameTemplate*>(any);
        if (!event) return call;  // bingo with pictures
        const int32_t balls = BingoWithBallsRules(*event).Points(*globalContext->player);
        const int32_t struck = BingoWithBallsRules::NumStruck(ProgressOf(*globalContext, *event));
        return std::max(std::min<int32_t>(balls, event->currencyAmountRequiredToCallBingo) - struck, call);
    }
};

// The ranking, and the lines below it.
class Bingo2TournamentMetaGamePopup final : public StandardTournamentMetaGamePopup {
    UI_COMPONENT(Bingo2TournamentMetaGamePopup, StandardTournamentMetaGamePopup)
protected:
    void OnInit() override {
        const auto* bingo = dynamic_cast<const BingoTournamentVersion2MetaGameTemplate*>(&Event());
        if (!bingo) return Close();
        lines->Show(*globalContext, *bingo);
    }

private:
    Ref<BingoLines> lines;
};

}  // namespace
UI_TEMPLATE(BingoBallsMetaGameButton)
UI_TEMPLATE(Bingo2TournamentMetaGamePopup, lines)

// ---- A ball

static std::string GetBingoBallSpriteName(const BingoTournamentVersion2MetaGameTemplate& event, int32_t ballNum) {
    for (const BingoBallIconNumber& range : event.bingoBallIconNumbers) {
        if (range.maxNumber >= ballNum) return range.iconName.str();
    }
    const size_t count = event.bingoBallIconNumbers.size();
    return count > 0 ? event.bingoBallIconNumbers[count - 1].iconName.str() : "ball_red";
}

void BingoBallsBoardSlot::InitSlot(const GlobalContext& context, const BingoTournamentVersion2MetaGameTemplate& event,
                                   int32_t ballNum, bool partOfCompletedLines) {
    const bool isStruck = ballNum == 0;
    bingoBallImage->object->SetActive(!isStruck);
    struckObject->SetActive(isStruck && !partOfCompletedLines);
    lineObject->SetActive(isStruck && partOfCompletedLines);
    if (isStruck) return;
    context.uiService->SetSpriteImage(event.spritesheet, GetBingoBallSpriteName(event, ballNum), *bingoBallImage);
    ballNumberText->SetText(std::to_string(ballNum));
}
void BingoBallsBoardSlot::PlayStrike() const {
    strikeAnimation->Play();
}

// ---- The card

void BingoV2GameBoardDialog::Init(const BingoTournamentVersion2MetaGameTemplate& event, Action whenClosed) {
    bingo = event.Clone();
    ShowBingo(bingo, std::move(whenClosed));
    DisplayBingoBoard();
    ShowLines();
    StartLastingRoutine(StrikeNumbers());
}

// The event's end strikes what the balls have not struck yet, and pays its lines.
void BingoV2GameBoardDialog::PlayerCurrencyChanged(CurrencyType) {
    if (!bingo || !HasEnded()) return;
    DisplayBingoBoard();
    ShowLines();
}

void BingoV2GameBoardDialog::DisplayBingoBoard() {
    const MetaGameProgress& progress = Progress();
    const bool hasCard = !progress.roundsProgress.empty();
    cardObject->SetActive(hasCard);
    waitingObject->SetActive(!hasCard && !HasEnded());
    const std::vector<bool> inLine = BingoWithBallsRules::GetBooleanListOfBingoBallsInCompleteLines(progress);
    size_t place = 0;
    for (const auto& slot : bingoBallsSlots) {
        while (place < inLine.size() && progress.roundsProgress[place] < 0) ++place;
        slot->object->SetActive(place < inLine.size());
        if (place >= inLine.size()) continue;
        slot->InitSlot(*globalContext, *bingo, progress.roundsProgress[place], inLine[place]);
        ++place;
    }
}

bool BingoLines::Show(GlobalContext& context, const BingoTournamentVersion2MetaGameTemplate& event) {
    const int32_t paid = ProgressOf(context, event).lastClaimedLevel;
    const MetaGameReward* next = event.rewards.Find(paid + 1);
    const bool canPay = next && !IsOver(context, event);
    linesCompleteText->SetText(context.localisation->GetFormattedTranslation(
        "BingoVersion2MetaGame_LinesCompleteFormat", paid, event.rewards.size()));
    nextPrizeObject->SetActive(canPay);
    completedText->SetActive(!next);
    if (next) {
        const int32_t land = MetaGameService::GetRewardLandNumber(event.id, *context.player->coreInfo);
        nextPrize->Show(context, EventPrizes::Of(*next, context.Config(), land));
    }
    return canPay;
}
void BingoV2GameBoardDialog::ShowLines() {
    remainingPrizeParent->SetActive(lines->Show(*globalContext, std::as_const(*bingo)));
    const MetaGameProgress& progress = Progress();
    const bool isFull = BingoWithBallsRules::NumStruck(progress) >= static_cast<int32_t>(bingoBallsSlots.size());
    ShowCallButton(isFull && BingoWithBallsRules(*bingo).IsComplete(*globalContext->player) &&
                   !BingoCall::WasGranted(progress));
}

// Only the server draws which numbers the new balls have, so it is asked first.
Routine BingoV2GameBoardDialog::StrikeNumbers() {
    constexpr double kPauseSeconds = 2, kLookSeconds = 0.5, kStrikeSeconds = 0.9;
    const int32_t balls = BingoWithBallsRules(*bingo).Points(*globalContext->player);
    const int32_t wanted = std::min(balls, static_cast<int32_t>(bingoBallsSlots.size()));
    const bool isStruck = !Progress().roundsProgress.empty() && BingoWithBallsRules::NumStruck(Progress()) >= wanted;
    const bool arePaid =  // unless the game was closed before the answer came
        BingoWithBallsRules::GetNumberOfCompletedLinesInBingoGame(Progress()) <= Progress().lastClaimedLevel;
    if (isStruck && arePaid) co_return;
    const protobuf::List<int32_t> before = Progress().roundsProgress;
    while (true) {
        Answer<bool> drawn = AskForDraw(*globalContext, *bingo);
        const bool isDrawn = co_await drawn;
        if (isDrawn) break;
        co_await Wait{kPauseSeconds};
    }
    if (HasEnded()) {  // what the balls have struck is paid by the end
        DisplayBingoBoard();
        co_return;
    }
    const CurrencyList won = ClaimBingoLines(*globalContext, *bingo);
    const Promise prizes =
        won.empty() ? Promise()
                    : ShowUnlessSeen(*globalContext,
                                     {.currencies = won, .heldBack = {*globalContext->playerCurrencyService, won}});

    if (!before.empty()) co_await Wait{kLookSeconds};
    DisplayBingoBoard();
    const auto& card = std::as_const(Progress()).roundsProgress;
    size_t place = 0;
    for (const auto& slot : bingoBallsSlots) {
        while (place < card.size() && card[place] < 0) ++place;
        if (place < card.size() && card[place] == 0 && (place >= before.size() || before[place] != 0))
            slot->PlayStrike();
        ++place;
    }
    co_await Wait{kStrikeSeconds};
    ShowLines();
    prizes.Keep();
}

std::string BingoV2GameBoardDialog::PrizesLeft(const LeaderBoardTO& board) const {
    const BingoWithBallsRules rules(*bingo);
    const int32_t left = std::max(rules.GetNumOfRemainingPrizes(board), 0);
    return std::to_string(left) + "<size=-30>/" + std::to_string(rules.GetMinPositionForRewards()) + "</size>";
}
