#include "schema/slot.h"
#include "../Checks.h"
#include "config/GameConfigConstants.h"
#include "schema/ads.h"
#include "schema/config_types.h"
#include "schema/events.h"
#include "schema/model_types.h"

CONFIG_CHECK(SlotSymbols) {
    std::vector<SlotSymbolType> onReels;
    for (const auto& id : root.reelSymbols) {
        if (const SlotSymbolTemplate* symbol = config.slotSymbols.Find(id)) onReels.push_back(symbol->slotSymbolType);
    }
    AtRoot("reelSymbols");
    Need(onReels.size() >= 3, "needs three symbols or more");
    for (const auto type : {SlotSymbolType::Attack, SlotSymbolType::Raid, SlotSymbolType::Shield}) {
        Need(std::find(onReels.begin(), onReels.end(), type) != onReels.end(),
             "needs " + protobuf::NameOf(type) + ": a spin that wins nothing shows it");
    }
    At("slotSymbols", "all");
    for (const char* fight : {"Attack", "DoubleAttack", "Raid"}) {
        Need(config.slotSymbols.Contains(fight),
             std::string("need ") + fight + ": its picture is shown outside the reels too");
    }
    std::map<SlotSymbolType, std::string> sheets;  // of what events bring
    for (const MetaGameTemplate& event : config.metaGames) sheets[event.slotSymbolType] = event.spritesheet.str();
    for (const SlotSymbolTemplate& symbol : config.slotSymbols) {
        At("slotSymbols", symbol.id);
        Need(symbol.id == protobuf::NameOf(symbol.slotSymbolType), "must be named as its slotSymbolType");
        const auto ofEvent = sheets.find(symbol.slotSymbolType);
        NeedSprite(ofEvent == sheets.end() ? GameConfigConstants::SlotMachineSheetName : ofEvent->second,
                   symbol.spriteName);
    }

    int64_t weights = 0;
    for (const ResultWeighting& result : config.slotWeightings) {
        At("slotWeightings", result.id);
        int positions = 0;
        for (const SymbolsRequiredInfo& symbol : result.symbolsRequired) {
            positions += symbol.amount;
            Need(std::find(onReels.begin(), onReels.end(), symbol.symbolType) != onReels.end(),
                 "requires " + protobuf::NameOf(symbol.symbolType) +
                     ", which is not on the reels: add it to reelSymbols");
        }
        Need(positions == 3, "requires " + std::to_string(positions) +
                                 " symbols of three: whatever filled the others could look like a win");
        weights += result.weight;
        if (result.reward || result.newPlayerGameState != GameState::Base) continue;
        std::string key = result.id.str();
        std::erase(key, '-');
        Need(config.GetRewardKeyCurrencyAmount(key + "z", 1),
             "has no reward: give it one, or add " + key + "z or " + key + "z-1 to rewardMatrix");
    }
    At("slotWeightings", "all");
    Need(weights > 0, "need a weight above 0");
}

CONFIG_CHECK(SpinRewards) {
    for (const SpinRewardSize& size : config.spinRewardSizes) {
        At("spinRewardSizes", size.id);
        Need(size.audioClipName.empty() || folder.HasSound(size.audioClipName),
             "plays a sound that nobody made: write sounds/" + size.audioClipName.str() + ".txt");
    }
    for (const ResultWeighting& result : config.slotWeightings) {
        At("slotWeightings", result.id);
        const std::string size = protobuf::NameOf(result.spinRewardSize);
        Need(config.spinRewardSizes.Contains(size), "is of the size " + size + ", which is not in spinRewardSizes");
    }
    if (root.betMultipliers.empty()) return;
    AtRoot("betMultipliers");
    bool always = false, asksForSpins = false, canChoose = false;
    for (const BetMultiplier& bet : root.betMultipliers) {
        always |= bet.betAmount == 1 && bet.requiredLevel == 0 && bet.requiredSpinsRemaining == 0;
        asksForSpins |= bet.requiredSpinsRemaining > 0;
        canChoose |= bet.betAmount > 1 && bet.requiredLevel <= root.newPlayerConfig->levelThatBetMultiplierUnlocks &&
                     bet.requiredSpinsRemaining <= root.freeSlotSpinConfig->maxFreeSlotSpins;
    }
    Need(always, "needs one with betAmount 1 that requires nothing");
    Need(asksForSpins, "needs one with requiredSpinsRemaining: from there on bets count as large");
    Need(canChoose, "needs a larger one for those who have just unlocked bets and have only free spins");
    AtRoot("newPlayerConfig.tutorialSlotResults");
    for (const char* stage : {"SpinAttack1", "SpinShield", "SpinRaid1", "SpinAttack2"}) {
        Need(std::ranges::any_of(root.newPlayerConfig->tutorialSlotResults,
                                 [&](const auto& result) { return result.tutorialStageId == stage; }),
             std::string("needs a result with the tutorialStageId ") + stage + ", which a lesson waits for");
    }
}
