#include "game/board/mysterybox/MiniGameService.h"

#include "analytics/AnalyticsHelper.h"
#include "app/GlobalContext.h"
#include "codec/Codec.h"
#include "game/board/items/MergeItemService.h"
#include "model/PlayerCurrencyService.h"
#include "model/PlayerService.h"
#include "model/Turns.h"
#include "schema/mini_game_requests.h"

void MiniGameService::Keep(const MiniGameTicketInfo& ticket) {
    Shared<MiniGameTicketInfo> kept = ticket.Clone();
    kept->ticketId = protobuf::NameOf(ticket.miniGameType);
    context.player->gameData->miniGameTickets.Put(kept->ticketId, kept);
}
void MiniGameService::Credit(const RespClaimMiniGameReward& prize) {
    secondsToNextTry = kFirstPauseSeconds;
    PlayerTO& player = *context.player;
    BeginFight(player, prize.gameStateAfterClaiming);
    if (prize.miniGameTicketInfo) Keep(*prize.miniGameTicketInfo);
    context.playerCurrencyService->TopUpCurrency(*player.coreInfo, prize.currenciesRewarded);
    PlayerService::AddChests(*player.gameData, prize.rewardChests);
    context.mergeItemService->CreateMergeItemCrates(prize.rewardCrates);
    context.analyticsHelper->LogMysteryBox(prize.gameStateAfterClaiming);
    context.analyticsHelper->LogGainCurrency("MysteryBox", prize.currenciesRewarded);
}
const MiniGameTicketInfo* MiniGameService::TicketFor(const std::string& miniGameId) const {
    return std::as_const(context.player->gameData->miniGameTickets).Find(miniGameId);
}
const MiniGameTicketInfo* MiniGameService::FindInProgressMiniGameTicket() const {
    for (const MiniGameTicketInfo& ticket : std::as_const(context.player->gameData->miniGameTickets)) {
        if (ticket.amount >= 1 && ticket.ticketStatus != TicketStatus::Rewarded) return &ticket;
    }
    return nullptr;
}
