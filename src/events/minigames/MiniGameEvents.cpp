#include "model/MetaGame.h"
#include "schema/event_games.h"

namespace {

class Platforms final : public MetaGameOf<PlatformMetaGameTemplate> {
    using MetaGameOf::MetaGameOf;
};

}  // namespace
META_GAME(Platforms)
