// The ground of the merge board: cells in two alternating colours, what lies between them, and the foot. The player
// picks one of the sets that the lands unlock. A single cell may take another colour for a while.
#pragma once

#include "codec/Containers.h"
#include "engine/template/Fields.h"
#include "schema/forward/config.h"
#include "schema/player.h"

class MergeGridLayout;

class MergeGridColorer final : public Component {
    UI_COMPONENT(MergeGridColorer, Component)
public:
    void Init(int width, int height);

    void RefreshPlayerGridColors(const PlayerCoreTO& core, const GameConfig& config);
    void SetColorFromHexValues(const protobuf::List<protobuf::Str>& colors);  // two of cells, the ground, the foot
    void SetColor(Color cell1, Color cell2, Color background, Color bottom);

    Image& GetCellBackgroundImage(int x, int y) const { return *images[GetIndex(x, y)]; }
    Color GetOriginalCellColor(int x, int y) const { return originalColors[GetIndex(x, y)]; }
    void RestoreOriginalColor(int x, int y);
    void RestoreAllToOriginalColor();

private:
    size_t GetIndex(int x, int y) const { return static_cast<size_t>(x + y * width); }

    Ref<MergeGridLayout> gridLayout;
    Template<Image> cellBackgroundTemplate;
    Ref<Image> gridBackground, gridBottom;
    Color defaultCell1, defaultCell2, defaultBackground, defaultBottom;

    int width = 0;
    std::vector<Ref<Image>> images;
    std::vector<Color> originalColors;
};
