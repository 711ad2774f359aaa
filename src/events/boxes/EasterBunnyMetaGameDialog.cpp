#include "events/boxes/EasterBunnyMetaGameDialog.h"

#include "analytics/AnalyticsHelper.h"
#include "app/AudioService.h"
#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "config/GameConfigConstants.h"
#include "engine/device/Random.h"
#include "engine/template/Values.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "events/base/MetaGameMarkerProgressBar.h"
#include "events/pick/PickOrBankCollectDialog.h"
#include "events/screens/LeaderboardButton.h"
#include "events/screens/LoseDialog.h"
#include "events/screens/PlayButton.h"
#include "events/screens/PrizeRow.h"
#include "model/PlayerCurrencyService.h"
#include "schema/currency_types.h"
#include "shop/NoGemsPopup.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"
#include "ui/currency/CurrencyDisplay.h"
#include "ui/widgets/displays/MessageDisplayer.h"

UI_TEMPLATE(EasterBunnyPickElement, button, light, openHole, emptyHole, pinkBunny, blueBunny, fox, animator)
UI_TRIGGERS(EasterBunnyPickElement, animator, {"Appear", {}}, {"Win", {}}, {"Hide", {}}, {"Empty", {}})
UI_TEMPLATE(EasterBunnyMetaGameDialog, burrows, rounds, roundPrizes, roundsObject, ticketsObject, winningsObject,
            newGameObject, waitingObject, roundText, instructionsText, ticketDisplay, premiumDisplay, winnings,
            playButtonImage, playButton, startRoundButton, bankButton, messageDisplayer, winTextMaterial,
            loseTextMaterial)

// ---- A burrow

void EasterBunnyPickElement::Init(Action whenTapped) {
    onClick = std::move(whenTapped);
    button->SetAction<&EasterBunnyPickElement::OnClick>(this);
    SetSelectable(false);
}
void EasterBunnyPickElement::SetSelectable(bool canBeTapped) {
    button->SetInteractable(canBeTapped);
    light->SetActive(canBeTapped);
}
void EasterBunnyPickElement::ShowResult(Guest guest) {
    SetSelectable(false);
    pinkBunny->SetActive(guest == Guest::PinkBunny);
    blueBunny->SetActive(guest == Guest::BlueBunny);
    fox->SetActive(guest == Guest::Fox);
    isSomebodyOut = guest != Guest::Nobody;
    openHole->SetActive(isSomebodyOut);
    emptyHole->SetActive(!isSomebodyOut);
    animator->SetTrigger(isSomebodyOut ? "Appear" : "Empty");
}
void EasterBunnyPickElement::Cheer() {
    if (isSomebodyOut) animator->SetTrigger("Win");
}
void EasterBunnyPickElement::HideCharacter() {
    SetSelectable(false);
    openHole->SetActive(true);
    emptyHole->SetActive(false);
    if (std::exchange(isSomebodyOut, false)) animator->SetTrigger("Hide");
}
void EasterBunnyPickElement::OnClick() {
    SetSelectable(false);  // one tap in each round
    onClick();
}

// ---- The garden

void EasterBunnyMetaGameDialog::Init(const EasterBunnyMetaGameTemplate& newEvent, Action whenClosed) {
    event = newEvent.Clone();
    game.emplace(*globalContext, *event);
    ShowEvent(event, std::move(whenClosed));
    rounds->onRewardSpriteIconClicked.Add<&EasterBunnyMetaGameDialog::ShowPrizeOfRound>(this);
    for (size_t i = 0; i < burrows.size(); ++i) burrows[i]->Init({this, [this, i] { OnBurrowTapped(i); }});
    ShowGuests();
    instructionsText->SetText(
        Translate("EasterBunny_Instructions", EasterBunnyGame::kPinkColor, EasterBunnyGame::kBlueColor));
    playButton->SetAction<&EasterBunnyMetaGameDialog::StartGame>(this);
    startRoundButton->SetAction<&EasterBunnyMetaGameDialog::StartRound>(this);
    bankButton->SetAction<&EasterBunnyMetaGameDialog::Bank>(this);
    const bool isDeciding = game->IsRoundUnderWay(Action::To<&EasterBunnyMetaGameDialog::GoOn>(this));
    isBusy = isDeciding ||
             game->IsStarting(Callback<EasterBunnyGame::WhyNot>::To<&EasterBunnyMetaGameDialog::OnStartAnswered>(this));
    waitingObject->SetActive(isDeciding);
    Refresh();
    EndGameIfOver();
}

// Before a game, the burrows show who may come out.
void EasterBunnyMetaGameDialog::ShowGuests() {
    const Guest all[] = {Guest::PinkBunny, Guest::BlueBunny, Guest::Fox};
    for (size_t i = 0; i < burrows.size(); ++i) {
        if (i < std::size(all)) {
            burrows[i]->ShowResult(all[i]);
        } else {
            burrows[i]->HideCharacter();
        }
    }
}

void EasterBunnyMetaGameDialog::Close() {
    if (!std::exchange(closing, true))
        BehindWave(*globalContext, {this, [this] { CloseImmediate(); }}, EasterBunnyGame::kTransition);
}

void EasterBunnyMetaGameDialog::Refresh() {
    if (leaderboardButton) leaderboardButton.get()->Refresh();
    const bool isRunning = game->IsRunning();
    const bool isOver = isRunning && game->RoundsWon() >= game->TotalRounds();
    newGameObject->SetActive(!isRunning && !HasEnded());
    InitPlayNewGameButton(*globalContext, *playButton, *playButtonImage, game->Price());
    playButton->SetInteractable(!isBusy);
    ticketsObject->SetActive(!isRunning);
    ShowBalance(*ticketDisplay, event->associatedCurrency);
    ShowBalance(*premiumDisplay, CurrencyType::Premium);
    roundsObject->SetActive(isRunning);
    startRoundButton->object->SetActive(isRunning && !isBusy && !isOver && !game->IsLost());
    const EventPrizes won = game->WinningsSoFar();
    winningsObject->SetActive(isRunning);
    winnings->Show(*globalContext, won);
    bankButton->object->SetActive(game->RoundsPlayed() > 0 && !isBusy);
    bankButton->SetInteractable(!game->IsLost());
    if (isRunning) ShowRounds();
}
void EasterBunnyMetaGameDialog::ShowRounds() {
    if (!rounds->IsInitialized() || game->RoundsWon() < rounds->LastClaimedRewardLevel()) {  // another game
        std::vector<int> levels;
        for (const MetaGameRandomReward& round : event->rewards) levels.push_back(round.level);
        rounds->Init(levels, game->RoundsWon(), 0, true);
    } else {
        rounds->SetProgress(game->RoundsWon(), 0);
    }
    const int64_t round = std::min(game->RoundsWon() + 1, game->TotalRounds());
    roundText->SetText(Translate("EasterBunny_RoundNumberFormat", round));
}
void EasterBunnyMetaGameDialog::ShowPrizeOfRound(int round, Vec2) {
    roundPrizes->Show(*globalContext, game->PrizeOf(round));
}

// ---- A game

void EasterBunnyMetaGameDialog::StartGame() {
    if (game->IsRunning()) return Refresh();  // by an answer that came after the wait
    if (HasEnded()) return ShowMessage(kIsOver);
    isBusy = true;
    if (!game->Start(Callback<EasterBunnyGame::WhyNot>::To<&EasterBunnyMetaGameDialog::OnStartAnswered>(this))) {
        isBusy = false;
        NoGemsPopup::Show(*globalContext, {this, [this](bool) { Refresh(); }});
    }
    if (isBusy) Refresh();
}

void EasterBunnyMetaGameDialog::OnStartAnswered(EasterBunnyGame::WhyNot whyNot) {
    isBusy = false;
    Refresh();
    if (whyNot) ShowMessage(whyNot);
}

void EasterBunnyMetaGameDialog::StartRound() {
    if (game->IsLost()) return EndGameIfOver();  // by an answer that came after the wait
    isBusy = true;
    hiding = StartLastingRoutine(HideGuests());
    messageDisplayer->SetTextMaterial({});
    messageDisplayer->ShowMessage(Translate("Standard_LetsGo"));
    AudioService::Instance().PlaySoundEffect("dig");
    waitingObject->SetActive(true);
    Refresh();
    game->PlayRound(
        Callback<EasterBunnyGame::Round, EasterBunnyGame::WhyNot>::To<&EasterBunnyMetaGameDialog::OnRoundDecided>(
            this));
}

Routine EasterBunnyMetaGameDialog::HideGuests() {
    constexpr double kGapSeconds = .1, kSecondsToHide = .5;
    for (const auto& burrow : burrows) {
        burrow->HideCharacter();
        co_await Wait{kGapSeconds};
    }
    co_await Wait{kSecondsToHide};
}

// Which burrow is tapped decides nothing; who comes out, and when, is drawn here to fit the server's verdict.
void EasterBunnyMetaGameDialog::OnRoundDecided(EasterBunnyGame::Round round, EasterBunnyGame::WhyNot whyNot) {
    waitingObject->SetActive(false);
    if (round == EasterBunnyGame::Round::Unknown) {
        isBusy = false;
        Refresh();
        return ShowMessage(whyNot);
    }
    if (HasEnded()) return LeaveRound();
    const bool isWon = round == EasterBunnyGame::Round::Won;
    std::vector<Guest> all(burrows.size() - 1, isWon ? Guest::Nobody : Guest::Fox);
    all[0] = Guest::PinkBunny;
    if (isWon) all[1] = Guest::BlueBunny;
    for (int out = 0, last = isWon ? 2 : 1; out < last;) {  // both bunnies, or the fox
        const auto next = all.begin() + Random::Below(static_cast<int>(all.size()));
        out += *next == Guest::Fox || (isWon && *next != Guest::Nobody);
        toCome.insert(toCome.begin(), *next);
        all.erase(next);
    }
    StartLastingRoutine(OpenBurrows());
}
Routine EasterBunnyMetaGameDialog::OpenBurrows() {
    co_await hiding;
    if (toCome.empty()) co_return;  // the event has ended
    for (const auto& burrow : burrows) burrow->SetSelectable(true);
}

void EasterBunnyMetaGameDialog::OnBurrowTapped(size_t burrow) {
    if (toCome.empty()) return;
    if (!game->IsRunning()) return LeaveRound();
    const Guest guest = toCome.back();
    toCome.pop_back();
    burrows[burrow]->ShowResult(guest);
    if (guest == Guest::Fox) AudioService::Instance().PlaySoundEffect("lose");
    globalContext->analyticsHelper->LogEasterHoleSelected(game->RoundsPlayed(), guest == Guest::Nobody ? "Empty"
                                                                                : guest == Guest::Fox  ? "Lose"
                                                                                                       : "Win");
    if (!toCome.empty()) return;
    for (const auto& other : burrows) other->SetSelectable(false);
    StartLastingRoutine(EndRound(guest != Guest::Fox, burrows[burrow]->object));
}
void EasterBunnyMetaGameDialog::OnEventOver() {
    newGameObject->SetActive(false);
    if (question) question->Withdraw();
    if (question || !toCome.empty()) LeaveRound();
}
// The event has ended: what was won is paid, whoever would have come out or has.
void EasterBunnyMetaGameDialog::LeaveRound() {
    toCome.clear();
    ShowGuests();
    isBusy = false;
    Refresh();
}
// The next round has its button above the burrows: who still taps those has not chosen to go on, and might lose what
// was won.
Routine EasterBunnyMetaGameDialog::EndRound(bool isWon, Ref<Object> lastBurrow) {
    constexpr double kSecondsToSeeBunny = 1, kSecondsToSeeFox = .2, kSecondsToReact = .6;
    constexpr double kSecondsOfResult = 2.4;  // until its words have gone: they stand where the button comes
    co_await Wait{isWon ? kSecondsToSeeBunny : kSecondsToSeeFox};
    if (isWon) AudioService::Instance().PlaySoundEffect("reward_medium");
    messageDisplayer->SetTextMaterial(isWon ? winTextMaterial : loseTextMaterial);
    messageDisplayer->ShowMessage(Translate(isWon ? "Standard_WellDone" : "Standard_OhNo"));
    Refresh();
    if (isWon) {
        for (const auto& burrow : burrows) burrow->Cheer();
        FlyPoints(*lastBurrow, 1);
        FlyPrizes(game->PrizeOf(game->RoundsWon() - 1).currencies, *lastBurrow, *winnings);
    }
    co_await Wait{kSecondsOfResult};
    startRoundButton->SetInteractable(false);
    GoOn();
    co_await Wait{kSecondsToReact};
    startRoundButton->SetInteractable(true);
}
void EasterBunnyMetaGameDialog::GoOn() {
    waitingObject->SetActive(false);
    isBusy = false;
    Refresh();
    EndGameIfOver();
}
void EasterBunnyMetaGameDialog::EndGameIfOver() {
    if (game->IsLost()) {
        if (!HasEnded()) ShowLoss();
    } else if (game->IsRunning() && game->RoundsWon() >= game->TotalRounds()) {
        Bank();
    }
}

void EasterBunnyMetaGameDialog::GiveUp() {
    if (!HasEnded()) game->GiveUp();
}
void EasterBunnyMetaGameDialog::ShowLoss() {
    const Action again(this, [this] {
        GiveUp();
        StartGame();
    });
    const Action leave(this, [this] {
        GiveUp();
        Close();
    });
    question = globalContext->rootUI->OpenFrom<LoseDialog>(
        GameConfigConstants::EasterBunnyLoseDialogPath,
        LostGame{.message = Translate("EasterBunnyLoseDialog_AdditionalTitleText", EasterBunnyGame::kBlueColor),
                 .winnings = game->WinningsSoFar(),
                 .priceToContinue = game->PriceToContinue(),
                 .isVideoOffered = game->IsVideoOffered(),
                 .priceOfNewGame = game->Price(),
                 .goOn = [lost = *game](bool byVideo) mutable { return lost.Continue(byVideo); },
                 .onContinued = Action::To<&EasterBunnyMetaGameDialog::Refresh>(this),
                 .onNewGame = again,
                 .onGivenUp = leave});
}

void EasterBunnyMetaGameDialog::Bank() {
    const int32_t wonRounds = game->RoundsWon();
    const EventPrizes won = game->Bank();
    const HeldBack inCard(*globalContext->playerCurrencyService, won.currencies);
    Refresh();
    if (won.IsEmpty()) return Close();
    BankedGame banked{.event = event,
                      .rewards = {.currencies = won.currencies,
                                  .heldBack = inCard,
                                  .gachaIds = {won.chestIds.begin(), won.chestIds.end()}},
                      .rounds = wonRounds,
                      .priceOfNewGame = game->Price(),
                      .onNewGame = Action::To<&EasterBunnyMetaGameDialog::StartGame>(this),
                      .onExit = Action::To<&EasterBunnyMetaGameDialog::Close>(this)};
    StartLastingRoutine(
        PickOrBankCollectDialog::Show(globalContext, "UI/MetaGame/EasterBunnyCollectDialog", std::move(banked)));
}
