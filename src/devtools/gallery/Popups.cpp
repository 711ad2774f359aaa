#include "devtools/gallery/Popups.h"

#include "engine/template/Templates.h"
#include "engine/ui/Button.h"
#include "ui/ConfirmationPopup.h"
#include "ui/DialogQueue.h"
#include "ui/RootUI.h"
#include "ui/ScreenTransitionDialog.h"
#include "ui/SimpleDialog.h"

UI_TEMPLATE(PopupsGallery, closedCount)
UI_CALLS(PopupsGallery, OnPopupClicked, OnLargeClicked, OnQueueClicked, OnLastingClicked, OnMessageClicked,
         OnLoadingClicked, OnWaveClicked)
UI_TEMPLATE(FrameSample, frame)
UI_TEMPLATE(GalleryPopup, answer)
UI_CALLS(GalleryPopup, OnAboveClicked, OnInsteadClicked, OnQuestionClicked)

void PopupsGallery::CountClosed() {
    closedCount->SetText(std::to_string(++closed));
}

void PopupsGallery::Open(const std::string& path) {
    globalContext->rootUI->OpenFrom<GalleryPopup>(path)->AddCloseAction(Action::To<&PopupsGallery::CountClosed>(this));
}

void PopupsGallery::OnQueueClicked() {
    globalContext->dialogQueue->SetQueueEnabled(true);
    for (const char* title : {"First", "Second", "Third"}) {
        globalContext->dialogQueue->AddPopupToQueue({this, [this, title](Action whenClosed) {
                                                         auto* popup = globalContext->rootUI->Open<GalleryPopup>(title);
                                                         popup->AddCloseAction(
                                                             Action::To<&PopupsGallery::CountClosed>(this));
                                                         popup->AddCloseAction(whenClosed);
                                                     }});
    }
}

void PopupsGallery::OnLastingClicked() {
    globalContext->rootUI->OpenLasting<ConfirmationPopup>(
        "Whatever opens or closes, this stays until you have read it.", "Read",
        Action::To<&PopupsGallery::CountClosed>(this));
}

void PopupsGallery::OnMessageClicked() {
    auto* message = globalContext->rootUI->OpenFrom<SimpleDialog>("Samples/Gallery/Message", "Land ahoy!",
                                                                  "The lighthouse shows the way to what is new.");
    message->Closed.Add<&PopupsGallery::CountClosed>(this);
}

Routine PopupsGallery::ShowLoading() {
    const auto loading = globalContext->rootUI->ShowLoadingScreen();
    co_await Wait{2};
}

void PopupsGallery::OnWaveClicked() {
    globalContext->rootUI->ShowScreenTransition()->Init(Action::To<&PopupsGallery::CountClosed>(this), {});
}

// ---- Frames

void FrameSample::OnCreated() {
    object->Get<CustomButton>()->SetAction<&FrameSample::OnClicked>(this);
}
void FrameSample::OnClicked() {
    object->GetInParents<RootUI>()->GetOrOpenPopupDialog(frame)->OpenPopupImmediate(
        *Templates::Find(GalleryPopup::kTemplate));
}

// ---- The popup

void GalleryPopup::Init(const std::string& text) {
    if (!text.empty()) title = text;
}

void GalleryPopup::OnAboveClicked() {
    globalContext->rootUI->OpenAbove<GalleryPopup>(title + "+");
}
void GalleryPopup::OnInsteadClicked() {
    globalContext->rootUI->Open<GalleryPopup>("Another");
}
void GalleryPopup::OnQuestionClicked() {
    globalContext->rootUI->OpenAbove<ConfirmationPopup>("Is this a question?", Action::To<&GalleryPopup::OnYes>(this),
                                                        Action::To<&GalleryPopup::OnNo>(this));
}
void GalleryPopup::OnYes() {
    answer->SetText("So it is.");
}
void GalleryPopup::OnNo() {
    answer->SetText("Then this is no answer.");
}
