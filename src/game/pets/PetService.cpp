#include "game/pets/PetService.h"

#include "analytics/AnalyticsHelper.h"
#include "app/GlobalContext.h"
#include "app/ServerTime.h"
#include "codec/Codec.h"
#include "engine/core/Milliseconds.h"
#include "model/PlayerHelper.h"
#include "model/PlayerService.h"
#include "net/AuditChange.h"
#include "net/AuditedCurrencies.h"
#include "net/Enact.h"
#include "schema/bots.h"
#include "schema/config.h"
#include "schema/currency_types.h"
#include "schema/land_progress.h"
#include "schema/progress.h"
#include "schema/progress_audits.h"
#include "schema/rewards.h"

namespace {

const PetsConfig& Settings(const GameConfig& config) {
    return *config.root->petsConfig;
}
}  // namespace

// ---- Which there are

Shared<PetTO> PetService::CreatePetTO(std::string_view petTemplateId) const {
    return CreatePetTO(petTemplateId, globalContext.Config(), globalContext.serverTime->NowMs());
}

bool PetService::IsPetUnlocked(std::string_view petId, const PlayerTO& player) const {
    const PetTemplate* pet = globalContext.Config().GetPetById(petId);
    return pet && PlayerHelper::HasPlayerReachedLevel(*player.coreInfo, pet->landNumberUnlock);
}
std::vector<const PetTemplate*> PetService::GetUnlockedPets(const PlayerCoreTO& core) const {
    std::vector<const PetTemplate*> unlocked;
    for (const PetTemplate* pet : globalContext.Config().GetSortedPets()) {
        if (PlayerHelper::HasPlayerReachedLevel(core, pet->landNumberUnlock)) unlocked.push_back(pet);
    }
    return unlocked;
}
PetService::Pets PetService::GetSortedActivePets(const PlayerCoreTO& core) const {
    Pets pets;
    for (const PetTemplate* pet : globalContext.Config().GetSortedPets()) {
        if (core.activePets.Contains(pet->petId)) pets.push_back(core.activePets.Get(pet->petId));
    }
    return pets;
}

std::string_view PetService::GetPetId(const protobuf::ClassInfo& kind) const {
    return GetPetId(kind, globalContext.Config());
}

// ---- The active ones

bool PetService::AvailableActivePetSlots(const PlayerCoreTO& core) const {
    const size_t active = GetSortedActivePets(core).size();
    return active < GetUnlockedPets(core).size() &&
           static_cast<int64_t>(active) < Settings(globalContext.Config()).maxActivePets;
}

bool PetService::AddActivePet(PlayerTO& player, std::string_view petId) const {
    auto& active = player.coreInfo->activePets;
    auto& inactive = player.gameData->inactivePets;
    const auto working = static_cast<int64_t>(GetSortedActivePets(*player.coreInfo).size());
    if (working >= Settings(globalContext.Config()).maxActivePets || !inactive.Contains(petId) ||
        active.Contains(petId) || !IsPetUnlocked(petId, player)) {
        return false;
    }
    SetActivePets(player, petId, {});
    return true;
}

bool PetService::ReplaceActivePet(PlayerTO& player, std::string_view petToAdd, std::string_view petToRemove) const {
    const auto& active = player.coreInfo->activePets;
    if (!active.Contains(petToRemove)) return AddActivePet(player, petToAdd);
    if (!player.gameData->inactivePets.Contains(petToAdd) || active.Contains(petToAdd) ||
        !IsPetUnlocked(petToAdd, player)) {
        return false;
    }
    SetActivePets(player, petToAdd, petToRemove);
    return true;
}

void PetService::SetActivePets(const PlayerTO& player, std::string_view added, std::string_view removed) const {
    const auto change = std::make_shared<SetActivePetsAuditChange>();
    for (const PetTO& pet : player.coreInfo->activePets) {
        if (pet.petId != removed && globalContext.Config().GetPetById(pet.petId)) {
            change->audit.pets.push_back(pet.petId);
        }
    }
    change->audit.pets.emplace_back(added);
    Enact(globalContext, change);
}

// ---- Mana

void PetService::UpdatePetManaAmount(std::string_view petId, PlayerTO& player) const {
    Shared<PetTO> pet = GetActivePet(petId, player);
    if (pet) RegainMana(*pet, Settings(globalContext.Config()), globalContext.serverTime->NowMs());
}
bool PetService::DoesPetHaveEnoughManaAfterRefresh(std::string_view petId, PlayerTO& player) const {
    return DoesPetHaveEnoughManaAfterRefresh(petId, player, globalContext.Config(), globalContext.serverTime->NowMs());
}
bool PetService::AnyPetOutOfMana(PlayerTO& player) const {
    const auto& pets = globalContext.Config().pets;
    return std::ranges::any_of(pets, [&](const PetTemplate& pet) {
        return GetPlayerPet(pet.petId, player) && !DoesPetHaveEnoughManaAfterRefresh(pet.petId, player);
    });
}
int64_t PetService::GetNextFreeManaTime(const PlayerTO& player) const {
    return player.gameData->lastFreeManaPotionUsage +
           Settings(globalContext.Config()).freeManaPotionCooldownHours * HourMS;
}
bool PetService::IsFreeManaAvailable(const PlayerTO& player) const {
    return !PlayerService::IsPayUser(player, globalContext.Config(), true) &&
           GetNextFreeManaTime(player) <= globalContext.serverTime->NowMs();
}

UseManaPotionStatus PetService::UseManaPotion(PetTO& pet, PlayerTO& player, bool isFree) const {
    const PetsConfig& settings = Settings(globalContext.Config());
    const PlayerCurrencyService& balances = *globalContext.playerCurrencyService;
    PlayerCoreTO& core = *player.coreInfo;
    const int64_t nowMs = globalContext.serverTime->NowMs();
    if (pet.mana >= settings.maxMana) return UseManaPotionStatus::ManaAtMax;
    if (isFree && nowMs < GetNextFreeManaTime(player)) return UseManaPotionStatus::FreePotionNotAvailable;
    if (!isFree && !balances.HasEnoughCurrency(core, CurrencyType::ManaPotion, 1)) {
        return UseManaPotionStatus::NotEnoughCurrency;
    }
    const AuditedCurrencies currencies(core.currencies);
    if (!isFree) {
        balances.ConsumeCurrency(core.currencies, CurrencyType::ManaPotion, 1);
        globalContext.analyticsHelper->LogSpecialSuppliesUse("ManaPotion", 1);
    }
    const auto change = std::make_shared<UseManaPotionAuditChange>();
    change->audit.petId = pet.petId;
    change->audit.isFreeManaPotion = isFree;
    Enact(globalContext, change, currencies);
    return UseManaPotionStatus::NoError;
}

UseXPPotionStatus PetService::UseXPPotion(PetTO& pet, PlayerTO& player, bool isSmall) const {
    const CurrencyType potion = isSmall ? CurrencyType::XPPotionSmall : CurrencyType::XPPotion;
    const PlayerCurrencyService& balances = *globalContext.playerCurrencyService;
    PlayerCoreTO& core = *player.coreInfo;
    if (!NextLevel(pet)) return UseXPPotionStatus::PetAtMaxLevel;  // first: nobody should buy food for such a pet
    if (!balances.HasEnoughCurrency(core, potion, 1)) return UseXPPotionStatus::NotEnoughCurrency;

    const AuditedCurrencies currencies(core.currencies);
    balances.ConsumeCurrency(core.currencies, potion, 1);
    globalContext.analyticsHelper->LogSpecialSuppliesUse(protobuf::NameOf(potion), 1);
    const auto change = std::make_shared<UseXpPotionAuditChange>();
    change->audit.petId = pet.petId;
    change->audit.smallPotion = isSmall;
    Enact(globalContext, change, currencies);
    LevelUpIfDue(pet);
    return UseXPPotionStatus::NoError;
}

// ---- Skills

const PetLevelMatrix* PetService::NextLevel(const PetTO& pet) const {
    return globalContext.Config().GetPetLevelMatrix(pet.petId, pet.level + 1);
}

void PetService::TryLevelUpPet(std::string_view petId) const {
    Shared<PetTO> pet = GetActivePet(petId, *globalContext.player);
    if (pet) LearnFromWork(*pet);
}
void PetService::LearnFromWork(PetTO& pet) const {
    if (LevelUpIfDue(pet)) onHasLearnt(pet.petId.str());
}

bool PetService::LevelUpIfDue(PetTO& pet) const {
    const PetLevelMatrix* next = NextLevel(pet);
    if (!next || pet.xp < next->requiredXp) return false;
    PlayerCoreTO& core = *globalContext.player->coreInfo;
    const int32_t stars = globalContext.Config().root->starRewards->amountOfStarsGainedOnPetLevelUp;
    const AuditedCurrencies currencies(core.currencies);
    globalContext.playerCurrencyService->TopUpCurrency(core, CurrencyType::Stars, stars);
    globalContext.analyticsHelper->LogStarLevelUp(stars);
    globalContext.analyticsHelper->LogPetLevelUp(pet.petId, pet.level, pet.level + 1);

    const auto change = std::make_shared<LevelUpPetAuditChange>();
    change->audit.petId = pet.petId;
    Enact(globalContext, change, currencies);
    return true;
}

// After fights, whose outcome only the server knows.
void PetService::UpdatePets(PlayerTO& player, const protobuf::MessageList<PetTO>& fromServer) const {
    for (const PetTO& received : fromServer) {
        Shared<PetTO> pet = GetPlayerPet(received.petId, player);
        if (!pet) continue;
        pet->level = received.level;
        pet->mana = received.mana;
        pet->xp = received.xp;
        pet->lastManaSync = received.lastManaSync;
        LearnFromWork(*pet);
    }
}

int64_t PetService::GetQuestBonusCoins(const CurrencyList& rewards, std::string_view petId) const {
    const std::string_view coins = "Standard";
    const auto reward =
        std::ranges::find_if(rewards, [&](const CurrencyAmount& one) { return one.currencyTemplateId == coins; });
    const GameConfig& config = globalContext.Config();
    const auto* known = dynamic_cast<const QuestPetTemplate*>(config.GetPetById(petId));
    const Shared<PetTO> pet = GetActivePet(petId, *globalContext.player);
    const PetLevelMatrix* level = pet ? config.GetPetLevelMatrix(petId, pet->level) : nullptr;
    if (reward == rewards.end() || !known || !level) return 0;
    return reward->amount * GetCurrentLevelStat(known->percentageIncreaseToQuestCoinRewards, *level) / 100;
}
