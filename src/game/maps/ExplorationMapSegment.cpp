#include "game/maps/ExplorationMapSegment.h"

#include <numbers>

#include "app/GlobalContext.h"
#include "config/GameConfig.h"
#include "engine/ui/Widgets.h"
#include "schema/lands.h"
#include "ui/UIService.h"

UI_TEMPLATE(ExplorationMapDecorationLevel, decorations)
UI_TEMPLATE(ExplorationMapSegment, levels, iconImages, connectingLines, decorationLevels, background, vehiclePrefab)

namespace {

constexpr float ConnectingLineEndPadding = 60, CompletedMapConnectingLineEndPadding = 75;  // canvas units
constexpr float kStep = 48;                                                                // from dot to dot
constexpr Color kFarIsle{0.72f, 0.7f, 0.88f};                                              // nobody has been there yet
constexpr Color kReachedRoad{1, 0.87f, 0.37f}, kFarRoad{1, 1, 1, 0.6f};

// From one land down to the one before it. The dots lie in the middle of the line, so it is whole steps long.
void LayRoad(Image& line, const Object& from, const Object& to, float padding) {
    Object& road = *line.object;
    const float scale = road.Parent()->ToWorld().ScaleFactor();
    const Vec2 way = (to.WorldPosition() - from.WorldPosition()) / scale;
    const float length = std::hypot(way.x, way.y);
    const float steps = std::max(1.f, std::floor((length - 2 * padding) / kStep));
    road.SetHeight(steps * kStep);
    road.SetWorldPosition(from.WorldPosition() + way * (scale * (0.5f - steps * kStep / length / 2)));
    road.SetRotation(std::atan2(way.x, -way.y) * 180 / std::numbers::pi_v<float>);
    line.uv = {{0, 0}, {1, steps}};
}

}  // namespace

// ---- What grows

void ExplorationMapDecorationLevel::Init(bool isReached) {
    for (const auto& decoration : decorations) decoration.get()->SetActive(isReached);
}
Routine ExplorationMapDecorationLevel::ShowDecorations(float delay, float duration) {
    co_await Wait{delay};
    for (size_t i = 0; i < decorations.size(); ++i) {
        decorations[i].get()->SetActive(true);
        co_await Wait{duration / static_cast<float>(decorations.size())};
    }
}

// ---- A part

void ExplorationMapSegment::Init(const GlobalContext& context, const LevelUIOnMap::State& state,
                                 const Callback<LevelUIOnMap&>& onPressed) {
    const GameConfig& config = context.Config();
    for (size_t place = 0; place < levels.size(); ++place) {
        LevelUIOnMap& level = *levels[place].get();
        level.Init(config, state, onPressed);
        level.SetNumberLabelActive(true);
        if (place < decorationLevels.size()) decorationLevels[place].get()->Init(level.isUnlockedLevel());
        if (place >= iconImages.size()) continue;
        Image& ground = *iconImages[place].get();
        const LandTemplate* land = config.GetLandById(level.LandNumber());
        ground.SetColor(level.isUnlockedLevel() ? Color{} : kFarIsle);
        if (land && !land->mapImageName.empty()) {
            context.uiService->SetSpriteImage(land->mapImageSpriteSheet, land->mapImageName, ground);
        }
    }
}

LevelUIOnMap* ExplorationMapSegment::LevelOf(int32_t landNumber) const {
    for (const auto& level : levels) {
        if (level.get()->LandNumber() == landNumber) return level.get();
    }
    return nullptr;
}
const Object* ExplorationMapSegment::MapConnectionPoint() const {
    return levels.empty() ? nullptr : levels.front().get()->object;
}

void ExplorationMapSegment::ConnectToPreviousMap(const Object* connectionPoint, int32_t currentLandNumber) {
    const Object* previous = connectionPoint;
    for (size_t place = std::min(connectingLines.size(), levels.size()); place-- > 0;) {
        const LevelUIOnMap& level = *levels[place].get();
        Image& line = *connectingLines[place].get();
        line.object->SetActive(previous && level.object->IsActive());
        line.SetColor(level.LandNumber() <= currentLandNumber ? kReachedRoad : kFarRoad);
        const bool isBegun = level.LandNumber() - 1 <= currentLandNumber;
        const float padding = isBegun ? CompletedMapConnectingLineEndPadding : ConnectingLineEndPadding;
        if (previous) LayRoad(line, *level.object, *previous, padding);
        previous = level.object;
    }
}

void ExplorationMapSegment::PlayAppearAnimation() {
    for (const auto& level : levels) level.get()->Appear();
}
void ExplorationMapSegment::ReachLand(int32_t landNumber, float delay, float duration) {
    for (size_t place = 0; place < levels.size(); ++place) {
        if (levels[place].get()->LandNumber() != landNumber) continue;
        if (place < iconImages.size()) iconImages[place].get()->SetColor({});
        if (place < connectingLines.size()) connectingLines[place].get()->SetColor(kReachedRoad);
        if (place >= decorationLevels.size()) continue;
        StartRoutine(decorationLevels[place].get()->ShowDecorations(delay, duration));
    }
}
