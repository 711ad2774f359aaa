#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "app/ServerTime.h"
#include "config/GameConfig.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "events/base/EventRun.h"
#include "events/base/LeaveOrContinuePopup.h"
#include "events/base/PlayButton.h"
#include "events/offers/PrizeRow.h"
#include "events/pick/PickOrBank.h"
#include "events/pick/PickOrBankMetaGameDialog.h"
#include "model/PlayerService.h"
#include "shop/AdService.h"
#include "shop/NoGemsPopup.h"
#include "ui/RootUI.h"
#include "ui/UIService.h"

UI_TEMPLATE(PickOrBankLoseDialog, animator, titleText, additionalTitleText, encourageText, rewardsArea, rewards,
            continueButton, newGameButton, newGameImage, giveUpButton, costImage)
UI_CALLS(PickOrBankLoseDialog, CloseImmediate)
UI_TRIGGERS(PickOrBankLoseDialog, animator, {"Close", {"CloseImmediate"}})

void PickOrBankLoseDialog::Init(const PickOrBankMetaGameTemplate& event, Choices newChoices) {
    pickOrBank = event.Clone();
    choices = std::move(newChoices);
    const PickOrBank game(*pickOrBank);
    PlayerTO& player = *globalContext->player;
    const GameConfig& config = globalContext->Config();
    const LocalisationRepository& texts = *globalContext->localisation;
    const MetaGameProgress& progress = ProgressOf(*globalContext, *pickOrBank);
    const CurrencyList kept = game.GetAccumulatedRewards(
        progress, config, MetaGameService::GetRewardLandNumber(pickOrBank->id, *player.coreInfo));
    rewardsArea->SetActive(!kept.empty());
    rewards->Show(*globalContext, kept);
    titleText->SetText(texts.GetTranslation("PickOrBankCollectOrLoseDialog_TitleText"));
    additionalTitleText->SetText(texts.GetTranslation("PickOrBankLoseDialog_AdditionalTitleText"));
    encourageText->SetText(texts.GetTranslation("PickOrBankLoseDialog_EncourageKeepingRewardsText"));

    hasWatchedAd = PickOrBank::HasContinuedByAd(progress) || PlayerService::IsPayUser(player, config, true);
    ShowPriceToContinue();
    continueButton->SetAction<&PickOrBankLoseDialog::OnKeepRewardsButtonPressed>(this);
    InitPlayNewGameButton(*globalContext, *newGameButton, *newGameImage, *game.PriceOfGame(*player.coreInfo),
                          game.HaveEnoughTicketsToPlay(*player.coreInfo));
    newGameButton->SetAction<&PickOrBankLoseDialog::OnNewGamePressed>(this);
    giveUpButton->SetLabelText(texts.GetTranslation("PickOrBankLoseDialog_GiveUpButtonText"));
    giveUpButton->SetAction<&PickOrBankLoseDialog::OnGiveUpPressed>(this);
}

void PickOrBankLoseDialog::ShowPriceToContinue() {
    const GameConfig& config = globalContext->Config();
    const Shared<CurrencyAmount> price =
        PickOrBank(*pickOrBank).PriceToContinue(ProgressOf(*globalContext, *pickOrBank));
    const CurrencyTemplate* currency = config.GetCurrencyById(price->currencyTemplateId);
    globalContext->uiService->SetSpriteImage(
        hasWatchedAd ? "CommonUI" : "Shop", hasWatchedAd && currency ? currency->iconName.str() : "advert", *costImage);
    continueButton->SetLabelText(hasWatchedAd ? std::to_string(price->amount)
                                              : globalContext->localisation->GetTranslation("Standard_Watch"));
}

void PickOrBankLoseDialog::SetButtonsInteractable(bool on) {
    for (const auto& button : {continueButton, newGameButton, giveUpButton}) button->SetInteractable(on);
}

// ---- Going on

void PickOrBankLoseDialog::OnKeepRewardsButtonPressed() {
    SetButtonsInteractable(false);
    if (hasWatchedAd) return ContinueGame(false);
    globalContext->adService->ShowVideoAd(Callback<bool>::To<&PickOrBankLoseDialog::OnVideoClosed>(this));
}
// Where there is none to watch, the prizes can be kept all the same, for their price.
void PickOrBankLoseDialog::OnVideoClosed(bool isRewardDue) {
    if (isRewardDue) return ContinueGame(true);
    hasWatchedAd = globalContext->adService->HadNoVideo();
    ShowPriceToContinue();
    SetButtonsInteractable(true);
}
void PickOrBankLoseDialog::ContinueGame(bool byWatchingAd) {
    if (PickOrBank(*pickOrBank).ContinueGame(*globalContext, byWatchingAd)) return Choose(choices.onGameContinued);
    SetButtonsInteractable(true);
    NoGemsPopup::Show(*globalContext);
}

// ---- Or not

void PickOrBankLoseDialog::AskBeforeLeaving(bool startNewGame) {
    const PickOrBank game(*pickOrBank);
    const PlayerCoreTO& core = *globalContext->player->coreInfo;
    const Action leave(
        this, [this, startNewGame] { Choose(startNewGame ? choices.onNewGameStarted : choices.onGameClosed); });
    if (startNewGame && !globalContext->playerCurrencyService->HasEnoughCurrency(core, *game.PriceOfGame(core))) {
        return NoGemsPopup::Show(*globalContext);
    }
    if (!rewardsArea->IsActive()) return leave();
    const LocalisationRepository& texts = *globalContext->localisation;
    const MetaGameProgress& progress = ProgressOf(*globalContext, *pickOrBank);
    const int32_t factor = std::max(pickOrBank->goldenRoundsFactor, 1);
    const int32_t toGolden = factor - 1 - static_cast<int32_t>(progress.roundsProgress.size()) % factor;
    const char* exit = startNewGame ? "PickOrBankLeaveConfirmationPopup_CloseButton1" : "Standard_Exit2";
    using Choice = LeaveOrContinuePopup::Choice;
    auto* popup = globalContext->rootUI->Open<LeaveOrContinuePopup>(
        *game.PriceToContinue(progress), !hasWatchedAd, Choice{texts.GetTranslation(exit), leave},
        Choice{continueButton->ButtonLabel()->GetText(),
               Action::To<&PickOrBankLoseDialog::OnKeepRewardsButtonPressed>(this)});
    popup->SetLabelText(FormatText(
        texts.GetQuantityDependentTranslation("PickOrBankLeaveConfirmationPopup_RemainingRoundsFormat", toGolden),
        {toGolden}));
}

void PickOrBankLoseDialog::Choose(Action choice) {
    chosen = std::move(choice);
    Close();
}
void PickOrBankLoseDialog::Close() {
    if (std::exchange(closing, true)) return;
    animator->SetTrigger("Close");
}
void PickOrBankLoseDialog::OnClosed() {
    std::exchange(chosen, {})();
}
