// The main screen's balances, and how rewards come to them.
#include "app/ServerTime.h"
#include "codec/Codec.h"
#include "engine/ui/Widgets.h"
#include "model/CurrencyHelper.h"
#include "model/GameLogicHandler.h"
#include "model/PlayerCurrencyService.h"
#include "model/PlayerService.h"
#include "schema/ads.h"
#include "schema/config.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"
#include "ui/currency/CurrencyDisplay.h"
#include "ui/currency/ParticleCurrencyAnimator.h"
#include "ui/rewards/RewardDialog.h"
#include "ui/widgets/displays/ImageFillSlider.h"
#include "ui/widgets/displays/TimeDisplays.h"

UI_TEMPLATE(CurrencyDisplayType, currencyType, currencyDisplay)

namespace {
const ShowCurrencyOptions kAnimated{.iconPrefix = "inventory_", .showSingleAmount = true, .showAnimation = true};

Shared<CurrencyAmount> Amount(CurrencyType type, int64_t amount) {
    auto made = protobuf::Make<CurrencyAmount>();
    made->currencyTemplateId = CurrencyHelper::CurrencyTemplateId(type);
    made->amount = amount;
    return made;
}
}  // namespace

// ---- The bar

void MainDialog::InitCurrencies() {
    for (const auto& entry : currencyDisplayList) {
        CurrencyDisplay& display = *entry->currencyDisplay;
        display.InitDependencies(*globalContext);
        const auto type = protobuf::Parse<CurrencyType>(entry->currencyType);
        if (!type) throw std::runtime_error("the main screen shows an unknown currency: " + entry->currencyType);
        currencyDisplays[*type] = &display;
        display.AddListenerOnButton({this, [this, type] { GoToShop(*type); }});
    }
}
CurrencyDisplay* MainDialog::GetCurrencyDisplay(CurrencyType type) const {
    const auto found = currencyDisplays.find(type);
    return found == currencyDisplays.end() ? nullptr : found->second.get();
}
Object& MainDialog::GetShieldAnimTarget() const {
    return *shieldCounter->object;
}

void MainDialog::UpdateDisplayedCurrencyTypes(const MainDialogPage& activePage) {
    const ShownCurrencies& shown = activePage.CurrencyTypesToShow();
    for (const auto& entry : currencyDisplayList) {
        const auto type = protobuf::Parse<CurrencyType>(entry->currencyType);
        entry->object->SetActive(shown.Contains(*type));
    }
    shieldDisplayRoot->SetActive(shown.Contains(CurrencyType::Shields));
}
void MainDialog::SetCurrencyVisibility(bool visible) {
    currencyBar->object->SetActive(visible);
    if (visible) RefreshAllCurrencies();
}

void MainDialog::ShowBalance(CurrencyType type, CurrencyDisplay& display, bool showAnimation) {
    ShowCurrencyOptions options = kAnimated;
    options.showAnimation = showAnimation;
    PlayerCoreTO& core = *globalContext->player->coreInfo;
    display.ShowCurrency(*globalContext->playerCurrencyService->GetCurrencyIncludingPending(core, type), options);
}

void MainDialog::ShowShields() {
    PlayerCoreTO& core = *globalContext->player->coreInfo;
    shieldCounter->SetValue(static_cast<int>(
        globalContext->playerCurrencyService->GetTotalAvailableCurrencyAmount(core, CurrencyType::Shields)));
}

void MainDialog::RefreshAllCurrencies(bool showAnimation) {
    if (!isInitialized) return;
    for (const auto& [type, display] : currencyDisplays) ShowBalance(type, *display, showAnimation);
    ShowShields();
    RefreshNotifications();
}

void MainDialog::RefreshCurrency(CurrencyType type) {
    globalContext->rootUI->NotifyDialogsOfCurrencyChange(type);
    if (type == CurrencyType::Shields) {
        ShowShields();
    } else if (CurrencyDisplay* display = GetCurrencyDisplay(type)) {
        ShowBalance(type, *display, true);
    }
    RefreshNotifications();
}

void MainDialog::AddCurrency(CurrencyType type, int64_t amountToAdd, Object* particleSource) {
    if (particleSource) {
        return AddCurrencyShowParticles(*Amount(type, amountToAdd), particleSource);
    }
    if (type == CurrencyType::Shields) {
        shieldCounter->SetValue(shieldCounter->Value() + static_cast<int>(amountToAdd));
    } else if (CurrencyDisplay* display = GetCurrencyDisplay(type)) {
        PlayerCoreTO& core = *globalContext->player->coreInfo;
        const auto balance = globalContext->playerCurrencyService->GetCurrencyIncludingPending(core, type);
        display->ShowCurrency(*Amount(type, std::min(display->Value() + amountToAdd, balance->amount)), kAnimated);
    }
    RefreshNotifications();
}

// ---- Particles

// What is not in the bar now joins the coins.
Object* MainDialog::ParticleTarget(CurrencyType type) const {
    if (type == CurrencyType::Shields) return shieldCounter->object;
    for (const CurrencyType shown : {type, CurrencyType::Standard}) {
        CurrencyDisplay* display = GetCurrencyDisplay(shown);
        if (display && display->object->IsActiveInTree()) return &display->Icon();
    }
    return nullptr;
}

void MainDialog::ShowCurrencyChangeAnimation(const CurrencyAmount& currency, Action onParticlesReachedTarget,
                                             Object* particleSource, Object* particleTarget,
                                             bool forceShowRewardDialog) {
    const CurrencyTemplate* known = globalContext->Config().currencies.Find(currency.currencyTemplateId);
    Object* target = particleTarget || !known ? particleTarget : ParticleTarget(known->currencyType);
    if (currency.amount <= 0 || !known || !target) return onParticlesReachedTarget();
    const int particles = static_cast<int>(std::min<int64_t>(currency.amount + 1, MaxParticlesToDisplay));
    Object* source = particleSource ? particleSource : object;
    const bool fly = globalContext->particleCurrencyAnimator->AddCurrency(source, *target, known->currencyType,
                                                                          particles, onParticlesReachedTarget);
    RootUI& rootUI = *globalContext->rootUI;
    const bool showsRewards = rootUI.IsDialogOpen("RewardDialog") || rootUI.IsDialogOpen("MetaGameRewardDialog");
    if (forceShowRewardDialog || !showsRewards) {
        if (auto* dialog = rootUI.ShowDialogByDefault<RewardDialog>("UI/RewardDialogs/RewardDialog")) {
            dialog->InitShowAmountCurrencyGainedOnly(currency, {});
        }
    }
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
