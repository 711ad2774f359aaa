// The head of a tribe as every screen shows it: crest, name, and what else there is room for. The theme's part
// `tribeHead` is one in the game's look.
#pragma once

#include "engine/template/Fields.h"
#include "schema/tribe.h"

class GlobalContext;

class TribeInfoDisplay final : public Component {
    UI_COMPONENT(TribeInfoDisplay, Component)
public:
    void InitDependencies(GlobalContext& context) { globalContext = &context; }
    void Init(const TribeBasicInfo& tribe);

private:
    Ref<Image> tribeIconImage;
    Ref<Text> tribeNameText;
    Optional<Text> tribeLevelText, memberCountText, starCountText;

    Ref<GlobalContext> globalContext;
};
