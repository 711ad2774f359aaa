#include "events/minigames/MiniGameService.h"

#include "app/GlobalContext.h"
#include "codec/Codec.h"
#include "schema/player.h"

void MiniGameService::Keep(const MiniGameTicketInfo& ticket) {
    Shared<MiniGameTicketInfo> kept = ticket.Clone();
    kept->ticketId = protobuf::NameOf(ticket.miniGameType);
    context.player->gameData->miniGameTickets.Put(kept->ticketId, kept);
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
