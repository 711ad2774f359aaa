// A player on land 5 of the real configuration.
#pragma once

#include "model/PlayerCurrencyService.h"
#include "schema/currency_types.h"
#include "tests/model/ActionsTest.h"

class SessionTest : public ActionsTest {
protected:
    SessionTest()
        : ActionsTest(nullptr, R"({"playerId": "anna",
              "coreInfo": {"auditSeq": 41, "landProgress": {"landNumber": 5},
                           "currencies": [{"currencyTemplateId": "Spins", "amount": 2}]},
              "gameData": {}, "social": {}, "stats": {}})") {
        run.Advance(2);  // what begins with the day has begun
    }

    int64_t Balance(CurrencyType type) {
        return context.playerCurrencyService->GetTotalAvailableCurrencyAmount(*context.player->coreInfo, type);
    }
    int64_t Spins() { return Balance(CurrencyType::Spins); }
};
