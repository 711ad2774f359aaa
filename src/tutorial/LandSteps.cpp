// Steps on the player's own land.
#include "config/GameConfig.h"
#include "config/Lands.h"
#include "engine/ui/Button.h"
#include "game/lands/LandViewPage.h"
#include "model/LandHelper.h"
#include "model/PlayerCurrencyService.h"
#include "model/PlayerService.h"
#include "schema/currency_types.h"
#include "tutorial/TutorialSteps.h"
#include "tutorial/TutorialUIDialog.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"

constexpr double kSecondsToAdmire = 1.5;

Routine TutorialSteps::ShowLand() {
    const Ref<UIDialog> map = globalContext.rootUI->GetDialog("WorldMapDialog");
    if (map) map->Close();
    while (map) co_await NextFrame{};
}

Routine TutorialSteps::Build(std::string landFeatureId, std::string words) {
    if (!co_await GoTo(MainDialogPageType::Land)) co_await GiveUp();
    co_await ShowLand();
    const Ref<LandViewPage> land = Main().GetPage<LandViewPage>();
    const LandBuildButton* button = land->GetBuildButtonForLandFeature(landFeatureId);
    if (!button || !CanBuild(landFeatureId)) co_await GiveUp();  // a raid may have taken the coins
    land->ShowBuildButtonPopups();                               // or the first tap only shows the prices
    auto press = std::make_unique<Witness>();
    Guide guide{.gesture = Guide::Tap};
    for (CustomButton* pays : {&button->GetBuildButton(), &button->PriceButton()}) {
        guide.targets.push_back(pays->object);
        pays->onClick.Add<&Witness::Note>(press.get());
    }
    guide.area.push_back(guide.targets.back());
    if (!co_await Ask(std::move(guide), std::move(words), std::move(press))) co_await GiveUp();
}

// A new building is looked at in full light before the next step darkens the land.
Routine TutorialSteps::UntilBuilt() {
    const Ref<LandViewPage> land = Main().GetPage<LandViewPage>();
    while (land && land->View() && land->View()->IsUpgrading()) co_await NextFrame{};
    co_await Wait{kSecondsToAdmire};
}

bool TutorialSteps::CanBuild(std::string_view landFeatureId) const {
    const GameConfig& config = globalContext.Config();
    const PlayerCoreTO& core = *globalContext.Player().coreInfo;
    const LandTemplate* land = config.GetLandById(core.landProgress->landNumber);
    const LandFeatureTemplate* feature = land ? land->GetLandFeatureById(landFeatureId) : nullptr;
    if (!feature) return false;
    const int next = PlayerService::GetCurrentFeatureLevelNumber(*feature, core.landProgress) + 1;
    return feature->GetLandFeatureLevel(next) &&
           LandHelper::GetLandFeaturePurchaseCost(config, *land, next, landFeatureId) <=
               globalContext.playerCurrencyService->GetTotalAvailableCurrencyAmount(*globalContext.player->coreInfo,
                                                                                    CurrencyType::Standard);
}
