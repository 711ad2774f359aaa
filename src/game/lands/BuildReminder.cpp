// After a quest, players of the first lands are shown what they can build with what it has brought.
#include "config/GameConfig.h"
#include "config/GameConfigConstants.h"
#include "model/LandHelper.h"
#include "model/PlayerCurrencyService.h"
#include "model/PlayerProfileService.h"
#include "model/PlayerService.h"
#include "schema/config.h"
#include "schema/currency_types.h"
#include "schema/land_progress.h"
#include "schema/lands.h"
#include "tutorial/TriggeredTutorialStage.h"

namespace {

class BuildNewFeatureTutorialStage final : public TriggeredTutorialStage {
public:
    using TriggeredTutorialStage::TriggeredTutorialStage;
    std::string tutorialFlag() const override { return GameConfigConstants::BuildNewFeatureRemindTutorialFlag; }
    int32_t ShouldLaunchSources() const override { return TutorialTriggerSources::QuestCompleted; }
    MainDialogPageType Page() const override { return MainDialogPageType::Merge; }

    bool ShouldLaunch() const override {
        const PlayerTO& player = *globalContext.player;
        return PlayerService::HasCompletedInitialTutorial(player, globalContext.Config()) &&
               !PlayerService::DidPlayerSkipTutorial(*player.gameData) &&
               (KnowsIt() || (Stars() < Enough() && CanBuild(NextToBuild())));
    }
    Routine RunTutorial() override {
        if (KnowsIt()) co_return;
        co_await Say("Tutorial_Build3_Start");
        co_await Build(NextToBuild());
    }
    void CompleteTutorialStage() override {  // until then the lesson comes again after other quests
        if (KnowsIt()) TriggeredTutorialStage::CompleteTutorialStage();
    }

private:
    int32_t Enough() const { return globalContext.Config().root->newPlayerConfig->remindBuildTutorialMaxBuilt; }
    int64_t Stars() const {
        return globalContext.playerCurrencyService->GetTotalAvailableCurrencyAmount(*globalContext.player->coreInfo,
                                                                                    CurrencyType::Stars);
    }
    bool KnowsIt() const { return Stars() > Enough(); }
    std::string NextToBuild() const;
};

// The building of the first lesson, as long as it can grow, and then the cheapest one. Empty: there is none.
std::string BuildNewFeatureTutorialStage::NextToBuild() const {
    const GameConfig& config = globalContext.Config();
    const LandProgressTO& progress = *globalContext.Player().coreInfo->landProgress;
    const LandTemplate* land = config.GetLandById(progress.landNumber);
    const auto index = static_cast<size_t>(config.root->newPlayerConfig->remindBuildTutorialPrefferedFeatureIndex);
    if (!land || index >= land->landFeatures.size()) return {};
    const LandFeatureTemplate& first = land->landFeatures[index];
    const LandFeatureProgressTO* built = PlayerProfileService::GetLandFeatureProgress(progress, first.featureOrder);
    if (!built) return {};
    const bool canGrow = !built->destroyed && first.GetLandFeatureLevel(built->levelNumber + 1);
    return canGrow ? first.id.str() : LandHelper::GetCheapestAvailableUpgradeID(progress, config);
}

}  // namespace
TRIGGERED_TUTORIAL(19, BuildNewFeatureTutorialStage)
