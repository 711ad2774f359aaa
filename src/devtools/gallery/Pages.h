// The gallery's pages and swipes: content/ui/Samples/Gallery/Pages.ui.
#pragma once

#include "engine/scene/Object.h"

class CustomButton;
class PageScrollHandler;
class SwipeControls;
class Text;

class PagesGallery final : public Component {
    UI_COMPONENT(PagesGallery, Component)
protected:
    void OnCreated() override;

private:
    Ref<CustomButton> previousButton, nextButton;
    Ref<PageScrollHandler> pageHandler;
    Ref<Object> pageStock;  // where the pages lie in the template
    Ref<Text> pageText;
    Ref<SwipeControls> swipeField;
    Ref<Object> swipeArrow;

    void OnPreviousClicked();
    void OnNextClicked();
    void OnPageChanged(int before, int now, int count);
    void OnSwiped(int direction, int numDirections);
    void OnCloseClicked() { object->Destroy(); }
};
