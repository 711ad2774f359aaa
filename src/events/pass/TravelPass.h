// What the player does with the season pass. Its rules: model/events/TravelPassRules.h.
#pragma once

#include "events/base/MetaGameUI.h"
#include "model/events/TravelPassRules.h"

class TravelPass final : public MetaGameUIOf<TravelPassMetaGameTemplate> {
public:
    using MetaGameUIOf::MetaGameUIOf;

    // The player has it at once, the chests unopened. None: it cannot be claimed, and nothing has changed.
    [[nodiscard]] std::optional<EventPrizes> Claim(GlobalContext& context, int32_t rewardKey) const;

    void ShowMetaGameDialog(GlobalContext& context, const MetaGameOpening& opening) const override;
    bool IsButtonPlacedOnTheRightSide() const override { return false; }
};
