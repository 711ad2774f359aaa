#include "offline/Audits.h"

#include "config/GameConfig.h"
#include "model/MetaGameService.h"
#include "model/PetService.h"
#include "model/PlayerCurrencyService.h"
#include "model/PlayerService.h"
#include "offline/BoardItems.h"
#include "offline/BoardReplay.h"
#include "offline/PetRules.h"
#include "schema/board.h"
#include "schema/bots.h"
#include "schema/commands.h"
#include "schema/event_audits.h"
#include "schema/friends.h"
#include "schema/land_progress.h"
#include "schema/pets.h"
#include "schema/player_audits.h"
#include "schema/progress.h"
#include "schema/progress_audits.h"
#include "schema/social_audits.h"
#include "schema/tribe_audits.h"

namespace {

// ---- What there is to do besides taking over the balances

void Take(const SaveSettingsAudit& audit, OfflineGame& game) {
    game.player.gameData->playerSettings = audit.settings->Clone();
}
void Take(const SaveLanguageAudit& audit, OfflineGame& game) {
    game.player.coreInfo->language = audit.language;
}
void Take(const SaveCountryCodeAudit& audit, OfflineGame& game) {
    game.player.gameData->countryCode = audit.countryCode;
}
void Take(const SavePlayerBasicInfoAudit& audit, OfflineGame& game) {
    PlayerCoreTO& core = *game.player.coreInfo;
    core.playerName = audit.name;
    core.playerIcon = audit.icon;
    core.facebookPicUrl = audit.facebookPicUrl;
    core.email = audit.email;
}
void Take(const SavePlayerProfileInfoAudit& audit, OfflineGame& game) {
    game.player.stats.Ensure().gender = audit.gender;
    game.player.stats->starSign = audit.sign;
}
void Take(const CompleteTutorialFlagAudit& audit, OfflineGame& game) {
    game.player.gameData->completedTutorialFlags.push_back(audit.tutorialStageName);
}

void Take(const UpgradeLandFeatureAudit& audit, OfflineGame& game) {
    LandProgressTO& land = *game.player.coreInfo->landProgress;
    land.GetOrCreateLandFeatureProgress(audit.landFeatureNumber).levelNumber = audit.levelAfter;
    PlayerGameDataTO& gameData = *game.player.gameData;
    for (const MergeItemTO& item : audit.affectedMergeItemsBefore) RemoveItemAt(gameData, *item.position);
    for (const MergeItemTO& item : audit.affectedMergeItemsAfter) gameData.mergeItems.Add(item.Clone());
}
void Take(const FixLandFeatureAudit& audit, OfflineGame& game) {
    game.player.coreInfo->landProgress->GetOrCreateLandFeatureProgress(audit.landFeatureNumber).destroyed = false;
    for (const protobuf::Str& petId : audit.petsUsed) TakeHelp(petId, game);
}
void Take(const SaveLandGridColorsSetAudit& audit, OfflineGame& game) {
    game.player.coreInfo->landGridColorsSetId = audit.landGridColorsSetId;
}
void Take(const BuildSpecialLandMetaFeatureAudit& audit, OfflineGame& game) {
    const MetaGameTemplate* event = game.config.GetMetaGameById(audit.metaGameId);
    if (!event) return;
    MetaGameProgress& progress = MetaGameService::GetMetaGameProgress(game.player, *event, game.config, game.nowMs);
    progress.roundsProgress.push_back(audit.landFeatureNumber);
    ++progress.lastClaimedLevel;
}

// ---- The merge board

void Take(const MoveOrGenerateMergeItemsAudit& audit, OfflineGame& game) {
    game.Count(StatType::Merge, ReplayMoves(audit, *game.player.gameData, game.config));
}
void Take(const CompleteQuestAudit& audit, OfflineGame& game) {
    PlayerGameDataTO& gameData = *game.player.gameData;
    for (const Position& position : audit.itemPositionsUsed) RemoveItemAt(gameData, position);
    std::erase_if(gameData.activeQuests, [&](const protobuf::Str& quest) { return quest == audit.questId; });
    if (audit.usedPet) TakeHelpWithQuest(game);
}
void Take(const UseItemAudit& audit, OfflineGame& game) {
    RemoveItemAt(*game.player.gameData, *audit.itemPosition);
}
void Take(const SellItemAudit& audit, OfflineGame& game) {
    RemoveItemAt(*game.player.gameData, *audit.itemPosition);
}
void Take(const StartMergeItemCooldownAudit& audit, OfflineGame& game) {
    if (Shared<MergeItemTO> item = ItemAt(*game.player.gameData, *audit.itemPosition)) {
        item->useCooldownStartTime = audit.startTime;
    }
}
void Take(const RemoveMergeItemCooldownAudit& audit, OfflineGame& game) {
    if (Shared<MergeItemTO> item = ItemAt(*game.player.gameData, *audit.itemPosition)) item->useNeedCooldown = false;
}
void Take(const ResetGeneratorCooldownAudit& audit, OfflineGame& game) {
    Shared<MergeItemTO> item = ItemAt(*game.player.gameData, *audit.itemPosition);
    if (item && item->generatorInfo) item->generatorInfo->lastTimeCooldownStart = 0;
}
void Take(const BubblePayToBreakAudit& audit, OfflineGame& game) {
    if (Shared<MergeItemTO> item = ItemAt(*game.player.gameData, *audit.itemPosition)) item->bubbleStartTime = 0;
}
void Take(const BubbleExpireToTransformAudit& audit, OfflineGame& game) {
    for (const Position& position : audit.itemPositions) {
        Shared<MergeItemTO> bubble = ItemAt(*game.player.gameData, position);
        if (bubble) TransformBubble(*bubble, game.config);
    }
}
void Take(const PurchaseInventorySlotAudit& audit, OfflineGame& game) {
    game.player.gameData->purchasedInventorySlotAmount = audit.priceIndex + 1;
    ++game.player.gameData->inventorySlotAmount;
}

// ---- Pets, cards, awards

void Take(const SetActivePetsAudit& audit, OfflineGame& game) {
    auto& active = game.player.coreInfo->activePets;
    auto& inactive = game.player.gameData->inactivePets;
    for (const PetTO& pet : active) inactive.Put(pet.petId, active.Get(pet.petId));
    active.Clear();
    for (const protobuf::Str& id : audit.pets) {
        if (const Shared<PetTO> pet = inactive.Get(id)) active.Put(id, pet);
        inactive.Erase(id);
    }
}
void Take(const UseManaPotionAudit& audit, OfflineGame& game) {
    const PetsConfig& rules = *game.config.root->petsConfig;
    if (audit.isFreeManaPotion) game.player.gameData->lastFreeManaPotionUsage = game.nowMs;
    if (Shared<PetTO> pet = PetService::GetPlayerPet(audit.petId, game.player)) {
        RegainMana(*pet, game);
        pet->mana = std::min(pet->mana + rules.manaPerPotion, rules.maxMana);
    }
}
void Take(const UseXpPotionAudit& audit, OfflineGame& game) {
    const PetsConfig& rules = *game.config.root->petsConfig;
    if (Shared<PetTO> pet = PetService::GetPlayerPet(audit.petId, game.player)) {
        pet->xp += audit.smallPotion ? rules.xpPerBiscuit : rules.xpPerPotion;
    }
}
void Take(const LevelUpPetAudit& audit, OfflineGame& game) {
    Shared<PetTO> pet = PetService::GetPlayerPet(audit.petId, game.player);
    const PetLevelMatrix* next = pet ? game.config.GetPetLevelMatrix(pet->petId, pet->level + 1) : nullptr;
    if (!next) return;
    ++pet->level;
    pet->xp -= next->requiredXp;
}
void Take(const TradeCardsForChestAudit& audit, OfflineGame& game) {
    PlayerService::AddChests(*game.player.gameData, audit.chestId);
    game.player.gameData->rewardChests.Find(audit.chestId)->lastTradedTime = game.nowMs;
}
void Take(const ResetChestCooldownAudit& audit, OfflineGame& game) {
    if (RewardChestInfo* chest = game.player.gameData->rewardChests.Find(audit.chestId)) chest->lastTradedTime = 0;
}
void Take(const CompleteAchievementAudit& audit, OfflineGame& game) {
    game.player.gameData->achievementSetProgress.Put(audit.achievementSetId,
                                                     audit.achievementSetProgressAfter->Clone());
}

void Take(const ReadMailboxMailAudit& audit, OfflineGame& game) {
    if (auto* mail = game.player.social->mailboxMails.Find(audit.notificationId)) mail->unread = false;
}
void Take(const ClaimMailboxRewardAudit& audit, OfflineGame& game) {
    if (auto* mail = game.player.social->mailboxMails.Find(audit.notificationId))
        mail->unread = mail->unclaimed = false;
}

template <class Audit>
concept HasMoreToTake = requires(const Audit& audit, OfflineGame& game) {
    Take(audit, game);
};

// ---- Balances. What the server has given meanwhile stays: the client may not have known of it.

void TakeBalances(const CurrencyList& before, const CurrencyList& after, OfflineGame& game) {
    std::map<std::string, int64_t> changes;
    for (const CurrencyAmount& balance : after) changes[balance.currencyTemplateId.str()] += balance.amount;
    for (const CurrencyAmount& balance : before) changes[balance.currencyTemplateId.str()] -= balance.amount;
    for (const auto& [currency, change] : changes) {
        if (change == 0) continue;
        const bool isCard = PlayerCurrencyServiceV2::IsCardCurrency(CurrencyAmount(currency, change), game.config);
        Balances& balances = PlayerCurrencyServiceV2::BalancesOf(*game.player.coreInfo, isCard);
        const Shared<CurrencyAmount> balance = PlayerCurrencyService().GetCurrency(balances, currency);
        PlayerCurrencyService().TopUpCurrency(balances, currency, std::max(change, -balance->amount));
    }
}

struct Kind {
    const protobuf::ClassInfo* message;
    void (*take)(const protobuf::Message& audit, OfflineGame& game);
};
template <class Audit>
constexpr Kind Of() {
    return {&Audit::Info, [](const protobuf::Message& message, OfflineGame& game) {
                const auto& audit = static_cast<const Audit&>(message);
                if constexpr (requires { audit.currenciesAfter; }) {
                    TakeBalances(audit.currenciesBefore, audit.currenciesAfter, game);
                }
                if constexpr (HasMoreToTake<Audit>) Take(audit, game);
            }};
}

template <class... Audit, GameAuditChangeType... Type>
std::map<GameAuditChangeType, Kind> KindsOf(AuditChangeList<AuditChange<Audit, Type>...>) {
    return {{Type, Of<Audit>()}...};
}
const std::map<GameAuditChangeType, Kind>& Kinds() {
    static const std::map<GameAuditChangeType, Kind> all = KindsOf(AllAuditChanges());
    return all;
}

int64_t CoinsIn(const CurrencyList& balances) {
    int64_t coins = 0;
    for (const CurrencyAmount& balance : balances) {
        if (balance.currencyTemplateId == std::string_view(CurrencyId(CurrencyType::Standard))) coins += balance.amount;
    }
    return coins;
}

void CountForAwards(GameAuditChangeType type, OfflineGame& game) {
    static const std::map<GameAuditChangeType, StatType> counted = {
        {GameAuditChangeType::UpgradeLandFeature, StatType::Build},
        {GameAuditChangeType::FixLandFeature, StatType::Fix},
        {GameAuditChangeType::CompleteQuest, StatType::CompleteQuests},
        {GameAuditChangeType::ClaimCurrencyRewardAd, StatType::WatchAd},
        {GameAuditChangeType::RemoveMergeItemCooldown, StatType::UnlockCrates},
        {GameAuditChangeType::SendCardToFriend, StatType::SendGift},
        {GameAuditChangeType::SendSocialGiftToFriend, StatType::SendGift},
        {GameAuditChangeType::ProcessGiftCard, StatType::RecieveGift},
        {GameAuditChangeType::ProcessSocialGift, StatType::RecieveGift},
    };
    const auto stat = counted.find(type);
    if (stat != counted.end()) game.Count(stat->second);
}

// Those of the features. Made when the first registers: that may be before anything else here.
std::multimap<GameAuditChangeType, OfflineAudit>& Features() {
    static std::multimap<GameAuditChangeType, OfflineAudit> all;
    return all;
}

}  // namespace

bool RegisterOfflineAudit(GameAuditChangeType type, OfflineAudit take) {
    Features().emplace(type, std::move(take));
    return true;
}

void TakeAudit(GameAuditChangeType type, const protobuf::Message* audit, OfflineGame& game) {
    CountForAwards(type, game);
    if (const auto* moves = dynamic_cast<const MoveOrGenerateMergeItemsAudit*>(audit)) {
        const auto isDispensed = [](const MergeItemTO& item) {
            return item.mergeItemSource == MergeItemSource::GeneratorGen;
        };
        game.Count(StatType::Generate, std::ranges::count_if(moves->generatedItems, isDispensed));
    }
    // The attack or raid that the quest's reward is goes on at the next login when it is cut off.
    if (const auto* quest = dynamic_cast<const CompleteQuestAudit*>(audit)) {
        game.player.gameData->gameState = quest->gameStateAfter;
        game.Count(StatType::CollectCoins, CoinsIn(quest->currenciesAfter) - CoinsIn(quest->currenciesBefore));
    }
    const auto kind = Kinds().find(type);
    if (audit && !game.isClientsRecord && kind != Kinds().end()) kind->second.take(*audit, game);
    if (!audit) return;
    const auto [first, last] = Features().equal_range(type);
    for (auto feature = first; feature != last; ++feature) feature->second(*audit, game);
}

void TakeAudit(GameAuditChangeType type, std::string_view bytes, OfflineGame& game) {
    const auto kind = Kinds().find(type);
    if (kind == Kinds().end()) return TakeAudit(type, nullptr, game);
    const protobuf::AnyShared audit(kind->second.message->create());
    protobuf::MessageReader::MergeFrom(*audit.Get(), bytes);
    TakeAudit(type, audit.Get(), game);
}
