// A part of the exploration map, with the lands of one map template. One without lands fills what nobody has seen yet.
#pragma once

#include "engine/template/Fields.h"
#include "game/maps/LevelUIOnMap.h"

class GlobalContext;
class Image;

class ExplorationMapSegment final : public Component {
    UI_COMPONENT(ExplorationMapSegment, Component)
public:
    void Init(const GlobalContext& context, const LevelUIOnMap::State& state, const Callback<LevelUIOnMap&>& onPressed);
    LevelUIOnMap* LevelOf(int32_t landNumber) const;  // null: it lies elsewhere

private:
    std::vector<Optional<LevelUIOnMap>> levels;
    std::vector<Optional<Image>> iconImages;  // what each of them stands on, in the same order
};
