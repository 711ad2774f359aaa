// Shows as many like items as there are data, and reuses them when the data change:
//
//     ShowEach(cardList, rewards, [](RewardCard& card, const CurrencyAmount& reward) { card.Init(reward); });
//
// The list is a field of the template, which has some of them or only one. Where more is to be known, such as which are
// shown, a ScrollItemManager keeps it. Item i is always the same object, so fill every shown one after each request.
#pragma once

#include <functional>
#include <span>
#include <stdexcept>
#include <vector>

#include "engine/scene/Object.h"

template <class T>
class ScrollItemManager {
public:
    using CreateObject = std::function<T*()>;

    ScrollItemManager() = default;
    explicit ScrollItemManager(CreateObject constructor) : constructor(std::move(constructor)) {}
    // Over the caller's own list, which grows with it: further items are copies of the last one, with what it shows.
    explicit ScrollItemManager(std::vector<Ref<T>>& newItems) : given(&newItems), shown(newItems.size()) {}

    ScrollItemManager(const ScrollItemManager&) {}  // a copied screen makes its own
    ScrollItemManager(ScrollItemManager&&) = default;
    ScrollItemManager& operator=(ScrollItemManager&&) = default;

    const std::vector<Ref<T>>& items() const { return given ? *given : own; }
    std::span<const Ref<T>> activeItems() const { return std::span(items()).first(shown); }
    int numActiveItems() const { return static_cast<int>(shown); }

    void GetScrollItems(int requiredNumber) {
        std::vector<Ref<T>>& all = given ? *given : own;
        const size_t required = static_cast<size_t>(std::max(requiredNumber, 0));
        for (size_t i = 0; i < all.size(); ++i) all[i]->object->SetActive(i < required);
        shown = std::min(required, all.size());
        for (; shown < required; ++shown) all.push_back(constructor ? constructor() : CopyOfLast());
    }
    void HideAll() { GetScrollItems(0); }
    void DestroyAll() {
        std::vector<Ref<T>>& all = given ? *given : own;
        for (const Ref<T>& item : all) item->object->Destroy();
        all.clear();
        shown = 0;
    }

private:
    T* CopyOfLast() const {
        if (items().empty()) throw std::out_of_range("an empty list has no item to copy");
        Object& last = *items().back()->object;
        return Instantiate<T>(last, last.Parent());
    }

    CreateObject constructor;
    std::vector<Ref<T>> own;
    std::vector<Ref<T>>* given = nullptr;
    size_t shown = 0;  // the first ones
};

template <class T, class Data, class Show>
void ShowEach(std::vector<Ref<T>>& items, const Data& data, Show show) {
    ScrollItemManager<T>(items).GetScrollItems(static_cast<int>(data.size()));
    size_t next = 0;
    for (const auto& datum : data) show(*items[next++], datum);
}
