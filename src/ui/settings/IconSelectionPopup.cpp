#include "ui/settings/IconSelectionPopup.h"

#include "engine/ui/Widgets.h"
#include "ui/UIService.h"

UI_TEMPLATE(IconTemplateScrollItem, image)
UI_TEMPLATE(IconSelectionPopup, itemTemplate, iconParent)

void IconTemplateScrollItem::OnInit() {
    globalContext->uiService->SetSpriteImage("TribeIcons", (*item())->spriteName, *image);
}

void IconSelectionPopup::Init(const protobuf::Table<protobuf::Str, IconTemplate>& icons,
                              Callback<const std::string&> whenSelected) {
    onSelectedIcon = std::move(whenSelected);
    for (const auto& old : iconParent->Children()) old->Destroy();
    for (const IconTemplate& icon : icons) {
        auto* item = itemTemplate.Instantiate(iconParent.get());
        item->InitDependencies(*globalContext);
        item->Init(icon.Clone(), Callback<const std::string&>::To<&IconSelectionPopup::OnItemClicked>(this));
    }
}

void IconSelectionPopup::OnItemClicked(const std::string& name) {
    onSelectedIcon(name);
    Close();
}
