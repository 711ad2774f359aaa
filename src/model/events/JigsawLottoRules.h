// The jigsaw: each piece that the player finds uncovers a part of a picture. Which picture, and in which order its
// pieces come, the server has drawn into the player's record.
#pragma once

#include "model/MetaGame.h"
#include "schema/progress.h"
#include "schema/tournaments.h"

class JigsawLottoRules : public MetaGameOf<JigsawLottoTournamentMetaGameTemplate> {
public:
    using MetaGameOf::MetaGameOf;

    int32_t TotalNumPieces() const { return event.width * event.height; }
    int32_t PiecesFound(const PlayerTO& player) const { return Balance(player, event.associatedCurrency); }
    bool IsComplete(const PlayerTO& player) const override { return PiecesFound(player) >= TotalNumPieces(); }
    std::vector<int32_t> StageLevels() const;  // pieces at which something is paid, ascending

    // Null: the server's answer is still to come.
    static const AdditionalMetaProgressInfo* DrawnPicture(const MetaGameProgress& progress);

    MetaButtonProgressValues GetButtonProgressValue(const PlayerTO& player, const MetaGameProgress&) const override;
    EventPrizes TakeWhatIsLeft(MetaGameProgress& progress, const PlayerCoreTO& core,
                               const GameConfig& config) const override;
};
