#include "devtools/gallery/LandSheet.h"

#include "app/Names.h"
#include "config/GameConfig.h"
#include "engine/ui/Widgets.h"
#include "game/lands/LandViewController.h"
#include "ui/RootUI.h"

UI_TEMPLATE(LandSheetCell, land, nameText)
UI_TEMPLATE(LandSheet, firstLand, lastLand, cells, cellTemplate)

void LandSheetCell::Show(GlobalContext& context, int landNumber, State state) {
    auto progress = protobuf::Make<LandProgressTO>();
    progress->landNumber = landNumber;
    for (const LandFeatureTemplate& feature : context.Config().GetLandById(landNumber)->landFeatures) {
        LandFeatureProgressTO& built = progress->GetOrCreateLandFeatureProgress(feature.featureOrder);
        built.levelNumber = state.level;
        built.destroyed = state.destroyed;
    }
    land->InitDependencies(context);
    land->RefreshLandView(progress, "");
    nameText->SetText(NameOfLand(landNumber, context));
}

void LandSheet::OnCreated() {
    GlobalContext& context = *object->GetInParents<RootUI>()->Context();
    for (int number = firstLand; number <= lastLand; ++number) {
        for (const LandSheetCell::State state : {LandSheetCell::State{-1}, {2}, {4}, {4, true}}) {
            cellTemplate.Instantiate(cells.get())->Show(context, number, state);
        }
    }
}
