// Delivering a quest: the items go, the player is paid, and the server hears of it.
//
//     if (const auto delivery = DeliverQuest(context, quest, items)) Show(delivery->rewards);
#pragma once

#include <optional>
#include <vector>

#include "model/PlayerCurrencyService.h"
#include "schema/forward/quests.h"

class GlobalContext;

CurrencyList GetQuestRewards(const GlobalContext& context, const QuestTemplate& quest);  // on the player's land

struct QuestDelivery {
    CurrencyList rewards;                          // all that was credited
    Shared<CurrencyAmount> coinsOfPet = {};        // one of them, besides those of the quest
    Shared<CurrencyAmount> energyForShields = {};  // one of them, in place of shields that find no room
};
bool HasRoomForShield(GlobalContext& context);

// `items` are open ones on the board, one for each that the quest asks for. Empty: they are not what it asks for, and
// nothing has changed.
[[nodiscard]] std::optional<QuestDelivery> DeliverQuest(GlobalContext& context, const QuestTemplate& quest,
                                                        const std::vector<Shared<MergeItemTO>>& items);
