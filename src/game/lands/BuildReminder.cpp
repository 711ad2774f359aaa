// After a quest, players of the first lands are shown what they can build with what it has brought.
#include "config/GameConfig.h"
#include "config/GameConfigConstants.h"
#include "config/Lands.h"
#include "model/LandHelper.h"
#include "model/PlayerCurrencyService.h"
#include "model/PlayerProfileService.h"
#include "model/PlayerService.h"
#include "schema/config.h"
#include "schema/land_progress.h"
#include "schema/lands.h"
#include "tutorial/TriggeredTutorialStage.h"

namespace {

class BuildNewFeatureTutorialStage final : public TriggeredTutorialStage {
public:
    using TriggeredTutorialStage::TriggeredTutorialStage;
    std::string tutorialFlag() const override { return GameConfigConstants::BuildNewFeatureRemindTutorialFlag; }
    int32_t ShouldLaunchSources() const override { return TutorialTriggerSources::QuestCompleted; }

    bool ShouldLaunch() const override {
        const PlayerTO& player = *globalContext.player;
        return PlayerService::HasCompletedInitialTutorial(player, globalContext.Config()) &&
               !PlayerService::DidPlayerSkipTutorial(*player.gameData) && !HasBuiltEnough() && !Affordable().empty();
    }
    Routine RunTutorial() override {
        co_await Say("Tutorial_Build3_Start");
        co_await Build(Affordable());
    }
    void CompleteTutorialStage() override {  // it comes again after other quests until then
        if (HasBuiltEnough()) TriggeredTutorialStage::CompleteTutorialStage();
    }

private:
    int64_t Balance(CurrencyType type) const {
        return globalContext.playerCurrencyService->GetTotalAvailableCurrencyAmount(*globalContext.player->coreInfo,
                                                                                    type);
    }
    bool HasBuiltEnough() const {
        return Balance(CurrencyType::Stars) > globalContext.Config().root->newPlayerConfig->remindBuildTutorialMaxBuilt;
    }
    std::string Affordable() const {  // empty: nothing
        const GameConfig& config = globalContext.Config();
        const LandProgressTO& progress = *std::as_const(*globalContext.player).coreInfo->landProgress;
        const LandTemplate* land = config.GetLandById(progress.landNumber);
        const std::string id = LandHelper::GetCheapestAvailableUpgradeID(progress, config);
        const LandFeatureTemplate* feature = land ? land->GetLandFeatureById(id) : nullptr;
        if (!feature) return {};
        const auto* built = PlayerProfileService::GetLandFeatureProgress(progress, feature->featureOrder);
        const int64_t price =
            LandHelper::GetLandFeaturePurchaseCost(config, *land, built ? built->levelNumber + 1 : 0, id);
        return price <= Balance(CurrencyType::Standard) ? id : "";
    }
};

}  // namespace
TRIGGERED_TUTORIAL(19, BuildNewFeatureTutorialStage)
