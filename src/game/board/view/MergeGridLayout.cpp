#include "game/board/view/MergeGridLayout.h"

#include "engine/ui/Widgets.h"

UI_TEMPLATE(MergeGridLayout)

void MergeGridLayout::SetUp(int columnsOfBoard, int rowsOfBoard) {
    columns = columnsOfBoard, rows = rowsOfBoard;
    object->Get<LayoutGroup>()->SetColumns(columns);
    OnRectChanged();
}

Vec2 MergeGridLayout::CellSize() const {
    const float gap = object->Get<LayoutGroup>()->Gap();
    const auto side = [gap](float length, int count) {
        return (length - gap * static_cast<float>(count - 1)) / static_cast<float>(count);
    };
    return {side(object->Size().x, columns), side(object->Size().y, rows)};
}

void MergeGridLayout::OnRectChanged() {
    if (rows > 0) object->Get<LayoutGroup>()->SetCellSize(CellSize());
}
