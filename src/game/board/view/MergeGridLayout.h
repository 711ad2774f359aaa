// Stands on a grid and sizes its cells, so that the board's columns and rows fill it, however large the screen is:
//
//     cellParent: grid+MergeGridLayout gap=6
#pragma once

#include "engine/template/Fields.h"

class MergeGridLayout final : public Component {
    UI_COMPONENT(MergeGridLayout, Component)
public:
    void SetUp(int columnsOfBoard, int rowsOfBoard);
    Vec2 CellSize() const;

protected:
    void OnRectChanged() override;

private:
    int columns = 0, rows = 0;
};
