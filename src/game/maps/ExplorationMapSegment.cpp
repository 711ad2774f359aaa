#include "game/maps/ExplorationMapSegment.h"

#include "app/GlobalContext.h"
#include "config/GameConfig.h"
#include "engine/ui/Widgets.h"
#include "schema/lands.h"
#include "ui/UIService.h"

UI_TEMPLATE(ExplorationMapSegment, levels, iconImages)

void ExplorationMapSegment::Init(const GlobalContext& context, const LevelUIOnMap::State& state,
                                 const Callback<LevelUIOnMap&>& onPressed) {
    const GameConfig& config = context.Config();
    for (size_t place = 0; place < levels.size(); ++place) {
        LevelUIOnMap& level = *levels[place].get();
        level.Init(config, state, onPressed);
        level.SetNumberLabelActive(true);
        const LandTemplate* land = config.GetLandById(level.LandNumber());
        Image* ground = place < iconImages.size() ? iconImages[place].get() : nullptr;
        if (land && ground && !land->mapImageName.empty()) {
            context.uiService->SetSpriteImage(land->mapImageSpriteSheet.str(), land->mapImageName.str(), *ground);
        }
    }
}

LevelUIOnMap* ExplorationMapSegment::LevelOf(int32_t landNumber) const {
    for (const auto& level : levels) {
        if (level.get()->LandNumber() == landNumber) return level.get();
    }
    return nullptr;
}
