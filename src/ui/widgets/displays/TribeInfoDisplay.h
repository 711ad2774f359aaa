// The head of a tribe as every screen shows it: crest, name, and what else there is room for. The theme's part
// `tribeHead` is one in the game's look.
#pragma once

#include "engine/template/Fields.h"
#include "schema/tribe.h"
#include "ui/ContextUser.h"

class TribeInfoDisplay final : public Component, public ContextUser {
    UI_COMPONENT(TribeInfoDisplay, Component)
public:
    void Init(const TribeBasicInfo& tribe);

private:
    Ref<Image> tribeIconImage;
    Ref<Text> tribeNameText;
    Optional<Text> tribeLevelText, memberCountText, starCountText;
};
