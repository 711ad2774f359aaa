// Pages side by side on a strip, each as large as the view that they are seen through. PageScroller lets the player
// drag them.
//
//     PageScroller+mask *x*
//       pageScrollHandler: PageScrollHandler
//         panelParent: row
//         pageIndicatorParent: row at=bottom gap=10
//           pageIndicatorTemplate: SelectionDot 30x30 hidden     # one for each page is made of it
//             image sprite=knob
//
//     pageScrollHandler->AddPanel(*shopPage->object);
//     pageScrollHandler->ScrollToPanel(2, false);
#pragma once

#include "engine/core/Assured.h"
#include "engine/core/Callback.h"
#include "engine/scene/Object.h"

class LayoutGroup;
class SelectionDot;

enum class PageScrollDirection : int32_t { None, Horizontal, Vertical };

class PageScrollHandler : public Component {
    UI_COMPONENT(PageScrollHandler, Component)
public:
    Event<int, int, int> onPageChangeTriggered;  // selected before, selected now, pages; only of animated changes
    Event<int, int> onPageAdded;                 // selected, pages

    static constexpr float PanelChangeTime = 1;  // seconds

    void Init();  // by the first AddPanel, if not before
    void AddPanel(Object& page);
    void ClearAllPanels() { panels.clear(); }  // the pages and their dots stay where they are
    void SetMaxPanels(int count);              // destroys those behind
    Object* GetPanelByIndex(int index) const;  // null beyond the ends

    // False: there is no such page. The callback comes when the page is there, also because the screen was hidden
    // or another page was jumped to, but never when the strip has turned to another page on its way.
    bool ScrollToPanel(int index, bool instant) { return instant ? JumpTo(index) : ScrollToPanel(index, Action()); }
    bool ScrollToPanel(const Object& page, bool instant) { return ScrollToPanel(IndexOf(page), instant); }
    bool ScrollToPanel(int index, Action whenDone);
    void ScrollToNext(bool instant);  // beyond the ends it comes back to the closest page
    void ScrollToPrevious(bool instant);
    void GoToClosestPanel();

    int DetectClosestPanel() const;
    float GetTargetPanelPosition(int index) const;  // of the strip, along its direction
    int selectedPanelIndex() const { return selected; }
    int totalNumPanels() const { return static_cast<int>(panels.size()); }
    float panelSize() const;
    float panelScrollPosition() const;  // in pages; between two of them while it moves
    bool isChangingPage() const { return pageMove.Running(); }
    Object& Strip() const { return *panelParent; }

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    bool IsPage(int index) const { return index >= 0 && index < totalNumPanels(); }
    int IndexOf(const Object& page) const;
    float StripPosition() const;
    void SetStripPosition(float position);
    void SetStripLength();
    void OnViewportSizeChanged();
    bool JumpTo(int index);
    bool Select(int index);
    Routine MoveToPanel(int index);
    void EndMove();

    Ref<Object> panelParent;
    Optional<Object> pageIndicatorParent;
    Optional<SelectionDot> pageIndicatorTemplate;
    float spacingAmount = 0;  // between two pages, as a part of a page

    Ref<LayoutGroup> layoutGroup;
    PageScrollDirection scrollDirection = PageScrollDirection::None;
    std::vector<Ref<Object>> panels;
    std::vector<Ref<SelectionDot>> pageIndicators;
    int selected = 0;
    bool initialized = false;
    RoutineHandle pageMove;
    Promise whenThere;
};
