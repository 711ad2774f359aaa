#include "ui/widgets/layout/PageScrollHandler.h"

#include "engine/device/Time.h"
#include "engine/template/Fields.h"
#include "engine/ui/Widgets.h"
#include "ui/widgets/controls/PointerEventCustomButton.h"
#include "ui/widgets/layout/SelectionDot.h"

UI_TEMPLATE(PageScrollHandler, panelParent, pageIndicatorParent, pageIndicatorTemplate, spacingAmount)

// ---- The strip

void PageScrollHandler::Init() {
    layoutGroup = panelParent->Get<LayoutGroup>();
    if (layoutGroup) {
        const bool row = layoutGroup->kind == LayoutGroup::Row;
        scrollDirection = row ? PageScrollDirection::Horizontal : PageScrollDirection::Vertical;
        layoutGroup->SetGap(panelSize() * spacingAmount);
    }
    panelParent->Parent()->Add<UIBehaviourEventTrigger>()->onSizeChanged.Add<&PageScrollHandler::OnViewportSizeChanged>(
        this);
    initialized = true;
}

// Hidden between two pages, it has arrived when it comes back.
void PageScrollHandler::OnEnabled() {
    if (initialized) SetStripPosition(GetTargetPanelPosition(selected));
}
void PageScrollHandler::OnDisabled() {
    EndMove();
}
void PageScrollHandler::EndMove() {
    pageMove.Stop();
    whenThere = {};
}

void PageScrollHandler::OnViewportSizeChanged() {
    if (layoutGroup) layoutGroup->SetGap(panelSize() * spacingAmount);
    SetStripPosition(GetTargetPanelPosition(selected));
}

float PageScrollHandler::panelSize() const {
    const Vec2 view = panelParent->Parent()->Size();
    return scrollDirection == PageScrollDirection::Vertical ? view.y : view.x;
}
float PageScrollHandler::StripPosition() const {
    const Vec2 position = panelParent->GetPlacement().position;
    return scrollDirection == PageScrollDirection::Vertical ? position.y : position.x;
}
void PageScrollHandler::SetStripPosition(float place) {
    Vec2 position = panelParent->GetPlacement().position;
    (scrollDirection == PageScrollDirection::Vertical ? position.y : position.x) = place;
    panelParent->SetPosition(position);
}
float PageScrollHandler::panelScrollPosition() const {
    return isChangingPage() ? -StripPosition() / panelSize() : static_cast<float>(selected);
}
float PageScrollHandler::GetTargetPanelPosition(int index) const {
    return -static_cast<float>(index) * panelSize() * (1 + spacingAmount);
}

void PageScrollHandler::SetStripLength() {
    const float count = static_cast<float>(panels.size());
    const float views = count > 0 ? count + spacingAmount * (count - 1) : 0;
    if (scrollDirection == PageScrollDirection::Horizontal) panelParent->SetAnchors({0, 0}, {views, 1});
    if (scrollDirection == PageScrollDirection::Vertical) panelParent->SetAnchors({0, 0}, {1, views});
}

// ---- Pages

void PageScrollHandler::AddPanel(Object& page) {
    if (!initialized) Init();
    panels.push_back(&page);
    page.SetParent(*panelParent);
    page.FillParent();                                                        // the pages share the strip
    if (scrollDirection == PageScrollDirection::Vertical) page.MoveToBack();  // upwards from the first one
    SetStripLength();
    if (pageIndicatorParent && pageIndicatorTemplate) {
        auto* dot = Instantiate<SelectionDot>(*pageIndicatorTemplate.get()->object, pageIndicatorParent.get());
        dot->SetVisible(true);
        if (pageIndicators.empty()) dot->SetSelected(true, true);
        pageIndicators.push_back(dot);
    }
    onPageAdded(selected, totalNumPanels());
}

void PageScrollHandler::SetMaxPanels(int count) {
    const size_t most = static_cast<size_t>(std::max(count, 0));
    if (panels.size() <= most) return;
    for (size_t i = most; i < panels.size(); ++i) panels[i]->Destroy();
    panels.resize(most);
    for (size_t i = most; i < pageIndicators.size(); ++i) pageIndicators[i]->object->Destroy();
    pageIndicators.resize(std::min(pageIndicators.size(), most));
    SetStripLength();
    if (selected < totalNumPanels()) return;
    selected = std::max(0, totalNumPanels() - 1);
    EndMove();
    SetStripPosition(GetTargetPanelPosition(selected));
    if (!pageIndicators.empty()) pageIndicators.back()->SetSelected(true, true);
}

Object* PageScrollHandler::GetPanelByIndex(int index) const {
    return IsPage(index) ? panels[index].get() : nullptr;
}
int PageScrollHandler::IndexOf(const Object& page) const {
    const auto found = std::find_if(panels.begin(), panels.end(), [&](const auto& one) { return one.get() == &page; });
    return found == panels.end() ? -1 : static_cast<int>(found - panels.begin());
}

// ---- From one to another

bool PageScrollHandler::Select(int index) {
    selected = index;
    for (size_t i = 0; i < pageIndicators.size(); ++i) {
        pageIndicators[i]->SetSelected(static_cast<int>(i) == index, false);
    }
    return true;
}

bool PageScrollHandler::JumpTo(int index) {
    if (!IsPage(index) || (scrollDirection == PageScrollDirection::None && index == selected)) return false;
    EndMove();
    SetStripPosition(GetTargetPanelPosition(index));
    return Select(index);
}

bool PageScrollHandler::ScrollToPanel(int index, Action whenDone) {
    if (!IsPage(index) || (scrollDirection == PageScrollDirection::None && index == selected)) return false;
    whenThere.CallOff();
    pageMove.Stop();
    whenThere = Promise(std::move(whenDone));
    if (AcceptsRoutines()) pageMove = StartRoutine(MoveToPanel(index));
    if (!AcceptsRoutines()) EndMove();  // it is there when it is shown again
    onPageChangeTriggered(selected, index, totalNumPanels());
    return Select(index);
}

Routine PageScrollHandler::MoveToPanel(int index) {
    co_await NextFrame{};
    for (float time = 0; time < PanelChangeTime;) {
        time += static_cast<float>(Time::FrameSeconds());
        const float part = std::min(time / PanelChangeTime, 1.f), share = part * part * (3 - 2 * part);
        SetStripPosition(StripPosition() + (GetTargetPanelPosition(index) - StripPosition()) * share);
        co_await NextFrame{};
    }
    pageMove = {};
    std::exchange(whenThere, {}).Keep();
}

void PageScrollHandler::ScrollToNext(bool instant) {
    if (!ScrollToPanel(selected + 1, instant)) GoToClosestPanel();
}
void PageScrollHandler::ScrollToPrevious(bool instant) {
    if (!ScrollToPanel(selected - 1, instant)) GoToClosestPanel();
}
void PageScrollHandler::GoToClosestPanel() {
    ScrollToPanel(DetectClosestPanel(), false);
}

int PageScrollHandler::DetectClosestPanel() const {
    if (scrollDirection == PageScrollDirection::None) return selected;
    const float pages =
        std::nearbyint(StripPosition() / (panelSize() * (1 + spacingAmount)));  // halves to the even page
    return std::clamp(static_cast<int>(-pages), 0, std::max(0, totalNumPanels() - 1));
}
