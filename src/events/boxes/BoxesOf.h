// The side of the screens for events with BoxesRulesOf: their leaderboards have the event's own name and picture.
#pragma once

#include "app/LocalisationRepository.h"
#include "events/tournament/RoundGameOf.h"

template <class Rules>
class BoxesOf : public RoundGameOf<Rules> {
public:
    using RoundGameOf<Rules>::RoundGameOf;
    std::string GetTournamentTitle(const LocalisationRepository& localisation) const override {
        return localisation.GetMetaGameName(this->event.nameTextId);
    }
    std::string_view GetTournamentIconName() const override { return this->event.iconName; }
};
