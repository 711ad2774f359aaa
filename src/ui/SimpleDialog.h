// A full-screen message with the one button that closes it. Its template is chosen by the caller.
//
//     rootUI->OpenFrom<SimpleDialog>("UI/FeatureUnlockedDialogs/PetFeatureLockedDialog", title, text);
//     dialog->Init(title, text);
#pragma once

#include "engine/template/Fields.h"
#include "ui/UIDialog.h"

class SimpleDialog : public AnimatedDialog {
    UI_COMPONENT(SimpleDialog, AnimatedDialog)
public:
    std::string GetDialogID() const override { return "SimpleDialog"; }

    void Init(const std::string& title, const std::string& dialogTextString);
    void SetButtonLabel(const std::string& labelText);  // Init keeps it
    void SetCloseButtonInteractable(bool on);

protected:
    void OnCreated() override;
    virtual void OnInit() {}
    bool HasJustOpened() const;  // a tap was meant for what was there before
    void OnCloseClicked();

    Ref<CustomButton> closeButton;

private:
    Optional<Text> titleText, dialogText;

    bool useDefaultButtonLabel = true;
    double dialogOpenTime = 0;
};
