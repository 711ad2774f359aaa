#include "events/pick/PickOrBankMetaGameDialog.h"

#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "app/TextFormatSettings.h"
#include "config/GameConfig.h"
#include "config/GameConfigConstants.h"
#include "engine/device/Random.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "events/base/EventRun.h"
#include "events/pick/EggHints.h"
#include "events/pick/PickOrBank.h"
#include "events/pick/PickOrBankCollectDialog.h"
#include "events/screens/LeaderboardButton.h"
#include "events/screens/LoseDialog.h"
#include "events/screens/PlayButton.h"
#include "events/screens/PrizeRow.h"
#include "net/AskServer.h"
#include "schema/currency_types.h"
#include "schema/event_requests.h"
#include "shop/NoGemsPopup.h"
#include "social/base/LeaderboardService.h"
#include "ui/ConfirmationPopup.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"
#include "ui/currency/CurrencyDisplay.h"
#include "ui/widgets/displays/SliderController.h"
#include "ui/widgets/displays/TextBubble.h"

UI_TEMPLATE(PickingLotElement, animator, eggButton, eggObject, goldenObject, brokenObject, emptyObject, pointer, prize)
UI_TRIGGERS(PickingLotElement, animator, {"Turn", {}}, {"Stop", {}}, {"Rest", {}}, {"Break", {}}, {"Empty", {}})
UI_TEMPLATE(PickOrBankMetaGameDialog, eggElements, premiumDisplay, ticketDisplay, goldenRoundSlider, goldenRoundText,
            currentRoundText, instructionText, noTicketText, rewardsArea, goldenHint, goldenMessage, rewards,
            playButtonImage, playButton, spinButton, exitWithRewardsButton, specialTokenButton, specialTokenText,
            specialTokenBubble)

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
    Move("Rest");
}
void PickingLotElement::SetSelectable(bool on) {
    eggButton->SetInteractable(on);
    pointer->SetActive(on);
}
float PickingLotElement::Move(const std::string& clip, float pace) {
    animator->SetSpeed(pace);
    animator->SetTrigger(clip);
    return animator->LengthOf(clip) / pace;
}
void PickingLotElement::Break(GlobalContext& context, const CurrencyList& reward) {
    const bool isEmpty = reward.empty();
    emptyObject->SetActive(isEmpty);
    brokenObject->SetActive(!isEmpty);
    prize->object->SetActive(!isEmpty);
    if (!isEmpty) prize->Show(context, {reward});
    animator->SetTrigger(isEmpty ? "Empty" : "Break");
}

// ---- The loft

void PickOrBankMetaGameDialog::Init(const PickOrBankMetaGameTemplate& event, Action whenClosed) {
    pickOrBank = event.Clone();
    ShowEvent(pickOrBank, std::move(whenClosed));
    playButton->SetAction<&PickOrBankMetaGameDialog::OnPlayButtonClicked>(this);
    spinButton->SetAction<&PickOrBankMetaGameDialog::OnSpinButtonClicked>(this);
    exitWithRewardsButton->SetAction<&PickOrBankMetaGameDialog::OnExitWithRewardsClicked>(this);
    specialTokenButton->SetAction<&PickOrBankMetaGameDialog::OnSpecialTokenButtonPressed>(this);
    premiumDisplay->AddListenerOnButton(Action::To<&PickOrBankMetaGameDialog::GoToGems>(this));
    const LocalisationRepository& texts = *globalContext->localisation;
    const auto inItsLetters = [&texts](CurrencyType type) {
        return Markup{TextFormatSettings::ApplyMaterialToTextForCurrency(texts.GetCurrencyName(type), type)};
    };
    instructionText->SetText(texts.GetFormattedTranslation("PickOrBankMetaGameDialog_Instruction",
                                                           inItsLetters(CurrencyType::Standard),
                                                           inItsLetters(CurrencyType::Energy)));
    noTicketText->SetText(texts.GetFormattedTranslation("PickOrBankMetaGameDialog_NotEnoughPass",
                                                        texts.GetCurrencyName(pickOrBank->associatedCurrency, 2)));
    ShowGame();
    if (IsDrawing()) ShowDrawing();
}

bool PickOrBankMetaGameDialog::IsDrawing() {
    return IsAwaited(*globalContext, pickOrBank->id, {GameRequestType::PlayPickMeta},
                     Action::To<&PickOrBankMetaGameDialog::ShowGame>(this));
}

void PickOrBankMetaGameDialog::RefreshCurrencies() {
    ShowBalance(*premiumDisplay, CurrencyType::Premium);
    ShowBalance(*ticketDisplay, pickOrBank->associatedCurrency);
    specialTokenText->SetText(std::to_string(
        AmountOf(globalContext->player->coreInfo->currencies, CurrencyId(CurrencyType::PickOrBankSpecialToken))));
    const GamePrice price = PickOrBankRules(*pickOrBank).PriceOfGame(*globalContext->player->coreInfo);
    InitPlayNewGameButton(*globalContext, *playButton, *playButtonImage, price);
    noTicketText->object->SetActive(!price.isTicket);
}

void PickOrBankMetaGameDialog::PlayerCurrencyChanged(CurrencyType) {
    if (isGameRoundInProgress || shownRounds == RoundGame::Rounds(Progress())) {
        RefreshCurrencies();
    } else {
        ShowGame();
    }
}

// The game between two rounds, or the invitation to one. Who has left a lost game, or whose round was answered late,
// learns of it here.
void PickOrBankMetaGameDialog::ShowGame() {
    const PickOrBankRules rules(*pickOrBank);
    const MetaGameProgress& progress = Progress();
    const LocalisationRepository& texts = *globalContext->localisation;
    const bool isPlaying = RoundGame::IsPlaying(progress);
    const int32_t round = PickOrBankRules::CurrentRound(progress), toGolden = rules.RoundsToGolden(progress);
    isGameRoundInProgress = false;
    turning.Stop();
    shownRounds = RoundGame::Rounds(progress);
    RefreshCurrencies();
    if (leaderboardButton) leaderboardButton.get()->Refresh();
    for (const auto& egg : eggElements) egg->Reset(isPlaying && toGolden == 0);

    const int32_t golden = round + toGolden;
    if (goldenRoundSlider->MaxValue() == golden && goldenRoundSlider->RawValue() < round) {
        goldenRoundSlider->Set(round);
    } else {
        goldenRoundSlider->Init(round, golden, golden + 1 - std::max(pickOrBank->goldenRoundsFactor, 2));
    }
    goldenRoundText->SetText(
        toGolden > 0 ? texts.GetFormattedTranslation("PickOrBankMetaGameDialog_RemainingRoundsForGoldenEgg", toGolden)
                     : texts.GetTranslation("PickOrBankMetaGameDialog_NoLose"));
    currentRoundText->object->SetActive(isPlaying);
    currentRoundText->SetText(texts.GetFormattedTranslation("PickOrBankMetaGameDialog_CurrentRound", round + 1));
    goldenHint->SetActive(isPlaying && toGolden == 0);
    goldenMessage->SetActive(false);
    Invite(!isPlaying);

    spinButton->object->SetActive(isPlaying);
    specialTokenButton->SetInteractable(true);
    rewardsArea->SetActive(isPlaying);
    exitWithRewardsButton->SetInteractable(isPlaying && rules.RoundsWon(progress) > 0);
    rewards->Show(*globalContext, {PickOrBank(*pickOrBank).GetShownRewards(*globalContext)});
    if (PickOrBankRules::IsLost(progress) && !HasEnded()) ShowLoseDialog();
}

void PickOrBankMetaGameDialog::Invite(bool canPlay) {
    canPlay = canPlay && !HasEnded();
    instructionText->object->SetActive(canPlay);
    playButton->object->SetActive(canPlay);
}
void PickOrBankMetaGameDialog::OnPlayButtonClicked() {
    if (RoundGame::IsPlaying(Progress())) return;  // the next game was begun before the last one's prizes were shown
    if (HasEnded()) return ShowMessage(kIsOver);
    if (!PickOrBank(*pickOrBank).StartGame(*globalContext)) return NoGemsPopup::Show(*globalContext);
    ShowGame();
}

// ---- A round

void PickOrBankMetaGameDialog::OnSpinButtonClicked() {
    StartLastingRoutine(PlayRound(false));
}

void PickOrBankMetaGameDialog::ShowDrawing() {
    isGameRoundInProgress = true;
    goldenMessage->SetActive(goldenHint->IsActive());
    goldenHint->SetActive(false);
    spinButton->object->SetActive(false);
    specialTokenButton->SetInteractable(false);
    exitWithRewardsButton->SetInteractable(false);
    isDrawn = false;
    turning = StartLastingRoutine(TurnEggs());
}

// Quicker each time. Once the server has drawn they slow down and stop.
Routine PickOrBankMetaGameDialog::TurnEggs() {
    constexpr int kLeastRotations = 4;
    constexpr float kSlowest = .8f, kQuickest = 2.2f, kQuicker = 1.25f, kSlower = .8f;
    float pace = kSlowest;
    for (int rotations = 0; rotations < kLeastRotations || !isDrawn; ++rotations) {
        co_await Wait{MoveEggs("Turn", pace)};
        pace = std::min(pace * kQuicker, kQuickest);
    }
    co_await Wait{MoveEggs("Stop", pace * kSlower)};
}
float PickOrBankMetaGameDialog::MoveEggs(const std::string& clip, float pace) {
    float seconds = 0;
    for (const auto& egg : eggElements) seconds = egg->Move(clip, pace);
    return seconds;
}

// The result counts from the moment when the answer comes, whether this screen is still open or not.
Routine PickOrBankMetaGameDialog::PlayRound(bool usingSpecialToken) {
    if (std::exchange(isGameRoundInProgress, true)) co_return;
    if (!RoundGame::IsPlaying(Progress())) {  // lost, by an answer that came after the wait
        ShowGame();
        co_return;
    }
    const auto command = std::make_shared<PlayPickMetaCommand>();
    command->request.metaGameId = pickOrBank->id;
    command->request.useSpecialToken = usingSpecialToken;
    // Asking again for the same round gets the same answer. With a lamp now but not before, or the reverse, it would be
    // another round, so the earlier one comes first.
    if (!FindAsked(*globalContext, *command) && IsDrawing()) {
        ShowDrawing();
        co_return;
    }
    if (usingSpecialToken && !PayFor(*globalContext, *command, CurrencyType::PickOrBankSpecialToken, 1)) {
        ShowGame();
        co_return;
    }
    ShowDrawing();
    const auto take = [context = globalContext, event = pickOrBank, usingSpecialToken,
                       round = PickOrBankRules::CurrentRound(Progress())](const RespPlayPickMeta& drawn) {
        const MetaGameProgress& progress = ProgressOf(*context, *event);
        const bool isBanked = !RoundGame::IsPlaying(progress) || PickOrBankRules::CurrentRound(progress) != round;
        if (!drawn.pick || isBanked) return;
        PickOrBank(*event).TakeRound(*context, *drawn.pick, usingSpecialToken);
    };
    auto answer = AskServer(*globalContext, command, take);
    const Shared<RespPlayPickMeta> drawn = co_await answer;
    isDrawn = true;
    co_await turning;
    MoveEggs("Rest");
    if (!IsGranted(drawn) || !drawn->pick) {
        OnRefused(drawn);
        ShowGame();
        co_return;
    }
    co_await OpenEgg(drawn, usingSpecialToken);
}

// Whichever egg is chosen, it holds what was drawn.
Routine PickOrBankMetaGameDialog::OpenEgg(Shared<RespPlayPickMeta> drawn, bool usingSpecialToken) {
    constexpr double kLookSeconds = 1.7, kEmptySeconds = 1.5;
    size_t picked = static_cast<size_t>(Random::Below(static_cast<int>(eggElements.size())));
    if (!usingSpecialToken && !HasEnded()) {  // the lamp chooses for the player
        choice = {};
        Answer<size_t> chosen = choice;
        for (size_t i = 0; i < eggElements.size(); ++i) {
            eggElements[i]->SetSelectable(true);
            eggElements[i]->onPicked.Clear();
            eggElements[i]->onPicked.Add({this, [chosen, i] { chosen(i); }});
        }
        picked = co_await chosen;
        for (const auto& egg : eggElements) egg->SetSelectable(false);
    }
    if (HasEnded()) {  // before the player saw what is in the eggs
        ShowGame();
        co_return;
    }
    const int32_t land = MetaGameService::GetRewardLandNumber(pickOrBank->id, *globalContext->player->coreInfo);
    const CurrencyList prize =
        PickOrBankRules(*pickOrBank).RewardOf(*drawn->pick, usingSpecialToken, globalContext->Config(), land);
    goldenMessage->SetActive(false);
    eggElements[picked]->Break(*globalContext, prize);
    if (drawn->pick->isLosingPick) {
        co_await Wait{kEmptySeconds};
        if (HasEnded()) {
            ShowGame();
        } else {
            ShowLoseDialog();
        }
    } else {
        FlyPoints(*eggElements[picked]->object, 1);
        FlyPrizes(prize, *eggElements[picked]->object, *rewards);
        co_await Wait{kLookSeconds};
        ShowGame();
    }
}

// The winnings are paid, also in a game that is lost but not given up.
void PickOrBankMetaGameDialog::OnEventOver() {
    choice(0);
    Invite(false);
    if (!question) return;
    question->Withdraw();
    ShowGame();
}

void PickOrBankMetaGameDialog::OnRefused(const Shared<RespPlayPickMeta>& response) {
    const PlayPickMetaStatus status = response ? response->status : PlayPickMetaStatus::NotEnoughCurrency;
    if (status == PlayPickMetaStatus::NoGameInProgress) GiveUp();
    if (status != PlayPickMetaStatus::MetaGameNotAvailable) return ShowRefusal(response);
    // The winnings are banked, as nobody can come back for them.
    ShowMessage(kIsOver, Action::To<&PickOrBankMetaGameDialog::OnExitWithRewardsClicked>(this));
}

void PickOrBankMetaGameDialog::GiveUp() {
    if (!HasEnded()) PickOrBank(*pickOrBank).GiveUp(*globalContext);
}
void PickOrBankMetaGameDialog::ShowLoseDialog() {
    const Action leave(this, [this] {
        GiveUp();
        Close();
    });
    const Action again(this, [this] {
        GiveUp();
        ShowGame();
        OnPlayButtonClicked();
    });
    LostGame lost = PickOrBank(*pickOrBank).Lost(*globalContext);
    lost.onContinued = Action::To<&PickOrBankMetaGameDialog::ShowGame>(this);
    lost.onNewGame = again;
    lost.onGivenUp = leave;
    question =
        globalContext->rootUI->OpenFrom<LoseDialog>(GameConfigConstants::PickOrBankLoseDialogPath, std::move(lost));
}

void PickOrBankMetaGameDialog::GoToGems() {
    const Ref<MainDialog> main = globalContext->rootUI->GetMainDialog();
    Close();
    if (main) main->GoToShop(CurrencyType::Premium);
}

// ---- A lamp looks into the eggs

void PickOrBankMetaGameDialog::OnSpecialTokenButtonPressed() {
    const InGameProduct* lamp = globalContext->Config().GetInGameProductById(pickOrBank->tokenProductId);
    const bool isOfUse =
        RoundGame::IsPlaying(Progress()) && PickOrBankRules(*pickOrBank).RoundsToGolden(Progress()) > 0;
    if (!isOfUse || !lamp) return specialTokenBubble->ToggleTextBubble();
    if (HasLamp()) {
        auto* popup = globalContext->rootUI->OpenAbove<ConfirmationWithImageDescriptionPopup>(
            Translate("PickOrBankConfirmationPopup_ConfirmUse"),
            Action::To<&PickOrBankMetaGameDialog::OnUseEggReveal>(this), Action());
        if (popup) {
            popup->SetDescription(Translate("PickOrBankMetaGameDialog_SpecialTokenGuide"));
            popup->SetImage("Shop", lamp->spriteName.str());
        }
        return;
    }
    const Callback<bool> offered(this, [this](bool hasTried) {
        if (hasTried && HasLamp()) StartLastingRoutine(UseBoughtLamp());
    });
    globalContext->rootUI->Open<EggHintPurchasePopup>(*lamp, offered);
}
bool PickOrBankMetaGameDialog::HasLamp() const {
    return globalContext->playerCurrencyService->HasEnoughCurrency(*globalContext->player->coreInfo,
                                                                   CurrencyType::PickOrBankSpecialToken, 1);
}
// The lamp is used in this round, but its reward card must go first, or nobody would see the eggs.
Routine PickOrBankMetaGameDialog::UseBoughtLamp() {
    do {
        co_await NextFrame{};
    } while (globalContext->rootUI->IsDialogOpen("RewardDialog"));
    StartLastingRoutine(PlayRound(true));
}
void PickOrBankMetaGameDialog::OnUseEggReveal() {
    StartLastingRoutine(PlayRound(true));
}

// ---- The end of a game

void PickOrBankMetaGameDialog::OnExitWithRewardsClicked() {
    const int32_t rounds = PickOrBankRules(*pickOrBank).RoundsWon(Progress());
    const CurrencyList banked = PickOrBank(*pickOrBank).Collect(*globalContext);
    const HeldBack inCard(*globalContext->playerCurrencyService, banked);
    ShowGame();
    if (banked.empty()) return Close();
    BankedGame game{.event = pickOrBank,
                    .rewards = {.currencies = banked, .heldBack = inCard},
                    .rounds = rounds,
                    .priceOfNewGame = PickOrBankRules(*pickOrBank).PriceOfGame(*globalContext->player->coreInfo),
                    .onNewGame = Action::To<&PickOrBankMetaGameDialog::OnPlayButtonClicked>(this),
                    .onExit = Action::To<&PickOrBankMetaGameDialog::Close>(this)};
    StartLastingRoutine(PickOrBankCollectDialog::Show(globalContext, GameConfigConstants::PickOrBankCollectDialogPath,
                                                      std::move(game)));
}
