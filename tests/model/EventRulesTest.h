// Rules of events over a player who takes part in all of them.
#pragma once

#include "model/MetaGameService.h"
#include "model/PlayerCurrencyService.h"
#include "schema/progress.h"
#include "tests/model/RulesTest.h"

struct EventRulesTest : RulesTest {
    explicit EventRulesTest(const char* config)
        : RulesTest(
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
