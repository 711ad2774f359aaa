#include "game/quests/QuestActions.h"

#include "analytics/AnalyticsHelper.h"
#include "app/GlobalContext.h"
#include "engine/core/Contains.h"
#include "game/board/items/MergeItemService.h"
#include "game/pets/PetService.h"
#include "net/AuditChange.h"
#include "net/AuditedCurrencies.h"
#include "net/Enact.h"
#include "schema/config.h"
#include "schema/currency_types.h"
#include "schema/land_progress.h"
#include "schema/model_types.h"
#include "schema/pets.h"
#include "schema/progress.h"
#include "schema/progress_audits.h"
#include "schema/quests.h"

CurrencyList GetQuestRewards(const GlobalContext& context, const QuestTemplate& quest) {
    const int32_t land = context.LandNumber();
    CurrencyList rewards;
    for (const CurrencyAmount& reward : context.Config().GetRewardKeyCurrencyAmounts(quest.rewardKeys, land)) {
        rewards.Add(reward.Clone());  // a copy: the configuration keeps its own
    }
    return rewards;
}

static bool AreWhatItWants(const QuestTemplate& quest, const std::vector<Shared<MergeItemTO>>& items,
                           const MergeItemService& board) {
    std::vector<std::string> wanted, given;
    for (const protobuf::Str& itemId : quest.itemLevelsRequired) wanted.emplace_back(itemId);
    for (const Shared<MergeItemTO>& item : items) {
        const bool isFree = item->mergeItemStatus == MergeItemStatus::Open && item->bubbleStartTime == 0;
        if (isFree && board.GetMergeItem(*item->position) == item) given.push_back(item->groupIdAndLevel());
    }
    std::sort(wanted.begin(), wanted.end());
    std::sort(given.begin(), given.end());
    return wanted == given;
}

bool HasRoomForShield(GlobalContext& context) {
    constexpr int64_t kMostWithRoom = 2;
    return context.playerCurrencyService->GetTotalAvailableCurrencyAmount(*context.player->coreInfo,
                                                                          CurrencyType::Shields) <= kMostWithRoom;
}

// A player without room for another shield gets the energy that the items have cost instead.
static void ConvertShields(const QuestTemplate& quest, GlobalContext& context, QuestDelivery& delivery) {
    const auto isShield = [](const auto& one) {
        return Shared<CurrencyAmount>(one)->currencyTemplateId == std::string_view(CurrencyId(CurrencyType::Shields));
    };
    if (HasRoomForShield(context) || std::erase_if(delivery.rewards.elements, isShield) == 0) return;
    delivery.energyForShields = protobuf::Make<CurrencyAmount>(std::string_view(CurrencyId(CurrencyType::Energy)),
                                                               PlayerCurrencyServiceV2::CalcUsedEnergyQuest(quest));
    delivery.rewards.Add(delivery.energyForShields);
}

std::optional<QuestDelivery> DeliverQuest(GlobalContext& context, const QuestTemplate& quest,
                                          const std::vector<Shared<MergeItemTO>>& items) {
    PlayerTO& player = *context.player;
    PlayerCoreTO& core = *player.coreInfo;
    MergeItemService& board = *context.mergeItemService;
    const PetService& pets = *context.petService;
    const auto& active = player.gameData->activeQuests;
    if (!Contains(active, quest.questId) || !AreWhatItWants(quest, items, board)) return {};

    board.SendMoveOrGenerateMergeItemsAudit();  // the server must know where they are
    const auto change = std::make_shared<CompleteQuestAuditChange>();
    for (const Shared<MergeItemTO>& item : items) {
        change->audit.itemPositionsUsed.Add(item->position->Clone());
        board.RemoveMergeItem(item);
    }

    QuestDelivery delivery{GetQuestRewards(context, quest)};
    ConvertShields(quest, context, delivery);
    const std::string_view pet = pets.GetPetId<QuestPetTemplate>();
    const bool usesPet = !pet.empty() && pets.IsPetActiveAndUsable<QuestPetTemplate>(player);
    const int64_t bonus = usesPet ? pets.GetQuestBonusCoins(delivery.rewards, pet) : 0;
    if (bonus > 0) {
        delivery.coinsOfPet =
            protobuf::Make<CurrencyAmount>(std::string_view(CurrencyId(CurrencyType::Standard)), bonus);
        delivery.rewards.Add(delivery.coinsOfPet);
    }

    const AuditedCurrencies currencies(core.currencies);
    context.playerCurrencyService->TopUpCurrency(core, delivery.rewards);
    context.analyticsHelper->LogCompleteQuest(quest, delivery.rewards);
    context.analyticsHelper->LogGainCurrency("Quest", delivery.rewards, quest.questId);
    change->audit.questId = quest.questId;
    change->audit.gameStateAfter = quest.gameStateAfterClaiming;
    change->audit.usedPet = usesPet;
    Enact(context, change, currencies);
    if (usesPet) pets.TryLevelUpPet(pet);
    return delivery;
}
