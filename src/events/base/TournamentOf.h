// Events with a leaderboard. Most say all about it in the fields of their template.
#pragma once

#include "analytics/AnalyticsHelper.h"
#include "app/LocalisationRepository.h"
#include "events/base/EventRun.h"
#include "events/base/PlayButton.h"
#include "events/tournament/TournamentOpening.h"
#include "model/AuditedCurrencies.h"
#include "model/Enact.h"
#include "model/MetaGameService.h"
#include "model/RoundGame.h"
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
        ShowTournamentPopup(context, event, opening);
    }
    std::string GetRewardPopupPath() const override { return "UI/MetaGame/" + event.rewardPopupPrefabName; }
    std::string GetTournamentTitle(const LocalisationRepository& localisation) const override {
        return localisation.GetTournamentMetaGameTitle(event.id);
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
    GamePrice PriceOfGame(const PlayerCoreTO& core) const {
        const bool isTicket = HaveEnoughTicketsToPlay(core) || !event.alternativeCurrencyToPlay;
        return {isTicket ? Ticket().At(0) : event.alternativeCurrencyToPlay->Clone(), isTicket};
    }

    // ---- Where a lost game can go on: model/RoundGame.h
    Shared<CurrencyAmount> PriceToContinue(const MetaGameProgress& progress) const {
        Shared<CurrencyAmount> price = event.costToContinueAfterLose
                                           ? event.costToContinueAfterLose->Clone()
                                           : protobuf::Make<CurrencyAmount>("Premium", int64_t{10});
        price->amount += price->amount * (RoundGame::TimesContinued(progress) - 1) *
                         event.numberOfThousandsOfReviveCostPerRevive / 1000;
        return price;
    }

protected:
    using MetaGameOf<T>::event;

    // Pays, and tells the server by that audit. False: there is not enough to pay with, and nothing has changed.
    template <class StartAuditChange>
    [[nodiscard]] bool PayForGame(GlobalContext& context) const {
        PlayerCoreTO& core = *context.player->coreInfo;
        const auto change = std::make_shared<StartAuditChange>();
        change->audit.metaGameId = event.id;
        const GamePrice price = PriceOfGame(core);
        change->audit.useAlternativeCurrency = !price.isTicket;
        const AuditedCurrencies currencies(core.currencies);
        const ConsumeCurrencyResult paid = context.playerCurrencyService->ConsumeCurrency(core, *price.amount);
        if (paid.status != ConsumeCurrencyStatus::Success) return false;
        currencies.Tell(change->audit);
        Enact(context, change);
        return true;
    }
    // The same for a lost game that goes on. Once the event is over none does: the end pays what it has brought.
    template <class ContinueAuditChange>
    [[nodiscard]] bool PayToContinue(GlobalContext& context, bool byVideo) const {
        if (IsOver(context, event)) return false;
        PlayerCoreTO& core = *context.player->coreInfo;
        const MetaGameProgress& progress = ProgressOf(context, event);
        const auto change = std::make_shared<ContinueAuditChange>();
        change->audit.metaGameId = event.id;
        change->audit.watchAd = byVideo;
        if constexpr (requires { change->audit.gameRound; }) {
            change->audit.gameRound = static_cast<int32_t>(progress.roundsProgress.size());
        }
        const AuditedCurrencies currencies(core.currencies);
        if (!byVideo) {
            CurrencyList price;
            price.Add(PriceToContinue(progress));
            if (!context.playerCurrencyService->HasEnoughCurrency(core, price)) return false;
            context.playerCurrencyService->ConsumeCurrencies(core, price);
            context.analyticsHelper->LogSpendCurrency("MetaGame", price, event.id + " Continue");
        }
        currencies.Tell(change->audit);
        Enact(context, change);
        return true;
    }
    // Comes back when the event ends before a game has brought anything.
    CurrencyList Ticket() const {
        CurrencyList ticket;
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
