// The ladder: offers one above the other, some free. Each is sold so many times, then the next one opens.
#pragma once

#include "model/MetaGame.h"
#include "schema/shop.h"

class LadderRules : public MetaGameOf<LadderMetaGameTemplate> {
public:
    using MetaGameOf::MetaGameOf;

    size_t CurrentStage(const PlayerTO& player) const;  // the number of stages: all are bought
    int32_t PurchasesLeft(size_t stage, const PlayerTO& player) const;
    bool IsFree(size_t stage, const GameConfig& config) const;
    bool IsComplete(const PlayerTO& player) const override { return CurrentStage(player) >= event.stages.size(); }
    bool HasFreeStage(const PlayerTO& player, const GameConfig& config) const;  // whether the current one is free
    const BundleProductMatrix* ContentOf(size_t stage, const PlayerTO& player, const GameConfig& config) const;

    EventPrizes TakeWhatIsLeft(MetaGameProgress& progress, const PlayerCoreTO& core,
                               const GameConfig& config) const override;
};
