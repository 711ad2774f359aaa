// Fills a long list a few rows at a time, and only as far as the player has scrolled, so that opening it costs nothing.
// The room of the rows that are not there yet is padding at the list's end: its length stays the same all the while.
//
//     adder.reset(new DelayedListElementAdder<FriendRow>(
//         rowTemplate, *rowParent, friendCount, *globalContext->coroutineRepository,
//         Callback<FriendRow&>::To<&FriendsPopup::OnRowAdded>(this), 4, true));
//
// It works until all rows are there or the list is gone. Components hold it as Fresh<std::unique_ptr<...>>.
#pragma once

#include <vector>

#include "engine/core/Callback.h"
#include "engine/template/Fields.h"

class LayoutGroup;

// All of it that does not depend on the class of the rows.
class DelayedListFilling {
public:
    DelayedListFilling(const DelayedListFilling&) = delete;
    virtual ~DelayedListFilling();

    bool allElementsAdded() const { return numElementsToAdd < 1; }
    int numActiveElements() const { return activeElements; }
    void ClearAllAndRestart(int numElementsToAdd);  // rows that are there are filled anew, in order
    void RefreshListAtEndOfFrame();                 // after a row has destroyed itself

    static constexpr double timeBetweenAddingElements = 0.1;

protected:
    DelayedListFilling(const Object* elementTemplate, Object& listElementParent, int numElementsToAdd,
                       RoutineOwner& routineRunner, int numToAddPerCycle, bool vertical);
    void Start();

    virtual bool SpaceToAddElement() const;  // the padding has come into view
    virtual void RefreshPadding() { SetInitialPadding(); }
    virtual void SetInitialPadding();
    virtual void AddListElement() = 0;
    virtual void HideElements() = 0;
    virtual void ForgetDestroyed() = 0;

    Ref<Object> listElementParent;
    Ref<LayoutGroup> layoutGroup;
    float elementSize = 100;  // along the list; that of the template when it has a fixed one
    int endPadding = 0;       // the layout's own
    int numElementsToAdd = 0, numToAddPerCycle = 1, activeElements = 0;
    bool vertical = true;

private:
    Routine AddElements();
    Routine RefreshList();

    RoutineOwner& routineRunner;
    RoutineHandle addElementsRoutine, refreshRoutine;
};

template <class T>
class DelayedListElementAdder : public DelayedListFilling {
public:
    using InitListElement = Callback<T&>;

    DelayedListElementAdder(Template<T> elementTemplate, Object& listElementParent, int numElementsToAdd,
                            RoutineOwner& routineRunner, InitListElement onElementAdded, int numToAddPerCycle,
                            bool vertical)
        : DelayedListFilling(elementTemplate.Prototype(), listElementParent, numElementsToAdd, routineRunner,
                             numToAddPerCycle, vertical),
          elementTemplate(std::move(elementTemplate)),
          onElementAdded(std::move(onElementAdded)) {
        elements.reserve(static_cast<size_t>(std::max(numElementsToAdd, 0)));
        Start();
    }

    const std::vector<Ref<T>>& listElements() const { return elements; }  // hidden ones too
    void DeleteAll() {
        for (const Ref<T>& element : elements) {
            if (element) element->object->Destroy();
        }
        elements.clear();
        activeElements = 0;
    }

protected:
    virtual T* GetNewElement() { return elementTemplate.Instantiate(listElementParent.get()); }

    void AddListElement() override {
        const size_t index = static_cast<size_t>(activeElements);
        const bool isThere = index < elements.size();
        T* element = isThere ? elements[index].get() : GetNewElement();
        ++activeElements;
        --numElementsToAdd;
        if (!element) return;
        if (!isThere) elements.push_back(element);
        element->object->SetActive(true);
        onElementAdded(*element);
    }
    void HideElements() override {
        for (const Ref<T>& element : elements) element->object->SetActive(false);
    }
    void ForgetDestroyed() override {
        std::erase_if(elements, [](const Ref<T>& element) { return !element || element->object->IsDestroyed(); });
    }

    Template<T> elementTemplate;
    std::vector<Ref<T>> elements;
    InitListElement onElementAdded;
};
