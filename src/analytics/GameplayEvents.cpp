// How players play.
#include "analytics/AnalyticsHelper.h"
#include "app/GlobalContext.h"
#include "app/PlayerCache.h"
#include "app/ServerTime.h"
#include "codec/Codec.h"
#include "engine/device/Log.h"
#include "model/MetaGameService.h"
#include "schema/config_types.h"
#include "schema/currency_types.h"
#include "schema/model_types.h"
#include "schema/player.h"
#include "schema/quests.h"
#include "schema/spin.h"

namespace {

struct SpinOutcome {
    const char* result;
    int32_t detail;  // how many symbols have brought it
};

SpinOutcome OutcomeOf(const RespSpin& response, const std::map<SlotSymbolType, int32_t>& landed, int64_t coins,
                      int64_t energy) {
    const auto count = [&](SlotSymbolType type) { return landed.contains(type) ? landed.at(type) : 0; };
    const bool isAllShields = landed.size() == 1 && count(SlotSymbolType::Shield) > 0;
    switch (response.newGameState) {
        case GameState::Attack:
        case GameState::DoubleAttackOne:
            return {"attack", 3};
        case GameState::Steal:
            return {"steal", 3};
        case GameState::Base:
            break;
        default:
            return {"none", 0};
    }
    if (energy >= 1) return {"energy", 3};
    if (isAllShields) return {"shield", 3};
    if (response.currencies.empty()) return {"none", 0};
    if (coins < 1) return {"activity", 3};
    for (const auto& [type, result] : {std::pair{SlotSymbolType::LargeCoin, "large"}, {SlotSymbolType::Coin, "coin"}}) {
        if (count(type) > 0) return {result, count(type)};
    }
    return {"none", 0};
}

void AddEventsInProgress(EventProperties& properties, const GlobalContext& context) {
    int number = 0;
    for (const std::string& id :
         MetaGameService::GetInProgressMetaGames(*context.player, context.Config(), context.serverTime->NowMs())) {
        properties.emplace_back("during_activity_" + std::to_string(++number), id);
    }
}

}  // namespace

// ---- The slot machine, fights

void AnalyticsHelper::LogSpin(const RespSpin& response, int32_t bet, bool isTutorialSpin,
                              const std::vector<SlotSymbolType>& strip) const {
    std::map<SlotSymbolType, int32_t> landed;
    for (const int32_t position : response.reelPositions) {
        if (position >= 0 && static_cast<size_t>(position) < strip.size()) {
            ++landed[strip[position]];
        } else {
            Log::Write(Log::Info, "Error in slot symbols. Symbol Index: " + std::to_string(position) +
                                      ". Total Number of symbols: " + std::to_string(strip.size()));
        }
    }
    const int64_t coins = AmountIn(response.currencies, CurrencyType::Standard);
    const int64_t energy = AmountIn(response.currencies, CurrencyType::Energy);
    const auto [result, detail] = OutcomeOf(response, landed, coins, energy);
    SendEvent("spin", {{"result", result},
                       {"result_detail", detail},
                       {"coin", coins},
                       {"energy", energy},
                       {"bet", bet},
                       {"is_fixed", int{isTutorialSpin}}});
    LogGainCurrency("Slot", response.currencies);
}

void AnalyticsHelper::LogLuckyWheel(int64_t coins, bool isPaid) const {
    SendEvent("lucky_wheel", {{"coin", coins}, {"is_payed", int{isPaid}}});
}

void AnalyticsHelper::LogAttackOrRaid(const ReportedFight& fight, const CurrencyList& won) const {
    constexpr const char* kTargets[] = {"revenge", "friend", "random"};
    SendEvent("attack_raid", {{"result", fight.isBlocked ? "blocked" : "success"},
                              {"coin", AmountIn(won, CurrencyType::Standard)},
                              {"is_revenge", int{fight.target == ReportedFight::Revenge}},
                              {"revenge_target", kTargets[fight.target]},
                              {"brag", int{fight.hasBragged}},
                              {"is_attack", int{fight.isAttack}}});
}

void AnalyticsHelper::LogAttackedOrRaidedStatic(const GlobalContext& context, const ReportedDefence& defence) {
    const bool isByFriend = context.playerCache->IsFacebookFriend(defence.attackerId);
    const char* result = defence.isBlocked ? "block" : defence.isAttack ? "attacked" : "stolen";
    EventProperties properties = {{"result", result},
                                  {"from", isByFriend ? "friend" : "player"},
                                  {"time", defence.timeMs},
                                  {"fromPlayerId", defence.attackerId}};
    if (defence.lost) properties.emplace_back("coin_lost", AmountIn(*defence.lost, CurrencyType::Standard));
    SendEventStatic(context, "interactions", properties);
}

// ---- Lands, quests, pets, items

void AnalyticsHelper::LogBuild(int32_t featureOrder, bool fix, bool landFinished) const {
    EventProperties properties = {{"building_id", featureOrder}, {"is_fix", int{fix}}, {"finish", int{landFinished}}};
    AddEventsInProgress(properties, globalContext);
    SendEvent("build", std::move(properties));
}
void AnalyticsHelper::LogMoveLand(int32_t currentLand, int32_t nextLand) const {
    SendEvent("move_land", {{"currentLandNum", currentLand}, {"nextLandNum", nextLand}});
}
void AnalyticsHelper::LogCompleteQuest(const QuestTemplate& quest, const CurrencyList& rewards) const {
    EventProperties properties = {{"questName", quest.questId.str()},
                                  {"gameState", protobuf::NameOf(quest.gameStateAfterClaiming)},
                                  {"coin", AmountIn(rewards, CurrencyType::Standard)},
                                  {"energy", AmountIn(rewards, CurrencyType::Energy)},
                                  {"isTutorialQuest", false}};
    AddEventsInProgress(properties, globalContext);
    SendEvent("complete_quest", std::move(properties));
}
void AnalyticsHelper::LogPetLevelUp(std::string_view petId, int32_t level, int32_t nextLevel) const {
    SendEvent("pet_levelup", {{"name", petId}, {"currentLevel", level}, {"nextLevel", nextLevel}});
}
void AnalyticsHelper::LogSpawnExtraMergeItem(int32_t itemId, std::string_view groupIdAndLevel) const {
    SendEvent("merge_extra_item", {{"itemId", itemId}, {"groupIdAndLevel", groupIdAndLevel}});
}

// ---- Lessons

void AnalyticsHelper::SendTutorialStep(int32_t step, std::string_view action, std::string_view type) const {
    constexpr int64_t kUnitMs = 100;  // tenths of a second, in spite of the name: reports have always held them
    const int64_t installTime = std::as_const(globalContext.player->stats)->installTime;
    SendEvent("fte", {{"step", step},
                      {"seconds_since_install", (globalContext.serverTime->NowMs() - installTime) / kUnitMs},
                      {"action", action},
                      {"type", type}});
}

// ---- Games within events

void AnalyticsHelper::LogMysteryBox(GameState prize) const {
    if (prize == GameState::Attack) LogMysteryBox("attack");
    if (prize == GameState::DoubleAttackOne) LogMysteryBox("double_attack");
    if (prize == GameState::Steal) LogMysteryBox("raid");
}
void AnalyticsHelper::LogEasterHoleSelected(int32_t round, std::string_view result) const {
    SendEvent("easter_selected_hole", {{"round", round}, {"pick_result", result}});
}
void AnalyticsHelper::LogEasterGameStarted(CurrencyType paidWith) const {
    SendEvent("easter_game_started", {{"currency", protobuf::NameOf(paidWith)}});
}
void AnalyticsHelper::LogMetaGameRevive(std::string_view eventId, CurrencyType paidWith) const {
    SendEvent("revive_meta_game", {{"id", eventId}, {"currency", protobuf::NameOf(paidWith)}});
}
void AnalyticsHelper::LogMetaGameReviveWithAd(std::string_view eventId) const {
    SendEvent("revive_meta_game", {{"id", eventId}, {"currency", "watch_ad"}});
}
void AnalyticsHelper::LogDealOrNoDealSelectedBox(int32_t box, int64_t amount, int32_t round,
                                                 std::string_view rewardKey) const {
    SendEvent("dond_selected_box", {{"number", box}, {"amount", amount}, {"round", round}, {"reward_key", rewardKey}});
}
void AnalyticsHelper::LogDealOrNoDealAcceptOffer(int32_t round, int64_t amount, int32_t playerLevel) const {
    SendEvent("dond_offer", {{"round", round}, {"amount", amount}, {"playerLevel", playerLevel}});
}
