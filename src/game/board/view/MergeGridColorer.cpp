#include "game/board/view/MergeGridColorer.h"

#include "app/GameLogger.h"
#include "engine/ui/Widgets.h"
#include "game/board/view/MergeGridLayout.h"
#include "model/PlayerService.h"
#include "schema/lands.h"

UI_TEMPLATE(MergeGridColorer, gridLayout, cellBackgroundTemplate, gridBackground, gridBottom, defaultCell1,
            defaultCell2, defaultBackground, defaultBottom)

void MergeGridColorer::Init(int columns, int rows) {
    width = columns;
    gridLayout->SetUp(columns, rows);
    for (int i = 0; i < columns * rows; ++i) {
        images.push_back(cellBackgroundTemplate.Instantiate(gridLayout->object));
        originalColors.push_back(images.back()->GetColor());
    }
}

void MergeGridColorer::RefreshPlayerGridColors(const PlayerCoreTO& core, const GameConfig& config) {
    const LandGridColorsSetTemplate* chosen = PlayerService::GetSelectedColorSet(core, config);
    if (chosen) SetColorFromHexValues(chosen->GetColors(core, config));
}

void MergeGridColorer::SetColorFromHexValues(const protobuf::List<protobuf::Str>& colors) {
    constexpr size_t kNumRequiredColors = 4;
    if (colors.size() < kNumRequiredColors) {
        GameLogger::Error(GameLogger::GeneralError, std::to_string(kNumRequiredColors) +
                                                        " required for grid colors. Received " +
                                                        std::to_string(colors.size()) + ".");
        return SetColor(defaultCell1, defaultCell2, defaultBackground, defaultBottom);
    }
    // White or nothing means that nobody has chosen one. After one that cannot be read all are white.
    Color parsed[kNumRequiredColors];
    for (size_t i = 0; i < kNumRequiredColors && ParseValue(parsed[i], colors[i]);) ++i;
    const auto isUsable = [](Color color) { return color != Color{} && color != Color{0, 0, 0, 0}; };
    const bool hasCells = isUsable(parsed[0]) && isUsable(parsed[1]);
    const bool hasGround = isUsable(parsed[2]) && isUsable(parsed[3]);
    SetColor(hasCells ? parsed[0] : defaultCell1, hasCells ? parsed[1] : defaultCell2,
             hasGround ? parsed[2] : defaultBackground, hasGround ? parsed[3] : defaultBottom);
}

// A cell that shows another colour at the moment keeps that until it is restored.
void MergeGridColorer::SetColor(Color cell1, Color cell2, Color background, Color bottom) {
    for (size_t i = 0; i < images.size(); ++i) {
        const Color color = i % 2 == 0 ? cell1 : cell2;
        if (images[i]->GetColor() == originalColors[i]) images[i]->SetColor(color);
        originalColors[i] = color;
    }
    gridBackground->SetColor(background);
    gridBottom->SetColor(bottom);
}

void MergeGridColorer::RestoreOriginalColor(int x, int y) {
    images[GetIndex(x, y)]->SetColor(GetOriginalCellColor(x, y));
}
void MergeGridColorer::RestoreAllToOriginalColor() {
    for (size_t i = 0; i < images.size(); ++i) images[i]->SetColor(originalColors[i]);
}
