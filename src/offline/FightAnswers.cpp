// How attacks and raids end. The other player is invented, and so is what happens there: shields, pets, finds.
#include "engine/device/Random.h"
#include "model/MetaGame.h"
#include "model/MetaGameService.h"
#include "model/PetRules.h"
#include "model/PlayerCurrencyService.h"
#include "model/PlayerHelper.h"
#include "model/PlayerService.h"
#include "model/Turns.h"
#include "offline/Audits.h"
#include "offline/Crates.h"
#include "offline/InventedPlayers.h"
#include "offline/NextResults.h"
#include "offline/SpinAnswers.h"
#include "offline/TribeDays.h"
#include "schema/board_audits.h"
#include "schema/bots.h"
#include "schema/combat.h"
#include "schema/combat_requests.h"
#include "schema/config_types.h"
#include "schema/device_files.h"
#include "schema/events.h"
#include "schema/friends.h"
#include "schema/model_types.h"
#include "schema/pets.h"
#include "schema/progress.h"
#include "schema/tournaments.h"

using protobuf::Make;

namespace {

constexpr float kThird = 1.0f / 3;
constexpr const char* kCoins = "Standard";

bool Happens(float chance) {
    return Random::Float() < chance;
}

template <class Kind>
const Kind* FirstPet(const GameConfig& config) {
    const auto all = config.GetPetTemplatesOfType<Kind>();
    return all.empty() ? nullptr : all[0];
}

void ChangeCoins(CurrencyList& won, int32_t percent) {
    for (CurrencyAmount& one : won) {
        if (one.currencyTemplateId == kCoins) one.amount = one.amount * percent / 100;
    }
}
void Multiply(CurrencyList& amounts, int multiplier) {
    for (CurrencyAmount& one : amounts) one.amount *= multiplier;
}
void AddCopies(const CurrencyList& amounts, CurrencyList& to) {
    for (const CurrencyAmount& one : amounts) to.Add(one.Clone());
}

// Lets the player's active pets help, if they can now. `help` says whether the pet has done its part.
void UsePets(OfflineGame& game, protobuf::MessageList<PetTO>& usedPets,
             const std::function<bool(const PetTemplate&, const PetTO&)>& help) {
    for (PetTO& pet : game.player.coreInfo->activePets) {
        PetRules::RegainMana(pet, *game.config.root->petsConfig, game.nowMs);
        const PetTemplate* known = game.config.GetPetById(pet.petId);
        if (!known || pet.mana < known->manaCostPerUsage || !help(*known, pet)) continue;
        PetTO& used = usedPets.Add(pet.Clone());
        used.mana -= known->manaCostPerUsage;
        used.xp += known->xpGainPerUsage;
    }
    game.Owe([usedPets](PlayerTO& record) {
        for (const PetTO& used : usedPets) {
            if (Shared<PetTO> pet = PetRules::GetPlayerPet(used.petId, record))
                pet->mana = used.mana, pet->xp = used.xp;
        }
    });
}

// Some events give items for fights, the season pass others for an attack that a shield stops.
void AddEventCrate(const MetaGameTemplate& event, std::string_view fight, bool isBlocked, int multiplier,
                   const OfflineGame& game, protobuf::MessageList<MergeItemTO>& crates) {
    const bool isStopped = isBlocked && &event.GetClass() == &TravelPassMetaGameTemplate::Info;
    const GameStateRewardsInfo* rewards = event.additionalRewardsForNewGameState.Find(fight);
    const auto* items = isStopped ? &event.itemRewardsForBlockedAttack : rewards ? &rewards->itemRewards : nullptr;
    if (!items || items->empty() || MetaGame::Of(event)->IsComplete(game.player)) return;  // they would bring nothing
    protobuf::MessageList<MergeItemAmount> won;
    for (const MergeItemAmount& item : *items) won.Add(item.Clone()).amount *= multiplier;
    crates.Add(MakeRewardCrate(game.config, won, "crateInitMeta"));
}

// The season pass has stamps for attacks, also for those that a shield stops. Its points for a double attack are for
// both shots together.
void AddPassPoints(const MetaGameTemplate& event, GameState fight, bool isBlocked, CurrencyList& won) {
    const auto* pass = dynamic_cast<const TravelPassMetaGameTemplate*>(&event);
    if (!pass) return;
    const bool isOneOfTwo = fight == GameState::DoubleAttackOne || fight == GameState::DoubleAttackTwo;
    const GameStateRewardsInfo* info =
        event.additionalRewardsForNewGameState.Find(protobuf::NameOf(isOneOfTwo ? GameState::DoubleAttackOne : fight));
    const int32_t points = isBlocked ? pass->progressivePointsRewardForBlockedAttack
                           : info    ? info->progressivePoints / (isOneOfTwo ? 2 : 1)
                                     : 0;
    if (points > 0) won.Add(Make<CurrencyAmount>(pass->associatedCurrency, points));
}

// The bet of the turn that has led to this fight: it multiplies what the fight pays.
int BetOf(OfflineGame& game) {
    int32_t& bet = game.memory.Of<LastingServerMemory>().fightBet;
    return game.player.gameData->gameState == GameState::DoubleAttackOne ? bet : std::exchange(bet, 1);
}

// Whether the land is defended: by a shield, or else by a pet, which may also fail. Beginners always hit.
bool IsDefended(OfflineGame& game, RespAttackPlayer& response) {
    using Defence = ForcedFight::Defence;
    std::optional<Defence> defence = std::exchange(game.memory.Of<ForcedFight>(), {}).defence;
    if (!defence && !KnowsFights(game)) defence = Defence::Nobody;
    const bool hasShield = defence ? defence == Defence::Shield : Happens(kThird);
    const auto* guard = FirstPet<BlockAttackPetTemplate>(game.config);
    const bool isGuarded = defence ? defence == Defence::Pet : !hasShield && Happens(kThird);
    if (!isGuarded || !guard) return hasShield;
    const bool isBlocked = defence || Happens(0.5f);
    (isBlocked ? response.targetsSuccessfulPets : response.targetsUnsuccessfulPets).push_back(guard->petId);
    return isBlocked;
}

MetaGameService::Events<> RunningEvents(const OfflineGame& game) {
    return MetaGameService::GetAllInProgressMetaGames(game.player, game.config, game.nowMs);
}

}  // namespace

static void OnWarrant(const UseRevengeWarrantAudit&, OfflineGame& game) {
    NoteFightWithoutBet(game, GameState::Attack);
}
OFFLINE_AUDIT(UseRevengeWarrant, OnWarrant)

static Shared<RespAttackPlayer> AnswerAttack(const ReqAttackPlayer& request, OfflineGame& game) {
    constexpr int64_t kPrize = 40'000;
    const GameState state = game.player.gameData->gameState;
    if (state == GameState::Base || state == GameState::Steal) throw RequestRefused("nothing has led to an attack");
    Shared<RespAttackPlayer> response = Make<RespAttackPlayer>();
    CurrencyList& won = response->currenciesWon;
    won.Add(Make<CurrencyAmount>(kCoins, kPrize));
    bool& isBlocked = response->attackBlockedByShield;
    isBlocked = IsDefended(game, *response);
    // The pet that pierces shields goes first: events and the other pets see an open land.
    UsePets(game, response->usedPets, [&](const PetTemplate& known, const PetTO& pet) {
        const auto* piercer = dynamic_cast<const PierceShieldPetTemplate*>(&known);
        if (!piercer || !isBlocked) return false;
        isBlocked = Random::Below(100) >= PetRules::StatOf(pet, piercer->percentageChanceToPierceShield, game.config);
        return !isBlocked;
    });
    const int multiplier = BetOf(game);
    for (const MetaGameTemplate* event : RunningEvents(game)) {
        const auto kind = MetaGame::Of(*event);
        AddCopies(kind->GetRewardCurrencies(GameState::Attack, isBlocked), won);
        AddPassPoints(*event, std::as_const(game.player).gameData->gameState, isBlocked, won);
        AddCopies(kind->GetRewardCurrencies(GameState::Base, false), response->currenciesLost);
        AddEventCrate(*event, "Attack", isBlocked, multiplier, game, response->rewardCrates);
    }
    UsePets(game, response->usedPets, [&](const PetTemplate& known, const PetTO& pet) {
        const auto* attacker = dynamic_cast<const AttackPetTemplate*>(&known);
        if (!attacker) return false;
        const int32_t more = PetRules::StatOf(pet, attacker->percentageIncreaseToAttackRewards, game.config);
        if (!isBlocked) ChangeCoins(won, 100 + more);
        return true;
    });
    Multiply(won, multiplier);
    Multiply(response->currenciesLost, multiplier);

    game.Count(state == GameState::DoubleAttackOne ? StatType::DoubleAttack : StatType::Attack);
    game.Owe(NoteAttack);
    WaterWishTree(game, state, isBlocked, multiplier);
    response->nextRandomPlayer = CreateRandomTarget(game.config, game.player, game.nowMs);
    game.Owe(won);
    game.Owe(response->rewardCrates);
    game.Owe([lost = response->currenciesLost, next = response->nextRandomPlayer,
              attacked = request.targetPlayerId](PlayerTO& record) {
        SettleScore(record, attacked);
        PlayerCurrencyService().ConsumeCurrencies(*record.coreInfo, lost);
        record.social->targetPlayer = next->Clone();
    });
    return response;
}
OFFLINE_ANSWER(AttackPlayer, AnswerAttack)

static Shared<RespRaidPlayer> AnswerRaid(const ReqRaidPlayer&, OfflineGame& game) {
    constexpr int64_t kPrizePerFind = 100'000;
    if (game.player.gameData->gameState != GameState::Steal) throw RequestRefused("nothing has led to a raid");
    const GameConfig& config = game.config;
    const RaidConfig& rules = *config.root->raidConfig;
    Shared<RespRaidPlayer> response = Make<RespRaidPlayer>();
    const ForcedFight forced = std::exchange(game.memory.Of<ForcedFight>(), {});
    const bool mayHaveChest = PlayerHelper::AreChestsUnlocked(game.Core(), config);
    if (forced.hasChest ? *forced.hasChest : mayHaveChest && Happens(kThird)) response->chestWon = "gold";
    const int most = std::max(static_cast<int>(rules.numberOfSuccessfulPicksWeights.size()) - 1, 1);
    const int finds = forced.finds ? *forced.finds : Random::Between(std::min(2, most), most);
    CurrencyList& won = response->currenciesWon;
    for (int i = 0; i < finds; ++i) won.Add(Make<CurrencyAmount>(kCoins, kPrizePerFind));

    UsePets(game, response->usedPets, [&](const PetTemplate& known, const PetTO& pet) {
        const auto* raider = dynamic_cast<const RaidPetTemplate*>(&known);
        if (!raider) return false;
        ChangeCoins(won, 100 + PetRules::StatOf(pet, raider->percentageIncreaseToRaidRewards, config));
        return true;
    });
    const auto* guard = FirstPet<RaidProtectionPetTemplate>(config);
    if (!forced.finds && Happens(kThird) && guard) {
        response->targetsSuccessfulPets.push_back(guard->petId);
        const PetLevelMatrix* level = config.GetPetLevelMatrix(guard->petId, 1);
        const int32_t saved = guard->percentageDecreaseOfRaidLosses;
        if (level) ChangeCoins(won, 100 - PetRules::GetCurrentLevelStat(saved, *level));
    }
    const int multiplier = BetOf(game);
    if (finds == most) {
        const int64_t more = kPrizePerFind * finds * rules.perfectRewardsPercentageIncrease / 100;
        response->bonusReward = Make<CurrencyAmount>(kCoins, more * multiplier);
    }
    for (const MetaGameTemplate* event : RunningEvents(game)) {  // what events give is listed after the finds
        AddCopies(MetaGame::Of(*event)->GetRewardCurrencies(GameState::Steal, false), won);
        AddEventCrate(*event, "Steal", false, multiplier, game, response->rewardCrates);
    }
    Multiply(won, multiplier);
    game.Count(StatType::Steal);
    game.Owe(NoteRaid);
    WaterWishTree(game, GameState::Steal, false, multiplier);
    response->nextRandomPlayer = CreateRandomTarget(config, game.player, game.nowMs);
    game.Owe(won);
    game.Owe(response->rewardCrates);
    if (response->bonusReward) game.Owe(ListOf(*response->bonusReward));
    game.Owe([chest = response->chestWon, next = response->nextRandomPlayer](PlayerTO& record) {
        if (!chest.empty()) PlayerService::AddChests(*record.gameData, chest);
        record.social->targetPlayerForRaid = next->Clone();
    });
    return response;
}
OFFLINE_ANSWER(Raid, AnswerRaid)
