#include "game/slot/SlotMachineMiniGameDialog.h"

#include "engine/device/Device.h"
#include "engine/ui/Button.h"
#include "engine/ui/Slider.h"
#include "game/slot/SlotCommands.h"
#include "game/slot/SlotMachineTipsPopup.h"
#include "model/CurrencyHelper.h"
#include "model/PlayerCurrencyService.h"
#include "net/GameRpcService.h"
#include "schema/config.h"
#include "schema/slot.h"
#include "ui/MainDialog.h"

UI_TEMPLATE(SlotMachineMiniGameDialog, slotReels, playButton, tipsButton, playerSpinsText, playerSpinsDisplay,
            spinParticleSource, reelSpinAudio)

struct SlotMachineMiniGameDialog::Spin {
    std::shared_ptr<SpinCommand> command;  // kept until its rewards are credited
    Shared<RespSpin> response;
    int reelsSpinning = 0;
};

void SlotMachineMiniGameDialog::InitPage() {
    const GameConfig& config = globalContext->Config();
    for (const auto& id : config.root->reelSymbols) {
        if (const SlotSymbolTemplate* symbol = config.slotSymbols.Find(id)) reelStrip.push_back({symbol, {}});
    }
    for (const auto& reel : slotReels) {
        reel->InitDependencies(*globalContext);
        reel->Init(reelStrip);
    }
    playButton->SetAction<&SlotMachineMiniGameDialog::Play>(this);
    tipsButton->SetAction<&SlotMachineMiniGameDialog::OpenTipsPopup>(this);
    RefreshPlayerSpinDisplay();
}

void SlotMachineMiniGameDialog::OpenTipsPopup() {
    auto* popup =
        globalContext->rootUI->ShowPopupImmediate<SlotMachineTipsPopup>("UI/MetaGame/SlotMachine/SlotMachineTips");
    if (popup) popup->Init();
}

void SlotMachineMiniGameDialog::PlayerCurrencyChanged(CurrencyType) {
    RefreshPlayerSpinDisplay();
}

void SlotMachineMiniGameDialog::RefreshPlayerSpinDisplay() {
    const int64_t spins = globalContext->playerCurrencyService->GetTotalAvailableCurrencyAmount(
        *globalContext->player->coreInfo, CurrencyType::Spins);
    playerSpinsText->SetText(CurrencyHelper::FormatCurrencyAmount(spins));
    playerSpinsDisplay->SetValueSilently(static_cast<float>(spins));
}

void SlotMachineMiniGameDialog::Play() {
    if (isSpinning) return;
    constexpr int betAmount = 1;
    const ConsumeCurrencyResult paid = globalContext->playerCurrencyService->ConsumeCurrency(
        *globalContext->player->coreInfo, CurrencyType::Spins, betAmount);
    if (paid.status != ConsumeCurrencyStatus::Success) return;
    mainDialog->RefreshCurrency(CurrencyType::Spins);
    RefreshPlayerSpinDisplay();
    StartRoutine(SpinAndWaitForReponse(betAmount));
    spinSound = Sounds::Play(reelSpinAudio, {.loop = true});
}

Routine SlotMachineMiniGameDialog::SpinAndWaitForReponse(int numOfSpins) {
    isSpinning = true;
    const auto spin = std::make_shared<Spin>();
    for (const auto& reel : slotReels) {
        ++spin->reelsSpinning;
        reel->SpinReel({this, [this, spin](const SlotReel::SymbolViews&) { OnReelStopped(spin); }});
    }
    spin->command = std::make_shared<SpinCommand>();
    spin->command->request.numOfSpins = numOfSpins;
    globalContext->gameRpcService->ExecuteCmd(spin->command);

    co_await Wait{0.5};
    spin->response = co_await spin->command->Reply(spinTimeout);
    if (spin->response) {
        StopReels(*spin->response);
    } else {
        StopReelsOnLosingPattern();
        Log::Write(Log::Warning, "Slot machine did not receive spin response after 5 seconds.");
    }
}

void SlotMachineMiniGameDialog::StopReels(const RespSpin& response) {
    for (size_t i = 0; i < slotReels.size(); ++i) {
        // A reel without a position would never stop.
        const size_t given = std::min(i, response.reelPositions.size() - 1);
        const int position = response.reelPositions.empty() ? 0 : response.reelPositions[given];
        slotReels[i]->StopSpinning(std::clamp(position, 0, static_cast<int>(reelStrip.size()) - 1));
    }
}

// Attack, raid, shield: no two alike.
void SlotMachineMiniGameDialog::StopReelsOnLosingPattern() {
    const SlotSymbolType pattern[] = {SlotSymbolType::Attack, SlotSymbolType::Raid, SlotSymbolType::Shield};
    for (size_t i = 0; i < slotReels.size(); ++i) {
        const auto shown = std::find_if(reelStrip.begin(), reelStrip.end(), [&](const SlotSymbolViewInfo& symbol) {
            return symbol.slotSymbolTemplate->slotSymbolType == pattern[i % 3];
        });
        slotReels[i]->StopSpinning(shown == reelStrip.end() ? static_cast<int>(i % reelStrip.size())
                                                            : static_cast<int>(shown - reelStrip.begin()));
    }
}

void SlotMachineMiniGameDialog::OnReelStopped(const std::shared_ptr<Spin>& spin) {
    if (--spin->reelsSpinning == 0) HandleSpinResponse(*spin);
}

void SlotMachineMiniGameDialog::HandleSpinResponse(const Spin& spin) {
    isSpinning = false;
    spinSound.Stop(0.1f);
    if (!spin.response) return RefreshPlayerSpinDisplay();
    const GameConfig& config = globalContext->Config();
    if (const SpinRewardSize* size = config.spinRewardSizes.Find(protobuf::NameOf(spin.response->rewardSize))) {
        Sounds::Play(Sounds::Find(size->audioClipName));
    }
    globalContext->playerCurrencyService->TopUpCurrency(*globalContext->player->coreInfo, spin.response->currencies);
    spin.command->Credited();
    for (const CurrencyAmount& reward : std::as_const(spin.response->currencies)) {
        mainDialog->AddCurrencyShowParticles(reward, spinParticleSource.get());
    }
    RefreshPlayerSpinDisplay();
}
