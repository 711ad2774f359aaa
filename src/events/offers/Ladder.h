// What the player sees of the ladder. Its rules: model/events/LadderRules.h.
#pragma once

#include "events/base/MetaGameUI.h"
#include "model/events/LadderRules.h"

class Ladder final : public MetaGameUIOf<LadderRules> {
public:
    using MetaGameUIOf::MetaGameUIOf;
    void ShowMetaGameDialog(GlobalContext& context, const MetaGameOpening& opening) const override;
    bool IsButtonPlacedOnTheRightSide() const override { return false; }
};
