// A game of red packets in the event's record: what they hold was drawn when it began, in the order of their opening.
#pragma once

#include "schema/event_games.h"
#include "schema/progress.h"

namespace PacketProgress {

inline const protobuf::List<int32_t>* Draws(const MetaGameProgress& progress) {  // null: no game has begun
    const AdditionalMetaProgressInfo* drawn = progress.additionalProgressInfo.Find("InitialData");
    return drawn && !drawn->numbers.empty() ? &drawn->numbers : nullptr;
}
inline bool AreAllPicked(const PickShufflePacketMetaGameTemplate& event, const MetaGameProgress& progress) {
    const protobuf::List<int32_t>* draws = Draws(progress);
    const size_t most = static_cast<size_t>(std::min(event.amountOfPicking, event.amountOfPacket));
    return progress.roundsProgress.size() >= std::min(most, draws ? draws->size() : 0);
}

}  // namespace PacketProgress
