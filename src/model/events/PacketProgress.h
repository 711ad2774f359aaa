// A game of red packets in the event's record: what they hold was drawn when it began, in the order of their opening.
#pragma once

#include "model/RoundGame.h"
#include "schema/event_games.h"

namespace PacketProgress {

inline const protobuf::List<int32_t>& Draws(const MetaGameProgress& progress) {
    return NoteOf(progress, EventNote::InitialData).numbers;
}
inline bool IsRunning(const MetaGameProgress& progress) {
    return RoundGame::IsPlaying(progress) && !Draws(progress).empty();
}
inline bool AreAllPicked(const PickShufflePacketMetaGameTemplate& event, const MetaGameProgress& progress) {
    const size_t most = static_cast<size_t>(std::min(event.amountOfPicking, event.amountOfPacket));
    return progress.roundsProgress.size() >= std::min(most, Draws(progress).size());
}

}  // namespace PacketProgress
