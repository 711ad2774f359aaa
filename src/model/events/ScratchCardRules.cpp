#include "model/EventNotes.h"
#include "model/MetaGame.h"
#include "model/PlayerCurrencyService.h"
#include "schema/currency_types.h"
#include "schema/event_games.h"
#include "schema/progress.h"

namespace {

class ScratchCardRules final : public MetaGameOf<ScratchCardMetaGameTemplate> {
public:
    using MetaGameOf::MetaGameOf;
    Levels GetAllRewards() const override { return event.rewards; }
    bool HasProgressiveRewards() const override { return !event.rewards.empty(); }
    bool CanResetCurrency(const PlayerTO&) const override { return false; }  // cards are sold for gems
    CurrencyList GiftAtStart() const override {
        CurrencyList cards;
        if (event.numberOfCardsAutoAwardedOnStart > 0) {
            cards.Add(protobuf::Make<CurrencyAmount>(std::string_view(CurrencyId(CurrencyType::ScratchCard)),
                                                     int64_t{event.numberOfCardsAutoAwardedOnStart}));
        }
        return cards;
    }
    MetaButtonProgressValues GetButtonProgressValue(const PlayerTO&, const MetaGameProgress& progress) const override {
        const MetaGameReward* next = event.rewards.Find(progress.lastClaimedLevel + 1);
        if (!next) return {.progress = 1, .maxProgress = 1};
        return {.progress = static_cast<int32_t>(NoteOf(progress, EventNote::Progressive).longValue),
                .maxProgress = static_cast<float>(next->progressAmountCost)};
    }
};

}  // namespace
META_GAME(ScratchCardRules)
