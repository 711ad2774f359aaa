#include "events/boxes/EasterBunnyLoseDialog.h"

#include "app/AudioService.h"
#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "config/GameConfig.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "events/base/LeaveOrContinuePopup.h"
#include "events/base/PlayButton.h"
#include "events/offers/PrizeRow.h"
#include "shop/AdService.h"
#include "shop/NoGemsPopup.h"
#include "ui/RootUI.h"
#include "ui/UIService.h"

UI_TEMPLATE(EasterBunnyLoseDialog, titleText, additionalTitleText, encourageText, winnings, costIcon, newGameImage,
            continueButton, newGameButton, giveUpButton)

void EasterBunnyLoseDialog::Init(const EasterBunnyMetaGameTemplate& newEvent, Choices newChoices) {
    event = newEvent.Clone();
    game.emplace(*globalContext, *event);
    choices = std::move(newChoices);
    const LocalisationRepository& texts = *globalContext->localisation;
    titleText->SetText(texts.GetTranslation("PickOrBankCollectOrLoseDialog_TitleText"));
    additionalTitleText->SetText(texts.GetFormattedTranslation("EasterBunnyLoseDialog_AdditionalTitleText", "00C9FF"));
    const EasterBunnyGame::Winnings won = game->WinningsSoFar();
    winnings->Show(*globalContext, won.currencies, won.chestIds);
    encourageText->SetText(texts.GetTranslation("PickOrBankLoseDialog_EncourageKeepingRewardsText"));
    encourageText->object->SetActive(!won.IsEmpty());
    ShowPriceToContinue();
    continueButton->SetAction<&EasterBunnyLoseDialog::Continue>(this);
    const Shared<CurrencyAmount> price = game->Price();
    InitPlayNewGameButton(*globalContext, *newGameButton, *newGameImage, *price,
                          price->currencyTemplateId == event->associatedCurrency);
    newGameButton->SetAction({this, [this] { GiveUp(true); }});
    giveUpButton->SetLabelText(texts.GetTranslation("PickOrBankLoseDialog_GiveUpButtonText"));
    giveUpButton->SetAction({this, [this] { GiveUp(false); }});
    AudioService::Instance().PlaySoundEffect("popup_open");
}
void EasterBunnyLoseDialog::OnClosed() {
    std::exchange(closeAction, {})();
}
void EasterBunnyLoseDialog::SetInteractable(bool canChoose) {
    for (const auto& button : {continueButton, newGameButton, giveUpButton}) button->SetInteractable(canChoose);
}

void EasterBunnyLoseDialog::ShowPriceToContinue() {
    const bool isVideo = IsVideoOffered();
    const CurrencyTemplate* currency =
        globalContext->Config().GetCurrencyById(event->costToContinueAfterLose->currencyTemplateId);
    globalContext->uiService->SetSpriteImage(isVideo ? "Shop" : "CommonUI",
                                             !isVideo && currency ? currency->iconName.str() : "advert", *costIcon);
    continueButton->SetLabelText(isVideo ? globalContext->localisation->GetTranslation("Standard_Watch")
                                         : std::to_string(game->ContinueCost()));
}
void EasterBunnyLoseDialog::Continue() {
    if (!IsVideoOffered()) return ContinueBy(false);
    SetInteractable(false);
    globalContext->adService->ShowVideoAd({this, [this](bool isRewardDue) {
                                               SetInteractable(true);
                                               if (isRewardDue) return ContinueBy(true);
                                               hadNoVideo = globalContext->adService->HadNoVideo();
                                               ShowPriceToContinue();
                                           }});
}
void EasterBunnyLoseDialog::ContinueBy(bool video) {
    if (!game->Continue(video)) return NoGemsPopup::Show(*globalContext);
    closeAction = choices.onContinued;
    Close();
}

void EasterBunnyLoseDialog::GiveUp(bool forNewGame) {
    if (forNewGame && !game->CanPay()) return NoGemsPopup::Show(*globalContext);
    const Action leave = {this, [this, forNewGame] {
                              game->GiveUp();
                              closeAction = forNewGame ? choices.onNewGame : choices.onGivenUp;
                              Close();
                          }};
    if (game->WinningsSoFar().IsEmpty()) return leave();  // there is nothing to lose
    const char* exit = forNewGame ? "PickOrBankLeaveConfirmationPopup_CloseButton1" : "Standard_Exit2";
    using Choice = LeaveOrContinuePopup::Choice;
    globalContext->rootUI->Open<LeaveOrContinuePopup>(
        *event->costToContinueAfterLose, IsVideoOffered(),
        Choice{globalContext->localisation->GetTranslation(exit), leave},
        Choice{std::to_string(game->ContinueCost()), Action::To<&EasterBunnyLoseDialog::Continue>(this)});
}
