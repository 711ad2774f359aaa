#include "ui/SimplePopup.h"

#include "engine/ui/Button.h"

UI_TEMPLATE(SimplePopup, titleText, descriptionText, bottomText, closeButton)

void SimplePopup::InitDependencies(GlobalContext& context) {
    UIPopup::InitDependencies(context);
    closeButton->SetAction<&SimplePopup::Close>(this);
    closeButton->SetLabelText(Translate("MetaGame_ConfirmButton"));
    for (const auto& label : {titleText, descriptionText, bottomText}) {
        if (label) label.get()->SetText({});
    }
}
