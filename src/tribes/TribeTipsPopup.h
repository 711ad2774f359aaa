// The tribe's help popup: what its members do for each other, and what makes the wish tree grow.
#pragma once

#include "ui/UIPopup.h"

class CardRequestChatElementContentDisplay;
class MetaGameCollectInfoElement;
class TipListItemWithTitle;
class ToggleButtonGroup;

class TribeTipsPopup final : public UIPopup {
    UI_COMPONENT(TribeTipsPopup, UIPopup)
public:
    static constexpr const char* kTemplate = "UI/Tribe/TribeTipsPopup";

    void Init();
    void ShowWishTreeTab();

private:
    using Tips = std::vector<Ref<TipListItemWithTitle>>;
    void ShowTips(const Tips& tips, const std::string& titles, const std::string& contents) const;
    void ShowSampleRequest();
    void ShowPoints(MetaGameCollectInfoElement& row, const char* symbolId, GameState state);

    Ref<ToggleButtonGroup> tabs;
    Ref<CardRequestChatElementContentDisplay> cardRequestDisplay;
    Tips tribeTipElements, wishTreeTipElements;
    Ref<MetaGameCollectInfoElement> attackPointDisplay, attackDoublePointDisplay, raidPointDisplay;
};
