#include "offline/SpinAnswers.h"

#include "codec/Codec.h"
#include "model/CurrencyHelper.h"
#include "model/MetaGameService.h"
#include "model/PlayerCurrencyService.h"
#include "model/Turns.h"
#include "offline/Draws.h"
#include "offline/NextResults.h"
#include "schema/combat.h"
#include "schema/config_types.h"
#include "schema/currency.h"
#include "schema/currency_types.h"
#include "schema/device_files.h"
#include "schema/events.h"
#include "schema/land_progress.h"
#include "schema/model_types.h"
#include "schema/slot.h"
#include "schema/spin.h"

using protobuf::Make;

namespace {

constexpr size_t kReels = 3;

struct Machine {
    std::vector<const SlotSymbolTemplate*> strip;
    protobuf::MessageList<ResultWeighting> results;
};

// One of the events may add a symbol, and results that show it.
Machine MachineFor(const OfflineGame& game) {
    const GameConfig& config = game.config;
    Machine machine;
    for (const auto& id : config.root->reelSymbols) {
        if (const SlotSymbolTemplate* symbol = config.slotSymbols.Find(id)) machine.strip.push_back(symbol);
    }
    for (const ResultWeighting& result : config.slotWeightings)
        machine.results.Add(config.slotWeightings.Get(result.id));
    const MetaGameTemplate* event = MetaGameService::GetMetaGameToAddToSlot(game.player, config, game.nowMs);
    if (!event || event->slotSymbolType == SlotSymbolType::None || event->resultWeightings.empty()) return machine;
    const SlotSymbolTemplate* symbol = config.slotSymbols.Find(protobuf::NameOf(event->slotSymbolType));
    if (!symbol) return machine;
    machine.strip.push_back(symbol);
    for (size_t i = 0; i < event->resultWeightings.size(); ++i) machine.results.Add(event->resultWeightings.At(i));
    return machine;
}

// The first turns of a player have results that are written down.
Shared<const SpecificSlotResult> TakeForcedResult(OfflineGame& game) {
    SpinState& state = game.memory.Of<SpinState>();
    if (const auto forced = TakeFirst(state.forcedResults)) return *forced;
    const auto& written = game.config.root->newPlayerConfig->tutorialSlotResults;
    const size_t used =
        static_cast<size_t>(std::max(game.player.gameData->usedTutorialSlotResults, 0)) + state.turnsWithoutGain;
    return used < written.size() ? written.At(used) : Shared<SpecificSlotResult>();
}

Shared<ResultWeighting> FindForcedResult(const Machine& machine, OfflineGame& game) {
    const Shared<const SpecificSlotResult> forced = TakeForcedResult(game);
    if (!forced) return {};
    const auto& known = machine.results;
    const auto found = std::ranges::find_if(
        known, [&](const ResultWeighting& result) { return result.id == forced->slotWeightingId; });
    if (found == known.end()) return {};  // it is used up, and the spin goes on as any other
    Shared<ResultWeighting> result = (*found).Clone();
    for (const SymbolsRequiredInfo& symbol : std::as_const(forced->additionalRequiredSymbols)) {
        result->symbolsRequired.Add(symbol.Clone());
    }
    return result;
}

// The positions that the result asks for, then others that do not make it look like more.
void FillReels(const ResultWeighting& result, const std::vector<const SlotSymbolTemplate*>& strip, RespSpin& response) {
    std::vector<int> fillers;
    for (size_t i = 0; i < strip.size(); ++i) fillers.push_back(static_cast<int>(i));
    for (const SymbolsRequiredInfo& required : result.symbolsRequired) {
        const auto shows = [&](int position) { return strip[position]->slotSymbolType == required.symbolType; };
        int position = 0;
        while (position < static_cast<int>(strip.size()) && !shows(position)) ++position;
        if (position == static_cast<int>(strip.size())) {
            throw std::runtime_error("the reels lack " + protobuf::NameOf(required.symbolType));
        }
        for (int i = 0; i < required.amount && response.reelPositions.size() < kReels; ++i) {
            response.reelPositions.push_back(position);
        }
        std::erase_if(fillers, shows);
    }
    while (response.reelPositions.size() < kReels) {
        if (fillers.empty()) throw std::runtime_error("the reels have too few symbols");
        // Each once: three alike would promise a win. Never the last symbol, an event's, which would promise that.
        const auto filler = fillers.begin() + Random::Below(static_cast<int>(fillers.size()) - 1);
        response.reelPositions.push_back(*filler);
        fillers.erase(filler);
    }
}

// A result without a reward of its own is paid by the reward key of its id, "Coin1z" for "Coin-1".
Shared<CurrencyAmount> RewardOf(const ResultWeighting& result, const OfflineGame& game) {
    if (result.reward) return result.reward->Clone();
    std::string key = result.id + "z";
    std::erase(key, '-');
    const CurrencyAmount* amount = game.config.GetRewardKeyCurrencyAmount(key, game.LandNumber());
    return amount ? amount->Clone() : Shared<CurrencyAmount>();
}

// A player holds only so many. What comes beyond that is paid in something else.
void ReplaceShieldsWithoutRoom(RespSpin& response, const OfflineGame& game) {
    const MaxShieldsConfig& rules = *game.config.root->maxShieldsConfig;
    const std::string shields = CurrencyHelper::CurrencyTemplateId(CurrencyType::Shields);
    const int64_t room = std::max<int64_t>(rules.maxShields - AmountOf(game.Core(), shields), 0);
    for (size_t i = 0; i < response.currencies.size() && rules.maxShields > 0; ++i) {
        CurrencyAmount& won = response.currencies[i];
        const int64_t tooMany = won.currencyTemplateId == shields ? won.amount - room : 0;
        if (tooMany <= 0) continue;
        Shared<CurrencyAmount> instead = rules.replacementCurrencyAmount->Clone();
        instead->amount *= tooMany;
        won.amount = room;
        if (room == 0) response.currencies.Erase(i);
        response.currencies.Add(instead);
        response.replacedShieldsCurrencies = true;
        return;
    }
}

}  // namespace

void NoteFightWithoutBet(OfflineGame& game, GameState fight) {
    if (fight != GameState::Base) game.memory.Of<LastingServerMemory>().fightBet = 1;
}

Shared<RespSpin> AnswerSpin(const ReqSpin& request, OfflineGame& game) {
    if (request.numOfSpins < 1) throw RequestRefused("nobody bets that");
    if (!game.TakePrice(ListOf(CurrencyType::Spins, request.numOfSpins))) throw RequestRefused("no spins are left");
    const Machine machine = MachineFor(game);
    const Shared<ResultWeighting> forced = FindForcedResult(machine, game);
    const ResultWeighting* drawn = forced ? &*forced : DrawByWeight(machine.results);
    if (!drawn) throw std::runtime_error("the configuration has no slot result to draw");
    const ResultWeighting& result = *drawn;

    const bool isFight = result.newPlayerGameState != GameState::Base;
    if (isFight) game.memory.Of<LastingServerMemory>().fightBet = request.numOfSpins;
    Shared<RespSpin> response = Make<RespSpin>();
    FillReels(result, machine.strip, *response);
    std::string& shown = game.memory.Of<SpinState>().shown;
    shown.clear();
    for (const int32_t position : response->reelPositions) {
        shown += protobuf::NameOf(machine.strip[position]->slotSymbolType) + " ";
    }
    response->newGameState = result.newPlayerGameState;
    response->rewardSize = result.spinRewardSize;
    if (Shared<CurrencyAmount> reward = RewardOf(result, game)) {
        reward->amount *= request.numOfSpins;  // one turn for so many spins; a fight pays its own part by the bet
        response->currencies.Add(std::move(reward));
    }
    ReplaceShieldsWithoutRoom(*response, game);
    if (response->currencies.empty() && !isFight) ++game.memory.Of<SpinState>().turnsWithoutGain;
    game.Owe(response->currencies);
    game.Count(StatType::SpinSlot);
    game.Owe([response](const RecordNow& record) { NoteSlotTurn(record.player, record.config, *response); });
    game.FollowClient([&] {
        int32_t& chosen = game.player.gameData->lastSpinAmount;
        // A bet of one counts as chosen only after a higher one: players who have no choice yet bet one, too.
        if (request.numOfSpins > 1 || chosen > 0) chosen = request.numOfSpins;
    });
    return response;
}
OFFLINE_ANSWER(Spin, AnswerSpin)

bool KnowsFights(const OfflineGame& game) {
    const size_t firstTurns = game.config.root->newPlayerConfig->tutorialSlotResults.size();
    return std::cmp_greater_equal(game.player.gameData->usedTutorialSlotResults, firstTurns);
}

void ForceSpinResult(SpinState& state, std::string_view slotWeightingId) {
    Shared<SpecificSlotResult> result = Make<SpecificSlotResult>();
    result->slotWeightingId = slotWeightingId;
    state.forcedResults.push_front(std::move(result));
}
