// What pets are, and what they live on.
#pragma once

#include "engine/template/Fields.h"
#include "ui/UIPopup.h"

struct PetInfoItem {
    std::string spritesheetName, spriteName;
    std::string title, description;
};

class PetInfoElement final : public Component {
    UI_COMPONENT(PetInfoElement, Component)
public:
    void Init(const GlobalContext& context, const PetInfoItem& item);

private:
    Ref<Text> titleText, descriptionText;
    Ref<Image> iconImage;
};

class PetInfoPopup final : public UIPopup {
    UI_COMPONENT(PetInfoPopup, UIPopup)
public:
    static constexpr const char* kTemplate = "UI/Pets/PetInfoPopup";

    void Init();

private:
    std::vector<PetInfoItem> PetInfoItems() const;

    Template<PetInfoElement> petInfoElementPrefab;
    Ref<Object> infoListParent;
};
