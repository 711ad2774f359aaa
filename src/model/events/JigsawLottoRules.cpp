#include "model/events/JigsawLottoRules.h"

#include <algorithm>

#include "model/EventNotes.h"
#include "model/events/LottoPrizes.h"

META_GAME(JigsawLottoRules)

std::vector<int32_t> JigsawLottoRules::StageLevels() const {
    std::vector<int32_t> levels;
    for (const MetaGameReward& stage : event.stageRewards) levels.push_back(stage.level);
    std::ranges::sort(levels);
    return levels;
}
const AdditionalMetaProgressInfo* JigsawLottoRules::DrawnPicture(const MetaGameProgress& progress) {
    const AdditionalMetaProgressInfo& drawn = NoteOf(progress, EventNote::InitialData);
    return drawn.numbers.empty() ? nullptr : &drawn;
}

// From the last stage that was claimed to the next one.
MetaButtonProgressValues JigsawLottoRules::GetButtonProgressValue(const PlayerTO& player,
                                                                  const MetaGameProgress& progress) const {
    const std::vector<int32_t> levels = StageLevels();
    if (levels.empty()) return {};
    int32_t claimed = 0;
    for (const int32_t stage : progress.roundsProgress) claimed = std::max(claimed, stage);
    auto next = std::ranges::upper_bound(levels, claimed);
    if (next == levels.end()) {
        --next;
        claimed = next == levels.begin() ? 0 : next[-1];
    }
    return {PiecesFound(player), static_cast<float>(*next), static_cast<float>(claimed), claimed};
}

EventPrizes JigsawLottoRules::TakeWhatIsLeft(MetaGameProgress& progress, const PlayerCoreTO& core,
                                             const GameConfig& config) const {
    return LottoPrizes::TakeReached(event.stageRewards, progress, core, config);
}
