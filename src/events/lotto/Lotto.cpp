#include "model/MetaGame.h"
#include "schema/currency.h"
#include "schema/progress.h"
#include "schema/tournaments.h"

namespace {

// Each column asks for its fruits.
class FruitLotto final : public MetaGameOf<FruitLottoTournamentMetaGameTemplate> {
public:
    using MetaGameOf::MetaGameOf;
    MetaButtonProgressValues GetButtonProgressValue(const PlayerTO& player, const MetaGameProgress&) const override {
        int64_t owned = 0, wanted = 0;
        for (const MetaGameReward& column : event.columnRewards) {
            for (const CurrencyAmount& fruit : column.cost) {
                owned += Balance(player, fruit.currencyTemplateId);
                wanted += fruit.amount;
            }
        }
        return {.progress = static_cast<int32_t>(owned), .maxProgress = static_cast<float>(wanted)};
    }
};

// Pieces uncover a picture; a stage is reached with so many of them.
class JigsawLotto final : public MetaGameOf<JigsawLottoTournamentMetaGameTemplate> {
public:
    using MetaGameOf::MetaGameOf;
    MetaButtonProgressValues GetButtonProgressValue(const PlayerTO& player,
                                                    const MetaGameProgress& progress) const override {
        std::vector<int32_t> stages = {0};
        for (const MetaGameReward& stage : event.stageRewards) stages.push_back(stage.level);
        if (stages.size() == 1) return {};
        std::sort(stages.begin(), stages.end());
        int32_t claimed = 0;
        for (const int32_t stage : progress.roundsProgress) claimed = std::max(claimed, stage);
        const auto next = std::upper_bound(stages.begin(), stages.end(), claimed);
        const bool isComplete = next == stages.end();
        const int32_t from = isComplete ? stages[stages.size() - 2] : claimed, to = isComplete ? stages.back() : *next;
        return {Balance(player, event.associatedCurrency), static_cast<float>(to), static_cast<float>(from), from};
    }
};

}  // namespace
META_GAME(FruitLotto)
META_GAME(JigsawLotto)
