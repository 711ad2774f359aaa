#include "events/base/ChestBonus.h"

#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "app/ServerTime.h"
#include "engine/core/UpperCase.h"
#include "model/MetaGameService.h"
#include "schema/events.h"

ChestBonus BonusOfEvents(const GlobalContext& context) {
    ChestBonus bonus;
    for (const auto* event : MetaGameService::GetInProgressMetaGamesOfType<ChestRewardsMetaGameTemplate>(
             *context.player, context.Config(), context.serverTime->NowMs())) {
        bonus.percent += event->numberOfChestRewardsPercentage - 100;
        if (!bonus.eventName.empty()) continue;
        for (const char letter : UpperCase(context.localisation->GetMetaGameName(event->nameTextId))) {
            bonus.eventName += letter == ' ' ? "~\n" : std::string(1, letter);
        }
    }
    return bonus;
}
