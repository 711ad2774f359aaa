#include "events/base/TournamentOf.h"
#include "schema/event_games.h"

namespace {
class PickOrBank final : public TournamentOf<PickOrBankMetaGameTemplate> {
    using TournamentOf::TournamentOf;
};
}  // namespace
META_GAME(PickOrBank)
