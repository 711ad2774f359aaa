// Sizes the cells of the grid on its element, so that so many columns are as wide as the grid, or so many rows as high.
// With fitToSize the padding grows until all cells fit into it.
//
//     grid+DynamicGridLayout *x600 gap=20 fitMode=FixedColumnCount constraintCount=4 fitToSize
#pragma once

#include "engine/scene/Object.h"
#include "engine/template/AboveZero.h"

class LayoutGroup;

enum class FitMode : int32_t { None, FixedColumnCount, FixedRowCount };

class DynamicGridLayout : public Component {
    UI_COMPONENT(DynamicGridLayout, Component)
public:
    void UpdateGrid();

    FitMode fitMode = FitMode::None;
    int constraintCount = 4;           // columns or rows, at least 1
    AboveZero<float> aspectRatio = 1;  // height of a cell whose width is 1; with rows its width for a height of 1
    bool fitToSize = false;

protected:
    void OnRectChanged() override { UpdateGrid(); }
    void OnLateFrame(float seconds) override;

private:
    void FitColumns(LayoutGroup& grid);
    void FitRows(LayoutGroup& grid);

    int childCount = 0;  // when it was last fitted
};
