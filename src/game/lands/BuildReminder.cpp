// After a quest, players of the first lands are shown what they can build with what it has brought.
#include "config/GameConfig.h"
#include "config/GameConfigConstants.h"
#include "model/LandHelper.h"
#include "model/PlayerCurrencyService.h"
#include "model/PlayerService.h"
#include "schema/config.h"
#include "schema/currency_types.h"
#include "schema/land_progress.h"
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
    bool HasBuiltEnough() const {
        const int64_t stars = globalContext.playerCurrencyService->GetTotalAvailableCurrencyAmount(
            *globalContext.player->coreInfo, CurrencyType::Stars);
        return stars > globalContext.Config().root->newPlayerConfig->remindBuildTutorialMaxBuilt;
    }
    std::string Affordable() const {  // empty: nothing
        const LandProgressTO& progress = *std::as_const(*globalContext.player).coreInfo->landProgress;
        const std::string id = LandHelper::GetCheapestAvailableUpgradeID(progress, globalContext.Config());
        return CanBuild(id) ? id : "";
    }
};

}  // namespace
TRIGGERED_TUTORIAL(19, BuildNewFeatureTutorialStage)
