// The whole chain of an item, level by level, and the generator that it comes from.
#pragma once

#include "engine/template/Fields.h"
#include "ui/UIPopup.h"

class GraphicChanger;
class MergeItemDisplay;

// One level of the chain.
class MergeItemInfoElement final : public Component {
    UI_COMPONENT(MergeItemInfoElement, Component)
public:
    Ref<MergeItemDisplay> mergeItemDisplay;
    Optional<Text> stageNumberText;
    Optional<Object> arrowImage;  // to the next one
    Optional<GraphicChanger> selectedGraphicChanger;
};

class MergeItemInfoPopup final : public UIPopup {
    UI_COMPONENT(MergeItemInfoPopup, UIPopup)
public:
    static constexpr const char* kTemplate = "UI/MergeItemInfoPopup";

    static void Show(GlobalContext& context, std::string_view groupIdAndLevel);
    void Init(std::string_view groupId, int32_t level);

    void OnBackgroundClicked() override { Close(); }
    Object& progressionArea() const { return *templateDisplayParent; }

private:
    Ref<Object> templateDisplayParent, generatorArea;
    Ref<Text> chainNameText;
    std::vector<Ref<MergeItemInfoElement>> levels;
    Ref<MergeItemInfoElement> generatorItemViewElement;
};
