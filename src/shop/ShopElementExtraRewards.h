// A ribbon on chests while an event makes them give more: by how much, and which event that is. It comes and goes with
// the event.
#pragma once

#include "app/RichTextFormatter.h"
#include "engine/template/Fields.h"

class GlobalContext;
class GraphicChanger;

class ShopElementExtraRewards final : public Component {
    UI_COMPONENT(ShopElementExtraRewards, Component)
public:
    void Init(GlobalContext& context);

private:
    void Refresh();

    Ref<GraphicChanger> extraRewardsGraphicChanger;
    Ref<Text> extraRewardText, metaGameRibbonText;
    RichTextFormatter textFormat;

    Ref<GlobalContext> globalContext;
};
