#include "devtools/gallery/Pages.h"

#include "engine/motion/Tweens.h"
#include "engine/template/Fields.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "ui/widgets/layout/PageScrollHandler.h"
#include "ui/widgets/layout/SwipeControls.h"

UI_TEMPLATE(PagesGallery, previousButton, nextButton, pageHandler, pageStock, pageText, swipeField, swipeArrow)
UI_CALLS(PagesGallery, OnCloseClicked)

void PagesGallery::OnCreated() {
    previousButton->SetAction<&PagesGallery::OnPreviousClicked>(this);
    nextButton->SetAction<&PagesGallery::OnNextClicked>(this);
    pageHandler->onPageChangeTriggered.Add<&PagesGallery::OnPageChanged>(this);
    swipeField->onSwipe.Add<&PagesGallery::OnSwiped>(this);
    while (!pageStock->Children().empty()) pageHandler->AddPanel(*pageStock->Children().front());
    OnPageChanged(0, 0, pageHandler->totalNumPanels());
}

void PagesGallery::OnPreviousClicked() {
    pageHandler->ScrollToPrevious(false);
}
void PagesGallery::OnNextClicked() {
    pageHandler->ScrollToNext(false);
}
void PagesGallery::OnPageChanged(int, int now, int count) {
    pageText->SetText(std::to_string(now + 1) + " / " + std::to_string(count));
    previousButton->SetInteractable(now > 0);
    nextButton->SetInteractable(now + 1 < count);
}

void PagesGallery::OnSwiped(int direction, int numDirections) {
    const float turn = -360.f * static_cast<float>(direction) / static_cast<float>(numDirections);
    swipeArrow->SetRotation(90 + turn);  // the picture points to the right
    swipeArrow->SetScale(1.5f);
    Tweens::Scale(*swipeArrow, 1, 0.3f, {.ease = Ease::Back});
}
