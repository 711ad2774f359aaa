// What the player sees of the fruit lotto. Its rules: model/events/FruitLottoRules.h.
#pragma once

#include "events/base/MetaGameUI.h"
#include "model/events/FruitLottoRules.h"

class FruitLotto final : public MetaGameUIOf<FruitLottoRules> {
public:
    using MetaGameUIOf::MetaGameUIOf;
    void ShowMetaGameDialog(GlobalContext& context, const MetaGameOpening& opening) const override;
    void UpdateProgress(GlobalContext& context) const override;
};
