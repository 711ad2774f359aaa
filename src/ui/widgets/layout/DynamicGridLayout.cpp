#include "ui/widgets/layout/DynamicGridLayout.h"

#include "engine/template/Values.h"

template <>
inline constexpr const char* kWantsOf<FitMode> = "None, FixedColumnCount or FixedRowCount";
static bool ParseValue(FitMode& value, std::string_view text) {
    return ParseWord(value, text, {"None", "FixedColumnCount", "FixedRowCount"});
}

UI_TEMPLATE(DynamicGridLayout, fitMode, constraintCount, aspectRatio, fitToSize)

namespace {

// The padding on either side of the lines that makes cells so small that all `lines` fit into `room`. Without it,
// `count` cells fill the `width` of a line.
float PaddingToFit(float width, float room, int count, int lines, float gap, float pads, float aspectRatio) {
    const float length = aspectRatio * width / static_cast<float>(count) * static_cast<float>(lines);
    const float tooLong = length - room + gap * static_cast<float>(lines - 1) + pads;
    const float needed = tooLong / (length / width) - gap * static_cast<float>(count - 1);
    return std::max(0.f, std::trunc(needed / 2));
}
int LinesOf(int items, int count) {
    return (items + count - 1) / count;
}

}  // namespace

void DynamicGridLayout::UpdateGrid() {
    constraintCount = std::max(constraintCount, 1);
    LayoutGroup& grid = *object->Get<LayoutGroup>();
    if (fitMode == FitMode::FixedColumnCount) FitColumns(grid);
    if (fitMode == FitMode::FixedRowCount) FitRows(grid);
}

void DynamicGridLayout::OnLateFrame(float) {
    const int children = static_cast<int>(object->Children().size());
    if (!fitToSize || std::exchange(childCount, children) == children) return;
    UpdateGrid();
}

void DynamicGridLayout::FitColumns(LayoutGroup& grid) {
    const Vec2 size = object->Size();
    const float gap = grid.Gap(), gaps = gap * static_cast<float>(constraintCount - 1);
    Insets pad = grid.Padding();
    const auto& children = object->Children();
    const int items = static_cast<int>(
        std::count_if(children.begin(), children.end(), [](const auto& child) { return !child->IgnoresLayout(); }));
    if (fitToSize && items > 0 && size.x > 0) {
        pad.left = pad.right = PaddingToFit(size.x, size.y, constraintCount, LinesOf(items, constraintCount), gap,
                                            pad.top + pad.bottom, aspectRatio);
        grid.SetPadding(pad);
    }
    const float width = (size.x - gaps - pad.left - pad.right) / static_cast<float>(constraintCount);
    grid.SetColumns(constraintCount);
    grid.SetCellSize({width, width * aspectRatio});
}

void DynamicGridLayout::FitRows(LayoutGroup& grid) {
    const Vec2 size = object->Size();
    const float gap = grid.Gap(), gaps = gap * static_cast<float>(constraintCount - 1);
    Insets pad = grid.Padding();
    const int columns = std::max(1, LinesOf(static_cast<int>(object->Children().size()), constraintCount));
    if (fitToSize && !object->Children().empty() && size.y > 0) {
        pad.top = pad.bottom =
            PaddingToFit(size.y, size.x, constraintCount, columns, gap, pad.left + pad.right, aspectRatio);
        grid.SetPadding(pad);
    }
    const float height = (size.y - gaps - pad.top - pad.bottom) / static_cast<float>(constraintCount);
    grid.SetColumns(columns);
    grid.SetCellSize({height * aspectRatio, height});
}
