// Which feature comes next, and on which land.
//
//     rootUI->Open<WhatsNextWheelPopup>(unlockLevel);
#pragma once

#include "engine/template/Values.h"
#include "ui/UIPopup.h"

class WhatsNextPopup : public UIPopup {
    UI_COMPONENT(WhatsNextPopup, UIPopup)
public:
    void Init(int32_t unlockLevel);

    PopupSize Size() const override { return {1, 0.35f, 0.2f}; }
    std::string popupDialogPrefabPath() const override { return "PopUpDialog_Bottom"; }
    std::string GetTitleText() const override { return Translate("WhatsNextPopup_WhatsNext"); }

protected:
    struct Texts {
        const char *title, *description;
    };
    virtual Texts TextKeys() const = 0;

private:
    Ref<Text> titleText, descriptionText;
    StyleRef unlockLevelMaterial;  // of the land's number
};

class WhatsNextMiniGamePopup final : public WhatsNextPopup {
    UI_COMPONENT(WhatsNextMiniGamePopup, WhatsNextPopup)
public:
    static constexpr const char* kTemplate = "UI/WhatsNext/WhatsNextMiniGamePopup";

private:
    Texts TextKeys() const override { return {"MainMenu_MiniGames", "WhatsNextPopup_MiniGameDescription"}; }
};
class WhatsNextTournamentPopup final : public WhatsNextPopup {
    UI_COMPONENT(WhatsNextTournamentPopup, WhatsNextPopup)
public:
    static constexpr const char* kTemplate = "UI/WhatsNext/WhatsNextTournamentPopup";

private:
    Texts TextKeys() const override { return {"MetaGame_Tournament", "WhatsNextPopup_TournamentDescription"}; }
};
class WhatsNextWheelPopup final : public WhatsNextPopup {
    UI_COMPONENT(WhatsNextWheelPopup, WhatsNextPopup)
public:
    static constexpr const char* kTemplate = "UI/WhatsNext/WhatsNextWheelPopup";

private:
    Texts TextKeys() const override { return {"MainMenu_DailySpin", "WhatsNextPopup_WheelDescription"}; }
};
