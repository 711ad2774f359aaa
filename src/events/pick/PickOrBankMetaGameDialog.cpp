#include "events/pick/PickOrBankMetaGameDialog.h"

#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "app/ServerTime.h"
#include "config/GameConfig.h"
#include "engine/device/Random.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "events/base/MetaGameTipsPopup.h"
#include "events/offers/PrizeRow.h"
#include "events/pick/EggHints.h"
#include "events/pick/PickOrBank.h"
#include "net/AskServer.h"
#include "schema/event_requests.h"
#include "shop/NoGemsPopup.h"
#include "social/boards/LeaderboardButton.h"
#include "ui/ConfirmationPopup.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"
#include "ui/UIService.h"
#include "ui/currency/CurrencyDisplay.h"
#include "ui/rewards/ShowRewards.h"
#include "ui/widgets/displays/SliderController.h"

UI_TEMPLATE(PickingLotElement, animator, eggButton, eggObject, goldenObject, brokenObject, emptyObject, pointer, prize)
UI_TRIGGERS(PickingLotElement, animator, {"Turn", {}}, {"Rest", {}}, {"Break", {}}, {"Empty", {}})
UI_TEMPLATE(PickOrBankMetaGameDialog, eggElements, premiumDisplay, ticketDisplay, goldenRoundSlider, goldenRoundText,
            currentRoundText, instructionText, rewardsArea, goldenMessage, rewards, playButtonImage, playButton,
            spinButton, exitWithRewardsButton, specialTokenButton, specialTokenText, infoButton)

// ---- An egg

void PickingLotElement::OnCreated() {
    Component::OnCreated();
    eggButton->SetAction({this, [this] { onPicked(); }});
}
void PickingLotElement::Reset(bool isGolden) {
    eggObject->SetActive(!isGolden);
    goldenObject->SetActive(isGolden);
    brokenObject->SetActive(false);
    emptyObject->SetActive(false);
    prize->object->SetActive(false);
    SetSelectable(false);
    animator->SetTrigger("Rest");
}
void PickingLotElement::SetSelectable(bool on) {
    eggButton->SetInteractable(on);
    pointer->SetActive(on);
}
void PickingLotElement::SetTurning(bool on) {
    animator->SetTrigger(on ? "Turn" : "Rest");
}
void PickingLotElement::Break(GlobalContext& context, const CurrencyList& reward) {
    const bool isEmpty = reward.empty();
    emptyObject->SetActive(isEmpty);
    brokenObject->SetActive(!isEmpty);
    prize->object->SetActive(!isEmpty);
    if (!isEmpty) prize->Show(context, reward);
    animator->SetTrigger(isEmpty ? "Empty" : "Break");
}

// ---- The loft

void PickOrBankMetaGameDialog::Init(const PickOrBankMetaGameTemplate& event, Action whenClosed) {
    pickOrBank = event.Clone();
    ShowEvent(event, std::move(whenClosed));
    wasRunning = IsRunning();
    premiumDisplay->InitDependencies(*globalContext);
    ticketDisplay->InitDependencies(*globalContext);
    playButton->SetAction<&PickOrBankMetaGameDialog::OnPlayButtonClicked>(this);
    spinButton->SetLabelText(Translate("PickOrBankMetaGameDialog_TapToSpinButton"));
    spinButton->SetAction<&PickOrBankMetaGameDialog::OnSpinButtonClicked>(this);
    exitWithRewardsButton->SetLabelText(Translate("PickOrBankMetaGameDialog_ExitWithRewardsButton"));
    exitWithRewardsButton->SetAction<&PickOrBankMetaGameDialog::OnExitWithRewardsClicked>(this);
    specialTokenButton->SetAction<&PickOrBankMetaGameDialog::OnSpecialTokenButtonPressed>(this);
    infoButton->SetAction<&PickOrBankMetaGameDialog::ShowInfo>(this);
    const LocalisationRepository& texts = *globalContext->localisation;
    instructionText->SetText(texts.GetFormattedTranslation("PickOrBankMetaGameDialog_Instruction",
                                                           texts.GetCurrencyName(CurrencyType::Standard),
                                                           texts.GetCurrencyName(CurrencyType::Energy)));
    ShowGame();
}
MetaGameProgress& PickOrBankMetaGameDialog::Progress() const {
    return MetaGameService::GetMetaGameProgress(*globalContext->player, *pickOrBank, globalContext->Config(),
                                                globalContext->serverTime->NowMs());
}

void PickOrBankMetaGameDialog::RefreshCurrencies() {
    PlayerCoreTO& core = *globalContext->player->coreInfo;
    const PlayerCurrencyService& balances = *globalContext->playerCurrencyService;
    premiumDisplay->ShowCurrency(*balances.GetCurrency(core, CurrencyType::Premium),
                                 {.iconPrefix = "inventory_", .showSingleAmount = true});
    ticketDisplay->ShowCurrency(*balances.GetCurrency(core, pickOrBank->associatedCurrency),
                                {.showSingleAmount = true});
    specialTokenText->SetText(
        std::to_string(balances.GetTotalAvailableCurrencyAmount(core, CurrencyType::PickOrBankSpecialToken)));
}

// Between two rounds, or without a game.
void PickOrBankMetaGameDialog::ShowGame() {
    const PickOrBank game(*pickOrBank);
    const PlayerCoreTO& core = *globalContext->player->coreInfo;
    const MetaGameProgress& progress = Progress();
    const LocalisationRepository& texts = *globalContext->localisation;
    const bool isPlaying = PickOrBank::IsGameInProgress(progress);
    const int32_t round = PickOrBank::CurrentRound(progress), toGolden = game.RoundsToGolden(progress);
    isGameRoundInProgress = false;
    RefreshCurrencies();
    if (leaderboardButton) leaderboardButton.get()->Refresh();
    for (const auto& egg : eggElements) egg->Reset(isPlaying && toGolden == 0);

    const int32_t factor = std::max(pickOrBank->goldenRoundsFactor, 2);
    goldenRoundSlider->Init(factor - 1 - toGolden, factor - 1);
    goldenRoundText->SetText(
        toGolden > 0 ? texts.GetFormattedTranslation("PickOrBankMetaGameDialog_RemainingRoundsForGoldenEgg", toGolden)
                     : texts.GetTranslation("PickOrBankMetaGameDialog_NoLose"));
    currentRoundText->object->SetActive(isPlaying);
    currentRoundText->SetText(texts.GetFormattedTranslation("PickOrBankMetaGameDialog_CurrentRound", round + 1));
    goldenMessage->SetActive(isPlaying && toGolden == 0);
    instructionText->object->SetActive(!isPlaying);

    playButton->object->SetActive(!isPlaying);
    playButton->SetInteractable(true);
    const Shared<CurrencyAmount> price = game.PriceOfGame(core);
    const CurrencyTemplate* currency = globalContext->Config().GetCurrencyById(price->currencyTemplateId);
    if (currency) globalContext->uiService->SetSpriteImage("CommonUI", currency->iconName.str(), *playButtonImage);
    playButton->SetLabelText(
        game.HaveEnoughTicketsToPlay(core)
            ? texts.GetTranslation("PickOrBankMetaGame_NewGameButtonText")
            : texts.GetFormattedTranslation("PickOrBankMetaGame_NewGameButtonWithAmountText", price->amount));
    spinButton->object->SetActive(isPlaying);
    specialTokenButton->object->SetActive(isPlaying && toGolden > 0);
    specialTokenButton->SetInteractable(true);
    rewardsArea->SetActive(isPlaying);
    exitWithRewardsButton->SetInteractable(progress.lastClaimedLevel > 0);
    rewards->Show(*globalContext,
                  isPlaying ? game.GetAccumulatedRewards(progress, globalContext->Config(),
                                                         MetaGameService::GetRewardLandNumber(pickOrBank->id, core))
                            : CurrencyList());
}

bool PickOrBankMetaGameDialog::IsRunning() const {
    return MetaGameService::IsInProgress(*globalContext->player, globalContext->Config(), *pickOrBank,
                                         globalContext->serverTime->NowMs());
}
void PickOrBankMetaGameDialog::OnPlayButtonClicked() {
    if (wasRunning && !IsRunning()) return ShowRefusal(PlayPickMetaStatus::MetaGameNotAvailable);
    if (!PickOrBank(*pickOrBank).StartGame(*globalContext)) return NoGemsPopup::Show(*globalContext);
    ShowGame();
}
void PickOrBankMetaGameDialog::ShowInfo() {
    globalContext->rootUI->OpenFrom<MetaGameTipsPopup>("UI/MetaGame/PickOrBankInfoPopup");
}

// ---- A round

void PickOrBankMetaGameDialog::OnSpinButtonClicked() {
    if (!std::exchange(isGameRoundInProgress, true)) StartLastingRoutine(PlayRound(false));
}

// What was drawn counts from the moment when the answer comes, whether somebody looks or not.
Routine PickOrBankMetaGameDialog::PlayRound(bool usingSpecialToken) {
    constexpr double kLeastTurningSeconds = 1, kLookSeconds = 1.7, kEmptySeconds = 1.5;
    const auto command = std::make_shared<PlayPickMetaCommand>();
    command->request.metaGameId = pickOrBank->id;
    command->request.useSpecialToken = usingSpecialToken;
    if (usingSpecialToken && !PayFor(*globalContext, *command, CurrencyType::PickOrBankSpecialToken, 1)) {
        ShowGame();
        co_return;
    }
    spinButton->object->SetActive(false);
    specialTokenButton->SetInteractable(false);
    exitWithRewardsButton->SetInteractable(false);
    for (const auto& egg : eggElements) egg->SetTurning(true);

    Answer<Shared<RespPlayPickMeta>> answer;
    const Callback<const RespPlayPickMeta&> answered(
        globalContext.get(),
        [context = globalContext, event = pickOrBank, usingSpecialToken, answer](const RespPlayPickMeta& response) {
            const bool isDrawn = response.status == PlayPickMetaStatus::NoError && response.pick;
            if (isDrawn) PickOrBank(*event).TakeRound(*context, *response.pick, usingSpecialToken);
            answer(response.Clone());
        });
    AskServer(*globalContext, command, answered, {globalContext.get(), [answer] { answer(nullptr); }});
    co_await Wait{kLeastTurningSeconds};
    const Shared<RespPlayPickMeta> drawn = co_await answer;
    for (const auto& egg : eggElements) egg->SetTurning(false);
    if (!drawn || drawn->status != PlayPickMetaStatus::NoError || !drawn->pick) {
        ShowRefusal(drawn ? drawn->status : PlayPickMetaStatus::NotEnoughCurrency);
        ShowGame();
        co_return;
    }

    size_t picked = static_cast<size_t>(Random::Below(static_cast<int>(eggElements.size())));
    if (!usingSpecialToken) {  // the lamp chooses for the player
        Answer<size_t> choice;
        for (size_t i = 0; i < eggElements.size(); ++i) {
            eggElements[i]->SetSelectable(true);
            eggElements[i]->onPicked.Clear();
            eggElements[i]->onPicked.Add({this, [choice, i] { choice(i); }});
        }
        picked = co_await choice;
        for (const auto& egg : eggElements) egg->SetSelectable(false);
    }
    const int32_t land = MetaGameService::GetRewardLandNumber(pickOrBank->id, *globalContext->player->coreInfo);
    eggElements[picked]->Break(
        *globalContext,
        PickOrBank(*pickOrBank).RewardOf(*drawn->pick, usingSpecialToken, globalContext->Config(), land));
    if (drawn->pick->isLosingPick) {
        co_await Wait{kEmptySeconds};
        ShowLoseDialog();
    } else {
        co_await Wait{kLookSeconds};
        ShowGame();
    }
}

void PickOrBankMetaGameDialog::ShowRefusal(PlayPickMetaStatus status) {
    const char* message = status == PlayPickMetaStatus::MetaGameNotAvailable ? "PickOrBankPlayPick_MetaGameNotAvailable"
                          : status == PlayPickMetaStatus::NoGameInProgress   ? "PickOrBankPlayPick_NoGameInProgress"
                                                                             : "PickOrBankPlayPick_GenericFailure";
    if (status == PlayPickMetaStatus::NoGameInProgress) PickOrBank(*pickOrBank).GiveUp(*globalContext);
    Action confirmed;  // the event is over: what the game has brought is banked, as nobody can come back for it
    if (status == PlayPickMetaStatus::MetaGameNotAvailable) {
        confirmed = Action::To<&PickOrBankMetaGameDialog::OnExitWithRewardsClicked>(this);
    }
    globalContext->rootUI->Say(Translate(message), confirmed);
}

void PickOrBankMetaGameDialog::ShowLoseDialog() {
    const Action leave(this, [this] {
        PickOrBank(*pickOrBank).GiveUp(*globalContext);
        Close();
    });
    const Action again(this, [this] {
        PickOrBank(*pickOrBank).GiveUp(*globalContext);
        ShowGame();
        OnPlayButtonClicked();
    });
    globalContext->rootUI->Open<PickOrBankLoseDialog>(
        *pickOrBank,
        PickOrBankLoseDialog::Choices{.onGameContinued = Action::To<&PickOrBankMetaGameDialog::ShowGame>(this),
                                      .onNewGameStarted = again,
                                      .onGameClosed = leave});
}

// ---- A lamp looks into the eggs

void PickOrBankMetaGameDialog::OnSpecialTokenButtonPressed() {
    if (isGameRoundInProgress) return;
    const PlayerCoreTO& core = *globalContext->player->coreInfo;
    if (globalContext->playerCurrencyService->HasEnoughCurrency(core, CurrencyType::PickOrBankSpecialToken, 1)) {
        globalContext->rootUI->OpenAbove<ConfirmationPopup>(Translate("PickOrBankConfirmationPopup_ConfirmUse"),
                                                            Action::To<&PickOrBankMetaGameDialog::OnUseEggReveal>(this),
                                                            Action());
        return;
    }
    const InGameProduct* lamp = globalContext->Config().GetInGameProductById(pickOrBank->tokenProductId);
    if (lamp) globalContext->rootUI->Open<EggHintPurchasePopup>(*lamp, Callback<bool>());
}
void PickOrBankMetaGameDialog::OnUseEggReveal() {
    if (!std::exchange(isGameRoundInProgress, true)) StartLastingRoutine(PlayRound(true));
}

// ---- The end of a game

void PickOrBankMetaGameDialog::OnExitWithRewardsClicked() {
    const CurrencyList banked = PickOrBank(*pickOrBank).Collect(*globalContext);
    ShowGame();
    if (banked.empty()) return;
    ShowRewards(*globalContext, {.currencies = banked});
}
