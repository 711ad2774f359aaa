// What the player sees of the jigsaw. Its rules: model/events/JigsawLottoRules.h.
#pragma once

#include "events/base/MetaGameUI.h"
#include "model/events/JigsawLottoRules.h"

class JigsawLotto final : public MetaGameUIOf<JigsawLottoRules> {
public:
    using MetaGameUIOf::MetaGameUIOf;
    void ShowMetaGameDialog(GlobalContext& context, const MetaGameOpening& opening) const override;
    void UpdateProgress(GlobalContext& context) const override;
};
