// Lists within lists. Every ScrollView hands a drag across its own direction to what scrolls around it;
// ScrollRectNested may name another container for that, which need not be around it:
//
//     ScrollRectNested+mask *x600
//       column
//
//     list->SetParentScroll(pageScroller->object);
#pragma once

#include "engine/ui/ScrollView.h"

class ScrollRectNested : public ScrollView {
    UI_COMPONENT(ScrollRectNested, ScrollView)
public:
    void SetParentScroll(Object* container) { parentScroll = container; }  // null: what is around it

    void OnPotentialDrag(PointerEvent& event) override;
    void OnDragStart(PointerEvent& event) override;

private:
    Ref<Object> parentScroll;
};

// On the content of a scroll view: it scrolls only along the sides that do not fit into it, of those it may.
class ScrollViewEnabler : public Component {
    UI_COMPONENT(ScrollViewEnabler, Component)
protected:
    void OnCreated() override;
    void OnStart() override;
    void OnRectChanged() override { Refresh(); }

private:
    void Refresh();

    Ref<ScrollView> scrollRect;
    bool scrollHorizontal = false, scrollVertical = false;
};

// A page of items to choose from.
class ScrollableItemSelectionPage : public Component {
    UI_COMPONENT(ScrollableItemSelectionPage, Component)
public:
    Ref<Object> itemParent;
};
