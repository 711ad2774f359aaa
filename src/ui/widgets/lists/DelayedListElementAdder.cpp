#include "ui/widgets/lists/DelayedListElementAdder.h"

#include "engine/ui/Widgets.h"
#include "ui/widgets/layout/CanvasHelper.h"

DelayedListFilling::DelayedListFilling(const Object* elementTemplate, Object& listElementParent, int numElementsToAdd,
                                       RoutineOwner& routineRunner, int numToAddPerCycle, bool vertical)
    : listElementParent(&listElementParent),
      layoutGroup(listElementParent.Get<LayoutGroup>()),
      numElementsToAdd(numElementsToAdd),
      numToAddPerCycle(numToAddPerCycle),
      vertical(vertical),
      routineRunner(routineRunner) {
    const Length length = vertical ? elementTemplate->Height() : elementTemplate->Width();
    if (length.mode == Length::Fixed) elementSize = length.value;
    const Insets padding = layoutGroup->Padding();
    endPadding = static_cast<int>(vertical ? padding.bottom : padding.right);
}

DelayedListFilling::~DelayedListFilling() {
    addElementsRoutine.Stop();
    refreshRoutine.Stop();
}

void DelayedListFilling::Start() {
    SetInitialPadding();
    addElementsRoutine = routineRunner.StartRoutine(AddElements());
}

void DelayedListFilling::ClearAllAndRestart(int newCount) {
    addElementsRoutine.Stop();
    refreshRoutine.Stop();
    ForgetDestroyed();
    HideElements();
    numElementsToAdd = newCount;
    activeElements = 0;
    RefreshPadding();
    addElementsRoutine = routineRunner.StartRoutine(AddElements());
}

Routine DelayedListFilling::AddElements() {
    co_await NextFrame{};
    double lastBatch = 0;
    while (!allElementsAdded() && listElementParent) {
        if (Routines::Now() >= lastBatch + timeBetweenAddingElements && SpaceToAddElement()) {
            // `numElementsToAdd` shrinks with each, so the last few come in ever smaller batches.
            for (int added = 0; added < std::min(numElementsToAdd, numToAddPerCycle); ++added) AddListElement();
            lastBatch = Routines::Now();
            RefreshPadding();
        }
        co_await NextFrame{};
    }
}

void DelayedListFilling::RefreshListAtEndOfFrame() {
    if (!refreshRoutine.Running()) refreshRoutine = routineRunner.StartRoutine(RefreshList());
}
Routine DelayedListFilling::RefreshList() {
    co_await EndOfFrame{};
    ForgetDestroyed();
}

void DelayedListFilling::SetInitialPadding() {
    const float reserved =
        std::trunc(static_cast<float>(endPadding) + elementSize * static_cast<float>(numElementsToAdd));
    Insets padding = layoutGroup->Padding();
    (vertical ? padding.bottom : padding.right) = reserved;
    layoutGroup->SetPadding(padding);
}

bool DelayedListFilling::SpaceToAddElement() const {
    const Object& view = *listElementParent->Parent();
    const Rect list = CanvasHelper::RectWithin(view, *listElementParent);
    const Insets padding = layoutGroup->Padding();
    return vertical ? list.min.y + padding.bottom > 0 : list.max.x - padding.right < view.Size().x;
}
