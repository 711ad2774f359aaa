// Covers the screen while the player has to wait: RootUI::ShowLoadingScreen.
#pragma once

#include "engine/template/Fields.h"
#include "ui/UIDialog.h"

class GUIFader;
class SubCanvas;

class LoadingDialog : public GameUIDialog {
    UI_COMPONENT(LoadingDialog, GameUIDialog)
public:
    static constexpr const char* kTemplate = "UI/LoadingDialog";

    std::string GetDialogID() const override { return DialogID; }
    void InitDependencies(GlobalContext& context) override;

    static constexpr const char* DialogID = "LoadingDialog";
    int waiting = 0;  // how many callers keep the screen covered
    void Leave();

private:
    Optional<Group> picture;
    Optional<Text> loadingText;
};

// With a picture and perhaps a title. Its template is chosen by the opener. It fades out above what opens behind it.
class ImageLoadingDialog : public LoadingDialog {
    UI_COMPONENT(ImageLoadingDialog, LoadingDialog)
public:
    void InitDependencies(GlobalContext& context) override;
    void SetTitle(const std::string& title);
    void Close() override;

private:
    Ref<SubCanvas> childCanvas;
    Ref<GUIFader> fader;
    Ref<Object> titleObject;
    Ref<Text> titleText;
};
