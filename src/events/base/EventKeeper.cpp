#include "events/base/EventKeeper.h"

#include "analytics/AnalyticsHelper.h"
#include "app/GameReloader.h"
#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "app/ServerTime.h"
#include "engine/core/Contains.h"
#include "engine/core/Milliseconds.h"
#include "events/base/EventRun.h"
#include "model/MetaGameService.h"
#include "net/AskServer.h"
#include "schema/board.h"
#include "schema/config.h"
#include "ui/RootUI.h"
#include "ui/rewards/UnseenRewards.h"

EventKeeper::EventKeeper(GlobalContext& context) : context(context) {
    context.onRecordReplaced.Add({this, [this](bool) {
                                      isRecordNew = true;
                                      gainWatch = {};
                                  }});
    StartRoutine(Watch());
}
// Events begin and end at full seconds. Whoever fights in the next moment does so in the new run.
Routine EventKeeper::Watch() {
    while (true) {
        const int64_t sinceFullMs = context.serverTime->NowMs() % SecondMS;
        co_await Wait{static_cast<double>(SecondMS - sinceFullMs) / SecondMS};
        KeepUp();
    }
}

void EventKeeper::KeepUp() {
    // Prizes are shown on the main screen. Once the game asks for a new login, that login pays and shows them.
    if (!context.rootUI || !context.rootUI->GetMainDialog() || context.gameReloader->IsAsking()) return;
    if (!isRecordNew && FindRuns() == runs) return;
    isRecordNew = false;
    onEnding();
    for (auto step : {&EventKeeper::PayWhatIsLeft, &EventKeeper::BeginRunWhenDue}) {
        for (const MetaGameTemplate& event : context.Config().metaGames) {
            if (!IsAnswerDue(event)) MetaGameService::Guard(event, [&] { (this->*step)(event); });
        }
    }
    std::vector<Run> found = FindRuns();
    if (found == runs) return;
    runs = std::move(found);
    onChanged();
}

bool EventKeeper::IsAnswerDue(const MetaGameTemplate& event) const {
    if (IsAnswerDueIn(context, event.id)) return true;
    const MetaGameProgress* run = context.Player().coreInfo->metaGameProgress.Find(event.id);
    if (!run) return false;
    const int64_t endMs = MetaGameService::GetEndTime(*context.player, context.Config(), event, run->startTime);
    return endMs <= context.serverTime->NowMs() && IsAnswerDueSince(context, endMs);
}

// A run that waits for an answer is listed as it was.
std::vector<EventKeeper::Run> EventKeeper::FindRuns() const {
    const PlayerTO& player = *context.player;
    const GameConfig& config = context.Config();
    const int64_t nowMs = context.serverTime->NowMs();
    std::vector<Run> found;
    for (const MetaGameTemplate& event : config.metaGames) {
        const auto before = std::ranges::find(runs, event.id.view(), &Run::eventId);
        if (before != runs.end() && IsAnswerDue(event)) {
            found.push_back(*before);
        } else if (MetaGameService::IsInProgress(player, config, event, nowMs, {.timeAfterEnd = true})) {
            found.push_back({event.id.str(), MetaGameService::GetStartTime(player, config, event, nowMs),
                             !MetaGameService::IsInProgress(player, config, event, nowMs)});
        }
    }
    return found;
}

// Pays also when the player was away as the event ended.
void EventKeeper::PayWhatIsLeft(const MetaGameTemplate& event) {
    const EventPrizes prizes =
        MetaGameService::PayWhatIsLeft(*context.player, event, context.Config(), context.serverTime->NowMs());
    if (prizes.IsEmpty()) return;
    context.analyticsHelper->LogGainCurrency("MetaGame", prizes.currencies, event.id);
    Rewards rewards{.currencies = prizes.currencies};
    for (const protobuf::Str& chest : prizes.chestIds) rewards.gachaIds.emplace_back(chest);
    const auto isTicket = [ticket = MetaGame::Of(event)->GetAssociatedCurrencyID()](const CurrencyAmount& prize) {
        return prize.currencyTemplateId == ticket;
    };
    const bool hasNoPrize = prizes.chestIds.empty() && std::ranges::all_of(prizes.currencies, isTicket);
    const bool isOnAgain = !IsOver(context, event);
    const std::string what = context.localisation->GetFormattedTranslation(
        hasNoPrize  ? isOnAgain ? "MetaGame_TicketOfLastTimeFormat" : "MetaGame_TicketBackFormat"
        : isOnAgain ? "MetaGame_PrizesOfLastTimeFormat"
                    : "MetaGame_PrizesLeftFormat",
        context.localisation->GetMetaGameName(event.nameTextId));
    ShowWhenFree(context, rewards, what);
}

// The items that merges bring along are drawn in advance. If an event begins and none of its own are among them, the
// list is emptied: the next merge asks for a new one, which has them.
static void AskForItemsOf(const MetaGameTemplate& event, PlayerGameDataTO& gameData, const GameConfig& config) {
    const auto isDrawn = [&](const ItemWeight& weight) {
        const ItemLevelTemplate* item = config.GetMergeItemLevelById(weight.groupIdAndLevel);
        return item && Contains(std::as_const(gameData).mergeGeneratesItemIds, item->id);
    };
    if (!event.itemWeights.empty() && std::ranges::none_of(event.itemWeights, isDrawn)) {
        gameData.mergeGeneratesItemIds.clear();
    }
}

// Each run has a record of its own. What some events need in it, only the server can draw.
void EventKeeper::BeginRunWhenDue(const MetaGameTemplate& event) {
    PlayerTO& player = *context.player;
    const GameConfig& config = context.Config();
    if (!MetaGameService::BeginRunWhenDue(player, event, config, context.serverTime->NowMs())) return;
    AskForItemsOf(event, *player.gameData, config);
    if (event.requireNewMetaGameProgressFromServer) AskForDraw(context, event);
}

void EventKeeper::ClaimReachedLevels() {
    if (gainWatch.HasGained(*context.Player().coreInfo)) onGained(::ClaimReachedLevels(context));
}
