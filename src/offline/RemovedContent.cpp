#include "config/GameConfig.h"
#include "offline/Logins.h"
#include "schema/board.h"
#include "schema/items.h"
#include "schema/mini_games.h"
#include "schema/model_types.h"
#include "schema/quests.h"

void ClearRemovedContent(OfflineGame& game) {
    PlayerGameDataTO& gameData = *game.player.gameData;
    std::erase_if(gameData.activeQuests, [&](const protobuf::Str& id) { return !game.config.GetQuestById(id); });
    const auto isRemoved = [&](const MergeItemTO& item) {
        const bool isSeen =
            item.mergeItemStatus == MergeItemStatus::Open || item.mergeItemStatus == MergeItemStatus::Locked;
        return isSeen && !game.config.GetMergeItemLevel(item.groupId, item.level);  // a cover lifts by itself
    };
    for (auto* items : {&gameData.mergeItems, &gameData.crateHolder, &gameData.inventoryMergeItems}) {
        for (size_t i = items->size(); i-- > 0;) {
            if (isRemoved(std::as_const(*items)[i])) items->Erase(i);
        }
    }
    for (MiniGameTicketInfo& ticket : gameData.miniGameTickets) {
        if (!game.config.miniGames.Find(ticket.ticketId)) {
            gameData.miniGameTickets.Erase(ticket.ticketId);
            continue;
        }
        const bool isDrawn = ticket.ticketStatus == TicketStatus::InUse;
        if (isDrawn && !game.config.miniGamePrizes.Find(ticket.prizeId)) ticket.ticketStatus = TicketStatus::NotInUse;
    }
}
