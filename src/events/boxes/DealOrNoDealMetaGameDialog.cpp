#include "events/boxes/DealOrNoDealMetaGameDialog.h"

#include "analytics/AnalyticsHelper.h"
#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "config/GameConfig.h"
#include "engine/core/Contains.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "events/boxes/DealOrNoDeal.h"
#include "events/screens/LeaderboardButton.h"
#include "events/screens/PlayButton.h"
#include "game/board/PriceText.h"
#include "model/CurrencyHelper.h"
#include "model/PlayerService.h"
#include "net/AskServer.h"
#include "net/AuditedCurrencies.h"
#include "schema/config_types.h"
#include "schema/currency_types.h"
#include "schema/event_requests.h"
#include "schema/land_progress.h"
#include "schema/shop.h"
#include "shop/AdService.h"
#include "shop/NoGemsPopup.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"
#include "ui/currency/CurrencyDisplay.h"

UI_TEMPLATE(DealOrNoDealBox, animator, button, shutObject, lampObject, crossObject, boxNumber, sizeMark, rewardSizeText,
            prize)
UI_TRIGGERS(DealOrNoDealBox, animator, {"Rest", {}}, {"Wait", {}}, {"Open", {}}, {"Lose", {}}, {"Note", {}})
UI_TEMPLATE(BoxLampPurchasePopup)
UI_TEMPLATE(DealOrNoDealScore, presentObject, crossObject, prize)
UI_TEMPLATE(DealOrNoDealMetaGameDialog, boxes, scores, keptBox, keptArea, offerArea, bubble, offerButtons, endButtons,
            instructionsTitle, instructionsContent, banker, host, bankerText, offerText, boxAmountText, office,
            ticketsAmount, playButtonCurrencyIcon, playButton, resumeButton, dealButton, noDealButton, scanButton,
            playAgainButton, playAgainIcon, ticketDisplay, premiumDisplay)
UI_TRIGGERS(DealOrNoDealMetaGameDialog, office, {"ShowBoxAmount", {}})

static void ShowPrize(CurrencyDisplay& display, GlobalContext& context, const CurrencyList& prize) {
    display.object->SetActive(!prize.empty());
    display.InitDependencies(context);
    if (!prize.empty()) display.ShowCurrency(prize[0], {.showSingleAmount = true});
}

// ---- A box

void DealOrNoDealBox::OnCreated() {
    Component::OnCreated();
    button->SetAction({this, [this] { onPicked(); }});
}
void DealOrNoDealBox::ShowShut(int32_t number) {
    animator->SetTrigger("Rest");
    shutObject->SetActive(true);
    crossObject->SetActive(false);
    prize->object->SetActive(false);
    boxNumber->SetText(std::to_string(number));
    sizeMark->SetText("");
    SetSelectable(false);
}
void DealOrNoDealBox::ShowOpen(GlobalContext& context, const CurrencyList& content, bool isGone) {
    shutObject->SetActive(false);
    crossObject->SetActive(isGone);
    ShowPrize(*prize, context, content);
    SetSelectable(false);
}
void DealOrNoDealBox::SetSelectable(bool on, bool isLookedInto) {
    button->SetInteractable(on);
    lampObject->SetActive(on && isLookedInto);
}
void DealOrNoDealBox::PlayOpen(bool isWelcome) const {
    animator->SetTrigger(isWelcome ? "Open" : "Lose");
}
void DealOrNoDealBox::Shake() const {
    animator->SetTrigger("Wait");
}
void DealOrNoDealBox::ShowSize(const std::string& text) {
    sizeMark->SetText(text);
}
void DealOrNoDealBox::ShowNote(const std::string& text) {
    rewardSizeText->SetText(text);
    animator->SetTrigger("Note");
}

void DealOrNoDealScore::Show(GlobalContext& context, const CurrencyList& content, bool isGone) {
    presentObject->SetActive(!isGone);
    crossObject->SetActive(isGone);
    ShowPrize(*prize, context, content);
}

// ---- The office

void DealOrNoDealMetaGameDialog::Init(const DealOrNoDealMetaGameTemplate& event, Action whenClosed) {
    deal = event.Clone();
    ShowEvent(deal, std::move(whenClosed));
    playButton->SetAction<&DealOrNoDealMetaGameDialog::OnPlayClicked>(this);
    resumeButton->SetAction<&DealOrNoDealMetaGameDialog::OnResumeClicked>(this);
    dealButton->SetAction<&DealOrNoDealMetaGameDialog::OnDeal>(this);
    noDealButton->SetAction<&DealOrNoDealMetaGameDialog::OnNoDeal>(this);
    scanButton->SetAction<&DealOrNoDealMetaGameDialog::OnScanClicked>(this);
    playAgainButton->SetAction<&DealOrNoDealMetaGameDialog::OnPlayClicked>(this);
    for (size_t i = 0; i < boxes.size(); ++i) {
        boxes[i]->onPicked.Add({this, [this, i] { OnBoxClicked(static_cast<int32_t>(i) + 1); }});
    }
    ShowGame();
    if (!RoundGame::IsPlaying(Progress())) return;
    SetBoxesSelectable(false);
    for (const Ref<Object>& later : {keptArea, bubble, Ref(scanButton->object)}) later->SetActive(false);
    resumeButton->object->SetActive(true);
}
void DealOrNoDealMetaGameDialog::OnResumeClicked() {
    GoOn();
    AwaitsLastMove();
}
bool DealOrNoDealMetaGameDialog::AwaitsLastMove() {
    using enum GameRequestType;
    const auto moves = {PickBoxDealOrNoDealMeta, AcceptOfferDealOrNoDealMeta, CheckBoxValueDealOrNoDealMeta};
    if (!IsAwaited(*globalContext, deal->id, moves, Action::To<&DealOrNoDealMetaGameDialog::GoOn>(this))) return false;
    SetBoxesSelectable(false);
    dealButton->SetInteractable(false);
    noDealButton->SetInteractable(false);
    if (openingBox > 0) boxes[openingBox - 1]->Shake();
    return true;
}

// The game goes on where it was left: an offer stands until the next box is opened.
void DealOrNoDealMetaGameDialog::GoOn() {
    openingBox = 0;
    ShowGame();
    const MetaGameProgress& progress = Progress();
    if (const int64_t offer = DealProgress::LastOffer(progress); offer > 0) {
        ShowOffer(DealProgress::OpenedLevels(progress).back(), ListOf(CurrencyType::Standard, offer));
    } else if (DealOrNoDealRules(*deal).IsLastRound(progress)) {
        StartLastingRoutine(OpenKeptBox());
    }
}
void DealOrNoDealMetaGameDialog::RefreshCurrencies() {
    ticketsAmount->SetText(
        std::to_string(AmountOf(globalContext->player->coreInfo->currencies, deal->associatedSpecialTokenCurrency)));
    if (leaderboardButton) leaderboardButton.get()->Refresh();
    ShowBalance(*ticketDisplay, deal->associatedCurrency);
    ShowBalance(*premiumDisplay, CurrencyType::Premium);
    const GamePrice price = DealOrNoDealRules(*deal).PriceOfGame(*globalContext->player->coreInfo);
    InitPlayNewGameButton(*globalContext, *playButton, *playButtonCurrencyIcon, price);
    InitPlayNewGameButton(*globalContext, *playAgainButton, *playAgainIcon, price);
}

void DealOrNoDealMetaGameDialog::PlayerCurrencyChanged(CurrencyType) {
    if (shownRounds == RoundGame::Rounds(Progress())) {
        RefreshCurrencies();
    } else {
        GoOn();
    }
}

// The game between two moves, or the invitation to one.
void DealOrNoDealMetaGameDialog::ShowGame() {
    const DealOrNoDealRules rules(*deal);
    const GameConfig& config = globalContext->Config();
    const PlayerCoreTO& core = *globalContext->player->coreInfo;
    const MetaGameProgress& progress = Progress();
    const std::vector<int32_t> opened = DealProgress::OpenedLevels(progress);
    const bool isPlaying = RoundGame::IsPlaying(progress);
    const int32_t kept = DealProgress::KeptBox(progress);
    isScanning = false;
    shownRounds = RoundGame::Rounds(progress);
    RefreshCurrencies();
    for (size_t i = 0; i < scores.size(); ++i) {
        const int32_t level = static_cast<int32_t>(i) + 1;
        scores[i]->object->SetActive(level <= deal->totalBoxAmount);
        scores[i]->Show(*globalContext, rules.PrizeOf(level, config, core), Contains(opened, level));
    }
    for (size_t i = 0; i < boxes.size(); ++i) {
        const int32_t number = static_cast<int32_t>(i) + 1;
        boxes[i]->object->SetActive(number <= deal->totalBoxAmount && number != kept);
        boxes[i]->ShowShut(number);
    }
    ShowLooks();
    for (size_t i = 0; i < std::min(opened.size() + 1, size_t{progress.roundsProgress.size()}); ++i) {
        const size_t box = static_cast<size_t>(progress.roundsProgress[i] - 1);
        if (i > 0 && box < boxes.size()) {
            boxes[box]->ShowOpen(*globalContext, rules.PrizeOf(opened[i - 1], config, core), true);
        }
    }
    keptArea->SetActive(kept > 0);
    keptBox->ShowShut(kept);
    offerArea->SetActive(false);
    offerButtons->SetActive(false);
    endButtons->SetActive(false);
    const char* const next = kept == 0 ? "DealOrNoDeal_InstructionsContent" : "DealOrNoDeal_Tip_2";
    Say(isPlaying && opened.empty() ? Translate(next) : "");
    SetBoxesSelectable(isPlaying);

    Invite(!isPlaying);
    resumeButton->object->SetActive(false);
    scanButton->object->SetActive(kept > 0);
    scanButton->SetInteractable(true);
}
void DealOrNoDealMetaGameDialog::Invite(bool canPlay) {
    playAgainButton->object->SetActive(!HasEnded());
    canPlay = canPlay && !HasEnded();
    instructionsContent->object->SetActive(canPlay);
    playButton->object->SetActive(canPlay);
}
void DealOrNoDealMetaGameDialog::SetBoxesSelectable(bool on) {
    const MetaGameProgress& progress = Progress();
    on = on && RoundGame::IsPlaying(progress);  // the event may have ended while a box was looked into
    for (size_t i = 0; i < boxes.size(); ++i) {
        boxes[i]->SetSelectable(on && !DealProgress::IsTaken(progress, static_cast<int32_t>(i) + 1), isScanning);
    }
    scanButton->SetInteractable(on);
}
// The banker comes with his offers only; all else is the host's to say.
void DealOrNoDealMetaGameDialog::Say(const std::string& words, const CurrencyList& offer) {
    host->SetActive(offer.empty());
    banker->SetActive(!offer.empty());
    bubble->SetActive(!words.empty());
    instructionsTitle->SetActive(RoundGame::IsPlaying(Progress()) && DealProgress::KeptBox(Progress()) == 0);
    bankerText->SetText(words);
    offerArea->SetActive(!offer.empty());
    if (offer.empty()) return;
    offerText->SetText(Translate("DealOrNoDeal_BankerOffer", PriceText::Icon(*globalContext, offer[0]),
                                 CurrencyHelper::FormatCurrencyAmount(offer[0].amount)));
}

// ---- Boxes

void DealOrNoDealMetaGameDialog::OnPlayClicked() {
    if (HasEnded()) return ShowMessage(kIsOver);
    if (!DealOrNoDeal(*deal).StartGame(*globalContext)) return NoGemsPopup::Show(*globalContext);
    ShowGame();
}
void DealOrNoDealMetaGameDialog::OnBoxClicked(int32_t box) {
    if (AwaitsLastMove()) return;
    if (isScanning) return CheckBox(box);
    SetBoxesSelectable(false);
    openingBox = box;
    boxes[box - 1]->Shake();  // until the answer is here
    StartLastingRoutine(PickBox(box));
}

// The server's answer counts at once, whether this screen is still open or not.
Routine DealOrNoDealMetaGameDialog::PickBox(int32_t box) {
    constexpr double kLookSeconds = 1.2, kSecondsToReact = .6;
    const auto command = std::make_shared<PickBoxDealOrNoDealMetaGameCommand>();
    command->request.metaGameId = deal->id;
    command->request.roundNumber = static_cast<int32_t>(Progress().roundsProgress.size());
    command->request.pickedBoxNumber = box;
    auto answer = AskServer(*globalContext, command, [context = globalContext, event = deal, box](const auto& taken) {
        DealOrNoDeal(*event).TakeBox(*context, box, taken.rewardLevel, taken.rewardsForOffer);
    });
    const Shared<RespPickBoxDealOrNoDealMeta> response = co_await answer;
    if (response) openingBox = 0;  // without a response it may still come
    ShowGame();
    if (!IsGranted(response)) {
        ShowRefusal(response);
        co_return;
    }
    SetBoxesSelectable(false);
    if (box == DealProgress::KeptBox(Progress())) {
        keptBox->PlayOpen(true);
        FlyPoints(*keptBox->object, 1);
        co_await Wait{kSecondsToReact};  // the boxes have moved up: a second tap in the same place would open another
        SetBoxesSelectable(true);
        co_return;
    }
    const DealOrNoDealBox& opened = *boxes[box - 1];
    const DealOrNoDealRules rules(*deal);
    opened.PlayOpen(!rules.IsLarge(response->rewardLevel));
    FlyPoints(*opened.object, 1);
    const CurrencyList prize =
        rules.PrizeOf(response->rewardLevel, globalContext->Config(), *globalContext->player->coreInfo);
    boxAmountText->SetText(prize.empty() ? ""
                                         : "<sprite name=" + PriceText::Icon(*globalContext, prize[0]).text + "> " +
                                               CurrencyHelper::FormatCurrencyAmountLongForm(prize[0].amount));
    office->SetTrigger("ShowBoxAmount");  // then the phone rings
    co_await Wait{kLookSeconds};
    if (RoundGame::IsPlaying(Progress())) ShowOffer(response->rewardLevel, response->rewardsForOffer);
}

// ---- The banker

void DealOrNoDealMetaGameDialog::ShowOffer(int32_t openedLevel, const CurrencyList& offer) {
    const bool isFirst = DealProgress::OpenedLevels(Progress()).size() == 1;
    const std::string key = std::string(isFirst ? "DealOrNoDeal_BankerFirstRound" : "DealOrNoDeal_Banker") +
                            (DealOrNoDealRules(*deal).IsLarge(openedLevel) ? "High" : "Low");
    offered = offer;
    Say(Translate(key.c_str()), offer);
    SetBoxesSelectable(false);  // the next one would take the offer back
    offerButtons->SetActive(true);
    scanButton->object->SetActive(false);
    dealButton->SetInteractable(true);
    noDealButton->SetInteractable(true);
}
void DealOrNoDealMetaGameDialog::OnNoDeal() {
    if (AwaitsLastMove()) return;
    const bool isLast = DealOrNoDealRules(*deal).IsLastRound(Progress());
    ShowGame();
    if (isLast) {
        StartLastingRoutine(OpenKeptBox());
        return;
    }
    const bool isFirst = DealProgress::OpenedLevels(Progress()).size() == 1;
    Say(Translate(isFirst ? "DealOrNoDeal_HostFirstRound" : "DealOrNoDeal_HostAdditionalMessage"));
}
void DealOrNoDealMetaGameDialog::OnDeal() {
    if (AwaitsLastMove()) return;
    dealButton->SetInteractable(false);
    noDealButton->SetInteractable(false);
    StartLastingRoutine(TakeOffer());
}

// ---- The end

auto DealOrNoDealMetaGameDialog::Receive(GlobalContext& context, const DealOrNoDealMetaGameTemplate& event,
                                         const CurrencyList& winnings) -> Winnings {
    DealOrNoDeal(event).EndGame(context, winnings);
    const Rewards rewards{.currencies = winnings, .heldBack = {*context.playerCurrencyService, winnings}};
    return {rewards, ShowUnlessSeen(context, rewards)};
}

Routine DealOrNoDealMetaGameDialog::TakeOffer() {
    const auto command = std::make_shared<AcceptOfferDealOrNoDealMetaGameCommand>();
    command->request.metaGameId = deal->id;
    AuditedCurrencies(globalContext->player->coreInfo->currencies).Tell(command->request);
    const auto won = std::make_shared<Winnings>();
    const auto accepted = [context = globalContext, event = deal, offer = offered, won](const auto&) {
        context->analyticsHelper->LogDealOrNoDealAcceptOffer(DealOrNoDeal(*event).RoundsPlayed(*context),
                                                             offer.empty() ? 0 : int64_t{offer[0].amount},
                                                             context->LandNumber());
        *won = Receive(*context, *event, offer);
    };
    auto answer = AskServer(*globalContext, command, accepted);
    const Shared<RespAcceptOfferDealOrNoDealMeta> response = co_await answer;
    if (IsGranted(response)) {
        StartLastingRoutine(EndGame(response->rewardLevelForInitialBox, won, false));
        co_return;
    }
    dealButton->SetInteractable(true);
    noDealButton->SetInteractable(true);
    ShowRefusal(response);
}

Routine DealOrNoDealMetaGameDialog::OpenKeptBox() {
    SetBoxesSelectable(false);
    const auto command = std::make_shared<PickBoxDealOrNoDealMetaGameCommand>();
    command->request.metaGameId = deal->id;
    command->request.roundNumber = Progress().lastClaimedLevel;
    command->request.pickedBoxNumber = DealProgress::KeptBox(Progress());
    const auto won = std::make_shared<Winnings>();
    const auto opened = [context = globalContext, event = deal, won](const auto& box) {
        const PlayerCoreTO& core = *context->player->coreInfo;
        *won = Receive(*context, *event, DealOrNoDealRules(*event).PrizeOf(box.rewardLevel, context->Config(), core));
    };
    auto answer = AskServer(*globalContext, command, opened);
    const Shared<RespPickBoxDealOrNoDealMeta> response = co_await answer;
    if (IsGranted(response)) {
        StartLastingRoutine(EndGame(response->rewardLevel, won, true));
        co_return;
    }
    ShowRefusal(response);
    scanButton->object->SetActive(false);
    offerButtons->SetActive(true);  // the kept box can be asked for again
    dealButton->SetInteractable(false);
    noDealButton->SetInteractable(true);
}

void DealOrNoDealMetaGameDialog::ShowKeptBox(int32_t level) {
    Say(Translate("DealOrNoDeal_HostRevealPickedBox"));
    const PlayerCoreTO& core = *globalContext->player->coreInfo;
    keptBox->ShowOpen(*globalContext, DealOrNoDealRules(*deal).PrizeOf(level, globalContext->Config(), core), false);
    keptBox->PlayOpen(true);
}

// The kept box opens before the prize is shown if it holds the prize, and after that if the player has sold it.
Routine DealOrNoDealMetaGameDialog::EndGame(int32_t keptLevel, std::shared_ptr<Winnings> won, bool hasKeptBox) {
    constexpr double kLookSeconds = 1.6;
    shownRounds.reset();
    offerButtons->SetActive(false);
    scanButton->object->SetActive(false);
    Say("");
    if (hasKeptBox) {
        ShowKeptBox(keptLevel);
        co_await Wait{kLookSeconds};
    }
    won->unseen.CallOff();
    co_await UntilRewardsSeen(globalContext, won->rewards);
    if (!hasKeptBox) ShowKeptBox(keptLevel);
    endButtons->SetActive(true);
}

// ---- A lamp tells whether a box holds a lot

void DealOrNoDealMetaGameDialog::OnScanClicked() {
    isScanning = !isScanning;
    SetBoxesSelectable(true);
}
void DealOrNoDealMetaGameDialog::CheckBox(int32_t box) {
    PlayerTO& player = *globalContext->player;
    const bool hasLamp = globalContext->playerCurrencyService->HasEnoughCurrency(
        *player.coreInfo, deal->associatedSpecialTokenCurrency, 1);
    const auto look = [this, box](bool watchedAd) {
        SetBoxesSelectable(false);
        StartLastingRoutine(LookInto(box, watchedAd));
    };
    if (hasVideoLook) return look(true);  // paid for already
    if (hasLamp) return look(false);
    if (DealProgress::HasWatchedAd(Progress()) || PlayerService::IsPayUser(player, globalContext->Config(), true)) {
        return OfferLamp(box);
    }
    const auto watched = [this, box, look](bool isRewardDue) {
        if (isRewardDue) {
            hasVideoLook = true;
            look(true);
        } else if (globalContext->adService->HadNoVideo()) {
            OfferLamp(box);
        }
    };
    globalContext->adService->ShowVideoAd({this, watched}, false);
}
void DealOrNoDealMetaGameDialog::OfferLamp(int32_t box) {
    boxes[box - 1]->ShowNote(Translate("DealOrNoDeal_NoTicket"));
    const InGameProduct* lamp = globalContext->Config().GetInGameProductById(deal->specialTokenInGameProductId);
    if (lamp) globalContext->rootUI->Open<BoxLampPurchasePopup>(*lamp, Callback<bool>());
}
Routine DealOrNoDealMetaGameDialog::LookInto(int32_t box, bool watchedAd) {
    constexpr double kLookSeconds = 1.6;
    const auto command = std::make_shared<CheckBoxValueDealOrNoDealMetaGameCommand>();
    command->request.metaGameId = deal->id;
    command->request.pickedBoxNumber = box;
    command->request.watchAd = watchedAd;
    CurrencyList lamp;
    if (!watchedAd) lamp.Add(protobuf::Make<CurrencyAmount>(deal->associatedSpecialTokenCurrency, int64_t{1}));
    if (!PayFor(*globalContext, *command, lamp)) co_return;
    const auto looked = [context = globalContext, event = deal, box, watchedAd](const auto& look) {
        DealOrNoDeal(*event).NoteLook(*context, {box, look.rewardSize}, watchedAd);
        context->analyticsHelper->LogDealOrNoDealUseScanButton(box);
        auto* office = context->rootUI->GetDialog<DealOrNoDealMetaGameDialog>();  // it may have been left since
        if (office) office->ShowLooks();
    };
    auto answer = AskServer(*globalContext, command, looked);
    const Shared<RespCheckBoxValueDealOrNoDealMeta> response = co_await answer;
    if (IsGranted(response)) {
        hasVideoLook = hasVideoLook && !watchedAd;
        isScanning = false;
        boxes[box - 1]->ShowNote(NameOf(response->rewardSize));
        co_await Wait{kLookSeconds};
    } else {
        ShowRefusal(response);
    }
    SetBoxesSelectable(true);
}
// The size that a look into a box has told can be read there until the box is opened.
void DealOrNoDealMetaGameDialog::ShowLooks() {
    for (const DealProgress::Look& look : DealProgress::Looks(Progress())) {
        boxes[look.box - 1]->ShowSize(NameOf(look.size));
    }
}
std::string DealOrNoDealMetaGameDialog::NameOf(RewardSize size) const {
    return size == RewardSize::Large   ? Translate("DealOrNoDeal_High")
           : size == RewardSize::Small ? Translate("DealOrNoDeal_Low")
                                       : "";
}
