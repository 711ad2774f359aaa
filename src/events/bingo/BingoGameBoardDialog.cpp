#include "events/bingo/BingoGameBoardDialog.h"

#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "events/base/MetaGameUI.h"
#include "events/tournament/TournamentRewardDialog.h"
#include "model/events/BingoRules.h"
#include "net/AskServer.h"
#include "social/base/LeaderboardService.h"
#include "ui/RootUI.h"
#include "ui/UIService.h"
#include "ui/widgets/displays/SliderController.h"
#include "ui/widgets/looks/GraphicChanger.h"

UI_TEMPLATE(BingoBoardSlot, markedObject, blankObject, fruitImage, amountText, completionGraphicChanger)
UI_TEMPLATE(BingoDialog, bingoAnimator, callButton, continueButton, callBusyObject, caption, remainingPrize)
UI_TRIGGERS(BingoDialog, bingoAnimator, {"Bingo", {}})
UI_TEMPLATE(BingoGameBoardDialog, bingoSlots, progressSlider, completedText, remainingPrizeFormatter)

// ---- The call

void BingoDialog::ShowBingo(Shared<MetaGameTemplate> event, Action whenClosed) {
    called = std::move(event);
    ShowEvent(called, std::move(whenClosed));
    callButton->SetAction<&BingoDialog::CallBingo>(this);
    continueButton->SetAction<&BingoDialog::OnContinuePressed>(this);
    const std::string id = called->id.str();
    LeaderboardService& boards = *globalContext->leaderboardService;
    boards.AddTournamentListener(id, LeaderboardUpdateEvent::To<&BingoDialog::OnLeaderboardUpdated>(this));
    OnLeaderboardUpdated(boards.GetTournamentLeaderboardTO(id), 0, 0);
    boards.RefreshTournamentLeaderboard(*called, true);  // the points that have filled the card count on it, too
}
void BingoDialog::OnLeaderboardUpdated(const Shared<LeaderBoardTO>& board, int, int) {
    const bool isKnown = board && !HasEnded();
    remainingPrize->object->SetActive(isKnown);  // and with it what is written below
    if (isKnown) remainingPrize->SetText(PrizesLeft(*board));
}
void BingoDialog::OnEventOver() {
    ShowCallButton(false);
    remainingPrize->object->SetActive(false);
}
void BingoDialog::ShowCallButton(bool canCall) {
    canCall = canCall && !HasEnded();
    const bool isFirst = canCall && std::exchange(callsByItself, false);
    const bool isCalling =  // since before this was opened
        isFirst && BingoCall::IsUnderWay(*globalContext, *called, Action::To<&BingoDialog::OnCalled>(this));
    callButton->object->SetActive(canCall);
    callButton->SetInteractable(!isCalling);
    callBusyObject->SetActive(isCalling);
    caption->SetActive(!canCall && !BingoCall::WasGranted(Progress()) && !HasEnded());
    if (isFirst && !isCalling) CallBingo();  // the button is for a call that has failed
}
void BingoDialog::CallBingo() {
    if (BingoCall::WasGranted(Progress())) return OnCalled();  // by an answer that came after the wait
    callButton->SetInteractable(false);
    callBusyObject->SetActive(true);
    StartLastingRoutine(Call());
}
Routine BingoDialog::Call() {
    Answer<BingoCall::Called> answer = BingoCall::Send(*globalContext, *called);
    granted = co_await answer;
    const bool isGranted = IsGranted(granted.response);
    continueButton->object->SetActive(isGranted);
    OnCalled();
    if (!isGranted) {
        BingoCall::ShowRefusal(*globalContext, *called, granted.response, Action::To<&BingoDialog::Close>(this));
        co_return;
    }
    globalContext->leaderboardService->RefreshTournamentLeaderboard(*called, true);  // one prize less is left
    const RootUI& screens = *globalContext->rootUI;
    // The rewards for the card's lines lie above it until they are seen.
    while (screens.IsPopupOpen() || !screens.IsTopDialog(GetDialogID())) co_await NextFrame{};
    bingoAnimator->SetTrigger("Bingo");
}
void BingoDialog::OnContinuePressed() {
    granted.unseen.CallOff();
    const TournamentRewardDialog::Result result{.metaGameId = called->id.str(),
                                                .position = granted.response->position,
                                                .rewards = granted.prizes.currencies,
                                                .areCredited = true,
                                                .heldBack = granted.prizes.heldBack};
    globalContext->rootUI->OpenFrom<TournamentRewardDialog>(MetaGameUI::Of(*called)->GetRewardPopupPath(), result,
                                                            Action());
    Close();
}

// ---- Pictures

void BingoBoardSlot::SetBlank() {
    markedObject->SetActive(false);
    blankObject->SetActive(true);
}
void BingoBoardSlot::SetFruit(const GlobalContext& context, std::string_view spritesheet, std::string_view sprite,
                              int32_t totalAmount, int32_t currentAmount) {
    markedObject->SetActive(true);
    blankObject->SetActive(false);
    context.uiService->SetSpriteImage(spritesheet, sprite, *fruitImage);
    if (currentAmount > 0) fruitImage->effect = {};  // the template's effect is for pictures without a mark
    amountText->SetText(std::to_string(currentAmount) + "/" + std::to_string(totalAmount));
    completionGraphicChanger->SetActive(currentAmount == totalAmount);
}

void BingoGameBoardDialog::Init(const BingoTournamentMetaGameTemplate& event, Action whenClosed) {
    bingo = event.Clone();
    ShowBingo(bingo, std::move(whenClosed));
    if (const RichTextFormatter* look = RichTextFormatAsset::Find("UI/TextFormats/TournamentMetaGameTitle")) {
        titleText->SetText(
            look->GetFormattedString(MetaGameUI::Of(event)->GetTournamentTitle(*globalContext->localisation)));
    }
    DisplayBingoBoard();
    ShowProgress();
}

void BingoGameBoardDialog::DisplayBingoBoard() {
    const BingoRules rules(*bingo);
    const uint64_t seed =
        static_cast<uint64_t>(globalContext->player->coreInfo->timeStartMetaGames + Progress().startTime);
    const BingoRules::Card card = rules.LayOut(bingoSlots.size(), seed);
    std::vector<int32_t> marks(card.slots.size());
    const size_t points = static_cast<size_t>(std::max(rules.Points(*globalContext->player), 0));
    for (size_t i = 0; i < std::min(points, card.markOrder.size()); ++i) ++marks[card.markOrder[i]];
    for (size_t i = 0; i < card.slots.size(); ++i) {
        const BingoRules::Card::Slot& slot = card.slots[i];
        if (slot.picture < 0) {
            bingoSlots[i]->SetBlank();
        } else {
            bingoSlots[i]->SetFruit(*globalContext, bingo->spritesheet, bingo->tokenSprites[slot.picture], slot.marks,
                                    marks[i]);
        }
    }
}

void BingoGameBoardDialog::ShowProgress() {
    const BingoRules rules(*bingo);
    const PlayerTO& player = *globalContext->player;
    const bool isFull = rules.IsComplete(player);
    progressSlider->Init(rules.Points(player), bingo->currencyAmountRequiredToCallBingo);
    progressSlider->object->SetActive(!isFull);
    completedText->SetActive(isFull);
    ShowCallButton(isFull && !BingoCall::WasGranted(Progress()));
}
std::string BingoGameBoardDialog::PrizesLeft(const LeaderBoardTO& board) const {
    const int32_t left = BingoRules(*bingo).GetNumOfRemainingPrizes(board);
    if (left < 1) return {};
    const std::string format = Translate("BingoGameBoardDialog_RemainingPrizes");
    return FormatText(remainingPrizeFormatter.GetFormattedString(format), {left});
}
