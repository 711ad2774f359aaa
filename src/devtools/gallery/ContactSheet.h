// All pictures of some sprite sheets with their names, to see whether they look like one game:
// content/ui/Samples/Sheets.
#pragma once

#include "engine/scene/Object.h"
#include "engine/template/Fields.h"

class ContactSheetPicture final : public Component {
    UI_COMPONENT(ContactSheetPicture, Component)
public:
    void Show(const std::string& sheet, const std::string& name);

private:
    Ref<Image> picture;
    Ref<Text> nameText;
};

class ContactSheet final : public Component {
    UI_COMPONENT(ContactSheet, Component)
protected:
    void OnCreated() override;

private:
    std::string sheets;  // "CommonUI,Shop"
    Ref<Object> cells;
    Template<ContactSheetPicture> pictureTemplate;
};
