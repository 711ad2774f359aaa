#include "events/pick/PickOrBankMetaGameDialog.h"

#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "config/GameConfig.h"
#include "engine/device/Random.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "events/base/EventRun.h"
#include "events/base/MetaGameTipsPopup.h"
#include "events/base/PlayButton.h"
#include "events/offers/PrizeRow.h"
#include "events/pick/EggHints.h"
#include "events/pick/PickOrBank.h"
#include "events/pick/PickOrBankCollectDialog.h"
#include "net/AskServer.h"
#include "schema/currency_types.h"
#include "schema/event_requests.h"
#include "shop/NoGemsPopup.h"
#include "social/boards/LeaderboardButton.h"
#include "social/boards/LeaderboardService.h"
#include "ui/ConfirmationPopup.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"
#include "ui/currency/CurrencyDisplay.h"
#include "ui/rewards/UnseenRewards.h"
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
    return ProgressOf(*globalContext, *pickOrBank);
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

// An event that ends pays what the game has brought, and then there is none.
void PickOrBankMetaGameDialog::PlayerCurrencyChanged(CurrencyType) {
    const bool wasPaid = spinButton->object->IsActive() && !PickOrBank::IsGameInProgress(Progress());
    wasPaid ? ShowGame() : RefreshCurrencies();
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
    InitPlayNewGameButton(*globalContext, *playButton, *playButtonImage, *game.PriceOfGame(core),
                          game.HaveEnoughTicketsToPlay(core));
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

void PickOrBankMetaGameDialog::OnPlayButtonClicked() {
    if (HasEnded()) return ShowRefusal(PlayPickMetaStatus::MetaGameNotAvailable);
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
        const CurrencyList prize =
            PickOrBank(*pickOrBank).RewardOf(*drawn->pick, usingSpecialToken, globalContext->Config(), land);
        FlyPoints(*eggElements[picked]->object, 1);
        FlyPrizes(prize, *eggElements[picked]->object, *rewards->object);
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
    const InGameProduct* lamp = globalContext->Config().GetInGameProductById(pickOrBank->tokenProductId);
    if (globalContext->playerCurrencyService->HasEnoughCurrency(core, CurrencyType::PickOrBankSpecialToken, 1)) {
        auto* popup = globalContext->rootUI->OpenAbove<ConfirmationWithImageDescriptionPopup>(
            Translate("PickOrBankConfirmationPopup_ConfirmUse"),
            Action::To<&PickOrBankMetaGameDialog::OnUseEggReveal>(this), Action());
        if (popup) {
            popup->SetDescription(Translate("PickOrBankMetaGameDialog_SpecialTokenGuide"));
            popup->SetImage("Shop", lamp ? lamp->spriteName.str() : "");
        }
        return;
    }
    const Callback<bool> offered = Callback<bool>::To<&PickOrBankMetaGameDialog::OnLampOffered>(this);
    if (lamp) globalContext->rootUI->Open<EggHintPurchasePopup>(*lamp, offered);
}
void PickOrBankMetaGameDialog::OnLampOffered(bool) {
    const PlayerCoreTO& core = *globalContext->player->coreInfo;
    const bool hasLamp =
        globalContext->playerCurrencyService->HasEnoughCurrency(core, CurrencyType::PickOrBankSpecialToken, 1);
    if (hasLamp) OnUseEggReveal();  // it was bought for this round
}
void PickOrBankMetaGameDialog::OnUseEggReveal() {
    if (!std::exchange(isGameRoundInProgress, true)) StartLastingRoutine(PlayRound(true));
}

// ---- The end of a game

void PickOrBankMetaGameDialog::OnExitWithRewardsClicked() {
    const int32_t rounds = PickOrBank::CurrentRound(Progress());
    const CurrencyList banked = PickOrBank(*pickOrBank).Collect(*globalContext);
    ShowGame();
    if (banked.empty()) return;
    const HeldBack held(*globalContext->playerCurrencyService, banked);
    StartLastingRoutine(ShowBanked(banked, held, rounds));
}
// With the place that the rounds have brought, if the board answers soon.
Routine PickOrBankMetaGameDialog::ShowBanked(CurrencyList banked, HeldBack held, int32_t rounds) {
    constexpr double kPatience = 3, kInterval = .1;
    const Promise unseen = ShowUnlessSeen(*globalContext, {.currencies = banked, .heldBack = held});
    const auto isKnown = std::make_shared<bool>(false);
    const Action known(this, [isKnown] { *isKnown = true; });
    globalContext->leaderboardService->RefreshTournamentLeaderboard(*pickOrBank, true, known);
    for (double waited = 0; !*isKnown && waited < kPatience; waited += kInterval) co_await Wait{kInterval};
    const Action again = Action::To<&PickOrBankMetaGameDialog::OnPlayButtonClicked>(this);
    const Action shown(this, [this, banked, held] {  // the prizes fly, whichever button was taken
        ShowRewards(*globalContext, {.currencies = banked, .heldBack = held, .showRewardCard = false});
    });
    unseen.CallOff();
    globalContext->rootUI->Open<PickOrBankCollectDialog>(*pickOrBank, banked, rounds, again, shown);
}
