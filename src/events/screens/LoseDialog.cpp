#include "events/screens/LoseDialog.h"

#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "config/GameConfig.h"
#include "engine/ui/Button.h"
#include "events/screens/LeaveOrContinuePopup.h"
#include "events/screens/PrizeRow.h"
#include "model/PlayerCurrencyService.h"
#include "shop/AdService.h"
#include "shop/NoGemsPopup.h"
#include "ui/RootUI.h"
#include "ui/UIService.h"

UI_TEMPLATE(LoseDialog, messageText, rewardsArea, rewards, continueButton, newGameButton, giveUpButton, costImage,
            newGameImage)

void ShowPriceToContinue(GlobalContext& context, const LostGame& game, CustomButton& button, Image& icon) {
    const CurrencyTemplate* currency = context.Config().GetCurrencyById(game.priceToContinue->currencyTemplateId);
    const bool isVideo = game.isVideoOffered || !currency;
    context.uiService->SetSpriteImage(isVideo ? "Shop" : "CommonUI", isVideo ? "advert" : currency->iconName, icon);
    button.SetLabelText(isVideo ? context.localisation->GetTranslation("Standard_Watch")
                                : std::to_string(game.priceToContinue->amount));
}

void LoseDialog::Init(LostGame lost) {
    game = std::move(lost);
    messageText->SetText(game.message);
    rewardsArea->SetActive(!game.winnings.IsEmpty());
    rewards->Show(*globalContext, game.winnings);
    ShowPriceToContinue(*globalContext, game, *continueButton, *costImage);
    continueButton->SetAction<&LoseDialog::OnContinueClicked>(this);
    const GamePrice& price = game.priceOfNewGame;
    InitPlayNewGameButton(*globalContext, *newGameButton, *newGameImage, price);
    newGameButton->SetLabelText(  // it gives the prizes up, so it must not sound like going on
        price.isTicket ? Translate("PickOrBankLeaveConfirmationPopup_CloseButton1")
                       : Translate("PickOrBankLoseDialog_NewGameFor", price.amount->amount));
    newGameButton->SetAction<&LoseDialog::OnNewGameClicked>(this);
    giveUpButton->SetAction({this, [this] { Leave("Standard_Exit2", game.onGivenUp); }});
}

// ---- Going on

void LoseDialog::OnContinueClicked() {
    if (!game.isVideoOffered) return ContinueGame(false);
    globalContext->adService->ShowVideoAd({this, [this](bool isRewardDue) {
                                               if (isRewardDue) {
                                                   ContinueGame(true);
                                               } else {
                                                   OfferPrice();
                                               }
                                           }});
}
// Without a video to watch, going on costs its price.
void LoseDialog::OfferPrice() {
    game.isVideoOffered = !globalContext->adService->HadNoVideo();
    ShowPriceToContinue(*globalContext, game, *continueButton, *costImage);
}
void LoseDialog::ContinueGame(bool byVideo) {
    if (game.goOn(byVideo)) return Choose(game.onContinued);
    const bool canPay = byVideo || globalContext->playerCurrencyService->HasEnoughCurrency(
                                       *globalContext->player->coreInfo, *game.priceToContinue);
    if (!canPay) return NoGemsPopup::Show(*globalContext);
    // The event's next run has begun while this was open.
    globalContext->rootUI->Say(Translate("PickOrBankPlayPick_MetaGameNotAvailable"),
                               {this, [this] { Choose(game.onGivenUp); }});
}

// ---- Or not

void LoseDialog::OnNewGameClicked() {
    const bool canPay = globalContext->playerCurrencyService->HasEnoughCurrency(*globalContext->player->coreInfo,
                                                                                *game.priceOfNewGame.amount);
    if (!canPay) return NoGemsPopup::Show(*globalContext);
    if (!game.priceOfNewGame.isTicket) return Choose(game.onNewGame);  // the price on it has said enough
    Leave("PickOrBankLeaveConfirmationPopup_CloseButton1", game.onNewGame);
}
void LoseDialog::Leave(const std::string& label, const Action& choice) {
    if (game.winnings.IsEmpty()) return Choose(choice);  // there is nothing to lose
    globalContext->rootUI->Open<LeaveOrContinuePopup>(game, Translate(label),
                                                      Action{this, [this, choice] { Choose(choice); }},
                                                      Action::To<&LoseDialog::OnContinueClicked>(this));
}

void LoseDialog::Choose(const Action& choice) {
    chosen = choice;
    Close();
}
void LoseDialog::Withdraw() {
    if (auto* doubt = globalContext->rootUI->GetPopup<LeaveOrContinuePopup>()) doubt->Close();
    Choose({});
}
void LoseDialog::OnClosed() {
    std::exchange(chosen, {})();
}
