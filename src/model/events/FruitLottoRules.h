// The fruit lotto: each column of the market asks for its fruits and pays a reward. Who has gathered enough baskets
// besides sends everything to market, once.
#pragma once

#include "engine/core/Contains.h"
#include "model/MetaGame.h"
#include "schema/progress.h"
#include "schema/tournaments.h"

class FruitLottoRules : public MetaGameOf<FruitLottoTournamentMetaGameTemplate> {
public:
    using MetaGameOf::MetaGameOf;

    bool CanCallBingo(const PlayerCoreTO& core, const MetaGameProgress& progress) const;
    static bool HasCalledBingo(const MetaGameProgress& progress) { return progress.lastClaimedLevel == 1; }

    bool CountsCurrency(std::string_view currencyId) const override {  // the baskets and all fruits
        const auto& fruits = event.associatedCurrencies;
        return MetaGameOf::CountsCurrency(currencyId) || Contains(fruits, currencyId);
    }
    bool IsComplete(const PlayerTO& player) const override;
    MetaButtonProgressValues GetButtonProgressValue(const PlayerTO& player, const MetaGameProgress&) const override;
    // Full columns, and baskets that nobody has sent to market: they go there by themselves.
    EventPrizes TakeWhatIsLeft(MetaGameProgress& progress, const PlayerCoreTO& core,
                               const GameConfig& config) const override;
};
