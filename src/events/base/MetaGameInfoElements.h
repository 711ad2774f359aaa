// Small pieces with which events explain how their currency is collected.
#pragma once

#include "engine/template/Fields.h"
#include "schema/forward/board.h"

class UIService;

// One way to collect it: what to do, and how many that brings.
class MetaGameCollectInfoElement final : public Component {
    UI_COMPONENT(MetaGameCollectInfoElement, Component)
public:
    void Init(const std::string& text, int64_t amount, const UIService& uiService, const std::string& imageName,
              const std::string& spritesheetName);

private:
    Ref<Text> infoText, amountText;
    Ref<Image> image;
};

// The chain of an event's merge items: pictures with something between them, which the template has in turn.
class MetaGameMergeItemInfoUI final : public Component {
    UI_COMPONENT(MetaGameMergeItemInfoUI, Component)
public:
    void Init(const UIService& uiService, const std::vector<const ItemLevelTemplate*>& levels);

private:
    std::vector<Ref<Image>> mergeItemProgressionImages, mergeItemSpacingImages;
};
