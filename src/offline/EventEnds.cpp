#include "offline/EventEnds.h"

#include "config/GameConfig.h"
#include "model/MetaGameService.h"
#include "model/PlayerCurrencyService.h"
#include "model/PlayerService.h"
#include "schema/config.h"
#include "schema/currency.h"
#include "schema/device_files.h"
#include "schema/progress.h"

namespace {

auto& PaidEnds(OfflineGame& game) {
    return game.memory.Of<LastingServerMemory>().paidEnds;
}

// Last, when what was heard has been credited: the player may have spent them.
void TakeBack(const PaidEnd& prizes, PlayerTO& player) {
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
    if (prizes.IsEmpty()) return;
    Shared<PaidEnd> paid = protobuf::Make<PaidEnd>();
    paid->metaGameId = event.id;
    paid->before = before;
    paid->currencies = prizes.currencies;
    paid->chestIds = prizes.chestIds;
    PaidEnds(game).Put(event.id, paid);
}

void EventEnds::TakeAsBefore(std::string_view eventId, OfflineGame& game, const std::function<void()>& take) {
    Shared<PaidEnd> paid = PaidEnds(game).Get(eventId);
    const MetaGameTemplate* event = game.config.GetMetaGameById(eventId);
    const MetaGameProgress* run = game.Core().metaGameProgress.Find(eventId);
    if (!paid || !event || !run || run->startTime != paid->before->startTime) return take();
    PaidEnds(game).Erase(eventId);
    game.player.coreInfo->metaGameProgress.Put(eventId, paid->before);
    take();
    PayWhatIsLeft(*event, game);
    TakeBack(*paid, game.player);
}
