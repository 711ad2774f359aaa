#include "events/packets/LunarNewYearGameDialog.h"

#include "app/GameLogger.h"
#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "engine/core/Contains.h"
#include "engine/motion/SimpleAnimation.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "events/base/EventRun.h"
#include "events/screens/LeaderboardButton.h"
#include "events/screens/PlayButton.h"
#include "events/screens/PrizeRow.h"
#include "model/CurrencyHelper.h"
#include "model/events/PacketProgress.h"
#include "model/events/PickShufflePacketRules.h"
#include "schema/config.h"
#include "schema/event_games.h"
#include "schema/progress.h"
#include "shop/NoGemsPopup.h"
#include "ui/currency/CurrencyDisplay.h"
#include "ui/rewards/UnseenRewards.h"
#include "ui/widgets/looks/GraphicChanger.h"

UI_TEMPLATE(LunarNewYearPacketUI, selectButton, closedLook, openLook, loser, rewardDisplay, look, moves)
UI_TEMPLATE(LunarNewYearGameDialog, packets, playingChanger, winningsRow, picksLeftText, ticketButton,
            alternativeButton, ticketImage, alternativeImage, ticketDisplay, gemDisplay, loseAudio, cardMoveAudio,
            rewardAudio)
UI_TEMPLATE(LunarNewYearMetaGamePopup, ticketsAvailableObject, numTicketsText, playButton, playButtonImage)

static void ShowPriceOn(CustomButton& button, Image& image, GlobalContext& context, const PacketActions::Game& event,
                        bool isTicket) {
    const auto ticket = protobuf::Make<CurrencyAmount>(event.associatedCurrency, int64_t{1});
    InitPlayNewGameButton(context, button, image, {isTicket ? ticket : event.alternativeCurrencyToPlay, isTicket});
    if (isTicket) button.SetLabelText(context.localisation->GetTranslation("ScratchCardGameDialog_PlayAgainConfirm"));
}

// ---- A packet

void LunarNewYearPacketUI::Init(GlobalContext& context, Action whenSelected) {
    rewardDisplay->InitDependencies(context);
    rewardDisplay->object->SetActive(false);
    openLook->SetActive(false);
    loser->SetActive(false);
    closedLook->SetActive(true);
    look->alpha = 1;
    look->grey = 0;
    selectButton->SetAction(std::move(whenSelected));
}
void LunarNewYearPacketUI::PlayDeal() {
    look->alpha = 1;
    moves->Play("Deal");
}
void LunarNewYearPacketUI::ShowPacketResult(const CurrencyList& rewards, bool byPlayer) {
    closedLook->SetActive(rewards.empty());
    openLook->SetActive(!rewards.empty());
    loser->SetActive(rewards.empty());
    rewardDisplay->object->SetActive(!rewards.empty());
    if (!rewards.empty()) rewardDisplay->ShowCurrency(rewards[0], {.showSingleAmount = true});
    look->grey = !byPlayer ? .8f : rewards.empty() ? .5f : 0.f;
    if (byPlayer) moves->Play(rewards.empty() ? "Lose" : "Open");
}

// ---- The game

void LunarNewYearGameDialog::InitDependencies(GlobalContext& context) {
    EventDialog::InitDependencies(context);
    shownPackets = ScrollItemManager<LunarNewYearPacketUI>(packets);
}

void LunarNewYearGameDialog::Init(const PacketActions::Game& game, Action whenClosed) {
    event = game.Clone();
    ShowEvent(event, std::move(whenClosed));
    ShowPriceOn(*ticketButton, *ticketImage, *globalContext, *event, true);
    ticketButton->SetAction<&LunarNewYearGameDialog::PlayWithTicket>(this);
    ShowPriceOn(*alternativeButton, *alternativeImage, *globalContext, *event, false);
    alternativeButton->SetAction<&LunarNewYearGameDialog::PlayWithGems>(this);
    RefreshBalances();
    ShowGame();
    if (PacketActions::IsStarting(*globalContext, *event, Action::To<&LunarNewYearGameDialog::ShowGame>(this),
                                  Action::To<&LunarNewYearGameDialog::ShowPlayButtons>(this))) {
        SetPlayable(false);
    }
}

void LunarNewYearGameDialog::ShowGame() {
    const MetaGameProgress& progress = Progress();
    const bool isRunning = PacketProgress::IsRunning(progress);
    playingChanger->SetActive(isRunning);
    shownPackets.GetScrollItems(event->amountOfPacket);
    for (int32_t i = 0; i < event->amountOfPacket; ++i) {
        shownPackets.items()[i]->Init(*globalContext, {this, [this, i] { OnPacketSelected(i); }});
    }
    if (!isRunning) return ShowPlayButtons();
    RefreshBalances();
    RefreshTray(progress);
    if (progress.roundsProgress.empty()) {
        StartRoutine(Deal());
        return;
    }
    for (size_t round = 0; round < progress.roundsProgress.size(); ++round) {
        const size_t position = static_cast<size_t>(progress.roundsProgress[round]);
        const PickWeight* prize = PickShufflePacketRules(*event).PrizeOf(progress, round);
        if (round >= PacketProgress::Draws(progress).size()) {
            GameLogger::Error(0, "Index of packet stored in rounds progress not exist in this rounds packets");
        }
        if (position >= packets.size() || !prize) continue;
        packets[position]->ShowPacketResult(PacketActions::RewardsOf(*globalContext, *prize), true);
    }
    waitingForPick = true;
}

Routine LunarNewYearGameDialog::Deal() {
    constexpr double kBetween = .13, kUntilTheLastLies = .35;
    for (const auto& packet : shownPackets.activeItems()) packet->object->SetActive(false);
    for (const auto& packet : shownPackets.activeItems()) {
        packet->object->SetActive(true);
        packet->PlayDeal();
        Sounds::Play(cardMoveAudio);
        co_await Wait{kBetween};
    }
    co_await Wait{kUntilTheLastLies};
    waitingForPick = true;
}

void LunarNewYearGameDialog::OnPacketSelected(int32_t position) {
    if (!waitingForPick) return;
    if (!PacketProgress::IsRunning(Progress())) return ShowGame();  // the event has ended while they were dealt
    PacketActions::Opened opened;
    if (!PacketActions::Open(*globalContext, *event, position, opened)) return;
    waitingForPick = false;
    StartRoutine(ShowOpened(position, std::move(opened)));
}

// Only shows: the record has everything, and who leaves loses nothing.
Routine LunarNewYearGameDialog::ShowOpened(int32_t position, PacketActions::Opened opened) {
    constexpr double kToSeeIt = .7, kToSeeTheRest = 1.8;
    const Rewards won{.currencies = opened.winnings, .heldBack = opened.heldBack};
    const Promise unseen = opened.isOver ? ShowUnlessSeen(*globalContext, won) : Promise();
    const Shared<const MetaGameProgress> played = Progress().Clone();  // another record may come meanwhile
    const MetaGameProgress& progress = *played;
    const int64_t points = static_cast<int64_t>(progress.roundsProgress.size()) - (opened.rewards.empty() ? 1 : 0);
    packets[position]->ShowPacketResult(opened.rewards, true);
    Sounds::Play(opened.rewards.empty() ? loseAudio : rewardAudio);
    const Ref<Object> packet = packets[position]->object;
    RefreshTray(progress);
    FlyPrizes(opened.rewards, *packet, *winningsRow);
    if (opened.rewards.empty()) picksLeftText->SetText(Translate("LunarNewYear_EmptyPacket"));
    co_await Wait{kToSeeIt};
    if (!opened.isOver) {
        waitingForPick = true;
        co_return;
    }
    size_t round = progress.roundsProgress.size();
    for (int32_t i = 0; i < event->amountOfPacket && round < PacketProgress::Draws(progress).size(); ++i) {
        const auto& positions = progress.roundsProgress;
        if (Contains(positions, i)) continue;
        const PickWeight* prize = PickShufflePacketRules(*event).PrizeOf(progress, round++);
        const CurrencyList rewards = prize ? PacketActions::RewardsOf(*globalContext, *prize) : CurrencyList();
        packets[i]->ShowPacketResult(rewards, false);
    }
    co_await Wait{kToSeeTheRest};
    unseen.CallOff();
    co_await UntilRewardsSeen(globalContext, won);
    if (leaderboardButton) leaderboardButton.get()->Refresh();
    ShowPlayButtons();
    FlyPoints(*packet, points);
}

// ---- Around it

void LunarNewYearGameDialog::RefreshTray(const MetaGameProgress& progress) {
    winningsRow->Show(*globalContext, {PickShufflePacketRules(*event).Winnings(
                                          progress, *globalContext->player->coreInfo, globalContext->Config())});
    const int64_t left = event->amountOfPicking - static_cast<int64_t>(progress.roundsProgress.size());
    picksLeftText->SetText(FormatText(
        globalContext->localisation->GetQuantityDependentTranslation("LunarNewYear_PicksLeftFormat", left), {left}));
}
void LunarNewYearGameDialog::ShowPlayButtons() {
    playingChanger->SetActive(false);
    SetPlayable(true);
    RefreshBalances();
}
void LunarNewYearGameDialog::SetPlayable(bool canBePaid) {
    ticketButton->SetInteractable(canBePaid);
    alternativeButton->SetInteractable(canBePaid);
}
// An event that ends pays what the game has brought, and then there is none.
void LunarNewYearGameDialog::PlayerCurrencyChanged(CurrencyType) {
    const bool wasPaid = waitingForPick && !PacketProgress::IsRunning(Progress());
    waitingForPick = waitingForPick && !wasPaid;
    if (wasPaid) {
        ShowGame();
    } else {
        RefreshBalances();
    }
}
void LunarNewYearGameDialog::RefreshBalances() {
    if (!event) return;
    ShowBalance(*ticketDisplay, event->associatedCurrency);
    ShowBalance(*gemDisplay, event->alternativeCurrencyToPlay->currencyTemplateId);
    const bool hasTicket = PacketActions::CanPay(*globalContext, *event, false);
    ticketButton->object->SetActive(hasTicket && !HasEnded());
    alternativeButton->object->SetActive(!hasTicket && !HasEnded());
}

void LunarNewYearGameDialog::Play() {
    if (PacketProgress::IsRunning(Progress())) return;
    if (PacketActions::CanPay(*globalContext, *event, false)) return PlayWithTicket();
    PlayWithGems();
}
void LunarNewYearGameDialog::PlayWithGems() {
    if (PacketActions::CanPay(*globalContext, *event, true)) return Start(true);
    NoGemsPopup::Offer(*globalContext, {});
}
void LunarNewYearGameDialog::Start(bool withAlternative) {
    SetPlayable(false);
    PacketActions::Start(*globalContext, *event, withAlternative, Action::To<&LunarNewYearGameDialog::ShowGame>(this),
                         Action::To<&LunarNewYearGameDialog::ShowPlayButtons>(this));
}

// ---- The announcement

void LunarNewYearMetaGamePopup::OnInit() {
    playButton->SetAction<&LunarNewYearMetaGamePopup::OnPlayClicked>(this);
    ShowPrice();
}
void LunarNewYearMetaGamePopup::PlayerCurrencyChanged(CurrencyType type) {
    BaseMetaGamePopup::PlayerCurrencyChanged(type);
    ShowPrice();
}
void LunarNewYearMetaGamePopup::ShowPrice() {
    const auto* event = EventAs<PacketActions::Game>();
    playButton->object->SetActive(event != nullptr);
    if (!event) return;
    const int64_t tickets = AmountOf(globalContext->player->coreInfo->currencies, event->associatedCurrency);
    numTicketsText->SetText(CurrencyHelper::FormatCurrencyAmount(tickets));
    ticketsAvailableObject->SetActive(tickets > 0);
    const bool isPaid = tickets > 0 || PacketProgress::IsRunning(ProgressOf(*globalContext, *event));
    ShowPriceOn(*playButton, *playButtonImage, *globalContext, *event, isPaid);
}
void LunarNewYearMetaGamePopup::OnPlayClicked() {
    GlobalContext& context = *globalContext;
    const auto event = EventAs<PacketActions::Game>()->Clone();
    Close();
    MetaGameUI::Of(*event)->ShowMetaGameDialog(context, {});
    if (auto* table = context.rootUI->GetDialog<LunarNewYearGameDialog>()) table->Play();
}
