// The gallery of dialogs and popups: content/ui/Samples/Gallery/Popups.ui. Everything opens from here, stacks, waits
// its turn and closes again, and is counted.
#pragma once

#include "engine/template/Fields.h"
#include "ui/UIDialog.h"
#include "ui/UIPopup.h"

class PopupsGallery final : public GameUIDialog {
    UI_COMPONENT(PopupsGallery, GameUIDialog)

protected:
private:
    Ref<Text> closedCount;

    void OnPopupClicked() { Open("Samples/Gallery/Popup"); }
    void OnLargeClicked() { Open("Samples/Gallery/LargePopup"); }
    void OnQueueClicked();
    void OnLastingClicked();
    void OnMessageClicked();
    void OnLoadingClicked() { StartRoutine(ShowLoading()); }
    void OnWaveClicked();
    void Open(const std::string& path);
    void CountClosed();
    Routine ShowLoading();

    int closed = 0;
};

// On a button: opens a popup in that frame.
class FrameSample final : public Component {
    UI_COMPONENT(FrameSample, Component)
protected:
    void OnCreated() override;

private:
    std::string frame;

    void OnClicked();
};

class GalleryPopup final : public UIPopup {
    UI_COMPONENT(GalleryPopup, UIPopup)
public:
    static constexpr const char* kTemplate = "Samples/Gallery/Popup";

    void Init(const std::string& text = {});  // its title; empty: the template's

private:
    Ref<Text> answer;

    void OnAboveClicked();
    void OnInsteadClicked();
    void OnQuestionClicked();
    void OnYes();
    void OnNo();
};
