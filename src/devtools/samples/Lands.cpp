#include "devtools/LookSamples.h"
#include "engine/template/Templates.h"
#include "game/lands/BuildPopup.h"
#include "game/lands/LandView.h"

namespace {
// Parts of lands are seen on one: the first, in ruins.
void ShowOnLand(GlobalContext& context, const std::string&) {
    auto progress = protobuf::Make<LandProgressTO>();
    progress->landNumber = 1;
    for (int feature = 0; feature < 5; ++feature) {
        LandFeatureProgressTO& built = progress->GetOrCreateLandFeatureProgress(feature);
        built.levelNumber = feature;
        built.destroyed = true;
    }
    const ShownLand land(context, progress, "");
    const Object* picture = Templates::Find("Lands/" + land.Land().prefab.str());
    Instantiate<LandView>(*picture, &context.rootUI->DialogLayer())->Init(land, false);
}
}  // namespace

LOOK_SAMPLE(LandFeature, "Lands/LandFeature", ShowOnLand)
LOOK_SAMPLE(LandItem, "Lands/LandItems/LandItem", ShowOnLand)
LOOK_SAMPLE(BuildPopup, "UI/BuildPopup", [](GlobalContext& context, const std::string& path) {
    context.rootUI->ShowPopupImmediate<BuildPopup>(path)->Init({});
})
