#include "events/tournament/TournamentOf.h"

namespace {
class Tournament final : public TournamentOf<TournamentMetaGameTemplate> {
public:
    using TournamentOf::TournamentOf;
    void ShowMetaGameDialog(GlobalContext& context, const MetaGameOpening& opening) const override {
        ShowTournamentPopup(context, event, opening);
    }
};
}  // namespace
META_GAME_UI(Tournament)
