// How far the player is in events.
#include "engine/core/DateUtils.h"
#include "model/Days.h"
#include "model/EventNotes.h"
#include "model/MetaGameService.h"
#include "model/PlayerCurrencyService.h"
#include "model/PlayerService.h"
#include "schema/config.h"
#include "schema/currency.h"
#include "schema/event_requests.h"
#include "schema/land_progress.h"
#include "schema/tribe.h"

namespace {

MetaGameProgress& AddProgress(PlayerTO& player, const MetaGameTemplate& event, const GameConfig& config, int64_t nowMs,
                              const MetaGameProgress* last) {
    const int64_t startTime = MetaGameService::GetStartTime(player, config, event, nowMs);
    MetaGameProgress& added = player.coreInfo->metaGameProgress.Ensure(event.id, &MetaGameProgress::id);
    added.startTime = startTime;
    NoteOf(added, EventNote::MetaGameLandNumberOnStart).longValue = player.coreInfo->landProgress->landNumber;
    MetaGame::Of(event)->BeginRun(added, last);
    return added;
}

// Empties the balances that count in one run only. Tickets for games stay.
void EmptyBalances(PlayerCoreTO& core, const MetaGame& event) {
    const ITournamentMetaGame* tournament = event.AsTournament();
    const std::string_view own = event.GetAssociatedCurrencyID();
    const std::string_view points = tournament ? tournament->GetTournamentCurrencyID() : own;
    for (CurrencyAmount& balance : core.currencies) {
        const std::string_view id = balance.currencyTemplateId;
        const bool isTicket = id == own && id != points;
        if (id == points || (event.CountsCurrency(id) && !isTicket)) balance.amount = 0;
    }
}

// Whether any event has counted this currency before: two may collect the same one, also one that has left the
// configuration since.
bool HasCountedBefore(std::string_view currencyId, const PlayerCoreTO& core, const GameConfig& config) {
    return std::ranges::any_of(core.metaGameProgress, [&](const MetaGameProgress& progress) {
        const MetaGameTemplate* event = config.GetMetaGameById(progress.id);
        return !event || MetaGame::Of(*event)->CountsCurrency(currencyId);
    });
}

}  // namespace

MetaGameProgress& MetaGameService::GetMetaGameProgress(PlayerTO& player, const MetaGameTemplate& event,
                                                       const GameConfig& config, int64_t nowMs) {
    MetaGameProgress* known = player.coreInfo->metaGameProgress.Find(event.id);
    return known ? *known : AddProgress(player, event, config, nowMs, nullptr);
}

EventPrizes MetaGameService::PayWhatIsLeft(PlayerTO& player, const MetaGameTemplate& event, const GameConfig& config,
                                           int64_t nowMs) {
    PlayerCoreTO& core = *player.coreInfo;
    MetaGameProgress* last = core.metaGameProgress.Find(event.id);
    const bool isOver = last && (last->startTime < GetStartTime(player, config, event, nowMs) ||
                                 !IsInProgress(player, config, event, nowMs));
    if (!isOver) return {};
    EventPrizes prizes = MetaGame::Of(event)->TakeWhatIsLeft(*last, core, config);
    PlayerCurrencyService().TopUpCurrency(core, prizes.currencies);
    PlayerService::AddChests(*player.gameData, prizes.chestIds);
    return prizes;
}

bool MetaGameService::HasBegun(const PlayerTO& player, const MetaGameTemplate& event, const GameConfig& config,
                               int64_t nowMs) {
    const MetaGameProgress* run = player.coreInfo->metaGameProgress.Find(event.id);
    return run && run->startTime >= GetStartTime(player, config, event, nowMs);
}
bool MetaGameService::BeginRunWhenDue(PlayerTO& player, const MetaGameTemplate& event, const GameConfig& config,
                                      int64_t nowMs) {
    if (HasBegun(player, event, config, nowMs)) return false;
    auto& all = player.coreInfo->metaGameProgress;
    const Shared<MetaGameProgress> last = all.Get(event.id);
    PayWhatIsLeft(player, event, config, nowMs);
    all.Erase(event.id);  // with it, a piggy bank that was taken would not run again
    if (!IsInProgress(player, config, event, nowMs)) {
        if (last) all.Put(event.id, last);
        return false;
    }
    const auto behaviour = MetaGame::Of(event);
    const ITournamentMetaGame* tournament = behaviour->AsTournament();
    const bool isBoardOver =
        tournament && tournament->RequestEndTime(player, config, nowMs);  // what it counted is past
    const bool hasRemains = last || HasCountedBefore(behaviour->GetAssociatedCurrencyID(), *player.coreInfo, config);
    if (hasRemains && (isBoardOver || behaviour->CanResetCurrency(player))) {
        EmptyBalances(*player.coreInfo, *behaviour);
    }
    PlayerCurrencyService().TopUpCurrency(*player.coreInfo, behaviour->GiftAtStart());
    MetaGameProgress& begun = AddProgress(player, event, config, nowMs, last.get());
    if (!last) return true;
    // The player may still leave a land that was completed in the last run.
    const int64_t completedLand = NoteOf(std::as_const(*last), kCompletedLandNote).longValue;
    if (completedLand > 0) NoteOf(begun, kCompletedLandNote).longValue = completedLand;
    return true;
}

void MetaGameService::UpdateMetaGameProgress(PlayerCoreTO& core, const MetaGameProgress& fromServer) {
    MetaGameProgress* known = core.metaGameProgress.Find(fromServer.id);
    if (!known || known == &fromServer) return;
    known->roundsProgress.clear();
    known->MergeFrom(*fromServer.Clone());
}
void MetaGameService::TakeDrawnProgress(PlayerCoreTO& core, const MetaGameProgress& fromServer) {
    MetaGameProgress* known = core.metaGameProgress.Find(fromServer.id);
    if (!known) return;
    const protobuf::List<int32_t> claimed = known->roundsProgress;
    const int32_t claimedLevel = known->lastClaimedLevel;
    UpdateMetaGameProgress(core, fromServer);
    known->lastClaimedLevel = claimedLevel;
    const bool isCard = std::ranges::any_of(known->roundsProgress, [](int32_t number) { return number < 0; });
    if (!isCard) known->roundsProgress = claimed;  // the server draws a bingo's card, which has a free place
}
void MetaGameService::UpdateMetaGameProgress(PlayerCoreTO& core,
                                             const protobuf::MessageList<MetaGameProgress>& fromServer) {
    for (const MetaGameProgress& progress : fromServer) UpdateMetaGameProgress(core, progress);
}

void MetaGameService::IncreaseClaimedLevel(PlayerTO& player, const MetaGameTemplate& event, const GameConfig& config,
                                           int64_t nowMs) {
    ++GetMetaGameProgress(player, event, config, nowMs).lastClaimedLevel;
}
int32_t MetaGameService::GetProgressLevel(const PlayerCoreTO& core, std::string_view eventId) {
    const MetaGameProgress* progress = core.metaGameProgress.Find(eventId);
    return progress ? progress->lastClaimedLevel + 1 : 1;
}
int32_t MetaGameService::CalculateCurrentStageIndex(const LadderMetaGameTemplate& ladder, const PlayerTO& player) {
    const MetaGameProgress* progress = player.coreInfo->metaGameProgress.Find(ladder.id);
    if (!progress) return 0;
    int32_t stage = 0, end = 0;
    for (const LadderStage& next : ladder.stages) {
        end += next.numberInStage;
        if (progress->lastClaimedLevel < end) break;
        ++stage;
    }
    return stage;
}

int32_t MetaGameService::GetRewardLandNumber(std::string_view eventId, const PlayerCoreTO& core) {
    const MetaGameProgress* progress = core.metaGameProgress.Find(eventId);
    const int64_t landOnStart = progress ? NoteOf(*progress, EventNote::MetaGameLandNumberOnStart).longValue : 0;
    return landOnStart > 0 ? static_cast<int32_t>(landOnStart) : core.landProgress->landNumber;
}

int64_t MetaGameService::GetAdditionalRewardStartTime(const MetaGameTemplate& event, const PlayerTO& player,
                                                      const GameConfig& config, int64_t nowMs) {
    const MetaGameProgress* progress = player.coreInfo->metaGameProgress.Find(event.id);
    return progress && progress->lastClaimedTime > 0 ? progress->lastClaimedTime
                                                     : GetStartTime(player, config, event, nowMs);
}
int64_t MetaGameService::GetAdditionalRewardEndTime(const MetaGameTemplate& event, const MetaGameReward& reward,
                                                    const PlayerTO& player, const GameConfig& config, int64_t nowMs) {
    return GetAdditionalRewardStartTime(event, player, config, nowMs) +
           DateUtils::MinutesToMillis(reward.minsToClaimAdditionalRewards);
}

// ---- Points

int64_t MetaGameService::GetProgressiveAmount(PlayerTO& player, const MetaGameTemplate& event, const GameConfig& config,
                                              int64_t nowMs) {
    return NoteOf(std::as_const(GetMetaGameProgress(player, event, config, nowMs)), EventNote::Progressive).longValue;
}
void MetaGameService::UpdateMetaGameProgressives(const protobuf::MessageList<ProgressiveMetaGameReward>& gained,
                                                 PlayerTO& player, const GameConfig& config, int64_t nowMs) {
    for (const ProgressiveMetaGameReward& gain : gained) {
        const MetaGameTemplate* event = config.GetMetaGameById(gain.metaGameId);
        if (!event) continue;
        MetaGameProgress& progress = GetMetaGameProgress(player, *event, config, nowMs);
        NoteOf(progress, EventNote::Progressive).longValue += gain.progressiveRewardGain;
        MetaGame::Of(*event)->OnPointsGained(progress);
    }
}
void MetaGameService::UpdateMetaGameProgressivesAfterClaim(std::string_view eventId, int32_t spentPoints,
                                                           PlayerTO& player, const GameConfig& config, int64_t nowMs) {
    const MetaGameTemplate* event = config.GetMetaGameById(eventId);
    if (!event) return;
    MetaGameProgress& progress = GetMetaGameProgress(player, *event, config, nowMs);
    AdditionalMetaProgressInfo& points = NoteOf(progress, EventNote::Progressive);
    if (points.longValue > 0) points.longValue -= spentPoints;
}
protobuf::MessageList<ProgressiveMetaGameReward> MetaGameService::PointsOfMerge(const PlayerTO& player,
                                                                                const GameConfig& config, int64_t nowMs,
                                                                                int64_t merge) {
    protobuf::MessageList<ProgressiveMetaGameReward> gained;
    for (const MetaGameTemplate& event : config.metaGames) {
        const int32_t points = MetaGame::Of(event)->PointsOfMerge(player, merge);
        if (points == 0 || !IsInProgress(player, config, event, nowMs)) continue;
        ProgressiveMetaGameReward& gain = gained.Add();
        gain.metaGameId = event.id;
        gain.progressiveRewardGain = points;
    }
    return gained;
}

int64_t MetaGameService::PointsTowardsNextLevel(const PlayerCoreTO& core, const MetaGame& event,
                                                int32_t lastClaimedLevel) {
    int64_t points = AmountOf(core, event.GetAssociatedCurrencyID());
    const MetaGame::Levels levels = event.GetAllRewards();
    for (int32_t level = 1; level <= lastClaimedLevel; ++level) {
        const MetaGameReward* claimed = levels.Find(level);
        if (!claimed) break;
        if (!claimed->cost.empty()) points -= claimed->cost[0].amount;
    }
    return points;
}

MetaGameService::FriendMessageReward MetaGameService::GetFriendMessageMetaGameTemplateReward(
    const FriendMessageMetaGameTemplate& event, const GameConfig& config, const PlayerTO& player, int32_t previousLevel,
    int32_t latestLevel) {
    FriendMessageReward reached;
    for (size_t i = 0; i < event.rewardInfo.size(); ++i) {
        const RewardInfo& tier = event.rewardInfo[i];
        if (tier.requiredAmount <= previousLevel || tier.requiredAmount > latestLevel) continue;
        reached.rewardIndex = static_cast<int32_t>(i);
        const auto amounts =
            config.GetRewardKeyCurrencyAmounts(tier.rewardKeys, player.coreInfo->landProgress->landNumber);
        for (size_t k = 0; k < amounts.size(); ++k) reached.currencyAmounts.Add(amounts.At(k));
    }
    return reached;
}

// ---- Help from the tribe

MetaTribeHelpProgress& MetaGameService::GetMetaGameTribeHelpProgress(PlayerCoreTO& core, std::string_view eventId,
                                                                     int64_t nowMs) {
    auto& all = core.playerTribeInfo.Ensure().metaTribeHelpProgresses;
    const bool isNew = !all.Contains(eventId);
    MetaTribeHelpProgress& progress = all.Ensure(eventId, &MetaTribeHelpProgress::metaGameId);
    if (isNew) progress.lastResetTimeMetaRequest = EndOfDay(nowMs);
    return progress;
}
void MetaGameService::UpdateProgressIfRequired(PlayerCoreTO& core, std::string_view eventId, int64_t nowMs) {
    if (!core.playerTribeInfo) return;
    MetaTribeHelpProgress* progress = core.playerTribeInfo->metaTribeHelpProgresses.Find(eventId);
    if (!progress || progress->lastResetTimeMetaRequest >= nowMs) return;
    progress->amountMetaRequestToday = 0;
    progress->lastResetTimeMetaRequest = EndOfDay(nowMs);
}
