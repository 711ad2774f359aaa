#include "offline/Logins.h"

#include "config/CardSetTemplate.h"
#include "engine/device/Resources.h"
#include "model/BoardRecord.h"
#include "model/BundleInfoTO.h"
#include "model/MetaGameService.h"
#include "model/PlayerCurrencyService.h"
#include "model/PlayerHelper.h"
#include "model/PlayerService.h"
#include "offline/BoardItems.h"
#include "offline/Draws.h"
#include "offline/InventedPlayers.h"
#include "offline/PurchaseAnswers.h"
#include "schema/chests.h"
#include "schema/currency_types.h"
#include "schema/daily.h"
#include "schema/event_games.h"
#include "schema/friends.h"
#include "schema/land_progress.h"
#include "schema/model_types.h"
#include "schema/progress.h"
#include "schema/shop.h"

using protobuf::Make;

namespace {

void AddRecentEvents(protobuf::MessageList<EventInfo>& events, int64_t nowMs) {
    constexpr int kEvents = 20;
    for (int i = 0; i < kEvents; ++i) {
        EventInfo& event = events.Add();
        event.playerInfo = CreateRandomPlayerInfo();
        event.time = nowMs - Random::Between(1'000, 999'999'999);
        event.eventType = Random::Below(2) == 0 ? EventType::Attack : EventType::Raid;
        event.amount = Random::Below(4) == 0 ? 50'000 : Random::Between(100'000, 4'999'999);
        event.notificationId = NewGuid();
    }
    std::ranges::stable_sort(events.elements, {}, [](const protobuf::AnyShared& event) {
        return static_cast<const EventInfo&>(*event.Get()).time;
    });
}

// Gives the first cards of each set that is open: from none of them up to all.
void AddCards(PlayerCoreTO& core, const GameConfig& config) {
    constexpr int kCopies = 5, kWildCards = 7;
    const PlayerCurrencyService balances;
    if (!PlayerHelper::IsCollectionsUnlocked(core, config)) return;
    for (const CardSetTemplate& set : config.cardSets) {
        if (set.unlockLevel > core.landProgress->landNumber) continue;
        const int owned = Random::Between(0, static_cast<int>(set.currencyTemplateIds.size()));
        for (size_t i = 0; i < static_cast<size_t>(owned); ++i) {
            balances.TopUpCurrency(core.lessUsedCurrencies, set.currencyTemplateIds[i], kCopies);
        }
    }
    for (const CurrencyTemplate* wildCard : config.GetSortedWildCards()) {
        balances.TopUpCurrency(core, wildCard->id, kWildCards);
    }
}

void AddScratchCards(OfflineGame& game) {
    constexpr int kScratchCards = 5;
    const auto* event = MetaGameService::GetFirstMetaGameTemplateOfType<ScratchCardMetaGameTemplate>(game.config);
    if (!event) return;
    game.ProgressOf(*event);
    PlayerCurrencyService().TopUpCurrency(*game.player.coreInfo, CurrencyType::ScratchCard, kScratchCards);
}

}  // namespace

Shared<PlayerTO> NewPlayer(const GameConfig& config, int64_t nowMs, const char* file) {
    const auto bytes = Resources::Read(file);
    if (!bytes) throw std::runtime_error("this build has no player to start with");
    Shared<PlayerTO> player = protobuf::MessageReader::Read<PlayerTO>(*bytes);
    player->stats.Ensure().installTime = nowMs;
    const InitPlayerConfig& start = *config.root->newPlayerConfig;
    auto& balances = player->coreInfo->currencies;
    for (const CurrencyAmount& amount : start.initialCurrencies) {
        if (!balances.Find(amount.currencyTemplateId)) balances.Put(amount.currencyTemplateId, amount.Clone());
    }
    PlayerGameDataTO& gameData = *player->gameData;
    gameData.playerSettings = config.root->defaultPlayerSettings->Clone();
    gameData.activeQuests = start.initialQuestIds;
    const int64_t stars = AmountOf(*player->coreInfo, CurrencyType::Stars);
    for (const MergeItemTO& known : start.initialMergeItems) {
        Shared<MergeItemTO> item = known.Clone();
        const ItemLevelTemplate* level = config.GetMergeItemLevel(item->groupId, item->level);
        if (const auto* generator = level ? config.GetMergeGeneratorTemplate(level->generatorId) : nullptr) {
            GeneratorInfo& state = item->generatorInfo.Ensure();
            state.generatorId = generator->generatorId;
            for (const GeneratorOutputTO& output : generator->initialOutputs)
                state.generatorOutputs.Add(output.Clone());
        }
        const bool isLifted = BoardRecord::DoesMergeItemNeedUpdateByLevel(*item, stars);
        if (!isLifted || BoardRecord::LiftCover(*item)) gameData.mergeItems.Add(item);
    }
    return player;
}

static void AddPastFights(OfflineGame& game) {
    PlayerSocialDataTO& social = *game.player.social;
    constexpr int32_t kMostToAvenge = 100;
    for (int i = 0; i < std::min(int32_t{game.config.root->revengePlayerListSize}, kMostToAvenge); ++i) {
        const Shared<PlayerInfoTO> attacker = CreateRandomPlayerInfo();
        AddPeaceShieldToPlayerWithProbability(*Shared<PlayerInfoTO>(attacker), game.config, game.nowMs);
        social.revengePlayers.Add(attacker);
    }
    AddRecentEvents(social.recentEvents, game.nowMs);
}

void ChooseTarget(OfflineGame& game) {
    Shared<PlayerLandInfoTO>& target = game.player.social->targetPlayer;
    if (!target) target = CreateRandomTarget(game.config, game.player, game.nowMs, {.guaranteeUpgraded = true});
}

void FillNewPlayer(OfflineGame& game) {
    const GameConfig& config = game.config;
    PlayerTO& player = game.player;
    PlayerGameDataTO& gameData = *player.gameData;
    const bool hasPlayed = PlayerService::HasCompletedInitialTutorial(player, config);  // else nothing has happened yet
    if (hasPlayed) AddPastFights(game);
    ChooseTarget(game);
    WelcomeByMail(game);
    PurchaseAnswers::ListOffers(game);
    for (BundleInfoTO& offer : gameData.bundles) offer.lastShowUpTime = game.nowMs;  // nobody buys in the first minutes
    AddCards(*player.coreInfo, config);
    AddScratchCards(game);
    RefillGenerators(gameData, config);
    gameData.lastClaimedFreeEnergies = game.nowMs;
    // Today's gifts are enough.
    player.coreInfo->nextLoginTime = NextLoginDay(*config.root->dailyLoginConfig, game.nowMs);
    gameData.mergeGeneratesItemIds = DrawMergeBonuses(
        player, config, game.nowMs, config.root->mergeBoardConfig->numberOfMergeGenerationResultsToStore);
}

void RefillGenerators(PlayerGameDataTO& gameData, const GameConfig& config) {
    for (MergeItemTO& item : gameData.mergeItems) {
        if (!item.generatorInfo || !std::as_const(item.generatorInfo)->generatorOutputs.empty()) continue;
        const GeneratorTemplate* generator = config.GetMergeGeneratorTemplate(item.generatorInfo->generatorId);
        if (generator) AddOutputs(config, *generator, generator->cacheReqSize, *item.generatorInfo);
    }
}
