// Icons to choose one from, such as a tribe's.
//
//     popup->Init(Config().tribeIcons, Callback<const std::string&>::To<&TribeCreation::OnIconChosen>(this));
#pragma once

#include "schema/tribes.h"
#include "ui/UIPopup.h"
#include "ui/widgets/lists/UIListElement.h"

class IconTemplateScrollItem final : public UIListElement<Shared<IconTemplate>> {
    UI_COMPONENT(IconTemplateScrollItem, UIListElementBase)
public:
    std::string id() const override { return (*item())->name.str(); }

protected:
    void OnInit() override;

private:
    Ref<Image> image;
};

class IconSelectionPopup final : public UIPopup {
    UI_COMPONENT(IconSelectionPopup, UIPopup)
public:
    static constexpr const char* kTemplate = "UI/IconSelection/IconSelectionPopup";

    void Init(const protobuf::Table<protobuf::Str, IconTemplate>& icons, Callback<const std::string&> whenSelected);

private:
    void OnItemClicked(const std::string& name);

    Template<IconTemplateScrollItem> itemTemplate;
    Ref<Object> iconParent;

    Callback<const std::string&> onSelectedIcon;
};
