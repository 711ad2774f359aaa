#include "game/slot/SlotMachineMiniGameDialog.h"

#include "analytics/AnalyticsHelper.h"
#include "app/AudioService.h"
#include "app/LocalisationRepository.h"
#include "app/ServerTime.h"
#include "codec/Codec.h"
#include "engine/core/Assured.h"
#include "engine/motion/Particles.h"
#include "engine/ui/Animator.h"
#include "game/combat/AttackRaidService.h"
#include "game/combat/TargetPlayerDisplay.h"
#include "game/slot/SlotActions.h"
#include "game/slot/SlotMachineBetControls.h"
#include "game/slot/SlotTutorialStage.h"
#include "model/CurrencyHelper.h"
#include "model/MetaGameService.h"
#include "net/AskServer.h"
#include "schema/config.h"
#include "schema/currency_types.h"
#include "schema/model_types.h"
#include "schema/slot.h"
#include "schema/spin.h"
#include "shop/MiniGameShop.h"
#include "tutorial/TriggeredTutorialLauncher.h"
#include "ui/MainDialog.h"
#include "ui/currency/CurrencyDisplay.h"
#include "ui/currency/HeldBack.h"
#include "ui/effects/Rotators.h"
#include "ui/main/NavigationBar.h"
#include "ui/rewards/ShowRewards.h"
#include "ui/widgets/controls/PointerEventCustomButton.h"
#include "ui/widgets/displays/SliderController.h"
#include "ui/widgets/displays/TimeDisplays.h"
#include "ui/widgets/guides/TutorialPointer.h"
#include "ui/widgets/looks/GraphicChanger.h"

UI_TEMPLATE(SlotMachineMiniGameDialog, slotReels, betControls, playButton, miniShopButton, tipsButton,
            targetPlayerDisplay, targetPlayerBetParent, targetPlayerBetText, gameStateText, autoSpinText, holdText,
            autoSpinChargeBar, autoSpinCharge, autoSpinChanger, megaBetBannerChanger,
            shopButtonVisibilityGraphicChanger, lockedGraphicChanger, animator, lightAnimator, playerSpinsDisplay,
            extraSpinsCurrencyDisplay, freeSpinTimeDisplay, spinShop, adWatchNotificationObject, spinParticleSource,
            passiveGuidePointer, currencyParticleSystem, reelSpinAudio, autoSpinAudio)
UI_TRIGGERS(SlotMachineMiniGameDialog, animator, {"GameModeChange", {}}, {"CatMove", {}})

struct SlotMachineMiniGameDialog::Spin {
    Shared<RespSpin> response;                  // none: the reels have to stop without it
    HeldBack prize;                             // until they have stopped
    bool isWritten = false;                     // one of a new player's first, whose results are written down
    std::unique_ptr<SlotTutorialStage> lesson;  // that comes with it
    bool isDecided = false;
    int reelsSpinning = 0;
    int multiplier = 1;
    SlotReel::SymbolViews symbolViews;  // two of each reel that has stopped

    bool IsFight() const { return response && response->newGameState != GameState::Base; }
};

void SlotMachineMiniGameDialog::InitPage() {
    betControls->InitDependencies(*globalContext);
    targetPlayerDisplay->InitDependencies(*globalContext);
    BuildReelStrip();
    InitAutoSpin();
    InitDisplays();
    ShowUnlocks();  // the page may be seen in passing before it is ever opened
    targetPlayerDisplay->Init();
    lightAnimator->PlayPingPong();
}

void SlotMachineMiniGameDialog::OnPageActive() {
    if (!isSpinning) BuildReelStrip();  // an event may have brought or taken a symbol
    RefreshLockedState();
    RefreshAdWatchNotification();
    RefreshUnlocks();
    RefreshPlayerSpinDisplay();
    RefreshShopButtonVisibility();
    if (!attackOrRaidInProgress) targetPlayerDisplay->RefreshTargetPlayer(false);
}

void SlotMachineMiniGameDialog::OnPageInactive() {
    StopAutoSpin();
    spinShop->CloseShop();
}

// ---- The reels

void SlotMachineMiniGameDialog::BuildReelStrip() {
    const GameConfig& config = globalContext->Config();
    std::vector<SlotSymbolViewInfo> strip;
    for (const auto& id : config.root->reelSymbols) {
        if (const SlotSymbolTemplate* symbol = config.slotSymbols.Find(id)) strip.push_back({symbol, {}});
    }
    const MetaGameTemplate* event =
        MetaGameService::GetMetaGameToAddToSlot(*globalContext->player, config, globalContext->serverTime->NowMs());
    const SlotSymbolTemplate* ofEvent =
        event ? config.slotSymbols.Find(protobuf::NameOf(event->slotSymbolType)) : nullptr;
    if (ofEvent) strip.push_back({ofEvent, event->spritesheet.str()});
    if (strip == reelStrip) return;
    reelStrip = std::move(strip);
    for (const auto& reel : slotReels) {
        reel->InitDependencies(*globalContext);
        reel->Init(reelStrip);
    }
}

// No more spins are spent unseen, and a login that ends this one ends its sound.
void SlotMachineMiniGameDialog::OnDisabled() {
    StopAutoSpin();
    spinSound.Stop();
}

// ---- One spin

// Shows the result of a turn whose answer came after the reels had stopped.
static void ShowWithoutReels(GlobalContext& context, const Ref<SlotMachineMiniGameDialog>& page,
                             const RespSpin& response, int bet, const SlotTurn& turn) {
    MainDialog* main = context.rootUI->GetMainDialog();
    for (const CurrencyAmount& won : response.currencies) {
        if (main) main->AddCurrencyShowParticles(won, nullptr);
    }
    if (response.newGameState == GameState::Base) return;
    if (page) page->StopAutoSpin();
    if (!turn.lessonId.empty()) context.coroutineRepository->StartRoutine(SlotTutorialStage::ExplainAnew(&context));
    context.attackRaidService->FightWhenFree(response.newGameState, bet);
}

void SlotMachineMiniGameDialog::Play() {
    if (isSpinning || IsPrizeNext() || globalContext->attackRaidService->IsOpeningFight()) return;
    // If the last spin has no answer yet, the reels turn for it again: the fight of a new one might replace a fight
    // that it has won.
    if (const auto asked = FindAsked(*globalContext, GameRequestType::Spin)) {
        StartLastingRoutine(SpinAndWaitForReponse(paidLast.lock(), asked));
        return;
    }
    if (globalContext->attackRaidService->ResumeWaiting(
            Action::To<&SlotMachineMiniGameDialog::OnStateComplete>(this))) {
        StopAutoSpin();
        return SetControlsInteractable(false);
    }
    BuildReelStrip();  // the server draws by the symbol of the event that runs now
    const auto spin = std::make_shared<Spin>();
    spin->multiplier = betControls->BetAmount();
    const auto credited = [context = globalContext, page = Ref(this), spin](const RespSpin& response,
                                                                            const SlotTurn& turn) {
        if (spin->isDecided) return ShowWithoutReels(*context, page, response, spin->multiplier, turn);
        spin->response = response.Clone();
        spin->prize = HeldBack(*context->playerCurrencyService, response.currencies);
        spin->isWritten = turn.isWritten;
        spin->lesson = SlotTutorialStage::Make(*context, turn.lessonId);
    };
    const auto command = SlotActions::Spin(*globalContext, spin->multiplier, {globalContext.get(), credited});
    if (!command) return OpenShop();
    paidLast = spin;
    StartLastingRoutine(SpinAndWaitForReponse(spin, command));
}

// All that the player sees of a turn, in its order.
Routine SlotMachineMiniGameDialog::SpinAndWaitForReponse(std::shared_ptr<Spin> spin,
                                                         std::shared_ptr<BackEndServiceCommand> command) {
    isSpinning = true;
    const bool isWaitingAgain = std::exchange(spin->isDecided, false);
    spin->symbolViews.clear();
    betControls->SetInteractable(false);
    spinSound = Sounds::Play(reelSpinAudio, {.loop = true});
    for (const auto& reel : slotReels) {
        ++spin->reelsSpinning;
        reel->SpinReel({this, [spin](const SlotReel::SymbolViews& views) {
                            spin->symbolViews.insert(spin->symbolViews.end(), views.begin(), views.end());
                            --spin->reelsSpinning;
                        }});
    }
    co_await Wait{0.5};
    co_await Until([asked = command.get()] { return asked->IsOver(); }, 0, spinTimeout);
    spin->isDecided = true;
    if (spin->response) {
        if (!isWaitingAgain) isLineSlow = false;
        StopReels(*spin);
    } else {
        StopReelsOnLosingPattern();
        const bool isRefused = command->IsOver();
        if (isRefused) StopAutoSpin();  // the spins are back, and one more would be refused, too
        // Or it would look like a turn that has won nothing. On a slow line the wins come all the same: once will do.
        if (isRefused || !std::exchange(isLineSlow, true)) {
            globalContext->rootUI->ShowTopNotification(
                globalContext->localisation->GetTranslation("TimeOut_No_Reponse"));
        }
        globalContext->LogOnLoggly("SlotMachine", "Slot machine did not receive spin response after 5 seconds.");
    }
    while (spin->reelsSpinning > 0) co_await NextFrame{};
    spinSound.Stop(0.1f);
    if (spin->lesson) co_await spin->lesson->ExplainResult();
    co_await HandleSpinResponse(spin);
}

void SlotMachineMiniGameDialog::StopReels(const Spin& spin) {
    const RespSpin& response = *spin.response;
    std::vector<SlotSymbolType> strip;
    for (const SlotSymbolViewInfo& symbol : reelStrip) strip.push_back(symbol.slotSymbolTemplate->slotSymbolType);
    globalContext->analyticsHelper->LogSpin(response, spin.multiplier, spin.isWritten, strip);
    for (size_t i = 0; i < slotReels.size(); ++i) {
        // A reel without a position would never stop.
        const size_t given = std::min(i, response.reelPositions.size() - 1);
        const int position = response.reelPositions.empty() ? 0 : response.reelPositions[given];
        slotReels[i]->StopSpinning(std::clamp(position, 0, std::max(static_cast<int>(reelStrip.size()) - 1, 0)));
    }
}

// Attack, raid, shield: no two alike.
void SlotMachineMiniGameDialog::StopReelsOnLosingPattern() {
    const SlotSymbolType pattern[] = {SlotSymbolType::Attack, SlotSymbolType::Raid, SlotSymbolType::Shield};
    for (size_t i = 0; i < slotReels.size(); ++i) {
        const auto shown = std::find_if(reelStrip.begin(), reelStrip.end(), [&](const SlotSymbolViewInfo& symbol) {
            return symbol.slotSymbolTemplate->slotSymbolType == pattern[i % 3];
        });
        slotReels[i]->StopSpinning(shown == reelStrip.end()
                                       ? static_cast<int>(i % std::max(reelStrip.size(), size_t{1}))
                                       : static_cast<int>(shown - reelStrip.begin()));
    }
}

Object& SlotMachineMiniGameDialog::Reels() const {
    return *slotReels[0]->object->Parent();
}

Routine SlotMachineMiniGameDialog::ExplainFight(std::shared_ptr<Spin> spin) {
    co_await spin->lesson->RunTutorial();
}

Routine SlotMachineMiniGameDialog::HandleSpinResponse(std::shared_ptr<Spin> spin) {
    isSpinning = false;
    betControls->Refresh();
    if (!spin->response) co_return;  // what it wins may still come
    const Shared<const RespSpin> response = spin->response;
    ShowerCoins(*response);
    if (spin->IsFight()) {
        StopAutoSpin();
        SetControlsInteractable(false);  // no second spin before it begins, nor another fight elsewhere
        isFightComing = true;
    }
    const auto& positions = response->reelPositions;
    if (!positions.empty() && std::ranges::count(positions, positions[0]) == std::ssize(positions)) {
        lightAnimator->FlashOnOff(3, Action::To<&LightSequenceAnimator::PlayPingPong>(lightAnimator.get()));
        animator->SetTrigger("CatMove");
    }
    co_await ShowReward(spin);
    OnSpinCompleted();
    Rewards chests{.gachaIds = {response->gainedChests.begin(), response->gainedChests.end()}};
    if (!chests.gachaIds.empty()) co_await UntilRewardsSeen(globalContext, std::move(chests));
    if (spin->IsFight()) co_await ChangeGameState(spin);
}

void SlotMachineMiniGameDialog::ShowerCoins(const RespSpin& response) {
    const SpinRewardSize* size = globalContext->Config().spinRewardSizes.Find(protobuf::NameOf(response.rewardSize));
    if (!size) return;
    if (!size->audioClipName.empty()) AudioService::Instance().PlaySoundEffect(size->audioClipName);
    if (AmountOf(response.currencies, CurrencyType::Standard) < 1) return;
    currencyParticleSystem->rate = static_cast<float>(size->numCurrencyParticles) / currencyParticleSystem->duration;
    currencyParticleSystem->Play();
}

// If all reels show shields, but the prize is something else, the player had no room for more shields.
bool SlotMachineMiniGameDialog::ShowsOnlyShields(const RespSpin& response) const {
    return std::all_of(response.reelPositions.begin(), response.reelPositions.end(), [this](int position) {
        const size_t index = static_cast<size_t>(position);
        return index < reelStrip.size() &&
               reelStrip[index].slotSymbolTemplate->slotSymbolType == SlotSymbolType::Shield;
    });
}

// Everything flies to its balance; the first one tells when the page goes on.
Routine SlotMachineMiniGameDialog::ShowReward(std::shared_ptr<Spin> spin) {
    const CurrencyList& won = spin->response->currencies;
    if (won.empty()) co_return;
    Answer<bool> shown;
    spin->prize.LetGo();
    for (size_t i = 0; i < won.size(); ++i) {
        const Action whenDone = i == 0 ? AssuredAnswer(shown) : Action();
        const bool isShield = won[i].currencyTemplateId == CurrencyHelper::CurrencyTemplateId(CurrencyType::Shields);
        if (i == 0 && !isShield && ShowsOnlyShields(*spin->response)) {
            mainDialog->ShowConvertedShields(won[i], whenDone);
        } else if (won[i].currencyTemplateId == CurrencyHelper::CurrencyTemplateId(CurrencyType::Spins)) {
            mainDialog->AddCurrencyShowParticles(won[i], spinParticleSource.get(), playerSpinsDisplay->object, whenDone,
                                                 true);
        } else if (isShield) {
            mainDialog->PlayShieldAppearanceAnimation(won[i], whenDone);
        } else {
            mainDialog->AddCurrencyShowParticles(won[i], spinParticleSource.get(), nullptr, whenDone);
        }
    }
    co_await shown;
}

void SlotMachineMiniGameDialog::OnSpinCompleted() {
    RefreshShopButtonVisibility();
    globalContext->triggeredTutorialLauncher->NextStage(TutorialTriggerSources::SlotSpinCompleted);
}

// ---- From the reels to a fight, and back

void SlotMachineMiniGameDialog::SetControlsInteractable(bool interactable) {
    for (CustomButton* control :
         {static_cast<CustomButton*>(playButton.get()), miniShopButton.get(), tipsButton.get()}) {
        control->SetInteractable(interactable);
    }
    betControls->SetInteractable(interactable);
}

Routine SlotMachineMiniGameDialog::ChangeGameState(std::shared_ptr<Spin> spin) {
    attackOrRaidInProgress = isFightComing = true;
    SetControlsInteractable(false);
    while (globalContext->rootUI->IsPopupOpen()) co_await NextFrame{};  // the fight would close it
    const GameState newState = spin->response->newGameState;
    gameStateText->SetText(globalContext->localisation->GetGameStateName(newState));
    if (spin->lesson) StartLastingRoutine(ExplainFight(spin));
    animator->SetTrigger("GameModeChange");
    for (const auto& view : spin->symbolViews) {
        if (view) view->PlayPulseAnimation();
    }
    co_await Wait{1.2};
    while (globalContext->rootUI->IsPopupOpen()) co_await NextFrame{};
    // A page that was asked for while the reels turned comes after the fight, not beneath it.
    const Action complete(this, [this, next = mainDialog->navigationBar().TakeAwaited()] {
        OnStateComplete();
        if (next != MainDialogPageType::None) mainDialog->SetPage(next);
    });
    globalContext->attackRaidService->ChangeGameStateWithMultiplier(newState, spin->multiplier, complete,
                                                                    targetPlayerDisplay.get());
    constexpr double kLongest = 1;  // until it is open, nothing else begins
    const auto isCovered = [this] { return !globalContext->rootUI->IsMainDialogTop(); };
    co_await Until(std::ref(isCovered), 0, kLongest);
    isFightComing = false;
}

void SlotMachineMiniGameDialog::OnStateComplete() {
    SetControlsInteractable(true);
    targetPlayerDisplay->SetPlayerIconVisiblity(true);
    OnSpinCompleted();
    mainDialog->SetPage(MainDialogPageType::SlotMachine, Assured({this, [this] { attackOrRaidInProgress = false; }}));
}
