#include "events/base/TournamentOf.h"
#include "schema/event_games.h"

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
    using BoxesOf::BoxesOf;
};
class DealOrNoDeal final : public BoxesOf<DealOrNoDealMetaGameTemplate> {
public:
    using BoxesOf::BoxesOf;
    int32_t GetMinCurrencyToJoinLeaderboard() const override { return 0; }
};

}  // namespace
META_GAME(EasterBunny)
META_GAME(DealOrNoDeal)
