#include "app/GlobalContext.h"
#include "events/base/BaseMetaGamePopup.h"
#include "events/base/EventRun.h"
#include "events/packets/LunarNewYearGameDialog.h"
#include "events/tournament/TournamentOf.h"
#include "schema/event_games.h"

namespace {

class PickShufflePacket final : public TournamentOf<PickShufflePacketMetaGameTemplate> {
public:
    using TournamentOf::TournamentOf;
    void ShowMetaGameDialog(GlobalContext& context, const MetaGameOpening& opening) const override {
        if (opening.openingOnLaunch) {
            ShowEventPopup(context, event, opening);
        } else if (IsOver(context, event)) {
            ShowMetaGamePopup(context, opening);
        } else {
            context.rootUI->Open<LunarNewYearGameDialog>(event, opening.onClosed);
        }
    }
    void ShowMetaGamePopup(GlobalContext& context, const MetaGameOpening& opening) const override {
        ShowTournamentPopup(context, event, opening, "LunarNewYearTournamentMetaGamePopup");
    }
    std::string GetRewardPopupPath() const override { return "UI/MetaGame/TournamentRewardsDialog"; }
    std::string_view GetDispenseTokenSpriteName(const GameConfig&) const override { return {}; }
};

}  // namespace
META_GAME_UI(PickShufflePacket)
