// Events with a leaderboard. Most say all about it in the fields of their template.
#pragma once

#include "app/LocalisationRepository.h"
#include "model/AuditedCurrencies.h"
#include "model/Enact.h"
#include "model/MetaGameService.h"
#include "schema/config.h"
#include "schema/currency.h"
#include "schema/friends.h"
#include "schema/tournaments.h"

template <class T>
class TournamentOf : public MetaGameOf<T>, public ITournamentMetaGame {
public:
    using MetaGameOf<T>::MetaGameOf;
    const ITournamentMetaGame* AsTournament() const override { return this; }

    // Where games cost tickets, the leaderboard counts the points won with them.
    std::string_view GetTournamentCurrencyID() const override {
        if constexpr (requires { event.associatedTournamentCurrency; }) {
            return event.associatedTournamentCurrency;
        } else {
            return event.associatedCurrency;
        }
    }
    int32_t GetMinCurrencyToJoinLeaderboard() const override {
        if constexpr (requires { event.minCurrencyToJoinLeaderboard; }) return event.minCurrencyToJoinLeaderboard;
        return 0;
    }
    int32_t GetAdditionalDaysToStoreLeaderboards() const override { return DaysToSeeRanking(); }
    int32_t DaysToSeeRanking() const override {
        if constexpr (requires { event.additionalDaysToStoreLeaderboards; }) {
            return event.additionalDaysToStoreLeaderboards;
        }
        return 0;
    }
    int32_t GetMinPlayersToPayRewards() const override {
        if constexpr (requires { event.minPlayersToPayRewards; }) return event.minPlayersToPayRewards;
        return 0;
    }
    int32_t EntriesPerLeaderboard() const override { return event.playersPerLeaderboard; }
    const protobuf::MessageList<TournamentRewards>& GetTournamentRewards() const override {
        return event.tournamentRewards;
    }
    int32_t GetMinPositionForRewards() const override {
        int32_t last = 0;
        for (const TournamentRewards& row : event.tournamentRewards) last = std::max(last, row.minPosition);
        return last;
    }
    bool RequestEndTime(const PlayerTO&, const GameConfig&, int64_t) const override { return false; }

    void ShowMetaGamePopup(GlobalContext& context, const MetaGameOpening& opening) const override {
        this->ShowMetaGameDialog(context, opening);
    }
    std::string GetRewardPopupPath() const override { return "UI/MetaGame/" + event.rewardPopupPrefabName.str(); }
    std::string GetTournamentTitle(const LocalisationRepository& localisation) const override {
        return localisation.GetTournamentMetaGameTitle(event.id.str());
    }
    std::string_view GetTournamentIconName() const override {
        if constexpr (requires { event.tournamentTrohpyIconName; }) return event.tournamentTrohpyIconName;
        return {};
    }
    std::string_view GetDispenseTokenSpriteName(const GameConfig& config) const override {
        const CurrencyTemplate* currency = config.GetCurrencyById(event.associatedCurrency);
        return currency ? std::string_view(currency->iconName) : std::string_view();
    }

    // ---- Where games cost tickets, or something else for who has too few of them
    bool HaveEnoughTicketsToPlay(const PlayerCoreTO& core) const {
        return PlayerCurrencyService().HasEnoughCurrency(core, event.associatedCurrency,
                                                         event.requiredCurrencyAmountPerPlay);
    }
    Shared<CurrencyAmount> PriceOfGame(const PlayerCoreTO& core) const {
        const bool isTicket = HaveEnoughTicketsToPlay(core) || !event.alternativeCurrencyToPlay;
        return isTicket ? Ticket().At(0) : event.alternativeCurrencyToPlay->Clone();
    }

protected:
    using MetaGameOf<T>::event;

    // Pays, and tells the server by that audit. False: there is not enough to pay with, and nothing has changed.
    template <class StartAuditChange>
    [[nodiscard]] bool PayForGame(GlobalContext& context) const {
        PlayerCoreTO& core = *context.player->coreInfo;
        const auto change = std::make_shared<StartAuditChange>();
        change->audit.metaGameId = event.id;
        change->audit.useAlternativeCurrency = !HaveEnoughTicketsToPlay(core);
        const AuditedCurrencies currencies(core.currencies);
        const ConsumeCurrencyResult paid = context.playerCurrencyService->ConsumeCurrency(core, *PriceOfGame(core));
        if (paid.status != ConsumeCurrencyStatus::Success) return false;
        currencies.Tell(change->audit);
        Enact(context, change);
        return true;
    }
    // Comes back when the event ends before a game has brought anything.
    protobuf::MessageList<CurrencyAmount> Ticket() const {
        protobuf::MessageList<CurrencyAmount> ticket;
        ticket.Add(
            protobuf::Make<CurrencyAmount>(event.associatedCurrency, int64_t{event.requiredCurrencyAmountPerPlay}));
        return ticket;
    }

    // The leaderboard that the player knows is one of an earlier run.
    bool IsLeaderboardOld(const PlayerTO& player, const GameConfig& config, int64_t nowMs) const {
        const TournamentInfo* known = player.social->tournamentInfo.Find(event.id);
        return known && known->endTime < MetaGameService::GetStartTime(player, config, event, nowMs);
    }
};
