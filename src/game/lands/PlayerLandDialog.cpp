#include "game/lands/PlayerLandDialog.h"

#include "app/LocalisationRepository.h"
#include "app/Names.h"
#include "engine/ui/Button.h"
#include "game/lands/LandViewController.h"

UI_TEMPLATE(PlayerLandDialog, landViewController, landViewTitleText)

void PlayerLandDialog::InitDependencies(GlobalContext& context) {
    globalContext = &context;
    landViewController->InitDependencies(context);
}

void PlayerLandDialog::Init(Shared<PlayerLandInfoTO> otherPlayer, const LandTemplate& land) {
    const LocalisationRepository& texts = *globalContext->localisation;
    landViewTitleText->SetText(texts.GetFormattedTranslation("Friends_Land_Title", GetPlayerName(texts, *otherPlayer),
                                                             texts.GetLandName(land.id)));
    const std::string playerId = otherPlayer->playerInfo->playerId.str();
    const bool hasGoneOn = land.order < otherPlayer->landProgress->landNumber;
    if (hasGoneOn) return ShowComplete(land, playerId);
    landViewController->RefreshLandView(otherPlayer->landProgress, playerId);
}

void PlayerLandDialog::Init(const LandTemplate& land) {
    landViewTitleText->SetText(globalContext->localisation->GetLandName(land.id));
    ShowComplete(land, {});
}

void PlayerLandDialog::ShowComplete(const LandTemplate& land, const std::string& playerId) {
    auto complete = protobuf::Make<LandProgressTO>();
    complete->landNumber = land.order;
    for (const LandFeatureTemplate& feature : land.landFeatures) {
        complete->GetOrCreateLandFeatureProgress(feature.featureOrder).levelNumber =
            static_cast<int>(feature.levels.size()) - 1;
    }
    landViewController->RefreshLandView(complete, playerId);
}
