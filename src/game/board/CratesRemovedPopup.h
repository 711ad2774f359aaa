// Tells at the login that crates of events that are over have left the board.
#pragma once

#include "engine/template/Values.h"
#include "schema/board_requests.h"
#include "ui/UIPopup.h"

class CratesRemovedPopupIcon final : public Component {
    UI_COMPONENT(CratesRemovedPopupIcon, Component)
public:
    Ref<Image> image;
};

class CratesRemovedPopup final : public UIPopup {
    UI_COMPONENT(CratesRemovedPopup, UIPopup)
public:
    static constexpr const char* kTemplate = "UI/CrateRemovedPopup/CratesRemovedPopup";

    static void AddToQueue(GlobalContext& context, Shared<CrateCleanResult> result);  // none removed: nothing to tell

    void Init(const CrateCleanResult& result);

private:
    std::vector<Ref<CratesRemovedPopupIcon>> metaGameIcons;
    Ref<Text> metaGamesEndedText, cratesRemovedText;
    StyleRef crateNumberTextMaterial;
    int maxMetaGameIcons = 4;
};
