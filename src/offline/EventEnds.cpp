#include "offline/EventEnds.h"

#include "config/GameConfig.h"
#include "model/MetaGameService.h"
#include "model/PlayerCurrencyService.h"
#include "model/PlayerService.h"
#include "schema/config.h"
#include "schema/progress.h"

namespace {

struct PaidEnd {
    Shared<MetaGameProgress> before;
    EventPrizes prizes;
};
struct PaidEnds {
    std::map<std::string, PaidEnd, std::less<>> ofEvents;
};

// Last, when what was heard has been credited: the player may have spent them.
void TakeBack(const EventPrizes& prizes, PlayerTO& player) {
    PlayerCoreTO& core = *player.coreInfo;
    for (const CurrencyAmount& prize : prizes.currencies) {
        const int64_t held = AmountOf(core, prize.currencyTemplateId);
        PlayerCurrencyService().TopUpCurrency(core, prize.currencyTemplateId, -std::min<int64_t>(prize.amount, held));
    }
    PlayerService::RemoveChests(*player.gameData, {prizes.chestIds.begin(), prizes.chestIds.end()});
}

}  // namespace

void EventEnds::BeginRunWhenDue(const MetaGameTemplate& event, OfflineGame& game) {
    const MetaGameProgress* last = game.Core().metaGameProgress.Find(event.id);
    if (last && last->startTime < MetaGameService::GetStartTime(game.player, game.config, event, game.nowMs)) {
        PayWhatIsLeft(event, game);
    }
    MetaGameService::BeginRunWhenDue(game.player, event, game.config, game.nowMs);
}

void EventEnds::PayWhatIsLeft(const MetaGameTemplate& event, OfflineGame& game) {
    const MetaGameProgress* run = game.Core().metaGameProgress.Find(event.id);
    if (!run) return;
    const Shared<MetaGameProgress> before = run->Clone();
    const EventPrizes prizes = MetaGameService::PayWhatIsLeft(game.player, event, game.config, game.nowMs);
    if (!prizes.IsEmpty()) game.memory.Of<PaidEnds>().ofEvents[event.id.str()] = {before, prizes};
}

void EventEnds::TakeAsBefore(std::string_view eventId, OfflineGame& game, const std::function<void()>& take) {
    auto& ends = game.memory.Of<PaidEnds>().ofEvents;
    const auto end = ends.find(eventId);
    const MetaGameTemplate* event = game.config.GetMetaGameById(eventId);
    const MetaGameProgress* run = game.Core().metaGameProgress.Find(eventId);
    if (end == ends.end() || !event || !run || run->startTime != end->second.before->startTime) return take();
    const PaidEnd paid = ends.extract(end).mapped();
    game.player.coreInfo->metaGameProgress.Put(eventId, paid.before);
    take();
    PayWhatIsLeft(*event, game);
    TakeBack(paid.prizes, game.player);
}
