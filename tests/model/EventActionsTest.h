// What a player does who takes part in all events.
#pragma once

#include "model/MetaGameService.h"
#include "model/PlayerCurrencyService.h"
#include "schema/progress.h"
#include "tests/model/ActionsTest.h"

struct EventActionsTest : ActionsTest {
    explicit EventActionsTest(const char* config)
        : ActionsTest(
              config,
              R"({"coreInfo": {"timeStartMetaGames": 1, "landProgress": {"landNumber": 5}}, "gameData": {}, "stats": {}})") {
    }
    void Hold(const char* amounts) {  // and nothing else
        core.currencies.Clear();
        context.playerCurrencyService->TopUpCurrency(core, Amounts(amounts));
    }
    template <class T>
    const T& Event(const char* id) {
        return dynamic_cast<const T&>(*context.Config().GetMetaGameById(id));
    }
    MetaGameProgress& Progress(const char* id) {
        return MetaGameService::GetMetaGameProgress(*context.player, *context.Config().GetMetaGameById(id),
                                                    context.Config(), Now());
    }
    PlayerCoreTO& core = *context.player->coreInfo;
};
