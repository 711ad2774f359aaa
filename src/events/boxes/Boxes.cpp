#include "app/GlobalContext.h"
#include "app/ServerTime.h"
#include "events/base/TournamentOf.h"
#include "events/boxes/EasterBunnyMetaGameDialog.h"
#include "events/tournament/TournamentOpening.h"
#include "schema/event_games.h"
#include "ui/RootUI.h"

namespace {

// These end with their schedule; only the leaderboard itself can be looked at for some days more.
template <class T>
class BoxesOf : public TournamentOf<T> {
public:
    using TournamentOf<T>::TournamentOf;
    int32_t GetAdditionalDaysToStoreLeaderboards() const override { return 0; }
    bool RequestEndTime(const PlayerTO& player, const GameConfig& config, int64_t nowMs) const override {
        return this->IsLeaderboardOld(player, config, nowMs);
    }
    std::string GetTournamentTitle(const LocalisationRepository& localisation) const override {
        return localisation.GetMetaGameName(this->event.nameTextId.str(), false);
    }
    std::string_view GetTournamentIconName() const override { return this->event.iconName; }
};
class EasterBunny final : public BoxesOf<EasterBunnyMetaGameTemplate> {
public:
    using BoxesOf::BoxesOf;
    void ShowMetaGameDialog(GlobalContext& context, const MetaGameOpening& opening) const override {
        const int64_t now = context.serverTime->NowMs();
        const bool isOver = now >= MetaGameService::GetEndTime(*context.player, context.Config(), event, now);
        if (isOver || opening.openingOnLaunch) return ShowMetaGamePopup(context, opening);
        auto* garden =
            context.rootUI->ShowDialogByDefault<EasterBunnyMetaGameDialog>("UI/MetaGame/EasterBunnyMetaGameDialog");
        if (!garden) return opening.onClosed();
        garden->Init(event, opening.onClosed);
    }
    void ShowMetaGamePopup(GlobalContext& context, const MetaGameOpening& opening) const override {
        ShowTournamentPopup(context, event, opening);
    }
};
class DealOrNoDeal final : public BoxesOf<DealOrNoDealMetaGameTemplate> {
public:
    using BoxesOf::BoxesOf;
    int32_t GetMinCurrencyToJoinLeaderboard() const override { return 0; }
};

}  // namespace
META_GAME(EasterBunny)
META_GAME(DealOrNoDeal)
