#include "model/ChestCards.h"

#include "model/MetaGameService.h"
#include "schema/events.h"

// Never less than the event promises: half of three cards are two.
int32_t CardsWithEvents(int32_t usual, const PlayerTO& player, const GameConfig& config, int64_t nowMs) {
    for (const auto* event :
         MetaGameService::GetInProgressMetaGamesOfType<ChestRewardsMetaGameTemplate>(player, config, nowMs)) {
        usual = (usual * event->numberOfChestRewardsPercentage + 99) / 100;
    }
    return usual;
}
