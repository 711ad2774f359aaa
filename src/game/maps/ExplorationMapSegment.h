// A part of the exploration map, with the lands of one map template. One without lands fills what nobody has seen yet.
#pragma once

#include "engine/template/Fields.h"
#include "game/maps/LevelUIOnMap.h"

class GlobalContext;

// Decorations that grow on the isle of a land once the player comes there.
class ExplorationMapDecorationLevel final : public Component {
    UI_COMPONENT(ExplorationMapDecorationLevel, Component)
public:
    void Init(bool isReached);
    Routine ShowDecorations(float delay, float duration);  // one after the other

private:
    std::vector<Optional<Object>> decorations;
};

class ExplorationMapSegment final : public Component {
    UI_COMPONENT(ExplorationMapSegment, Component)
public:
    void Init(const GlobalContext& context, const LevelUIOnMap::State& state, const Callback<LevelUIOnMap&>& onPressed);
    LevelUIOnMap* LevelOf(int32_t landNumber) const;  // null: it lies elsewhere
    const Object* MapConnectionPoint() const;         // where the road to the next part begins; null: it has no lands
    // The road from land to land, and from the part below; null: the first one has none.
    void ConnectToPreviousMap(const Object* connectionPoint, int32_t currentLandNumber);
    void PlayAppearAnimation();
    void ReachLand(int32_t landNumber, float delay, float duration);  // before the player's eyes

    const std::string& VehiclePrefab() const { return vehiclePrefab; }  // empty: there is nowhere to go
    Object& Background() const { return *background; }

private:
    std::vector<Optional<LevelUIOnMap>> levels;  // from the last land down, as they are drawn; so are the other lists
    std::vector<Optional<Image>> iconImages;     // what each of them stands on
    std::vector<Optional<Image>> connectingLines;
    std::vector<Optional<ExplorationMapDecorationLevel>> decorationLevels;
    Ref<Object> background;  // lies behind all parts, and reaches a little into the next one, or a line would show
    std::string vehiclePrefab;
};
