// The main screen's balances, and how rewards come to them.
#include "app/ServerTime.h"
#include "engine/motion/SimpleAnimation.h"
#include "engine/ui/Animator.h"
#include "model/CurrencyHelper.h"
#include "model/GameLogicHandler.h"
#include "model/MetaGameService.h"
#include "model/PlayerCurrencyService.h"
#include "model/PlayerService.h"
#include "schema/ads.h"
#include "schema/config.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"
#include "ui/currency/CurrencyDisplay.h"
#include "ui/currency/ParticleCurrencyAnimator.h"
#include "ui/main/MetaGameManager.h"
#include "ui/main/NavigationBar.h"
#include "ui/main/PeaceShieldStatusUI.h"
#include "ui/rewards/RewardDialog.h"
#include "ui/widgets/displays/ImageFillSlider.h"
#include "ui/widgets/displays/TimeDisplays.h"

namespace {
Shared<CurrencyAmount> Amount(CurrencyType type, int64_t amount) {
    return protobuf::Make<CurrencyAmount>(CurrencyHelper::CurrencyTemplateId(type), amount);
}
}  // namespace

// ---- The bar

void MainDialog::InitCurrencies() {
    currencyDisplays.Init(*globalContext, currencyDisplayList);
    currencyDisplays.AddListener(Callback<CurrencyType>::To<&MainDialog::GoToShop>(this));
    currencyAnimator->SetBool("visible", true);
    m_PeaceShieldDisplay->Init(*globalContext);
}
Object& MainDialog::GetShieldAnimTarget() const {
    return *shieldCounter->object;
}

void MainDialog::UpdateDisplayedCurrencyTypes(const MainDialogPage& activePage) {
    const ShownCurrencies& shown = activePage.CurrencyTypesToShow();
    for (const auto& entry : currencyDisplayList) entry->object->SetActive(shown.Contains(entry->Type()));
    shieldDisplayRoot->SetActive(shown.Contains(CurrencyType::Shields));
    if (shieldDisplayRoot->IsActive()) m_PeaceShieldDisplay->Refresh();  // its time may have run out out of sight
}
void MainDialog::SetCurrencyVisibility(bool visible) {
    currencyAnimator->SetBool("visible", visible);
    if (visible) RefreshAllCurrencies();
}

void MainDialog::ShowShields() {
    PlayerCoreTO& core = *globalContext->player->coreInfo;
    const int before = shieldCounter->Value();
    shieldCounter->SetValue(static_cast<int>(
        globalContext->playerCurrencyService->GetTotalAvailableCurrencyAmount(core, CurrencyType::Shields)));
    if (isInitialized && shieldCounter->Value() > before) shieldCounterAnimation->Play("Adding");
}

void MainDialog::RefreshAllCurrencies(bool showAnimation) {
    if (!isInitialized) return;
    currencyDisplays.RefreshAll(showAnimation);
    ShowShields();
    m_PeaceShieldDisplay->Refresh();
    RefreshNotifications();
    m_MetaGameManager->RefreshMetaGameProgressUI();
}

void MainDialog::RefreshCurrency(CurrencyType type) {
    globalContext->rootUI->NotifyDialogsOfCurrencyChange(type);
    if (auto* page = dynamic_cast<ICurrencyChangeListener*>(GetCurrentPage())) page->PlayerCurrencyChanged(type);
    if (type == CurrencyType::Shields) {
        ShowShields();
    } else if (type == CurrencyType::PeaceShield) {
        m_PeaceShieldDisplay->Refresh();
    } else {
        currencyDisplays.RefreshCurrency(type);
    }
    RefreshNotifications();
}

void MainDialog::AddCurrency(CurrencyType type, int64_t amountToAdd, Object* particleSource) {
    if (particleSource) {
        return AddCurrencyShowParticles(*Amount(type, amountToAdd), particleSource);
    }
    if (type == CurrencyType::Shields) {
        shieldCounter->SetValue(shieldCounter->Value() + static_cast<int>(amountToAdd));
    } else if (type == CurrencyType::PeaceShield) {
        m_PeaceShieldDisplay->Refresh();
    } else {
        currencyDisplays.AddCurrency(type, amountToAdd);
    }
    RefreshNotifications();
}

// ---- Particles

// Spins belong to the slot machine's button. What else is not in the bar now joins the coins.
Object* MainDialog::ParticleTarget(CurrencyType type) const {
    if (type == CurrencyType::Shields) return shieldCounter->object;
    Object& peaceShields = m_PeaceShieldDisplay->ActivateShieldButton();
    if (type == CurrencyType::PeaceShield && peaceShields.IsActiveInTree()) return &peaceShields;
    CurrencyDisplay* display = GetCurrencyDisplay(type);
    if (display && display->object->IsActiveInTree()) return &display->Icon();
    if (type == CurrencyType::Spins) return m_NavigationBar->GetButtonByType(MainDialogPageType::SlotMachine)->object;
    CurrencyDisplay* coins = GetCurrencyDisplay(CurrencyType::Standard);
    return coins ? &coins->Icon() : nullptr;
}

void MainDialog::ShowCurrencyChangeAnimation(const CurrencyAmount& currency, Action onParticlesReachedTarget,
                                             Object* particleSource, Object* particleTarget,
                                             bool forceShowRewardDialog) {
    const CurrencyTemplate* known = globalContext->Config().currencies.Find(currency.currencyTemplateId);
    Object* target = particleTarget || !known ? particleTarget : ParticleTarget(known->currencyType);
    if (currency.amount <= 0 || !known || !target) return onParticlesReachedTarget();
    const int particles = static_cast<int>(std::min<int64_t>(currency.amount + 1, MaxParticlesToDisplay));
    Object* source = particleSource ? particleSource : object;
    CurrencyList gained;
    gained.Add(currency.Clone());
    bool fly = false;
    if (!particleTarget && MetaGameService::IsCurrencyMetaGameCurrency(gained, globalContext->Config())) {
        m_MetaGameManager->UpdateAndAwardCurrencies(*source);
    } else {
        fly = globalContext->particleCurrencyAnimator->AddCurrency(source, *target, known->currencyType, particles,
                                                                   onParticlesReachedTarget);
    }
    RootUI& rootUI = *globalContext->rootUI;
    const bool showsRewards = rootUI.IsDialogOpen("RewardDialog") || rootUI.IsDialogOpen("MetaGameRewardDialog");
    if (forceShowRewardDialog || !showsRewards) rootUI.Open<RewardDialog>(AmountAlone{.currency = currency});
    if (!fly) onParticlesReachedTarget();
}

void MainDialog::AddCurrencyShowParticles(const CurrencyAmount& currency, Object* particleSource,
                                          Object* particleTarget, Action onParticlesReachedTarget,
                                          bool forceShowRewardDialog) {
    const CurrencyTemplate* known = globalContext->Config().currencies.Find(currency.currencyTemplateId);
    if (!known) return onParticlesReachedTarget();
    const Action arrived(this, [this, type = known->currencyType, amount = currency.amount, onParticlesReachedTarget] {
        AddCurrency(type, amount);
        onParticlesReachedTarget();
    });
    ShowCurrencyChangeAnimation(currency, arrived, particleSource, particleTarget, forceShowRewardDialog);
}

void MainDialog::RefreshCurrencyShowParticles(CurrencyType type, Object* particleSource) {
    const CurrencyDisplay* display = GetCurrencyDisplay(type);
    PlayerCoreTO& core = *globalContext->player->coreInfo;
    const int64_t balance = globalContext->playerCurrencyService->GetCurrencyIncludingPending(core, type)->amount;
    const auto missing = Amount(type, balance - (display ? display->Value() : 0));
    ShowCurrencyChangeAnimation(*missing, {this, [this, type] { RefreshCurrency(type); }}, particleSource);
}

// ---- Energy comes by itself, up to a limit

void MainDialog::InitFreeEnergyTimer() {
    freeEnergyTimer->Init(
        PlayerService::GetNextFreeEnergyTime(*globalContext->player->gameData, globalContext->Config()),
        *globalContext);
    freeEnergyTimer->SetEndTimeFormatText({});
    freeEnergyTimer->SetTimeEndedString({});
    GameLogicHandler& rules = *globalContext->gameLogicHandler;
    freeEnergyTimer->onTimeEnded.Set({this, [&rules] { rules.AddFreeEnergy(); }});
    const int64_t next =
        PlayerService::GetNextFreeEnergyTime(*globalContext->player->gameData, globalContext->Config());
    if (next < globalContext->serverTime->NowMs()) rules.AddFreeEnergy();
}
void MainDialog::ResetFreeEnergyTimer() {
    freeEnergyTimer->ResetEndTime(
        PlayerService::GetNextFreeEnergyTime(*globalContext->player->gameData, globalContext->Config()));
}
void MainDialog::ShowFreeEnergyTimer() {
    PlayerCoreTO& core = *globalContext->player->coreInfo;
    const int64_t energy =
        globalContext->playerCurrencyService->GetTotalAvailableCurrencyAmount(core, CurrencyType::Energy);
    freeEnergyTimerObj->SetActive(energy < globalContext->Config().root->freeEnergiesConfig->maxFreeEnergies);
}
