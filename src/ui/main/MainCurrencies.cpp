// The main screen's balances, and how rewards come to them.
#include "app/ServerTime.h"
#include "engine/core/Assured.h"
#include "engine/device/Log.h"
#include "engine/motion/SimpleAnimation.h"
#include "engine/sound/Sounds.h"
#include "engine/ui/Animator.h"
#include "model/Days.h"
#include "model/MetaGameService.h"
#include "model/PlayerCurrencyService.h"
#include "model/PlayerService.h"
#include "net/Enact.h"
#include "schema/ads.h"
#include "schema/config.h"
#include "schema/currency_types.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"
#include "ui/currency/CurrencyDisplay.h"
#include "ui/currency/HeldBack.h"
#include "ui/currency/ParticleCurrencyAnimator.h"
#include "ui/currency/PassingBalances.h"
#include "ui/main/EventLists.h"
#include "ui/main/GameLogicHandler.h"
#include "ui/main/MainMenu.h"
#include "ui/main/NavigationBar.h"
#include "ui/main/PeaceShieldStatusUI.h"
#include "ui/rewards/RewardDialog.h"
#include "ui/widgets/displays/ImageFillSlider.h"
#include "ui/widgets/displays/TimeDisplays.h"

// ---- The bar

void MainDialog::InitCurrencies() {
    currencyDisplays.Init(*globalContext, currencyDisplayList);
    globalContext->rootUI->passingBalances().Init();
    currencyDisplays.AddListener(Callback<CurrencyType>::To<&MainDialog::GoToShop>(this));
    currencyAnimator->SetBool("visible", true);
    m_PeaceShieldDisplay->Init(*globalContext);
}
// The board and the shop have no counter of shields: there they join the land that they protect.
Object& MainDialog::GetShieldAnimTarget() const {
    if (shieldCounter->object->IsActiveInTree()) return *shieldCounter->object;
    return *m_NavigationBar->GetButtonByType(MainDialogPageType::Land)->object;
}

void MainDialog::UpdateDisplayedCurrencyTypes(const MainDialogPage& activePage) {
    const ShownCurrencies& shown = activePage.CurrencyTypesToShow();
    for (const auto& entry : currencyDisplayList) entry->object->SetActive(shown.Contains(entry->Type()));
    shieldDisplayRoot->SetActive(shown.Contains(CurrencyType::Shields));
    // The peace shield's time may have run out while it was hidden.
    if (shieldDisplayRoot->IsActive()) m_PeaceShieldDisplay->Refresh();
}

// ---- Balances that have changed

// After all else in the frame: whoever credits and whoever holds back may come in any order.
void MainDialog::OnLateFrame(float) {
    if (!isInitialized) return;
    const bool hasChanged = WatchBalances();
    m_MetaGameManager->ClaimReachedLevels();  // a level may cost just what is won, and held back, in this frame
    m_MetaGameManager->ShowGains(hasChanged);
    areBalancesSeen = true;
    for (const auto& visitor : globalContext->rootUI->passingBalances().All()) {
        if (!visitor->object->IsActive() || IsBarCovered()) continue;
        visitor->object->SetActive(false);  // the bar is seen again, and takes over what flies there
        Object* target = ParticleTarget(visitor->Type());
        if (target) globalContext->particleCurrencyAnimator->Redirect(visitor->Display().Icon(), *target);
    }
}

bool MainDialog::WatchBalances() {
    const PlayerCoreTO& core = *globalContext->Player().coreInfo;
    const PlayerCurrencyService& balances = *globalContext->playerCurrencyService;
    for (const CurrencyAmount& owned : core.currencies) {
        const std::string_view id = owned.currencyTemplateId;
        if (seenBalances.find(id) == seenBalances.end()) seenBalances.emplace(id, SeenBalance());
    }
    std::vector<CurrencyType> changed;
    for (auto& [id, seen] : seenBalances) {
        const SeenBalance now{AmountOf(core, id), balances.GetShownAmount(core, id), balances.GetHeldAmount(id)};
        const SeenBalance before = std::exchange(seen, now);
        if (now.shown == before.shown) continue;
        const bool isHeldLate = now.owned == before.owned && now.held > before.held;
        if (areBalancesSeen && now.shown < before.shown && isHeldLate) {
            Log::Write(Log::Error, id + " was shown before it was held back");
        }
        const CurrencyTemplate* currency = globalContext->Config().GetCurrencyById(id);
        if (currency) changed.push_back(currency->currencyType);
    }
    for (const CurrencyType type : changed) ShowBalance(type);
    if (!changed.empty()) RefreshNotifications();
    return !changed.empty();
}

void MainDialog::ShowBalance(CurrencyType type) {
    if (type == CurrencyType::Shields) {
        ShowShields();
    } else if (type == CurrencyType::PeaceShield) {
        m_PeaceShieldDisplay->ShowAmount();
    } else {
        const CurrencyDisplay* display = GetCurrencyDisplay(type);
        const int64_t before = display ? display->Value() : 0;
        currencyDisplays.Refresh(type);
        globalContext->rootUI->passingBalances().Refresh(type);
        const bool isSeen = areBalancesSeen && globalContext->rootUI->IsMainDialogTop();
        if (type == CurrencyType::Stars && display && display->Value() > before && isSeen) {
            Sounds::Play(Sounds::Find("star_arrive"));
        }
    }
    m_MainMenu->PlayerCurrencyChanged(type);
    globalContext->rootUI->NotifyDialogsOfCurrencyChange(type);
    if (auto* page = dynamic_cast<ICurrencyChangeListener*>(GetCurrentPage())) page->PlayerCurrencyChanged(type);
}
void MainDialog::SetCurrencyVisibility(bool visible) {
    currencyAnimator->SetBool("visible", visible);
}

void MainDialog::ShowShields() {
    const PlayerCoreTO& core = *globalContext->player->coreInfo;
    const int before = shieldCounter->Value();
    shieldCounter->SetValue(
        static_cast<int>(globalContext->playerCurrencyService->GetShownAmount(core, CurrencyType::Shields)));
    if (isInitialized && shieldCounter->Value() > before) shieldCounterAnimation->Play("Adding");
}

// ---- Particles

bool MainDialog::IsBarCovered() const {
    return !globalContext->rootUI->IsTopDialog(GetDialogID(),
                                               [](const UIDialog& dialog) { return dialog.LeavesBalances(); });
}

// Spins belong to the slot machine's button, energy to the board's. What else is not in the bar now joins the coins.
Object* MainDialog::ParticleTarget(CurrencyType type) const {
    Object* passing = IsBarCovered() ? globalContext->rootUI->passingBalances().Appear(type) : nullptr;
    if (passing) return passing;
    if (type == CurrencyType::Shields) return &GetShieldAnimTarget();
    Object& peaceShields = m_PeaceShieldDisplay->ActivateShieldButton();
    if (type == CurrencyType::PeaceShield && peaceShields.IsActiveInTree()) return &peaceShields;
    CurrencyDisplay* display = GetCurrencyDisplay(type);
    if (display && display->object->IsActiveInTree()) return &display->Icon();
    if (type == CurrencyType::Spins) return m_NavigationBar->GetButtonByType(MainDialogPageType::SlotMachine)->object;
    if (type == CurrencyType::Energy) return m_NavigationBar->GetButtonByType(MainDialogPageType::Merge)->object;
    CurrencyDisplay* coins = GetCurrencyDisplay(CurrencyType::Standard);
    return coins ? &coins->Icon() : nullptr;
}

HeldBack MainDialog::AddCurrencyShowParticles(const CurrencyAmount& currency, Object* particleSource,
                                              Object* particleTarget, Action onParticlesReachedTarget,
                                              bool forceShowRewardDialog) {
    const CurrencyTemplate* known = globalContext->Config().currencies.Find(currency.currencyTemplateId);
    if (currency.amount <= 0 || !known) {
        onParticlesReachedTarget();
        return {};
    }
    const HeldBack flying(*globalContext->playerCurrencyService, currency);
    const Action arrived(this, [flying, onParticlesReachedTarget] {
        flying.LetGo();
        onParticlesReachedTarget();
    });
    Object* source = particleSource ? particleSource : object;
    const bool isToken =
        !particleTarget && MetaGameService::IsCurrencyMetaGameCurrency(ListOf(currency), globalContext->Config());
    if (isToken) m_MetaGameManager->TokensComeFrom(*source);
    const int particles = static_cast<int>(std::min<int64_t>(currency.amount + 1, MaxParticlesToDisplay));
    const auto throwThem = [this, type = known->currencyType, from = Ref(source), to = Ref(particleTarget), particles,
                            arrived] {
        Object* target = to ? to.get() : ParticleTarget(type);
        ParticleCurrencyAnimator& clouds = *globalContext->particleCurrencyAnimator;
        if (!target || !clouds.AddCurrency(from.get(), *target, type, particles, arrived)) arrived();
    };
    const Action fly = isToken ? arrived : Assured({this, throwThem});
    RootUI& rootUI = *globalContext->rootUI;
    const bool showsRewards = rootUI.IsDialogOpen("RewardDialog") || rootUI.IsDialogOpen("MetaGameRewardDialog");
    if (forceShowRewardDialog || !showsRewards) {
        // On long phones the middle is above the reels, where the next opponent's coins are.
        Object* reels = currentPageType == MainDialogPageType::SlotMachine ? particleSource : nullptr;
        const Action withNumber = isToken ? Action() : fly;
        rootUI.Open<RewardDialog>(AmountAlone{.currency = currency, .whenShown = withNumber, .source = reels});
        if (!isToken) return flying;
    }
    fly();
    return flying;
}

// ---- Energy comes by itself, up to a limit

static int64_t NextFreeEnergy(const GlobalContext& context) {
    return PlayerService::GetNextFreeEnergyTime(*context.player->gameData, context.Config());
}

void MainDialog::InitFreeEnergyTimer() {
    freeEnergyTimer->Init(NextFreeEnergy(*globalContext), *globalContext);
    if (NextFreeEnergy(*globalContext) < globalContext->serverTime->NowMs()) TakeFreeEnergy();
}
void MainDialog::TakeFreeEnergy() {
    globalContext->gameLogicHandler->AddFreeEnergy();
    ResetFreeEnergyTimer();
}
void MainDialog::ResetFreeEnergyTimer() {
    freeEnergyTimer->ResetEndTime(NextFreeEnergy(*globalContext));
}
void MainDialog::ShowFreeEnergyTimer() {
    const auto isMissing = [this] {
        PlayerCoreTO& core = *globalContext->player->coreInfo;
        return globalContext->playerCurrencyService->GetTotalAvailableCurrencyAmount(core, CurrencyType::Energy) <
               globalContext->Config().root->freeEnergiesConfig->maxFreeEnergies;
    };
    if (isMissing() && IsFreeDue(CurrencyType::Energy, PlayersRecord(*globalContext))) TakeFreeEnergy();
    freeEnergyTimerObj->SetActive(isMissing());
}
