#include "model/BingoCard.h"

#include "schema/tournaments.h"

int32_t PointsOfFullCard(const MetaGameTemplate& event) {
    if (const auto* pictures = dynamic_cast<const BingoTournamentMetaGameTemplate*>(&event)) {
        return pictures->currencyAmountRequiredToCallBingo;
    }
    const auto* balls = dynamic_cast<const BingoTournamentVersion2MetaGameTemplate*>(&event);
    return balls ? int32_t{balls->currencyAmountRequiredToCallBingo} : 0;
}
