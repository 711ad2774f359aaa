#include "app/LocalisationRepository.h"
#include "config/GameConfigConstants.h"
#include "devtools/LookSamples.h"
#include "engine/template/Templates.h"
#include "events/base/EventRun.h"
#include "events/specialland/SpecialLandViewDialog.h"
#include "game/lands/FixOfferPopup.h"
#include "game/lands/LandViewPage.h"
#include "game/lands/PlayerLandDialog.h"
#include "game/pets/PetDialogs.h"
#include "game/pets/PetView.h"
#include "model/MetaGameService.h"
#include "model/PlayerCurrencyService.h"
#include "schema/config.h"
#include "schema/friends.h"
#include "schema/progress.h"
#include "shop/NoCoinsPopup.h"
#include "ui/FeatureUnlockedDialog.h"
#include "ui/MainDialog.h"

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
    const Object* picture = Templates::Find("Lands/" + land.Land().prefab);
    Instantiate<LandView>(*picture, &context.rootUI->DialogLayer())->Init(land, false);
}

// Two buildings stand, and there is enough for a third one. A play goes on where it was.
void ShowSpecialLand(GlobalContext& context, const std::string&) {
    const auto* event = MetaGameService::GetFirstMetaGameTemplateOfType<SpecialLandMetaGameTemplate>(context.Config());
    auto& built = ProgressOf(context, *event).roundsProgress;
    if (built.empty()) {
        built = {0, 2};
        context.playerCurrencyService->TopUpCurrency(*context.player->coreInfo, event->associatedCurrency, 17);
    }
    context.rootUI->Open<SpecialLandViewDialog>(*event);
}
}  // namespace

LOOK_SAMPLE(SpecialLand, GameConfigConstants::SpecialLandViewDialogPath, ShowSpecialLand)
LOOK_SAMPLE(SpecialLandFeature, GameConfigConstants::SpecialLandFeaturePath, ShowSpecialLand)
LOOK_SAMPLE(SpecialLandUnlocked, "UI/FeatureUnlockedDialogs/HalloweenUnlockedDialog",
            [](GlobalContext& context, const std::string& path) {
                const LocalisationRepository& texts = *context.localisation;
                context.rootUI->OpenFrom<FeatureUnlockedDialog>(path,
                                                                texts.GetTranslation("Standard_NewFeatureUnlocked"),
                                                                texts.GetTranslation("MetaGame_HalloweenUnlocked"));
            })
LOOK_SAMPLE(LandFeature, "Lands/LandFeature", ShowOnLand)
LOOK_SAMPLE(LandItem, "Lands/LandItems/LandItem", ShowOnLand)
LOOK_SAMPLE(BuildPopup, "UI/BuildPopup", [](GlobalContext& context, const std::string&) {
    context.rootUI->GetMainDialog()->GetPage<LandViewPage>()->OpenBuildPopup();
})
LOOK_SAMPLE(PlayerLandDialog, "UI/Friends/PlayerLandDialog", [](GlobalContext& context, const std::string&) {
    const Shared<PlayerLandInfoTO> other = context.player->social->targetPlayer;
    context.rootUI->Open<PlayerLandDialog>(other, Known(context.Config().GetLandById(4)));
})
LOOK_SAMPLE(NewPet, "UI/FeatureUnlockedDialogs/NewPetMessageDialog", [](GlobalContext& context, const std::string&) {
    context.rootUI->Open<NewPetMessageDialog>("squirrel", Action());
})
LOOK_SAMPLE(FixPet, "PetPrefabs/beaver", [](GlobalContext& context, const std::string& path) {
    Instantiate<FixPetView>(*Templates::Find(path), &context.rootUI->DialogLayer())->Show();
})
LOOK_SAMPLE(FixOffer, "UI/FixOfferPopup", [](GlobalContext& context, const std::string&) {
    const CurrencyAdReward& advert = Known(context.Config().GetCurrencyAdRewardById("fixDiscount"));
    context.rootUI->Open<FixOfferPopup>(advert, 1250000, Action(), Action());
})
LOOK_SAMPLE(NoCoins, "UI/Shop/NoCoinsPopup",
            [](GlobalContext& context, const std::string&) { NoCoinsPopup::Show(context, {}); })
