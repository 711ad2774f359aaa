// Events with a leaderboard.
#pragma once

#include "app/LocalisationRepository.h"
#include "config/GameConfig.h"
#include "events/tournament/TournamentOpening.h"
#include "schema/currency.h"
#include "schema/tournaments.h"

template <class T>
class TournamentOf : public MetaGameUIOf<T> {
public:
    using MetaGameUIOf<T>::MetaGameUIOf;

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

protected:
    using MetaGameUIOf<T>::event;
};
