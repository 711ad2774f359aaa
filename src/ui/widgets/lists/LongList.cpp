#include "ui/widgets/lists/LongList.h"

#include "engine/ui/ScrollView.h"
#include "ui/widgets/layout/CanvasHelper.h"

UI_TEMPLATE(LongList, rowTemplate, gap)

void LongList::Show(int newCount, Callback<Object&, int> fill) {
    run.count = newCount;
    run.fill = std::move(fill);
    const float length = newCount > 0 ? Step() * static_cast<float>(newCount) - gap : 0;
    object->SetHeight(length);
    Refresh();
}

void LongList::Refresh() {
    for (Row& row : run.rows) row.index = -1;
}

void LongList::OnLateFrame(float) {
    const Object& view = *object->Parent();
    const float top = CanvasHelper::RectWithin(view, *object).max.y - view.Size().y;  // how far it is scrolled
    const int first = static_cast<int>(std::floor(top / Step())) - 1;
    // One row more at each end, for what moves on before the next frame.
    const size_t needed = static_cast<size_t>(std::ceil(view.Size().y / Step())) + 3;
    while (run.rows.size() < needed) {
        Refresh();  // the places of all have changed
        run.rows.push_back({rowTemplate.Instantiate(object)});
    }
    for (int index = first; index < first + static_cast<int>(run.rows.size()); ++index) {
        const int size = static_cast<int>(run.rows.size());
        Row& row = run.rows[((index % size) + size) % size];
        const bool exists = index >= 0 && index < run.count;
        row.object->SetActive(exists);
        if (!exists || row.index == index) continue;
        row.index = index;
        Place(*row.object, index);
        run.fill(*row.object, index);
    }
}

void LongList::Place(Object& row, int index) const {
    Placement place = row.GetPlacement();
    const bool fills = row.Width().mode == Length::Fill;
    place.anchorMin = {fills ? 0 : 0.5f, 1};
    place.anchorMax = {fills ? 1 : 0.5f, 1};
    place.pivot = {0.5f, 1};
    place.position = {0, -Step() * static_cast<float>(index)};
    row.SetPlacement(place);
}

Object* LongList::RowAt(int index) const {
    for (const Row& row : run.rows) {
        if (row.index == index && row.object->IsActive()) return row.object.get();
    }
    return nullptr;
}

bool LongList::IsInView(int index) const {
    const Object& view = *object->Parent();
    const float rowHeight = Step() - gap, top = CanvasHelper::RectWithin(view, *object).max.y;
    const float middle = top - Step() * static_cast<float>(index) - rowHeight / 2;
    return index >= 0 && index < run.count && middle > 0 && middle < view.Size().y;
}

void LongList::ScrollToRow(int index) {
    auto* scroll = object->GetInParents<ScrollView>();
    const float rowHeight = Step() - gap, view = scroll->object->Size().y, length = object->Height().value;
    const float middle = Step() * static_cast<float>(index) + rowHeight / 2;
    scroll->Stop();
    scroll->SetNormalizedPosition({0, 1 - std::clamp((middle - view / 2) / std::max(length - view, 1.f), 0.f, 1.f)});
}
