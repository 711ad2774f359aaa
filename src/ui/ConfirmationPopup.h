// Questions and messages with up to two buttons, and the same with a picture, a description or a title. Only its own
// buttons close one; each answer closes the popup first, so that its callback may open the next.
//
//     rootUI->OpenAbove<ConfirmationPopup>(Translate("Shop_ReallyBuy"), Action::To<&ShopPage::Buy>(this), Action());
#pragma once

#include "ui/UIPopup.h"

class ConfirmationPopup : public UIPopup {
    UI_COMPONENT(ConfirmationPopup, UIPopup)
public:
    static constexpr const char* kTemplate = "UI/ConfirmationPopup";

    bool HasCloseButton() const override { return false; }
    bool CloseOnClickBehindPopup() const override { return false; }

    void Init(const std::string& queryText, Action onConfirmed, Action onCancelled);  // yes or no
    void Init(const std::string& query, const std::string& confirmTextString, const std::string& cancelTextString,
              Action onConfirmed, Action onCancelled);
    void Init(const std::string& message, const std::string& buttonText, Action whenRead);  // one button
    void Init(const std::string& message, const std::string& buttonText, float maxFontSize, Action whenRead);
    void Init(const std::string& message);  // without a button: stays until its opener closes it

protected:
    void OnCreated() override;

private:
    Ref<CustomButton> btnConfirm, btnCancel;
    Ref<Text> questionText;

    void OnConfirmClicked() { Answer(whenConfirmed); }
    void OnCancelClicked() { Answer(whenCancelled); }
    void Answer(const Action& given);

    Action whenConfirmed, whenCancelled;
};

class ConfirmationWithImagePopup : public ConfirmationPopup {
    UI_COMPONENT(ConfirmationWithImagePopup, ConfirmationPopup)
public:
    static constexpr const char* kTemplate = "UI/ConfirmationWithImagePopup";

    void SetImage(const std::string& spriteSheetName, const std::string& spriteName);

private:
    Ref<Image> image;
};

class ConfirmationWithImageDescriptionPopup final : public ConfirmationWithImagePopup {
    UI_COMPONENT(ConfirmationWithImageDescriptionPopup, ConfirmationWithImagePopup)
public:
    static constexpr const char* kTemplate = "UI/ConfirmationWithImageDescriptionPopup";

    void SetDescription(const std::string& text);

private:
    Ref<Text> descriptionText;
};

class SpecialConfirmationPopup final : public ConfirmationPopup {
    UI_COMPONENT(SpecialConfirmationPopup, ConfirmationPopup)
public:
    static constexpr const char* kTemplate = "UI/SpecialConfirmationPopup";

    using ConfirmationPopup::Init;
    void Init(const std::string& query, const std::string& secondaryQuery, const std::string& titleText,
              const std::string& confirmTextString, const std::string& cancelTextString, Action onConfirmed,
              Action onCancelled);

private:
    Ref<Text> secondaryQuestionText;
};
