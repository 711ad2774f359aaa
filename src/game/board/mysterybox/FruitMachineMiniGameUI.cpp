#include "game/board/mysterybox/FruitMachineMiniGameUI.h"

#include "analytics/AnalyticsHelper.h"
#include "app/AudioService.h"
#include "app/LocalisationRepository.h"
#include "app/ServerTime.h"
#include "config/GameConfig.h"
#include "engine/core/After.h"
#include "engine/core/Milliseconds.h"
#include "engine/device/Random.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "game/board/mysterybox/MiniGameService.h"
#include "game/board/mysterybox/MysteryBoxDialog.h"
#include "model/PlayerCurrencyService.h"
#include "net/AskServer.h"
#include "schema/land_progress.h"
#include "schema/mini_game_requests.h"
#include "schema/model_types.h"
#include "schema/request_types.h"
#include "shop/AdService.h"
#include "shop/NoGemsPopup.h"
#include "ui/currency/ChestDisplay.h"
#include "ui/currency/CurrencyDisplay.h"
#include "ui/widgets/displays/MergeItemDisplay.h"

UI_TEMPLATE(MiniGamePrizeDisplay, border, attackIcon, doubleAttackIcon, raidIcon, currencyDisplay, mergeItemDisplay,
            chestDisplay, animator)
UI_TRIGGERS(MiniGamePrizeDisplay, animator, {"Pulse", {}}, {"Rest", {}})
UI_TEMPLATE(FruitMachineMiniGameUI, prizeDisplays, payForReplayButton, watchAdForReplayButton, claimRewardButton,
            replayChargeDisplay, titleText, playInstructionText, playTextFormatter, speed)

// ---- A place of the ring

void MiniGamePrizeDisplay::Init(GlobalContext& context, const MiniGamePrize& prize) {
    const GameState fight = prize.gameStateAfterClaiming;
    const bool isFight = fight != GameState::Base;
    attackIcon->SetActive(fight == GameState::Attack);
    doubleAttackIcon->SetActive(fight == GameState::DoubleAttackOne || fight == GameState::DoubleAttackTwo);
    raidIcon->SetActive(fight == GameState::Steal);
    const bool hasItems = !isFight && !prize.rewardItems.empty();
    const bool hasChest = !isFight && !hasItems && !prize.rewardChests.empty();
    const CurrencyAmount* goods =
        isFight || hasItems || hasChest || prize.rewardKeys.empty()
            ? nullptr
            : context.Config().GetRewardKeyCurrencyAmount(prize.rewardKeys[0], context.LandNumber());
    mergeItemDisplay->object->SetActive(hasItems);
    chestDisplay->object->SetActive(hasChest);
    currencyDisplay->object->SetActive(goods);
    if (hasItems) mergeItemDisplay->ShowMergeItem(prize.rewardItems[0].groupIdAndLevel, context);
    if (hasChest) {
        chestDisplay->InitDependencies(context);
        chestDisplay->Init(prize.rewardChests[0], 1, false);
    }
    if (goods) {
        currencyDisplay->InitDependencies(context);
        currencyDisplay->ShowCurrency(*goods);
    }
}
void MiniGamePrizeDisplay::SetBorderVisibility(bool visible) const {
    border->SetActive(visible);
}
void MiniGamePrizeDisplay::SetPulseAnimationPlaying(bool playing) const {
    animator->SetTrigger(playing ? "Pulse" : "Rest");
}

// ---- The machine

void FruitMachineMiniGameUI::Init(GlobalContext& context, const MiniGameTemplate& newMachine) {
    globalContext = &context;
    machine = Shared<MiniGameTemplate>(newMachine.CloneMessage());
    for (const PrizeWeight& place : std::as_const(machine->prizeWeights)) {
        const MiniGamePrize* prize = context.Config().miniGamePrizes.Find(place.prizeId);
        const auto position = static_cast<size_t>(place.position);
        if (prize && position < prizeDisplays.size()) prizeDisplays[position]->Init(context, *prize);
    }
    payForReplayButton->SetAction<&FruitMachineMiniGameUI::ReplayByPaying>(this);
    watchAdForReplayButton->SetAction<&FruitMachineMiniGameUI::ReplayByWatchingAd>(this);
    claimRewardButton->SetAction({this, [this] {
                                      ShowButtons(false);
                                      playInstructionText->SetText({});  // the light does not run again
                                      onComplete();
                                  }});
    replayChargeDisplay->InitDependencies(context);
    if (machine->costToReplay) {
        replayChargeDisplay->ShowCurrency(*std::as_const(*machine).costToReplay, {.showSingleAmount = true});
    }
    for (const auto& display : prizeDisplays) display->SetBorderVisibility(false);
    if (Ticket().ticketStatus == TicketStatus::InUse) {
        MoveLight(static_cast<size_t>(Ticket().position));
        return AllowPrizeClaim();
    }
    ShowButtons(false);
    constexpr double kDelay = .8;
    StartRoutine(After(Wait{kDelay}, Action::To<&FruitMachineMiniGameUI::Play>(this)));
}

const MiniGameTicketInfo& FruitMachineMiniGameUI::Ticket() const {
    static const MiniGameTicketInfo none;
    const MiniGameTicketInfo* ticket = globalContext->miniGameService->TicketFor(machine->id.str());
    return ticket ? *ticket : none;
}
bool FruitMachineMiniGameUI::IsAdAvailable() const {
    const int64_t sinceLastMs = globalContext->serverTime->NowMs() - Ticket().lastAdsWatchTime;
    return sinceLastMs >= machine->adsToReplayCooldownHours * HourMS && !globalContext->adService->HadNoVideo();
}

void FruitMachineMiniGameUI::ShowButtons(bool hasPrize) const {
    const bool canWatch = hasPrize && IsAdAvailable();
    claimRewardButton->object->SetActive(hasPrize);
    watchAdForReplayButton->object->SetActive(canWatch);
    payForReplayButton->object->SetActive(hasPrize && !canWatch && machine->costToReplay);
    playInstructionText->SetText(playTextFormatter.GetFormattedString(globalContext->localisation->GetTranslation(
        hasPrize ? "MysteryBox_FruitMachine_MiddleTextReplay" : "MysteryBox_FruitMachine_MiddleTextInitial")));
}
void FruitMachineMiniGameUI::AllowPrizeClaim() {
    isPlaying = false;
    prizeDisplays[lit]->SetPulseAnimationPlaying(true);
    ShowButtons(true);
}

// ---- A play

void FruitMachineMiniGameUI::Play() {
    if (isPlaying || Ticket().ticketStatus != TicketStatus::NotInUse) return;
    globalContext->analyticsHelper->LogMysteryBox("free_play");
    SendCommandAndAnimate(std::make_shared<PlayMiniGameCommand>());
}

void FruitMachineMiniGameUI::ReplayByPaying() {
    if (isPlaying || Ticket().ticketStatus != TicketStatus::InUse) return;
    const auto command = std::make_shared<PlayMiniGameCommand>();
    const CurrencyList price = ListOf(*std::as_const(*machine).costToReplay);
    if (!PayFor(*globalContext, *command, price)) return NoGemsPopup::Show(*globalContext);
    globalContext->analyticsHelper->LogSpendCurrency("MysteryBox", price, "MysteryBox");
    globalContext->analyticsHelper->LogMysteryBox("gem_replay");
    SendCommandAndAnimate(command);
}

void FruitMachineMiniGameUI::ReplayByWatchingAd() {
    if (isPlaying || Ticket().ticketStatus != TicketStatus::InUse || !IsAdAvailable()) return;
    globalContext->adService->ShowVideoAd({this, [this](bool isRewardDue) {
                                               if (!isRewardDue || isPlaying) return OfferReplayAgain();
                                               globalContext->analyticsHelper->LogWatchedRewardVideo("MysteryBox", 1);
                                               globalContext->analyticsHelper->LogMysteryBox("ads_replay");
                                               const auto command = std::make_shared<PlayMiniGameCommand>();
                                               command->request.hasWatchedAd = true;
                                               SendCommandAndAnimate(command);
                                           }});
}

// If there was no video, the light can run again for its price.
void FruitMachineMiniGameUI::OfferReplayAgain() {
    if (!claimRewardButton->object->IsActive()) return;  // the light runs, or the prize is claimed
    ShowButtons(true);
}

void FruitMachineMiniGameUI::SendCommandAndAnimate(const std::shared_ptr<PlayMiniGameCommand>& command) {
    command->request.miniGameId = machine->id;
    const auto answered = [context = globalContext, self = Ref(this)](const RespPlayMiniGame& response) {
        if (response.miniGameTicketInfo) context->miniGameService->Keep(*response.miniGameTicketInfo);
        const bool isDrawn = response.status == PlayMiniGameStatus::NoError && response.pickedPrize;
        if (!self) return isDrawn ? GoOnWithGame(*context) : void();  // the box has closed meanwhile
        if (!isDrawn) return self->onFail();
        self->drawn = static_cast<size_t>(response.pickedPrize->position) % self->prizeDisplays.size();
    };
    isPlaying = true;
    drawn.reset();
    ShowButtons(false);
    prizeDisplays[lit]->SetPulseAnimationPlaying(false);
    AskServer(*globalContext, command, {globalContext.get(), answered}, {});
    StartRoutine(RunLight());
}

void FruitMachineMiniGameUI::MoveLight(size_t place) {
    prizeDisplays[lit]->SetBorderVisibility(false);
    lit = place % prizeDisplays.size();
    prizeDisplays[lit]->SetBorderVisibility(true);
}

// It slows down, and half the time hesitates just before the prize.
Routine FruitMachineMiniGameUI::RunLight() {
    constexpr float kRunSeconds = 4, kPatienceSeconds = 10;
    constexpr double kHesitationSeconds = .75;
    float seconds = 0;
    const size_t count = prizeDisplays.size();
    const auto step = [&] {
        MoveLight(lit + 1);
        AudioService::Instance().PlaySoundEffect("token");
        const float pause = 1 / speed.At(std::min(seconds / kRunSeconds, 1.0f));
        seconds += pause;
        return Wait{pause};
    };
    while (seconds < kRunSeconds || (!drawn && seconds < kPatienceSeconds)) co_await step();
    if (!drawn) {
        onFail();
        co_return;
    }
    while ((lit + 1) % count != *drawn) co_await step();
    if (Random::Below(2, Random::Look) == 0) co_await Wait{kHesitationSeconds};
    MoveLight(*drawn);
    AudioService::Instance().PlaySoundEffect("reward_medium");
    AllowPrizeClaim();
}
