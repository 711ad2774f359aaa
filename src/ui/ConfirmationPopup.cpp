#include "ui/ConfirmationPopup.h"

#include "engine/ui/Button.h"
#include "ui/UIService.h"

UI_TEMPLATE(ConfirmationPopup, btnConfirm, btnCancel, questionText)
UI_TEMPLATE(ConfirmationWithImagePopup, image)
UI_TEMPLATE(ConfirmationWithImageDescriptionPopup, descriptionText)
UI_TEMPLATE(SpecialConfirmationPopup, secondaryQuestionText)

void ConfirmationPopup::OnCreated() {
    btnConfirm->SetAction<&ConfirmationPopup::OnConfirmClicked>(this);
    btnCancel->SetAction<&ConfirmationPopup::OnCancelClicked>(this);
}

void ConfirmationPopup::Init(const std::string& queryText, Action onConfirmed, Action onCancelled) {
    Init(queryText, Translate("Standard_Yes"), Translate("Standard_No"), std::move(onConfirmed),
         std::move(onCancelled));
}

void ConfirmationPopup::Init(const std::string& query, const std::string& confirmTextString,
                             const std::string& cancelTextString, Action onConfirmed, Action onCancelled) {
    questionText->SetText(query);
    btnConfirm->SetLabelText(confirmTextString);
    btnCancel->SetLabelText(cancelTextString);
    whenConfirmed = std::move(onConfirmed);
    whenCancelled = std::move(onCancelled);
}

void ConfirmationPopup::Init(const std::string& message, const std::string& buttonText, Action whenRead) {
    btnCancel->object->SetActive(false);
    Init(message, buttonText, {}, std::move(whenRead), {});
}
void ConfirmationPopup::Init(const std::string& message, const std::string& buttonText, float maxFontSize,
                             Action whenRead) {
    questionText->SetFontSize(maxFontSize);
    Init(message, buttonText, std::move(whenRead));
}
void ConfirmationPopup::Init(const std::string& message) {
    btnConfirm->object->SetActive(false);
    Init(message, std::string(), Action());
}

void ConfirmationPopup::Answer(const Action& given) {
    const Action answer = given;  // closing may destroy this popup
    Close();
    answer();
}

void ConfirmationWithImagePopup::SetImage(const std::string& spriteSheetName, const std::string& spriteName) {
    globalContext->uiService->SetSpriteImage(spriteSheetName, spriteName, *image);
}

void ConfirmationWithImageDescriptionPopup::SetDescription(const std::string& text) {
    descriptionText->SetText(text);
}

void SpecialConfirmationPopup::Init(const std::string& query, const std::string& secondaryQuery,
                                    const std::string& titleText, const std::string& confirmTextString,
                                    const std::string& cancelTextString, Action onConfirmed, Action onCancelled) {
    secondaryQuestionText->SetText(secondaryQuery);
    Init(query, confirmTextString, cancelTextString, std::move(onConfirmed), std::move(onCancelled));
    title = titleText;
}
