#include "game/slot/SlotMachineTipsPopup.h"

#include "app/LocalisationRepository.h"
#include "codec/Codec.h"
#include "engine/ui/Widgets.h"
#include "schema/config.h"
#include "schema/currency.h"
#include "schema/model_types.h"
#include "schema/slot.h"
#include "ui/UIService.h"

UI_TEMPLATE(SlotMachineTipsResult, title, slotImages)
UI_TEMPLATE(SlotMachineTipsPopup, resultTemplate, resultTipParent, autoSpinTip, betTip)

namespace {

std::string NameOfReward(const GlobalContext& context, const ResultWeighting& result) {
    if (result.newPlayerGameState != GameState::Base) {
        return context.localisation->GetGameStateName(result.newPlayerGameState);
    }
    std::string key = result.id + "z";
    std::erase(key, '-');
    const int land = context.LandNumber();
    const CurrencyAmount* reward =
        result.reward ? result.reward.get() : context.Config().GetRewardKeyCurrencyAmount(key, land);
    return reward ? context.localisation->GetCurrencyName(reward->currencyTemplateId, reward->amount) : "";
}

int64_t SymbolsOf(const ResultWeighting& result) {
    int64_t count = 0;
    for (const SymbolsRequiredInfo& required : result.symbolsRequired) count += required.amount;
    return count;
}

}  // namespace

void SlotMachineTipsResult::ShowSlotResult(GlobalContext& context, const ResultWeighting& result) {
    title->SetText(NameOfReward(context, result));
    size_t next = 0;
    for (const SymbolsRequiredInfo& required : result.symbolsRequired) {
        const SlotSymbolTemplate* symbol = context.Config().slotSymbols.Find(protobuf::NameOf(required.symbolType));
        for (int i = 0; symbol && i < required.amount && next < slotImages.size(); ++i) {
            context.uiService->SetSpriteImage("SlotMachine", symbol->spriteName, *slotImages[next++]);
        }
    }
}

void SlotMachineTipsPopup::Init() {
    const InitPlayerConfig& unlocks = *globalContext->Config().root->newPlayerConfig;
    autoSpinTip->SetActive(globalContext->LandNumber() >= unlocks.levelThatAutoSpinUnlocks);
    betTip->SetActive(globalContext->LandNumber() >= unlocks.levelThatBetMultiplierUnlocks);
    for (const ResultWeighting& result : globalContext->Config().slotWeightings) {
        if (SymbolsOf(result) < 3) continue;
        resultTemplate.Instantiate(resultTipParent.get())->ShowSlotResult(*globalContext, result);
    }
}
