// What the player sees of the piggy bank. Its rules: model/events/PiggyBankRules.h.
#pragma once

#include "events/base/MetaGameUI.h"
#include "model/events/PiggyBankRules.h"

class PiggyBank final : public MetaGameUIOf<PiggyBankRules> {
public:
    using MetaGameUIOf::MetaGameUIOf;
    void ShowMetaGameDialog(GlobalContext& context, const MetaGameOpening& opening) const override;
    std::string_view GetDispenseTokenSpriteName(const GameConfig& config) const override;
    bool IsButtonPlacedOnTheRightSide() const override { return false; }
};
